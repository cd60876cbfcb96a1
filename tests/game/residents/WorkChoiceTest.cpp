#include "game/appearance/DoingLooks.h"
#include "game/economy/AgricultureSystem.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/store/ColonyStoreSystem.h"
#include "game/frontier/wildlife/WildlifeAgent.h"
#include "game/frontier/wildlife/WildlifeSystem.h"
#include "game/society/story/BeginnerTutorialSystem.h"
#include "tests/game/residents/PeopleAtWork.h"
#include "tests/support/SettledColony.h"
#include "tests/support/StillAnimals.h"

using namespace Vantreth;

namespace
{
struct WorkChoice : PeopleAtWork
{
    WorkChoice()
    {
        Rowan.SetOnExpedition(true);
        WorkAllDay(Ada);
        Ada.Record.JobPriorities.assign(JobPriorityCount, 0);
        Build(BuildingKind::Stockpile, {34, 34});
        Own(ResourceKind::Wood, 30);
        Own(ResourceKind::Stone, 30);
        Own(ResourceKind::Food, 20);
    }
    void Own(ResourceKind kind, int amount) { Game.Inventory->Add(kind, amount - Game.Inventory->Get(kind), true); }
    void Prefer(ResidentJobKind job, ResidentPriorityLevel level)
    {
        Ada.Record.JobPriorities[static_cast<std::size_t>(job)] = static_cast<int>(level);
    }
    // What she begins first, from free hands.
    std::string Chooses()
    {
        Ada.SetWorkFocus(SettlerWorkFocus::None);
        Ada.SetOnExpedition(true);
        Ada.SetOnExpedition(false);
        Frames(1);
        return Ada.CurrentActivity();
    }
};

}

TEST_F(WorkChoice, MarkedTreesComeFirstThenPrioritiesFromHighToLow)
{
    using enum ResidentPriorityLevel;
    ResourceNode& tree = Grow(ResourceKind::Wood, {27, 30});
    Grow(ResourceKind::Stone, {27, 33});
    EXPECT_EQ(Chooses(), "No priority work available");

    ASSERT_TRUE(Game.JobBoard->Queue(&tree, Message));
    EXPECT_EQ(Chooses(), "Walking to tree");
    Game.JobBoard->Complete(Game.JobBoard->Jobs().front().get());

    Prefer(ResidentJobKind::Wood, Normal);
    Prefer(ResidentJobKind::Stone, Normal);
    EXPECT_EQ(Chooses(), "Walking to tree");
    Own(ResourceKind::Stone, 29);
    EXPECT_EQ(Chooses(), "Walking to stone");
    Prefer(ResidentJobKind::Wood, High);
    EXPECT_EQ(Chooses(), "Walking to tree");
    Plan(BuildingKind::Shelter, {33, 27});
    EXPECT_EQ(Chooses(), "Walking to tree");
    Prefer(ResidentJobKind::Construction, High);
    EXPECT_EQ(Chooses(), "Hauling supplies to Shelter");

    Prefer(ResidentJobKind::Construction, Off);
    Own(ResourceKind::Wood, 500);
    EXPECT_EQ(Chooses(), "Storage is full - tap STORAGE");
    ASSERT_TRUE(Game.Store->TrySimulatePurchase("resources_starter", Message)) << Message;
    EXPECT_EQ(Chooses(), "Walking to tree") << "beside such a heap it makes no difference";
}

// A hundred who get up together would make one long frame of each search.
TEST_F(WorkChoice, EverybodySearchesAtMomentsOfItsOwn)
{
    Rowan.SetOnExpedition(false);
    WorkAllDay(Rowan);
    Rowan.Record.JobPriorities.assign(JobPriorityCount, 0);
    Step = 1 / 60.0;
    const std::pair<SettlerWorkFocus, int> searchesInNineSeconds[] = {{SettlerWorkFocus::None, 20},
                                                                      {SettlerWorkFocus::Industry, 6}};
    for (const auto& [duty, expected] : searchesInNineSeconds)
    {
        std::array<int, 2> searches{};
        int together = 0;
        for (SettlerAgent* resident : {&Ada, &Rowan}) resident->SetWorkFocus(duty);
        Frames(1);
        for (int frame = 0; frame < 540; ++frame)
        {
            const double ada = SettlerState::Of(Ada).NextJobCheck, rowan = SettlerState::Of(Rowan).NextJobCheck;
            Frames(1);
            const bool hasAda = SettlerState::Of(Ada).NextJobCheck != ada;
            const bool hasRowan = SettlerState::Of(Rowan).NextJobCheck != rowan;
            searches[0] += hasAda;
            searches[1] += hasRowan;
            together += hasAda && hasRowan;
        }
        EXPECT_NEAR(searches[0], expected, 1);
        EXPECT_NEAR(searches[1], expected, 1);
        EXPECT_EQ(together, 0);
    }
}

// A wall could take a gate, so nobody steps out past it.
TEST_F(WorkChoice, WhoeverIsShutInSaysWhatHelps)
{
    Build(BuildingKind::Farm, {30, 26});
    const PlacedBuilding& well = Build(BuildingKind::Well, {34, 27});
    for (int x = 36; x <= 42; ++x)
        for (int z = 36; z <= 40; ++z)
            if (x == 36 || x == 42 || z == 36 || z == 40) Tile(x, z)->SetOccupied(true, true);
    Place(Ada, {39, 38});
    Prefer(ResidentJobKind::Wood, ResidentPriorityLevel::Normal);
    Own(ResourceKind::Wood, 2100);
    const auto says = [&](SettlerWorkFocus duty, const std::string& sentence) {
        Ada.SetWorkFocus(duty);
        EXPECT_TRUE(Until([&] { return Ada.CurrentActivity() == sentence; }, 4)) << Ada.CurrentActivity();
    };
    says(SettlerWorkFocus::None, "No way out: move a house or open a gate");
    // Beside full stores, too, if nobody can pay for more room.
    Own(ResourceKind::Wood, 50);
    Own(ResourceKind::Stone, 2);
    Own(ResourceKind::Food, 500);
    says(SettlerWorkFocus::None, "No way out: move a house or open a gate");
    says(SettlerWorkFocus::Wood, "No way out: move a house or open a gate");
    says(SettlerWorkFocus::Farming, "No way out: move a house or open a gate");
    Own(ResourceKind::Stone, 30);
    says(SettlerWorkFocus::None, "Storage is full - tap STORAGE");
    Own(ResourceKind::Wood, 2100);
    says(SettlerWorkFocus::Wood, "No way out: move a house or open a gate");
    says(SettlerWorkFocus::Stone, "No way out: move a house or open a gate");
    says(SettlerWorkFocus::Farming, "No way to a Farm Plot: open a gate or path");
    says(SettlerWorkFocus::Water, "No way to a Water Well: open a gate or path");

    Tile(36, 38)->SetOccupied(false);
    well.Data->AssignedWaterWorkerId = Rowan.SettlerId();
    // Whoever can walk out can also fetch what more room costs.
    Own(ResourceKind::Wood, 50);
    Own(ResourceKind::Stone, 2);
    Own(ResourceKind::Food, 1000);
    says(SettlerWorkFocus::None, "Storage is full - tap STORAGE");
    Own(ResourceKind::Wood, 2100);
    says(SettlerWorkFocus::None, "Resting: plenty of wood");
    says(SettlerWorkFocus::Wood, "Waiting for wood");
    says(SettlerWorkFocus::Stone, "Waiting for stone");
    says(SettlerWorkFocus::Water, "Waiting for a ready Water Well");
}

TEST(OnAnIslet, NobodyIsShutInByHouses)
{
    SettledColony colony;
    colony.Record.Seed = 27;
    colony.Record.TutorialStage = 8;
    for (int id = 0; id < SeededWorld::TileCount; ++id) colony.Record.DepletedResourceIds.push_back(id);
    colony.Build(BuildingKind::Stockpile, {30, 26});
    const VantrethGame& game = colony.Settle();
    SettlerAgent& ada = colony.Resident(0);
    ada.Object().SetPosition(game.World->GetStandingPosition({55, 2}));
    colony.Play(3);
    EXPECT_EQ(ada.CurrentActivity(), "No priority work available");
}

// Also on the first land, where nothing grows back. Whoever is told to fell waits for nothing.
TEST(WorkInPlenty, LeavesTheLandTimeToRecover)
{
    using enum ResidentPriorityLevel;
    constexpr int FirstLand = 7;
    struct Stock
    {
        int Wood, Stone, OwedTrees, OwedStones;
        const char* Chosen;
        ResidentPriorityLevel WoodWork = Normal;
    };
    for (const Stock& stock : {Stock{2100, 2100, 19, 0, "wood"},
                               {2100, 2100, 20, 0, "RESTING: PLENTY OF WOOD"},
                               {2100, 2100, 0, 20, "RESTING: PLENTY OF WOOD"},
                               {2100, 2100, 20, 0, "RESTING: PLENTY OF STONE", Off},
                               {2100, 1900, 30, 30, "stone"},
                               {1900, 2100, 30, 30, "wood"}})
    {
        SettledColony colony;
        // Nothing has to lie beside them.
        for (int x = 24; x <= 36; x += 2) colony.Build(BuildingKind::Stockpile, {x, 26}).StockpileLevel = 5;
        colony.Record.UnlockRadius = FirstLand;
        colony.Record.TutorialStage = 8;
        colony.Record.Wood = stock.Wood;
        colony.Record.Stone = stock.Stone;
        colony.Record.PendingWoodRegrowth = stock.OwedTrees;
        colony.Record.PendingStoneRegrowth = stock.OwedStones;
        colony.Settle().Logistics->OnBuildingLayoutChanged();
        ASSERT_EQ(colony.Game->Logistics->LooseStorage(), 0);
        SettlerAgent& ada = colony.Resident(0);
        const auto gathers = [&](ResidentPriorityLevel woodWork) {
            ada.Record.JobPriorities[static_cast<std::size_t>(ResidentJobKind::Wood)] = static_cast<int>(woodWork);
            colony.Play(10);
            const ResourceNode* node = ada.GatherTarget();
            EXPECT_TRUE(node || IsPassing(ada.WhatItDoes())) << "it would flash between two jobs";
            return node ? ColonyLogisticsSystem::ShortName(node->Kind()) : PlateOf(ada.WhatItShows());
        };
        EXPECT_EQ(gathers(stock.WoodWork), stock.Chosen) << stock.Wood << " wood, " << stock.OwedTrees << " trees owed";
        ada.SetWorkFocus(SettlerWorkFocus::None);
        EXPECT_EQ(gathers(High), "wood");
        ada.SetWorkFocus(SettlerWorkFocus::Stone);
        EXPECT_EQ(gathers(High), "stone");
    }
}

TEST_F(WorkChoice, HuntingStopsWhenThereIsEnoughFoodForItsPriority)
{
    // The last two are spared.
    for (int i = 0; i < 3; ++i) PutAnimal(Game, WildlifeKind::Deer, World.GetStandingPosition({26, 30}));

    PlacedBuilding& stockpile = Build(BuildingKind::Stockpile, {38, 34});
    stockpile.Data->StockpileLevel = 5;
    const auto hunts = [&](ResidentPriorityLevel level, int food) {
        Prefer(ResidentJobKind::Hunting, level);
        Own(ResourceKind::Food, food);
        return Chooses() == "Priority hunt: deer";
    };
    EXPECT_TRUE(hunts(ResidentPriorityLevel::Low, 169));
    EXPECT_FALSE(hunts(ResidentPriorityLevel::Low, 170));
    EXPECT_TRUE(hunts(ResidentPriorityLevel::Normal, 319));
    EXPECT_FALSE(hunts(ResidentPriorityLevel::Normal, 320));
    EXPECT_TRUE(hunts(ResidentPriorityLevel::High, 320));
}

TEST_F(WorkChoice, WhoeverFindsNothingToEatHuntsWhileItStillCan)
{
    ResourceNode& tree = Grow(ResourceKind::Wood, {27, 30}, 50);
    for (int i = 0; i < 3; ++i) PutAnimal(Game, WildlifeKind::Deer, World.GetStandingPosition({26, 30}));
    Prefer(ResidentJobKind::Wood, ResidentPriorityLevel::High);
    Prefer(ResidentJobKind::Hunting, ResidentPriorityLevel::Low);
    Own(ResourceKind::Food, 0);
    EXPECT_EQ(Chooses(), "Walking to tree");
    Ada.Record.Hunger = 25;
    EXPECT_EQ(Chooses(), "Priority hunt: deer");
    Prefer(ResidentJobKind::Hunting, ResidentPriorityLevel::Off);
    EXPECT_EQ(Chooses(), "Walking to tree");

    // On duty between two loads.
    ASSERT_TRUE(Ada.TryAssignContinuousResource(&tree, Message)) << Message;
    Prefer(ResidentJobKind::Hunting, ResidentPriorityLevel::Low);
    EXPECT_TRUE(Until([&] { return Ada.HasActiveHuntOrder(); }, 30)) << Ada.CurrentActivity();
    EXPECT_EQ(Ada.WorkFocus(), SettlerWorkFocus::Wood);
}

TEST_F(WorkChoice, WhoeverCannotBringHomeWhatItsWorkYieldsSaysWhy)
{
    BuildingSaveData& stockpile = *Game.Buildings->PlacedBuildings().front()->Data;
    BuildingSaveData& field = *Build(BuildingKind::Farm, {26, 26}).Data;
    Build(BuildingKind::Well, {26, 34});
    field.FarmStage = FarmPlotStage::ReadyToHarvest;
    Own(ResourceKind::Water, 20);
    // With its duty, and by its priorities.
    const auto tells = [&](SettlerWorkFocus duty, ResidentJobKind job) {
        Ada.SetWorkFocus(duty);
        Frames(2);
        const std::string told = Ada.CurrentActivity();
        Ada.SetWorkFocus(SettlerWorkFocus::None);
        Prefer(job, ResidentPriorityLevel::Normal);
        EXPECT_EQ(Chooses(), told);
        Prefer(job, ResidentPriorityLevel::Off);
        return told;
    };
    const struct
    {
        ResourceKind Kind;
        SettlerWorkFocus Duty;
        ResidentJobKind Job;
        const char* Sentence;
    } blocked[] = {
        {ResourceKind::Food, SettlerWorkFocus::Farming, ResidentJobKind::Farming,
         "No Stockpile accepts food - tap STORAGE"},
        {ResourceKind::Wood, SettlerWorkFocus::Wood, ResidentJobKind::Wood, "No Stockpile accepts wood - tap STORAGE"},
        {ResourceKind::Stone, SettlerWorkFocus::Stone, ResidentJobKind::Stone,
         "No Stockpile accepts stone - tap STORAGE"},
        {ResourceKind::Water, SettlerWorkFocus::Water, ResidentJobKind::Water,
         "No Stockpile accepts water - tap STORAGE"},
    };
    for (const auto& [kind, duty, job, sentence] : blocked)
    {
        Game.Logistics->ToggleFilter(stockpile, kind);
        EXPECT_EQ(tells(duty, job), sentence);
        Game.Logistics->ToggleFilter(stockpile, kind);
    }

    const auto leaveRoom = [&](int room) {
        stockpile.StoredStone += ColonyLogisticsSystem::RemainingCapacity(stockpile) - room;
    };
    leaveRoom(9);
    EXPECT_EQ(tells(SettlerWorkFocus::Farming, ResidentJobKind::Farming),
              "Ripe crops need 10 free places - tap STORAGE");
    leaveRoom(0);
    EXPECT_EQ(tells(SettlerWorkFocus::Farming, ResidentJobKind::Farming), "Storage is full - tap STORAGE");

    leaveRoom(10);
    Ada.SetWorkFocus(SettlerWorkFocus::Farming);
    EXPECT_TRUE(Until([&] { return Ada.IsReturningCrop(); }, 60)) << Ada.CurrentActivity();
}

TEST_F(WorkChoice, AFieldIsReapedOnceThereIsRoomForItsOwnHarvest)
{
    BuildingSaveData& stockpile = *Game.Buildings->PlacedBuildings().front()->Data;
    BuildingSaveData& grain = *Build(BuildingKind::Farm, {30, 32}).Data;
    BuildingSaveData& herbs = *Build(BuildingKind::Farm, {26, 26}).Data;
    grain.FarmCrop = CropKind::Grain;
    herbs.FarmCrop = CropKind::MedicinalHerbs;
    grain.FarmStage = herbs.FarmStage = FarmPlotStage::ReadyToHarvest;
    Own(ResourceKind::Water, 20);
    Game.Agriculture->ToggleAutoReplant(Message);
    const auto says = [&](int room, const char* sentence) {
        stockpile.StoredStone += ColonyLogisticsSystem::RemainingCapacity(stockpile) - room;
        Ada.SetWorkFocus(SettlerWorkFocus::None);
        Ada.SetWorkFocus(SettlerWorkFocus::Farming);
        return Until([&] { return Ada.CurrentActivity() == sentence; }, 5);
    };
    EXPECT_TRUE(says(3, "Ripe crops need 4 free places - tap STORAGE")) << Ada.CurrentActivity();
    EXPECT_TRUE(says(5, "Walking to harvest crops")) << Ada.CurrentActivity();
    EXPECT_TRUE(Until([&] { return herbs.FarmHarvests == 1 && Ada.CarriedGameFood() == 0; }, 60));
    EXPECT_TRUE(says(5, "Ripe crops need 16 free places - tap STORAGE")) << Ada.CurrentActivity();
    EXPECT_EQ(grain.FarmStage, FarmPlotStage::ReadyToHarvest);
}

TEST_F(WorkChoice, WhoeverFellsTreesFetchesOnlyWhatIsShortBesideFullStores)
{
    Ada.Record.JobPriorities.assign(JobPriorityCount, 2);
    Build(BuildingKind::Well, {27, 30});
    Grow(ResourceKind::Wood, {27, 33});
    for (int i = 0; i < 3; ++i) PutAnimal(Game, WildlifeKind::Deer, World.GetStandingPosition({26, 30}));
    Own(ResourceKind::Water, 3);
    BuildingSaveData& stockpile = *Game.Buildings->FinishedBuildings(BuildingKind::Stockpile).front()->Data;
    const auto fill = [&] { stockpile.StoredStone += ColonyLogisticsSystem::RemainingCapacity(stockpile); };
    fill();
    Ada.SetWorkFocus(SettlerWorkFocus::Wood);
    EXPECT_TRUE(Until([&] { return Game.Inventory->Get(ResourceKind::Water) > 3; }, 60)) << Ada.CurrentActivity();
    Own(ResourceKind::Water, 30);
    EXPECT_FALSE(Until([&] { return Ada.HasActiveHuntOrder(); }, 10)) << "there is enough food";
    EXPECT_EQ(Ada.CurrentActivity(), "Storage is full - tap STORAGE");
    Own(ResourceKind::Food, 3);
    fill();
    EXPECT_TRUE(Until([&] { return Ada.HasActiveHuntOrder(); }, 10)) << Ada.CurrentActivity();
}

// Stores that are full of wood could never be upgraded.
TEST_F(WorkChoice, WhoeverFellsTreesAlsoFetchesTheStoneThatMoreRoomCosts)
{
    Ada.Record.JobPriorities.assign(JobPriorityCount, 2);
    Ada.Record.CarriedResourceAmount = 4;
    Grow(ResourceKind::Wood, {27, 33});
    Grow(ResourceKind::Stone, {27, 30}, 50);
    Own(ResourceKind::Stone, 0);
    Own(ResourceKind::Wood, 1000);
    Ada.SetWorkFocus(SettlerWorkFocus::Wood);
    EXPECT_TRUE(Until([&] { return Game.Inventory->Get(ResourceKind::Stone) >= 8; }, 240)) << Ada.CurrentActivity();
    EXPECT_TRUE(Until([&] { return Ada.CurrentActivity() == "Storage is full - tap STORAGE"; }, 60))
        << Ada.CurrentActivity();
    EXPECT_LT(Game.Inventory->Get(ResourceKind::Stone), 16);
}

// A new player is to order the first trees.
TEST_F(WorkChoice, NobodyGathersByItselfInTheFirstLessons)
{
    Grow(ResourceKind::Wood, {27, 30});
    Prefer(ResidentJobKind::Wood, ResidentPriorityLevel::High);
    const auto choosesInLesson = [&](int lesson) {
        BeginnerTutorialSystem& lessons = SceneObject::Create("Lessons", &Game.Object()).Add<BeginnerTutorialSystem>();
        Game.Tutorial = &lessons;
        VantrethSaveData record;
        record.TutorialStage = lesson;
        lessons.Configure(Game, record);
        return Chooses();
    };
    EXPECT_EQ(choosesInLesson(1), "Ready for your first order");
    EXPECT_EQ(choosesInLesson(5), "Waiting for your world order");
    EXPECT_EQ(choosesInLesson(6), "Walking to tree");
}
