R"glsl(
// The land after its corners have been lit.
in vec4 normalAndFog;
in vec3 grainAndDepth;
in vec4 surfaceAndMaterial;

out vec4 color;

void main()
{
    color = OnScreen(surfaceAndMaterial.rgb * (1.0 + settings[3].x * Specks(grainAndDepth.xy)), normalAndFog.w);
}
)glsl"
