/*
 * Counts the residents asleep in the building above this model five times a second, and switches a
 * window glow and two floating Zs on or off by the result. Configure makes the parts and hides
 * them; OnUpdate counts, toggles through ShowOccupied, and moves the Zs while they show. It all
 * runs on the unscaled clock.
 */
#include "game/buildings/models/ShelterOccupancyVisual.h"

#include "engine/core/Time.h"
#include "engine/draw/BillboardLabel.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/buildings/models/ModelParts.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/save/BuildingSaveData.h"

#include <algorithm>
#include <cmath>

namespace Vantreth
{
namespace
{
constexpr double RefreshSeconds = 0.2;
constexpr Vector3 IndicatorPlace(0.25f, 1.4f, -0.03f);
constexpr Paint Lamplight{"ShelterOccupiedWindow", Hex("F5B94F")};
}

void ShelterOccupancyVisual::Configure()
{
    // A hair before the pane, within the same frame.
    if (const SceneObject* pane = Object().Find("Window"))
    {
        MeshRenderer& glow =
            AddPart(Object(), "Warm Occupied Window", Mesh::Cube(), Lamplight,
                    pane->LocalPosition() + Vector3(0, 0, -0.0015f), pane->LocalScale() * Vector3(0.99f, 0.99f, 1));
        glow.SetShadows(false, false);
        windowGlow = &glow.Object();
    }
    indicator = &SceneObject::Create("Shelter Sleep Indicator", &Object());
    indicator->SetLocalPosition(IndicatorPlace);
    indicator->Add<BillboardLabel>();
    CreateZ(-0.055f, -0.015f, 0.17f);
    CreateZ(0.09f, 0.085f, 0.12f);
    // isOccupied starts as true, so this call gets past the early return in ShowOccupied and
    // really hides the new parts.
    ShowOccupied(false);
}

void ShelterOccupancyVisual::CreateZ(float x, float y, float width)
{
    // The floor of 0.018 keeps the strokes of the small Z from getting too thin: a width of 0.17
    // gives 0.0221, but 0.12 would give 0.0156 and so gets 0.018.
    const float thickness = std::max(0.018f, 0.13f * width), half = 0.78f * width / 2;
    const auto add = [&](const char* name, float height, float length, float turn) {
        AddPart(*indicator, name, Mesh::Cube(), Lamplight, {x, y + height, 0}, {length, thickness, thickness},
                {0, 0, turn})
            .SetShadows(false, false);
    };
    add("Sleep Z Top", half, width, 0);
    add("Sleep Z Diagonal", 0, 1.08f * width, 38);
    add("Sleep Z Bottom", -half, width, 0);
}

int ShelterOccupancyVisual::CountSleepers() const
{
    const VantrethGame* game = VantrethGame::Instance();
    const PlacedBuilding* shelter = Object().GetFromParents<PlacedBuilding>();
    // Without a game, or while the building has no data, nobody counts as asleep.
    if (!game || !shelter || !shelter->Data) return 0;
    const std::string& home = shelter->Data->BuildingId;
    return static_cast<int>(std::ranges::count_if(game->Settlers(), [&](const SettlerAgent* resident) {
        return resident && resident->HomeBuildingId() == home && resident->IsSleepingInAssignedShelter();
    }));
}

void ShelterOccupancyVisual::ShowOccupied(bool occupied)
{
    if (occupied == isOccupied) return;
    isOccupied = occupied;
    // A model without a Window part has no glow, but it still has the Zs.
    if (windowGlow) windowGlow->SetActive(occupied);
    indicator->SetActive(occupied);
}

void ShelterOccupancyVisual::OnUpdate()
{
    const double now = Time::Unscaled();
    if (now >= nextRefresh)
    {
        nextRefresh = now + RefreshSeconds;
        sleepingOccupants = CountSleepers();
        ShowOccupied(sleepingOccupants > 0);
    }
    if (!isOccupied) return;
    const auto breath = static_cast<float>(std::sin(2.1 * now));
    indicator->SetLocalPosition(IndicatorPlace + Vector3(0, 0.025f * breath, 0));
    // The scale swings between 0.92 and 1.01, in step with the rise and fall of 0.025.
    indicator->SetLocalScale(Vector3(0.92f + 0.045f * (breath + 1)));
}
}
