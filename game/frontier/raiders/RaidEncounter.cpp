#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "game/economy/ResearchSystem.h"
#include "game/economy/ResourceInventory.h"
#include "game/frontier/FrontierWalker.h"
#include "game/frontier/raiders/RaiderAgent.h"
#include "game/frontier/raiders/RaiderIncursionSystem.h"
#include "game/hud/shell/HudVoices.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/BedRest.h"
#include "game/residents/ColonyResidents.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/society/story/QuestSystem.h"
#include "game/sound/VantrethAudio.h"
#include "game/world/WorldGrid.h"

#include <limits>

// What happens while raiders are inside: whom they go for, what they take, and how it ends.
namespace Vantreth
{
namespace
{
struct FactionWays
{
    const char* Name;
    const char* Tactics;
    bool TakesCaptives;
    // What it steals at most.
    int Wood, Stone, Food;
    // What the colony gains when it is repelled.
    int Insight, Embers;
};
constexpr FactionWays Factions[] = {
    {"Dust Jackals", "Fast scavengers who rush exposed stores.", false, 6, 4, 4, 6, 1},
    {"Ember Wolves", "Organized fighters who pressure defenders.", false, 9, 6, 6, 8, 2},
    {"Ash Veil", "Kidnappers who target wounded residents.", true, 12, 8, 8, 10, 3},
    {"Iron Dominion", "Elite armored raiders who can steal or capture.", true, 15, 10, 10, 12, 4},
};
static_assert(std::size(Factions) == std::size(RaiderFactionNames.Names));

// At most, beside where they stand.
constexpr float DrawnApart = 0.8f;
constexpr float LeastRallyHealth = 35;
constexpr float MostCaptiveHealth = 28;
constexpr int FewestAtHome = 2;

bool IsKnown(RaiderFactionKind faction) { return static_cast<std::size_t>(faction) < std::size(Factions); }
const FactionWays& WaysOf(RaiderFactionKind faction) { return RowOf(Factions, faction); }

bool IsAtHome(const SettlerAgent* resident) { return resident && !resident->IsOnExpedition(); }

float SquaredDistance(const Component& thing, const Vector3& position)
{
    const Vector3 way = thing.Object().Position() - position;
    return glm::dot(way, way);
}

// The lowest is taken.
float ScoreOf(RaiderFactionKind faction, const SettlerAgent& resident, float squaredDistance)
{
    const bool isArmed = resident.HasHuntingBow() || resident.HasIronSword();
    switch (faction)
    {
    case RaiderFactionKind::EmberWolves:
        return squaredDistance - 5 * static_cast<float>(std::max(resident.Record.GuardianRank, 0)) - (isArmed ? 4 : 0);
    case RaiderFactionKind::AshVeil: return squaredDistance + 0.22f * std::clamp(resident.Health(), 0.0f, 100.0f);
    case RaiderFactionKind::IronDominion: return squaredDistance - (isArmed ? 2 : 0);
    default: return squaredDistance;
    }
}
}

// ---- Factions

std::string RaiderIncursionSystem::FactionName(RaiderFactionKind faction)
{
    return IsKnown(faction) ? WaysOf(faction).Name : "Unknown Faction";
}

std::string RaiderIncursionSystem::FactionTactics(RaiderFactionKind faction)
{
    return IsKnown(faction) ? WaysOf(faction).Tactics : "Their tactics are unknown.";
}

int RaiderIncursionSystem::FactionStrength(RaiderFactionKind faction)
{
    return static_cast<int>(&WaysOf(faction) - Factions) + 1;
}

bool RaiderIncursionSystem::CanCapture(RaiderFactionKind faction) { return WaysOf(faction).TakesCaptives; }

// ---- Who fights whom

SettlerAgent* RaiderIncursionSystem::FindPriorityResident(const Vector3& position, RaiderFactionKind faction) const
{
    // These run for the stores, whoever is in their way.
    if (!game || &WaysOf(faction) == Factions) return nullptr;
    SettlerAgent* chosen = nullptr;
    float best = std::numeric_limits<float>::infinity();
    for (SettlerAgent* resident : game->Settlers())
    {
        if (!IsAtHome(resident) || !(resident->Health() > 0)) continue;
        if (resident->IsDown() && !CanCapture(faction)) continue;
        const float score = ScoreOf(faction, *resident, SquaredDistance(*resident, position));
        if (score >= best) continue;
        best = score;
        chosen = resident;
    }
    return chosen;
}

bool RaiderIncursionSystem::IsNamed(const RaiderAgent& raider) const
{
    const Vector3 place = raider.Object().Position();
    for (const RaiderAgent* other : raiders)
    {
        if (other == &raider) break;
        if (!other) continue;
        const float width = other->NameWidth() + DrawnApart;
        if (SquaredDistance(*other, place) < width * width && IsNamed(*other)) return false;
    }
    return true;
}

RaiderAgent* RaiderIncursionSystem::FindNearestRaider(const Vector3& position) const
{
    RaiderAgent* chosen = nullptr;
    float nearest = std::numeric_limits<float>::infinity();
    for (RaiderAgent* raider : raiders)
    {
        if (!raider || raider->IsDefeated || raider->IsRetreating) continue;
        const float distance = SquaredDistance(*raider, position);
        if (distance >= nearest) continue;
        nearest = distance;
        chosen = raider;
    }
    return chosen;
}

bool RaiderIncursionSystem::SendDefender(SettlerAgent& resident) const
{
    // The severely ill and whoever was sent to bed defend themselves, but nobody calls them out of their beds.
    const bool isFit =
        resident.Health() >= LeastRallyHealth && resident.CanAcceptRoutineWorkOrder() && !KeepsToItsBed(resident);
    RaiderAgent* raider = FindNearestRaider(resident.Object().Position());
    std::string answer;
    return isFit && raider && resident.TryDefendAgainst(raider, answer);
}

bool RaiderIncursionSystem::RallyResidents(std::string& message)
{
    if (!HasActiveThreat()) return Refuse(message, "There are no faction attackers inside the colony.");
    if (!FindNearestRaider({})) return Refuse(message, "The attackers are already on their way out.");

    const auto rallied = std::ranges::count_if(
        game->Settlers(), [this](SettlerAgent* resident) { return IsAtHome(resident) && SendDefender(*resident); });
    if (rallied == 0) return Refuse(message, "No healthy residents are ready to defend the colony.");

    message = Fill("{0} resident{0:|s} rallied against {1}.", rallied, FactionName(currentFaction));
    if (game->Audio) game->Audio->PlayCombat();
    return true;
}

// ---- What they take

void RaiderIncursionSystem::StealSuppliesAndRetreat(RaiderAgent& raider)
{
    if (raider.IsDefeated) return;
    if (isBreached) return raider.BeginRetreat();

    const FactionWays& ways = WaysOf(raider.Faction);
    ResourceInventory& stock = *game->Inventory;
    int stolen = stock.SpendUpTo(ResourceKind::Wood, ways.Wood);
    stolen += stock.SpendUpTo(ResourceKind::Stone, ways.Stone);
    stolen += stock.SpendUpTo(ResourceKind::Food, ways.Food);
    suppliesStolen = CappedSum(suppliesStolen, stolen);
    isBreached = true;
    const std::string name = FactionName(raider.Faction);
    lastOutcome = stolen > 0 ? Fill("{0} escaped with {1} suppl{1:y|ies}.", name, stolen)
                             : name + " breached the stores but found little to take.";
    BeginRetreatAll();
    game->Say(lastOutcome);
    game->RequestSave();
}

bool RaiderIncursionSystem::TryCaptureResident(RaiderAgent* raider, SettlerAgent* resident)
{
    if (!game || !raider || !resident || resident->IsCaptured() || !CanCapture(raider->Faction)) return false;
    if (resident->Health() > MostCaptiveHealth) return false;
    if (std::ranges::count_if(game->Settlers(), IsAtHome) < FewestAtHome) return false;

    const std::string name = resident->DisplayName(), faction = FactionName(raider->Faction);
    resident->SetCaptured(RaiderFactionNames.Name(raider->Faction), Time::Utc());
    captures = CappedSum(captures, 1);
    isBreached = true;
    lastOutcome = faction + " captured " + name + ".";
    Tell(name + " Captured", faction + " carried away a wounded resident. The Beacon can organize a rescue.");
    BeginRetreatAll();
    // Whatever else happens in a raid, this must be read.
    if (game->Hud)
        game->Hud->Find<HudVoices>()->ShowWarning(name + " was captured by " + faction +
                                                  "! Open Beacon to organize a rescue.");
    game->RequestSave();
    return true;
}

bool RaiderIncursionSystem::TryRescueCaptive(std::string& message)
{
    if (HasActiveThreat()) return Refuse(message, "Repel the attackers before launching a rescue.");
    const auto captive = std::ranges::find_if(
        game->Settlers(), [](const SettlerAgent* resident) { return resident && resident->IsCaptured(); });
    if (captive == game->Settlers().end()) return Refuse(message, "No resident is currently held by an enemy faction.");
    ResourceInventory& stock = *game->Inventory;
    if (!stock.CanAfford(RescueWood, 0, RescueFood, 0, 0))
        return Refuse(message, "A rescue party needs {0} food and {1} wood.", RescueFood, RescueWood);

    stock.SpendUpTo(ResourceKind::Food, RescueFood);
    stock.SpendUpTo(ResourceKind::Wood, RescueWood);
    SettlerAgent& resident = **captive;
    const std::string name = resident.DisplayName(), faction = resident.CapturedByFactionName();
    resident.ReleaseFromCapture(game->Residents->ArrivalPlace(ColonyCenterOf(*game->World)), faction);
    rescues = CappedSum(rescues, 1);
    lastOutcome = name + " was rescued from " + faction + ".";
    Tell(name + " Rescued", Fill("A colony party brought {0} home from {1}. The rescue used {2} food and {3} wood.",
                                 name, faction, RescueFood, RescueWood));
    if (game->Quests) game->Quests->ReconcileProgress();
    game->RequestSave();
    message = lastOutcome;
    return true;
}

// ---- How it ends

bool RaiderIncursionSystem::Remove(const RaiderAgent& raider)
{
    const auto known = std::ranges::find_if(raiders, [&](const RaiderAgent* other) { return other == &raider; });
    if (known == raiders.end()) return false;
    raiders.erase(known);
    return raiders.empty();
}

void RaiderIncursionSystem::OnRaiderDefeated(const RaiderAgent& raider)
{
    if (Remove(raider)) return Resolve(isBreached);
    // Whoever fought it goes for the next one.
    for (SettlerAgent* resident : game->Settlers())
        if (resident && resident->WorkObject() == &raider.Object()) SendDefender(*resident);
}

void RaiderIncursionSystem::OnRaiderEscaped(const RaiderAgent& raider)
{
    if (Remove(raider)) Resolve(true);
}

void RaiderIncursionSystem::BeginRetreatAll()
{
    for (RaiderAgent* raider : raiders)
        if (raider) raider->BeginRetreat();
}

void RaiderIncursionSystem::Resolve(bool isLost)
{
    const std::string name = FactionName(currentFaction);
    if (isLost)
    {
        eventsLost = CappedSum(eventsLost, 1);
        // What was taken says more.
        const auto tells = [&](const char* word) { return lastOutcome.find(word) != std::string::npos; };
        if (!tells("captured") && !tells("escaped")) lastOutcome = name + " withdrew after breaching the colony.";
    }
    else
    {
        const FactionWays& ways = WaysOf(currentFaction);
        eventsRepelled = CappedSum(eventsRepelled, 1);
        if (game->Research) game->Research->AddInsight(ways.Insight);
        game->Inventory->Add(ResourceKind::Embers, ways.Embers, true);
        lastOutcome = Fill("{0} repelled. +{1} insight.", name, ways.Insight);
        game->Say(lastOutcome);
        Tell(name + " Repelled", "Residents and defenses held the line against an enemy faction incursion.");
    }
    isBreached = false;
    nextEventUnix = std::max(nextEventUnix, clock.Now() + MinimumCooldownSeconds);
    if (game->Quests) game->Quests->ReconcileProgress();
    game->RequestSave();
}
}
