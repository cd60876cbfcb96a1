#include "game/economy/ResourceInventory.h"
#include "game/hud/shell/HudOverlay.h"
#include "game/residents/SettlerAgent.h"
#include "game/save/VantrethSaveData.h"
#include "game/society/ColonyEventSystem.h"
#include "game/society/ExpeditionSystem.h"
#include "game/society/VisitorSystem.h"
#include "game/society/story/ColonyRequestSystem.h"
#include "tests/game/hud/shell/HudPictures.h"

namespace Vantreth
{
namespace
{
TEST_F(HudPictures, StoryPages)
{
    VantrethHud& hud = OpenHud();
    std::string message;
    SettlerAgent* ada = game->Settlers().front();
    // With three people the colony has everything that leads here.
    ASSERT_TRUE(game->RecruitVisitor(1, "Mira", 5, 50, ada->Object().Position(), message)) << message;
    VantrethSaveData record;
    record.NextVisitorUnix = Clock.UtcSeconds() + 20'000;
    game->Visitors->Configure(*game, record);
    Play(1);
    Look("trail-calm");

    game->WoodGatheredLifetime = 50;
    record.RequestCycleNumber = 4;
    record.RequestCycleStartedUnix = Clock.UtcSeconds();
    record.ColonyRequests = {{ColonyRequestKind::GatherWood, 12, 30, true},
                             {ColonyRequestKind::GatherWood, 12, 38, false},
                             {ColonyRequestKind::GatherWood, 18, 45, false}};
    game->Requests->Configure(*game, record);
    hud.Open(HudOverlay::Requests);
    Look("requests");
    hud.Close(HudOverlay::Requests);

    hud.Open(HudOverlay::Visitor);
    Look("visitor-nobody");
    hud.Close(HudOverlay::Visitor);

    record.HasActiveVisitor = true;
    record.VisitorName = "Sable Whitcombe";
    record.VisitorTrust = 68;
    record.VisitorExpiresUnix = Clock.UtcSeconds() + 80'000;
    game->Visitors->Configure(*game, record);
    hud.Open(HudOverlay::Visitor);
    Look("visitor-ready");
    hud.Close(HudOverlay::Visitor);

    // One of its two ways needs more food than there is.
    record.ActiveColonyEvent = 1;
    game->ColonyEvents->Configure(*game, record);
    game->Inventory->Restore(8, 8, 3, 0, 0, 0, 18, 5);
    Play(0.3);
    Look("trail-decision");
    hud.Open(HudOverlay::ColonyEvent);
    Look("decision");
    hud.Close(HudOverlay::ColonyEvent);

    hud.Open(HudOverlay::Expedition);
    Look("expedition-ready");
    ada->Record.Health = 30;
    hud.SelectSettler(ada, false);
    hud.Open(HudOverlay::Expedition);
    Look("expedition-refused");
    ada->Record.Health = 90;
    ASSERT_TRUE(game->Expeditions->TryStart(1, ada, message)) << message;
    Look("expedition-underway");
    Clock.SkipUtc(40);
    Play(4);
    Look("expedition-returned");
    hud.Close(HudOverlay::Expedition);
    Play(1);
    Look("trail-returned");
}
}
}
