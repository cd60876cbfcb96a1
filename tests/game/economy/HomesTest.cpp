/*
 * Checks who gets which bed, when a home is kept, exchanged or lost, and where sleepers are sent
 * and shown. Homes are stored with the residents as a building id and a slot, whereas the names
 * shown to the player number the buildings that stand, so a name can change while the home stays
 * the same. The tests set up buildings and residents, call Settle() and then compare the texts of
 * the housing system, which makes both the wording and the order of assignment part of what is
 * checked.
 */
#include "game/economy/ResidentHousingSystem.h"
#include "game/hud/shell/VantrethHud.h"
#include "tests/support/SettledColony.h"

#include <gtest/gtest.h>

namespace Vantreth
{
namespace
{
struct HomesTest : testing::Test, SettledColony
{
    ResidentHousingSystem& Homes() const { return *Game->Housing; }
    std::string HomeOf(std::size_t number) const { return Homes().HomeSummary(Resident(number)); }
    std::string Move(std::size_t number, const std::string& building, int slot) const
    {
        std::string message;
        const bool hasMoved = Homes().TryAssign(&Resident(number), building, slot, message);
        // The prefix puts result and message into one text, so that a single comparison covers
        // both.
        return (hasMoved ? "yes: " : "no: ") + message;
    }
};

TEST_F(HomesTest, PeopleKeepTheirHomesUntilThePlaceIsLost)
{
    Build(BuildingKind::Shelter, {30, 26});
    Settle();
    Welcome("Mira", {30, 28});
    EXPECT_EQ(HomeOf(0), "Shelter 1 - Bed A");
    EXPECT_EQ(HomeOf(1), "Shelter 1 - Bed B");
    EXPECT_EQ(Homes().Summary(), "2/3 residents housed");
    EXPECT_EQ(Homes().OccupancySummary(Data(0)), "Ada / Rowan");

    EXPECT_EQ(Move(0, "b0", 0), "no: Ada already lives there.");
    EXPECT_EQ(Move(0, "b0", 1), "yes: Ada and Rowan swapped homes.");
    // After the swap Ada holds Bed B. Mira has no bed to give in return, so Ada is left without
    // one.
    EXPECT_EQ(Move(2, "b0", 1), "yes: Mira now has Shelter 1 - Bed B. Ada has no bed now.");
    EXPECT_EQ(HomeOf(0), "No home assigned");
    EXPECT_EQ(Move(2, "b1", 0), "no: That sleeping place is no longer available. Sheltered bedrolls must remain under "
                                "a roof.");
    // The choice survives the polls, and a restart.
    Play(2);
    ASSERT_TRUE(Game->SaveNow());
    Game = &Reopen();
    EXPECT_EQ(HomeOf(2), "Shelter 1 - Bed B");
    EXPECT_EQ(HomeOf(1), "Shelter 1 - Bed A");

    // Only the housing system is told of a removal. It gives up the homes and at once hands out
    // the beds that it still finds.
    Homes().OnBuildingRemoved(Data(0));
    EXPECT_EQ(Homes().HousedCount(), 2) << "the shelter still stands, so the first two move in again";
    std::string message;
    ASSERT_TRUE(Game->Buildings->Demolish(&Building(0), message)) << message;
    EXPECT_EQ(Homes().Summary(), "0/3 residents housed");
}

TEST_F(HomesTest, OfTwoWithTheSameHomeTheFirstKeepsIt)
{
    Build(BuildingKind::Shelter, {30, 26});
    Build(BuildingKind::Shelter, {26, 30});
    for (const char* name : {"ada", "rowan", "mira"})
    {
        auto resident = std::make_shared<SettlerSaveData>();
        resident->Id = resident->DisplayName = name;
        resident->HomeBuildingId = "b1";
        // Slots count from zero, so this is Bed B. Ada and Rowan both claim it.
        resident->HomeSlotIndex = 1;
        Record.Settlers.push_back(resident);
    }
    // A home in a building that does not exist counts as none, so Mira gets a bed after the
    // others.
    Record.Settlers[2]->HomeBuildingId = "gone";
    Settle();
    EXPECT_EQ(HomeOf(0), "Shelter 2 - Bed B");
    EXPECT_EQ(HomeOf(1), "Shelter 1 - Bed A");
    EXPECT_EQ(HomeOf(2), "Shelter 1 - Bed B");

    std::string message;
    // With the first shelter gone, the second is called Shelter 1. Ada's home has not changed,
    // Rowan takes the bed beside it, and none is left for Mira.
    ASSERT_TRUE(Game->Buildings->Demolish(&Building(0), message)) << message;
    EXPECT_EQ(HomeOf(0), "Shelter 1 - Bed B") << "the numbers follow the buildings";
    EXPECT_EQ(HomeOf(1), "Shelter 1 - Bed A") << "whoever lost its home takes a free bed";
    EXPECT_EQ(HomeOf(2), "No home assigned");
}

TEST_F(HomesTest, ABedrollIsAHomeFromTheMomentItHasItsRoof)
{
    const GridPosition place{30, 26};
    Build(BuildingKind::Bedroll, place);
    Build(BuildingKind::WoodenWall, {31, 26});
    Record.RoofPlans.push_back({WorldGrid::ToTileId(place), 0, {}});
    Settle();
    // A bedroll without a roof offers no sleeping place.
    EXPECT_EQ(Homes().Capacity(), 0);

    std::string toast;
    Game->Hud->Said.Subscribe(*Game, [&](const std::string& text) { toast = text; });
    int plan = -1;
    WorldTile* approach = nullptr;
    bool completed = false;
    // Rowan builds, yet Ada gets the bedroll: beds go by the order of the residents and not to the
    // builder.
    ASSERT_TRUE(Game->World->TryClaimClosestRoofPlan(&Resident(1), plan, approach));
    ASSERT_TRUE(Game->World->ContributeRoofWork(plan, &Resident(1), 4, completed));
    ASSERT_TRUE(completed);
    EXPECT_EQ(toast, "Rowan completed a roof tile. Ada now has an assigned bedroll.");
    EXPECT_EQ(HomeOf(0), "Bedroll 1");
    EXPECT_EQ(Resident(0).LatestMemoryTitle(), "A Roof Overhead");
}

TEST_F(HomesTest, ANewShelterIsAnnouncedWithWhoMovesIn)
{
    Build(BuildingKind::Shelter, {30, 26});
    Record.Buildings[0]->ConstructionStartedUnix = 1;
    Record.Buildings[0]->ConstructionComplete = false;
    Settle();
    EXPECT_EQ(Homes().OnHousingCompleted(Data(0)), "");
    // Set by hand, so that the next call is the first to see the finished shelter. It names those
    // who move in, and a repeated call has nobody left to name.
    Data(0).ConstructionComplete = true;
    EXPECT_EQ(Homes().OnHousingCompleted(Data(0)), "Ada and Rowan now share a protected home.");
    EXPECT_EQ(Homes().OnHousingCompleted(Data(0)), "");
}

TEST_F(HomesTest, WhoeverFindsNoWayHomeMovesToAFreeBed)
{
    Build(BuildingKind::Shelter, {30, 26});
    Build(BuildingKind::Shelter, {30, 36});
    Settle();
    Welcome("Mira", {30, 30});
    Play(1);
    EXPECT_EQ(HomeOf(2), "Shelter 2 - Bed A");
    CloseAround({30, 26});
    WorldTile* tile = nullptr;
    bool isShelter = false;
    // Asking for a place to rest also moves Ada, since no way leads to her own bed. She takes the
    // last free one, so Rowan finds none and keeps the home that he cannot reach.
    ASSERT_TRUE(Homes().TryFindRestTile(Resident(0), tile, isShelter));
    EXPECT_TRUE(isShelter);
    EXPECT_EQ(HomeOf(0), "Shelter 2 - Bed B");
    EXPECT_FALSE(Homes().TryFindRestTile(Resident(1), tile, isShelter)) << "nobody else gives up its bed";
    EXPECT_EQ(HomeOf(1), "Shelter 1 - Bed B");
    CloseAround({30, 26}, false);
    ASSERT_TRUE(Homes().TryFindRestTile(Resident(1), tile, isShelter));
    EXPECT_EQ(HomeOf(1), "Shelter 1 - Bed B");
}

TEST_F(HomesTest, SleepersLieInsideTheirHouseWhereverTheyStood)
{
    Build(BuildingKind::Shelter, {30, 26}).FacingQuarterTurns = 2;
    Settle();
    WorldTile* tile = nullptr;
    bool isShelter = false;
    ASSERT_TRUE(Homes().TryFindAssignedRestTile(Resident(0), tile, isShelter));
    EXPECT_EQ(tile->Grid(), GridPosition(30, 27));
    EXPECT_TRUE(isShelter);
    // With the tile before the shelter closed, the one beside it is taken.
    Close({{30, 27}});
    ASSERT_TRUE(Homes().TryFindAssignedRestTile(Resident(0), tile, isShelter));
    EXPECT_EQ(tile->Grid(), GridPosition(29, 27));

    const Vector3 home = Building(0).Object().Position();
    // Wherever the resident stands, position plus offset must end 0.14 from the middle of the
    // house. From (3, -2) the offset therefore has to lead nearly all the way back, while the
    // height stays untouched.
    for (const Vector3& way : {Vector3(0, 0, 1), Vector3(3, 0.4f, -2)})
        for (const std::size_t number : {0, 1})
        {
            Resident(number).Object().SetPosition(home + way);
            Vector3 offset;
            ASSERT_TRUE(Homes().TryGetAssignedSleepVisualOffset(Resident(number), tile, offset));
            const Vector3 bed = home + way + offset;
            EXPECT_NEAR(glm::distance(Vector2(bed.x, bed.z), Vector2(home.x, home.z)), 0.14f, 1e-4);
            EXPECT_EQ(offset.y, 0);
        }
    // Exactly in the middle of the house no offset is given.
    Resident(0).Object().SetPosition(home);
    Vector3 offset;
    EXPECT_FALSE(Homes().TryGetAssignedSleepVisualOffset(Resident(0), tile, offset));
}
}
}
