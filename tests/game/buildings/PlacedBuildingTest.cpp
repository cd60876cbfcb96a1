#include "game/buildings/PlacedBuilding.h"

#include "engine/core/SceneObject.h"
#include "engine/math/Rotation.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/ConstructionSite.h"
#include "game/save/BuildingSaveData.h"

#include <gtest/gtest.h>

using namespace Vantreth;

namespace
{
struct PlacedBuildingTest : testing::Test
{
    // A building alone, without a town.
    PlacedBuilding& Configure(const BuildingSaveData& record)
    {
        SceneObject& object = SceneObject::Create("Building", &system.Object());
        SceneObject::Create("Completed Model", &object);
        PlacedBuilding& building = object.Add<PlacedBuilding>();
        building.Configure(system, std::make_shared<BuildingSaveData>(record), nullptr);
        return building;
    }
    static bool Shows(const PlacedBuilding& building, const char* part)
    {
        const SceneObject* object = building.Object().Find(part);
        return object && object->IsActive();
    }

    BuildingSystem& system = SceneObject::Create("Town").Add<BuildingSystem>();
};
}

TEST_F(PlacedBuildingTest, AFacingIsReadModuloFourAndTurnsTheBuilding)
{
    for (const int stored : {-1, 7, 3})
    {
        BuildingSaveData record;
        record.FacingQuarterTurns = stored;
        const PlacedBuilding& building = Configure(record);
        EXPECT_EQ(building.Data->FacingQuarterTurns, 3);
        EXPECT_STREQ(building.FacingName(), "east");
        EXPECT_NEAR(ToEuler(building.Object().Rotation()).y, 270, 0.01f);
    }
}

TEST_F(PlacedBuildingTest, ConditionStaysInItsLimitsAndCracksShowOnlyOnDamagedDefenses)
{
    BuildingSaveData record;
    record.Kind = BuildingKind::WoodenWall;
    record.Condition = 0;
    PlacedBuilding& wall = Configure(record);
    EXPECT_EQ(wall.Condition(), 100);
    wall.SetCondition(150);
    EXPECT_EQ(wall.Condition(), 100);
    wall.SetCondition(99);
    EXPECT_FALSE(Shows(wall, "DefenseDamageMarker"));
    wall.SetCondition(30);
    EXPECT_TRUE(Shows(wall, "DefenseDamageMarker"));
    EXPECT_FALSE(wall.ApplyDamage(0));
    EXPECT_TRUE(wall.ApplyDamage(50));
    EXPECT_EQ(wall.Condition(), 10);
    EXPECT_FALSE(wall.ApplyDamage(50));

    record.Kind = BuildingKind::Shelter;
    record.Condition = 40;
    EXPECT_FALSE(Shows(Configure(record), "DefenseDamageMarker"));
}

TEST_F(PlacedBuildingTest, TheSiteGrowsWithTheWorkAndGivesWayToTheBuilding)
{
    BuildingSaveData record;
    record.ReservedWood = 12;
    record.ConstructionStartedUnix = 1;
    record.ConstructionProgress = 0.01f;
    PlacedBuilding& shelter = Configure(record);
    EXPECT_TRUE(shelter.IsBlueprint());
    EXPECT_FALSE(Shows(shelter, "Completed Model"));
    EXPECT_TRUE(Shows(shelter, "Reserved Material Pile"));
    EXPECT_FALSE(Shows(shelter, "Foundation Stage"));

    shelter.Data->DeliveredWood = 12;
    shelter.Data->ConstructionProgress = 0.34f;
    shelter.RefreshConstructionVisual();
    EXPECT_FALSE(Shows(shelter, "Reserved Material Pile"));
    EXPECT_TRUE(Shows(shelter, "Foundation Stage"));
    EXPECT_TRUE(Shows(shelter, "Wall Frame Stage"));
    EXPECT_FALSE(Shows(shelter, "Roof Frame Stage"));

    shelter.Data->ConstructionComplete = true;
    shelter.RefreshConstructionVisual();
    EXPECT_TRUE(Shows(shelter, "Completed Model"));
    EXPECT_FALSE(Shows(shelter, "Construction Blueprint"));
}

TEST_F(PlacedBuildingTest, TheBadgeNamesTheStage)
{
    struct Case
    {
        float Progress, Supplied;
        const char* Text;
    };
    for (const Case& c : {Case{0.01f, 0, "PLAN  1%"},
                          {0.09f, 0.5f, "SUPPLIES  9%"},
                          {0.18f, 1, "FOUNDATION  18%"},
                          {0.34f, 1, "FRAME  34%"},
                          {0.68f, 1, "ROOF  68%"}})
        EXPECT_EQ(ConstructionSite::StatusText(c.Progress, c.Supplied), c.Text);
}
