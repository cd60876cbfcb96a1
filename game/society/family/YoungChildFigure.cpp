#include "engine/draw/MeshRenderer.h"
#include "engine/math/Numbers.h"
#include "engine/pick/Collider.h"
#include "engine/text/Format.h"
#include "game/appearance/SettlerLook.h"
#include "game/appearance/SettlerVisualRig.h"
#include "game/appearance/plates/NameTag.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/look/VantrethPalette.h"
#include "game/look/VantrethVisualUtility.h"
#include "game/root/VantrethGame.h"
#include "game/society/family/FamilySystem.h"
#include "game/society/family/YoungResidentAgent.h"
#include "game/society/visitors/RingWalk.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <algorithm>
#include <optional>

// The young child as it is seen: swaddled beside its home, later on its own feet.
namespace Vantreth
{
namespace
{
constexpr float BabyHeight = 0.65f;
// Below every figure's own place.
constexpr float Ground = -0.067f;

constexpr float AgeScale(FamilyLifeStage stage)
{
    using enum FamilyLifeStage;
    return stage == Baby ? 0.38f : stage == Toddler ? 0.52f : stage == Child ? 0.7f : 0.88f;
}

void CreateBaby(SceneObject& figure, int seed)
{
    const auto pivot = [](const char* name, SceneObject& parent, const Vector3& position) -> SceneObject& {
        SceneObject& object = SceneObject::Create(name, &parent);
        object.SetLocalPosition(position);
        return object;
    };
    const auto part = [](const char* name, SceneObject& parent, Mesh& mesh, const Vector3& position,
                         const Vector3& scale, Material& material, float tilt = 0) {
        MeshRenderer::Create(name, &parent, mesh, material).Object().SetLocal(position, FromEuler(0, 0, tilt), scale);
    };
    const Color cloth = Blend(VantrethPalette::Rowan, VantrethPalette::Cream, 0.28f);
    Material& blanket = VantrethPalette::Material(Fill("BabyBlanket_{0}", seed), cloth);
    Material& fold = VantrethPalette::Material(Fill("BabyFold_{0}", seed), Blend(cloth, VantrethPalette::Cream, 0.4f));
    // It will look like this when it has grown.
    const AppearanceTraits look = SettlerLook::Of(seed, FamilyLifeStage::Toddler).Traits;
    const Color tone = SettlerVisualRig::SkinTones[static_cast<std::size_t>(look.Skin)];
    Material& skin = VantrethPalette::Material(Fill("BabySkin_{0}", seed), tone);
    Material& cheek = VantrethPalette::Material(Fill("BabyCheek_{0}", seed), Blend(tone, Hex("D9605A"), 0.35f));
    Material& hair = VantrethPalette::Material(Fill("BabyHair_{0}", seed),
                                               SettlerVisualRig::HairColors[static_cast<std::size_t>(look.Hair)]);
    Material& lips = VantrethPalette::Material("BabyMouth", Hex("8C3B38"));
    Material& eye = VantrethPalette::Material("BabyEye", Hex("171513"));

    SceneObject& body = pivot("Baby", figure, {0, Ground, 0});
    part("Swaddle", body, Mesh::Capsule(), {0, 0.175f, 0}, {0.26f, 0.175f, 0.23f}, blanket);
    part("Fold", body, Mesh::Sphere(), {0, 0.2f, 0.005f}, {0.285f, 0.09f, 0.25f}, fold, 24);

    // Looks up to whoever looks down.
    SceneObject& head = pivot("Head Turn", body, {0, 0.465f, 0});
    head.SetLocalRotation(FromEuler(-32, 0, 0));
    part("Hood", head, Mesh::Sphere(), {0, 0, -0.035f}, {0.28f, 0.28f, 0.25f}, blanket);
    part("Head", head, Mesh::Sphere(), {0, 0, 0.035f}, {0.22f, 0.22f, 0.2f}, skin);
    part("Hair", head, Mesh::Sphere(), {0.008f, 0.087f, 0.092f}, {0.07f, 0.036f, 0.05f}, hair, 14);
    for (const auto& [name, side] : {std::pair("Left Eye", -1.0f), std::pair("Right Eye", 1.0f)})
    {
        part(name, head, Mesh::Sphere(), {0.043f * side, 0.015f, 0.126f}, {0.024f, 0.03f, 0.02f}, eye);
        part("Cheek", head, Mesh::Sphere(), {0.048f * side, -0.019f, 0.1045f}, Vector3(0.042f), cheek);
    }
    for (const auto& [name, side] : {std::pair("Left Mouth", -1.0f), std::pair("Right Mouth", 1.0f)})
        part(name, head, Mesh::Sphere(), {0.011f * side, -0.036f, 0.13f}, {0.03f, 0.009f, 0.012f}, lips);
    VantrethVisualUtility::CreateSoftShadow(&figure, {0, Ground, 0}, {0.48f, 0.32f});
}
}

Vector3 FamilySystem::FamilyHomePosition() const
{
    const WorldGrid* world = game ? game->World.Get() : nullptr;
    if (!world) return WorldGrid::CenterWorld();

    const auto isFree = [&](GridPosition grid) {
        const WorldTile* tile = world->GetTile(grid);
        return tile && tile->IsBuildable();
    };
    GridPosition middle{world->Size() / 2, world->Size() / 2 + 1};
    const bool isHoused = game->Buildings && game->Buildings->HasBuilding(BuildingKind::Shelter);
    const PlacedBuilding* const home =
        isHoused ? game->Buildings->FinishedBuildings(BuildingKind::Shelter).front() : nullptr;
    if (home && home->Tile)
    {
        middle = home->Tile->Grid();
        for (const GridPosition& offset : WorldGrid::ResourceWorkOffsets)
            if (const GridPosition grid{middle.X + offset.X, middle.Z + offset.Z}; isFree(grid))
                return world->GetStandingPosition(grid);
    }
    if (isFree(middle)) return world->GetStandingPosition(middle);
    // In a wood, or between houses, the nearest free ground.
    for (int radius = 1; radius < world->Size() / 2; ++radius)
        if (const std::optional<GridPosition> grid = FindOnRing(middle, radius, 0, isFree))
            return world->GetStandingPosition(*grid);
    return WorldGrid::CenterWorld() + Vector3(0, 0.08f, 0);
}

void FamilySystem::DestroyYoungChildVisual()
{
    if (youngChildVisual) youngChildVisual->Destroy();
    youngChildVisual = nullptr;
}

void FamilySystem::RefreshYoungChildVisual()
{
    if (!game || !HasYoungChild()) return DestroyYoungChildVisual();
    const std::string name = Fill("Young_{0}_{1}", StageName(stage), ChildDisplayName());
    if (youngChildVisual && youngChildVisual->Name() == name) return;

    DestroyYoungChildVisual();
    SceneObject& figure = SceneObject::Create(name, &Object());
    youngChildVisual = &figure;
    figure.SetPosition(FamilyHomePosition());
    // Until it walks, it looks to where the player usually looks from.
    figure.SetRotation(FromEuler(0, 225, 0));

    const float scale = AgeScale(stage);
    float height = BabyHeight;
    float radius = 0.28f;
    if (stage == FamilyLifeStage::Baby) CreateBaby(figure, childAppearanceSeed);
    else
    {
        SettlerVisualRig& body = figure.Add<SettlerVisualRig>();
        body.Configure(nullptr, childAppearanceSeed, stage);
        height = body.WorldHeight();
        radius = 0.25f + 0.13f * scale;
    }
    // A body brings one that fits it closely; a finger needs more.
    CapsuleCollider* touch = figure.Get<CapsuleCollider>();
    if (!touch) touch = &figure.Add<CapsuleCollider>();
    touch->Set({0, height / 2, 0}, std::max(0.62f, height + 0.12f), radius);

    figure.Add<YoungResidentAgent>().Configure(*game, ChildDisplayName(), stage, scale);

    constexpr float HeadClearance = 0.1f;
    NameTag::Create(figure, "Family Label", Fill("{0}  -  {1}", ChildDisplayName(), StageName(stage)),
                    {VantrethPalette::Cream, 0.055f, height + HeadClearance});
}
}
