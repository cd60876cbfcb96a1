#include "game/camera/CutawayRules.h"

#include <gtest/gtest.h>

#include <limits>

using namespace Vantreth;

namespace
{
constexpr float Nowhere = std::numeric_limits<float>::quiet_NaN();
constexpr float Endless = std::numeric_limits<float>::infinity();
}

TEST(CutawayRulesTest, ATreeGivesUpItsCrownAndKeepsItsTrunk)
{
    struct Case
    {
        const char* Name;
        float Distance;
        bool Occludes;
        bool IsHidden;
    };
    const Case cases[] = {
        {"Leaf Cluster", 1.3f, false, true},        {"Leaf Cluster", 1.4f, false, false},
        {"Leaf Cluster", 4.1f, true, true},         {"Leaf Cluster", 4.3f, true, false},
        {"Connected Branch", 4, true, true},        {"Connected Branch", 0.5f, false, false},
        {"Fine Branch Crown", 2, true, true},       {"Winter Branch Snow", 2, true, true},
        {"Tree Trunk", 0.1f, true, false},          {"leaf cluster", 1, true, false},
        {"Leaf Cluster", Nowhere, true, false},     {"Leaf Cluster", -1, true, false},
        {"Connected Branch", Endless, true, false},
    };
    for (const Case& c : cases)
        EXPECT_EQ(CutawayRules::ShouldHideSelectionCanopyRenderer(c.Distance, c.Occludes, c.Name), c.IsHidden)
            << c.Name << " at " << c.Distance;
}

TEST(CutawayRulesTest, EachViewHasItsOwnWindowAroundTheSubject)
{
    struct Case
    {
        float X, Y, Radius;
        bool Tree, Building, CloseUp;
    };
    const Case cases[] = {
        {0, 0, 0, true, true, true},
        {0.06f, 0, 0, false, true, true},
        {0.06f, 0, 0.02f, true, true, true},
        // A huge crown far aside stays: its radius counts only up to the window's limit.
        {0.13f, 0, 5, false, true, true},
        {0, -0.13f, 0, false, true, true},
        {0, 0.1f, 0, false, true, true},
        {0, 0.25f, 0, false, false, false},
        {0, -0.27f, 0, false, false, true},
        {Nowhere, 0, 0, false, false, false},
        {0, 0, Nowhere, false, false, false},
    };
    for (const Case& c : cases)
    {
        EXPECT_EQ(CutawayRules::ShouldHideSelectionScreenOccluder(true, c.X, c.Y, c.Radius), c.Tree) << c.X << c.Y;
        EXPECT_EQ(CutawayRules::ShouldHideSelectionBuildingScreenOccluder(true, c.X, c.Y, c.Radius), c.Building);
        EXPECT_EQ(CutawayRules::ShouldHideInspectionScreenOccluder(true, c.X, c.Y, c.Radius), c.CloseUp);
        EXPECT_FALSE(CutawayRules::ShouldHideInspectionScreenOccluder(false, c.X, c.Y, c.Radius));
    }
}

TEST(CutawayRulesTest, ABuildingOpensItsShellAndKeepsItsFrame)
{
    struct Case
    {
        const char* LowerName;
        bool Selection, Shelter, CloseUpOfShelter, CloseUpOfOthers;
    };
    const Case cases[] = {
        {"shelter roof left", true, true, true, true},
        {"front facade", true, false, false, false},
        {"door", true, true, true, false},
        {"door latch", true, true, true, false},
        {"door frame", true, false, true, false},
        {"window", true, true, true, false},
        {"foundation", false, false, false, false},
        {"awning pole", true, true, true, true},
        {"", false, false, false, false},
    };
    for (const Case& c : cases)
    {
        EXPECT_EQ(CutawayRules::ShouldHideSelectionBuildingRenderer(5.5f, true, c.LowerName), c.Selection)
            << c.LowerName;
        EXPECT_FALSE(CutawayRules::ShouldHideSelectionBuildingRenderer(5.6f, true, c.LowerName));
        EXPECT_EQ(CutawayRules::ShouldHideShelterResidentCutawayRenderer(c.LowerName), c.Shelter) << c.LowerName;
        EXPECT_EQ(CutawayRules::ShouldHideInspectionBuildingRenderer(true, c.LowerName), c.CloseUpOfShelter);
        EXPECT_EQ(CutawayRules::ShouldHideInspectionBuildingRenderer(false, c.LowerName), c.CloseUpOfOthers);
    }
}

TEST(CutawayRulesTest, ACloseUpClearsWhatIsNearOrInThePicture)
{
    EXPECT_TRUE(CutawayRules::ShouldHideInspectionWildlife(6.9f));
    EXPECT_FALSE(CutawayRules::ShouldHideInspectionWildlife(7.1f));
    EXPECT_TRUE(CutawayRules::ShouldHideInspectionNeighborResident(6, false));
    EXPECT_FALSE(CutawayRules::ShouldHideInspectionNeighborResident(7, false));
    EXPECT_TRUE(CutawayRules::ShouldHideInspectionNeighborResident(7, false, true));
    EXPECT_FALSE(CutawayRules::ShouldHideInspectionNeighborResident(0, true, true));
    EXPECT_FALSE(CutawayRules::ShouldRefreshMovingInspectionCutaway({0, 0, 0}, {0.34f, 9, 0}));
    EXPECT_TRUE(CutawayRules::ShouldRefreshMovingInspectionCutaway({0, 0, 0}, {0.25f, 0, 0.25f}));
}
