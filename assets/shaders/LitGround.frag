R"glsl(
// The land after its corners have been lit.
in vec4 normalAndFog;
in vec3 grainAndDepth;
in vec4 surfaceAndMaterial;
// How snow would look here.
in vec3 smallLight;

out vec4 color;

void main()
{
    color = OnScreen(Painted(surfaceAndMaterial.rgb, smallLight, surfaceAndMaterial.w, grainAndDepth), normalAndFog.w);
}
)glsl"
