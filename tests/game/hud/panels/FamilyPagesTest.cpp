#include "engine/draw/Camera.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"
#include "game/camera/ResidentInspection.h"
#include "game/camera/VantrethCameraController.h"
#include "game/hud/shell/HudOverlay.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/ColonyResidents.h"
#include "game/residents/Upbringing.h"
#include "game/society/ColonyAlertSystem.h"
#include "game/society/family/FamilySystem.h"
#include "game/society/story/Quests.h"
#include "tests/support/PlayedPages.h"

#include <gtest/gtest.h>

// The pages on which people get their names and a child its care.
namespace Vantreth
{
namespace
{
using enum FamilyLifeStage;

struct FamilyPagesTest : testing::Test, PlayedPages
{
    FamilyPagesTest() { Build(BuildingKind::Shelter, {30, 26}); }

    void SetFamily(FamilyLifeStage stage, bool isNamed = true)
    {
        Record.FamilyStage = stage;
        Record.FamilyStageStartedUnix = Record.ChildLastNeedsUnix = Clock.UtcSeconds() - 600;
        Record.FamilyNextStageUnix = Clock.UtcSeconds() + 1800;
        Record.ChildName = "Lyra";
        Record.ChildNameConfirmed = isNamed;
        Record.ChildNutrition = Record.ChildComfort = Record.ChildLearning = Record.ChildFamilyBond = 80;
        if (!Game) return;
        Game->Family->Configure(*Game, Record);
        Game->Family->CatchUp();
    }
    void Write(std::string_view name)
    {
        PressKey(Key::A, true);
        Type(name);
        Play(0.2);
    }
};

TEST_F(FamilyPagesTest, ANewbornGetsItsNameBeforeAnythingElse)
{
    SetFamily(Baby, false);
    VantrethHud& hud = OpenHud();
    EXPECT_TRUE(Sees("NEWBORN  -  GENERATION 1  -  ADA & ROWAN"));
    EXPECT_TRUE(Sees("Lyra is available. This will become the permanent record."));
    PressKey(Key::Escape);
    EXPECT_FALSE(Input::IsTyping());
    EXPECT_NE(said, "Choose a name before continuing the family story.");
    PressKey(Key::Escape);
    EXPECT_EQ(said, "Choose a name before continuing the family story.");
    EXPECT_TRUE(hud.IsOpen(HudOverlay::NameEditor));
    Touch("NEW SUGGESTION");
    EXPECT_FALSE(Sees("Lyra is available."));

    Write("rowan");
    EXPECT_TRUE(Sees("Another resident is already named rowan."));
    PressKey(Key::Return);
    EXPECT_EQ(said, "Another resident is already named rowan.");
    EXPECT_TRUE(hud.IsOpen(HudOverlay::NameEditor));

    Write("  Zoë   O'Neil ");
    EXPECT_TRUE(Sees("Zoë O'Neil is available."));
    Compose("李");
    PressKey(Key::Return);
    EXPECT_TRUE(hud.IsOpen(HudOverlay::NameEditor)) << "that word is still being written";
    Compose("");
    PressKey(Key::Return);
    EXPECT_EQ(said, "Welcome, Zoë O'Neil. Direct family care is now available.");
    Play(0.3);
    EXPECT_FALSE(hud.IsOpen(HudOverlay::NameEditor));
    EXPECT_FALSE(Input::IsTyping()) << "the camera's keys would be dead";
    Touch("VIEW ZOË O'NEIL");
    EXPECT_FALSE(hud.IsAnyPageOpen());
    EXPECT_TRUE(Game->CameraController->IsInspectionViewActive());
}

TEST_F(FamilyPagesTest, WhoeverWaitsAtTheGateKeepsItsName)
{
    SetFamily(Baby, false);
    Record.HasActiveVisitor = true;
    Record.VisitorName = "Lyra";
    Record.VisitorExpiresUnix = Clock.UtcSeconds() + 3000;
    VantrethHud& hud = OpenHud();
    EXPECT_TRUE(Sees(" is available. This will become the permanent record."));
    EXPECT_FALSE(Sees("Lyra is available."));

    const char* refusal = "Somebody at the gate is already named lyra.";
    Write("lyra");
    EXPECT_TRUE(Sees(refusal));
    PressKey(Key::Return);
    EXPECT_EQ(said, refusal);
    EXPECT_TRUE(hud.IsOpen(HudOverlay::NameEditor));
    std::string message;
    EXPECT_FALSE(Resident(0).TryRename("lyra", message));
    EXPECT_EQ(message, refusal);
}

TEST_F(FamilyPagesTest, ARenameIsCheckedWithEveryKeystroke)
{
    VantrethHud& hud = OpenHud();
    hud.Open(HudOverlay::NameEditor);
    EXPECT_FALSE(hud.IsAnyPageOpen()) << "nobody is selected";
    hud.SelectSettler(&Resident(0));
    hud.Open(HudOverlay::NameEditor);
    Play(0.3);
    EXPECT_TRUE(Sees("ADA  -  STABLE IDENTITY  -  ONE CHANGE AVAILABLE"));
    Touch("CLEAR FIELD");
    const std::pair<const char*, const char*> cases[] = {
        {"M", "Use a name between 2 and 18 characters."},
        {"M4ra", "Names may use letters, spaces, hyphens, and apostrophes."},
        {"--", "A resident's name needs at least one letter."},
        {"-Mara", "A name cannot begin or end with punctuation."},
        {"ADA", "Choose a different name before confirming."},
        {"Rowan", "Another resident is already named Rowan."},
        {"Иван-Мара", "Иван-Мара is available."},
    };
    for (const auto& [typed, sentence] : cases)
    {
        Write(typed);
        EXPECT_TRUE(Sees(sentence)) << typed;
    }
    Touch("CONFIRM NAME");
    EXPECT_EQ(Resident(0).DisplayName(), "Иван-Мара");
    EXPECT_FALSE(hud.IsOpen(HudOverlay::NameEditor));
    hud.Open(HudOverlay::NameEditor);
    EXPECT_FALSE(hud.IsOpen(HudOverlay::NameEditor)) << "the one change has been used";
}

TEST_F(FamilyPagesTest, ABirthWaitsForWhoeverIsWriting)
{
    VantrethHud& hud = OpenHud();
    hud.SelectSettler(&Resident(1));
    hud.Open(HudOverlay::NameEditor);
    SetFamily(Baby, false);
    Play(1);
    EXPECT_TRUE(Sees("ROWAN  -  STABLE IDENTITY"));

    hud.Close(HudOverlay::NameEditor);
    Input::FocusText(this, {});
    Play(1);
    EXPECT_FALSE(hud.IsOpen(HudOverlay::NameEditor));
    Input::BlurText(this);
    Play(1);
    EXPECT_TRUE(Sees("A NEW GENERATION"));
    SetFamily(Toddler);
    Play(0.3);
    EXPECT_FALSE(hud.IsOpen(HudOverlay::NameEditor)) << "it has a name by now";
}

TEST_F(FamilyPagesTest, ABirthWaitsForWhoeverTapsTheLand)
{
    VantrethHud& hud = OpenHud();
    SetStock(ResourceKind::Wood, 100);
    Game->Buildings->Select(BuildingKind::WoodenWall);
    for (int i = 0; i < 5; ++i)
    {
        Tap({440 + 50 * i, 300});
        if (i == 0) SetFamily(Baby, false);
        Play(0.7);
        EXPECT_FALSE(hud.IsOpen(HudOverlay::NameEditor)) << i;
    }
    Play(0.5);
    EXPECT_TRUE(hud.IsOpen(HudOverlay::NameEditor));
    EXPECT_TRUE(Game->Buildings->SelectedBuilding()) << "no news ends a placement";
}

TEST_F(FamilyPagesTest, CareFollowsTheRulesAndThePageFollowsCare)
{
    SetFamily(Toddler);
    VantrethHud& hud = OpenHud();
    SetStock(ResourceKind::Food, 20);
    hud.SelectSettler(&Resident(1));
    hud.OpenFamily();
    Play(0.3);
    EXPECT_TRUE(Sees("Lyra is in the toddler stage. Direct care changes the adult they will become."));
    EXPECT_TRUE(Sees("CAREGIVER  ROWAN"));
    Touch("CAREGIVER");
    EXPECT_TRUE(Sees("CAREGIVER  ADA"));
    EXPECT_TRUE(Sees("TEACH\nFrom the child stage on"));
    EXPECT_THROW(Press("TEACH\n"), std::exception) << "too young for lessons";

    Touch("PLAY TOGETHER");
    EXPECT_TRUE(said.starts_with("Ada cared for Lyra. ")) << said;
    EXPECT_TRUE(Sees("Next focused family time in 2m."));
    EXPECT_TRUE(Sees("1 care moment  -  0 meals  -  0 comfort  -  1 play  -  0 lessons"));
    EXPECT_THROW(Press("FEED\n"), std::exception) << "one pause follows every moment";
    Clock.SkipUtc(FamilySystem::CareCooldownSeconds);
    Touch("CAREGIVER");
    Touch("FEED\n");
    EXPECT_TRUE(said.starts_with("Rowan cared for Lyra. ")) << said;
    EXPECT_TRUE(hud.IsOpen(HudOverlay::Family));
}

TEST_F(FamilyPagesTest, AfterCareOnlyAChildInDangerStaysAnAlert)
{
    OpenHud();
    const auto isAlert = [&](float nutrition, int careAgo) {
        SetFamily(Toddler);
        Record.ChildNutrition = nutrition;
        Record.ChildNextCareUnix = Clock.UtcSeconds() + FamilySystem::CareCooldownSeconds - careAgo;
        Game->Family->Configure(*Game, Record);
        Game->Alerts->RefreshNow();
        return std::ranges::count(Game->Alerts->Alerts(), "family_care", &ColonyAlertEntry::Key) == 1;
    };
    EXPECT_FALSE(isAlert(45, 10));
    EXPECT_TRUE(isAlert(45, FamilySystem::CareCooldownSeconds));
    EXPECT_TRUE(isAlert(20, 10));
}

TEST_F(FamilyPagesTest, ATaskThatOnlyWaitsForTheChildSaysHowLong)
{
    SetFamily(Toddler);
    Record.QuestStage = static_cast<int>(
        std::ranges::find(Quests(), FamilyLifeStage::Child, &QuestDefinition::FamilyStage) - Quests().begin());
    OpenHud();
    if (!Sees("OPTIONAL TASK")) Touch("TASKS\n");
    Play(1);
    EXPECT_TRUE(Sees("Protect the next generation until the child stage.\nNext stage in 30m."));
    SetFamily(Baby, false);
    Play(1);
    EXPECT_FALSE(Sees("Next stage in")) << "its first days begin with its name";
}

TEST_F(FamilyPagesTest, TheFoundersCardAndTheChildItselfLeadThere)
{
    SetFamily(Child);
    VantrethHud& hud = OpenHud();
    hud.SelectSettler(&Resident(0));
    hud.showResidentJobControls = true;
    Play(0.3);
    Touch("FAMILY CARE");
    EXPECT_TRUE(hud.IsOpen(HudOverlay::Family));
    Touch("CLOSE");
    EXPECT_FALSE(hud.IsAnyPageOpen());

    hud.SelectSettler(nullptr);
    Game->Inspection->FocusCameraOn(Game->Family->YoungResidentTransform(), "Lyra");
    Play(2);
    const Vector3 child = Game->Family->YoungResidentTransform()->Position() + Vector3(0, 0.3f, 0);
    const Vector3 place = Camera::Main()->ToScreen(child);
    Tap({place.x, static_cast<float>(Screen::Height()) - place.y});
    Play(0.3);
    EXPECT_TRUE(hud.IsOpen(HudOverlay::Family));

    hud.SelectSettler(&Resident(0));
    Touch("VIEW LYRA");
    Play(2);
    EXPECT_TRUE(Game->CameraController->IsInspectionViewActive());
    EXPECT_FALSE(hud.SelectedSettler()) << "or the next tap would send the parent away";
    Tap({400, 360});
    EXPECT_FALSE(Game->CameraController->IsInspectionViewActive()) << "the ground leads back";

    Game->Inspection->FocusCameraOn(Game->Family->YoungResidentTransform(), "Lyra");
    Play(2);
    hud.BeginAlertBuildingPlacement(BuildingKind::Shelter);
    EXPECT_FALSE(Game->CameraController->IsInspectionViewActive()) << "whoever builds sees the town";
}

TEST_F(FamilyPagesTest, PartnersPlanNoChildWithADoubleTap)
{
    Record.FounderBond = 60;
    Record.Food = 50;
    VantrethHud& hud = OpenHud();
    hud.SelectSettler(&Resident(0));
    hud.showResidentJobControls = true;
    Play(0.3);
    const Rect button = Find("BECOME PARTNERS")->Control;
    const Point middle(button.X + button.Width / 2, button.Y + button.Height / 2);
    Tap(middle);
    Tap(middle);
    Play(SecondsBetweenPresses);
    EXPECT_EQ(Game->Family->Stage(), Partners);
    Tap(middle);
    EXPECT_EQ(Game->Family->Stage(), Expecting);
}

TEST_F(FamilyPagesTest, EachAgeHasItsStory)
{
    VantrethHud& hud = OpenHud();
    hud.OpenFamily();
    const struct
    {
        FamilyLifeStage Stage;
        const char* Story;
        const char* Growth;
    } cases[] = {
        {Bonding, "Ada and Rowan are building trust.", "GROWTH - NOT STARTED"},
        {Partners, "Ada and Rowan are partners.", "GROWTH - NOT STARTED"},
        {Expecting, "A child is expected soon.", "GROWTH - 25%"},
        {Teen, "Lyra is in the teen stage.", "GROWTH - 25%"},
        {Adult, "Lyra is now an adult.", "GROWTH - ADULT"},
    };
    for (const auto& now : cases)
    {
        SetFamily(now.Stage);
        Play(0.3);
        EXPECT_TRUE(Sees(now.Story)) << now.Story;
        EXPECT_TRUE(Sees(now.Growth)) << now.Story;
        EXPECT_EQ(Sees("VIEW LYRA"), now.Stage == Teen) << now.Story;
    }
    Game->Residents->SpawnAdultChild("Lyra", Game->Family->ChildAppearanceSeed(), {});
    Play(0.3);
    EXPECT_TRUE(Sees("Generation 1  -  child of Ada and Rowan"));
}
}
}
