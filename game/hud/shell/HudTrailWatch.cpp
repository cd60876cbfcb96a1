#include "game/hud/shell/HudTrailWatch.h"

#include "engine/core/SceneObject.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingSystem.h"
#include "game/frontier/raiders/RaiderIncursionSystem.h"
#include "game/frontier/wildlife/FrontierThreatSystem.h"
#include "game/hud/panels/HudEventPage.h"
#include "game/hud/shell/HudDisclosure.h"
#include "game/hud/shell/HudOverlay.h"
#include "game/hud/shell/HudWidgets.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/ColonyProgression.h"
#include "game/root/VantrethGame.h"
#include "game/society/ColonyEventSystem.h"
#include "game/society/ExpeditionSystem.h"
#include "game/society/visitors/VisitorSystem.h"

#include <algorithm>
#include <string>

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
// From here on people come by, and the button stays.
constexpr int TrailStage = ColonyProgression::GrowingColonyStage;

struct News
{
    HudOverlay Page;
    bool NeedsPlayer;
    bool (*IsThere)(const VantrethHud& hud);
    std::string (*Caption)(const VantrethGame& game);
};

bool HasDecision(const VantrethHud& hud)
{
    const ColonyEventSystem* events = hud.Game()->ColonyEvents;
    return events && events->HasActiveEvent();
}
std::string Decision(const VantrethGame& game)
{
    return Fill("COLONY DECISION\n{0}", game.ColonyEvents->ActiveEvent()->Title);
}

std::string ScoutName(const VantrethGame& game)
{
    const SettlerAgent* scout = game.Expeditions->AssignedSettler();
    return scout ? scout->DisplayName() : "";
}

bool HasReport(const VantrethHud& hud) { return hud.Game()->Expeditions && hud.Game()->Expeditions->IsReady(); }
std::string Report(const VantrethGame& game)
{
    return Fill("EXPEDITION RETURNED\n{0} - report ready", ScoutName(game));
}

bool IsRaided(const VantrethHud& hud) { return hud.Game()->Raiders && hud.Game()->Raiders->HasActiveThreat(); }
bool ArePredatorsInside(const VantrethHud& hud)
{
    return hud.Game()->Threats && hud.Game()->Threats->HasActiveThreat();
}

// The most urgent first.
constexpr News AllNews[] = {
    // Whoever brings it may be the only one left to fight.
    {HudOverlay::Expedition, true,
     [](const VantrethHud& hud) { return HasReport(hud) && (IsRaided(hud) || ArePredatorsInside(hud)); }, Report},
    {HudOverlay::Beacon, true, IsRaided,
     [](const VantrethGame& game) {
         return Fill("{0} ATTACK\n{1} attacker{1:|s} remain{1:s|}",
                     ToUpper(RaiderIncursionSystem::FactionName(game.Raiders->CurrentFaction())),
                     game.Raiders->ActiveCount());
     }},
    {HudOverlay::Frontier, true, ArePredatorsInside,
     [](const VantrethGame& game) {
         return Fill("FRONTIER ATTACK\n{0} predator{0:|s} inside", game.Threats->HostileCount());
     }},
    {HudOverlay::ColonyEvent, true,
     [](const VantrethHud& hud) { return HasDecision(hud) && !hud.Find<HudEventPage>()->IsPostponed(); }, Decision},
    {HudOverlay::Expedition, true, HasReport, Report},
    {HudOverlay::Visitor, true,
     [](const VantrethHud& hud) { return hud.Game()->Visitors && hud.Game()->Visitors->HasActiveVisitor(); },
     [](const VantrethGame& game) {
         return Fill("SURVIVOR AT GATE\n{0} - Trust {1}%", game.Visitors->VisitorName(),
                     FloorToInt(game.Visitors->Trust()));
     }},
    // A postponed one: neither scout nor survivor need wait for it.
    {HudOverlay::ColonyEvent, true, HasDecision, Decision},
    {HudOverlay::Frontier, true,
     [](const VantrethHud& hud) { return hud.Game()->Threats && hud.Game()->Threats->HasWarning(); },
     [](const VantrethGame& game) { return "FRESH TRACKS\nPredators arrive in " + game.Threats->Countdown(); }},
    {HudOverlay::Frontier, true,
     [](const VantrethHud& hud) {
         return hud.Game()->Buildings &&
                hud.Game()->Buildings->DamagedDefenseCount() > hud.Find<HudTrailWatch>()->KnownDamage();
     },
     [](const VantrethGame& game) {
         return Fill("PERIMETER DAMAGED\n{0} defense{0:|s} need{0:s|} repair", game.Buildings->DamagedDefenseCount());
     }},
    {HudOverlay::Expedition, false,
     [](const VantrethHud& hud) { return hud.Game()->Expeditions && hud.Game()->Expeditions->HasActiveExpedition(); },
     [](const VantrethGame& game) {
         return Fill("SCOUT EXPEDITION\n{0} - {1}", ScoutName(game), game.Expeditions->Countdown());
     }},
    {HudOverlay::Visitor, false, [](const VantrethHud& hud) { return hud.StoryStage() >= TrailStage; },
     [](const VantrethGame& game) -> std::string {
         if (!game.Visitors) return "TRAIL WATCH\nScanning the road";
         return "TRAIL WATCH\nNext survivor " + game.Visitors->ArrivalCountdown();
     }},
};

// None on a quiet day of a young colony.
const News* MostUrgent(const VantrethHud& hud)
{
    const auto* found = std::ranges::find_if(AllNews, [&hud](const News& news) { return news.IsThere(hud); });
    return found == std::end(AllNews) ? nullptr : found;
}
}

void HudTrailWatch::Build(Element& root)
{
    button = &root.Add(CreateButton("TRAIL WATCH\nScanning the road", 310, 54));
    button->SetName("TrailWatchButton").SetAbsolute().SetLeft(415).SetTop(88).SetDisplayed(false);
    button->Clicked.Subscribe(hud, [this] { OpenNews(); });
    hud.Find<HudDisclosure>()->Add(HudControl::TrailWatchButton, *button);
}

void HudTrailWatch::Refresh()
{
    if (!hud.IsTimeForTexts()) return;
    RememberSeenDamage();
    const News* news = MostUrgent(hud);
    SetDisplay(button, news);
    if (!news) return;
    SetTextIfChanged(button, news->Caption(*hud.Game()));
    SetButtonColors(button, news->NeedsPlayer ? VantrethPalette::Gold : HudColors::ButtonColor,
                    news->NeedsPlayer ? VantrethPalette::Ink : VantrethPalette::Cream);
}

// Once its page has been seen, old damage makes room for the way to scouts and survivors.
void HudTrailWatch::RememberSeenDamage()
{
    const int damage = hud.Game()->Buildings ? hud.Game()->Buildings->DamagedDefenseCount() : 0;
    knownDamage = hud.IsOpen(HudOverlay::Frontier) ? damage : std::min(knownDamage, damage);
}

void HudTrailWatch::OpenNews()
{
    const News* news = MostUrgent(hud);
    hud.Open(news ? news->Page : HudOverlay::Visitor);
}
}
