#include "game/residents/Newcomers.h"
#include "game/residents/Upbringing.h"

#include <gtest/gtest.h>

using namespace Vantreth;

TEST(NewcomersTest, AVisitorIsKnownByItsNumberAndItsName)
{
    const SettlerSaveData visitor = Newcomers::Visitor(0, "Éva Of Hill", 77, 130);
    EXPECT_EQ(visitor.Id, "visitor_1_éva_of_hill");
    EXPECT_EQ(visitor.DisplayName, "Éva Of Hill");
    EXPECT_EQ(visitor.Trust, 100);
    EXPECT_EQ(visitor.Happiness, 82);
    EXPECT_EQ(visitor.Hunger, 76);
    EXPECT_EQ(visitor.Energy, 84);
    // The rest is a new founder's.
    EXPECT_EQ(visitor.Thirst, 86);
    EXPECT_EQ(visitor.Warmth, 82);
    EXPECT_EQ(visitor.Comfort, 68);
    EXPECT_EQ(visitor.HomeSlotIndex, -1);
    EXPECT_EQ(visitor.Level, 1);
}

TEST(NewcomersTest, AGrownChildTakesItsUpbringingAlong)
{
    const SettlerSaveData child = Newcomers::GrownChild("Wren", 5, {70, 50, 80, 72, 90, 9});
    EXPECT_EQ(child.Id, "child_wren");
    EXPECT_EQ(child.Level, 2);
    EXPECT_FLOAT_EQ(child.Trust, 78.2f);
    EXPECT_FLOAT_EQ(child.Health, 88);
    EXPECT_FLOAT_EQ(child.Happiness, 85.6f);
    EXPECT_FLOAT_EQ(child.Hunger, 76);
    EXPECT_FLOAT_EQ(child.Energy, 89.6f);
    EXPECT_EQ(child.SkillPoints, 1);
    EXPECT_EQ(child.IndustryRank, 1);
    EXPECT_EQ(child.GuardianRank, 0);
    EXPECT_EQ(child.CommunityRank, 1);
    EXPECT_EQ(child.ParentOneId, "ada");
    EXPECT_EQ(child.ParentTwoId, "rowan");
    EXPECT_EQ(child.Generation, 1);

    const SettlerSaveData neglected = Newcomers::GrownChild("Wren", 5, {});
    EXPECT_EQ(neglected.Level, 1);
    EXPECT_EQ(neglected.Trust, 35);
    EXPECT_EQ(neglected.Health, 76);
    EXPECT_EQ(neglected.SkillPoints, 0);
}
