#include "game/society/family/FamilySystem.h"

#include "engine/math/Numbers.h"
#include "engine/math/Rotation.h"
#include "game/residents/ColonyResidents.h"
#include "game/residents/SettlerState.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/society/ResidentRelationshipSystem.h"
#include "game/society/family/YoungResidentAgent.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/BootedColony.h"
#include "tests/support/SmallColony.h"

#include <gtest/gtest.h>

namespace Vantreth
{
namespace
{
using enum FamilyLifeStage;
using Care = ChildCareAction;

struct FamilySystemTest : testing::Test, SmallColony
{
    SettlerAgent& ada = AddResident("Ada", {0, 0, 0});
    SettlerAgent& rowan = AddResident("Rowan", {1, 0, 0});
    ColonyChronicleSystem& journal = Add<ColonyChronicleSystem>(Game.Chronicle);
    FamilySystem& family = Add<FamilySystem>(Game.Family);
    VantrethSaveData Saved;
    std::string message;

    // As a save has it, with all needs at 80.
    void Load(FamilyLifeStage stage, std::int64_t left = 1000, bool isNamed = true)
    {
        Saved.FamilyStage = stage;
        Saved.FamilyStageStartedUnix = Clock.UtcSeconds();
        Saved.FamilyNextStageUnix = Clock.UtcSeconds() + left;
        Saved.ChildName = "Lyra";
        Saved.ChildNameConfirmed = isNamed;
        Saved.ChildNutrition = Saved.ChildComfort = Saved.ChildLearning = Saved.ChildFamilyBond = 80;
        Saved.ChildLastNeedsUnix = Clock.UtcSeconds();
        family.Configure(Game, Saved);
        CompleteBoot();
        family.CatchUp();
    }
    void Pass(std::int64_t seconds)
    {
        Clock.SkipUtc(seconds);
        Frame();
    }
    void Decide(const char* sentence)
    {
        family.TryAction();
        EXPECT_EQ(Toast(), sentence);
    }
    void Grow(GridPosition tile)
    {
        WorldGrid& world = *Game.World;
        if (!world.GetTile(tile)->Resource())
            world.CreateResourceNode(WorldGrid::ToTileId(tile), ResourceKind::Wood, 3, *world.GetTile(tile), true);
    }
    GridPosition ChildTile() const { return WorldGrid::WorldToGrid(family.YoungResidentTransform()->Position()); }
    int Food() const { return Game.Inventory->Get(ResourceKind::Food); }
    void SetFood(int amount) { Game.Inventory->Restore(0, 0, amount, 0, 0, 0, 0, 0); }
    std::string LastNews() const { return journal.Entries().empty() ? "" : journal.Entries().back().Title; }
};
}

TEST_F(FamilySystemTest, TheFoundersDecideStepByStep)
{
    family.Configure(Game, Saved);
    CompleteBoot();
    rowan.SetOnExpedition(true);
    Decide("Rowan is not in the colony.");
    rowan.SetOnExpedition(false);
    FounderBond() = 59.9f;
    EXPECT_EQ(family.StatusText(), "Family: Build bond to 60%  (59%)");
    Decide("Their bond must reach 60% before they become partners.");
    FounderBond() = 60;
    Decide("They need a shelter before making a life together.");
    AddBuilding(BuildingKind::Shelter, {4, 0, 4});
    Decide("Ada and Rowan chose to become partners.");
    ada.SetCaptured("raiders", 1);
    Decide("Ada is not in the colony.");
    ada.ReleaseFromCapture({0, 0, 0}, "the raiders");
    Toast();
    SetFood(7);
    Decide("Planning a family requires 8 food in storage.");
    EXPECT_EQ(Food(), 7);
    EXPECT_EQ(family.Stage(), Partners);
    SetFood(8);
    Decide("A new generation is beginning. You will name the child at birth.");
    EXPECT_EQ(Food(), 0);
    EXPECT_EQ(family.FormatRemaining(), "45m");
    EXPECT_EQ(family.ChildDisplayName(), "Future child");

    Pass(2700);
    EXPECT_EQ(Toast(), "A baby has been born. Choose a name to begin this new chapter.");
    EXPECT_EQ(family.YoungResidentTransform()->Name(), "Young_Baby_Newborn");
    // It waits for its name, and lacks nothing meanwhile.
    Pass(50'000);
    EXPECT_EQ(family.Stage(), Baby);
    EXPECT_EQ(family.ChildNutrition(), 84);

    EXPECT_FALSE(family.TryConfirmChildName("rowan", message));
    EXPECT_EQ(message, "Another resident is already named rowan.");
    EXPECT_TRUE(family.TryConfirmChildName("  lyra ", message));
    EXPECT_FALSE(family.TryConfirmChildName("Finn", message));
    EXPECT_EQ(message, "lyra's birth name is already recorded.");
    EXPECT_EQ(family.FormatRemaining(), "6h");
    EXPECT_EQ(family.YoungResidentTransform()->Name(), "Young_Baby_lyra");
    EXPECT_EQ(LastNews(), "lyra Was Born");
}

TEST_F(FamilySystemTest, ALongAbsenceIsToldOnceAndEachStageIsJudgedAtItsEnd)
{
    Load(Toddler, 43'200);
    Toast();
    Pass(40 * 3600);
    EXPECT_EQ(family.Stage(), Teen);
    EXPECT_EQ(Toast(), "Lyra has grown into the teen stage.");
    EXPECT_EQ(journal.Entries().size(), 1u);

    VantrethSaveData now;
    family.Capture(now);
    EXPECT_EQ(now.FamilyStageStartedUnix, Saved.FamilyNextStageUnix + 86'400);
    EXPECT_EQ(now.ChildDevelopmentAssessments, 2);
    // Six hours as a toddler, as a child and as a teen; four hours of them are all of its time as a teen.
    EXPECT_NEAR(now.ChildNutrition, 80 - 0.00042f * (21'600 * 1.82f + 4 * 3600 * 0.68f), 0.01f);
}

TEST_F(FamilySystemTest, OnlyAnOlderChildGrowsWithoutAName)
{
    constexpr std::int64_t TwoDays = 2 * 86'400;
    for (const auto& [stage, later] : {std::pair{Expecting, Baby}, {Baby, Baby}, {Toddler, Teen}})
    {
        Load(stage, 1000, false);
        Toast();
        // As if the game had been closed.
        Clock.SkipUtc(TwoDays);
        VantrethSaveData record;
        family.Capture(record);
        family.Configure(Game, record);
        family.CatchUp();
        EXPECT_EQ(family.Stage(), later) << FamilySystem::StageName(stage);
        EXPECT_EQ(family.ChildNutrition() == 80, later == Baby) << FamilySystem::StageName(stage);
        EXPECT_EQ(Toast(), stage == Expecting ? "A baby has been born. Choose a name to begin this new chapter."
                           : stage == Baby    ? ""
                                              : "Lyra has grown into the teen stage.");
    }
}

TEST_F(FamilySystemTest, AGrownChildJoinsOnceWhateverItIsCalled)
{
    Load(Teen, 10);
    Pass(10);
    ASSERT_EQ(Game.Settlers().size(), 3u);
    SettlerAgent& child = *Game.Settlers()[2];
    EXPECT_EQ(child.DisplayName(), "Lyra");
    EXPECT_EQ(LastNews(), "Lyra Came of Age");
    EXPECT_EQ(family.YoungResidentTransform(), nullptr);
    EXPECT_TRUE(child.TryRename("Juno", message)) << message;
    EXPECT_EQ(family.ChildName(), "Juno");

    VantrethSaveData record;
    family.Capture(record);
    // As earlier versions left it.
    record.ChildNameConfirmed = false;
    family.Configure(Game, record);
    family.CatchUp();
    EXPECT_EQ(Game.Settlers().size(), 3u);
    EXPECT_FALSE(family.NeedsChildName());
}

TEST_F(FamilySystemTest, WhoWasNeverNamedComesOfAgeWithAFreeSuggestion)
{
    Load(Teen, 10, false);
    const std::string suggested = family.ChildName();
    ada.Record.DisplayName = suggested;
    Clock.SkipUtc(10);
    family.CatchUp();
    ASSERT_EQ(Game.Settlers().size(), 3u);
    EXPECT_FALSE(family.NeedsChildName());
    EXPECT_NE(Game.Settlers()[2]->DisplayName(), suggested);
    EXPECT_EQ(Game.Settlers()[2]->DisplayName(), family.ChildName());
}

TEST_F(FamilySystemTest, NobodyTakesTheNameOfTheChildWhileItIsYoung)
{
    Load(Toddler);
    EXPECT_FALSE(ada.TryRename("lyra", message));
    EXPECT_FALSE(Game.Residents->RecruitVisitor(1, "Lyra", 5, 60, {}, message));
    EXPECT_EQ(message, "Lyra is already part of this colony.");
}

TEST_F(FamilySystemTest, ANewbornIsCarriedAlongWhenItsPlaceIsBuiltOn)
{
    AddBuilding(BuildingKind::Shelter, Game.World->GetStandingPosition({30, 30}));
    Load(Baby);
    const SceneObject& figure = *family.YoungResidentTransform();
    const GridPosition place = WorldGrid::WorldToGrid(figure.Position());
    Game.World->GetTile(place)->SetOccupied(true);
    Step = 0.1;
    Play(9);
    EXPECT_NE(WorldGrid::WorldToGrid(figure.Position()), place);
}

TEST_F(FamilySystemTest, ANewbornShowsHowItFeels)
{
    Load(Baby);
    const SceneObject& corner = *family.YoungResidentTransform()->Find("Right Mouth");
    EXPECT_GT(AngleDifference(0, ToEuler(corner.LocalRotation()).z), 10);
    Saved.ChildNutrition = 20;
    family.Configure(Game, Saved);
    Step = 0.1;
    Play(9);
    EXPECT_LT(AngleDifference(0, ToEuler(corner.LocalRotation()).z), -10);
}

TEST_F(FamilySystemTest, CareRestoresNeedsAndTakesItsTime)
{
    Load(Toddler);
    SetFood(1);
    const struct
    {
        ChildCareAction Action;
        const char* Refusal;
    } refusals[] = {{Care::Feed, "A proper meal needs 2 food."}, {Care::Teach, "Lessons unlock during childhood."}};
    for (const auto& [action, refusal] : refusals)
    {
        EXPECT_FALSE(family.TryCare(action, &ada, message));
        EXPECT_EQ(message, refusal);
    }
    SetFood(2);
    EXPECT_TRUE(family.TryCare(Care::Feed, &ada, message));
    EXPECT_EQ(message, "Ada cared for Lyra. Flourishing 93%.");
    EXPECT_EQ(Food(), 0);
    EXPECT_EQ(family.ChildNutrition(), 100);
    EXPECT_EQ(ada.CurrentActivity(), "Sharing a meal with Lyra");
    EXPECT_EQ(LastNews(), "The First Care");

    EXPECT_FALSE(family.TryCare(Care::Play, &rowan, message));
    EXPECT_EQ(message, "Family time available in 2m.");
    Clock.SkipUtc(120);
    rowan.SetOnExpedition(true);
    EXPECT_FALSE(family.TryCare(Care::Play, &rowan, message));
    EXPECT_EQ(message, "Rowan is unavailable for family care.");
    // No pause lasts for days because the clock was put back.
    Clock.SkipUtc(-200);
    EXPECT_EQ(family.CareCooldownText(), "0s");
    EXPECT_EQ(family.CareHistorySummary(), "1 care moment  -  1 meal  -  0 comfort  -  0 play  -  0 lessons");
}

TEST_F(FamilySystemTest, AnOldSaveGivesItsChildWhatItMissed)
{
    Saved.Version = 49;
    Load(Child);
    EXPECT_EQ(family.ChildLearning(), 34);
    EXPECT_EQ(family.ChildFamilyBond(), 48);
    EXPECT_EQ(family.ChildNutrition(), 82);
    EXPECT_TRUE(family.ChildNameConfirmed());
}

TEST_F(FamilySystemTest, TheChildWandersOnlyWhereTheWayIsFree)
{
    AddBuilding(BuildingKind::Shelter, Game.World->GetStandingPosition({30, 30}));
    for (const GridPosition closed : {GridPosition{31, 30}, GridPosition{30, 32}, GridPosition{31, 32}})
        Game.World->GetTile(closed)->SetOccupied(true);
    for (const GridPosition tree : {GridPosition{29, 32}, GridPosition{28, 31}, GridPosition{32, 31}}) Grow(tree);
    Load(Teen);
    EXPECT_EQ(ChildTile(), (GridPosition{30, 31}));
    Step = 0.1;
    float farthest = 0;
    for (int i = 0; i < 1200; ++i)
    {
        Frame();
        ASSERT_TRUE(Game.World->GetTile(ChildTile())->IsBuildable()) << ChildTile().X << ", " << ChildTile().Z;
        farthest =
            std::max(farthest, glm::distance(family.YoungResidentTransform()->Position(), family.FamilyHomePosition()));
    }
    EXPECT_GT(farthest, 1);
}

// One tile is left beside its home, and then a tree grows there, too.
TEST_F(FamilySystemTest, InTheWoodTheChildFindsTheLastFreeGround)
{
    constexpr GridPosition home{30, 30}, clearing{31, 30};
    AddBuilding(BuildingKind::Shelter, Game.World->GetStandingPosition(home));
    for (int x = 27; x <= 32; ++x)
        for (int z = 27; z <= 33; ++z)
            if (const GridPosition tile{x, z}; tile != home && tile != clearing) Grow(tile);
    Step = 0.1;
    for (const FamilyLifeStage stage : {Baby, Toddler, Teen})
    {
        Load(stage);
        Play(30);
        EXPECT_EQ(ChildTile(), clearing);
    }
    Grow(clearing);
    Play(10);
    EXPECT_TRUE(Game.World->GetTile(ChildTile())->IsBuildable()) << ChildTile().X << ", " << ChildTile().Z;
}

// ---- Across restarts

TEST(FamilyAcrossRestarts, AChildThatGrewUpMeanwhileJoinsTheColonyAndIsToldOf)
{
    BootedColony play;
    VantrethSaveData colony = BootedColony::Colony(20);
    colony.FamilyStage = Baby;
    colony.FamilyStageStartedUnix = play.Clock.UtcSeconds();
    colony.FamilyNextStageUnix = play.Clock.UtcSeconds() + 21'600;
    colony.ChildName = "Finn";
    colony.ChildNameConfirmed = true;
    colony.ChildAppearanceSeed = 77;
    ASSERT_TRUE(Service::Save(colony)) << Service::LastFailureReason();
    play.Clock.SkipUtc(10 * 86'400);

    VantrethGame& game = play.Open();
    const auto count = game.Settlers().size();
    const SettlerAgent* child = game.Residents->GrownChild("Finn", 77);
    ASSERT_TRUE(child);
    EXPECT_EQ(game.Chronicle->Entries().back().Title, "Finn Came of Age");
    EXPECT_GT(game.Relationships->GetBond(*game.Settlers()[0], *child), 47);

    std::string message;
    EXPECT_TRUE(game.Residents->GrownChild("Finn", 77)->TryRename("Juno", message)) << message;
    ASSERT_TRUE(game.SaveNow());
    VantrethGame& again = play.Reopen();
    EXPECT_EQ(again.Settlers().size(), count);
    EXPECT_EQ(again.Family->ChildName(), "Juno");
}
}
