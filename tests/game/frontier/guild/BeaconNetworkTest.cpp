#include "game/frontier/guild/BeaconNetworkSystem.h"

#include "game/save/SaveText.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/world/WorldGrid.h"
#include "tests/support/SmallColony.h"

#include <gtest/gtest.h>
#include <map>
#include <set>

namespace Vantreth
{
namespace
{
struct BeaconNetworkTest : testing::Test, SmallColony
{
    BeaconNetworkSystem& Beacon = Add<BeaconNetworkSystem>(Game.Beacon);
    VantrethSaveData Saved;
    std::string Message;

    BeaconNetworkTest()
    {
        Game.Chronicle = &Game.Object().Add<ColonyChronicleSystem>();
        Saved.HasBeaconGuild = true;
        Saved.BeaconGuildName = "Test Beacon";
        for (int kind = 0; kind < ResourceKindCount; ++kind) SetStock(ResourceKind(kind), 1000);
    }
    void Load() { Beacon.Configure(Game, Saved); }
    void Reload()
    {
        Beacon.Capture(Saved);
        Load();
    }
    int Stock(ResourceKind kind) const { return Game.Inventory->Get(kind); }
    void SetStock(ResourceKind kind, int amount) { Game.Inventory->Add(kind, amount - Stock(kind), false); }
    std::string LastTold() const
    {
        return Game.Chronicle->Entries().empty() ? "" : Game.Chronicle->Entries().back().Title;
    }
    std::string Calls() const
    {
        std::string calls;
        for (const GuildAidProfile& call : Beacon.AidRequests())
            calls += call.CampName + std::to_string(call.Amount) + " ";
        return calls;
    }
};
}

// ---- The guild and its beacon

TEST_F(BeaconNetworkTest, AGuildIsFoundedOnceAndRaisesItsBeacon)
{
    Saved = {};
    Load();
    EXPECT_FALSE(Beacon.HasGuild());
    EXPECT_EQ(Beacon.GuildName(), BeaconNetworkSystem::CreateGuildName(Game.World->Seed()));
    const auto needsGuild = [&](bool isDone) {
        EXPECT_FALSE(isDone);
        EXPECT_TRUE(Message.starts_with("Found a Beacon Guild before ")) << Message;
    };
    needsGuild(Beacon.TryRequestGuildAid(Message));
    needsGuild(Beacon.TryGuildRally(Message));
    needsGuild(Beacon.TryClaimGuildMobilization(Message));
    SetStock(ResourceKind::Wood, 19);
    EXPECT_FALSE(Beacon.TryGuildAction(Message));
    EXPECT_EQ(Message, "Founding a Beacon Guild needs 20 wood and 5 stone.");
    EXPECT_EQ(Stock(ResourceKind::Stone), 1000);
    SetStock(ResourceKind::Wood, 1020);
    EXPECT_TRUE(Beacon.TryGuildAction(Message));
    EXPECT_EQ(LastTold(), Beacon.GuildName() + " Founded");

    for (int i = 0; i < 9; ++i) EXPECT_TRUE(Beacon.TryGuildAction(Message));
    EXPECT_EQ(Message, "Contributed to the shared Beacon. 90/100.");
    // What exceeds the level is dropped here, but not when it was earned.
    Beacon.Capture(Saved);
    Saved.BeaconProgress = 97;
    Load();
    EXPECT_TRUE(Beacon.TryGuildAction(Message));
    EXPECT_EQ(Message, "Beacon level 2 completed. The guild earned 8 embers.");
    EXPECT_EQ(Beacon.BeaconProgress(), 0);
    EXPECT_EQ(Stock(ResourceKind::Embers), 1008);
    Beacon.Capture(Saved);
    Saved.BeaconProgress = 97;
    Load();
    EXPECT_TRUE(Beacon.TrySendGuildAid(0, Message)) << Message;
    EXPECT_EQ(Beacon.BeaconLevel(), 3);
    EXPECT_EQ(Beacon.BeaconProgress(), 2);
    EXPECT_EQ(Stock(ResourceKind::Embers), 1016);

    SetStock(ResourceKind::Stone, 3);
    EXPECT_FALSE(Beacon.TryGuildAction(Message));
    EXPECT_EQ(Message, "A Beacon contribution needs 10 wood and 4 stone.");
}

TEST(BeaconNetwork, NamesAndCountdownsRead)
{
    for (const int seed : {5, -5}) EXPECT_EQ(BeaconNetworkSystem::CreateGuildName(seed), "Northstar Beacon");
    constexpr std::pair<int, const char*> Countdowns[] = {
        {-7, "00m 00s"}, {249, "04m 09s"}, {3599, "59m 59s"}, {3600, "1h 00m"}, {7500, "2h 05m"}};
    for (const auto& [seconds, text] : Countdowns) EXPECT_EQ(BeaconNetworkSystem::FormatShortCountdown(seconds), text);
}

TEST(BeaconNetwork, ColoniesFromBeforeTheGuildBeginItsBoardsAnew)
{
    VantrethSaveData colony;
    colony.Version = 24;
    colony.GuildFavor = colony.GuildRallyContributions = colony.GuildMobilizationsClaimed = colony.CaravanCycle = 9;
    ApplyRulesForOldSaves(colony);
    EXPECT_EQ(colony.GuildFavor + colony.GuildRallyContributions + colony.GuildMobilizationsClaimed, 0);
    EXPECT_EQ(colony.CaravanCycle, 9);
}

// ---- Aid

TEST_F(BeaconNetworkTest, AnsweredCallsEarnFavourAndAStreak)
{
    Load();
    const GuildAidProfile wood = Beacon.AidRequests().at(0);
    SetStock(ResourceKind::Wood, wood.Amount - 1);
    EXPECT_FALSE(Beacon.TrySendGuildAid(0, Message));
    EXPECT_EQ(Message, "Sending aid needs " + std::to_string(wood.Amount) + " wood.");
    SetStock(ResourceKind::Wood, wood.Amount);
    EXPECT_TRUE(Beacon.TrySendGuildAid(0, Message));
    EXPECT_EQ(Message, std::string("Aid reached ") + wood.CampName + ". +" + std::to_string(wood.Amount + 7) +
                           " favour, +5 Beacon progress.");
    EXPECT_EQ(Stock(ResourceKind::Wood), 0);
    EXPECT_EQ(LastTold(), "A Signal Answered");
    Reload();
    EXPECT_FALSE(Beacon.TrySendGuildAid(0, Message));
    EXPECT_EQ(Message, "Your colony already answered that call.");
    EXPECT_TRUE(Beacon.TrySendGuildAid(1, Message));
    EXPECT_EQ(Stock(ResourceKind::Embers), 1000);
    EXPECT_TRUE(Beacon.TrySendGuildAid(2, Message));
    EXPECT_TRUE(Message.ends_with("+5 Beacon progress, and +2 embers for the aid streak.")) << Message;
    EXPECT_EQ(Stock(ResourceKind::Embers), 1002);
    EXPECT_FALSE(Beacon.TrySendGuildAid(3, Message));
    EXPECT_EQ(Beacon.GuildAidContributions(), 3);
}

TEST_F(BeaconNetworkTest, TheBoardKeepsItsHoursAndItsCalls)
{
    Load();
    const std::string first = Calls();
    EXPECT_TRUE(Beacon.TrySendGuildAid(1, Message));
    Reload();
    EXPECT_EQ(Calls(), first);
    const std::int64_t planned = Saved.GuildAidNextRefreshUnix;

    Clock.SkipUtc(10 * 3600);
    Beacon.RefreshGuildAidIfDue();
    EXPECT_NE(Calls(), first);
    EXPECT_FALSE(Beacon.IsAidSent(1));
    Reload();
    EXPECT_EQ(Saved.GuildAidCycle, 120);
    EXPECT_EQ((Saved.GuildAidNextRefreshUnix - planned) % 300, 0);
    Clock.SkipUtc(100 * 86'400);
    Reload();
    Reload();
    EXPECT_EQ(Saved.GuildAidCycle, 1120);

    for (Saved.GuildAidCycle = 0; Saved.GuildAidCycle < 50; ++Saved.GuildAidCycle)
    {
        Load();
        std::set<std::string> camps;
        for (const GuildAidProfile& call : Beacon.AidRequests()) camps.insert(call.CampName);
        EXPECT_EQ(camps.size(), 3u);
    }
}

TEST_F(BeaconNetworkTest, FavourBringsMoreSupplies)
{
    struct
    {
        int Favor, Wood, Stone, Food;
    } const cases[] = {{59, 10, 5, 3}, {60, 13, 7, 4}, {500, 19, 11, 6}};
    for (const auto& [favor, wood, stone, food] : cases)
    {
        for (const ResourceKind kind : {ResourceKind::Wood, ResourceKind::Stone, ResourceKind::Food}) SetStock(kind, 0);
        Saved.GuildFavor = favor;
        Load();
        EXPECT_TRUE(Beacon.TryRequestGuildAid(Message)) << Message;
        EXPECT_EQ(Stock(ResourceKind::Wood), wood);
        EXPECT_EQ(Stock(ResourceKind::Stone), stone);
        EXPECT_EQ(Stock(ResourceKind::Food), food);
    }
    Clock.SkipUtc(239);
    EXPECT_FALSE(Beacon.TryRequestGuildAid(Message));
    EXPECT_EQ(Message, "The network can answer again in 00m 01s.");
    Clock.SkipUtc(1);
    EXPECT_TRUE(Beacon.TryRequestGuildAid(Message));
}

// ---- The rally hunt

TEST_F(BeaconNetworkTest, ARallyIsStruckWonAndRewardedOnce)
{
    SettlerAgent& ada = AddResident("Ada", {30, 0, 30});
    const int experience = ada.Experience();
    SetStock(ResourceKind::Iron, 0);
    // The reward will raise the beacon's level, and no beast may rise again with it.
    Saved.BeaconProgress = 95;
    Load();
    EXPECT_EQ(Beacon.ColonyPower(), 12);
    EXPECT_TRUE(Beacon.TryGuildRally(Message));
    EXPECT_EQ(Message, "Rally strike dealt 30 damage to " + Beacon.GuildRallyName() + ". 30/800 shared damage.");
    EXPECT_EQ(ada.Experience(), experience + 5);
    Clock.SkipUtc(44);
    EXPECT_FALSE(Beacon.TryGuildRally(Message));
    EXPECT_EQ(Message, "The rally party regroups for 1s.");

    SetStock(ResourceKind::Iron, 1000);
    for (int i = 0; i < 6; ++i)
    {
        EXPECT_FALSE(Beacon.GuildRallyComplete());
        Clock.SkipUtc(45);
        EXPECT_TRUE(Beacon.TryGuildRally(Message)) << Message;
    }
    EXPECT_EQ(Beacon.GuildRallyDamage(), 800);
    const std::string beast = Beacon.GuildRallyName();
    EXPECT_EQ(Message, "The rally defeated " + beast + "! Tap again to claim the guild reward.");
    EXPECT_TRUE(Beacon.TryGuildRally(Message));
    EXPECT_EQ(Message, "Guild rally reward claimed: 12 embers, 4 iron, 18 food, 20 favour, and 10 Beacon progress.");
    EXPECT_EQ(Stock(ResourceKind::Iron), 1004);
    EXPECT_EQ(Beacon.BeaconLevel(), 2);
    EXPECT_EQ(Game.Chronicle->Entries().back().Detail,
              "The colony joined 7 rally strikes and helped the Beacon Guild secure the frontier.");
    Reload();
    EXPECT_FALSE(Beacon.TryGuildRally(Message));
    EXPECT_EQ(Message, beast + " is defeated. A new guild hunt begins in " + Beacon.GuildRallyCountdown() + ".");

    // One hunt later, however long it took, and a whole one from now.
    Clock.SkipUtc(86'400);
    Beacon.RefreshGuildRallyIfDue();
    EXPECT_EQ(Beacon.GuildRallyCountdown(), "15m 00s");
    EXPECT_EQ(Beacon.GuildRallyDamage(), 0);
    Reload();
    EXPECT_EQ(Saved.GuildRallyCycle, 1);
    EXPECT_TRUE(Beacon.TryGuildRally(Message));
}

TEST_F(BeaconNetworkTest, AMightyColonyWinsItsHuntAtEveryLevel)
{
    Saved.BeaconLevel = 40;
    Load();
    for (int strikes = 0; strikes < 19 && !Beacon.GuildRallyComplete(); ++strikes)
    {
        EXPECT_TRUE(Beacon.TryGuildRally(Message)) << Message;
        Clock.SkipUtc(45);
    }
    EXPECT_TRUE(Beacon.GuildRallyComplete()) << Beacon.GuildRallyDamage();
}

// ---- The shared endeavour

TEST_F(BeaconNetworkTest, EndeavoursGrowWithTheBeaconUntilItsEighthLevel)
{
    const std::map<std::string, int> targets = {
        {"Timber Relief", 110}, {"Stoneward Repairs", 84}, {"Frontier Provisioning", 11}, {"Answer the Beacons", 6}};
    for (const int level : {8, 30})
        for (Saved.GuildMobilizationCycle = 0; Saved.GuildMobilizationCycle < 4; ++Saved.GuildMobilizationCycle)
        {
            Saved.BeaconLevel = level;
            Load();
            EXPECT_EQ(Beacon.GuildMobilizationTarget(), targets.at(Beacon.GuildMobilizationName())) << level;
        }
}

TEST_F(BeaconNetworkTest, OnlyWorkDoneMeanwhileCountsForAnEndeavour)
{
    const std::map<std::string, int> targets = {
        {"Timber Relief", 40}, {"Stoneward Repairs", 28}, {"Frontier Provisioning", 4}, {"Answer the Beacons", 2}};
    Game.WoodGatheredLifetime = Game.StoneGatheredLifetime = Game.WildlifeDefeatedLifetime = 500;
    std::set<std::string> names;
    for (Saved.GuildMobilizationCycle = 0; Saved.GuildMobilizationCycle < 4; ++Saved.GuildMobilizationCycle)
    {
        Load();
        EXPECT_EQ(Beacon.GuildMobilizationProgress(), 0);
        EXPECT_EQ(Beacon.GuildMobilizationTarget(), targets.at(Beacon.GuildMobilizationName()));
        names.insert(Beacon.GuildMobilizationName());
    }
    EXPECT_EQ(names.size(), 4u);

    for (Saved.GuildMobilizationCycle = 0; Beacon.GuildMobilizationName() != "Timber Relief"; Load())
        ++Saved.GuildMobilizationCycle;
    Game.WoodGatheredLifetime += 39;
    EXPECT_FALSE(Beacon.TryClaimGuildMobilization(Message));
    EXPECT_EQ(Message, "Timber Relief: 39/40. Gather wood through normal colony work.");
    Game.WoodGatheredLifetime += 5;
    Reload();
    EXPECT_TRUE(Beacon.TryClaimGuildMobilization(Message));
    EXPECT_EQ(Message, "Guild endeavour claimed: +8 embers, +15 favour, and +8 Beacon progress.");
    EXPECT_EQ(LastTold(), "The Colony Pulled Together");
    EXPECT_TRUE(Game.Chronicle->Entries().back().Detail.ends_with(". 1 shared endeavour claimed."));
    EXPECT_FALSE(Beacon.TryClaimGuildMobilization(Message));
    EXPECT_EQ(Message, "This guild endeavour is complete. A new one begins in 12m 00s.");

    Reload();
    const int cycle = Saved.GuildMobilizationCycle;
    Clock.SkipUtc(7200);
    Load();
    EXPECT_EQ(Beacon.GuildMobilizationCountdown(), "12m 00s");
    EXPECT_FALSE(Beacon.GuildMobilizationRewardClaimed());
    Reload();
    EXPECT_EQ(Saved.GuildMobilizationCycle, cycle + 10);
}
}
