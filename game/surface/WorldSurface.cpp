#include "engine/draw/MeshRenderer.h"
#include "game/look/VantrethPalette.h"
#include "game/surface/GroundDetails.h"
#include "game/surface/GroundPattern.h"
#include "game/surface/GroundSurface.h"
#include "game/surface/WaterSurface.h"
#include "game/surface/WaterSurfaceVisual.h"
#include "game/surface/WorldDecorationFactory.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"

#include <algorithm>

// How the map is shown: ground, water, the ocean around it, what grows on it, and the looks of the seasons.
namespace Vantreth
{
namespace
{
Mesh& Show(SceneObject& object, const char* meshName, MeshShape shape, Material& material)
{
    auto mesh = std::make_unique<Mesh>(meshName, std::move(shape));
    Mesh& shown = *mesh;
    MeshRenderer& renderer = object.Add<MeshRenderer>();
    renderer.SetMesh(std::move(mesh));
    renderer.SetMaterial(&material);
    return shown;
}
}

void WorldGrid::LayGround()
{
    ground = std::make_unique<GroundSurface>(seed, SeededWorld::Generate(seed), map);
    ground->Recolor(visualSeason);
    CreateTerrainSurface();
}

void WorldGrid::CreateSurface()
{
    water = std::make_unique<WaterSurface>(seed, SeededWorld::Generate(seed), *ground);
    water->Recolor(visualSeason);
    CreateWaterSurface();
    groundDetails = &WorldDecorationFactory::Create(*this, *water, seed);
    ApplySeasonVisuals(visualSeason);
}

void WorldGrid::CreateTerrainSurface()
{
    Material& material = VantrethPalette::Material("TerrainSurface", Color::White());
    material.SetColor("_Color", Color::White());
    material.SetFloat("_VertexColorStrength", 1);
    material.SetFloat("_TerrainSlopeTintStrength", 0.16f);
    material.SetColor("_TerrainSlopeTint", Hex("506647"));
    material.SetTexture(&GroundPattern::Picture());

    SceneObject& object = SceneObject::Create("Natural Terrain Surface", tileRoot);
    terrainMesh = &Show(object, "Vantreth Continuous Terrain",
                        {ground->Positions(), ground->Triangles(), ground->Colors(), {}, {}}, material);
    object.Get<MeshRenderer>()->SetShadows(false, true);
}

void WorldGrid::CreateWaterSurface()
{
    Material& material = VantrethPalette::Material("WaterSurface", Color::White());
    material.SetColor("_Color", Color::White());
    material.SetFloat("_VertexColorStrength", 1);
    material.SetFloat("_WaterRippleStrength", 0.09f);
    material.SetFloat("_WaterDetailRippleStrength", 0.052f);
    material.SetFloat("_WaterGlintStrength", 0.045f);
    material.SetFloat("_WaterDepthTintStrength", 0.2f);
    material.SetColor("_WaterDeepColor", Hex("163E52"));
    material.SetFloat("_WaterFresnelStrength", 0.155f);
    material.SetFloat("_WaterShoreStrength", 0.09f);
    material.SetColor("_WaterHighlightColor", Hex("83B8BA"));
    material.SetFloat("_Smoothness", 0.78f);
    material.SetFloat("_RimStrength", 0.2f);

    SceneObject& object = SceneObject::Create("Clear Water Surface", tileRoot);
    waterMesh = &Show(object, "Vantreth Distinct Water",
                      {water->Positions(), water->Triangles(), water->Colors(), {}, {}}, material);
    object.Get<MeshRenderer>()->SetShadows(false, false);
    waterSurfaceVisual = &object.Add<WaterSurfaceVisual>();
    waterSurfaceVisual->Configure(*waterMesh, seed);
    waterSurfaceVisual->SetBaseColors(water->Colors());
    CreateSurroundingOcean(material);
}

void WorldGrid::CreateSurroundingOcean(Engine::Material& waterMaterial)
{
    SceneObject& object = SceneObject::Create("Surrounding Ocean", tileRoot);
    surroundingOceanMesh = &Show(
        object, "Vantreth Surrounding Ocean",
        {water->OceanPositions(), water->OceanTriangles(), water->OceanColors(visualSeason), {}, {}}, waterMaterial);
    object.Get<MeshRenderer>()->SetShadows(false, false);
}

void WorldGrid::ClearGroundUnder(const std::vector<Rect>& footprints)
{
    if (groundDetails) groundDetails->Get<GroundDetails>()->MakeWayFor(footprints);
}

float WorldGrid::GetTerrainSurfaceHeight(const Vector3& position) const
{
    constexpr float half = DefaultSize * 0.5f;
    return ground ? ground->HeightAt(std::clamp(position.x + half, 0.0f, half * 2),
                                     std::clamp(position.z + half, 0.0f, half * 2))
                  : 0;
}

void WorldGrid::RefreshTerrainColors()
{
    RecolorGround();
    RecolorWater();
}

void WorldGrid::RecolorGround()
{
    if (terrainMesh && ground->Recolor(visualSeason)) terrainMesh->SetColors(ground->Colors());
}

void WorldGrid::RecolorWater()
{
    if (!waterMesh) return;
    // Between snow the blue of summer would be that of the tropics. The materials outlive the colony: even one that
    // opens with the right colours finds them as the last one left them.
    for (const char* key : {"WaterSurface", "WaterGlint"})
        VantrethPalette::Material(key, Color::White())
            .SetFloat("_Saturation", visualSeason == SeasonKind::Winter ? 0.55f : 1.16f);
    if (!water->Recolor(visualSeason)) return;
    waterMesh->SetColors(water->Colors());
    if (waterSurfaceVisual) waterSurfaceVisual->SetBaseColors(water->Colors());
    if (surroundingOceanMesh) surroundingOceanMesh->SetColors(water->OceanColors(visualSeason));
}

void WorldGrid::ApplySeasonVisuals(SeasonKind season)
{
    visualSeason = season;
    RefreshTerrainColors();
    VantrethPalette::LaySnow(season == SeasonKind::Winter ? 1.0f : 0.0f);
    for (const auto& [id, node] : resourceNodes) node->ApplySeasonVisuals(season);
    if (groundDetails) groundDetails->Get<GroundDetails>()->ApplySeason(season);
}

void WorldGrid::TurnTo(SeasonKind season)
{
    visualSeason = season;
    StartRoutine(TurnLand(season));
}

Routine WorldGrid::TurnLand(SeasonKind season)
{
    // Another season may come before the last tree has turned; it has a routine of its own.
    const auto isOver = [=, this] { return visualSeason != season; };
    RecolorGround();
    co_await NextFrame();
    if (isOver()) co_return;
    RecolorWater();
    VantrethPalette::LaySnow(season == SeasonKind::Winter ? 1.0f : 0.0f);
    co_await NextFrame();
    constexpr int parts = 6;
    for (int part = 0; part < parts && !isOver(); ++part)
    {
        for (const auto& [id, node] : resourceNodes)
            if (id % parts == part) node->ApplySeasonVisuals(season);
        co_await NextFrame();
    }
    if (!isOver() && groundDetails) groundDetails->Get<GroundDetails>()->ApplySeason(season);
}
}
