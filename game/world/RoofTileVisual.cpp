#include "game/world/RoofTileVisual.h"

#include "engine/core/Time.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/math/Numbers.h"
#include "engine/math/Rotation.h"
#include "engine/text/Format.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/look/VantrethPalette.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/save/RoofPlanSaveData.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace Vantreth
{
namespace
{
constexpr double VisibilityInterval = 0.18;
constexpr float ReachBelow = 0.52f;
constexpr int PlankCount = 5;
constexpr const char* PlannedPlankName = "Planned Roof Plank";
constexpr const char* PostName = "Roof Post";

// Above the middle of the tile.
constexpr float RoofHeight = 1.14f;
constexpr float PlanHeight = 0.02f;
constexpr float PostThickness = 0.06f;
constexpr float PostOffset = 0.39f;

Color CoverageColor(RoofCoverageKind coverage)
{
    if (coverage == RoofCoverageKind::Enclosed) return Hex("596468");
    return coverage == RoofCoverageKind::Supported ? Hex("685044") : Hex("7A5B48");
}

void AddPart(const std::string& name, SceneObject& roof, Mesh& mesh, const char* key, const Color& color,
             const Vector3& position, const Vector3& scale)
{
    MeshRenderer& part = MeshRenderer::Create(name, &roof, mesh, VantrethPalette::Material(key, color));
    part.Object().SetLocal(position, FromEuler(0, 0, 0), scale);
}
}

void RoofTileVisual::Configure(VantrethGame& owner, int id, bool plan)
{
    game = &owner;
    tileId = id;
    isPlan = plan;
    roofRenderers = Object().GetAll<MeshRenderer>(true);
    std::ranges::copy_if(roofRenderers, std::back_inserter(plankRenderers), [](const MeshRenderer* renderer) {
        return renderer->Object().Name().find("Plank") != std::string::npos;
    });
    for (SceneObject* part : Object().Children())
        if (part->Name() == PostName) posts.push_back(part);
    SetUpdating(!isPlan);
    RefreshStatus();
}

void RoofTileVisual::RefreshStatus()
{
    const GridPosition tile = WorldGrid::FromTileId(tileId);
    Object().SetActive(!game->Buildings || !game->Buildings->RisesThroughRoofAt(tile));
    if (isPlan) return;
    for (SceneObject* post : posts) post->SetActive(!IsCarriedOn(*post));

    const RoofCoverageKind coverage =
        game->RoofRooms ? game->RoofRooms->CoverageAt(Object().Position()) : RoofCoverageKind::Open;
    if (coverage == lastCoverage) return;
    lastCoverage = coverage;
    MaterialOverrides color;
    color.SetColor("_Color", CoverageColor(coverage));
    for (MeshRenderer* renderer : roofRenderers) renderer->SetOverrides(color);
}

void RoofTileVisual::OnUpdate()
{
    if (Time::Unscaled() < nextVisibilityCheck) return;
    nextVisibilityCheck = Time::Unscaled() + VisibilityInterval;
    RefreshStatus();
    const bool isOpen = IsSomebodyBelow();
    for (MeshRenderer* plank : plankRenderers) plank->SetEnabled(!isOpen);
}

// Whether another roof meets this one at the corner of this post.
bool RoofTileVisual::IsCarriedOn(const SceneObject& post) const
{
    const GridPosition tile = WorldGrid::FromTileId(tileId);
    const int x = tile.X + (post.LocalPosition().x < 0 ? -1 : 1);
    const int z = tile.Z + (post.LocalPosition().z < 0 ? -1 : 1);
    return std::ranges::any_of(
        std::array<GridPosition, 3>{{{x, tile.Z}, {tile.X, z}, {x, z}}}, [&](GridPosition other) {
            return TileMap::Contains(other) && game->World && game->World->HasBuiltRoof(WorldGrid::ToTileId(other));
        });
}

bool RoofTileVisual::IsSomebodyBelow() const
{
    if (const PlacedBuilding* selected = game->Hud ? game->Hud->SelectedBuilding() : nullptr;
        selected && selected->Tile && WorldGrid::ToTileId(selected->Tile->Grid()) == tileId)
        return true;
    const Vector3 place = Object().Position();
    return std::ranges::any_of(game->Settlers(), [&](const Handle<SettlerAgent>& settler) {
        if (!settler) return false;
        const Vector3 way = settler->Object().Position() - place;
        return std::abs(way.x) <= ReachBelow && std::abs(way.z) <= ReachBelow;
    });
}

// ---- The models, built by the world

void WorldGrid::CreateRoofVisual(WorldTile& tile, int id)
{
    SceneObject& roof = SceneObject::Create(Fill("RoofZone_{0}", id), &Object());
    roof.SetPosition(tile.Object().Position() + Vector3(0, RoofHeight, 0));
    for (int i = 0; i < PlankCount; ++i)
        AddPart("Roof Plank", roof, Mesh::Cube(), "ZoneRoof", Hex("5B4438"), {0.19f * static_cast<float>(i - 2), 0, 0},
                {0.17f, 0.055f, 0.96f});
    for (const float z : {-0.38f, 0.38f})
        AddPart("Roof Beam", roof, Mesh::Cube(), "ZoneRoofBeam", Hex("3F3029"), {0, -0.045f, z},
                {0.98f, 0.075f, 0.07f});
    for (const float x : {-PostOffset, PostOffset})
        for (const float z : {-PostOffset, PostOffset})
            AddPart(PostName, roof, Mesh::Cylinder(), "ZoneRoofBeam", Hex("3F3029"), {x, -RoofHeight / 2, z},
                    {PostThickness, RoofHeight / 2, PostThickness});
    RoofTileVisual& visual = roof.Add<RoofTileVisual>();
    visual.Configure(*game, id, false);
    roofVisuals.push_back(&visual);
}

void WorldGrid::CreateRoofPlanVisual(WorldTile& tile, const RoofPlanSaveData& plan)
{
    SceneObject& site = SceneObject::Create(Fill("RoofPlan_{0}", plan.Id), &Object());
    site.SetPosition(tile.Object().Position() + Vector3(0, PlanHeight, 0));
    for (const float x : {-PostOffset, PostOffset})
        for (const float z : {-PostOffset, PostOffset})
            AddPart("Roof Plan Support", site, Mesh::Cylinder(), "RoofPlanFrame", Hex("8B653F"), {x, 0.55f, z},
                    {PostThickness, 0.55f, PostThickness});
    for (int i = 0; i < PlankCount; ++i)
        AddPart(Fill("Planned Roof Plank {0}", i), site, Mesh::Cube(), i == 0 ? "RoofPlanMarker" : "RoofPlanFrame",
                i == 0 ? VantrethPalette::Gold : Hex("8B653F"), {0.19f * static_cast<float>(i - 2), 1.12f, 0},
                {0.17f, 0.045f, 0.94f});
    site.Add<RoofTileVisual>().Configure(*game, plan.Id, true);
    roofPlanVisuals[plan.Id] = &site;
    RefreshRoofPlanVisual(plan.Id);
}

// The first one marks the site.
int WorldGrid::PlanksAt(float work) { return std::clamp(FloorToInt(5 * work) + 1, 1, PlankCount); }

void WorldGrid::RefreshRoofPlanVisual(int planId)
{
    const RoofPlanSaveData* plan = roofPlans.Find(planId);
    const Handle<SceneObject>* site = roofPlanVisuals.Find(planId);
    if (!plan || !site || !*site) return;
    int left = PlanksAt(plan->Work);
    for (SceneObject* part : (*site)->Children())
        if (part->Name().starts_with(PlannedPlankName)) part->SetActive(left-- > 0);
}

void WorldGrid::RemoveRoofPlanVisual(int planId)
{
    if (const Handle<SceneObject>* site = roofPlanVisuals.Find(planId); site && *site) (*site)->Destroy();
    roofPlanVisuals.Remove(planId);
}

void WorldGrid::CollectRoofModels(std::vector<const SceneObject*>& models) const
{
    for (const RoofTileVisual* visual : roofVisuals) models.push_back(&visual->Object());
    for (const auto& [id, site] : roofPlanVisuals)
        if (site) models.push_back(site);
}

const SceneObject* WorldGrid::RoofPlanModel(int planId) const
{
    const Handle<SceneObject>* site = roofPlanVisuals.Find(planId);
    return site ? site->Get() : nullptr;
}

void WorldGrid::RefreshRoofVisualStatuses()
{
    for (RoofTileVisual* visual : roofVisuals) visual->RefreshStatus();
    for (const auto& [id, site] : roofPlanVisuals)
        if (site) site->Get<RoofTileVisual>()->RefreshStatus();
}
}
