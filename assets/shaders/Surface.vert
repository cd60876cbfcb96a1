R"glsl(
// A corner of a mesh at the place of one instance, whose own row tells where it stands and how it looks. Few values go
// on to the pixels, tightly packed: there may be a million corners.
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
// Place and range of each small light, its colour, and how many of them reach one spot.
uniform vec4 lightPlaces[24];
uniform vec4 lightColors[24];
uniform int lightCount;
uniform int lightsAtOnce;
#ifdef SOFT_SHADOW
// How far the shadow of something as high as 1 reaches over the ground.
uniform vec2 sunDraws;
#endif

out vec4 normalAndFog;
// Where the grain lies, in texels, turning and moving with the object; and the alpha of the corner, or patches of the
// ground.
out vec3 grainAndDepth;
// The same for the whole instance but for the colour: the row of the material, and whether it receives shadows.
out vec4 surfaceAndMaterial;
out vec3 smallLight;
#ifdef TEXTURED
out vec2 texturePoint;
#endif

// Small lights fade softly to nothing at their range. Where too many overlap, only the strongest count. Meshes are fine
// enough for the light at their corners to do.
vec3 SmallLights(vec3 point, vec3 outward)
{
    vec3 first = vec3(0.0), second = vec3(0.0), third = vec3(0.0);
    for (int i = 0; i < lightCount; ++i)
    {
        vec3 way = lightPlaces[i].xyz - point;
        float square = dot(way, way);
        float reach = max(1.0 - square / (lightPlaces[i].w * lightPlaces[i].w), 0.0);
        float facing = dot(outward, way) * inversesqrt(max(square, 1e-4)) * 0.6 + 0.4;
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
    vec3 all = first + (lightsAtOnce > 2 ? second : vec3(0.0)) + (lightsAtOnce > 3 ? third : vec3(0.0));
    // Fires side by side are not white.
    return all * (1.3 / max(max(all.r, max(all.g, all.b)), 1.3));
}

#ifdef SOFT_SHADOW
// Away from the sun a shadow grows longer, while its other end stays at the foot of what throws it. The two sides are
// those of its quad; a small shadow belongs to something that is low, too.
vec2 DrawnBySun(vec2 corner, vec2 middle, vec2 side, vec2 otherSide, float height)
{
    float reach = length(sunDraws);
    vec2 away = sunDraws / max(reach, 1e-4);
    reach *= min(1.8 * sqrt(length(side) * length(otherSide)), 1.0) * height;
    float extent = length(vec2(dot(side, away), dot(otherSide, away)));
    return corner + away * reach * (0.5 + dot(corner - middle, away) / max(extent, 1e-4));
}
#endif

void main()
{
    ivec2 place = ivec2(int(row & 255u) * 4, int(row >> 8));
    vec4 x = uintBitsToFloat(texelFetch(instances, place, 0));
    vec4 y = uintBitsToFloat(texelFetch(instances, place + ivec2(1, 0), 0));
    vec4 z = uintBitsToFloat(texelFetch(instances, place + ivec2(2, 0), 0));
    uvec4 look = texelFetch(instances, place + ivec2(3, 0), 0);

    vec4 world = vec4(position, 1.0);
    world.xyz = vec3(dot(x, world), dot(y, world), dot(z, world));
#ifdef SOFT_SHADOW
    world.xz = DrawnBySun(world.xz, vec2(x.w, z.w), vec2(x.x, z.x), vec2(x.y, z.y), abs(y.z));
#endif
    gl_Position = vec4(dot(viewX, world), dot(viewY, world), dot(viewZ, world), 1.0);

    vec3 outward = vec3(dot(cross(y.xyz, z.xyz), normal.xyz), dot(cross(z.xyz, x.xyz), normal.xyz),
                        dot(cross(x.xyz, y.xyz), normal.xyz));
    outward *= inversesqrt(max(dot(outward, outward), 1e-20));
    normalAndFog = vec4(outward, FogAt(world.xyz, gl_Position.z * 0.5 + 0.5));

    vec3 onObject = position * sqrt(x.xyz * x.xyz + y.xyz * y.xyz + z.xyz * z.xyz);
    grainAndDepth = vec3((onObject.xz + onObject.y * vec2(0.83, 0.57)) * 40.0 + 8192.0, vertexColor.a);
#ifdef GROUND
    grainAndDepth.z = Patches(world.xz * 0.55) * 0.65 + Patches(world.zx * 1.9 + 3.0) * 0.35;
#endif

    vec3 surface = vec3(uvec3(look.x, look.x >> 8, look.x >> 16) & 255u) / 255.0;
    // A tint up to 1, above it paint.
    float strength = uintBitsToFloat(look.w);
    if (strength > 1.0) surface = vertexColor.rgb + surface * (1.0 - vertexColor.a);
    else surface *= mix(vec3(1.0), vertexColor.rgb, strength);
    smallLight = lightCount > 0 ? SmallLights(world.xyz, outward) : vec3(0.0);
#ifdef LIT_AT_CORNERS
    surface = TintedGround(surface, grainAndDepth.z, outward);
    surfaceAndMaterial.w = GrassShare(surface);
    surfaceAndMaterial.rgb = Lit(surface, outward, 1.0, smallLight, settings[1], settings[2], settings[3], settings[4]);
    // Nobody needs the small lights any more.
    vec3 snowShade = Lit(SnowOnLand, outward, 1.0, smallLight, settings[1], settings[2], settings[3], settings[4]);
    smallLight = Whitened(snowShade, smallLight);
#else
    surfaceAndMaterial = vec4(surface, float(look.y * 2u + ((look.z >> 1) & 1u)));
#endif
#ifdef TEXTURED
    texturePoint = texturePlace;
#endif
}
)glsl"
