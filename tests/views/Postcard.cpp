#include "engine/core/Scene.h"
#include "engine/draw/Display.h"
#include "engine/math/Rotation.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/residents/SettlerAgent.h"
#include "game/residents/SettlerState.h"
#include "game/save/SettlerSaveData.h"
#include "game/society/visitors/VisitorAgent.h"
#include "tests/support/FullColony.h"
#include "tests/support/RunningColony.h"
#include "tests/views/Sheet.h"

#include <cmath>
#include <numbers>

using namespace Vantreth;

// The picture in the README, docs/colony.jpg, is made from this one.
namespace
{
constexpr std::int64_t Utc = 1'700'000'000;
constexpr float Evening = 0.69f;

// Everybody is well, every roof is finished, and no visitor waits for the player.
VantrethSaveData CalmColony(int seed)
{
    VantrethSaveData colony = FullColony(seed, Utc);
    colony.Season = SeasonKind::Summer;
    colony.WorldTimeOfDay = Evening;
    colony.HasActiveVisitor = false;
    colony.NextVisitorUnix = Utc + 86400;
    for (const RoofPlanSaveData& plan : colony.RoofPlans) colony.RoofZoneIds.push_back(plan.Id);
    colony.RoofPlans.clear();
    for (const auto& resident : colony.Settlers)
    {
        resident->Health = 100;
        resident->Illness = IllnessKind::None;
    }
    return colony;
}

Vector3 MiddleHearth(const VantrethGame& game)
{
    Vector3 nearest(1000);
    for (const PlacedBuilding* building : game.Buildings->PlacedBuildings())
        if (const Vector3 place = building->Object().Position();
            building->Kind() == BuildingKind::Hearth && glm::length(place) < glm::length(nearest))
            nearest = place;
    return nearest;
}

// On three sides: on the fourth a house stands.
void GatherAround(const VantrethGame& game, const Vector3& fire)
{
    constexpr int People = 6;
    constexpr float Distance = 1.25f, Gap = 1.5f;
    int number = 0;
    for (const Handle<SettlerAgent>& resident : game.Settlers())
    {
        const float share = static_cast<float>(number) / (People - 1);
        const float angle = Gap / 2 + share * (2 * std::numbers::pi_v<float> - Gap);
        const Vector3 outward(std::cos(angle), 0, std::sin(angle));
        const Vector3 place = fire + outward * Distance;
        resident->SetUpdating(false);
        resident->Object().SetPosition({place.x, resident->Object().Position().y, place.z});
        resident->Object().SetRotation(LookRotation(-outward));
        SettlerState& state = SettlerState::Of(*resident);
        state.Way.End();
        if (number % 3 == 1) state.Does(Doing::Talking, "Talking");
        else state.Does(Doing::Resting, "Resting by the hearth");
        if (++number == People) return;
    }
}

void TakePostcard(int seed, const std::filesystem::path& folder)
{
    RunningColony colony(CalmColony(seed));
    // Twice as large as the README shows it, so that its edges are smooth there.
    Display::Resize(2560, 1440);
    colony.HideInterface();
    // The trader's cart would stand before them.
    for (VisitorAgent* visitor : Scene::All<VisitorAgent>()) visitor->Object().SetActive(false);
    const Vector3 fire = MiddleHearth(*colony.Game);
    GatherAround(*colony.Game, fire);
    colony.LookAt(fire.x - 0.6f, fire.z + 0.8f, 3.9f);
    colony.Step = 0.1;
    colony.Play(4);
    colony.SetTimeOfDay(Evening);
    colony.Frames();
    Save(Display::Read(), folder / "postcard.png");
}

constexpr Sheet Rows[] = {
    {"postcard", "an evening around the hearth, as the README shows it", TakePostcard},
};
const TablePart<Sheet> postcard("Postcard", Rows);
}
