#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/AgricultureSystem.h"
#include "game/economy/ColonyHydrationSystem.h"
#include "game/economy/ExtractionSystem.h"
#include "game/economy/ProductionSystem.h"
#include "game/economy/ResearchSystem.h"
#include "game/world/WorldTile.h"
#include "tests/support/SmallColony.h"

#include <functional>
#include <gtest/gtest.h>

namespace Vantreth
{
namespace
{
struct Workplace
{
    const char* Name;
    BuildingKind Kind;
    float WorkSeconds;
    // The sentence, if it has one.
    std::function<bool(SettlerAgent*, std::string&)> Claim;
    std::function<bool(SettlerAgent*, float, bool&, std::string&)> Work;
    std::function<void(SettlerAgent*)> Release;
    const char* Result;
};

// A town of one building of each kind that offers work, and two residents.
struct WorkSitesTest : testing::Test, SmallColony
{
    VantrethSaveData Record;
    BuildingSystem& town = Add<BuildingSystem>(Game.Buildings);
    ResearchSystem& research = Add<ResearchSystem>(Game.Research);
    ProductionSystem& workshop = Add<ProductionSystem>(Game.Production);
    ExtractionSystem& sites = Add<ExtractionSystem>(Game.Extraction);
    AgricultureSystem& farms = Add<AgricultureSystem>(Game.Agriculture);
    ColonyHydrationSystem& wells = Add<ColonyHydrationSystem>(Game.Hydration);
    SettlerAgent& ada = AddResident("Ada", {0, 0, 0});
    SettlerAgent& rowan = AddResident("Rowan", {1, 0, 0});
    PlacedBuilding *site = nullptr, *approachedSite = nullptr;
    WorldTile* approach = nullptr;

    WorkSitesTest()
    {
        town.Configure(Game, Record);
        CompleteBoot();
        Open();
    }
    void Open()
    {
        research.Configure(Game, Record);
        workshop.Configure(Game, Record);
        sites.Configure(Game, Record);
        farms.Configure(Game, Record);
        wells.Configure(Game, Record);
    }
    void Reopen()
    {
        research.Capture(Record);
        workshop.Capture(Record);
        sites.Capture(Record);
        farms.Capture(Record);
        wells.Capture(Record);
        Open();
    }
    PlacedBuilding& Build(BuildingKind kind, int x, int z)
    {
        BuildingSaveData record;
        record.Kind = kind;
        record.X = x;
        record.Z = z;
        PlacedBuilding* building = town.Restore(record, Record.Version);
        EXPECT_TRUE(building);
        return *building;
    }

    std::vector<Workplace> Workplaces()
    {
        const auto extract = [this](ResourceKind kind) {
            return [this, kind](SettlerAgent* worker, std::string& sentence) {
                return sites.TryClaimWork(worker, kind, site, approach, sentence);
            };
        };
        const auto shift = [this](SettlerAgent* worker, float seconds, bool& completed, std::string& result) {
            ResourceKind kind{};
            int amount = 0;
            return sites.ContributeWork(site, worker, seconds, completed, kind, amount, result);
        };
        const auto leaveSite = [this](SettlerAgent* worker) { sites.ReleaseWork(site, worker); };
        return {
            {"workshop", BuildingKind::Workshop, 10,
             [this](SettlerAgent* worker, std::string& s) { return workshop.TryClaimWork(worker, site, approach, s); },
             [this](SettlerAgent* worker, float seconds, bool& completed, std::string& result) {
                 return workshop.ContributeWork(worker, seconds, completed, result);
             },
             [this](SettlerAgent* worker) { workshop.ReleaseWork(worker); }, "Rowan completed Stone Bricks."},
            {"research", BuildingKind::ResearchTable, 18,
             [this](SettlerAgent* worker, std::string& s) { return research.TryClaimWork(worker, site, approach, s); },
             [this](SettlerAgent* worker, float seconds, bool& completed, std::string& result) {
                 return research.ContributeWork(worker, seconds, completed, result);
             },
             [this](SettlerAgent* worker) { research.ReleaseWork(worker); },
             "Rowan discovered Hearthkeeping. Permanent bonus: Settlers recover health 25% faster."},
            {"lumber camp", BuildingKind::LumberCamp, 8, extract(ResourceKind::Wood), shift, leaveSite,
             "Rowan finished a Lumber Camp shift and loaded 4 wood."},
            {"quarry", BuildingKind::Quarry, 8, extract(ResourceKind::Stone), shift, leaveSite,
             "Rowan finished a Stone Quarry shift and loaded 4 stone."},
            {"farm", BuildingKind::Farm, 4,
             [this](SettlerAgent* worker, std::string&) { return farms.TryClaimWork(worker, site, approach); },
             [this](SettlerAgent* worker, float seconds, bool& completed, std::string& result) {
                 int food = 0;
                 CropKind crop{};
                 return farms.ContributeWork(site, worker, seconds, completed, result, food, crop);
             },
             [this](SettlerAgent* worker) { farms.ReleaseWork(site, worker); }, "Rowan planted root vegetables."},
            {"well", BuildingKind::Well, 7,
             [this](SettlerAgent* worker, std::string& s) { return wells.TryClaimWork(worker, site, approach, s); },
             [this](SettlerAgent* worker, float seconds, bool& completed, std::string& result) {
                 int amount = 0;
                 return wells.ContributeWork(site, worker, seconds, completed, amount, result);
             },
             [this](SettlerAgent* worker) { wells.ReleaseWork(site, worker); },
             "Rowan drew 4 clean water and lifted the bucket for delivery."},
        };
    }
};
}

TEST_F(WorkSitesTest, WhatOneLeavesHalfDoneAnotherFinishes)
{
    Game.Inventory->Add(ResourceKind::Stone, 50, false);
    Game.Inventory->Add(ResourceKind::Food, 50, false);
    int x = 25;
    for (const Workplace& place : Workplaces())
    {
        SCOPED_TRACE(place.Name);
        std::string sentence, result;
        bool completed = false;
        EXPECT_FALSE(place.Claim(&ada, sentence)) << "before it stands";

        Build(place.Kind, x += 2, 33);
        farms.OnFarmLayoutChanged();
        workshop.TryQueue(1, sentence);
        research.TryUnlock(0, sentence);

        ASSERT_TRUE(place.Claim(&ada, sentence)) << sentence;
        EXPECT_TRUE(approach && approach->IsWalkable());
        EXPECT_FALSE(place.Claim(&rowan, sentence)) << "one worker at a time";
        ASSERT_TRUE(place.Claim(&ada, sentence)) << "its own claim stays";
        EXPECT_TRUE(place.Work(&ada, place.WorkSeconds / 2, completed, result));
        EXPECT_FALSE(completed);
        PlacedBuilding* half = site;
        place.Release(&rowan);
        site = half;
        EXPECT_TRUE(place.Work(&ada, 0, completed, result)) << "only the worker can leave";
        place.Release(&ada);
        EXPECT_FALSE(place.Work(&ada, 1, completed, result));

        // A restart keeps the work and frees the place.
        ASSERT_TRUE(place.Claim(&ada, sentence)) << sentence;
        Reopen();
        ASSERT_TRUE(place.Claim(&rowan, sentence)) << sentence;
        EXPECT_TRUE(place.Kind == BuildingKind::Farm || sentence.ends_with(" at 50%.")) << sentence;
        EXPECT_TRUE(place.Work(&rowan, place.WorkSeconds / 2 + 0.001f, completed, result));
        EXPECT_TRUE(completed);
        EXPECT_EQ(result, place.Result);
        EXPECT_FALSE(place.Work(&rowan, 1, completed, result)) << "a finished unit ends the claim";
    }
    EXPECT_EQ(workshop.CraftedCount(CraftRecipeId::StoneBricks), 1);
    EXPECT_EQ(workshop.LaborActionsCompleted(), 1);
    EXPECT_EQ(sites.LaborActionsCompleted(), 2);
    EXPECT_FLOAT_EQ(research.RecoveryMultiplier(), 1.25f);
}

TEST_F(WorkSitesTest, SitesRestAndPauseAndSayWhy)
{
    PlacedBuilding& well = Build(BuildingKind::Well, 32, 33);
    std::string sentence, result;
    bool completed = false;
    int water = 0;
    ASSERT_TRUE(wells.TryClaimWork(&ada, site, approach, sentence));
    ASSERT_TRUE(wells.ContributeWork(site, &ada, 3.5f, completed, water, result));
    ASSERT_TRUE(wells.ToggleWell(&well, sentence));
    EXPECT_FALSE(wells.IsClaimValid(&well, &ada));
    EXPECT_EQ(wells.SiteStatus(&well), "PAUSED at 50% - saved until resumed\n"
                                       "0 completed draws - water enters inventory only after delivery");
    EXPECT_FALSE(wells.TryClaimWork(&ada, site, approach, sentence));
    EXPECT_EQ(sentence, "No ready Water Well is available.");

    ASSERT_TRUE(wells.ToggleWell(&well, sentence));
    ASSERT_TRUE(wells.TryClaimWork(&ada, site, approach, sentence));
    ASSERT_TRUE(wells.ContributeWork(site, &ada, 4, completed, water, result));
    EXPECT_EQ(water, 4);
    EXPECT_TRUE(wells.SiteStatus(&well).starts_with("Water level recovering - ready in 0:18"));
    EXPECT_FALSE(wells.HasAvailableWork());
    Clock.SkipUtc(18);
    Frame();
    EXPECT_TRUE(wells.HasAvailableWork());
}

TEST_F(WorkSitesTest, TheWorkshopTakesSixPaidProjectsInTheirOrder)
{
    std::string sentence;
    EXPECT_FALSE(workshop.TryQueue(0, sentence));
    EXPECT_EQ(sentence, "Build a Workshop before queuing production.");
    Build(BuildingKind::Workshop, 32, 33);
    Game.Inventory->SpendUpTo(ResourceKind::Wood, 1000);
    EXPECT_FALSE(workshop.TryQueue(0, sentence));
    EXPECT_EQ(sentence, "Timber Parts needs 8 wood.");
    EXPECT_FALSE(workshop.TryQueue(7, sentence));
    EXPECT_EQ(sentence, "Research Bloomery Methods before crafting Iron Sword.");

    Game.Inventory->Add(ResourceKind::Stone, 8, false);
    Game.Inventory->Add(ResourceKind::Wood, 15, false);
    EXPECT_FALSE(workshop.TryQueue(0, sentence)) << "there is no Stockpile";
    EXPECT_EQ(sentence, "Build a Stockpile first, or nobody can gather much.");
    Game.Inventory->Add(ResourceKind::Wood, 85, false);
    ASSERT_TRUE(workshop.TryQueue(0, sentence));
    EXPECT_EQ(sentence, "Timber Parts reserved. Assign Industry Duty or enable Crafting work (8s of labor).");
    for (int i = 0; i < 5; ++i) ASSERT_TRUE(workshop.TryQueue(0, sentence));
    EXPECT_EQ(sentence, "Timber Parts reserved in the Workshop queue (6 total).");
    EXPECT_EQ(Game.Inventory->Get(ResourceKind::Wood), 100 - 6 * 8);
    EXPECT_FALSE(workshop.TryQueue(0, sentence));
    EXPECT_EQ(Game.Inventory->Get(ResourceKind::Wood), 100 - 6 * 8);

    // Projects that wait for nobody begin at the next start.
    workshop.Capture(Record);
    Record.ActiveCraftRecipe = -1;
    workshop.Configure(Game, Record);
    EXPECT_EQ(workshop.ActiveRecipeName(), "Timber Parts");
}

TEST_F(WorkSitesTest, OldWorkshopsFinishWhatTheClockHasDone)
{
    Record.Version = 50;
    Record.ActiveCraftRecipe = 0;
    Record.ActiveCraftEndsUnix = Time::Utc() - 11;
    Record.CraftQueue = {1, 1, 6};
    workshop.Configure(Game, Record);
    EXPECT_EQ(workshop.CraftedCount(CraftRecipeId::TimberParts), 1);
    EXPECT_EQ(workshop.CraftedCount(CraftRecipeId::StoneBricks), 1);
    EXPECT_EQ(workshop.ActiveRecipeName(), "Stone Bricks");
    EXPECT_NEAR(workshop.ActiveProgress(), 0.1f, 0.001f);
    EXPECT_EQ(workshop.QueueCount(), 2);
}

TEST_F(WorkSitesTest, FarmsRipenByTheRealClockAndPayTheirSeed)
{
    PlacedBuilding& plot = Build(BuildingKind::Farm, 32, 33);
    Game.Inventory->Add(ResourceKind::Food, 10, false);
    const auto stock = [&](ResourceKind kind) { return Game.Inventory->Get(kind); };
    const int food = stock(ResourceKind::Food), water = stock(ResourceKind::Water);
    std::string sentence, result;
    bool completed = false;
    int harvest = 0;
    CropKind crop{};

    ASSERT_TRUE(farms.TrySelectCrop(2, sentence));
    EXPECT_EQ(sentence, "1 plot reserved for medicinal herbs. Farmers will plant using 1 food and 2 water.");
    EXPECT_EQ(stock(ResourceKind::Food), food - 1);
    EXPECT_EQ(stock(ResourceKind::Water), water - 2);
    ASSERT_TRUE(farms.TryClaimWork(&ada, site, approach));
    ASSERT_TRUE(farms.ContributeWork(site, &ada, 4, completed, result, harvest, crop));
    EXPECT_EQ(farms.PlotStatus(&plot), "Medicinal Herbs growing  0%\n02:00 to maturity");
    EXPECT_FALSE(farms.TryClaimWork(&ada, site, approach));

    Toast();
    Clock.SkipUtc(121);
    Play(1);
    EXPECT_EQ(Toast(), "1 farm plot is ready to harvest.");
    ASSERT_TRUE(farms.TryClaimWork(&ada, site, approach));
    ASSERT_TRUE(farms.ContributeWork(site, &ada, 5, completed, result, harvest, crop));
    EXPECT_EQ(result, "Ada gathered 3 food for delivery and prepared medicine.");
    EXPECT_EQ(workshop.CraftedCount(CraftRecipeId::MedicinePack), 1);
    EXPECT_EQ(farms.PlantingCount(), 1) << "reserved again";

    farms.OnFarmRemoved(*plot.Data);
    EXPECT_EQ(stock(ResourceKind::Food), food - 1);
    farms.OnFarmRemoved(*plot.Data);
    EXPECT_EQ(stock(ResourceKind::Food), food - 1) << "given back once";
}

// Two people live here.
TEST_F(WorkSitesTest, FallowFieldsAreSownAgainAsSoonAsThereIsSeed)
{
    for (const int x : {27, 30, 33}) Build(BuildingKind::Farm, x, 33);
    const auto stock = [&](int food, int water) {
        Game.Inventory->Restore(0, 0, food, 0, 0, 0, water, 0);
        Play(1);
        return farms.PlantingCount();
    };
    EXPECT_EQ(stock(1, 1), 0);
    EXPECT_EQ(stock(1, 2), 1) << "the first field takes the last food";
    EXPECT_EQ(stock(2, 4), 1) << "the next one would leave one of them hungry";
    EXPECT_EQ(stock(3, 3), 1) << "or thirsty";
    EXPECT_EQ(stock(3, 4), 2);
    EXPECT_EQ(Game.Inventory->Get(ResourceKind::Food), 2);
    EXPECT_EQ(Game.Inventory->Get(ResourceKind::Water), 2);

    std::string sentence;
    farms.ToggleAutoReplant(sentence);
    EXPECT_EQ(stock(50, 50), 2);
}
}
