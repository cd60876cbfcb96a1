R"glsl(
// A dark patch that fades to the edge of its quad.
in vec3 objectPoint;
in vec2 texturePoint;
in float fogShare;
flat in vec4 ownColor;
flat in ivec2 material;

uniform highp sampler2D materials;

out vec4 color;

void main()
{
    vec4 base = texelFetch(materials, material, 0);
    vec2 fromCentre = texturePoint * 2.0 - 1.0;
    float share = clamp(1.0 - dot(fromCentre, fromCentre), 0.0, 1.0);
    float alpha = base.a * share * share * (3.0 - 2.0 * share) * (1.0 - fogShare);
    color = vec4(mix(base.rgb, ownColor.rgb, ownColor.a) * alpha, alpha);
}
)glsl"
