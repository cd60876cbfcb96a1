R"glsl(
// A box, glyph or image of an interface: four corners of one instance.
layout(location = 0) in vec4 box;
layout(location = 1) in vec4 source;
layout(location = 2) in vec4 borderWidths;
layout(location = 3) in uvec4 borderColors;
layout(location = 4) in vec4 fill;
layout(location = 5) in float cornerRadius;
layout(location = 6) in uint kind;

uniform vec2 targetSize;

out vec2 fromCentre;
out vec2 texturePoint;
flat out vec2 halfSize;
flat out vec4 widths;
flat out uvec4 borders;
flat out vec4 fillColor;
flat out float radius;
flat out uint quadKind;

void main()
{
    vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1);
    halfSize = box.zw * 0.5;
    // Boxes reach half a pixel further, where their soft edge ends; pictures show exactly their part.
    float margin = kind == 0u ? 0.5 : 0.0;
    fromCentre = (corner - 0.5) * (box.zw + 2.0 * margin);
    texturePoint = source.xy + corner * source.zw;
    widths = borderWidths;
    borders = borderColors;
    fillColor = fill;
    radius = min(cornerRadius, min(halfSize.x, halfSize.y));
    quadKind = kind;

    vec2 point = (box.xy + halfSize + fromCentre) / targetSize;
    gl_Position = vec4(point.x * 2.0 - 1.0, 1.0 - point.y * 2.0, 0.0, 1.0);
}
)glsl"
