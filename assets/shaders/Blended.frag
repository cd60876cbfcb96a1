R"glsl(
in vec2 corner;
flat in vec4 firstColor;
flat in vec4 lastColor;
flat in vec4 form;
flat in uint look;

// What falls on smoke; 1 at noon.
uniform float skyLight;

out vec4 color;

// A tongue of fire: round below, pointed above, with a ragged edge of its own.
vec4 Flame()
{
    float height = corner.y * 0.5 + 0.5;
    float sway = sin(height * 5.0 + form.x * 6.0) * 0.14 * height;
    float width = sqrt(max(height * 1.4, 0.0)) * (1.05 - height) * 1.05;
    float inside = clamp((width - abs(corner.x + sway)) * 3.2, 0.0, 1.0) * smoothstep(0.0, 0.2, height);
    float heart = clamp(inside * 1.3 - height * 0.6, 0.0, 1.0);
    vec3 hot = mix(firstColor.rgb, vec3(1.0, 0.95, 0.75), heart * 0.45);
    float alpha = firstColor.a * inside * inside;
    // Fire adds light more than it covers.
    return vec4(hot * alpha, alpha * 0.55);
}

vec4 Puff()
{
    float distance = length(corner * vec2(1.0, 1.0 + 0.12 * sin(form.x * 3.0)));
    float ragged = 0.1 * sin(atan(corner.y, corner.x) * 3.0 + form.x * 5.0);
    float share = clamp(1.0 - distance - ragged * distance, 0.0, 1.0);
    // As thick as five thin veils, or nobody would see it by day.
    float clear = 1.0 - firstColor.a * smoothstep(0.0, 0.7, share);
    float alpha = 1.0 - clear * clear * clear * clear * clear;
    return vec4(firstColor.rgb * skyLight * alpha, alpha);
}

vec4 Glow()
{
    float share = clamp(1.0 - dot(corner, corner), 0.0, 1.0);
    float alpha = firstColor.a * share * share * 0.5;
    return vec4(firstColor.rgb * vec3(1.0, 0.6, 0.26) * alpha, alpha * 0.12);
}

// Half the length of the middle and the widths at both ends, in units; the quad reaches beyond by the round ends.
vec4 Line()
{
    float along = corner.x * (form.x + form.w);
    float across = corner.y * form.w;
    float share = clamp(along / max(form.x * 2.0, 1e-5) + 0.5, 0.0, 1.0);
    float radius = mix(form.y, form.z, share) * 0.5;
    float distance = length(vec2(max(abs(along) - form.x, 0.0), across));
    float soft = fwidth(distance);
    vec4 ink = mix(firstColor, lastColor, share);
    float alpha = ink.a * clamp((radius - distance) / max(soft, 1e-6) + 0.5, 0.0, 1.0);
    return vec4(ink.rgb * alpha, alpha);
}

#ifdef TEXT
uniform sampler2D picture;

// As many pixels as WidestEdge where the letters are gathered.
const float widestEdge = 8.0;

// The most ink at this distance. Around every letter lies one empty pixel, and beyond it the next letter.
float InkAround(vec2 point, float distance, vec2 pixel)
{
    const vec2 directions[8] = vec2[](vec2(1.0, 0.0), vec2(0.7071, 0.7071), vec2(0.0, 1.0), vec2(-0.7071, 0.7071),
                                      vec2(-1.0, 0.0), vec2(-0.7071, -0.7071), vec2(0.0, -1.0), vec2(0.7071, -0.7071));
    float most = 0.0;
    for (int i = 0; i < 8; ++i)
    {
        vec2 there = point + directions[i] * distance * pixel;
        there = clamp(there, form.xy - 0.5 * pixel, form.xy + form.zw + 0.5 * pixel);
        most = max(most, texture(picture, there).r);
    }
    return most;
}

void main()
{
    vec2 share = vec2(corner.x, -corner.y) * 0.5 + 0.5;
    float edge = lastColor.a * widestEdge;
    float ink;
    if (edge == 0.0) ink = texture(picture, form.xy + share * form.zw).r;
    else
    {
        vec2 pixel = 1.0 / vec2(textureSize(picture, 0));
        vec2 margin = (edge + 1.0) * pixel;
        vec2 point = form.xy - margin + share * (form.zw + 2.0 * margin);
        // The thin strokes of small letters have little ink, and their edge must still stand out from snow.
        ink = min(1.8 * max(InkAround(point, edge, pixel), InkAround(point, edge * 0.5, pixel)), 1.0);
    }
    float alpha = firstColor.a * ink;
    color = vec4(firstColor.rgb * alpha, alpha);
}
#else
void main()
{
    if (look == 0u) color = Flame();
    else if (look == 1u) color = Puff();
    else if (look == 2u) color = Glow();
    else color = Line();
}
#endif
)glsl"
