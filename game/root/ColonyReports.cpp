/*
 * Takes in events that concern the whole colony and passes them on. A report first changes the
 * inventory and lifetime counters, then tells the systems that may be present, and finally asks
 * for a save, so quests read counters that are already up to date. The message methods hand text
 * to the HUD and drop it when there is none. The return report describes the time that passed
 * offline.
 */
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "game/economy/ResearchSystem.h"
#include "game/frontier/WildlifeKind.h"
#include "game/frontier/wildlife/FrontierThreatSystem.h"
#include "game/frontier/wildlife/WildlifeSystem.h"
#include "game/hud/shell/HudVoices.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/root/ColonyProgression.h"
#include "game/root/VantrethGame.h"
#include "game/society/story/BeginnerTutorialSystem.h"
#include "game/society/story/QuestSystem.h"
#include "game/sound/VantrethAudio.h"
#include "game/world/WorldGrid.h"

// What the systems report to the colony as a whole, and the counters that its quests measure.
namespace Vantreth
{
namespace
{
// So many lifetime stones hide one piece of ore.
constexpr int StonesForEachIronOre = 7;

// Lifetime counters are raised through CappedSum and not with a bare addition; a new counter
// should go the same way.
void Count(int& counter, int amount) { counter = CappedSum(counter, amount); }
}

// With addToInventory false the amount is still counted and reported but not stored. Iron ore
// found in stone is stored in either case.
void VantrethGame::ReceiveGatheredResource(ResourceKind kind, int amount, bool addToInventory)
{
    if (amount <= 0) return;

    if (addToInventory) Inventory->Add(kind, amount, true);
    int ironOre = 0;
    if (kind == ResourceKind::Wood) Count(WoodGatheredLifetime, amount);
    if (kind == ResourceKind::Stone)
    {
        // Has to be read before the counter is raised, since the ore is the difference between the
        // two totals.
        const int before = StoneGatheredLifetime;
        Count(StoneGatheredLifetime, amount);
        // Working on totals lets small finds add up without keeping a remainder. From 5 to 8
        // stones gives 8 / 7 - 5 / 7 = 1 ore, and from 5 to 15 gives 2.
        ironOre = StoneGatheredLifetime / StonesForEachIronOre - before / StonesForEachIronOre;
        if (ironOre > 0) Inventory->Add(ResourceKind::IronOre, ironOre, true);
    }

    if (Quests) Quests->NotifyResourceGathered(kind, amount);
    if (Tutorial) Tutorial->ReconcileProgress();
    if (Research) Research->RecordActivity(amount);
    if (Audio) Audio->PlayResource(kind);
    if (Hud)
    {
        Hud->ShowResourceGain(kind, amount);
        Hud->ShowResourceGain(ResourceKind::IronOre, ironOre);
        if (ironOre > 0) Hud->ShowReport(Fill("+{0} stone • found {1} iron ore", amount, ironOre));
    }
    RequestSave();
}

void VantrethGame::TryExpandTerritory()
{
    if (!World) return;

    std::string message;
    // Receives the inventory along with the message, which is shown whether or not the territory
    // has grown.
    const bool hasGrown = World->TryExpand(*Inventory, message);
    // Before the systems hear of it: their warnings are what the player must keep in mind.
    Say(message);
    if (hasGrown)
    {
        if (Quests) Quests->NotifyExpanded();
        if (Wildlife) Wildlife->OnTerritoryExpanded();
        if (Threats) Threats->OnTerritoryExpanded();
        RequestSave();
    }
}

void VantrethGame::RecordWildlifeDefeated(WildlifeKind kind)
{
    Count(WildlifeDefeatedLifetime, 1);
    if (IsHostile(kind)) Count(HostileWildlifeDefeatedLifetime, 1);
    // A kind without a case here would still raise the total, but no counter of its own.
    switch (kind)
    {
    case WildlifeKind::Chicken: Count(ChickensHuntedLifetime, 1); break;
    case WildlifeKind::Rabbit: Count(RabbitsHuntedLifetime, 1); break;
    case WildlifeKind::Deer: Count(DeerHuntedLifetime, 1); break;
    case WildlifeKind::Tiger: Count(TigersDefeatedLifetime, 1); break;
    case WildlifeKind::Boar: Count(BoarsDefeatedLifetime, 1); break;
    }

    if (Quests) Quests->NotifyWildlifeDefeated();
    if (Research) Research->RecordActivity(IsHostile(kind) ? 8 : 5);
    RequestSave();
}

void VantrethGame::RecordHappinessBreak()
{
    Count(HappinessBreaksLifetime, 1);
    if (Quests) Quests->NotifyHappinessBreak();
    RequestSave();
}

// Takes gains and losses alike. A change of practically zero ends early, without a notice to the
// quests or a save.
void VantrethGame::AddFounderBond(float amount)
{
    if (ApproximatelyEqual(amount, 0)) return;

    // Keeps the bond within 0..100: 98 + 5 becomes 100, and 3 - 10 becomes 0.
    founderBond = std::clamp(founderBond + amount, 0.0f, 100.0f);
    if (Quests) Quests->NotifyRelationshipChanged();
    RequestSave();
}

// Has only the upper limit, so it is meant for gains that are not negative. Telling the quests and
// saving are left to the caller.
void VantrethGame::GrowFounderBond(float gain) { founderBond = std::min(100.0f, founderBond + gain); }

void VantrethGame::Say(const std::string& toast)
{
    if (Hud) Hud->ShowToast(toast);
}

// With a page open the toast is dropped, not kept for later.
void VantrethGame::SayBetweenPages(const std::string& toast)
{
    if (Hud && !Hud->IsAnyPageOpen()) Hud->ShowToast(toast);
}

void VantrethGame::Report(const std::string& report)
{
    if (Hud) Hud->ShowReport(report);
}

void VantrethGame::TellNews(const std::string& news)
{
    if (Hud) Hud->ShowAmbientUpdate(news);
}

void VantrethGame::Announce(const std::string& arrival)
{
    if (Hud) Hud->Find<HudVoices>()->ShowNews(arrival);
}

// ---- Return report

bool VantrethGame::HasReturnReport() const
{
    return OfflineElapsedSeconds >= MinimumReturnReportSeconds &&
           ColonyProgression::CurrentStage(this) >= MinimumReturnReportQuestStage;
}

std::string VantrethGame::OfflineDurationLabel() const
{
    // A negative time is treated as 0 and reads "0m 00s".
    const std::int64_t seconds = std::max<std::int64_t>(0, OfflineElapsedSeconds);
    constexpr std::int64_t Hour = 3600, Day = 24 * Hour;
    if (seconds >= 2 * Day) return Fill("{0} days", seconds / Day);
    // Evaluated from left to right: whole minutes first, then their rest within the hour. 93784
    // seconds become "26h 03m"; from 172800 on the line above answers with "2 days".
    if (seconds >= Hour) return Fill("{0}h {1:00}m", seconds / Hour, seconds / 60 % 60);
    return Fill("{0}m {1:00}s", seconds / 60, seconds % 60);
}
}
