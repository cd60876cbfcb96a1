#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "game/frontier/guild/BeaconNetworkSystem.h"
#include "tests/support/FullColonyMaker.h"

#include <algorithm>

// Animals around the town, raiders at its wall, and all who trade, help and visit.
namespace Vantreth
{
namespace
{
constexpr int On(TerrainKind terrain) { return 1 << static_cast<int>(terrain); }
constexpr int Meadow = On(TerrainKind::Grass);
constexpr int Wood = On(TerrainKind::Forest);

struct Herd
{
    WildlifeKind Kind;
    const char* Name;
    int InPeace;
    // Predators have come as well.
    int InRaid;
    float Health;
    int Food;
    int Habitat;
};
constexpr Herd Herds[] = {
    {WildlifeKind::Chicken, "chicken", 38, 34, 28, 4, Meadow | On(TerrainKind::Fertile)},
    {WildlifeKind::Rabbit, "rabbit", 22, 19, 22, 3, Meadow | Wood | On(TerrainKind::Fertile)},
    {WildlifeKind::Deer, "deer", 15, 12, 62, 10, Meadow | Wood},
    {WildlifeKind::Tiger, "tiger", 0, 5, 125, 14, Meadow | Wood | On(TerrainKind::Rock) | On(TerrainKind::Ruins)},
    {WildlifeKind::Boar, "boar", 0, 5, 82, 11, Meadow | Wood | On(TerrainKind::Ruins)},
};

constexpr int RaiderCount = 6;
constexpr float RaiderHealth = 150;

}

void FullColonyMaker::ReleaseAnimals(bool isRaid)
{
    SeededRandom random = Numbers(9);
    std::vector<GridPosition> wild = OpenTiles(WallRadius + 1, SecuredRadius);
    int serial = 0;
    for (const Herd& herd : Herds)
    {
        std::vector<GridPosition> suitable = wild;
        std::erase_if(suitable, [&](GridPosition tile) { return !(herd.Habitat & On(TerrainAt(tile))); });
        const int count = isRaid ? herd.InRaid : herd.InPeace;
        for (int i = 0; i < count; ++i)
        {
            const GridPosition tile = Draw(suitable, random);
            const Vector3 place = StandingPosition(tile);
            const int appearance = random.Next(10'000, 2'147'483'647);
            const std::string id = Fill("{0}_{1}_{2}", herd.Name, appearance, serial++);
            const float health = i % 5 == 4 ? herd.Health * random.Range(0.3f, 0.9f) : herd.Health;
            Record.Wildlife.push_back({id, herd.Kind, appearance, place.x, place.y, place.z, health});
            std::erase(wild, tile);
            if (i > 0 || IsHostile(herd.Kind)) continue;

            // One of each kind of prey has just been hunted.
            const Vector3 spot = StandingPosition(Draw(suitable, random));
            Record.WildlifeCarcasses.push_back({"game_" + id + "0", herd.Kind, appearance, spot.x, spot.y, spot.z,
                                                herd.Food, Utc - random.Next(20, 600)});
        }
    }
    Record.FrontierIncursionsStarted = 31;
    Record.FrontierPressure = 64;
    Record.FrontierNextIncursionUnix = Utc + 420;
}

void FullColonyMaker::RememberRaids()
{
    Record.RaiderEventsStarted = Record.RaiderFactionCycle = 11;
    Record.RaiderEventsRepelled = 8;
    Record.RaiderEventsLost = 3;
    Record.RaiderSuppliesStolen = 74;
    Record.RaiderCaptures = Record.RaiderRescues = 2;
    Record.RaiderNextEventUnix = Utc + 640;
    Record.RaiderLastOutcome = "Iron Dominion repelled. +12 insight.";
}

// On their last steps to the western gate.
void FullColonyMaker::SendRaiders()
{
    Record.RaiderEventsStarted = Record.RaiderFactionCycle = 12;
    Record.RaiderLastOutcome = Fill("Iron Dominion entered the colony with {0} attackers.", RaiderCount);

    std::vector<GridPosition> beyond = OpenTiles(WallRadius + 6, WallRadius + 8);
    std::ranges::stable_sort(beyond, {}, [](GridPosition tile) {
        const int dx = tile.X - (SeededWorld::Center - WallRadius), dz = tile.Z - SeededWorld::Center;
        return dx * dx + dz * dz;
    });
    for (int i = 0; i < RaiderCount; ++i)
    {
        const int appearance = static_cast<int>(71u * i + 97u * Record.Seed + 401u * 11 + 1009u * 3);
        const Vector3 place = StandingPosition(beyond[i]);
        Record.Raiders.push_back({Fill("raider_irondominion_{0}", appearance), RaiderFactionKind::IronDominion,
                                  appearance, place.x, place.y, place.z, RaiderHealth - 9 * static_cast<float>(i),
                                  false});
    }
}

void FullColonyMaker::JoinGuild()
{
    Record.HasBeaconGuild = true;
    Record.BeaconGuildName = BeaconNetworkSystem::CreateGuildName(Record.Seed);
    Record.BeaconLevel = 9;
    Record.BeaconProgress = 45;
    Record.LastRaidDefenseMessage = "Player raids retired in v59.";

    Record.GuildAidCycle = 5210;
    Record.GuildAidFulfilledMask = 0b010;
    Record.GuildFavor = 940;
    Record.GuildAidContributions = 58;
    Record.GuildAidNextRefreshUnix = Utc + 130;
    Record.GuildAidRequestReadyUnix = Utc - 60;

    Record.GuildRallyCycle = 87;
    Record.GuildRallyDamage = 1120;
    Record.GuildRallyContributions = 240;
    Record.GuildRallyEndsUnix = Utc + 510;
    Record.GuildRallyLastStrikeUnix = Utc - 30;

    // The kind of an endeavour follows from its number; each asks for another amount at this level.
    Record.GuildMobilizationCycle = 1904;
    Record.GuildMobilizationKind = static_cast<int>(Absolute(Record.Seed + 13 * Record.GuildMobilizationCycle) % 4);
    constexpr int targets[] = {120, 92, 12, 6};
    const int counters[] = {Record.WoodGatheredLifetime, Record.StoneGatheredLifetime, Record.WildlifeDefeatedLifetime,
                            Record.GuildAidContributions};
    Record.GuildMobilizationTarget = targets[Record.GuildMobilizationKind];
    Record.GuildMobilizationStartValue = counters[Record.GuildMobilizationKind] - 2;
    Record.GuildMobilizationEndsUnix = Utc + 300;
    Record.GuildMobilizationsClaimed = 43;
}

void FullColonyMaker::OpenGate()
{
    const SettlerSaveData visitor = NextVisitor();
    Record.HasActiveVisitor = true;
    Record.VisitorName = visitor.DisplayName;
    Record.VisitorAppearanceSeed = visitor.AppearanceSeed;
    Record.VisitorSpecialty = Vantreth::VisitorSpecialty(Absolute(visitor.AppearanceSeed) % 6);
    Record.VisitorTrust = 48;
    Record.VisitorArrivedUnix = Utc - 5400;
    Record.VisitorExpiresUnix = Record.VisitorArrivedUnix + 86'400;

    Record.CaravanCycle = 5230;
    Record.CaravanNextRefreshUnix = Utc + 210;
    Record.CaravanPurchasedMask = 0b001;
    Record.CaravanReputation = Record.CaravanTradesCompleted = 66;
}
}
