/*
 * Plays a small colony that has one building for each kind of work, and checks that work is
 * claimed, done, handed over, saved and counted. The fixture puts the buildings into Record in the
 * order of Place; a test then alters Record, starts the game with Settle(), and from there on
 * reads it through Game, Data() and Building(). Work gets done in two ways: residents act by
 * themselves while Until() or Play() runs, or WorkEverywhere() calls the systems directly. A test
 * that reopens the game has to point Game at the new one, because the helpers go through that
 * pointer.
 */
#include "game/economy/AgricultureSystem.h"
#include "game/economy/ColonyHydrationSystem.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/ColonyWarmthSystem.h"
#include "game/economy/CookingSystem.h"
#include "game/economy/ExtractionSystem.h"
#include "game/economy/ProductionSystem.h"
#include "game/economy/ResearchSystem.h"
#include "game/residents/SettlerState.h"
#include "game/society/ColonyChronicleSystem.h"
#include "tests/support/SettledColony.h"

#include <gtest/gtest.h>
#include <limits>
#include <set>
#include <sstream>

// What a player sees of a colony in which every kind of work place stands.
namespace Vantreth
{
namespace
{
using enum ResourceKind;

// The values double as indexes. Town is laid out in this order and the fixture builds in it, so
// Building(Well), Data(Well) and Record.Buildings[Well] all mean the same well. Whoever moves an
// entry here has to move its line in Town as well.
enum Place : std::size_t
{
    Storage,
    Camp,
    Quarry,
    Well,
    Field,
    Kitchen,
    Workshop,
    Table,
    Hearth,
    PlaceCount
};
constexpr struct
{
    BuildingKind Kind;
    GridPosition Tile;
} Town[PlaceCount] = {
    {BuildingKind::Stockpile, {30, 26}}, {BuildingKind::LumberCamp, {24, 26}},    {BuildingKind::Quarry, {36, 26}},
    {BuildingKind::Well, {27, 34}},      {BuildingKind::Farm, {33, 34}},          {BuildingKind::Kitchen, {24, 30}},
    {BuildingKind::Workshop, {36, 30}},  {BuildingKind::ResearchTable, {30, 36}}, {BuildingKind::Hearth, {33, 30}},
};

struct ColonyAtWork : testing::Test, SettledColony
{
    ColonyAtWork()
    {
        // These have to be built first, so that their indexes equal the Place values. What a test
        // builds afterwards gets indexes from PlaceCount upwards.
        for (const auto& [kind, tile] : Town) Build(kind, tile);
        Record.WorldTimeOfDay = 0.3f;
    }

    // All day, and nothing but its duty.
    static void Employ(SettlerAgent& resident, SettlerWorkFocus duty)
    {
        resident.Record.ScheduleBlocks.assign(ScheduleSlotCount, static_cast<int>(ResidentScheduleMode::Work));
        // With no priorities left, the focus is the one reason to work. Employ() with None
        // therefore makes a resident idle and keeps it out of the way.
        resident.Record.JobPriorities.assign(JobPriorityCount, 0);
        resident.SetWorkFocus(duty);
        // The next break lies so far ahead that no rest interrupts the progress a test is
        // watching.
        SettlerState::Of(resident).NextRequiredBreak = 1e9;
    }

    // What the chronicle tells since the last call.
    std::string News()
    {
        std::string titles;
        const auto& entries = Game->Chronicle->Entries();
        for (std::size_t i = toldEntries; i < entries.size(); ++i) titles += entries[i].Title + "\n";
        // Moving the mark to the end makes the next call start behind these titles. A call whose
        // result is dropped thus skips everything told so far.
        toldEntries = entries.size();
        return titles;
    }
    std::size_t toldEntries = 0;

    static bool HasFreeHands(const SettlerAgent& resident)
    {
        // Game food is counted apart from the other goods, so both amounts have to be zero.
        return resident.CarriedResourceAmount() + resident.CarriedGameFood() == 0;
    }

    // How far the running unit has come, and how many are done.
    float Progress(Place place) const
    {
        switch (place)
        {
        case Well: return Game->Hydration->ProgressOf(&Building(Well));
        case Field: return Game->Agriculture->WorkProgress(&Building(Field));
        // Cooking reports percent. Divided by 100, its 40 becomes 0.4 and can be held against the
        // same limits as the other places.
        case Kitchen: return static_cast<float>(Game->Cooking->ActiveProgressPercent()) / 100;
        case Workshop: return Game->Production->ActiveProgress();
        case Table: return Game->Research->ActiveProgress();
        // Camp and Quarry share one system and are told apart by their building.
        default: return Game->Extraction->ProgressOf(&Building(place));
        }
    }
    int Units(Place place) const
    {
        switch (place)
        {
        // Well, Camp and Quarry keep their count in the building's own data; the other three ask
        // their system for the count of the whole colony.
        case Well: return Data(Well).WellDraws;
        case Field: return Game->Agriculture->LaborActionsCompleted();
        case Kitchen: return Game->Cooking->BatchesCompleted();
        case Workshop: return Game->Production->ProjectsCompleted();
        case Table: return Game->Research->CompletedCount();
        default: return Data(place).ResourceSiteCycles;
        }
    }
    // Ada does so much at every place that has something to do. How many units that has finished.
    int WorkEverywhere(float seconds) const
    {
        // Every place gets one claim, one contribution and one release before the next is tried,
        // so Ada is free again for each claim. One call finishes at most seven units: wood, stone,
        // water, field, kitchen, workshop and research. Nobody has to walk for it, and the clock
        // is not moved.
        SettlerAgent& ada = Resident(0);
        PlacedBuilding* site = nullptr;
        WorldTile* approach = nullptr;
        std::string text;
        int finished = 0, amount = 0;
        bool completed = false;
        ResourceKind kind{};
        CropKind crop{};
        // The flag is shared by all the calls, so it counts only together with an accepted
        // contribution. Otherwise a refused one could count what the place before had left in it.
        const auto count = [&](bool hasWorked) { finished += hasWorked && completed; };
        for (const ResourceKind goods : {Wood, Stone})
            if (Game->Extraction->TryClaimWork(&ada, goods, site, approach, text))
            {
                count(Game->Extraction->ContributeWork(site, &ada, seconds, completed, kind, amount, text));
                Game->Extraction->ReleaseWork(site, &ada);
            }
        if (Game->Hydration->TryClaimWork(&ada, site, approach, text))
        {
            count(Game->Hydration->ContributeWork(site, &ada, seconds, completed, amount, text));
            Game->Hydration->ReleaseWork(site, &ada);
        }
        if (Game->Agriculture->TryClaimWork(&ada, site, approach))
        {
            count(Game->Agriculture->ContributeWork(site, &ada, seconds, completed, text, amount, crop));
            Game->Agriculture->ReleaseWork(site, &ada);
        }
        // These three take no site when work is contributed or released, which lets one generic
        // lambda serve them all.
        const auto workAt = [&](auto& place) {
            if (!place.TryClaimWork(&ada, site, approach, text)) return;
            count(place.ContributeWork(&ada, seconds, completed, text));
            place.ReleaseWork(&ada);
        };
        workAt(*Game->Cooking);
        workAt(*Game->Production);
        workAt(*Game->Research);
        return finished;
    }
    std::string Activities() const
    {
        // Goes into the failure messages, where it tells what each resident was doing when a wait
        // ran out.
        std::string all;
        for (const SettlerAgent* resident : Game->Settlers())
            all += "\n" + resident->DisplayName() + ": " + resident->CurrentActivity();
        return all;
    }
};

TEST_F(ColonyAtWork, ResidentsDoAllTheWorkByThemselves)
{
    // With one discovery made and some insight in hand, Trail Logistics can be started below
    // without anybody having to earn it first.
    Record.ResearchCompletedMask = 1 << static_cast<int>(ResearchId::Hearthkeeping);
    Record.ResearchInsight = 22;
    // Whatever there is less of is gathered first.
    Record.Wood = 10;
    Record.Stone = 0;
    Record.Food = Record.Water = 12;
    Settle();
    int x = 26;
    // The step comes before the use, so the six arrive on x 27 to 32. Together with the two who
    // live here from the start that makes eight.
    for (const char* name : {"Wren", "Juno", "Kai", "Pia", "Milo", "Faye"}) Welcome(name, {++x, 31});
    ASSERT_EQ(Game->Settlers().size(), 8u);

    // The player only says what is wanted.
    const int bow = static_cast<int>(CraftRecipeId::HuntingBow);
    std::string message;
    // Refused here and accepted at the end of the test: the pair shows that the bow depends on the
    // discovery.
    EXPECT_FALSE(Game->Production->TryQueue(bow, message));
    EXPECT_EQ(message, "Research Trail Logistics before crafting Hunting Bow.");
    ASSERT_TRUE(Game->Production->TryQueue(static_cast<int>(CraftRecipeId::TimberParts), message)) << message;
    ASSERT_TRUE(Game->Research->TryUnlock(static_cast<int>(ResearchId::TrailLogistics), message)) << message;
    ASSERT_TRUE(Game->Agriculture->TrySelectCrop(0, message)) << message;

    std::set<ResourceKind> delivered;
    int deliveries = 0;
    const auto isAllThere = [&] {
        // The stockpile remembers just its latest delivery, so the kind is noted whenever a poll
        // finds the counter grown. Of two deliveries between two polls only the second would be
        // seen.
        if (Data(Storage).StockpileDeliveries > deliveries) delivered.insert(Data(Storage).LastDeliveredResource);
        deliveries = Data(Storage).StockpileDeliveries;
        return delivered.size() >= 4 && Game->Cooking->TotalPreparedServings() > 0 &&
               Game->Production->CraftedCount(CraftRecipeId::TimberParts) > 0 &&
               Game->Research->IsComplete(ResearchId::TrailLogistics);
    };
    EXPECT_TRUE(Until(isAllThere, 200)) << Activities();
    for (const ResourceKind kind : {Wood, Stone, Food, Water})
    {
        const std::string name = ColonyLogisticsSystem::ShortName(kind);
        EXPECT_TRUE(delivered.contains(kind)) << name;
        // The stock is read anew at every try, because residents go on bringing and using goods
        // while the display catches up.
        EXPECT_TRUE(Until([&] { return Sees(Fill("{0}  {1}", ToUpper(name), Stock(kind))); }, 3)) << name;
    }

    // The discovery counts at once.
    SetStock(Wood, 10);
    // Wood and iron are set by hand, so that a lack of goods cannot be what refuses the bow.
    SetStock(Iron, 1);
    EXPECT_TRUE(Game->Production->TryQueue(bow, message)) << message;
    EXPECT_FLOAT_EQ(Game->Research->IndustryYieldMultiplier(), 1.5f);
}

// Ada is called away in the middle of every kind of work, and Rowan finishes it; the second time the player has closed
// the game in between.
TEST_F(ColonyAtWork, WhoeverFallsIllAtWorkLeavesItToOthers)
{
    Record.Food = Record.Water = 50;
    Settle();
    Employ(Resident(0), SettlerWorkFocus::Cooking);
    ASSERT_TRUE(Until([&] { return Progress(Kitchen) > 0.2f; }, 60)) << Activities();
    // Nothing in this test releases Ada's claim, so the illness itself has to free the kitchen.
    // Rowan gets the duty only afterwards and must become the active cook within the limit.
    ASSERT_TRUE(Resident(0).StartIllness(IllnessKind::Fever, 90, false));
    Employ(Resident(1), SettlerWorkFocus::Cooking);
    EXPECT_TRUE(Until([&] { return Game->Cooking->ActiveCookId() == Resident(1).SettlerId(); }, 20)) << Activities();
}

TEST_F(ColonyAtWork, WhatOneLeavesHalfDoneAnotherFinishes)
{
    constexpr std::pair<Place, SettlerWorkFocus> Duties[] = {
        {Camp, SettlerWorkFocus::Wood},       {Quarry, SettlerWorkFocus::Stone},
        {Well, SettlerWorkFocus::Water},      {Field, SettlerWorkFocus::Farming},
        {Kitchen, SettlerWorkFocus::Cooking}, {Workshop, SettlerWorkFocus::Industry},
        {Table, SettlerWorkFocus::Industry},
    };
    Record.Food = Record.Water = 50;
    Settle();
    for (const bool isClosedMeanwhile : {false, true})
        for (const auto& [place, duty] : Duties)
        {
            SCOPED_TRACE(BuildingSystem::DisplayName(Town[place].Kind) + (isClosedMeanwhile ? ", with a restart" : ""));
            std::string message;
            // Topped up in every round, so that a discovery is there to be had when the table's
            // turn comes.
            Game->Research->AddInsight(100);
            Game->Agriculture->TrySelectCrop(0, message);
            // Workshop and Table share the Industry duty. Giving work only to the one whose turn
            // it is keeps the residents from choosing the other.
            if (place == Workshop) Game->Production->TryQueue(1, message);
            // The first pass completes discovery 0, so the pass with the restart has to take
            // number 1.
            if (place == Table) Game->Research->TryUnlock(isClosedMeanwhile ? 1 : 0, message);
            Employ(Resident(1), SettlerWorkFocus::None);
            Employ(Resident(0), duty);
            // Counts carry over from round to round, so the finished unit shows as a rise above
            // this number and not as a fixed value.
            const int before = Units(place);
            ASSERT_TRUE(Until([&] { return Progress(place) > 0.4f; }, 60)) << Activities();
            // The order breaks the work off before the unit is done. What has been achieved by
            // then must stay with the place and not with Ada.
            ASSERT_TRUE(Resident(0).TryMoveByPlayer(Game->World->GetTile({30, 29}), message)) << message;
            const float left = Progress(place);
            EXPECT_GT(left, 0.4f);
            if (isClosedMeanwhile)
            {
                ASSERT_TRUE(Game->SaveNow());
                // This is another game object. Residents and buildings are looked up again below;
                // references taken before this line must not be used after it.
                Game = &Reopen();
            }

            // The lowest progress seen until the unit is done. If Ada stopped at 0.45, a fresh
            // start would pull this down to 0, while carrying on keeps it at 0.45.
            float least = 1;
            Employ(Resident(0), SettlerWorkFocus::None);
            Employ(Resident(1), duty);
            const auto isFinished = [&] {
                // The count is checked first: once the unit is finished, progress can begin again
                // at zero and would spoil the minimum.
                if (Units(place) > before) return true;
                least = std::min(least, Progress(place));
                return false;
            };
            EXPECT_TRUE(Until(isFinished, 60)) << Activities();
            EXPECT_FLOAT_EQ(least, left) << "nothing was done twice";
            // Rowan has to put away what the work yielded, or the next round would begin with full
            // hands.
            EXPECT_TRUE(Until([&] { return HasFreeHands(Resident(1)); }, 60)) << Activities();
        }
}

// Ripening, recovery and fires follow the real clock. Work does not.
TEST_F(ColonyAtWork, AQuarterOfAnHourAwayRipensCropsAndCoolsTheHearthButProducesNothing)
{
    // Work at the camp and in the workshop is already under way, so that any progress made during
    // the absence would show in the comparison.
    Record.Buildings[Camp]->ResourceSiteWork = 0.5f;
    Record.Buildings[Field]->FarmStage = FarmPlotStage::Growing;
    Record.ActiveCraftRecipe = 0;
    Record.ActiveCraftWork = 0.9f;
    Record.KitchenPreparedServings = {1};
    // Puts all stocks, units and progress into one text that can be compared as a whole. Field and
    // Hearth are left out, because they are meant to change with the clock.
    const auto tell = [&] {
        std::ostringstream goods;
        for (int kind = 0; kind < ResourceKindCount; ++kind) goods << Stock(static_cast<ResourceKind>(kind)) << ' ';
        for (const Place place : {Camp, Quarry, Well, Kitchen, Workshop, Table})
            goods << Units(place) << ' ' << Progress(place) << ' ';
        goods << Game->Cooking->TotalPreparedServings();
        return goods.str();
    };
    for (const bool isClosed : {false, true})
    {
        SCOPED_TRACE(isClosed ? "the game was closed" : "the device slept");
        // Record is changed between End() and Settle(), so that the next game starts from these
        // values.
        End();
        // The 900 seconds skipped below outlast all three: the crop needs 100, the well 18 and the
        // fire 720. They are set again in each pass because the clock has moved on.
        Record.Buildings[Field]->FarmReadyUnix = Time::Utc() + 100;
        Record.Buildings[Well]->WellCooldownEndsUnix = Time::Utc() + 18;
        Record.HearthFuelEndsUnix = Time::Utc() + 720;
        Settle();
        // Both stay idle, since work done in the frames after the jump would change the goods too.
        for (const std::size_t number : {0, 1}) Employ(Resident(number), SettlerWorkFocus::None);
        ASSERT_TRUE(Game->Warmth->IsFueled());
        ASSERT_FALSE(Game->Hydration->HasAvailableWork());
        ASSERT_EQ(Game->Agriculture->GrowingCount(), 1);
        const std::string before = tell();
        if (isClosed) End();
        Clock.SkipUtc(900);
        // A closed game meets the jump when it opens, a running one in its next frame.
        if (isClosed) Game = &Open();
        else Frame();

        EXPECT_EQ(tell(), before);
        EXPECT_FALSE(Game->Warmth->IsFueled());
        EXPECT_TRUE(Game->Hydration->HasAvailableWork());
        EXPECT_TRUE(Until([&] { return Game->Agriculture->ReadyCount() == 1; }, 1));
    }
}

TEST_F(ColonyAtWork, AClockThatIsSetBackStopsNothing)
{
    for (const bool isClosed : {false, true})
    {
        SCOPED_TRACE(isClosed ? "the game was closed" : "the colony was open");
        End();
        // Once the clock is set back by 3600 seconds, these 18 read as 3618 and the 65 of the crop
        // as 3665. Taken at their word they would outlast every wait in this test.
        Record.Buildings[Camp]->ResourceSiteCooldownEndsUnix = Record.Buildings[Well]->WellCooldownEndsUnix =
            Time::Utc() + 18;
        Record.Buildings[Field]->FarmStage = FarmPlotStage::Growing;
        Record.Buildings[Field]->FarmStageStartedUnix = Time::Utc() - 5;
        Record.Buildings[Field]->FarmReadyUnix = Time::Utc() + 65;
        Settle();
        Employ(Resident(0), SettlerWorkFocus::Water);
        Employ(Resident(1), SettlerWorkFocus::Wood);
        if (isClosed) End();
        Clock.SkipUtc(-3600);
        if (isClosed) Game = &Open();

        EXPECT_TRUE(Until([&] { return Units(Well) > 0 && Units(Camp) > 0; }, 60));
        // The longest that roots take in bad weather.
        Clock.SkipUtc(160);
        EXPECT_TRUE(Until([&] { return Game->Agriculture->ReadyCount() == 1; }, 1));
    }
}

TEST_F(ColonyAtWork, WorkWithoutAWayIsLeftForThatWithOne)
{
    // A second building of each kind, matched by index with the list below. Each is farther from
    // {30, 30}, where Ada stands, than the one in Town: the camps, for example, lie 4 and 8 rows
    // away from her.
    const GridPosition farther[] = {{24, 22}, {36, 22}, {27, 40}, {33, 40}, {22, 30}, {39, 30}, {30, 40}};
    const Place places[] = {Camp, Quarry, Well, Field, Kitchen, Workshop, Table};
    for (std::size_t i = 0; i < std::size(places); ++i) Build(Town[places[i]].Kind, farther[i]);
    // Workshop and Table need something under way, or they would have no work to offer wherever
    // they stood.
    Record.ActiveCraftRecipe = 0;
    Record.ActiveResearchProject = 0;
    Settle();
    SettlerAgent& ada = Resident(0);
    Employ(ada, SettlerWorkFocus::None);
    Stand(ada, {30, 30});
    std::string message;
    ASSERT_TRUE(Game->Agriculture->TrySelectCrop(0, message));

    PlacedBuilding* site = nullptr;
    WorldTile* approach = nullptr;
    const auto claim = [&](Place place) {
        message.clear();
        // Cleared first, so that an empty position means that this very call found nothing. Claims
        // are not released in between, so each call has to choose afresh although Ada has claimed
        // before.
        site = nullptr;
        if (place == Well) Game->Hydration->TryClaimWork(&ada, site, approach, message);
        else if (place == Field) Game->Agriculture->TryClaimWork(&ada, site, approach);
        else if (place == Kitchen) Game->Cooking->TryClaimWork(&ada, site, approach, message);
        else if (place == Workshop) Game->Production->TryClaimWork(&ada, site, approach, message);
        else if (place == Table) Game->Research->TryClaimWork(&ada, site, approach, message);
        else Game->Extraction->TryClaimWork(&ada, place == Camp ? Wood : Stone, site, approach, message);
        return site ? site->Tile->Grid() : GridPosition{};
    };
    // There is room beside each of them, but a wall around it.
    const auto wallIn = [&](GridPosition middle, bool isClosed) {
        // Closes the rim of a five by five square, 16 tiles, and leaves the eight tiles next to
        // the building open. A search that looks only for free space beside the building would
        // therefore still pick it.
        for (int z = -2; z <= 2; ++z)
            for (int x = -2; x <= 2; ++x)
                if (std::max(std::abs(x), std::abs(z)) == 2) Close({{middle.X + x, middle.Z + z}}, isClosed);
    };
    for (std::size_t i = 0; i < std::size(places); ++i)
    {
        const GridPosition nearest = Town[places[i]].Tile;
        SCOPED_TRACE(BuildingSystem::DisplayName(Town[places[i]].Kind));
        // The order matters. With the nearer place walled in, the farther one is taken; with both
        // walled in, none; and once the nearer one is open again, it is chosen anew. The last call
        // removes the remaining wall, so that the next place starts without any.
        wallIn(nearest, true);
        EXPECT_EQ(claim(places[i]), farther[i]) << message;
        wallIn(farther[i], true);
        EXPECT_EQ(claim(places[i]), GridPosition{}) << message;
        if (places[i] == Workshop || places[i] == Table)
        {
            EXPECT_TRUE(message.starts_with("No clear working space is reachable beside the ")) << message;
        }
        wallIn(nearest, false);
        EXPECT_EQ(claim(places[i]), nearest) << message;
        wallIn(farther[i], false);
    }
}

TEST_F(ColonyAtWork, TheOnlySeedIsSownBeforeSomebodyEatsIt)
{
    Record.Food = Record.Water = 0;
    Settle();
    for (const std::size_t i : {0, 1}) Resident(i).Record.Hunger = Resident(i).Record.Thirst = 10;
    Play(4);
    ASSERT_EQ(Game->Agriculture->FallowCount(), 1);
    // Only the hungry are quick enough.
    Game->Agriculture->SetUpdating(false);
    // One unit of food can be either seed or a meal. As the field system is not updating, the
    // sowing has to be set off from elsewhere, before the food is gone.
    SetStock(ResourceKind::Food, 1);
    SetStock(ResourceKind::Water, 2);
    Play(4);
    EXPECT_EQ(Game->Agriculture->FallowCount(), 0);
    // The larger value is compared, so both residents must have ended below the 10 they began
    // with.
    EXPECT_LT(std::max(Resident(0).Hunger(), Resident(1).Hunger()), 10);
}

// Whatever a file says, and however long a colony lives.
TEST_F(ColonyAtWork, CountersAndTimesStopAtTheirEnds)
{
    constexpr int Most = std::numeric_limits<int>::max();
    // The distance from this time to the present does not fit into 64 bits, so a plain subtraction
    // would overflow.
    constexpr std::int64_t Earliest = std::numeric_limits<std::int64_t>::min();
    // One more unit would carry any of these past the largest int, which is undefined for signed
    // numbers. They have to stay where they are instead.
    for (int VantrethSaveData::*counter :
         {&VantrethSaveData::ResourceSiteLaborActions, &VantrethSaveData::LumberCampCycles,
          &VantrethSaveData::WellWaterProduced, &VantrethSaveData::WellDrawsCompleted,
          &VantrethSaveData::FarmLaborActions, &VantrethSaveData::FarmHarvestsCompleted,
          &VantrethSaveData::FarmFoodHarvestedLifetime, &VantrethSaveData::CookingLaborActions,
          &VantrethSaveData::WorkshopLaborActions, &VantrethSaveData::CraftedTimberParts})
        Record.*counter = Most;
    Record.Buildings[Camp]->ResourceSiteCycles = Record.Buildings[Well]->WellDraws = Most;
    Record.Buildings[Camp]->ResourceSiteCooldownEndsUnix = Record.Buildings[Well]->WellCooldownEndsUnix = Earliest;
    BuildingSaveData& field = *Record.Buildings[Field];
    field.FarmStage = FarmPlotStage::ReadyToHarvest;
    field.FarmStageStartedUnix = Earliest;
    field.FarmHarvests = Most;
    Record.ActiveCraftRecipe = 0;
    Record.Settlers = {std::make_shared<SettlerSaveData>()};
    Record.Settlers[0]->Id = "ada";
    // The smallest int has no positive counterpart, so merely turning its sign would overflow.
    Record.Settlers[0]->AppearanceSeed = std::numeric_limits<int>::min();
    Record.Settlers[0]->CarriedGameFood = Most;
    // Together with the game food this is one more than an int can hold. A place for the delivery
    // has to be found all the same.
    Record.Settlers[0]->CarriedResourceAmount = 1;
    Settle();

    // Six and not seven, because no research has been started. Even 1e30 seconds may finish just
    // one unit at each place.
    EXPECT_EQ(WorkEverywhere(1e30f), 6);
    PlacedBuilding* site = nullptr;
    WorldTile* approach = nullptr;
    DeliveryFailureKind failure{};
    EXPECT_TRUE(Game->Logistics->TryFindDelivery(&Resident(0), Wood, site, approach, failure));

    EXPECT_EQ(Game->Extraction->LaborActionsCompleted(), Most);
    EXPECT_EQ(Game->Hydration->LaborActionsCompleted(), Most);
    EXPECT_EQ(Game->Agriculture->LaborActionsCompleted(), Most);
    EXPECT_EQ(Game->Agriculture->FoodHarvestedLifetime(), Most);
    EXPECT_EQ(Game->Cooking->BatchesCompleted(), Most);
    EXPECT_EQ(Game->Production->ProjectsCompleted(), Most);
    EXPECT_EQ(Game->Production->CraftedCount(CraftRecipeId::TimberParts), Most);
    for (const int units : {Data(Camp).ResourceSiteCycles, Data(Well).WellDraws, Data(Field).FarmHarvests})
        EXPECT_EQ(units, Most);
}

TEST_F(ColonyAtWork, FinishedWorkIsRememberedAndTeachesTheColony)
{
    Record.Wood = Record.Stone = Record.Food = Record.Water = 500;
    Settle();
    // Drops the titles told up to here, so that the next call returns only what the work brings.
    News();
    for (const std::size_t number : {0, 1}) Employ(Resident(number), SettlerWorkFocus::None);
    std::string text;
    ASSERT_TRUE(Game->Research->TryUnlock(0, text)) << text;
    ASSERT_TRUE(Game->Agriculture->TrySelectCrop(0, text)) << text;
    ASSERT_TRUE(Game->Production->TryQueue(0, text)) << text;
    // Read after TryUnlock(), so that whatever the discovery costs is already taken off and the
    // difference below comes from the work.
    const int insight = Game->Research->Insight();
    EXPECT_EQ(WorkEverywhere(1000), 7);

    std::string memories;
    for (const ResidentMemorySaveData& memory : Resident(0).Record.Memories) memories += memory.Title + "\n";
    // Six memories for seven finished units: sowing the field leaves none.
    EXPECT_EQ(memories, "Timberline Shift\nStonewright Shift\nWater from the Deep\nCooked root stew\n"
                        "Made Timber Parts\nDiscovered Hearthkeeping\n");
    EXPECT_EQ(News(), "Work at the Frontier\nThe First Bucket\nThe First Cooked Meal\n"
                      "Hands at the Workbench\nHearthkeeping Discovered\n");
    EXPECT_EQ(Game->Research->Insight(), insight + 2);

    // Later only round numbers are worth a line.
    for (int round = 2; round <= 12; ++round)
    {
        // Renews what the last round used up. The skipped time ends the waits and ripens the crop,
        // the workshop gets a new order, and up to four servings are taken so that the kitchen has
        // a reason to cook.
        Clock.SkipUtc(200);
        Game->Production->TryQueue(0, text);
        for (int i = 0; i < 4; ++i) Game->Cooking->TryTakePreparedServing("", text);
        // No new discovery is started, so research is missing from the seven.
        EXPECT_EQ(WorkEverywhere(1000), 6) << round;
    }
    EXPECT_EQ(News(), "First Tended Harvest\nThe Working Frontier\nA Skilled Workshop\nA Well-Worn Path\n"
                      "A Kitchen with a Rhythm\n");
}

TEST_F(ColonyAtWork, EverythingButTheClaimsOutlivesARestart)
{
    Settle();
    for (const std::size_t number : {0, 1}) Employ(Resident(number), SettlerWorkFocus::None);
    ASSERT_TRUE(Game->SaveNow());
    const auto live = [this](VantrethGame& game) {
        // The helpers used below reach the game through this pointer, so it has to be set before
        // any of them is called.
        Game = &game;
        for (const ResourceKind kind : {Wood, Stone, Food, Water, Iron}) game.Inventory->Add(kind, 100, true);
        std::string text;
        // The amounts are 1, 2, 3 and so on, so that two counters exchanged in the save would be
        // noticed.
        for (int recipe = 0; recipe < std::ssize(ProductionSystem::Recipes()); ++recipe)
            game.Production->GrantCrafted(static_cast<CraftRecipeId>(recipe), 1 + recipe);
        // The three full rounds below finish three of these five orders. The short one begins the
        // fourth, and the fifth still waits, so the active recipe, its work and the queue all hold
        // something worth saving.
        for (const int recipe : {0, 1, 2, 3, 1}) EXPECT_TRUE(game.Production->TryQueue(recipe, text)) << text;
        game.Research->AddInsight(100);
        game.Research->RecordActivity(3);
        EXPECT_TRUE(game.Research->TryUnlock(0, text)) << text;
        EXPECT_TRUE(game.Agriculture->TrySelectCrop(1, text)) << text;
        EXPECT_TRUE(game.Warmth->TryStoke(text)) << text;
        game.Logistics->CyclePriority(Data(Storage));
        game.Logistics->ToggleFilter(Data(Storage), Iron);
        // The field is planted, reaped and planted again.
        for (const int finished : {7, 6, 6})
        {
            EXPECT_EQ(WorkEverywhere(1000), finished);
            // The crop needs the 300 seconds after the first sowing. Later 20 are enough, as only
            // the well and the two sites have to rest.
            Clock.SkipUtc(finished == 7 ? 300 : 20);
        }
        game.Agriculture->ToggleAutoReplant(text);
        EXPECT_TRUE(game.Research->TryUnlock(1, text)) << text;
        // One second finishes nothing but leaves work begun, so that partial progress is there to
        // be saved.
        EXPECT_EQ(WorkEverywhere(1), 0);
        // Well and quarry are switched over last, because the full rounds above count on both.
        EXPECT_TRUE(game.Hydration->ToggleWell(&Building(Well), text)) << text;
        EXPECT_TRUE(game.Extraction->ToggleSite(&Building(Quarry), text)) << text;
    };
    EXPECT_EQ(Loses({"CraftedTimberParts",
                     "CraftedStoneBricks",
                     "CraftedToolKits",
                     "CraftedMedicinePacks",
                     "CraftedHuntingBows",
                     "CraftedIronSwords",
                     "CraftedPaddedArmor",
                     "ActiveCraftRecipe",
                     "ActiveCraftWork",
                     "CraftQueue",
                     "WorkshopLaborActions",
                     "WorkshopProjectsCompleted",
                     "ResearchInsight",
                     "ResearchActivityProgress",
                     "ResearchCompletedMask",
                     "ActiveResearchProject",
                     "ActiveResearchWork",
                     "ResearchProjectsCompleted",
                     "FarmCrop",
                     "FarmNextHarvestUnix",
                     "FarmHarvestsCompleted",
                     "FarmFoodHarvestedLifetime",
                     "FarmAutoReplant",
                     "FarmLaborActions",
                     "ResourceSiteLaborActions",
                     "LumberCampCycles",
                     "QuarryCycles",
                     "WellWaterProduced",
                     "WellWaterLaborActions",
                     "WellDrawsCompleted",
                     "HearthFuelEndsUnix",
                     "HearthsStoked",
                     "Buildings"},
                    live),
              "");
}
}
}
