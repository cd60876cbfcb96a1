R"glsl(
in vec2 fromCentre;
in vec2 texturePoint;
flat in vec2 halfSize;
flat in vec4 widths;
flat in uvec4 borders;
flat in vec4 fillColor;
flat in float radius;
flat in uint quadKind;

uniform sampler2D picture;

out vec4 color;

// How much of the pixel lies inside a box with rounded corners.
float Coverage(vec2 point, vec2 size, float corner)
{
    vec2 beyond = abs(point) - size + corner;
    float distance = length(max(beyond, 0.0)) + min(max(beyond.x, beyond.y), 0.0) - corner;
    return clamp(0.5 - distance, 0.0, 1.0);
}

vec4 Unpack(uint bytes)
{
    return vec4(bytes & 255u, (bytes >> 8) & 255u, (bytes >> 16) & 255u, bytes >> 24) / 255.0;
}

vec4 Over(vec4 top, vec4 below)
{
    return vec4(top.rgb * top.a, top.a) + below * (1.0 - top.a);
}

#ifdef PLAIN
void main()
{
    vec2 beyond = abs(fromCentre) - halfSize;
    float inside = clamp(0.5 - max(beyond.x, beyond.y), 0.0, 1.0);
    vec4 texel = texture(picture, texturePoint);
    if (quadKind == 0u) texel = vec4(1.0);
    else if (quadKind == 1u) texel = vec4(1.0, 1.0, 1.0, texel.r);
    if (quadKind == 1u) inside = 1.0;
    float alpha = fillColor.a * texel.a * inside;
    color = vec4(fillColor.rgb * texel.rgb * alpha, alpha);
}
#else
void main()
{
    vec4 texel = texture(picture, texturePoint);
    if (quadKind == 1u)
    {
        float alpha = fillColor.a * texel.r;
        color = vec4(fillColor.rgb * alpha, alpha);
        return;
    }

    vec4 surface = fillColor;
    if (quadKind == 2u) surface *= texel;
    surface.rgb *= surface.a;

    if (any(greaterThan(widths, vec4(0.0))))
    {
        // Left, top, right, bottom: the border whose own width reaches this point furthest.
        vec4 depth = vec4(fromCentre + halfSize, halfSize - fromCentre);
        vec4 share = (widths - depth) / max(widths, vec4(0.001));
        uint side = borders.x;
        float best = share.x;
        if (share.y > best) { best = share.y; side = borders.y; }
        if (share.z > best) { best = share.z; side = borders.z; }
        if (share.w > best) { best = share.w; side = borders.w; }

        vec2 inner = halfSize - 0.5 * (widths.xy + widths.zw);
        vec2 centre = 0.5 * (widths.xy - widths.zw);
        float widest = max(max(widths.x, widths.y), max(widths.z, widths.w));
        float inside = all(greaterThan(inner, vec2(0.0)))
            ? Coverage(fromCentre - centre, inner, max(min(radius - widest, min(inner.x, inner.y)), 0.0))
            : 0.0;
        surface = mix(Over(Unpack(side), surface), surface, inside);
    }
    color = surface * Coverage(fromCentre, halfSize, radius);
}
#endif
)glsl"
