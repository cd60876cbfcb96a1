R"glsl(
// A dark patch that fades to the edge of its quad.
in vec4 normalAndFog;
in vec4 surfaceAndMaterial;
in vec2 texturePoint;

uniform highp usampler2D materials;

out vec4 color;

void main()
{
    int row = int(surfaceAndMaterial.w + 0.5);
    float strength = float(texelFetch(materials, ivec2((row >> 1) & 255, row >> 9), 0).y >> 24) / 255.0;
    vec2 fromCentre = texturePoint * 2.0 - 1.0;
    float share = clamp(1.0 - dot(fromCentre, fromCentre), 0.0, 1.0);
    float alpha = strength * smoothstep(0.0, 0.7, share) * (1.0 - normalAndFog.w);
    // The sky lights what the sun doesn't.
    color = vec4((surfaceAndMaterial.rgb + ambientLight * vec3(0.04, 0.08, 0.2)) * alpha, alpha);
}
)glsl"
