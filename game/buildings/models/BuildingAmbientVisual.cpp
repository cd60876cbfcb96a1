/*
 * Dresses a finished building model once, then keeps two things going: the paint of its windows
 * and the sway of a banner. Configure gathers the renderers with "window" in their lower-case
 * names, and RefreshLighting gives them one shared material by day and another by night. Whether a
 * part lights up is thus decided by its name and by the moment it is added. OnUpdate turns the
 * banner each frame but looks at the time of day at most every 0.65 scaled seconds.
 */
#include "game/buildings/models/BuildingAmbientVisual.h"

#include "engine/core/Time.h"
#include "engine/math/Rotation.h"
#include "game/buildings/models/Entrances.h"
#include "game/buildings/models/MobileAtmosphericVfx.h"
#include "game/buildings/models/ModelParts.h"
#include "game/root/VantrethGame.h"
#include "game/surface/VantrethAtmosphere.h"

#include <cmath>
#include <cstdlib>

namespace Vantreth
{
namespace
{
constexpr double LightingRefreshSeconds = 0.65;

constexpr Paint NightWindow{"BuildingWindowWarm", Hex("F2B64B")};

constexpr const char* WindowWord = "window";
constexpr const char* ChimneyWord = "chimney";
}

void BuildingAmbientVisual::Configure(BuildingKind kind)
{
    const SceneObject* building = Object().Parent() ? Object().Parent() : &Object();
    // An id ending in 234 starts 234 * 0.013 = 3.04 seconds into the sway, and the greatest offset
    // is just under 13 seconds.
    animationOffset = static_cast<float>(std::abs(building->InstanceId() % 1000)) * 0.013f;

    // The porch has a lantern that is lit with the windows; the planter below the window is none.
    if (kind == BuildingKind::Shelter) CreateShelterPorchIdentity();
    for (MeshRenderer* part : Object().GetAll<MeshRenderer>(true))
        if (part->Object().LowerName().find(WindowWord) != std::string::npos) windows.push_back(part);
    if (const SceneObject* chimney = Object().FindContaining(ChimneyWord))
        if (const MeshRenderer* part = chimney->Get<MeshRenderer>()) CreateSmoke(*part);

    // After the windows were gathered: the planter's box has "window" in its name and would
    // otherwise turn to the colour of a lit pane at night.
    CreateCraftedBuildingIdentity(kind);
    isLit = false;
    RefreshLighting();
    // Comes last because the banner exists only once the details of a guard tower were made.
    SetUpdating(banner || !windows.empty());
}

void BuildingAmbientVisual::CreateCraftedBuildingIdentity(BuildingKind kind)
{
    switch (kind)
    {
    // Leaves the method, not just the switch, so these two get neither a sign nor trim.
    case BuildingKind::WoodenWall:
    case BuildingKind::SpikeTrap: return;
    case BuildingKind::Stockpile: CreateStockpileMarker(); break;
    case BuildingKind::Farm: CreateFarmDetails(); break;
    case BuildingKind::GuardTower: CreateWatchBanner(); break;
    case BuildingKind::Clinic: CreateClinicLanterns(); break;
    default: break;
    }
    CreateFrontierReadability(kind);
    CreateArchitecturalTrim(kind);
    if (kind == BuildingKind::Shelter) CreateShelterWindowPlanter();
    if (kind == BuildingKind::Workshop) CreateWorkshopRoofHardware();
    if (kind == BuildingKind::Kitchen) CreateKitchenServingDetails();
    if (kind == BuildingKind::Clinic) CreateClinicRoofCraftsmanship();
}

// ---- In play

// From the upper end of the chimney.
void BuildingAmbientVisual::CreateSmoke(const MeshRenderer& chimney)
{
    const Engine::Bounds& shape = chimney.Mesh()->Bounds();
    // The top is measured in the mesh's own space; it goes through world space because the plume
    // is placed in this object's space, not the chimney's.
    const Vector3 top = chimney.Object().PointToWorld({0, shape.Greatest.y, 0});
    MobileAtmosphericVfx::CreateSmokePlume(Object(), "Continuous Chimney Smoke", Object().PointToLocal(top), true);
}

void BuildingAmbientVisual::RefreshLighting()
{
    // Set before the early return, so that the next look is also delayed when nothing has changed.
    nextLightingRefresh = Time::Scaled() + LightingRefreshSeconds;
    const VantrethGame* game = VantrethGame::Instance();
    // Without a game or an atmosphere it counts as day.
    const bool isNight = game && game->Atmosphere && game->Atmosphere->IsNight();
    if (isNight == isLit) return;
    isLit = isNight;
    Engine::Material& light = MaterialOf(isNight ? NightWindow : DayWindow);
    for (MeshRenderer* window : windows) window->SetMaterial(&light);
}

void BuildingAmbientVisual::OnUpdate()
{
    if (banner)
    {
        // Turn and tilt have periods of about 4.5 and 2.9 seconds, so the combined movement
        // repeats only after some 31 seconds.
        const double time = Time::Scaled() + animationOffset;
        banner->SetLocalRotation(
            FromEuler(0, 7 * static_cast<float>(std::sin(1.4 * time)), 3 * static_cast<float>(std::sin(2.2 * time))));
    }
    if (Time::Scaled() >= nextLightingRefresh) RefreshLighting();
}
}
