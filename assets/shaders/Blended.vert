R"glsl(
// A flat see-through thing: a particle, a glow on the ground or a line.
layout(location = 0) in vec3 centre;
layout(location = 1) in vec3 sideways;
layout(location = 2) in vec3 upward;
layout(location = 3) in vec4 startColor;
layout(location = 4) in vec4 endColor;
layout(location = 5) in vec4 shape;
layout(location = 6) in uint kind;

uniform vec4 viewX;
uniform vec4 viewY;
uniform vec4 viewZ;

out vec2 corner;
flat out vec4 firstColor;
flat out vec4 lastColor;
flat out vec4 form;
flat out uint look;

void main()
{
    corner = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0 - 1.0;
    firstColor = startColor;
    lastColor = endColor;
    form = shape;
    look = kind;
    vec4 world = vec4(centre + sideways * corner.x + upward * corner.y, 1.0);
    gl_Position = vec4(dot(viewX, world), dot(viewY, world), dot(viewZ, world), 1.0);
}
)glsl"
