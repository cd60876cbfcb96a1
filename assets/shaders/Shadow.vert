R"glsl(
// A corner of something that throws a shadow, as the sun sees it.
layout(location = 0) in vec3 position;
layout(location = 4) in uint row;

uniform highp usampler2D instances;
uniform vec4 viewX;
uniform vec4 viewY;
uniform vec4 viewZ;

void main()
{
    ivec2 place = ivec2(int(row & 255u) * 4, int(row >> 8));
    vec4 x = uintBitsToFloat(texelFetch(instances, place, 0));
    vec4 y = uintBitsToFloat(texelFetch(instances, place + ivec2(1, 0), 0));
    vec4 z = uintBitsToFloat(texelFetch(instances, place + ivec2(2, 0), 0));
    uint flags = texelFetch(instances, place + ivec2(3, 0), 0).z;

    vec4 world = vec4(position, 1.0);
    world.xyz = vec3(dot(x, world), dot(y, world), dot(z, world));
    gl_Position = vec4(dot(viewX, world), dot(viewY, world), dot(viewZ, world), 1.0);
    // What throws none goes out of the picture.
    if ((flags & 1u) == 0u) gl_Position = vec4(2.0, 2.0, 2.0, 1.0);
}
)glsl"
