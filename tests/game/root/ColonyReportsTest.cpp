/*
 * Calls the services of a small colony directly and checks what each leaves behind: stock,
 * lifetime counts, research activity, residents, the message shown and the wish to save. The
 * fixture gives each test a fresh colony, and a test adds the systems it needs, such as research
 * or relationships, before the call it judges. The tests count on WantsSave being used up by
 * asking, so the order of calls and checks matters: a later check speaks only of what happened
 * since the last one.
 */
#include "game/economy/ResearchSystem.h"
#include "game/frontier/WildlifeKind.h"
#include "game/residents/ColonyResidents.h"
#include "game/residents/Upbringing.h"
#include "game/society/ResidentRelationshipSystem.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/SmallColony.h"

#include <gtest/gtest.h>

using namespace Vantreth;

namespace
{
struct ColonyServicesTest : testing::Test, SmallColony
{};
}

TEST_F(ColonyServicesTest, EverySeventhStoneHidesAPieceOfOre)
{
    struct Case
    {
        int Before, Amount, Ore;
    };
    // Ore comes with each multiple of seven that the lifetime count reaches or passes, not with
    // each seven of one delivery. From 5 to 9 passes 7 and gives one, from 9 to 13 passes none,
    // from 0 to 14 gives two. The last case stops at the largest int, 2147483647, and on the way
    // passes just 2147483646; an uncapped sum would overflow.
    for (const Case& c : {Case{5, 4, 1}, Case{9, 4, 0}, Case{0, 14, 2}, Case{6, 1, 1}, Case{2147483640, 100, 1}})
    {
        // Until the next report of this kind is shown.
        Play(10.1);
        Game.StoneGatheredLifetime = c.Before;
        // The cases share one colony, so ore found earlier is still in stock and only the
        // difference counts.
        const int before = Game.Inventory->Get(ResourceKind::IronOre);
        Game.ReceiveGatheredResource(ResourceKind::Stone, c.Amount, false);
        EXPECT_EQ(Game.Inventory->Get(ResourceKind::IronOre) - before, c.Ore) << c.Before << " + " << c.Amount;
        EXPECT_EQ(Toast(),
                  c.Ore ? "+" + std::to_string(c.Amount) + " stone • found " + std::to_string(c.Ore) + " iron ore"
                        : "");
        EXPECT_TRUE(WantsSave());
    }
}

TEST_F(ColonyServicesTest, GoodsCountOnceAndOnlyWhenThereAreAny)
{
    ResearchSystem& research = Add<ResearchSystem>(Game.Research);
    // Activity turns into insight when enough has gathered. Adding both together gives a total
    // that does not drop at that moment.
    const auto activity = [&] {
        return research.Insight() * ResearchSystem::ActivityPerInsight + research.ActivityProgress();
    };
    const int wood = Game.Inventory->Get(ResourceKind::Wood);
    Game.ReceiveGatheredResource(ResourceKind::Wood, 0, true);
    EXPECT_FALSE(WantsSave());
    Game.ReceiveGatheredResource(ResourceKind::Wood, 5, true);
    // The last argument decides whether the goods enter the stock. Without it they still count as
    // gathered and as activity: 5 + 3 makes 8 for both, while the stock grows by 5 only.
    Game.ReceiveGatheredResource(ResourceKind::Wood, 3, false);
    EXPECT_EQ(Game.WoodGatheredLifetime, 8);
    EXPECT_EQ(Game.Inventory->Get(ResourceKind::Wood), wood + 5);
    EXPECT_EQ(activity(), 8);

    Game.RecordWildlifeDefeated(WildlifeKind::Boar);
    Game.RecordWildlifeDefeated(WildlifeKind::Rabbit);
    EXPECT_EQ(Game.WildlifeDefeatedLifetime, 2);
    EXPECT_EQ(Game.HostileWildlifeDefeatedLifetime, 1);
    EXPECT_EQ(Game.BoarsDefeatedLifetime, 1);
    EXPECT_EQ(Game.RabbitsHuntedLifetime, 1);
    // The 8 from the wood stay, and the two animals add 13 between them.
    EXPECT_EQ(activity(), 8 + 8 + 5);
}

TEST_F(ColonyServicesTest, TheFoundersBondStaysBetweenNothingAndAll)
{
    FounderBond() = 20;
    Game.AddFounderBond(0);
    EXPECT_FALSE(WantsSave());
    // The bond is held within 0 and 100: 20 - 30 ends at 0 instead of -10, and 0 + 130 ends at
    // 100.
    Game.AddFounderBond(-30);
    EXPECT_EQ(Game.FounderBond(), 0);
    EXPECT_TRUE(WantsSave());
    Game.AddFounderBond(130);
    EXPECT_EQ(Game.FounderBond(), 100);
}

TEST_F(ColonyServicesTest, NewcomersJoinOnceAndARefusalChangesNothing)
{
    std::string message;
    EXPECT_TRUE(Game.Residents->RecruitVisitor(0, "Mira Vale", 7, 60, {2, 0, 3}, message));
    EXPECT_EQ(message, "Mira Vale joined the colony.");
    EXPECT_TRUE(WantsSave());
    SettlerAgent& mira = *Game.Settlers().front();
    EXPECT_EQ(mira.SettlerId(), "visitor_1_mira_vale");
    EXPECT_EQ(mira.Object().Position(), Vector3(2, 0, 3));
    EXPECT_EQ(mira.Object().Parent()->Name(), "Settlers");

    // Names are compared without regard to case, so this is the same person. A name of blanks is
    // refused too, but with another message.
    EXPECT_FALSE(Game.Residents->RecruitVisitor(4, "MIRA vale", 8, 60, {}, message));
    EXPECT_EQ(message, "MIRA vale is already part of this colony.");
    EXPECT_FALSE(Game.Residents->RecruitVisitor(4, "  ", 8, 60, {}, message));
    EXPECT_EQ(message, "The survivor could not enter the colony.");
    // The wish to save from the first arrival was taken by the check above, so a true here could
    // come only from the refusals.
    EXPECT_FALSE(WantsSave());
    EXPECT_EQ(Game.Settlers().size(), 1u);

    // A specialist is known by its id: it may share a name.
    Game.World->GetTile({29, 29})->SetOccupied(true);
    EXPECT_TRUE(Game.Residents->RecruitStoreSpecialist("premium_1", "Mira Vale", 9, message));
    EXPECT_FALSE(Game.Residents->RecruitStoreSpecialist("premium_1", "Other", 9, message));
    EXPECT_EQ(message, "Other is already part of this colony.");
    // With {29, 29} occupied, the newcomer is put on the next tile instead of into the obstacle.
    EXPECT_EQ(Game.Settlers().back()->Object().Position(), Game.World->GetStandingPosition({29, 30}));
}

TEST_F(ColonyServicesTest, NobodyArrivesWhereNoWayLeads)
{
    AddResident("Ada", Game.World->GetStandingPosition({40, 30}));
    // Houses on all sides of the first choice for whoever joins, and of the place for a grown child.
    for (const GridPosition house :
         {GridPosition{28, 29}, {30, 29}, {29, 28}, {29, 30}, {29, 31}, {31, 31}, {30, 30}, {30, 32}})
        Game.World->GetTile(house)->SetOccupied(true);
    const Vector3 free = Game.World->GetStandingPosition({31, 29});
    std::string message;
    ASSERT_TRUE(Game.Residents->RecruitStoreSpecialist("premium_1", "Mira Vale", 9, message));
    EXPECT_EQ(Game.Settlers().back()->Object().Position(), free);
    Game.Residents->SpawnAdultChild("Wren", 3, {});
    // The specialist already stands there. A resident does not occupy a tile, so both may arrive
    // at the same place.
    EXPECT_EQ(Game.Settlers().back()->Object().Position(), free);
    // A place that can be reached is kept as it is.
    EXPECT_EQ(Game.Residents->ArrivalPlace({32, 32}), Game.World->GetStandingPosition({32, 32}));
}

TEST_F(ColonyServicesTest, AGrownChildIsBoundToBothParents)
{
    ResidentRelationshipSystem& bonds = Add<ResidentRelationshipSystem>(Game.Relationships);
    bonds.Configure(Game, {});
    SettlerAgent& ada = AddResident("Ada", {});
    const SettlerAgent& rowan = AddResident("Rowan", {});
    Game.Residents->SpawnAdultChild("Wren", 3, {.FamilyBond = 80});
    // The cast gives both pointers one type, without which the braced list could not be deduced.
    // The new bond must be the same to either parent.
    for (const SettlerAgent* parent : {static_cast<const SettlerAgent*>(&ada), &rowan})
        EXPECT_FLOAT_EQ(bonds.GetBond(*parent, *Game.Settlers().back()), 81.6f);
    EXPECT_EQ(Toast(), "Wren can now be selected and assigned work.");
    EXPECT_TRUE(Game.Residents->HasResidentId("child_wren"));
    EXPECT_FALSE(Game.Residents->IsFounder(Game.Settlers().back()));
    EXPECT_EQ(Game.Settlers().back()->Generation(), 1);
    EXPECT_TRUE(Game.Residents->IsFounder(&ada));

    // The name differs in case only, so no second child appears and the three residents remain.
    Game.Residents->SpawnAdultChild("wren", 3, {});
    EXPECT_EQ(Game.Settlers().size(), 3u);
    // Whoever is gone counts for nobody any more.
    ada.Object().Destroy();
    EXPECT_FALSE(Game.Residents->HasSettlerNamed("Ada", nullptr));
    EXPECT_FALSE(Game.Residents->HasResidentId("ada"));
}

TEST_F(ColonyServicesTest, BedsGoToTheFirstInTheListUntilSomebodyAssignsThem)
{
    std::vector<SettlerAgent*> residents;
    for (const char* name : {"A", "B", "C", "D"}) residents.push_back(&AddResident(name, {}));
    EXPECT_EQ(Game.Residents->HousedResidentCount(), 0);
    EXPECT_FALSE(Game.Residents->IsResidentHoused(residents[0]));

    AddBuilding(BuildingKind::Shelter, {0.5f, 0, 0.5f});
    // One shelter has two beds. They go to A and B, the first in the list, and leave C and D
    // without.
    EXPECT_EQ(Game.Residents->HousingSummary(), "2/4 residents housed");
    EXPECT_EQ(Game.Residents->UnhousedResidentCount(), 2);
    EXPECT_TRUE(Game.Residents->IsResidentHoused(residents[1]));
    EXPECT_FALSE(Game.Residents->IsResidentShelterHoused(residents[2]));
    EXPECT_FALSE(Game.Residents->IsResidentHoused(nullptr));
}

TEST_F(ColonyServicesTest, TheTimeAwayReadsInTwoPartsOrInDays)
{
    // From some length on only whole days are shown and the remaining 5000 seconds are dropped.
    // One second less than two days still reads in hours, as 47h 59m. Below an hour the parts are
    // minutes and seconds, and a negative time reads as none.
    Game.OfflineElapsedSeconds = 90 * 86'400 + 5000;
    EXPECT_EQ(Game.OfflineDurationLabel(), "90 days");
    Game.OfflineElapsedSeconds = 2 * 86'400 - 1;
    EXPECT_EQ(Game.OfflineDurationLabel(), "47h 59m");
    Game.OfflineElapsedSeconds = 3725;
    EXPECT_EQ(Game.OfflineDurationLabel(), "1h 02m");
    Game.OfflineElapsedSeconds = 125;
    EXPECT_EQ(Game.OfflineDurationLabel(), "2m 05s");
    Game.OfflineElapsedSeconds = -5;
    EXPECT_EQ(Game.OfflineDurationLabel(), "0m 00s");
}
