#include "game/appearance/model/ImportedBody.h"

#include "engine/core/Log.h"
#include "engine/data/Assets.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/Model.h"
#include "game/appearance/motion/Posture.h"
#include "game/economy/ResourceKind.h"
#include "tests/game/residents/ResidentFixture.h"

#include <cmath>

using namespace Vantreth;

namespace
{
// Only the tests below find a model; for all others there is none.
bool isModelThere = false;

// A person of boxes: a piece on each of its fourteen bones, and a few more in materials of their own.
std::shared_ptr<Model> MakePerson()
{
    if (!isModelThere) return nullptr;
    auto person = std::make_shared<Model>();
    auto avatar = std::make_shared<Avatar>();
    const auto bone = [&](HumanBone which, const char* name, int parent, const Vector3& place, const char* piece,
                          const Vector3& size, const Vector3& middle) {
        const auto index = static_cast<int>(person->Nodes.size());
        avatar->Bones[static_cast<std::size_t>(which)] = name;
        person->Nodes.push_back({.Name = name, .Parent = parent, .Position = place});
        person->Nodes.push_back(
            {.Name = piece, .Parent = index, .Position = middle, .Scale = size, .Mesh = &Mesh::Cube()});
        return index;
    };
    using enum HumanBone;
    const int hips = bone(Hips, "Pelvis", -1, {0, 1, 0}, "Body", {0.4f, 0.7f, 0.25f}, {0, 0.25f, 0});
    const int head = bone(Head, "Head", hips, {0, 0.65f, 0}, "Resident_Head", Vector3(0.25f), {0, 0.12f, 0});
    for (int slot = 0; slot < 2; ++slot)
        person->Nodes.push_back({.Name = "Eyes",
                                 .Parent = head,
                                 .Position = {0, 0.12f, 0.13f},
                                 .Scale = Vector3(0.05f),
                                 .Mesh = &Mesh::Cube()});
    const auto side = [&](float x, const std::string& suffix, HumanBone upperLeg, HumanBone lowerLeg, HumanBone foot,
                          HumanBone upperArm, HumanBone lowerArm, HumanBone hand) {
        const auto limb = [&](HumanBone which, const char* name, int parent, const Vector3& place, const char* piece) {
            return bone(which, (name + suffix).c_str(), parent, place, piece, {0.1f, 0.45f, 0.1f}, {0, -0.22f, 0});
        };
        const int thigh = limb(upperLeg, "thigh_", hips, {0.1f * x, 0, 0}, "Legs");
        const int shin = limb(lowerLeg, "shin_", thigh, {0, -0.45f, 0}, "Legs");
        bone(foot, ("foot_" + suffix).c_str(), shin, {0, -0.45f, 0}, "Boots", {0.1f, 0.1f, 0.25f}, {0, -0.05f, 0.05f});
        const int arm = limb(upperArm, "arm_", hips, {0.26f * x, 0.55f, 0}, "Arms");
        const int forearm = limb(lowerArm, "forearm_", arm, {0, -0.3f, 0}, "Arms");
        bone(hand, ("hand_" + suffix).c_str(), forearm, {0, -0.3f, 0}, "Arms", Vector3(0.08f), {0, -0.04f, 0});
    };
    side(-1, "l", LeftUpperLeg, LeftLowerLeg, LeftFoot, LeftUpperArm, LeftLowerArm, LeftHand);
    side(1, "r", RightUpperLeg, RightLowerLeg, RightFoot, RightUpperArm, RightLowerArm, RightHand);
    person->Avatar = avatar;
    return person;
}

// Idle rests, and whoever chops swings the right arm.
std::shared_ptr<AnimatorController> MakeController()
{
    auto chop = std::make_shared<AnimationClip>();
    chop->Name = "Chop";
    chop->Tracks = {{"arm_r",
                     {{0, FromEuler(-120, -35, 0), Vector3(0)},
                      {0.5f, FromEuler(-40, -35, 0), Vector3(0)},
                      {1, FromEuler(-120, -35, 0), Vector3(0)}}}};
    auto controller = std::make_shared<AnimatorController>();
    controller->States = {{"Chop", chop, {{"Action", 5}}}, {"Idle", nullptr, {}}};
    return controller;
}

struct ImportedBodyTest : ResidentTest
{
    ImportedBodyTest()
    {
        isModelThere = true;
        for (const char* sex : {"Female", "Male"})
            Assets<Model>::Register(std::string("Settlers/Models/Resident_") + sex, MakePerson);
        Assets<AnimatorController>::Register("Settlers/Controllers/Resident", MakeController);
    }
    ~ImportedBodyTest() override { isModelThere = false; }

    SettlerAgent& Person()
    {
        SettlerAgent& resident = Settle("Ada");
        resident.SetUpdating(false);
        return resident;
    }
    static const SettlerVisualRig::Fields& Body(const SettlerAgent& resident) { return resident.VisualRig()->Inside(); }
    static SceneObject& Instance(const SettlerAgent& resident) { return Body(resident).importedBody->Object(); }
    static Vector3 PlaceOf(const SettlerAgent& resident, const char* bone)
    {
        return Instance(resident).Find(bone)->Position();
    }

    // Of what is the model's own, above the place where the resident stands.
    static Bounds Reach(const SettlerAgent& resident)
    {
        Bounds bounds;
        for (const char* piece : {"Body", "Resident_Head", "Legs", "Boots", "Arms"})
            for (const MeshRenderer* part : Instance(resident).GetAll<MeshRenderer>())
                if (part->Object().Name() == piece)
                    bounds.Include(
                        part->Mesh()->Bounds().In(resident.Object().World().Inverse() * part->Object().World()));
        return bounds;
    }
};
}

TEST_F(ImportedBodyTest, ReplacesTheBuiltBodyInItsSizeAndColours)
{
    const SettlerAgent& ada = Person();
    Play(0.5);
    const Bounds reach = Reach(ada);
    EXPECT_NEAR(2 * reach.Extents().y, ada.VisualRig()->WorldHeight(), 0.01f);
    EXPECT_NEAR(reach.Least.y, SettlerVisualRig::Fields::GroundHeight, 0.001f);
    EXPECT_NEAR(ada.InteractionPresentationWorldPosition().y - ada.Object().Position().y, reach.Center().y, 0.01f);

    const auto isShown = [&](const char* part) { return ada.Object().Find(part)->Get<MeshRenderer>()->IsDrawn(); };
    EXPECT_FALSE(isShown("Human Torso") || isShown("Head"));
    EXPECT_TRUE(isShown("Resident_Head"));

    // Whoever is selected keeps its own colours.
    MeshRenderer& face = *ada.Object().Find("Resident_Head")->Get<MeshRenderer>();
    const Color skin = face.Overrides().GetColor("_Color");
    EXPECT_NE(skin, Color::White());
    Game.Settlers()[0]->SetSelected(true);
    EXPECT_EQ(face.Overrides().GetColor("_Color"), skin);
}

TEST_F(ImportedBodyTest, WalksOnTheGroundWithOpposedLegs)
{
    SettlerAgent& ada = Person();
    StateOf(ada).GoesTo(Doing::Chopping, "Walking to tree");
    float widest = 0;
    for (int i = 0; i < 60; ++i)
    {
        ada.Object().SetPosition(ada.Object().Position() + Vector3(0, 0, 0.02f));
        Frame();
        const SceneObject& figure = ada.Object();
        const float left = figure.PointToLocal(PlaceOf(ada, "foot_l")).z;
        const float right = figure.PointToLocal(PlaceOf(ada, "foot_r")).z;
        widest = std::max(widest, std::abs(left - right));
        EXPECT_NEAR(Reach(ada).Least.y, SettlerVisualRig::Fields::GroundHeight, 0.001f);
    }
    EXPECT_GT(widest, 0.12f);
}

TEST_F(ImportedBodyTest, WorksWithBothHandsOnItsToolAndItsLoad)
{
    SettlerAgent& ada = Person();
    StateOf(ada).Does(Doing::Chopping, "Chopping timber at camp 20%");
    Play(0.5);
    float highest = -10, lowest = 10;
    int held = 0;
    for (int i = 0; i < 60; ++i)
    {
        Frame();
        const float hand = PlaceOf(ada, "hand_r").y;
        highest = std::max(highest, hand);
        lowest = std::min(lowest, hand);
        const Vector3 grip = Body(ada).axeSecondHandGrip->Position();
        const float arm = glm::distance(PlaceOf(ada, "arm_l"), PlaceOf(ada, "forearm_l")) +
                          glm::distance(PlaceOf(ada, "forearm_l"), PlaceOf(ada, "hand_l"));
        if (glm::distance(grip, PlaceOf(ada, "arm_l")) > arm) continue;
        EXPECT_LT(glm::distance(PlaceOf(ada, "hand_l"), grip), 0.005f);
        ++held;
    }
    EXPECT_GT(held, 10);
    EXPECT_GT(highest - lowest, 0.2f) << "the clip swings the arm";
    EXPECT_TRUE(Instance(ada).Find("Forester Axe")->IsActive());

    StateOf(ada).GoesTo(Doing::Hauling, "Carrying 4 wood to storage");
    ada.Record.CarriedResourceKind = ResourceKind::Wood;
    ada.Record.CarriedResourceAmount = 4;
    Play(1);
    const Vector3 middle = (PlaceOf(ada, "hand_l") + PlaceOf(ada, "hand_r")) * 0.5f;
    EXPECT_LT(glm::distance(middle, Body(ada).hauledMaterials->Position()), 0.03f);
}

TEST_F(ImportedBodyTest, SleepsOnItsSide)
{
    SettlerAgent& ada = Person();
    StateOf(ada).Begin(ResidentPause::Kind::Sleep, 1e9, {Doing::Sleeping, "Sleeping"});
    Play(3);
    const Bounds reach = Reach(ada);
    EXPECT_LT(2 * reach.Extents().y, 0.5f * ada.VisualRig()->WorldHeight());
    EXPECT_NEAR(reach.Least.y, SettlerVisualRig::Fields::GroundHeight, 0.001f);

    StateOf(ada).EndPause();
    Play(3);
    EXPECT_GT(2 * Reach(ada).Extents().y, 0.95f * ada.VisualRig()->WorldHeight()) << "it gets up again";
}

TEST_F(ImportedBodyTest, WithoutAModelTheBuiltBodyIsSeen)
{
    isModelThere = false;
    LogCapture log;
    const SettlerAgent& first = Person();
    const SettlerAgent& second = Settle("Rowan");
    EXPECT_FALSE(Body(first).importedBody || Body(second).importedBody);
    EXPECT_TRUE(first.Object().Find("Human Torso")->Get<MeshRenderer>()->IsDrawn());
    EXPECT_LE(log.Lines().size(), 1u) << "told once";
}

TEST(ElbowTest, IsAlwaysSomewhere)
{
    const auto isAt = [](const Vector3& hand, const Vector3& expected) {
        const Vector3 elbow = CalculateElbowPosition(Vector3(0), hand, 3, 4, {1, 0, 0});
        EXPECT_LT(glm::distance(elbow, expected), 0.05f) << elbow.x << " " << elbow.y << " " << elbow.z;
    };
    isAt({0, 5, 0}, {2.4f, 1.8f, 0});
    isAt({0, 20, 0}, {0, 3, 0});
    isAt({0, 0, 0}, {0, 0, -3});
    isAt({5, 0, 0}, {1.8f, 2.4f, 0});
}
