#include "game/hud/panels/HudChroniclePage.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/society/ResidentRelationshipSystem.h"
#include "game/society/story/BeginnerTutorialSystem.h"
#include "tests/game/hud/shell/HudPictures.h"
#include "tests/support/SettledColony.h"

namespace Vantreth
{
namespace
{
using enum HudChronicleView;

struct ChroniclePageTest : testing::Test, SettledColony
{
    ChroniclePageTest() { Record.TutorialStage = BeginnerTutorialSystem::CompleteStage; }

    void Touch(std::string_view caption)
    {
        Press(caption);
        Play(0.3);
    }
    void OpenAt(HudChronicleView view)
    {
        Game->Hud->Find<HudChroniclePage>()->OpenAt(view);
        Play(0.3);
    }
};

TEST_F(ChroniclePageTest, TheNewestSixMomentsAndTheWayToMemories)
{
    Settle();
    Play(5);
    for (int i = 1; i <= 8; ++i)
        Game->Chronicle->Record("Moment " + std::to_string(i), "{0} is no format", ChronicleCategory::Family, false);
    OpenAt(Bonds);
    Touch("COLONY HISTORY");
    EXPECT_TRUE(Sees("COLONY CHRONICLE"));
    EXPECT_TRUE(Sees("Moment 8"));
    EXPECT_TRUE(Sees("Moment 3"));
    EXPECT_FALSE(Sees("Moment 2"));
    EXPECT_TRUE(Sees("{0} is no format"));
    EXPECT_THROW(Press("PERSONAL MEMORIES"), std::exception) << "nobody is selected";

    Resident(0).Record.Memories.clear();
    Game->Hud->SelectSettler(&Resident(0));
    Play(0.3);
    Touch("PERSONAL MEMORIES");
    EXPECT_TRUE(Sees("ADA'S MEMORIES"));
    EXPECT_TRUE(Sees("A BLANK PAGE"));
    Resident(0).Record.Memories = {{0, "Long walk", "", 0}, {0, "Lost tool", "", -3}};
    Play(0.3);
    EXPECT_TRUE(Sees("FOUNDING DAY  -  LONG WALK"));
    EXPECT_TRUE(Sees("FOUNDING DAY  -  HARD MEMORY -3  -  LOST TOOL"));
    Game->Hud->SelectSettler(nullptr);
    Play(0.3);
    EXPECT_TRUE(Sees("COLONY CHRONICLE"));
}

TEST_F(ChroniclePageTest, ATigerIsARumourUntilItIsKnownAndTheLegacyNeverOverflows)
{
    Record.UnlockRadius = 7;
    Settle();
    Play(5);
    OpenAt(Wildlife);
    EXPECT_TRUE(Sees("UNKNOWN PREDATOR  -  TRACKS BEYOND THE BORDER"));
    Game->TigersDefeatedLifetime = 1;
    Play(0.3);
    EXPECT_TRUE(Sees("TIGER  -  APEX PREDATOR  -  NEARBY 0  -  HUNTED 1"));

    Game->HostileWildlifeDefeatedLifetime = 2000000000;
    OpenAt(Legacy);
    EXPECT_TRUE(Sees("Legacy 160000"));
}

TEST_F(ChroniclePageTest, RosterAndProfileLeadThere)
{
    Settle();
    Play(5);
    VantrethHud& hud = *Game->Hud;
    const std::pair<const char*, const char*> ways[] = {
        {"SOCIAL BONDS", "COLONY SOCIAL BONDS"}, {"FIELD GUIDE", "WILDLIFE FIELD GUIDE"}, {"COLONY LEGACY", "Legacy "}};
    for (const auto& [button, title] : ways)
    {
        hud.Open(HudOverlay::ResidentRoster);
        Play(0.3);
        Touch(button);
        EXPECT_TRUE(Sees(title));
        EXPECT_FALSE(hud.IsOpen(HudOverlay::ResidentRoster));
        Touch("CLOSE");
    }
    hud.SelectSettler(&Resident(0));
    hud.Open(HudOverlay::ResidentProfile);
    Play(0.3);
    Touch("MEMORIES");
    EXPECT_TRUE(Sees("ADA'S MEMORIES"));
}

TEST_F(HudPictures, Chronicle)
{
    VantrethHud& hud = OpenHud();
    std::string message;
    SettlerAgent& ada = *game->Settlers().front();
    for (const char* name : {"Wilhelmina-Josefa", "Maximiliano Jorge"})
        ASSERT_TRUE(game->RecruitVisitor(1, name, 5, 50, ada.Object().Position(), message)) << message;
    SettlerAgent& first = *game->Settlers()[2];
    SettlerAgent& second = *game->Settlers()[3];
    for (int i = 0; i < 6; ++i)
    {
        game->Relationships->RecordConversation(first, second, 14);
        first.RecordMemory("A favourite meal with friends " + std::to_string(i),
                           "Maximiliano Jorge remembered the favourite dish and brought it along.", i - 2);
        game->Chronicle->Record("Wilhelmina-Josefa Joined The Colony " + std::to_string(i),
                                "A traveller from beyond the frontier chose to stay with the founders.",
                                ChronicleCategory::Family, false);
    }
    hud.SelectSettler(&first, false);
    const std::pair<HudChronicleView, const char*> views[] = {
        {Colony, "colony"}, {Memories, "memories"}, {Wildlife, "wildlife"}, {Bonds, "bonds"}, {Legacy, "legacy"}};
    for (const auto& [view, name] : views)
    {
        hud.Find<HudChroniclePage>()->OpenAt(view);
        Look(std::string("chronicle-") + name);
    }
}
}
}
