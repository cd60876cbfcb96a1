R"glsl(
// How a surface takes the light. Nearly everywhere this is worked out for each pixel. The corners of the land lie so
// close together that there they are enough.
uniform vec3 ambientLight;
// As surfaces show it, and as they mirror it.
uniform vec3 sunLight;
uniform vec3 sunMirrored;
uniform vec3 toSun;
uniform vec3 toViewer;
// Between the two.
uniform vec3 halfway;
uniform vec3 fogColor;
// Density, nearest depth, depth of the whole view, and how much of it lies in banks.
uniform vec4 fog;
uniform float seconds;
uniform sampler2D grain;
#ifdef ONE_MATERIAL
uniform vec4 settings[11];
#endif

float Brightness(vec3 light) { return dot(light, vec3(0.3, 0.59, 0.11)); }

const vec3 Snow = vec3(0.73, 0.775, 0.82);

// Even a golden evening leaves snow nearly white; only beside a fire it glows.
vec3 Whitened(vec3 snowShade, vec3 smallLight)
{
    float cold = 1.0 - min(Brightness(smallLight) * 2.0, 1.0);
    return mix(snowShade, Brightness(snowShade) * vec3(0.96, 1.0, 1.07), 0.6 * cold);
}

// Fine differences of a surface that keep their place on it.
float Specks(vec2 place) { return texelFetch(grain, ivec2(place) & 511, 0).r * 3.2 - 1.6; }

// Broad and smooth over the land, so that its corners are enough.
float Patches(vec2 place)
{
    return sin(place.x + 1.7 * sin(place.y * 0.73)) * sin(place.y * 1.13 + 1.3 * sin(place.x * 0.81 + 2.0));
}

// Banks lie low, and drift.
float FogAt(vec3 world, float shareOfView)
{
    float depth = fog.x * (fog.y + shareOfView * fog.z);
    float share = 1.0 - exp(-depth * depth);
    if (fog.w == 0.0) return share;
    vec2 swaying = vec2(sin(seconds * 0.1), cos(seconds * 0.1)) * 3.0;
    float bank = 0.5 + 0.5 * Patches((world.xz + swaying) * 0.3);
    return mix(share, 1.0, fog.w * (0.08 + 0.47 * bank) * clamp(1.1 - 0.45 * world.y, 0.0, 1.0));
}

#ifdef GROUND
uniform sampler2D picture;
// 1 where the viewer is so close that the pattern alone would look blurred.
uniform float closeness;

// In the blue of its own shade.
const vec3 SnowOnLand = Snow * vec3(0.94, 0.944, 0.97);

// Grass where the land is green, gravel elsewhere.
float GrassShare(vec3 surface)
{
    return clamp((surface.g - 0.5 * (surface.r + surface.b) - 0.025) * 14.0, 0.0, 1.0);
}

// The painted pattern over the lit land, with snow in drifts between the blades.
vec3 Painted(vec3 shade, vec3 snowShade, float grassShare, vec3 grainAndPatches)
{
    vec4 coarse = texture(picture, grainAndPatches.xy * (1.0 / 320.0));
    // Without the picture there is no pattern.
    vec3 pattern = coarse.rgb - 0.5 + 0.5 * coarse.a;
    if (closeness > 0.0)
    {
        // The same again, smaller and turned.
        vec4 fine = texture(picture, vec2(-grainAndPatches.y, grainAndPatches.x) * (3.7 / 320.0));
        pattern.rg = mix(pattern.rg, 0.55 * pattern.rg + 0.8 * (fine.rg - 0.5 + 0.5 * fine.a), closeness);
    }
    float detail = mix(pattern.g, pattern.r, grassShare);
    vec3 painted = 1.06 + settings[3].x * 30.0 * detail * vec3(1.0 + 0.1 * grassShare, 1.0, 1.0 - 0.3 * grassShare);
    float snow = settings[10].w;
    if (snow == 0.0) return shade * painted;

    // What shows between the drifts is withered, and as golden beside a fire as the snow.
    vec3 straw = snowShade * vec3(1.24, 1.14, 0.94) * (Brightness(shade) / max(Brightness(snowShade), 0.01));
    shade = mix(shade, straw, 0.92 * snow) * painted;
    float drift = grainAndPatches.z * 0.3 + pattern.b * 1.5 - detail;
    float cover = snow * clamp(drift * 5.0 + 3.0, 0.0, 0.96);
    // The ground lies a little below the edge of the snow.
    shade *= 1.0 - 0.35 * cover;
    return mix(shade, snowShade * (1.0 + 0.3 * (pattern.b + detail)), cover);
}

vec3 TintedGround(vec3 surface, float patches, vec3 normal)
{
    vec4 cool = settings[5];
    vec4 warm = settings[6];
    vec4 slope = settings[7];
    vec3 tint = mix(cool.rgb, warm.rgb, patches * 0.5 + 0.5);
    surface = mix(surface, tint, cool.a * (0.55 + 0.45 * abs(patches)));
    // Fertile land is lush, not glaring.
    surface += vec3(0.6, -0.2, 0.1) * max(surface.g - max(surface.r, surface.b) - 0.13, 0.0);
    return mix(surface, slope.rgb, warm.a * smoothstep(0.995, 0.9, normal.y));
}
#endif

vec3 Lit(vec3 surface, vec3 normal, float sunHere, vec3 smallLight, vec4 body, vec4 rim, vec4 finish, vec4 glow)
{
    surface = max(mix(vec3(Brightness(surface)), surface, body.z), 0.0) * body.y;

    // Light wraps a little around the edge between day and shade, and the sky is brighter above than below.
    float facing = clamp(dot(normal, toSun) * 0.88 + 0.12, 0.0, 1.0) * sunHere;
    vec3 light = ambientLight * (0.6 + 0.26 * normal.y) + sunLight * max(facing, body.w) + smallLight;
    // A soft shoulder: the night keeps its shapes.
    light = min(light, vec3(1.9));
    light *= 1.36 - 0.25 * light;

    float edge = 1.0 - max(dot(normal, toViewer), 0.0);
    vec3 shade = light * (surface + rim.rgb * (rim.a * edge * edge * edge * 1.6));
    // Beside a fire even grass is golden.
    shade += smallLight * (Brightness(surface) * vec3(1.08, 1.0, 0.78) - surface) * 0.8;
    // Much like a power, and much quicker.
    float mirror = max(1.0 - (1.0 - dot(normal, halfway)) * finish.z * (0.25 + 0.5 * finish.w), 0.0);
    mirror *= mirror;
    return shade + sunMirrored * (finish.y * mirror * mirror * facing) + glow.rgb * glow.a;
}

// What is too bright for the screen keeps most of its hue; the fog covers its share.
vec4 OnScreen(vec3 shade, float fogShare)
{
    shade *= 1.0 / max(0.25 + 0.75 * max(shade.r, max(shade.g, shade.b)), 1.0);
    return vec4(mix(shade, fogColor, fogShare), 1.0);
}
)glsl"
