#include "engine/core/Time.h"
#include "game/camera/ResidentInspection.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/ResourceInventory.h"
#include "game/economy/store/ColonyStoreSystem.h"
#include "game/input/WorldInputController.h"
#include "game/residents/SettlerState.h"
#include "game/save/VantrethSaveData.h"
#include "game/surface/VantrethAtmosphere.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/game/hud/shell/HudPictures.h"
#include "tests/support/SmallTown.h"

namespace Vantreth
{
namespace
{
class HudFirstHourPictures : public HudPictures
{
protected:
    using enum BuildingKind;

    VantrethHud& OpenTown()
    {
        VantrethHud& hud = OpenHud();
        town = game->Buildings;
        return hud;
    }
    void SetHour(float hour) const
    {
        VantrethSaveData record;
        record.WorldTimeOfDay = hour;
        game->Atmosphere->Configure(*game, record);
    }
    // The lesson, as if it had just come.
    void Begin(Lesson lesson)
    {
        town->Cancel();
        game->Hud->SelectSettler(nullptr);
        Teach(*game, lesson);
        Play(0.5);
    }

    // The building that is being placed gets this colour, wherever on the map that is.
    void PlaceOn(PlacementPreviewState wanted, BuildingKind kind) const
    {
        game->WorldInput->SetUpdating(false);
        town->Cancel();
        town->Select(kind);
        // On the sea around the map.
        if (wanted == PlacementPreviewState::Blocked) town->UpdatePlacementPreview(nullptr, {0, 0, 0});
        for (int i = 0; i < MapSize * MapSize && town->ActivePlacementPreviewState() != wanted; ++i)
            if (WorldTile* tile = game->World->GetTile({i % MapSize, i / MapSize}))
                town->UpdatePlacementPreview(tile, tile->Object().Position());
        EXPECT_EQ(town->ActivePlacementPreviewState(), wanted);
    }
    void EndPlacing() const
    {
        town->Cancel();
        game->WorldInput->SetUpdating(true);
    }

    static constexpr int MapSize = WorldGrid::DefaultSize;
    Handle<BuildingSystem> town;
};

TEST_F(HudFirstHourPictures, Lessons)
{
    VantrethHud& hud = OpenTown();
    SettlerAgent* ada = game->Settlers().front();
    Begin(Lesson::Welcome);
    Look("lesson-1-welcome");
    Begin(Lesson::Introduction);
    Look("lesson-2-meet");
    hud.SelectSettler(ada);
    Look("lesson-2-met");

    Begin(Lesson::Storage);
    Look("lesson-3-storage");
    for (const auto& [state, name] : {std::pair(PlacementPreviewState::Clear, "green"),
                                      {PlacementPreviewState::AutoClear, "gold"},
                                      {PlacementPreviewState::Blocked, "red"}})
    {
        PlaceOn(state, Stockpile);
        Look(std::string("lesson-3-placing-") + name);
    }
    EndPlacing();
    PlacedBuilding& stockpile = Plan(*town, Stockpile, {31, 33});
    hud.TryFocusExistingBuildingPlan(Stockpile);
    Look("lesson-3-plan");
    std::string message;
    town->Demolish(&stockpile, message);
    Build(*town, Stockpile, {31, 33});
    game->Logistics->OnBuildingLayoutChanged();

    Begin(Lesson::Wood);
    Look("lesson-4-wood");
    Press("SELECT");
    Play(1);
    Look("lesson-4-tree");
    // As long as a name can be.
    const std::string name = std::exchange(ada->Record.DisplayName, "Maximiliana Kowalk");
    Look("lesson-4-long-name");
    ada->Record.DisplayName = name;
    ada->SetWorkFocus(SettlerWorkFocus::Wood);
    Look("lesson-4-work");
    ada->SetWorkFocus(SettlerWorkFocus::None);

    Begin(Lesson::Shelter);
    Look("lesson-5-shelter");
    game->Inventory->Restore(3, 0, 0, 0, 0, 0, 0, 0);
    Press("PLACE");
    Look("lesson-5-poor");
    game->Inventory->Add(ResourceKind::Wood, 30, false);
    game->Inventory->Add(ResourceKind::Food, 12, false);
    town->Cancel();
    Build(*town, Shelter, {28, 33});

    Begin(Lesson::Trust);
    Look("lesson-6-trust");
    hud.SelectSettler(ada);
    Look("lesson-6-choice");
    ada->Record.Health = 38;
    Look("lesson-6-hurt");
    ada->Record.Health = 100;
    for (const bool isNight : {false, true})
    {
        const std::string when = isNight ? "-night" : "";
        Begin(Lesson::TimeControl);
        SetHour(isNight ? 0.95f : 0.4f);
        Look("lesson-7-time" + when);
        Begin(Lesson::Tasks);
        SetHour(isNight ? 0.95f : 0.4f);
        Look("lesson-8-tasks" + when);
    }
    Press("TASKS");
    Play(0.3);
    Look("lesson-8-done");
}

TEST_F(HudFirstHourPictures, Cards)
{
    VantrethHud& hud = OpenTown();
    SettlerAgent* ada = game->Settlers().front();
    Play(1);
    hud.SelectSettler(ada);
    Look("resident-young");
    game->Inspection->FocusCameraOn(ada);
    Play(1);
    Look("resident-portrait");
    game->Inspection->ExitFocusedInspectionToWorld();

    for (int i = 0; i < 5; ++i) Build(*town, Stockpile, {26 + 2 * i, 26});
    Play(1);
    SetHour(0.95f);
    Look("resident-few");
    // Nothing can be done for anybody, and each button says why.
    game->Inventory->Restore(0, 0, 0, 0, 0, 0, 0, 0);
    SettlerState::Of(*ada).NextSocialTime = Time::Scaled() + 90;
    ada->Record.Health = 55;
    Look("resident-locked");
    hud.showResidentJobControls = true;
    Look("resident-jobs-locked");
    hud.showResidentJobControls = false;
    ada->SetWorkFocus(SettlerWorkFocus::Cooking);
    Look("resident-all");
    hud.showResidentJobControls = true;
    Look("resident-jobs");
    hud.showResidentJobControls = false;
    // As long as names can be.
    const std::string name = std::exchange(ada->Record.DisplayName, "Maximiliana Kowalk");
    SettlerAgent* rowan = game->Settlers().back();
    const std::string partner = std::exchange(rowan->Record.DisplayName, "Bartholomew Mayhem");
    Look("resident-long-names");
    ada->Record.DisplayName = name;
    rowan->Record.DisplayName = partner;
    ada->SetWorkFocus(SettlerWorkFocus::None);

    std::string message;
    for (const char* boost : {"boost_harvest", "boost_workshop", "boost_frontier"})
        game->Store->TrySimulatePurchase(boost, message);
    hud.showResidentJobControls = false;
    Look("badges-beside-card");
    hud.SelectSettler(nullptr);
    Look("badges");

    SetHour(0.4f);
    const std::pair<BuildingKind, const char*> kinds[] = {
        {Shelter, "shelter"},       {Stockpile, "stockpile"}, {Farm, "farm"},       {LumberCamp, "camp"},
        {Workshop, "workshop"},     {GuardTower, "tower"},    {Kitchen, "kitchen"}, {Clinic, "clinic"},
        {Hearth, "hearth"},         {Well, "well"},           {Bedroll, "bedroll"}, {ResearchTable, "research"},
        {ClanTownHall, "town-hall"}};
    for (const auto& [kind, name] : kinds)
    {
        PlacedBuilding& building = Build(*town, kind, {30, 31});
        if (kind == GuardTower) building.Data->Condition = 41;
        hud.SelectBuilding(&building);
        Play(0.2);
        Look(std::string("building-") + name);
        town->Demolish(&building, message);
    }
}

TEST_F(HudFirstHourPictures, Dock)
{
    VantrethHud& hud = OpenTown();
    game->Inventory->Add(ResourceKind::Wood, 200, false);
    game->Inventory->Add(ResourceKind::Stone, 200, false);
    Play(1);
    hud.BeginAlertBuildingPlacement(Farm);
    Look("dock-waiting");
    town->Cancel();
    Build(*town, Shelter, {30, 31});
    for (const auto& [state, name] : {std::pair(PlacementPreviewState::Clear, "green"),
                                      {PlacementPreviewState::AutoClear, "gold"},
                                      {PlacementPreviewState::Nearby, "blue"},
                                      {PlacementPreviewState::Blocked, "red"}})
    {
        PlaceOn(state, Farm);
        Look(std::string("dock-") + name);
    }
    EndPlacing();
    game->Inventory->Restore(1, 1, 50, 50, 0, 0, 0, 0);
    hud.BeginAlertBuildingPlacement(ClanTownHall);
    Look("dock-poor");
    game->Inventory->Restore(10, 8, 0, 0, 0, 0, 0, 0);
    Look("dock-stockpile-first");
}
}
}
