#include "engine/draw/Light.h"
#include "engine/math/Numbers.h"
#include "engine/math/Rotation.h"
#include "game/buildings/BuildingPlacementPreview.h"
#include "game/buildings/models/ShelterOccupancyVisual.h"
#include "game/buildings/models/StockpileCapacityVisual.h"
#include "game/buildings/models/WoodenGateVisual.h"
#include "game/economy/ColonyWarmthSystem.h"
#include "game/economy/ResearchSystem.h"
#include "game/residents/SettlerState.h"
#include "game/society/visitors/VisitorAgent.h"
#include "game/society/visitors/VisitorSystem.h"
#include "tests/support/SmallTown.h"

#include <gtest/gtest.h>

using namespace Vantreth;

namespace
{
struct BuildingLife : testing::Test, SmallTown
{
    static bool Shows(const PlacedBuilding& building, std::string_view part)
    {
        const SceneObject* object = building.Object().Find(part);
        return object && object->IsActive();
    }
    static float YawOf(const PlacedBuilding& building, std::string_view part)
    {
        const float yaw = ToEuler(building.Object().Find(part)->LocalRotation()).y;
        return yaw > 180 ? yaw - 360 : yaw;
    }
};
}

TEST_F(BuildingLife, DoorsOpenForFriendsWhoAreAwakeAlsoWhilePaused)
{
    const PlacedBuilding& gate = Build(BuildingKind::WoodenGate, {32, 30});
    const PlacedBuilding& shelter = Build(BuildingKind::Shelter, {38, 30});
    const Vector3 atGate = gate.Object().Position(), atShelter = shelter.Object().Position();
    SettlerAgent& ada = AddResident("Ada", atGate + Vector3(1.2f, 0, 0));
    const auto& leaves = *gate.Object().Child("Completed Model")->Get<WoodenGateVisual>();

    Time::SetScale(0);
    Play(0.6);
    EXPECT_TRUE(leaves.IsOpen());
    EXPECT_NEAR(YawOf(gate, "Left Gate Hinge"), -82, 1);
    EXPECT_NEAR(YawOf(gate, "Right Gate Hinge"), 82, 1);
    EXPECT_EQ(YawOf(shelter, "Shelter Door Hinge"), 0);

    ada.Object().SetPosition(atShelter + Vector3(0, 0, -1));
    Play(0.6);
    EXPECT_EQ(YawOf(gate, "Left Gate Hinge"), 0);
    EXPECT_NEAR(YawOf(shelter, "Shelter Door Hinge"), -82, 1);

    SettlerState::Of(ada).Does(Doing::Sleeping, "Sleeping in Shelter");
    Play(0.6);
    EXPECT_EQ(YawOf(shelter, "Shelter Door Hinge"), 0);

    // Somebody comes to a colony of three.
    for (const char* name : {"Rowan", "Lyra"}) AddResident(name, atShelter + Vector3(0, 0, 9));
    Add<VisitorSystem>(Game.Visitors).Configure(Game, {});
    SceneObject& visitor = Game.Visitors->ActiveAgent()->Object();
    visitor.SetPosition(atGate);
    Play(0.6);
    EXPECT_TRUE(leaves.IsOpen());
    visitor.SetPosition(atShelter);
    Play(0.6);
    EXPECT_EQ(YawOf(shelter, "Shelter Door Hinge"), 0) << "a visitor has no home";
}

TEST_F(BuildingLife, AHearthBurnsAsLongAsItsFuelLasts)
{
    const PlacedBuilding& hearth = Build(BuildingKind::Hearth, {32, 30});
    const Light& light = *hearth.Object().Find("Hearth Firelight")->Get<Light>();
    const auto burns = [&] {
        Frames();
        const bool isLit = light.IsActive();
        for (const char* part : {"Living Fire", "Natural Fire Smoke", "Soft Firelight On Ground", "Glowing Ember"})
            EXPECT_EQ(Shows(hearth, part), isLit) << part;
        return isLit;
    };
    EXPECT_FALSE(burns()) << "nobody keeps a fire yet";

    ColonyWarmthSystem& warmth = Add<ColonyWarmthSystem>(Game.Warmth);
    VantrethSaveData record;
    record.HearthFuelEndsUnix = Time::Utc() + 10;
    warmth.Configure(Game, record);
    EXPECT_TRUE(burns());
    Time::SetScale(0);
    const float before = light.Intensity;
    Play(0.05);
    EXPECT_NE(light.Intensity, before) << "it flickers while the game is paused";
    Clock.SkipUtc(20);
    EXPECT_FALSE(burns());
}

TEST_F(BuildingLife, AShelterShowsWhoSleepsThere)
{
    const PlacedBuilding& home = Build(BuildingKind::Shelter, {32, 30});
    const PlacedBuilding& other = Build(BuildingKind::Shelter, {36, 30});
    SettlerAgent& ada = AddResident("Ada", home.Object().Position());
    ada.SetHomeAssignment(home.Data->BuildingId, 0);
    const auto sleepers = [&](const PlacedBuilding& shelter) {
        Play(0.25);
        const int count =
            shelter.Object().Child("Completed Model")->Get<ShelterOccupancyVisual>()->SleepingOccupantCount();
        EXPECT_EQ(Shows(shelter, "Shelter Sleep Indicator"), count > 0);
        EXPECT_EQ(Shows(shelter, "Warm Occupied Window"), count > 0);
        return count;
    };
    EXPECT_EQ(sleepers(home), 0);
    SettlerState& state = SettlerState::Of(ada);
    state.Begin(ResidentPause::Kind::Sleep, 60, {Doing::Sleeping, "Sleeping"});
    EXPECT_EQ(sleepers(home), 1);
    EXPECT_EQ(sleepers(other), 0);
    state.EndPause();
    EXPECT_EQ(sleepers(home), 0);
}

TEST_F(BuildingLife, AQuillWritesWhileSomethingIsStudied)
{
    const PlacedBuilding& table = Build(BuildingKind::ResearchTable, {32, 30});
    const SceneObject& quill = *table.Object().Find("Research Quill");
    const auto writes = [&] {
        Frame();
        const Vector3 before = quill.LocalPosition();
        Play(0.1);
        return quill.LocalPosition() != before;
    };
    EXPECT_FALSE(writes());
    VantrethSaveData record;
    record.ActiveResearchProject = 0;
    Add<ResearchSystem>(Game.Research).Configure(Game, record);
    EXPECT_TRUE(writes());
    Time::SetScale(0);
    EXPECT_FALSE(writes()) << "nobody studies while the game is paused";
}

TEST_F(BuildingLife, AStockpileGrowsWithItsLevelAndShowsItsGoods)
{
    const PlacedBuilding& stockpile = Build(BuildingKind::Stockpile, {32, 30});
    BuildingSaveData& data = *stockpile.Data;
    constexpr const char* tiers[] = {"Level 2 Side Rails", "Level 3 Rear Rack", "Level 4 Weather Canopy",
                                     "Level 5 Reinforcement"};
    constexpr int levels[] = {-3, 1, 2, 3, 4, 5, 99}, shown[] = {0, 0, 1, 2, 3, 4, 4};
    for (std::size_t i = 0; i < std::size(levels); ++i)
    {
        data.StockpileLevel = levels[i];
        Play(0.6);
        for (int tier = 0; tier < 4; ++tier) EXPECT_EQ(Shows(stockpile, tiers[tier]), tier < shown[i]) << levels[i];
    }

    struct Good
    {
        int BuildingSaveData::*Amount;
        const char* Group;
    };
    constexpr Good goods[] = {
        {&BuildingSaveData::StoredWood, "Stored Wood"},  {&BuildingSaveData::StoredStone, "Stored Stone"},
        {&BuildingSaveData::StoredFood, "Stored Food"},  {&BuildingSaveData::StoredIronOre, "Stored Metal"},
        {&BuildingSaveData::StoredIron, "Stored Metal"}, {&BuildingSaveData::StoredWater, "Stored Water"}};
    for (const Good& good : goods)
    {
        data.*good.Amount = 3;
        Play(0.6);
        for (const Good& other : goods)
            EXPECT_EQ(Shows(stockpile, other.Group), std::string_view(other.Group) == good.Group) << good.Group;
        data.*good.Amount = 0;
    }
}

TEST_F(BuildingLife, ThePreviewShowsFootprintStateAndTheWayAShelterFaces)
{
    auto& preview = SceneObject::Create("Preview").Add<BuildingPlacementPreview>();
    const auto find = [&](const char* part) { return preview.Object().Find(part); };
    const auto door = [&] {
        const Vector3 way = find("Shelter Ghost Door Header")->Position() - preview.Object().Position();
        return std::pair(RoundToInt(way.x * 2.5f), RoundToInt(way.z * 2.5f));
    };
    constexpr std::pair<int, int> south{0, -1}, west{-1, 0};

    preview.Show({3, 1, 4}, {0.9f, 0.9f}, PlacementPreviewState::Clear, BuildingKind::Shelter, 0);
    EXPECT_EQ(preview.State(), PlacementPreviewState::Clear);
    EXPECT_EQ(door(), south);
    const std::size_t parts = preview.Object().GetAll<Component>(true).size();
    preview.Show({3, 1, 4}, {0.9f, 0.9f}, PlacementPreviewState::Blocked, BuildingKind::Shelter, 5);
    EXPECT_EQ(door(), west);

    preview.Show({3, 1, 4}, {0.1f, 2}, PlacementPreviewState::Nearby, BuildingKind::WoodenWall, 0);
    EXPECT_FALSE(find("Shelter Placement Ghost")->IsActive());
    EXPECT_NEAR(find("East Footprint Edge")->Position().x - find("West Footprint Edge")->Position().x, 0.34f, 1e-4f);
    EXPECT_NEAR(find("North Footprint Edge")->Position().z - find("South Footprint Edge")->Position().z, 2, 1e-4f);
    EXPECT_EQ(preview.Object().GetAll<Component>(true).size(), parts) << "built once";

    preview.Hide();
    EXPECT_EQ(preview.State(), PlacementPreviewState::None);
    EXPECT_FALSE(preview.Object().IsActive());
}
