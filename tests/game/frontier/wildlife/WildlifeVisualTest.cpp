#include "game/frontier/wildlife/WildlifeVisual.h"

#include "engine/core/Log.h"
#include "engine/data/Assets.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/Model.h"
#include "engine/math/SeededRandom.h"
#include "game/world/WorldGrid.h"
#include "tests/support/ShownWorld.h"

#include <cmath>
#include <gtest/gtest.h>

using namespace Vantreth;

namespace
{
constexpr WildlifeKind Kinds[] = {WildlifeKind::Chicken, WildlifeKind::Rabbit, WildlifeKind::Deer, WildlifeKind::Tiger,
                                  WildlifeKind::Boar};

// Only the test below finds a model.
bool isModelThere = false;
std::shared_ptr<Model> MakeDeer()
{
    if (!isModelThere) return nullptr;
    auto deer = std::make_shared<Model>();
    deer->Nodes = {{.Name = "Body", .Position = {0, 3, 0}, .Scale = {1, 2, 3}, .Mesh = &Mesh::Cube()},
                   {.Name = "FrontShoulder_L", .Parent = 0}};
    return deer;
}

struct WildlifeVisualTest : testing::Test
{
    WildlifeVisual& Place(WildlifeKind kind, int seed, const Vector3& position)
    {
        SceneObject& object = SceneObject::Create("Animal");
        object.SetPosition(position);
        SeededRandom random(seed);
        WildlifeVisual& visual = object.Add<WildlifeVisual>();
        visual.Configure(&shown.World(), kind, seed, random);
        return visual;
    }
    static float LowestPoint(const SceneObject& part)
    {
        float lowest = 1e3f;
        for (const MeshRenderer* renderer : part.GetAll<MeshRenderer>())
            for (const Vector3& corner : renderer->Mesh()->Positions())
                lowest = std::min(lowest, renderer->Object().PointToWorld(corner).y);
        return lowest;
    }

    LogCapture log;
    ShownWorld shown{12345};
};

// Its behaviour goes on with the same generator, so that a colony lives on as it was saved.
TEST_F(WildlifeVisualTest, TakesAsManyDrawsAsItsKindAlwaysDid)
{
    constexpr int Draws[] = {1, 5, 2, 0, 1};
    for (const WildlifeKind kind : Kinds)
    {
        SeededRandom random(77), counted(77);
        SceneObject::Create("Animal").Add<WildlifeVisual>().Configure(nullptr, kind, 77, random);
        for (int i = 0; i < Draws[static_cast<int>(kind)]; ++i) counted.Next();
        EXPECT_EQ(random.Next(), counted.Next()) << WildlifeNames.Name(kind);
    }
}

TEST_F(WildlifeVisualTest, StandsOnTheGroundAfterAWalkUphill)
{
    // Its object keeps the height at which it came into the world.
    const Vector3 start = shown.World().GetStandingPosition({30, 30});
    for (const WildlifeKind kind : Kinds)
    {
        WildlifeVisual& visual = Place(kind, 5, start);
        SceneObject& animal = visual.Object();
        for (int step = 0; step < 60; ++step)
        {
            animal.SetPosition(animal.Position() + Vector3(0.05f, 0, 0.12f));
            visual.Show({.IsWalking = true});
            shown.RunFrame(0.03);
        }
        for (int i = 0; i < 20; ++i)
        {
            visual.Show({});
            shown.RunFrame(0.05);
        }
        const float ground = shown.World().GetTerrainSurfaceHeight(animal.Position());
        EXPECT_NEAR(LowestPoint(*animal.Find("Model")), ground, 0.035f) << WildlifeNames.Name(kind);
        animal.Destroy();
    }
}

TEST_F(WildlifeVisualTest, WarnsOfPredatorsAndShowsWounds)
{
    const Vector3 place = shown.World().GetStandingPosition({30, 30});
    const SceneObject& hen = Place(WildlifeKind::Chicken, 1, place).Object();
    EXPECT_FALSE(hen.Find("Predator Alert"));
    EXPECT_FALSE(hen.Find("Wildlife Health")->IsActive());

    WildlifeVisual& tiger = Place(WildlifeKind::Tiger, 1, place);
    const SceneObject& ring = *tiger.Object().Find("Predator Threat Ring");
    const SceneObject& alert = *tiger.Object().Find("Predator Alert");
    const SceneObject& fill = *tiger.Object().Find("Health Fill");
    EXPECT_FALSE(ring.IsActive());
    EXPECT_NEAR(alert.LocalScale().x, 0.72f, 0.03f);
    const float whole = fill.LocalScale().x;

    tiger.Show({.Health = 0.5f});
    EXPECT_TRUE(ring.IsActive());
    EXPECT_TRUE(fill.IsActive());
    EXPECT_NEAR(fill.LocalScale().x, whole / 2, 1e-4f);
    // What is left of it begins where the bar begins.
    EXPECT_NEAR(fill.LocalPosition().x - fill.LocalScale().x / 2, -whole / 2, 1e-4f);

    tiger.Show({.HasTarget = true, .WindUp = 0.5f});
    EXPECT_TRUE(ring.IsActive());
    EXPECT_FALSE(fill.IsActive());
    EXPECT_NEAR(alert.LocalScale().x, 1.18f, 0.08f);
}

TEST_F(WildlifeVisualTest, WearsAModelThatComesWithTheProgram)
{
    const LogCapture withoutMotion("wildlife animation controller is missing");
    const Vector3 place = shown.World().GetStandingPosition({30, 30});
    Assets<Model>::Register("Wildlife/Models/Deer", MakeDeer);
    isModelThere = true;
    SceneObject& deer = Place(WildlifeKind::Deer, 3, place).Object();
    isModelThere = false;
    const SceneObject* const model = deer.Find("Deer Rigged Model");
    ASSERT_TRUE(model);
    EXPECT_FALSE(deer.Find("Head Rig"));
    const float height = model->Find("Body")->World().Y.y;
    EXPECT_NEAR(height, 1.42f * 0.52f, 0.04f);
    EXPECT_NEAR(LowestPoint(*model), shown.World().GetTerrainSurfaceHeight(place), 0.03f);

    deer.Destroy();
    shown.RunFrame(0.03);

    // Without one it is built.
    EXPECT_TRUE(Place(WildlifeKind::Deer, 3, place).Object().Find("Head Rig"));
}
}
