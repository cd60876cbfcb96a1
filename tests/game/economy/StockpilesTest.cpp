#include "game/economy/AgricultureSystem.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/ResearchSystem.h"
#include "game/hud/shell/HudVoices.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/society/ColonyAlertSystem.h"
#include "tests/support/SettledColony.h"
#include "tests/support/SmallTown.h"

#include <gtest/gtest.h>

namespace Vantreth
{
namespace
{
using enum ResourceKind;
using enum DeliveryFailureKind;

constexpr GridPosition Near{30, 26}, Far{30, 34};

struct StockpilesTest : testing::Test, SettledColony
{
    StockpilesTest()
    {
        Record.Wood = Record.Stone = Record.Food = Record.Water = 0;
        Build(BuildingKind::Stockpile, Near);
        Build(BuildingKind::Stockpile, Far);
    }
    ColonyLogisticsSystem& Open()
    {
        Settle();
        Stand(Resident(0), {30, 28});
        return *Game->Logistics;
    }
    // The only one, at the only stockpile, with four wood in her hands.
    SettlerSaveData& HandWoodToAda()
    {
        Record.Buildings.pop_back();
        Record.Settlers = {std::make_shared<SettlerSaveData>()};
        Record.Settlers[0]->Id = "ada";
        Record.Settlers[0]->CarriedResourceAmount = 4;
        return *Record.Settlers[0];
    }
    // Two of each for everybody: enough for the stockpiles to be choosy.
    int Feed()
    {
        const int amount = 2 * static_cast<int>(Game->Settlers().size());
        Game->Inventory->Add(Food, amount, true);
        Game->Inventory->Add(Water, amount, true);
        return 2 * amount;
    }
    int Stored(std::size_t number, ResourceKind kind) const
    {
        return ColonyLogisticsSystem::Stored(Data(number), kind);
    }
    // Which stockpile takes the load, or why none does.
    std::string Destination(ResourceKind kind) const
    {
        PlacedBuilding* stockpile;
        WorldTile* approach;
        DeliveryFailureKind failure;
        if (!Game->Logistics->TryFindDelivery(&Resident(0), kind, stockpile, approach, failure))
            return std::to_string(static_cast<int>(failure));
        EXPECT_TRUE(approach->IsWalkable());
        EXPECT_EQ(failure, None);
        return stockpile == &Building(0) ? "near" : "far";
    }
    static std::string Why(DeliveryFailureKind failure) { return std::to_string(static_cast<int>(failure)); }
};

TEST_F(StockpilesTest, GoodsLieInTheMostImportantStockpileFirstAndLeaveTheLeastImportant)
{
    Build(BuildingKind::Stockpile, {26, 30}).ConstructionStartedUnix = 1;
    Record.Buildings.back()->ConstructionComplete = false;
    ColonyLogisticsSystem& logistics = Open();
    logistics.CyclePriority(Data(1));
    EXPECT_EQ(logistics.StockpileCount(), 2);
    EXPECT_EQ(logistics.TotalCapacity(), 280);

    Game->Inventory->Add(Wood, 150, true);
    Game->Inventory->Add(Gold, 50, true);
    EXPECT_EQ(Stored(1, Wood), 140);
    EXPECT_EQ(Stored(0, Wood), 10);
    // A reward beyond the room still counts, as loose stock.
    Game->Inventory->Add(Food, 200, true);
    EXPECT_EQ(Stock(Food), 200);
    EXPECT_EQ(logistics.LooseStorage(), 70);
    EXPECT_FALSE(logistics.CanStore(Wood));

    // Room that becomes free waits for the next upgrade or change of the town.
    Game->Inventory->Spend(30, 0, 0, 0, 0);
    EXPECT_EQ(Stored(0, Wood), 0);
    EXPECT_EQ(Stored(1, Wood), 120);
    EXPECT_EQ(logistics.LooseStorage(), 70);
    logistics.OnBuildingLayoutChanged();
    EXPECT_EQ(logistics.LooseStorage(), 40);
    EXPECT_EQ(logistics.TotalStored(), 280);
}

TEST_F(StockpilesTest, ACarrierGoesWhereItsLoadFitsOrHearsWhyNot)
{
    ColonyLogisticsSystem& logistics = Open();
    Feed();
    EXPECT_EQ(Destination(Wood), "near");
    EXPECT_EQ(Destination(Gold), Why(Stockpile_Filter_Blocks_This_Resource));
    logistics.CyclePriority(Data(1));
    EXPECT_EQ(Destination(Wood), "far");
    // What cannot be reached is passed over, however important.
    CloseAround(Far);
    EXPECT_EQ(Destination(Wood), "near");
    logistics.ToggleFilter(Data(0), Wood);
    EXPECT_EQ(Destination(Wood), Why(Stockpile_Unreachable_Open_A_Gate_Or_Path));
    EXPECT_EQ(Destination(Stone), "near");
    // Whoever stands beside it already needs no way.
    Stand(Resident(0), {31, 34});
    Close({{31, 34}}, false);
    EXPECT_EQ(Destination(Wood), "far");
    logistics.ToggleFilter(Data(1), Wood);
    EXPECT_EQ(Destination(Wood), Why(Stockpile_Filter_Blocks_This_Resource));
    logistics.ToggleFilter(Data(0), Wood);
    Game->Inventory->Add(Wood, 12, true);
    Game->Inventory->Add(Stone, 280, true);
    EXPECT_EQ(Destination(Wood), Why(Storage_Full_Upgrade_Or_Build_Another_Stockpile));

    for (const std::size_t number : {0, 1}) Data(number).ConstructionComplete = false;
    for (const std::size_t number : {0, 1}) Data(number).ConstructionStartedUnix = 1;
    EXPECT_EQ(Destination(Wood), Why(Build_A_Completed_Stockpile_First));
}

// Full for this load, though not for all.
TEST_F(StockpilesTest, RoomForOtherGoodsIsNoFullStorage)
{
    ColonyLogisticsSystem& logistics = Open();
    Feed();
    logistics.ToggleFilter(Data(1), Wood);
    Data(0).StoredStone = 140 - (ColonyLogisticsSystem::StoredTotal(Data(0)) - Data(0).StoredStone);
    // Or nobody could ever pay for more of it.
    EXPECT_EQ(Destination(Wood), "near");
    EXPECT_EQ(logistics.RecordDelivery(Wood, 3, &Resident(0), &Building(0)), 3);
    EXPECT_EQ(Destination(Food), "far");
    EXPECT_EQ(logistics.WhyNotStored(Wood), None);
    for (const ResourceKind kind : {Wood, Stone}) Game->Inventory->Add(kind, 12, true);
    EXPECT_EQ(Destination(Wood), Why(Stockpile_Filter_Blocks_This_Resource));
    EXPECT_EQ(logistics.WhyNotStored(Wood), Stockpile_Filter_Blocks_This_Resource);
    EXPECT_EQ(logistics.WhyNotStored(Stone), None);
    Data(1).StoredStone = 140;
    EXPECT_EQ(logistics.WhyNotStored(Wood), Storage_Full_Upgrade_Or_Build_Another_Stockpile);
}

TEST_F(StockpilesTest, FullStorageIsToldOnceUntilATenthOfItHasBeenFree)
{
    Open();
    HudVoices& voices = *Game->Hud->Find<HudVoices>();
    Feed();
    const auto isTold = [&] {
        voices.ShowToast("Something else");
        Play(1);
        return voices.ToastText() == "Storage is full. Tap STORAGE to make room.";
    };
    const auto eat = [&](int stone) {
        Game->Inventory->Spend(0, stone, 0, 0, 0);
        Play(0.5);
        Game->Inventory->Add(Stone, stone, true);
    };
    Game->Inventory->Add(Wood, 12, true);
    Game->Inventory->Add(Stone, 300, true);
    EXPECT_FALSE(isTold()) << "nobody holds anything";
    Resident(0).Record.CarriedGameFood = 8;
    EXPECT_TRUE(isTold());
    Resident(1).Record.CarriedResourceAmount = 3;
    EXPECT_FALSE(isTold()) << "one toast for all";
    Resident(0).Record.CarriedGameFood = Resident(1).Record.CarriedResourceAmount = 0;
    eat(27);
    Resident(0).Record.CarriedGameFood = 8;
    EXPECT_FALSE(isTold()) << "after a meal";
    Resident(0).Record.CarriedGameFood = 0;
    eat(28);
    Resident(0).Record.CarriedGameFood = 8;
    EXPECT_TRUE(isTold());
}

TEST_F(StockpilesTest, ALoadIsSplitAndCountedOnce)
{
    ColonyLogisticsSystem& logistics = Open();
    Game->Inventory->Add(Wood, 137 - Feed(), true);
    Game->Inventory->Add(Stone, 140, true);
    ASSERT_EQ(ColonyLogisticsSystem::RemainingCapacity(Data(1)), 3);

    EXPECT_EQ(logistics.RecordDelivery(Wood, 9, &Resident(0), &Building(1)), 3) << "the rest stays in hand";
    EXPECT_EQ(logistics.TotalStored(), 280);
    EXPECT_EQ(Stored(0, Wood) + Stored(1, Wood), Stock(Wood));
    EXPECT_EQ(ColonyLogisticsSystem::LastDeliverySummary(Data(1)), "Ada delivered wood 0s ago");
    Clock.SkipUtc(3600);
    EXPECT_EQ(ColonyLogisticsSystem::LastDeliverySummary(Data(1)), "Ada delivered wood 1h ago");
    EXPECT_EQ(ColonyLogisticsSystem::LastDeliverySummary(Data(0)), "No carried deliveries yet");
    EXPECT_EQ(logistics.RecordDelivery(Wood, 9, &Resident(0), &Building(1)), 0);
}

// Or people would dry out beside their well, with wood in their hands.
TEST_F(StockpilesTest, WhileFoodOrWaterIsShortEveryLoadCanBeLaidDown)
{
    ColonyLogisticsSystem& logistics = Open();
    for (const ResourceKind kind : {Wood, Stone}) Game->Inventory->Add(kind, 12, true);
    Game->Inventory->Add(IronOre, 256, true);
    logistics.ToggleFilter(Data(1), Wood);
    EXPECT_EQ(Destination(Wood), "near");
    EXPECT_EQ(logistics.RecordDelivery(Wood, 4, &Resident(0), &Building(0)), 4);
    EXPECT_EQ(Stock(Wood), 16);
    EXPECT_EQ(logistics.LooseStorage(), 4);
    EXPECT_EQ(Stored(0, IronOre) + Stored(1, IronOre), 256);
    EXPECT_TRUE(logistics.CanStore(Water));
    EXPECT_FALSE(logistics.CanStore(Wood)) << "nobody cuts any more";

    Feed();
    EXPECT_EQ(Destination(Wood), Why(Storage_Full_Upgrade_Or_Build_Another_Stockpile));
    EXPECT_FALSE(logistics.CanStore(Water));
}

TEST_F(StockpilesTest, WhileGoodsAreHeapedUpWhatPeopleBringIsLaidBesideThem)
{
    for (const int z : {24, 28}) Build(BuildingKind::Shelter, {24, z});
    ColonyLogisticsSystem& logistics = Open();
    Feed();
    Game->Inventory->Add(Wood, 100, true);
    const auto warnings = [&] {
        Game->Alerts->RefreshNow();
        return Game->Alerts->WarningCount();
    };
    for (const int loose : {1000, 1001})
    {
        SCOPED_TRACE(loose);
        const bool isHeapedUp = loose > 1000;
        Game->Inventory->Add(Stone, logistics.RoomFor(Stone) + loose - logistics.LooseStorage(), true);
        EXPECT_EQ(logistics.CanStore(Wood), isHeapedUp);
        EXPECT_EQ(logistics.HasRoomForHarvest(8), isHeapedUp);
        EXPECT_EQ(Resident(0).ShouldPresentFullStorageIdle(), !isHeapedUp);
        EXPECT_EQ(warnings(), isHeapedUp ? 0 : 1);
        const int wood = Stock(Wood);
        EXPECT_EQ(logistics.RecordDelivery(Wood, 4, &Resident(0), &Building(0)), isHeapedUp ? 4 : 0);
        EXPECT_EQ(Stock(Wood), wood + (isHeapedUp ? 4 : 0));
    }
    for (const std::size_t number : {0, 1}) logistics.ToggleFilter(Data(number), Wood);
    EXPECT_FALSE(logistics.CanStore(Wood)) << "nobody cuts what is not wanted";
}

TEST_F(StockpilesTest, NobodyBringsAHarvestForWhichThereIsNoRoom)
{
    Build(BuildingKind::Farm, {26, 30});
    Record.Buildings.back()->FarmStage = FarmPlotStage::ReadyToHarvest;
    ColonyLogisticsSystem& logistics = Open();
    const int fed = Feed();
    const auto isHarvested = [&] {
        PlacedBuilding* plot;
        WorldTile* approach;
        return Game->Agriculture->TryClaimWork(&Resident(0), plot, approach);
    };
    const int harvest = Game->Agriculture->HarvestYield(Data(2).FarmCrop);
    Game->Inventory->Add(Wood, logistics.TotalCapacity() - fed - harvest + 1, true);
    EXPECT_FALSE(isHarvested());
    Game->Inventory->Spend(1, 0, 0, 0, 0);
    EXPECT_TRUE(isHarvested());
}

TEST_F(StockpilesTest, LooseGoodsLeaveRoomForWhatPeopleHold)
{
    ColonyLogisticsSystem& logistics = Open();
    Game->Inventory->Add(Stone, 500, true);
    Resident(0).Record.CarriedResourceAmount = 4;
    Resident(1).Record.CarriedGameFood = 9;
    Data(1).StockpileLevel = 2;
    logistics.OnBuildingLayoutChanged();
    EXPECT_EQ(logistics.TotalCapacity() - logistics.TotalStored(), 13);
}

TEST_F(StockpilesTest, ALoadWaitsInHandAndIsDeliveredByItself)
{
    HandWoodToAda();
    Open();
    const int fed = Feed();
    SettlerAgent& ada = Resident(0);
    const auto expectHeld = [&](const std::string& why) {
        Play(0.5);
        EXPECT_EQ(ada.CurrentActivity(), "Holding 4/4 wood - " + why);
        EXPECT_EQ(ada.CarriedResourceAmount(), 4);
    };
    CloseAround(Near);
    expectHeld("No way to the Stockpile: open a gate or path");
    CloseAround(Near, false);
    Game->Inventory->Add(Wood, 12, true);
    Game->Inventory->Add(Stone, 127 - fed, true);
    EXPECT_TRUE(Until([&] { return Stored(0, Wood) == 13; }, 10)) << ada.CurrentActivity();
    Play(0.1);
    EXPECT_EQ(ada.CurrentActivity(), "Holding 3/4 wood - storage is full");
    Game->Inventory->Spend(0, 20, 0, 0, 0);
    EXPECT_TRUE(Until([&] { return ada.CarriedResourceAmount() == 0; }, 10)) << ada.CurrentActivity();
    EXPECT_EQ(Stock(Wood), 16);
}

// Whoever held a single stone that is blocked would hold it for good.
TEST_F(StockpilesTest, WhatIsBlockedLeavesTheHandsAsItLeavesTheShelves)
{
    HandWoodToAda().CarriedGameFood = 9;
    ColonyLogisticsSystem& logistics = Open();
    const int fed = Feed() / 2;
    Game->Inventory->Add(Stone, 12, true);
    const auto toggleBoth = [&] {
        for (const ResourceKind kind : {Wood, Food}) logistics.ToggleFilter(Data(0), kind);
    };
    for (const bool isFull : {false, true})
    {
        SCOPED_TRACE(isFull);
        toggleBoth();
        if (isFull) Data(0).StoredStone += ColonyLogisticsSystem::RemainingCapacity(Data(0));
        Play(0.5);
        EXPECT_EQ(Resident(0).CarriedResourceAmount() + Resident(0).CarriedGameFood(), 0);
        EXPECT_EQ(Stored(0, Wood) + Stored(0, Food), 0);
        EXPECT_EQ(Stock(Wood), isFull ? 8 : 4);
        EXPECT_EQ(Stock(Food), fed + (isFull ? 18 : 9));
        if (isFull) continue;
        toggleBoth();
        EXPECT_EQ(Stored(0, Wood), 4) << "it is allowed again";
        EXPECT_EQ(Stored(0, Food), fed + 9);
        Resident(0).Record.CarriedResourceAmount = 4;
        Resident(0).Record.CarriedGameFood = 9;
    }
}

TEST_F(StockpilesTest, WhoeverBuildsAnotherOneHearsWhatStillNeedsRoom)
{
    for (const int z : {24, 28}) Build(BuildingKind::Shelter, {24, z});
    ColonyLogisticsSystem& logistics = Open();
    PlacedBuilding& third = Plan(*Game->Buildings, BuildingKind::Stockpile, {34, 30});
    Game->Inventory->Add(Wood, 1000 - Stock(Wood) - Stock(Stone), true);
    std::string message;
    bool isComplete = false;
    ASSERT_TRUE(Game->Buildings->TryAssignConstruction(&third, &Resident(0), message)) << message;
    while (!isComplete) ASSERT_TRUE(Game->Buildings->ContributeConstruction(&third, &Resident(0), 1000, isComplete));
    const std::string sentence = " 580 loose supplies still need room.";
    EXPECT_TRUE(Game->Hud->ToastText().ends_with(sentence)) << Game->Hud->ToastText();
    const auto detail = [&] {
        Game->Alerts->RefreshNow();
        const auto& alerts = Game->Alerts->Alerts();
        const auto full = std::ranges::find(alerts, "stockpile_full", &ColonyAlertEntry::Key);
        return full == alerts.end() ? "" : full->Detail;
    };
    EXPECT_TRUE(detail().ends_with(sentence)) << detail();

    // Blocked goods need none.
    for (const std::size_t number : {0, 1, 4}) logistics.ToggleFilter(Data(number), Wood);
    Game->Inventory->Add(Stone, 421, true);
    EXPECT_TRUE(detail().ends_with(" 1 loose supply still needs room.")) << detail();

    // In stores of thousands a single free place is no room.
    for (const std::size_t number : {0, 1, 4}) Data(number).StockpileLevel = 5;
    Game->Inventory->Add(Stone, logistics.RoomFor(Stone), true);
    for (const bool isFull : {true, false})
    {
        ASSERT_TRUE(Game->Inventory->Spend(0, 1, 0, 0, 0));
        EXPECT_EQ(detail() != "", isFull) << logistics.TotalStored() << " of " << logistics.TotalCapacity();
    }
}

TEST_F(StockpilesTest, WhoeverHasLostTheLastOneGathersWhatAnotherCosts)
{
    Record.Buildings.clear();
    ColonyLogisticsSystem& logistics = Open();
    Game->Inventory->Add(Wood, 8, true);
    Game->Inventory->Add(Stone, 6, true);
    EXPECT_FALSE(logistics.CanStore(Wood));
    EXPECT_TRUE(logistics.CanStore(Stone));
    SettlerSaveData& ada = Resident(0).Record;
    ada.CarriedGameFood = 5;
    Play(0.5);
    EXPECT_EQ(ada.CarriedGameFood, 0) << "she needs free hands";
    ada.CarriedResourceKind = Stone;
    ada.CarriedResourceAmount = 4;
    Play(0.5);
    EXPECT_EQ(Stock(Stone), 10);
    EXPECT_FALSE(logistics.CanStore(Stone));

    ada.CarriedResourceAmount = 4;
    Play(0.5);
    EXPECT_EQ(Resident(0).CurrentActivity(), "Holding 4/4 stone - Build a Stockpile first");
    Game->Inventory->Spend(0, 10, 0, 0, 0);
    Plan(*Game->Buildings, BuildingKind::Stockpile, Near);
    EXPECT_FALSE(logistics.CanStore(Stone)) << "it is paid for";
}

TEST_F(StockpilesTest, AnUpgradeIsRefusedForItsReasonOrPaidInFull)
{
    ColonyLogisticsSystem& logistics = Open();
    PlacedBuilding& stockpile = Building(0);
    std::string message;
    const auto refusal = [&] { return logistics.TryUpgradeStockpile(&stockpile, message) ? "" : message; };
    EXPECT_EQ(refusal(), "Level 2 needs 12 wood + 4 stone.");
    Game->Inventory->Add(Wood, 240, true);
    Game->Inventory->Add(Stone, 104, true);
    EXPECT_EQ(logistics.LooseStorage(), 64);
    EXPECT_EQ(refusal(), "");
    EXPECT_EQ(message, "Stockpile upgraded to level 2. It now holds 220 supplies.");
    EXPECT_EQ(Stock(Wood), 228);
    EXPECT_EQ(logistics.LooseStorage(), 0) << "the new room is used at once";
    Game->Inventory->Add(Wood, 165, true);
    EXPECT_EQ(refusal(), "");
    EXPECT_EQ(message, "Stockpile upgraded to level 3. It now holds 320 supplies. 1 loose supply still needs room.");
    EXPECT_EQ(refusal(), "Level 4 needs Trail Logistics research.");
    stockpile.Data->StockpileLevel = 5;
    EXPECT_EQ(refusal(), "This Stockpile is already level 5.");
    stockpile.Data->ConstructionStartedUnix = 1;
    stockpile.Data->ConstructionComplete = false;
    EXPECT_EQ(refusal(), "Finish building this Stockpile before upgrading it.");
    EXPECT_EQ(ColonyLogisticsSystem::UpgradeCostText(4), "48 wood + 36 stone + 5 iron");
}

TEST_F(StockpilesTest, WhatAFileSaysIsBroughtIntoItsLimits)
{
    BuildingSaveData& stockpile = *Record.Buildings[0];
    stockpile.StockpileConfigured = true;
    stockpile.StockpileFilterMask = -1;
    stockpile.StockpilePriority = static_cast<StockpilePriorityKind>(77);
    stockpile.StockpileLevel = 0;
    stockpile.StoredWood = 100;
    stockpile.StoredStone = -50;
    stockpile.StoredFood = 60;
    stockpile.StoredWater = 2147483647;
    Open();
    EXPECT_EQ(ColonyLogisticsSystem::StoredSummary(Data(0)),
              "Wood 100  -  Stone 0  -  Food 40\nOre 0  -  Iron 0  -  Water 0");
    EXPECT_EQ(ColonyLogisticsSystem::FilterSummary(Data(0)), "wood, stone, food, iron ore, iron, water");
    EXPECT_EQ(Data(0).StockpilePriority, StockpilePriorityKind::Critical);
    EXPECT_EQ(Data(0).StockpileLevel, 1);
}

TEST_F(StockpilesTest, OldStockpilesLearnedAboutLevelsAndWater)
{
    BuildingSaveData& stockpile = *Record.Buildings[0];
    stockpile.StockpileConfigured = true;
    stockpile.StockpileFilterMask = 3;
    stockpile.StockpileLevel = 4;
    stockpile.StoredWood = 20;
    stockpile.StoredWater = 9;
    struct Case
    {
        int Version, Level, Filter, Wood, Water;
    };
    for (const Case& c :
         {Case{46, 1, 95, 0, 0}, Case{50, 1, 67, 20, 0}, Case{127, 1, 3, 20, 9}, Case{128, 4, 3, 20, 9}})
    {
        SettleFrom(c.Version);
        EXPECT_EQ(Data(0).StockpileLevel, c.Level) << c.Version;
        EXPECT_EQ(Data(0).StockpileFilterMask, c.Filter) << c.Version;
        EXPECT_EQ(Stored(0, Wood), c.Wood) << c.Version;
        EXPECT_EQ(Stored(0, Water), c.Water) << c.Version;
    }
}
}
}
