#include "game/frontier/raiders/RaiderIncursionSystem.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingSystem.h"
#include "game/economy/ResearchSystem.h"
#include "game/frontier/FrontierWalker.h"
#include "game/frontier/raiders/RaiderAgent.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/ColonyProgression.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/sound/VantrethAudio.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"

namespace Vantreth
{
namespace
{
constexpr int MinimumCompletedBuildings = 3;
constexpr int FirstEventDelaySeconds = 300;
constexpr int WarningWindowSeconds = 75;
constexpr int LongestCooldownSeconds = 960;
constexpr int CooldownForEachStep = 45;
constexpr int ActiveThreatScheduleFloorSeconds = 240;
// Predators come after 90 seconds. Nobody could read both warnings at once, nor fight both attacks.
constexpr int ReturnGraceSeconds = 180;
constexpr int SecondsToNextTry = 90;

constexpr int MostRaiders = 6;
constexpr int HighestTier = 3;
constexpr int BuildingsForEachStep = 5;
constexpr float SpawnHeight = 0.08f;
constexpr int NearestRing = 6;

constexpr const char* Untested = "No enemy faction has tested the colony yet.";

// ---- Where raiders come from: one side of the colony after the other

const WorldTile* FindTileOnRing(const WorldGrid& world, int radius, int side, int index)
{
    const GridPosition center = ColonyCenterOf(world);
    const int length = 2 * radius + 1;
    for (int attempt = 0; attempt < length; ++attempt)
    {
        const int along = (3 * index + attempt) % length - radius;
        const int across = side % 2 == 0 ? -radius : radius;
        const GridPosition tile = side < 2 ? GridPosition{center.X + across, center.Z + along}
                                           : GridPosition{center.X + along, center.Z + across};
        if (CanComeFrom(world, tile)) return world.GetTile(tile);
    }
    return nullptr;
}

// Never inside the town; none only on a map without free land.
const WorldTile* FindSpawnTile(const VantrethGame& game, int index, int side)
{
    const WorldGrid& world = *game.World;
    const int town = game.Buildings->AutomaticRegrowthProtectionRadius(ColonyCenterOf(world), world.BaseRadius(),
                                                                       WorldGrid::MaxUnlockRadius);
    const int first = std::clamp(std::max(town + 2, world.UnlockRadius() + 1), NearestRing,
                                 std::max(WorldGrid::MaxUnlockRadius - 1, NearestRing));
    for (int i = 0; i <= WorldGrid::MaxUnlockRadius; ++i)
    {
        // The rings next to the first one by turns: one out, one in, two out, two in.
        const int radius = i % 2 == 1 ? first + (i + 1) / 2 : first - i / 2;
        if (radius <= town || radius >= world.Size() / 2) continue;
        if (const WorldTile* tile = FindTileOnRing(world, radius, side, index)) return tile;
    }
    return FindFarthestLand(world);
}
}

// ---- Loading and saving

void RaiderIncursionSystem::Configure(VantrethGame& owner, const VantrethSaveData& loaded)
{
    game = &owner;
    raiderRoot = &SceneObject::Create("Enemy Faction Raiders", &Object());
    // No wait is longer than that, even where the device's clock was set back.
    nextEventUnix = std::clamp<std::int64_t>(loaded.RaiderNextEventUnix, 0, clock.Now() + LongestCooldownSeconds);
    eventsStarted = std::max(loaded.RaiderEventsStarted, 0);
    eventsRepelled = std::max(loaded.RaiderEventsRepelled, 0);
    eventsLost = std::max(loaded.RaiderEventsLost, 0);
    suppliesStolen = std::max(loaded.RaiderSuppliesStolen, 0);
    captures = std::max(loaded.RaiderCaptures, 0);
    rescues = std::max(loaded.RaiderRescues, 0);
    factionCycle = std::max(loaded.RaiderFactionCycle, 0);
    lastOutcome = IsBlank(loaded.RaiderLastOutcome) ? Untested : loaded.RaiderLastOutcome;

    if (IsEligible())
    {
        for (const RaiderSaveData& raider : loaded.Raiders)
        {
            // Nobody finds back from beyond the map.
            if (!(raider.Health > 0) || !game->World->GetTile(WorldGrid::WorldToGrid({raider.X, raider.Y, raider.Z})))
                continue;
            isBreached |= raider.IsRetreating;
            Spawn(raider);
        }
    }
    else if (!loaded.Raiders.empty())
    {
        nextEventUnix = 0;
        lastOutcome = "Enemy faction tracks withdrew while the young colony established its defenses.";
    }

    EnsureSchedule();
    std::string answer;
    if (!raiders.empty()) RallyResidents(answer);
    OnPlayerReturned(SecondsToEvent() == 0 ? ReturnGraceSeconds : game->OfflineElapsedSeconds);
}

void RaiderIncursionSystem::Capture(VantrethSaveData& record) const
{
    record.RaiderNextEventUnix = NextEventUnix();
    record.RaiderEventsStarted = eventsStarted;
    record.RaiderEventsRepelled = eventsRepelled;
    record.RaiderEventsLost = eventsLost;
    record.RaiderSuppliesStolen = suppliesStolen;
    record.RaiderCaptures = captures;
    record.RaiderRescues = rescues;
    record.RaiderFactionCycle = factionCycle;
    record.RaiderLastOutcome = lastOutcome;
    record.Raiders.clear();
    for (const RaiderAgent* raider : raiders)
        if (raider && !raider->IsDefeated) record.Raiders.push_back(raider->Capture());
}

RaiderAgent& RaiderIncursionSystem::Spawn(const RaiderSaveData& raider)
{
    currentFaction = raider.Faction;
    SceneObject& object = SceneObject::Create("Faction Raider", raiderRoot.Get());
    object.SetPosition({raider.X, raider.Y, raider.Z});
    RaiderAgent& agent = object.Add<RaiderAgent>();
    agent.Configure(*game, *this, raider);
    raiders.emplace_back(&agent);
    return agent;
}

// ---- How things stand

bool RaiderIncursionSystem::IsEligible() const
{
    return game && game->World && game->Buildings &&
           ColonyProgression::CurrentStage(game) >= ColonyProgression::GrowingColonyStage &&
           game->Buildings->CompletedBuildingCount() >= MinimumCompletedBuildings;
}

int RaiderIncursionSystem::ActiveCount() const
{
    return static_cast<int>(
        std::ranges::count_if(raiders, [](const RaiderAgent* raider) { return raider && !raider->IsDefeated; }));
}

int RaiderIncursionSystem::CaptiveCount() const
{
    if (!game) return 0;
    return static_cast<int>(std::ranges::count_if(
        game->Settlers(), [](const SettlerAgent* resident) { return resident && resident->IsCaptured(); }));
}

std::int64_t RaiderIncursionSystem::SecondsToEvent() const
{
    return std::max<std::int64_t>(CappedTimeDifference(nextEventUnix, clock.Now()), 0);
}

bool RaiderIncursionSystem::HasWarning() const
{
    return nextEventUnix > 0 && SecondsToEvent() <= WarningWindowSeconds && !HasActiveThreat() && IsEligible();
}

int RaiderIncursionSystem::DefenseScore() const
{
    if (!game) return 0;
    std::int64_t score = game->Buildings ? game->Buildings->DefenseEffectivenessScore() : 0;
    for (const SettlerAgent* resident : game->Settlers())
    {
        if (!resident || resident->IsOnExpedition()) continue;
        score += 8 + std::int64_t{6} * resident->Record.GuardianRank;
        if (resident->HasHuntingBow()) score += 5;
        if (resident->HasIronSword()) score += 7;
        if (resident->HasPaddedArmor()) score += 4;
    }
    return CappedSum(score, game->Research ? game->Research->RaidPowerBonus() : 0);
}

std::string RaiderIncursionSystem::StatusName() const
{
    if (HasActiveThreat()) return ToUpper(FactionName(currentFaction)) + " ATTACK";
    if (CaptiveCount() > 0) return "RESCUE NEEDED";
    return HasWarning() ? "FACTION TRACKS FOUND" : "PERIMETER CALM";
}

std::string RaiderIncursionSystem::Countdown() const
{
    const int attackers = ActiveCount();
    if (attackers > 0) return Fill("{0} attacker{0:|s} remain{0:s|}", attackers);
    if (!IsEligible()) return "none before the colony has grown";
    const std::int64_t seconds = SecondsToEvent(), minutes = seconds / 60;
    return minutes >= 60 ? Fill("{0}h {1:00}m", minutes / 60, minutes % 60)
                         : Fill("{0:00}m {1:00}s", minutes, seconds % 60);
}

void RaiderIncursionSystem::Tell(const std::string& title, const std::string& detail) const
{
    if (game->Chronicle) game->Chronicle->Record(title, detail, ChronicleCategory::Frontier, true);
}

// ---- The schedule

void RaiderIncursionSystem::EnsureSchedule()
{
    if (nextEventUnix > 0 || !IsEligible()) return;
    nextEventUnix = clock.Now() + FirstEventDelaySeconds;
    game->RequestSave();
}

void RaiderIncursionSystem::OnPlayerReturned(std::int64_t secondsAway)
{
    if (nextEventUnix == 0 || !raiders.empty() || !IsEligible()) return;
    // Nobody gains more time than it took, or a nap now and then would keep raiders away for good.
    const std::int64_t grace = std::min<std::int64_t>(secondsAway, ReturnGraceSeconds);
    nextEventUnix = std::max(nextEventUnix, clock.Now() + grace);
}

void RaiderIncursionSystem::OnUpdate()
{
    if (!game) return;
    if (const std::int64_t away = clock.Follow()) OnPlayerReturned(away);
    if (ApproximatelyEqual(Time::Scale(), 0) || Time::Unscaled() < nextCheck) return;
    nextCheck = Time::Unscaled() + 1;
    EnsureSchedule();
    if (!IsEligible()) return;
    if (!HasActiveThreat())
    {
        if (SecondsToEvent() == 0) Start();
        return;
    }
    const std::int64_t soonest = clock.Now() + ActiveThreatScheduleFloorSeconds;
    if (nextEventUnix >= soonest) return;
    nextEventUnix = soonest;
    game->RequestSave();
}

int RaiderIncursionSystem::TerritoryTier() const { return (game->World->UnlockRadius() - 7) / 3; }

// Stronger factions join in with the raids that were, or with the land.
RaiderFactionKind RaiderIncursionSystem::ChooseFaction() const
{
    const int tier = std::clamp(std::max(TerritoryTier(), eventsStarted / 2), 0, HighestTier);
    return static_cast<RaiderFactionKind>(factionCycle % (tier + 1));
}

void RaiderIncursionSystem::Start()
{
    currentFaction = ChooseFaction();
    const std::string name = FactionName(currentFaction);
    const int strength = FactionStrength(currentFaction);
    // What protects the colony draws nobody.
    const int buildings = static_cast<int>(std::ranges::count_if(
        game->Buildings->Buildings(), [](const auto& building) { return !BuildingSystem::IsDefense(building->Kind); }));
    const int escalation = std::max({0, TerritoryTier(), buildings / BuildingsForEachStep});
    const int elite = currentFaction == RaiderFactionKind::IronDominion ? 1 : 0;
    const int wanted = std::min(escalation / 2 + 1 + elite, MostRaiders);

    int count = 0;
    for (int i = 0; i < wanted; ++i)
    {
        const int side = static_cast<int>((std::int64_t{i} + factionCycle) % 4);
        const WorldTile* tile = FindSpawnTile(*game, i, side);
        if (!tile) continue;
        RaiderSaveData raider;
        raider.Faction = currentFaction;
        // Seeds wrap around.
        raider.AppearanceSeed = static_cast<int>(
            71u * static_cast<unsigned>(i) + 97u * static_cast<unsigned>(game->World->Seed()) +
            401u * static_cast<unsigned>(eventsStarted) + 1009u * static_cast<unsigned>(currentFaction));
        const Vector3 place = tile->Object().Position();
        raider.X = place.x;
        raider.Y = place.y + SpawnHeight;
        raider.Z = place.z;
        Spawn(raider);
        ++count;
    }
    if (count == 0)
    {
        nextEventUnix = clock.Now() + SecondsToNextTry;
        lastOutcome = name + " tracks faded beyond the frontier.";
        game->RequestSave();
        return;
    }

    isBreached = false;
    eventsStarted = CappedSum(eventsStarted, 1);
    factionCycle = CappedSum(factionCycle, 1);
    nextEventUnix =
        clock.Now() + std::max(MinimumCooldownSeconds, LongestCooldownSeconds - CooldownForEachStep * escalation);
    const int hits = game->Buildings->ApplyFrontierDamage(strength, std::max(1, count / 2));
    lastOutcome = Fill("{0} entered the colony with {1} attacker{1:|s}.", name, count);
    std::string toast = name + " attack! " + FactionTactics(currentFaction);
    if (hits > 0) toast += Fill(" {0} defense{0:|s} took damage.", hits);
    game->Say(toast);
    if (game->Audio) game->Audio->PlayCombat();
    std::string answer;
    RallyResidents(answer);
    Tell(name + " Sighted",
         Fill("{0} attacker{0:|s} crossed the perimeter. {1}", count, FactionTactics(currentFaction)));
    game->RequestSave();
}
}
