#include "game/buildings/ConstructionSite.h"

#include "engine/draw/MeshRenderer.h"
#include "engine/math/Numbers.h"
#include "engine/math/Rotation.h"
#include "engine/text/Format.h"
#include "game/buildings/ConstructionBadge.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/look/VantrethPalette.h"
#include "game/world/Heights.h"

#include <algorithm>
#include <cmath>

namespace Vantreth
{
namespace
{
// Show and StatusText both use these bounds, so that the word on the badge changes together with
// the frames.
constexpr float FoundationAt = 0.04f;
constexpr float WallsAt = 0.34f;
constexpr float RoofAt = 0.68f;
// Arithmetic may lose a little of the last unit.
constexpr float FullySupplied = 0.999f;

constexpr float RoofPitch = 24;

enum class Stuff
{
    Plans,
    Timber,
    Stone,
    Rope,
    GroundPlan
};

// There is no default case, so a compiler can warn when a new Stuff is left out. A value outside
// the enum gets timber.
Engine::Material& MaterialOf(Stuff stuff)
{
    switch (stuff)
    {
    case Stuff::Plans: return VantrethPalette::Material("BlueprintPlans", Hex("E5B84A"));
    case Stuff::Timber: return VantrethPalette::Material("BlueprintTimber", Hex("775238"));
    case Stuff::Stone: return VantrethPalette::Material("BlueprintStone", Hex("777A72"));
    case Stuff::Rope: return VantrethPalette::Material("BlueprintRope", Hex("E9C86C"));
    case Stuff::GroundPlan: return VantrethPalette::Material("BlueprintGroundPlan", Hex("8A7245"));
    }
    return VantrethPalette::Material("BlueprintTimber", Hex("775238"));
}

MeshRenderer& AddPart(const char* name, SceneObject& group, Stuff stuff, const Vector3& position, const Vector3& scale,
                      const Vector3& degrees = Vector3(0))
{
    MeshRenderer& part = MeshRenderer::Create(name, &group, Mesh::Cube(), MaterialOf(stuff));
    part.Object().SetLocal(position, FromEuler(degrees), scale);
    return part;
}

// Four bars around the site.
void AddRectangle(const char* name, SceneObject& group, Stuff stuff, float halfWidth, float halfDepth, float height,
                  float section)
{
    // Each bar ends on the middle line of the two it meets, so the given half sizes are measured
    // to the bars' middles, not to their outer faces.
    for (const float side : {-1.0f, 1.0f})
    {
        AddPart(name, group, stuff, {0, height, side * halfDepth}, {2 * halfWidth, section, section});
        AddPart(name, group, stuff, {side * halfWidth, height, 0}, {section, section, 2 * halfDepth});
    }
}
}

ConstructionSite::ConstructionSite(SceneObject& building, BuildingKind kind)
    : root(&SceneObject::Create("Construction Blueprint", &building))
{
    // The heights of all parts count from this lowered root, not from the building's origin.
    root->SetLocalPosition({0, -Heights::SiteDepth, 0});
    const Vector2 footprint = PlacedBuilding::GetFootprint(kind);
    // The stakes span 84% of the footprint: 0.42 to each side for a width of 1. Widths below about
    // 0.71 fall back to 0.3, so that small sites keep room for pile and frame.
    const float halfWidth = std::max(0.3f, 0.42f * footprint.x);
    const float halfDepth = std::max(0.24f, 0.42f * footprint.y);
    CreatePlan(halfWidth, halfDepth);
    CreatePile(halfWidth, halfDepth);
    CreateFrame(halfWidth, halfDepth);
    badge = &ConstructionBadge::Create(*root);
}

ConstructionSite::~ConstructionSite()
{
    // The groups and the badge lie below the root and need no clean-up of their own; their plain
    // pointers must not be used after this.
    if (root) root->Destroy();
}

void ConstructionSite::CreatePlan(float halfWidth, float halfDepth)
{
    SceneObject& plan = SceneObject::Create("Site Plan", root);
    // The plate covers 91% of the staked width, about 0.76 of 0.84 at a half width of 0.42, and so
    // ends inside the rope.
    AddPart("Ground Plan", plan, Stuff::GroundPlan, {0, 0.025f, 0},
            {std::max(0.54f, 1.82f * halfWidth), 0.025f, std::max(0.44f, 1.82f * halfDepth)});
    // A stake reaches from -0.04 to 0.38, so the rope at 0.3 runs a little below its top.
    for (const float x : {-halfWidth, halfWidth})
        for (const float z : {-halfDepth, halfDepth})
            AddPart("Survey Stake", plan, Stuff::Timber, {x, 0.17f, z}, {0.065f, 0.42f, 0.065f});
    AddRectangle("Survey Line", plan, Stuff::Rope, halfWidth, halfDepth, 0.3f, 0.025f);
}

void ConstructionSite::CreatePile(float halfWidth, float halfDepth)
{
    materialPile = &SceneObject::Create("Reserved Material Pile", root);
    const float timberX = -0.56f * halfWidth, timberZ = -0.64f * halfDepth;
    const Vector3 plank(0.4f, 0.075f, 0.11f);
    // Two planks lie side by side with a gap of 0.02, and the third rests on both: its middle is
    // one plank's thickness higher. The stones are stacked likewise, the upper one starting at
    // 0.165, where the lower ones end.
    AddPart("Reserved Timber", *materialPile, Stuff::Timber, {timberX, 0.075f, timberZ - 0.065f}, plank, {0, 3, 0});
    AddPart("Reserved Timber", *materialPile, Stuff::Timber, {timberX, 0.075f, timberZ + 0.065f}, plank, {0, -2, 0});
    AddPart("Reserved Timber", *materialPile, Stuff::Timber, {timberX + 0.01f, 0.15f, timberZ}, plank, {0, 7, 0});

    const float stoneX = 0.58f * halfWidth, stoneZ = -0.62f * halfDepth;
    const Vector3 block(0.15f, 0.13f, 0.16f);
    AddPart("Reserved Stone", *materialPile, Stuff::Stone, {stoneX - 0.09f, 0.1f, stoneZ}, block, {0, 6, 0});
    AddPart("Reserved Stone", *materialPile, Stuff::Stone, {stoneX, 0.23f, stoneZ}, block, {0, -9, 0});
    AddPart("Reserved Stone", *materialPile, Stuff::Stone, {stoneX + 0.09f, 0.1f, stoneZ}, block, {0, -4, 0});
}

void ConstructionSite::CreateFrame(float halfWidth, float halfDepth)
{
    foundationFrame = &SceneObject::Create("Foundation Stage", root);
    AddRectangle("Foundation Beam", *foundationFrame, Stuff::Timber, halfWidth, halfDepth, 0.08f, 0.07f);

    wallFrame = &SceneObject::Create("Wall Frame Stage", root);
    roofFrame = &SceneObject::Create("Roof Frame Stage", root);
    for (const float z : {-halfDepth, halfDepth})
    {
        for (const float x : {-halfWidth, halfWidth})
            AddPart("Scaffold Post", *wallFrame, Stuff::Timber, {x, 0.58f, z}, {0.07f, 1.02f, 0.07f});
        // The braces of the two faces slant in opposite directions.
        AddPart("Scaffold Brace", *wallFrame, Stuff::Timber, {0, 0.6f, z}, {1.9f * halfWidth, 0.055f, 0.055f},
                {0, 0, z < 0 ? RoofPitch : -RoofPitch});
        // Rafters stand on the posts, where they have something to rest on.
        for (const float side : {-1.0f, 1.0f})
            AddPart("Roof Brace", *roofFrame, Stuff::Plans, {side * 0.48f * halfWidth, 1.12f, z},
                    {std::max(halfWidth, 0.4f), 0.065f, 0.065f}, {0, 0, -side * RoofPitch});
    }
    // The ridge lies where the middle lines of the rafters would meet: from a rafter's middle,
    // 0.48 of the half width away, the slope climbs on to x = 0. A half width of 0.42 gives 1.12 +
    // 0.09 = 1.21.
    const float ridgeHeight = 1.12f + 0.48f * halfWidth * std::tan(glm::radians(RoofPitch));
    AddPart("Roof Ridge", *roofFrame, Stuff::Plans, {0, ridgeHeight, 0}, {0.065f, 0.065f, 2 * halfDepth});
}

void ConstructionSite::Show(float progress, float supplied)
{
    // The pile goes once everything has arrived. Until then it grows from 0.88 to nearly 1.08 of
    // its size, and as it scales about the middle of the site, its pieces also move slightly
    // outwards.
    materialPile->SetActive(supplied < FullySupplied);
    materialPile->SetLocalScale(Vector3(0.88f + 0.2f * supplied));
    // Stages add up: at 0.5 foundation and walls are shown, the roof is not.
    foundationFrame->SetActive(progress >= FoundationAt);
    wallFrame->SetActive(progress >= WallsAt);
    roofFrame->SetActive(progress >= RoofAt);

    badge->Show(StatusText(progress, supplied), progress);
}

std::string ConstructionSite::StatusText(float progress, float supplied)
{
    // The order decides: once past the plan, lacking materials hide the real stage. Progress 0.5
    // with 0.8 supplied reads SUPPLIES, with all supplied FRAME. The number is rounded, so 0.996
    // already shows 100% while the site still stands.
    const char* stage = progress < FoundationAt    ? "PLAN"
                        : supplied < FullySupplied ? "SUPPLIES"
                        : progress < WallsAt       ? "FOUNDATION"
                        : progress < RoofAt        ? "FRAME"
                                                   : "ROOF";
    return Fill("{0}  {1}%", stage, RoundToInt(progress * 100));
}
}
