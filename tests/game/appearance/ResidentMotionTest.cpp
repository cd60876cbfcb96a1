#include "engine/draw/Camera.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/math/Numbers.h"
#include "engine/math/Rotation.h"
#include "game/appearance/SettlerVisualFields.h"
#include "game/appearance/motion/AnimationChoice.h"
#include "game/appearance/motion/HarvestSwing.h"
#include "game/camera/VantrethCameraController.h"
#include "game/economy/ResourceKind.h"
#include "game/residents/SettlerState.h"
#include "game/society/family/YoungResidentAgent.h"
#include "tests/support/SmallTown.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <numbers>
#include <set>

using namespace Vantreth;

namespace
{
using Fields = SettlerVisualRig::Fields;
using enum Doing;

// Not there yet.
constexpr Saying OnTheWay(Doing doing) { return {doing, "", true}; }

// A resident without a will of its own: it does what the test says.
class Person
{
public:
    explicit Person(int seed = 7) : object(SceneObject::Create("Person")), Agent(object.Add<SettlerAgent>())
    {
        Rig.Configure(&Agent, seed);
    }

    Person& Does(const Saying& saying)
    {
        State().Does(saying);
        return *this;
    }
    Person& Carries(ResourceKind kind, int amount)
    {
        Agent.Record.CarriedResourceKind = kind;
        Agent.Record.CarriedResourceAmount = amount;
        return *this;
    }

    SettlerState& State() { return SettlerState::Of(Agent); }
    const Fields& Body() const { return Rig.Inside(); }

    // What is in its hands and on its back, such as "axe" or "wood bowl".
    std::string Things() const
    {
        const std::pair<const char*, SceneObject*> all[] = {
            {"hammer", Body().constructionTool}, {"axe", Body().axeTool},
            {"pickaxe", Body().pickaxeTool},     {"knife", Body().fieldDressingKnife},
            {"bow", Body().huntingTool},         {"sword", Body().swordTool},
            {"wood", Body().hauledWood},         {"stone", Body().hauledStone},
            {"bowl", Body().mealProp},           {"bucket", Body().carriedBucket},
            {"water", Body().bucketWater},       {"game", Body().carriedGame},
            {"crops", Body().carriedCrop},       {"heart", Body().mealDelightMarker},
            {"chat", Body().chatSign},           {"cross", Body().helpSign},
            {"star", Body().celebrationSign},    {"amends", Body().amendsSign},
            {"quarrel", Body().quarrelSign}};
        std::string shown;
        for (const auto& [name, thing] : all)
            if (thing->IsActive()) shown += shown.empty() ? name : std::string(" ") + name;
        return shown;
    }

    Vector3 Hand(bool isLeft) const { return (isLeft ? Body().leftHandGrip : Body().rightHandGrip)->Position(); }
    // How far forward a limb points: 0 hangs, 90 is level.
    static float Raised(const SceneObject& limb)
    {
        const Vector3 way = limb.LocalRotation() * Vector3(0, -1, 0);
        return glm::degrees(std::atan2(way.z, -way.y));
    }

    float LowestPoint() const
    {
        float lowest = std::numeric_limits<float>::max();
        for (const MeshRenderer* part : Body().modelRoot->GetAll<MeshRenderer>())
            for (const Vector3& corner : part->Mesh()->Positions())
                lowest = std::min(lowest, part->Object().PointToWorld(corner).y);
        return lowest;
    }

private:
    SceneObject& object;

public:
    SettlerAgent& Agent;
    SettlerVisualRig& Rig = object.Add<SettlerVisualRig>();
};

struct ResidentMotionTest : testing::Test, PlayedProgram
{
    void Walk(Person& person, float speed, double seconds)
    {
        for (double time = 0; time < seconds; time += Step)
        {
            SceneObject& object = person.Agent.Object();
            object.SetPosition(object.Position() + Vector3(0, 0, speed * static_cast<float>(Step)));
            Frame();
        }
    }
    static Camera& AddCamera(float yaw)
    {
        SceneObject& eye = SceneObject::Create("Camera");
        eye.SetTag(Camera::MainTag);
        const Quaternion turn = FromEuler(52, yaw, 0);
        eye.SetLocal(turn * Vector3(0, 0, -20), turn, Vector3(1));
        return eye.Add<Camera>();
    }
};
}

TEST(HarvestSwingTest, GoesUpSlowlyFallsAndRecoils)
{
    constexpr float Never = std::numeric_limits<float>::quiet_NaN();
    EXPECT_FLOAT_EQ(HarvestSwingValue(0, false, Never), -0.28f);
    for (const float atTop : {0.54f, 0.65f, 0.74f}) EXPECT_FLOAT_EQ(HarvestSwingValue(atTop, false, 3), -1);
    EXPECT_FLOAT_EQ(HarvestSwingValue(0.78f, true, 3), -1);
    EXPECT_FLOAT_EQ(HarvestSwingValue(1, true, Never), 1);
    // The hit comes with the wood, whatever the next swing says.
    EXPECT_FLOAT_EQ(HarvestSwingValue(0, false, 0), 1);
    EXPECT_FLOAT_EQ(HarvestSwingValue(0, false, 0.08f), 0.32f);
    EXPECT_FLOAT_EQ(HarvestSwingValue(0, false, 0.16f), -0.28f);
}

TEST_F(ResidentMotionTest, TheActivityPutsThingsIntoItsHands)
{
    struct Case
    {
        Saying Does;
        const char* Things;
        int Wood = 0, Stone = 0, Water = 0, Food = 0;
    };
    constexpr Case cases[] = {
        {{Ready}, ""},
        {{Chopping}, "axe"},
        {{Mining}, "pickaxe"},
        {{Building}, "hammer"},
        {OnTheWay(DressingGame), ""},
        {{DressingGame}, "knife"},
        {OnTheWay(Hunting), "bow"},
        // It walks there with the bowl, or with a bucket that is empty until the water is drawn.
        {OnTheWay(Cooking), "bowl"},
        {OnTheWay(DrawingWater), "bucket"},
        {{DrawingWater}, "bucket"},
        {OnTheWay(Hauling), "bucket water", 0, 0, 4},
        {OnTheWay(Other), "bucket water", 0, 0, 4},
        {{Relishing}, "bowl heart"},
        {{Chatting}, "chat"},
        {{Confiding}, "cross"},
        {{Celebrating}, "star"},
        {{Forgiving}, "amends"},
        {{Arguing}, "quarrel"},
        {{Hauling}, "wood stone"},
        {{Other}, "stone", 0, 3},
        {OnTheWay(Hauling), "wood", 4},
        {OnTheWay(Other), "game", 0, 0, 0, 3},
        // Two things don't fit into the same hands.
        {{Hunting}, "bow", 4},
        {{Eating}, "bowl", 0, 2},
    };
    Person person;
    person.Agent.Record.HasHuntingBow = true;
    for (const Case& of : cases)
    {
        person.Does(of.Does).Carries(of.Stone   ? ResourceKind::Stone
                                     : of.Water ? ResourceKind::Water
                                                : ResourceKind::Wood,
                                     of.Wood + of.Stone + of.Water);
        person.Agent.Record.CarriedGameFood = of.Food;
        Frame();
        EXPECT_EQ(person.Things(), of.Things) << static_cast<int>(of.Does.Is);
    }
    // Nobody holds anything in bed.
    person.State().Begin(ResidentPause::Kind::Sleep, 1000, {Sleeping});
    person.Does({Sleeping}).Carries(ResourceKind::Wood, 4);
    Frame();
    EXPECT_EQ(person.Things(), "");
}

// The load leaves one frame after the hit, but nobody drops an axe in the middle of a blow.
TEST_F(ResidentMotionTest, AStrikeEndsBeforeTheLoadIsCarriedAway)
{
    Person person;
    person.Does({Chopping});
    Play(1);
    person.State().LastNaturalHarvestImpactAt = Time::Scaled();
    person.Does(OnTheWay(Hauling)).Carries(ResourceKind::Wood, 1);
    Play(0.1);
    EXPECT_EQ(person.Things(), "axe");
    Play(0.1);
    EXPECT_EQ(person.Things(), "wood");
    // The same with the last blow of a hunt.
    person.Agent.Record.HasIronSword = true;
    person.Does(OnTheWay(DressingGame)).Carries(ResourceKind::Wood, 0);
    person.State().CombatAttackPresentationUntil = Time::Scaled() + 0.68;
    Play(0.5);
    EXPECT_EQ(person.Things(), "sword");
    Play(0.3);
    EXPECT_EQ(person.Things(), "");
    // Who comes with wood from elsewhere has no axe.
    Person other;
    other.State().LastNaturalHarvestImpactAt = Time::Scaled();
    other.Does(OnTheWay(Hauling)).Carries(ResourceKind::Wood, 1);
    Frame();
    EXPECT_EQ(other.Things(), "wood");
}

TEST_F(ResidentMotionTest, HandsHoldWhatIsCarried)
{
    Person person;
    const auto middle = [&] { return (person.Hand(true) + person.Hand(false)) * 0.5f; };
    for (const Doing doing : {Hauling, Resting, Arguing})
    {
        person.Does({doing}).Carries(ResourceKind::Wood, 4);
        for (int i = 0; i < 20; ++i)
        {
            Play(0.05);
            ASSERT_LT(glm::distance(person.Body().hauledMaterials->Position(), middle()), 1e-4f)
                << static_cast<int>(doing);
        }
        // Before the chest, and the hands at its ends.
        EXPECT_GT(person.Agent.Object().PointToLocal(middle()).z, 0.12f) << static_cast<int>(doing);
        EXPECT_NEAR(glm::distance(person.Hand(true), person.Hand(false)), 0.25f, 0.08f) << static_cast<int>(doing);
    }
    person.Does({Eating}).Carries(ResourceKind::Wood, 0);
    Play(1);
    EXPECT_LT(glm::distance(person.Body().mealProp->Position(), middle()), 1e-4f);
    EXPECT_LT(glm::distance(person.Hand(true), person.Hand(false)), 0.16f);

    person.Does({DrawingWater});
    Walk(person, 2.2f, 0.5);
    EXPECT_LT(glm::distance(person.Body().carriedBucket->Position(), person.Hand(false)), 1e-4f);
    EXPECT_GT(person.Body().carriedBucket->Up().y, 0.999f);

    // Both hands are on the handle while the axe goes up and down.
    person.Does({Chopping});
    Play(1);
    for (int i = 0; i < 40; ++i)
    {
        Play(0.05);
        const Vector3 hand = person.Body().axeTool->PointToLocal(person.Hand(true));
        ASSERT_LT(std::hypot(hand.x, hand.z), 0.03f);
        ASSERT_NEAR(hand.y, -0.13f, 0.03f);
    }
}

// From pose to pose nothing jumps, floats or sinks in, also when time runs quickly.
TEST_F(ResidentMotionTest, GoesFromPoseToPoseOnTheGround)
{
    constexpr Doing Doings[] = {Chopping,     Recreation, Mining,   Farming,  Chatting, Moving,  Resting, Eating,
                                DressingGame, Fighting,   Building, Sleeping, Crafting, Arguing, Hauling};
    for (const float speed : {1.0f, 3.0f})
    {
        Time::SetScale(speed);
        Person person(speed > 1 ? 12 : 7);
        Play(0.5);
        Vector3 hand = person.Hand(false), head = person.Body().head->Position();
        for (const Doing doing : Doings)
        {
            const bool walks = doing == Moving;
            person.Does(walks ? OnTheWay(doing) : Saying{doing});
            if (doing == Sleeping) person.State().Begin(ResidentPause::Kind::Sleep, 1e6, {Sleeping});
            else person.State().EndPause();
            for (int i = 0; i < 60; ++i)
            {
                Walk(person, walks ? 2.2f * speed : 0, Step / 2);
                const float way = walks ? 2.2f * speed * static_cast<float>(Step) : 0;
                ASSERT_LT(glm::distance(person.Hand(false), hand), way + 0.1f * speed)
                    << static_cast<int>(doing) << " at " << i;
                ASSERT_LT(glm::distance(person.Body().head->Position(), head), way + 0.06f * speed)
                    << static_cast<int>(doing) << " at " << i;
                hand = person.Hand(false), head = person.Body().head->Position();
                if (i % 6 != 0) continue;
                ASSERT_NEAR(person.LowestPoint(), Fields::GroundHeight, 0.02f)
                    << static_cast<int>(doing) << " at " << i;
            }
        }
    }
    Time::SetScale(1);
}

TEST_F(ResidentMotionTest, OnlyWhoWalksMovesItsLegs)
{
    const auto strides = [this](Person& person, float speed) {
        float least = 0, most = 0;
        for (int i = 0; i < 30; ++i)
        {
            Walk(person, speed, 0.03);
            least = std::min(least, Person::Raised(*person.Body().leftLeg));
            most = std::max(most, Person::Raised(*person.Body().leftLeg));
        }
        return most - least;
    };
    Person person;
    // Neither who waits with a full load, nor who is only about to go, marches on the spot.
    person.Does({Other}).Carries(ResourceKind::Wood, 4);
    Play(1);
    EXPECT_LT(strides(person, 0), 5);
    person.Does(OnTheWay(Resting));
    EXPECT_LT(strides(person, 0), 5);
    EXPECT_GT(strides(person, 1), 30);
    // And nobody sits down on the way.
    person.Does({Recreation}).Carries(ResourceKind::Wood, 0);
    EXPECT_GT(strides(person, 2), 40);
    EXPECT_GT(person.Body().modelRoot->LocalPosition().y, -0.1f);
    Play(2);
    EXPECT_LT(person.Body().modelRoot->LocalPosition().y, -0.25f);
    // Whoever squeezes past pushes it a little aside, and it stays where it sits.
    Walk(person, 0.6f, 0.5);
    EXPECT_LT(person.Body().modelRoot->LocalPosition().y, -0.25f);
}

// In a large town most people are out of the picture, and each of them moves only now and then.
TEST_F(ResidentMotionTest, WhoeverComesIntoThePictureIsAsFarAsEverybodyElse)
{
    Camera& camera = AddCamera(60);
    constexpr float Near = 5, Wide = 50;
    Person seen, unseen;
    unseen.Agent.Object().SetPosition({40, 0, 0});
    const auto difference = [&] {
        return AngleBetween(seen.Body().leftLeg->LocalRotation(), unseen.Body().leftLeg->LocalRotation());
    };
    for (const Doing doing : {Ready, Resting})
    {
        for (Person* person : {&seen, &unseen}) person->Does({doing});
        int moves = 0;
        for (int frame = 0; frame < 64; ++frame)
        {
            const Quaternion before = unseen.Body().head->LocalRotation();
            Frame();
            moves += unseen.Body().head->LocalRotation() != before;
        }
        EXPECT_EQ(moves, 8);
        EXPECT_LT(difference(), 1);
    }

    // Also if the game is paused just when it moves.
    for (Person* person : {&seen, &unseen}) person->Does({Ready});
    for (int frame = 0; frame < 6; ++frame) Frame();
    Time::SetScale(0);
    Frame();
    camera.Size = Wide;
    Frame();
    EXPECT_LT(difference(), 10);
    Time::SetScale(1);

    // A blow begins when it begins, out there, too.
    camera.Size = Near;
    for (Person* person : {&seen, &unseen}) person->State().CombatAttackPresentationUntil = Time::Scaled() + 0.68;
    Play(0.3);
    EXPECT_EQ(unseen.Body().strikeBegan, seen.Body().strikeBegan);
}

// On a small screen, too, everybody has one at the usual zoom.
TEST_F(ResidentMotionTest, OnlyFromAfarItsFaceIsLeftOut)
{
    constexpr float Usual = VantrethCameraController::EstablishedWorldZoom;
    Camera& camera = AddCamera(60);
    for (int seed = 0; seed < 40; ++seed)
    {
        Person person(seed);
        for (const float zoom : {VantrethCameraController::MaximumZoom, Usual})
        {
            camera.Size = zoom;
            Frame();
            EXPECT_EQ(person.Body().face->IsActive(), zoom == Usual) << seed;
        }
    }
}

TEST_F(ResidentMotionTest, InAPauseThePoseFreezesAndThePortraitLives)
{
    AddCamera(60);
    Person runner, idler;
    runner.Does(OnTheWay(Chopping));
    idler.Does({Ready});
    Walk(runner, 2.2f, 0.7);
    Time::SetScale(0);
    Play(0.1);
    const Quaternion leg = runner.Body().leftLeg->LocalRotation(), arm = runner.Body().rightArm->LocalRotation();
    runner.Rig.SetSelected(true);
    idler.Rig.SetSelected(true);
    idler.Rig.BeginFocusedInspection(9);
    Play(1);
    EXPECT_EQ(runner.Body().leftLeg->LocalRotation(), leg);
    EXPECT_EQ(runner.Body().rightArm->LocalRotation(), arm);
    // Against the camera's direction, and its eyes a little past it.
    const float yaw = ToEuler(idler.Body().modelRoot->LocalRotation()).y;
    EXPECT_NEAR(std::abs(AngleDifference(240, yaw)), 9, 1);
    const Vector3 eyes = idler.Body().head->Forward();
    EXPECT_GT(eyes.y, 0.25f);
    const Quaternion head = idler.Body().head->LocalRotation();
    Play(0.5);
    EXPECT_NE(idler.Body().head->LocalRotation(), head);
    Time::SetScale(1);
}

TEST_F(ResidentMotionTest, WhoeverWorksGoesOnInTheCloseUp)
{
    AddCamera(60);
    Person person;
    person.Does({Chopping});
    Play(1);
    person.Rig.SetSelected(true);
    person.Rig.BeginFocusedInspection(1);
    EXPECT_TRUE(person.Rig.IsFocusedPortraitSurfaceActive());
    Play(0.5);
    EXPECT_EQ(person.Things(), "axe");
    EXPECT_LT(AngleBetween(person.Body().facing, {1, 0, 0, 0}), 1);
    // The light of the portrait ends with it, and that of the selection follows.
    Play(0.6);
    EXPECT_FALSE(person.Rig.IsFocusedPortraitSurfaceActive());
    const auto* part = person.Body().torso->Get<MeshRenderer>();
    EXPECT_FLOAT_EQ(part->Overrides().GetFloat("_Exposure"), 1.12f);
    person.Rig.SetSelected(false);
    EXPECT_TRUE(part->Overrides().IsEmpty());
    EXPECT_FALSE(person.Body().selectionRing->IsActive());
}

// Once everybody in company turned from the other one to the player, arms down, as soon as it was selected.
TEST_F(ResidentMotionTest, WhoeverIsInCompanyLooksAtTheOtherOne)
{
    AddCamera(60);
    for (const Doing doing : {Chatting, Arguing, Helping, Celebrating})
    {
        Person person;
        person.Does({doing});
        person.Rig.SetSelected(true);
        Play(1);
        EXPECT_LT(AngleBetween(person.Body().facing, {1, 0, 0, 0}), 6) << static_cast<int>(doing);
        float least = 180, most = 0;
        for (int i = 0; i < 40; ++i)
        {
            Play(0.05);
            const float raised = Person::Raised(*person.Body().rightElbow);
            least = std::min(least, raised), most = std::max(most, raised);
        }
        EXPECT_GT(most - least, 20) << static_cast<int>(doing);
        // The close-up shows its face, and its hands instead of what it carries.
        for (const bool isLoaded : {false, true})
        {
            person.Carries(ResourceKind::Wood, isLoaded ? 4 : 0);
            person.Agent.Record.CarriedGameFood = isLoaded ? 3 : 0;
            person.Rig.EndFocusedInspection();
            Play(1);
            const std::string inTown = person.Things();
            EXPECT_EQ(inTown.starts_with("wood game"), isLoaded) << inTown;
            person.Rig.BeginFocusedInspection(9);
            Play(1);
            EXPECT_GT(AngleBetween(person.Body().facing, {1, 0, 0, 0}), 90) << static_cast<int>(doing);
            EXPECT_EQ(person.Things(), inTown.substr(isLoaded ? 10 : 0));
        }
    }
}

TEST_F(ResidentMotionTest, WhoeverSitsOrEatsGoesOnInTheCloseUp)
{
    AddCamera(60);
    Person sitter, eater;
    sitter.Does({Resting});
    eater.Does({Relishing});
    Play(2);
    for (Person* person : {&sitter, &eater})
    {
        person->Rig.SetSelected(true);
        person->Rig.BeginFocusedInspection(9);
    }
    Play(2);
    EXPECT_LT(sitter.Body().modelRoot->LocalPosition().y, -0.25f);
    EXPECT_GT(AngleBetween(sitter.Body().facing, {1, 0, 0, 0}), 90) << "with its face to the player";
    EXPECT_EQ(eater.Things(), "bowl heart");
}

TEST_F(ResidentMotionTest, FacesShowWorryBeforeCheer)
{
    const auto smile = [](const Person& person) {
        return AngleDifference(0, ToEuler(person.Body().rightMouth->LocalRotation()).z);
    };
    Person person;
    person.Agent.Record.Happiness = 60;
    person.Agent.Record.Energy = 80;
    person.Does({Ready});
    Play(1.5);
    EXPECT_NEAR(smile(person), 1.5f, 0.5f);
    person.Does({Chatting});
    Play(1.5);
    EXPECT_NEAR(smile(person), 13, 0.5f);
    person.Agent.Record.Health = 30;
    Play(1.5);
    EXPECT_NEAR(smile(person), -13, 0.5f);

    const auto closedShare = [&] {
        int closed = 0;
        for (int i = 0; i < 900; ++i)
        {
            Frame();
            closed += person.Body().leftEye->LocalScale().y < 0.5f * person.Body().leftEyeScale.y;
        }
        return static_cast<float>(closed) / 900;
    };
    EXPECT_NEAR(closedShare(), 0.11f / 4.6f, 0.01f);
    person.Agent.Record.Energy = 20;
    EXPECT_NEAR(closedShare(), 0.2f / 2.7f, 0.015f);
    person.State().Begin(ResidentPause::Kind::Sleep, 1e6, {Sleeping});
    EXPECT_EQ(closedShare(), 1);
}

// ---- Figures without a resident

TEST_F(ResidentMotionTest, RaidersStrikeWithTheWeapon)
{
    SettlerVisualRig& raider = SceneObject::Create("Raider").Add<SettlerVisualRig>();
    raider.Configure(nullptr, 11);
    raider.ConfigureExternalPresentation(true, 0);
    SettlerVisualRig& visitor = SceneObject::Create("Visitor").Add<SettlerVisualRig>();
    visitor.Configure(nullptr, 12);
    visitor.ConfigureExternalPresentation(false, 0);
    const auto mostRaised = [this](const SettlerVisualRig& rig, double seconds) {
        float most = 0;
        for (double time = 0; time < seconds; time += Step)
        {
            Frame();
            most = std::max(most, Person::Raised(*rig.Inside().rightArm));
        }
        return most;
    };
    Play(0.5);
    EXPECT_LT(mostRaised(raider, 0.5), 10);
    raider.TriggerExternalAttack(0.72);
    visitor.TriggerExternalAttack(0.72);
    EXPECT_GT(mostRaised(raider, 0.4), 60);
    EXPECT_LT(Person::Raised(*visitor.Inside().rightArm), 10);
    // A second one lasts its whole time.
    raider.TriggerExternalAttack(0.72);
    Play(0.65);
    EXPECT_GT(Person::Raised(*raider.Inside().rightArm), 15);
    Play(0.8);
    EXPECT_LT(Person::Raised(*raider.Inside().rightArm), 10);
}

// ---- Tools and bodies

namespace
{
// A small part may lie between the corners of a large one.
std::vector<Vector3> SurfaceOf(const SceneObject& tool)
{
    std::vector<Vector3> points;
    for (const MeshRenderer* piece : tool.GetAll<MeshRenderer>())
    {
        const std::vector<Vector3>& positions = piece->Mesh()->Positions();
        const std::vector<std::uint32_t>& corners = piece->Mesh()->Triangles();
        for (std::size_t i = 0; i < corners.size(); ++i)
            for (const float share : {0.0f, 0.33f, 0.67f})
                points.push_back(piece->Object().PointToWorld(
                    Blend(positions[corners[i]], positions[corners[i % 3 == 2 ? i - 2 : i + 1]], share)));
    }
    return points;
}

// A line upwards leaves a body once more than it enters it.
bool IsInside(const Mesh& mesh, const Vector3& point)
{
    bool isInside = false;
    const std::vector<std::uint32_t>& corners = mesh.Triangles();
    for (std::size_t i = 0; i < corners.size(); i += 3)
    {
        const Vector3 a = mesh.Positions()[corners[i]] - point, b = mesh.Positions()[corners[i + 1]] - point,
                      c = mesh.Positions()[corners[i + 2]] - point;
        const auto side = [](const Vector3& from, const Vector3& to) { return from.x * to.z - from.z * to.x; };
        const float u = side(b, c), v = side(c, a), w = side(a, b), sum = u + v + w;
        if ((u < 0) != (v < 0) || (v < 0) != (w < 0) || sum == 0) continue;
        if ((u * a.y + v * b.y + w * c.y) / sum > 0) isInside = !isInside;
    }
    return isInside;
}

std::string PartsHitBy(const SceneObject& tool, const SceneObject& body)
{
    constexpr std::string_view Solid[] = {"Head", "HairCap", "Human Torso", "Shaped Pelvis", "Thigh"};
    const std::vector<Vector3> surface = SurfaceOf(tool);
    std::string hit;
    for (const MeshRenderer* part : body.GetAll<MeshRenderer>())
    {
        if (std::ranges::find(Solid, part->Object().Name()) == std::end(Solid)) continue;
        const Affine toPart = part->Object().World().Inverse();
        const Vector3 middle = part->Mesh()->Bounds().Center(), room = part->Mesh()->Bounds().Extents();
        const bool isHit = std::ranges::any_of(surface, [&](const Vector3& place) {
            const Vector3 point = toPart.Point(place), aside = glm::abs(point - middle);
            return aside.x < room.x && aside.y < room.y && aside.z < room.z && IsInside(*part->Mesh(), point);
        });
        if (isHit) hit += part->Object().Name() + " ";
    }
    return hit;
}
}

TEST_F(ResidentMotionTest, NoToolEntersABody)
{
    constexpr int Moments = 24;
    for (const int seed : {7, 12, 31})
        for (const Doing doing : {Chopping, Mining, Building, DressingGame, Hunting, Fighting})
        {
            Person person(seed);
            person.Agent.Record.HasHuntingBow = doing == Hunting;
            person.Agent.Record.HasIronSword = doing == Fighting;
            person.Does({doing});
            const Fields& body = person.Body();
            const SceneObject* const tools[] = {body.constructionTool,   body.axeTool,     body.pickaxeTool,
                                                body.fieldDressingKnife, body.huntingTool, body.swordTool};
            Play(1.5);
            const auto tool = std::ranges::find_if(tools, [](const SceneObject* held) { return held->IsActive(); });
            ASSERT_NE(tool, std::end(tools)) << static_cast<int>(doing);
            for (int i = 0; i < Moments; ++i)
            {
                if (i % 12 == 0 && person.Agent.Record.HasIronSword)
                    person.State().CombatAttackPresentationUntil = Time::Scaled() + 0.68;
                Play(0.092);
                EXPECT_EQ(PartsHitBy(**tool, *body.modelRoot), "")
                    << static_cast<int>(doing) << " of " << seed << " at " << i;
            }
        }
}

TEST_F(ResidentMotionTest, RaidersHoldTheirWeaponsClearOfThemselves)
{
    for (const int style : {0, 1})
        for (const int seed : {11, 14, 23})
        {
            SettlerVisualRig& raider = SceneObject::Create("Raider").Add<SettlerVisualRig>();
            raider.Configure(nullptr, seed);
            raider.ConfigureExternalPresentation(true, style);
            const Fields& body = raider.Inside();
            Play(1);
            raider.TriggerExternalAttack(0.72);
            for (int i = 0; i < 20; ++i)
            {
                Play(0.05);
                for (const SceneObject* tool : {body.swordTool, body.shieldTool, body.spearTool})
                    EXPECT_EQ(tool->IsActive() ? PartsHitBy(*tool, *body.modelRoot) : "", "") << seed << " at " << i;
                for (const SceneObject* arm : {body.leftElbow, body.rightElbow})
                    EXPECT_EQ(PartsHitBy(*arm, *body.modelRoot), "") << "arm of " << seed << " at " << i;
                if (style == 0 || i < 5 || i > 12) continue;
                const Vector3 hand = body.spearTool->PointToLocal(body.leftHandGrip->Position());
                EXPECT_LT(std::hypot(hand.x, hand.z), 0.03f) << seed << " at " << i;
            }
        }
}

// Or a kneeling farmer shows from behind the flat end of its jacket, with the thighs coming through.
TEST_F(ResidentMotionTest, BelowEveryJacketAreTrousers)
{
    int jackets = 0;
    for (int seed = 1; seed <= 12; ++seed)
    {
        const Person person(seed);
        const auto lowest = [&](std::string_view name) {
            float least = std::numeric_limits<float>::max();
            for (const MeshRenderer* part : person.Body().modelRoot->GetAll<MeshRenderer>())
                if (part->Object().Name() == name)
                    for (const Vector3& corner : part->Mesh()->Positions())
                        least = std::min(least, part->Object().PointToWorld(corner).y);
            return least;
        };
        const float hem = lowest("Shirt Hem");
        if (hem == std::numeric_limits<float>::max()) continue;
        ++jackets;
        EXPECT_LT(lowest("Shaped Pelvis"), hem) << seed;
    }
    EXPECT_GT(jackets, 0);
}

TEST_F(ResidentMotionTest, WhoeverIsOnTheGroundTouchesIt)
{
    const auto lowest = [](const Person& person, std::initializer_list<std::string_view> names) {
        float least = std::numeric_limits<float>::max();
        for (const MeshRenderer* part : person.Body().modelRoot->GetAll<MeshRenderer>())
            if (std::ranges::find(names, part->Object().Name()) != names.end())
                for (const Vector3& corner : part->Mesh()->Positions())
                    least = std::min(least, part->Object().PointToWorld(corner).y - Fields::GroundHeight);
        return least;
    };
    for (const int seed : {7, 12, 31, 44})
    {
        Person sitter(seed), farmer(seed);
        sitter.Does({Recreation});
        farmer.Does({Farming});
        Play(2.5);
        EXPECT_NEAR(lowest(sitter, {"Thigh", "Shaped Pelvis"}), 0, 0.012f) << seed;
        // It leans on one hand.
        EXPECT_NEAR(lowest(sitter, {"Left Detailed Hand"}), 0, 0.03f) << seed;
        for (const SceneObject* boot : {sitter.Body().leftFoot, sitter.Body().rightFoot})
        {
            float sole = 1;
            for (const Vector3& corner : boot->Get<MeshRenderer>()->Mesh()->Positions())
                sole = std::min(sole, boot->PointToWorld(corner).y - Fields::GroundHeight);
            EXPECT_NEAR(sole, 0, 0.012f) << seed;
        }
        for (const char* hand : {"Left Detailed Hand", "Right Detailed Hand"})
        {
            float least = 1;
            for (int i = 0; i < 40; ++i)
            {
                Play(0.05);
                least = std::min(least, lowest(farmer, {hand}));
            }
            EXPECT_NEAR(least, 0, 0.015f) << hand << " of " << seed;
        }
    }
}

// ---- On the way

namespace
{
struct Footing
{
    // How fast the foot that stands goes over the ground, as a share of the way.
    float Slide = 0;
    // Feet that come down in a second.
    float Rhythm = 0;
};

Footing WalkOn(PlayedProgram& program, SceneObject& walker, float speed)
{
    constexpr int Frames = 300, Warmup = 60;
    constexpr Vector3 Heel(0, -1, -0.25f), Toes(0, -1, 0.85f);
    constexpr float InTheAir = 0.008f;
    const Fields& body = walker.Get<SettlerVisualRig>()->Inside();
    const SceneObject* const boots[] = {body.leftKnee->Child("One Piece Work Boot"),
                                        body.rightKnee->Child("One Piece Work Boot")};
    const auto soles = [&] {
        return std::array{boots[0]->PointToWorld(Heel), boots[0]->PointToWorld(Toes), boots[1]->PointToWorld(Heel),
                          boots[1]->PointToWorld(Toes)};
    };
    const float way = speed * static_cast<float>(program.Step);
    float slid = 0, stood = 0;
    int steps = 0;
    std::size_t lastFoot = 0;
    for (int i = 0; i < Warmup + Frames; ++i)
    {
        const auto before = soles();
        walker.SetPosition(walker.Position() + Vector3(0, 0, way));
        program.Frame();
        if (i < Warmup) continue;
        const auto now = soles();
        const auto lowest = static_cast<std::size_t>(
            std::ranges::min_element(now, {}, [](const Vector3& sole) { return sole.y; }) - now.begin());
        if (lowest / 2 != lastFoot) ++steps;
        lastFoot = lowest / 2;
        if (now[lowest].y > Fields::GroundHeight + InTheAir) continue;
        slid += glm::distance(now[lowest], before[lowest]);
        stood += way;
    }
    return {slid / stood, static_cast<float>(steps) / (Frames * static_cast<float>(program.Step))};
}
}

TEST_F(ResidentMotionTest, TheFootThatStandsHoldsTheGround)
{
    using enum FamilyLifeStage;
    struct Case
    {
        const char* Who;
        float Speed;
        FamilyLifeStage Stage = Adult;
    };
    constexpr Case cases[] = {{"resident", 0.4f},      {"resident", 1.1f},    {"resident", 2.2f},
                              {"resident", 3.0f},      {"resident", 3.8f},    {"resident", 5},
                              {"resident", 6.5f},      {"carrier", 1.1f},     {"carrier", 2.2f},
                              {"carrier", 3.8f},       {"carrier", 5},        {"visitor", 1.48f},
                              {"raider", 1.6f},        {"raider", 2.4f},      {"child", 0.58f, Toddler},
                              {"child", 0.82f, Child}, {"child", 1.05f, Teen}};
    for (const Case& of : cases)
    {
        const std::string_view who = of.Who;
        SceneObject& walker = SceneObject::Create("Walker");
        SettlerAgent* const agent = who == "resident" || who == "carrier" ? &walker.Add<SettlerAgent>() : nullptr;
        if (agent) SettlerState::Of(*agent).GoesTo(Doing::Chopping, "Walking to tree");
        if (who == "carrier") agent->Record.CarriedResourceAmount = 4;
        if (who == "child") walker.Add<YoungResidentAgent>();
        SettlerVisualRig& rig = walker.Add<SettlerVisualRig>();
        rig.Configure(agent, 7, of.Stage);
        if (who == "visitor" || who == "raider")
        {
            rig.ConfigureExternalPresentation(who == "raider", 1);
            rig.SetExternalMovement(true);
        }
        const Footing footing = WalkOn(*this, walker, of.Speed);
        EXPECT_LT(footing.Slide, of.Speed <= 3.8f ? 0.4f : 0.5f) << who << " at " << of.Speed;
        // Whoever is quick takes long steps, not many.
        EXPECT_GT(footing.Rhythm, 1.8f) << who << " at " << of.Speed;
        EXPECT_LT(footing.Rhythm, 6.5f) << who << " at " << of.Speed;
        walker.Destroy();
    }
}

TEST_F(ResidentMotionTest, StepsFollowTheWayAndNoClock)
{
    // Others say that it walks, but something holds it.
    SceneObject& stranger = SceneObject::Create("Visitor");
    SettlerVisualRig& rig = stranger.Add<SettlerVisualRig>();
    rig.Configure(nullptr, 12);
    rig.ConfigureExternalPresentation(false, 0);
    rig.SetExternalMovement(true);
    WalkOn(*this, stranger, 1.5f);
    Play(0.5);
    const Quaternion leg = rig.Inside().leftLeg->LocalRotation();
    Play(0.3);
    EXPECT_LT(AngleBetween(rig.Inside().leftLeg->LocalRotation(), leg), 1);

    // What is set somewhere else has not run there.
    stranger.SetPosition({40, 0, 40});
    Play(0.1);
    EXPECT_LT(AngleBetween(rig.Inside().leftLeg->LocalRotation(), leg), 1);

    // When time runs faster, legs do so too, but one still sees them pass each other.
    for (const float speed : {1.0f, 3.0f})
    {
        Time::SetScale(speed);
        Person person;
        person.Does(OnTheWay(Chopping));
        Walk(person, 3 * speed, 1);
        for (int i = 0; i < 60; ++i)
        {
            const float before = Person::Raised(*person.Body().leftLeg);
            Walk(person, 3 * speed, Step / 2);
            ASSERT_LT(std::abs(Person::Raised(*person.Body().leftLeg) - before), 14 * speed);
        }
    }
    Time::SetScale(1);
}

// Whoever is attacked from behind turns at once, and its figure a little in every frame.
TEST_F(ResidentMotionTest, NobodySnapsRound)
{
    Person person;
    SettlerVisualRig& raider = SceneObject::Create("Raider").Add<SettlerVisualRig>();
    raider.Configure(nullptr, 11);
    raider.ConfigureExternalPresentation(true, 0);
    Play(0.5);
    for (SceneObject* figure : {&person.Agent.Object(), &raider.Object()})
        for (const float turn : {180.0f, 60.0f, -120.0f})
        {
            const SceneObject& model = *figure->Get<SettlerVisualRig>()->ModelRoot();
            Vector3 before = model.Right();
            figure->SetRotation(figure->Rotation() * FromEuler(0, turn, 0));
            person.Does({figure == &person.Agent.Object() ? Fighting : Ready});
            float most = 0;
            for (int i = 0; i < 45; ++i)
            {
                Frame();
                most = std::max(most, glm::degrees(std::acos(std::min(glm::dot(before, model.Right()), 1.0f))));
                before = model.Right();
            }
            EXPECT_LT(most, 30) << turn;
            EXPECT_GT(glm::dot(model.Right(), figure->Right()), 0.99f) << turn;
        }
}

TEST_F(ResidentMotionTest, AnimatedModelsPlayWhatOthersPose)
{
    struct Case
    {
        AnimationInputs Inputs;
        bool IsFocused;
        int Action;
    };
    const Case cases[] = {
        {{}, false, 0},
        {{.IsWorking = true}, false, 1},
        {{.IsTalking = true}, false, 2},
        {{.IsWorking = true, .Strikes = true}, false, 3},
        {{.IsWorking = true, .Chops = true}, false, 5},
        {{.IsWorking = true, .Mines = true}, false, 6},
        {{.IsMoving = true, .IsWorking = true, .Chops = true}, false, 0},
        // Only who has time stands for a portrait.
        {{.IsWorking = true, .Chops = true}, true, 5},
        {{.IsTalking = true}, true, 0},
    };
    Person person;
    Fields fields = person.Body();
    for (const Case& of : cases)
    {
        fields.focusedInspectionUntil = of.IsFocused ? Time::Unscaled() + 9 : 0;
        ChooseAnimation(fields, of.Inputs);
        EXPECT_EQ(fields.importedResidentAction, of.Action);
        EXPECT_EQ(fields.importedResidentMoving, of.Inputs.IsMoving);
    }
}

// ---- In bed

TEST(SleepersTest, LieInTheirBeds)
{
    SmallTown town;
    const auto sleep = [&](Person& person, const PlacedBuilding* home, int slot) {
        person.Agent.Object().SetPosition(home->Object().Position() + Vector3(0, 0, -1));
        person.Agent.Record.HomeBuildingId = home->Data->BuildingId;
        person.Agent.Record.HomeSlotIndex = slot;
        SettlerState& state = person.State();
        state.Game = &town.Game;
        state.Begin(ResidentPause::Kind::Sleep, 1e6, {Sleeping});
        state.Bed.IsBedroll = home->Kind() == BuildingKind::Bedroll;
        person.Does({Sleeping});
    };
    PlacedBuilding& shelter = town.Build(BuildingKind::Shelter, {30, 30});
    PlacedBuilding& bedroll = town.Build(BuildingKind::Bedroll, {33, 30});
    bedroll.ApplyFacing(1);
    Person first(7), second(8), third(9);
    sleep(first, &shelter, 0);
    sleep(second, &shelter, 1);
    sleep(third, &bedroll, 0);
    town.Play(3);

    const SceneObject& house = *shelter.Object().Child("Completed Model");
    const Vector3 left = house.PointToLocal(first.Body().head->Position()),
                  right = house.PointToLocal(second.Body().head->Position());
    EXPECT_NEAR(right.x - left.x, 0.36f, 0.01f);
    EXPECT_NEAR(right.z, left.z, 0.01f);
    EXPECT_NEAR(first.LowestPoint(), house.PointToWorld({0, 0.205f, 0}).y, 0.02f);
    // The head lies on the pillow and the whole body on the mattress.
    const SceneObject& bed = *bedroll.Object().Child("Completed Model");
    EXPECT_NEAR(bed.PointToLocal(third.Body().head->Position()).z, -0.29f, 0.02f);
    for (const MeshRenderer* part : third.Body().modelRoot->GetAll<MeshRenderer>())
    {
        const Vector3 middle = bed.PointToLocal(part->Bounds().Center());
        EXPECT_LT(std::abs(middle.x), 0.36f) << part->Object().Name();
        EXPECT_LT(std::abs(middle.z), 0.46f) << part->Object().Name();
    }
    // They rise where they stand.
    third.State().EndPause();
    town.Play(1.5);
    EXPECT_NEAR(third.Body().modelRoot->LocalPosition().x, 0, 0.02f);
    EXPECT_GT(third.Body().modelRoot->Up().y, 0.99f);
}

// Once they flew through its walls, still lying.
TEST(SleepersTest, NobodyIsSeenBetweenAShelterAndItsBeds)
{
    SmallTown town;
    PlacedBuilding& shelter = town.Build(BuildingKind::Shelter, {30, 30});
    Person person;
    person.Agent.Object().SetPosition(shelter.Object().Position() + Vector3(0, 0, -1));
    person.Agent.Record.HomeBuildingId = shelter.Data->BuildingId;
    SettlerState& state = person.State();
    state.Game = &town.Game;
    const auto places = [&] {
        const Fields& body = person.Body();
        return std::array{body.head->Position(),     person.Hand(true),          person.Hand(false),
                          body.leftFoot->Position(), body.rightFoot->Position(), body.contactShadow->Position()};
    };
    const auto expect = [&](const auto& wanted, const std::string& when) {
        const auto found = places();
        for (std::size_t i = 0; i < wanted.size(); ++i)
            EXPECT_LT(glm::distance(found[i], wanted[i]), 0.03f) << when << ", part " << i;
    };
    const auto sleep = [&] {
        state.Begin(ResidentPause::Kind::Sleep, 1e6, {Sleeping});
        person.Does({Sleeping});
    };
    const auto rise = [&] {
        state.EndPause();
        person.Does({Ready});
    };
    town.Play(2);
    const auto atDoor = places();
    sleep();
    town.Play(3);
    const auto inBed = places();
    EXPECT_GT(glm::distance(inBed[0], atDoor[0]), 0.7f);

    for (const float speed : {1.0f, 3.0f, 0.0f})
    {
        Time::SetScale(speed);
        rise();
        town.Frame();
        expect(atDoor, "awake at speed " + std::to_string(speed));
        sleep();
        town.Frame();
        expect(inBed, "asleep at speed " + std::to_string(speed));
    }
    Time::SetScale(1);
    shelter.Object().Destroy();
    rise();
    town.Frame();
    expect(atDoor, "awake without a home");
}
