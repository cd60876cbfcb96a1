#include "game/hud/panels/HudChroniclePage.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/society/ResidentRelationshipSystem.h"
#include "tests/support/PlayedPages.h"

#include <gtest/gtest.h>

namespace Vantreth
{
namespace
{
using enum HudChronicleView;

struct ChroniclePageTest : testing::Test, PlayedPages
{
    void OpenAt(HudChronicleView view)
    {
        Game->Hud->Find<HudChroniclePage>()->OpenAt(view);
        Play(0.3);
    }
};

TEST_F(ChroniclePageTest, TheNewestSixMomentsAndTheWayToMemories)
{
    OpenHud();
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

TEST_F(ChroniclePageTest, OpenQuarrelsStandBeforeTheStrongestBonds)
{
    OpenHud();
    for (const char* name : {"Mira", "Nia", "Kian"}) Welcome(name, {28, 30});
    VantrethSaveData record;
    for (int first = 0; first < 5; ++first)
        for (int second = first + 1; second < 5; ++second)
        {
            ResidentRelationshipSaveData& pair = record.ResidentRelationships.emplace_back();
            pair.FirstSettlerId = Resident(first).SettlerId();
            pair.SecondSettlerId = Resident(second).SettlerId();
            pair.UnresolvedConflict = second == 4 && first == 3;
            pair.Bond = pair.UnresolvedConflict ? 5 : 80;
        }
    Game->Relationships->Configure(*Game, record);
    OpenAt(Bonds);
    EXPECT_TRUE(Sees("1 unresolved conflict"));
    EXPECT_TRUE(Sees("NIA + KIAN  -  CONFLICT 5%") || Sees("KIAN + NIA  -  CONFLICT 5%"));
}

TEST_F(ChroniclePageTest, ATigerIsARumourUntilItIsKnownAndTheLegacyNeverOverflows)
{
    Record.UnlockRadius = 7;
    OpenHud();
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
    VantrethHud& hud = OpenHud();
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
}
}
