R"glsl(
// A corner of a mesh at the place of one instance. What the instance is like stands in two tables: its own row, and the
// row of its material.
layout(location = 0) in vec3 position;
layout(location = 1) in vec4 normal;
layout(location = 2) in vec2 texturePlace;
layout(location = 3) in vec4 vertexColor;
layout(location = 4) in uint row;

uniform highp usampler2D instances;
// From the world to the picture, each coordinate's factors together.
uniform vec4 viewX;
uniform vec4 viewY;
uniform vec4 viewZ;
// Density, nearest depth, depth of the whole view.
uniform vec4 fog;
// Place and range of each small light, its colour, and how many of them reach one spot.
uniform vec4 lightPlaces[8];
uniform vec4 lightColors[8];
uniform int lightCount;
uniform int lightsAtOnce;

out vec3 worldPoint;
out vec3 worldNormal;
// In units of the world, but turning and moving with the object.
out vec3 objectPoint;
out vec2 texturePoint;
out vec4 cornerColor;
out float fogShare;
out vec3 smallLight;
#ifdef GROUND
// Broad and smooth over the land, so that its corners are enough.
out float patches;
#endif
flat out vec4 ownColor;
flat out ivec2 material;
flat out float receivesShadows;

float Brightness(vec3 light) { return dot(light, vec3(0.3, 0.59, 0.11)); }

// Small lights fade softly to nothing at their range. Where too many overlap, only the strongest count. Meshes are fine
// enough for the light at their corners to do.
vec3 SmallLights()
{
    vec3 first = vec3(0.0), second = vec3(0.0), third = vec3(0.0);
    for (int i = 0; i < lightCount; ++i)
    {
        vec3 way = lightPlaces[i].xyz - worldPoint;
        float square = dot(way, way);
        float reach = max(1.0 - square / (lightPlaces[i].w * lightPlaces[i].w), 0.0);
        float facing = dot(worldNormal, way) * inversesqrt(max(square, 1e-4)) * 0.6 + 0.4;
        vec3 light = lightColors[i].rgb * (reach * reach * max(facing, 0.0));
        float strength = Brightness(light);
        if (strength > Brightness(first))
        {
            third = second;
            second = first;
            first = light;
        }
        else if (strength > Brightness(second))
        {
            third = second;
            second = light;
        }
        else if (strength > Brightness(third)) third = light;
    }
    return first + (lightsAtOnce > 2 ? second : vec3(0.0)) + (lightsAtOnce > 3 ? third : vec3(0.0));
}

#ifdef GROUND
float Patches(vec2 place)
{
    return sin(place.x + 1.7 * sin(place.y * 0.73)) * sin(place.y * 1.13 + 1.3 * sin(place.x * 0.81 + 2.0));
}
#endif

void main()
{
    ivec2 place = ivec2(int(row & 255u) * 4, int(row >> 8));
    vec4 x = uintBitsToFloat(texelFetch(instances, place, 0));
    vec4 y = uintBitsToFloat(texelFetch(instances, place + ivec2(1, 0), 0));
    vec4 z = uintBitsToFloat(texelFetch(instances, place + ivec2(2, 0), 0));
    uvec4 look = texelFetch(instances, place + ivec2(3, 0), 0);

    vec4 point = vec4(position, 1.0);
    worldPoint = vec3(dot(x, point), dot(y, point), dot(z, point));
    worldNormal = vec3(dot(cross(y.xyz, z.xyz), normal.xyz), dot(cross(z.xyz, x.xyz), normal.xyz),
                       dot(cross(x.xyz, y.xyz), normal.xyz));
    worldNormal *= inversesqrt(max(dot(worldNormal, worldNormal), 1e-20));
    objectPoint = position * sqrt(x.xyz * x.xyz + y.xyz * y.xyz + z.xyz * z.xyz);
    smallLight = lightCount > 0 ? SmallLights() : vec3(0.0);
    texturePoint = texturePlace;
#ifdef GROUND
    patches = Patches(worldPoint.xz * 0.55) * 0.65 + Patches(worldPoint.zx * 1.9 + 3.0) * 0.35;
#endif
    cornerColor = vertexColor;

    // The alpha tells whether the instance has a colour of its own.
    ownColor = vec4(uvec3(look.x, look.x >> 8, look.x >> 16) & 255u, 255u * (look.z & 1u)) / 255.0;
    material = ivec2(int(look.y & 63u) * 16, int(look.y >> 6));
    receivesShadows = float((look.z >> 2) & 1u);

    vec4 world = vec4(worldPoint, 1.0);
    gl_Position = vec4(dot(viewX, world), dot(viewY, world), dot(viewZ, world), 1.0);
    float depth = fog.x * (fog.y + (gl_Position.z * 0.5 + 0.5) * fog.z);
    fogShare = 1.0 - exp(-depth * depth);
}
)glsl"
