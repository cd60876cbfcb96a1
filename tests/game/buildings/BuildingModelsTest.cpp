#include "engine/core/SceneObject.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/math/Rotation.h"
#include "engine/pick/Collider.h"
#include "game/buildings/BuildingKindNames.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/buildings/models/ModelMeshes.h"
#include "game/camera/CutawayRules.h"
#include "game/surface/VantrethAtmosphere.h"
#include "tests/support/SmallTown.h"

#include <gtest/gtest.h>

#include <set>

using namespace Vantreth;

namespace
{
struct ModelTest : ::testing::TestWithParam<int>
{
    ModelTest() { BuildingSystem::CreateModel(static_cast<BuildingKind>(GetParam()), "house", Root); }
    ~ModelTest() override { Root.Destroy(); }

    std::vector<MeshRenderer*> Parts() const { return Root.GetAll<MeshRenderer>(true); }

    SceneObject& Root = SceneObject::Create("Model");
};

// ---- Nothing hovers

// Whether two parts touch or nearly so, as boxes that turn with them.
bool Touch(const MeshRenderer& a, const MeshRenderer& b)
{
    constexpr float gap = 0.004f;
    const Affine &first = a.Object().World(), &second = b.Object().World();
    const Vector3 firstHalf = a.Mesh()->Bounds().Extents(), secondHalf = b.Mesh()->Bounds().Extents();
    const Vector3 way = second.Point(b.Mesh()->Bounds().Center()) - first.Point(a.Mesh()->Bounds().Center());
    const Vector3 sides[] = {first.X, first.Y, first.Z, second.X, second.Y, second.Z};
    const float halves[] = {firstHalf.x, firstHalf.y, firstHalf.z, secondHalf.x, secondHalf.y, secondHalf.z};
    const auto isApartAlong = [&](const Vector3& axis) {
        if (glm::length(axis) < 1e-4f) return false;
        const Vector3 direction = glm::normalize(axis);
        float reach = gap;
        for (int i = 0; i < 6; ++i) reach += std::abs(glm::dot(sides[i], direction)) * halves[i];
        return std::abs(glm::dot(way, direction)) > reach;
    };
    for (int i = 0; i < 6; ++i)
        if (isApartAlong(sides[i])) return false;
    for (int i = 0; i < 3; ++i)
        for (int j = 3; j < 6; ++j)
            if (isApartAlong(glm::cross(sides[i], sides[j]))) return false;
    return true;
}

void ExpectToStand(std::vector<MeshRenderer*> loose, const char* when)
{
    std::vector<MeshRenderer*> standing;
    std::erase_if(loose, [&](MeshRenderer* part) {
        if (part->Bounds().Least.y > 0) return false;
        standing.push_back(part);
        return true;
    });
    for (std::size_t next = 0; next < standing.size(); ++next)
        std::erase_if(loose, [&, carrier = standing[next]](MeshRenderer* part) {
            if (!Touch(*carrier, *part)) return false;
            standing.push_back(part);
            return true;
        });
    for (const MeshRenderer* part : loose) ADD_FAILURE() << part->Object().Name() << " hovers " << when;
}

TEST_P(ModelTest, StandsOnTheGroundAsOnePieceAlsoWhilePartsMakeWay)
{
    const bool isShelter = GetParam() == static_cast<int>(BuildingKind::Shelter);
    const auto expectToStandWithout = [&](const auto& isHidden, const char* when) {
        std::vector<MeshRenderer*> parts = Parts();
        std::erase_if(parts, [&](MeshRenderer* part) { return isHidden(part->Object().LowerName()); });
        ExpectToStand(parts, when);
    };
    expectToStandWithout([](const auto&) { return false; }, "always");
    expectToStandWithout(
        [](const auto& name) { return CutawayRules::ShouldHideSelectionBuildingRenderer(0, true, name); },
        "before a selected resident");
    expectToStandWithout(
        [&](const auto& name) { return CutawayRules::ShouldHideInspectionBuildingRenderer(isShelter, name); },
        "in a close-up");
    if (isShelter) expectToStandWithout(CutawayRules::ShouldHideShelterResidentCutawayRenderer, "above a sleeper");
}

// ---- Nothing blinks: no two faces that look the same way lie in one plane

struct Face
{
    const MeshRenderer* Part;
    Vector3 Middle;
    Vector3 Normal;
    // Half the sides.
    Vector3 Across;
    Vector3 Up;
};

std::vector<Face> FlatFacesOf(const std::vector<MeshRenderer*>& parts)
{
    const std::set<const Engine::Mesh*> boxes{&Engine::Mesh::Cube(), &ModelMeshes::Wall(), &ModelMeshes::Slab(),
                                              &ModelMeshes::SmallSlab()};
    std::vector<Face> faces;
    for (const MeshRenderer* part : parts)
    {
        if (!boxes.contains(part->Mesh())) continue;
        const Affine& world = part->Object().World();
        const Vector3 sides[] = {world.X * 0.5f, world.Y * 0.5f, world.Z * 0.5f};
        for (int i = 0; i < 3; ++i)
            for (const float side : {-1.0f, 1.0f})
                faces.push_back({part, world.Position + sides[i] * side, glm::normalize(sides[i]) * side,
                                 sides[(i + 1) % 3], sides[(i + 2) % 3]});
    }
    return faces;
}

bool CoversPointOf(const Face& face, const Face& other)
{
    for (float x = -0.9f; x < 1; x += 0.3f)
        for (float y = -0.9f; y < 1; y += 0.3f)
        {
            const Vector3 way = other.Middle + other.Across * x + other.Up * y - face.Middle;
            if (std::abs(glm::dot(way, face.Normal)) < 0.0012f &&
                std::abs(glm::dot(way, face.Across)) < glm::dot(face.Across, face.Across) &&
                std::abs(glm::dot(way, face.Up)) < glm::dot(face.Up, face.Up))
                return true;
        }
    return false;
}

TEST_P(ModelTest, HasNoTwoFacesInOnePlane)
{
    const std::vector<Face> faces = FlatFacesOf(Parts());
    std::set<std::string> blinking;
    for (const Face& face : faces)
        for (const Face& other : faces)
            // What looks down is never seen, and what has the same paint may not show it.
            if (face.Part != other.Part && face.Part->Material() != other.Part->Material() && face.Normal.y > -0.9f &&
                glm::dot(face.Normal, other.Normal) > 0.9999f && CoversPointOf(face, other))
                blinking.insert(face.Part->Object().Name() + " and " + other.Part->Object().Name());
    for (const std::string& pair : blinking) ADD_FAILURE() << pair << " share a plane";
}

// The land rises and falls a little within each tile.
TEST_P(ModelTest, MeetsHillsAndHollows)
{
    constexpr float relief = 0.042f;
    for (const MeshRenderer* part : Parts())
    {
        const Bounds box = part->Bounds();
        EXPECT_TRUE(box.Least.y > relief / 2 || box.Least.y < -relief)
            << part->Object().Name() << " hovers over a hollow";
        EXPECT_GT(box.Greatest.y, relief) << part->Object().Name() << " vanishes in a hill";
    }
}

TEST_P(ModelTest, StaysNearItsTileAndIsTouchedAsAWhole)
{
    EXPECT_TRUE(Root.GetAll<Collider>(true).empty());
    for (const MeshRenderer* part : Parts())
    {
        const Bounds box = part->Bounds();
        EXPECT_LT(std::max({box.Greatest.x, box.Greatest.z, -box.Least.x, -box.Least.z}), 0.75f)
            << part->Object().Name() << " sticks out";
    }
}

INSTANTIATE_TEST_SUITE_P(AllKinds, ModelTest, ::testing::Range(0, BuildingKindCount), [](const auto& kind) {
    return std::string(BuildingKindNames.Name(static_cast<BuildingKind>(kind.param)));
});

// ---- Each family's own house

TEST(BuildingModelsTest, AHouseLooksTheSameAfterARestartAndUnlikeItsNeighbors)
{
    const auto roofOf = [](const std::string& id) {
        SceneObject& house = SceneObject::Create("House");
        BuildingSystem::CreateModel(BuildingKind::Shelter, id, house);
        const std::string roof = house.Find("Roof Left")->Get<MeshRenderer>()->Material()->Name();
        house.Destroy();
        return roof;
    };
    std::set<std::string> roofs;
    for (int i = 0; i < 12; ++i)
    {
        const std::string id = "building_" + std::to_string(i);
        EXPECT_EQ(roofOf(id), roofOf(id));
        roofs.insert(roofOf(id));
    }
    EXPECT_GT(roofs.size(), 2u);
}

// ---- Windows

TEST(BuildingModelsTest, WindowsAreWarmAtNight)
{
    SmallTown colony;
    VantrethAtmosphere& sky = colony.Add<VantrethAtmosphere>(colony.Game.Atmosphere);
    const auto setTime = [&](float time) {
        VantrethSaveData record;
        record.WorldTimeOfDay = time;
        sky.Configure(colony.Game, record);
        colony.Play(0.7);
    };
    const SceneObject& shelter = colony.Build(BuildingKind::Shelter, {20, 20}).Object();
    const auto materialOf = [&](const char* name) {
        return shelter.Find(name)->Get<MeshRenderer>()->Material()->Name();
    };

    setTime(0.4f);
    EXPECT_EQ(materialOf("Window"), "Vantreth_BuildingWindowDay");
    setTime(0.8f);
    EXPECT_EQ(materialOf("Window"), "Vantreth_BuildingWindowWarm");
    EXPECT_EQ(materialOf("Window Porch Lantern Glow"), "Vantreth_BuildingWindowWarm");
    EXPECT_EQ(materialOf("Shelter Window Planter"), "Vantreth_ShelterPlanterTimber");
    setTime(0.4f);
    EXPECT_EQ(materialOf("Window"), "Vantreth_BuildingWindowDay");
}
}
