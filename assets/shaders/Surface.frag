R"glsl(
// The look of nearly everything. Colours are display values throughout. The definitions GROUND and WATER add what only
// the land and the water need.
in vec4 normalAndFog;
in vec3 grainAndDepth;
in vec4 surfaceAndMaterial;
in vec3 smallLight;
#ifdef TEXTURED
in vec2 texturePoint;
#endif

#ifndef ONE_MATERIAL
uniform highp usampler2D materials;
#endif
#ifdef TEXTURED
uniform sampler2D picture;
#endif
#ifdef SHADOWS
// From the world to what the sun sees, each coordinate's factors together.
uniform vec4 shadowX;
uniform vec4 shadowY;
uniform vec4 shadowZ;
uniform float shadowTexel;
uniform highp sampler2DShadow shadowMap;
#endif
// From a pixel and its depth back to the world, each coordinate's factors together.
uniform vec4 worldX;
uniform vec4 worldY;
uniform vec4 worldZ;

out vec4 color;

// Four shares, a byte each.
vec4 Unpack(uint bytes)
{
    return vec4((uvec4(bytes) >> uvec4(0u, 8u, 16u, 24u)) & 255u) / 255.0;
}

#ifdef SHADOWS
// How much of the sun gets here, with a soft edge.
float SunAt(vec3 point)
{
    vec4 world = vec4(point, 1.0);
    vec3 place = vec3(dot(shadowX, world), dot(shadowY, world), dot(shadowZ, world));
    float share = texture(shadowMap, place + vec3(-0.9, 0.4, 0.0) * shadowTexel);
    share += texture(shadowMap, place + vec3(0.4, 0.9, 0.0) * shadowTexel);
    share += texture(shadowMap, place + vec3(0.9, -0.4, 0.0) * shadowTexel);
    share += texture(shadowMap, place + vec3(-0.4, -0.9, 0.0) * shadowTexel);
    return share * 0.25;
}
#endif

void main()
{
    int row = int(surfaceAndMaterial.w + 0.5);
#ifdef ONE_MATERIAL
    vec4 body = settings[1];
    vec4 rim = settings[2];
    vec4 finish = settings[3];
    vec4 glow = settings[4];
#else
    uvec4 material = texelFetch(materials, ivec2((row >> 1) & 255, row >> 9), 0);
    vec4 body = Unpack(material.x).wxyz * vec4(1.0, 2.0, 2.0, 1.0);
    vec4 rim = Unpack(material.y);
    float snow = 1.0 - rim.a;
    rim.a = body.x;
    vec4 finish = Unpack(material.z) * vec4(0.25, 1.0, 255.0, 1.0);
    vec4 glow = Unpack(material.w) * vec4(1.0, 1.0, 1.0, 2.0);
#endif

    vec3 normal = normalize(normalAndFog.xyz);
    if (!gl_FrontFacing) normal = -normal;
    vec3 surface = surfaceAndMaterial.rgb;
#ifdef TEXTURED
    vec4 painted = texture(picture, texturePoint);
    surface *= painted.rgb;
#endif
#if defined(WATER) || defined(SHADOWS)
    vec4 pixel = vec4(gl_FragCoord.xyz, 1.0);
    vec3 worldPoint = vec3(dot(worldX, pixel), dot(worldY, pixel), dot(worldZ, pixel));
#endif

#ifndef ONE_MATERIAL
    // It lies on what is not steep, and ends there; if it faded away, stones would look like metal.
    snow *= clamp(normal.y * 16.0 - 6.6, 0.0, 1.0);
#ifdef TEXTURED
    snow *= painted.a;
#endif
    surface = mix(surface, Snow, snow);
#endif
#ifdef GROUND
    surface = TintedGround(surface, grainAndDepth.z, normal);
#else
    surface *= 1.0 + finish.x * Specks(grainAndDepth.xy);
#endif

#ifdef WATER
    vec4 slopeOrRipple = settings[7];
    vec4 deep = settings[8];
    vec4 highlight = settings[9];
    vec4 fine = settings[10];
    float depth = grainAndDepth.z;
    // Currents bend the waves and lay calm between them, so that no pattern shows from far above.
    vec2 current = sin(worldPoint.zx * vec2(0.31, 0.23) + vec2(0.4, 1.7)) + sin(worldPoint.xz * vec2(0.13, 0.11) + vec2(2.1, 0.3));
    vec2 place = worldPoint.xz + current * 1.5;
    float life = smoothstep(-0.7, 1.2, current.x * current.y + 0.5 * sin(worldPoint.x * 0.47 - worldPoint.z * 0.39 + seconds * 0.1));
    // Long swells and short ripples, each from waves that cross and bend one another: straight ones would look woven.
    vec2 bend = sin(vec2(place.y * 1.3 - place.x * 0.6 + seconds * 0.3, place.x * 1.7 + place.y * 0.5 - seconds * 0.4));
    vec2 swell = vec2(cos(place.x * 1.9 + place.y * 0.7 + seconds * 0.9 + bend.x * 1.5),
                      cos(place.y * 2.3 - place.x * 0.9 + seconds * 0.7 + bend.y * 1.5));
    vec2 ripple = vec2(cos(place.x * 7.1 - place.y * 3.7 + seconds * 1.9 + swell.y * 1.3),
                       cos(place.y * 8.3 + place.x * 2.9 - seconds * 1.6 + swell.x * 1.3));
    vec2 tilt = (swell * slopeOrRipple.a + ripple * (0.6 * fine.x)) * (0.35 + 0.65 * life);
    normal = normalize(normal + vec3(tilt.x, 0.0, tilt.y) * 1.3);
    surface = mix(surface, deep.rgb, deep.a * depth);
    // Crests catch the light, and the finest of them sparkle.
    float crest = dot(tilt, vec2(0.7, 0.7));
    surface *= 1.0 + crest * 0.6;
    float sparkle = smoothstep(0.72, 1.0, ripple.x * ripple.y * 0.6 + swell.x * 0.4);
    surface += highlight.rgb * (fine.y * 1.7 * life * sparkle * sparkle);
    float shore = 1.0 - smoothstep(0.0, 0.5, depth + 0.06 * swell.x);
    // Where it is shallow, the bed shows.
    float bed = max(1.0 - 2.2 * depth, 0.0);
    surface = mix(surface, vec3(0.36, 0.37, 0.27), 0.85 * bed * bed);
    surface = mix(surface, highlight.rgb, fine.z * shore * (0.8 + 0.2 * ripple.x));
    float flatness = 1.0 - max(dot(normal, toViewer), 0.0);
    surface = mix(surface, highlight.rgb, highlight.a * flatness * (1.0 + crest));
    // A low sun would strew the sea with bright patches.
    finish.y *= 0.25;
#endif

    float sunHere = 1.0;
#ifdef SHADOWS
    // A little off the surface, so that it does not shade itself.
    if ((row & 1) == 1) sunHere = SunAt(worldPoint + normal * 0.03);
#endif
    vec3 shade = Lit(surface, normal, sunHere, smallLight, body, rim, finish, glow);
#ifndef ONE_MATERIAL
    shade = mix(shade, Whitened(shade, smallLight), snow);
#endif
#ifdef GROUND
    vec3 snowShade = Whitened(Lit(SnowOnLand, normal, sunHere, smallLight, body, rim, finish, glow), smallLight);
    shade = Painted(shade, snowShade, GrassShare(surface), grainAndDepth);
#endif
#ifdef WATER
    // The corners of the open sea lie too far apart for banks.
    color = OnScreen(shade, fog.w > 0.0 ? FogAt(worldPoint, gl_FragCoord.z) : normalAndFog.w);
#else
    color = OnScreen(shade, normalAndFog.w);
#endif
}
)glsl"
