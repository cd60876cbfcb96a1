#include "engine/draw/Camera.h"
#include "game/camera/VantrethCameraController.h"
#include "game/frontier/guild/BeaconNetworkSystem.h"
#include "game/frontier/guild/TradeCaravanSystem.h"
#include "game/frontier/raiders/RaiderAgent.h"
#include "game/frontier/raiders/RaiderIncursionSystem.h"
#include "game/frontier/wildlife/FrontierThreatSystem.h"
#include "game/hud/shell/HudOverlay.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/society/ColonyAlertSystem.h"
#include "tests/support/PlayedPages.h"
#include "tests/support/StillAnimals.h"

#include <gtest/gtest.h>

// The pages of what lies beyond the border: predators, the guild with its aid board, raiders and the merchant.
namespace Vantreth
{
namespace
{
struct FrontierPagesTest : testing::Test, PlayedPages
{
    FrontierPagesTest()
    {
        Record.NextColonyEventUnix = Clock.UtcSeconds() + 100'000;
        Record.FrontierNextIncursionUnix = Clock.UtcSeconds() + 10'000;
        Record.RaiderNextEventUnix = Clock.UtcSeconds() + 10'000;
        Record.HasBeaconGuild = true;
        Record.BeaconGuildName = "Amber Lantern";
    }
    VantrethHud& OpenHud()
    {
        Settle();
        Welcome("Mira", {28, 30});
        return PlayedPages::OpenHud();
    }
    void SetAllStocks(int amount)
    {
        for (int kind = 0; kind < ResourceKindCount; ++kind) SetStock(static_cast<ResourceKind>(kind), amount);
        Play(0.3);
    }
};

TEST_F(FrontierPagesTest, BeforeAnAttackTheColonyHearsWhatItLacks)
{
    for (int i = 0; i < 7; ++i) Build(BuildingKind::Shelter, {24 + 2 * i, 26});
    Record.UnlockRadius = 13;
    Record.FrontierNextIncursionUnix = Record.RaiderNextEventUnix = Clock.UtcSeconds() + 50;
    VantrethHud& hud = OpenHud();
    StillWildlife(*Game);
    const auto warnings = [&] {
        Game->Alerts->RefreshNow();
        std::string details;
        for (const ColonyAlertEntry& alert : Game->Alerts->Alerts())
            if (alert.Key.ends_with("_warning")) details += alert.Detail;
        return details;
    };
    EXPECT_NE(warnings().find("Build defenses and ready residents."), std::string::npos) << warnings();
    EXPECT_NE(warnings().find("Prepare residents and build defenses."), std::string::npos);
    hud.OpenFrontier();
    Play(0.3);
    EXPECT_TRUE(Sees("REPAIR ALL\nNo defenses yet"));

    BuildingSaveData wall;
    wall.Kind = BuildingKind::WoodenWall;
    wall.X = wall.Z = 30;
    Game->Buildings->Restore(wall, Record.Version)->SetCondition(50);
    EXPECT_NE(warnings().find("Repair defenses and ready residents."), std::string::npos);
    EXPECT_NE(warnings().find("Prepare residents and repair defenses."), std::string::npos);
}

TEST_F(FrontierPagesTest, DefensesAreMendedAndPredatorsMetFromTheFrontierWatch)
{
    Build(BuildingKind::WoodenWall, {26, 26});
    VantrethHud& hud = OpenHud();
    Building(0).SetCondition(50);
    StillWildlife(*Game);
    SetAllStocks(0);
    hud.OpenFrontier();
    Play(0.3);
    EXPECT_TRUE(Sees("RALLY RESIDENTS\nNo active threat"));
    EXPECT_THROW(Press("RALLY RESIDENTS"), std::exception);
    EXPECT_TRUE(Sees("Repairs needed 1"));
    Touch("REPAIR ALL  1\n");
    EXPECT_FALSE(hud.IsAnyPageOpen()) << "also after a refusal";
    EXPECT_EQ(Game->Buildings->DamagedDefenseCount(), 1);

    SetAllStocks(100);
    hud.OpenFrontier();
    Touch("REPAIR ALL  1\n");
    EXPECT_EQ(Game->Buildings->DamagedDefenseCount(), 0);

    hud.OpenFrontier();
    Play(0.3);
    EXPECT_TRUE(Sees("PERIMETER READY\nFull condition"));
    Touch("BUILD DEFENSES");
    EXPECT_FALSE(hud.IsOpen(HudOverlay::Frontier));
    EXPECT_TRUE(hud.IsOpen(HudOverlay::BuildingMenu));
    hud.Close(HudOverlay::BuildingMenu);

    // The button for new land leads here while it is urgent.
    PutAnimal(*Game, WildlifeKind::Tiger, Game->World->GetStandingPosition({36, 36}));
    Play(0.5);
    Touch("FRONTIER ALERT\n1 predator inside");
    EXPECT_TRUE(Sees("PREDATORS INSIDE"));
    Touch("RALLY RESIDENTS\nDefend against 1 predator");
    EXPECT_NE(said.find("rallied to defend the colony."), std::string::npos) << said;
    EXPECT_FALSE(hud.IsAnyPageOpen());
}

TEST_F(FrontierPagesTest, AGuildIsFoundedAndHuntsTogether)
{
    Record.HasBeaconGuild = false;
    VantrethHud& hud = OpenHud();
    BeaconNetworkSystem& guild = *Game->Beacon;
    SetAllStocks(100);
    hud.OpenBeacon();
    Play(0.3);
    EXPECT_TRUE(Sees("UNCLAIMED BEACON"));
    EXPECT_THROW(Press("RALLY HUNT"), std::exception);
    EXPECT_THROW(Press("GUILD AID\nGuild required"), std::exception);
    Touch("FOUND GUILD");
    EXPECT_TRUE(guild.HasGuild());
    EXPECT_FALSE(hud.IsAnyPageOpen());

    // The button that leads here has appeared with the guild.
    Touch("BEACON\nGuild & threats");
    EXPECT_TRUE(Sees(guild.GuildName()));
    const std::string health = "/" + std::to_string(guild.GuildRallyTarget());
    Touch("\n0" + health);
    EXPECT_TRUE(hud.IsOpen(HudOverlay::Beacon));
    EXPECT_TRUE(Sees("WAIT 4"));
    while (!guild.GuildRallyComplete())
    {
        Clock.SkipUtc(45);
        Play(0.3);
        Touch(health);
    }
    Touch("CLAIM RALLY\nReward ready");
    EXPECT_TRUE(Sees("RALLY WON\n"));
    EXPECT_THROW(Press("RALLY WON"), std::exception);

    // In peace defenses are built, and there is nobody to rally against.
    Touch("BUILD DEFENSES");
    EXPECT_TRUE(hud.IsOpen(HudOverlay::BuildingMenu));
}

TEST_F(FrontierPagesTest, CallsForHelpAreAnsweredAndComeAnew)
{
    VantrethHud& hud = OpenHud();
    BeaconNetworkSystem& guild = *Game->Beacon;
    // It has been a while since anybody looked at the board.
    Clock.SkipUtc(3600);
    Play(0.5);
    SetAllStocks(0);
    Touch("BEACON\n");
    Touch("GUILD AID\n0 sent");
    EXPECT_FALSE(hud.IsOpen(HudOverlay::Beacon));
    ASSERT_TRUE(hud.IsOpen(HudOverlay::GuildAid));
    EXPECT_TRUE(Sees("new calls in 0"));
    EXPECT_FALSE(Sees("Help neighbours"));
    const GuildAidProfile call = guild.AidRequests().front();
    SetStock(call.Kind, call.Amount);
    Play(0.3);
    Touch("Help neighbours");
    EXPECT_EQ(Stock(call.Kind), 0);
    EXPECT_EQ(guild.GuildAidContributions(), 1);
    EXPECT_TRUE(Sees("AID DELIVERED\nNext rotation"));
    Touch("REQUEST SUPPLIES\nSignal is ready");
    EXPECT_TRUE(Sees("NETWORK RESTING\n"));
    EXPECT_GT(Stock(ResourceKind::Wood), 0);

    Clock.SkipUtc(300);
    Play(0.5);
    EXPECT_FALSE(Sees("AID DELIVERED")) << "the board is live";
    EXPECT_TRUE(Sees("REQUEST SUPPLIES"));
    Touch("CLOSE");
    EXPECT_FALSE(hud.IsAnyPageOpen());
}

TEST_F(FrontierPagesTest, TheMerchantSellsAndBuysOnceEach)
{
    for (const int x : {24, 28, 32}) Build(BuildingKind::Shelter, {x, 24});
    VantrethHud& hud = OpenHud();
    TradeCaravanSystem& caravan = *Game->Trade;
    SetAllStocks(0);
    Touch("BEACON\n");
    Touch("CARAVAN\nNew in ");
    EXPECT_FALSE(hud.IsOpen(HudOverlay::Beacon));
    ASSERT_TRUE(hud.IsOpen(HudOverlay::Trade));
    EXPECT_FALSE(Sees("SELL GOODS"));
    SetStock(caravan.Offers()[0].CostKind, caravan.GetCost(0));
    Play(0.3);
    Touch("SELL GOODS\nEarn gold");
    EXPECT_EQ(Stock(ResourceKind::Gold), caravan.Offers()[0].RewardAmount);
    EXPECT_TRUE(Sees("LOT TRADED\nReturns next rotation"));
    SetStock(ResourceKind::Gold, caravan.GetCost(1));
    Play(0.3);
    Touch("BUY WITH GOLD\nLimited stock");
    EXPECT_EQ(caravan.TradesCompleted(), 2);
    EXPECT_TRUE(hud.IsOpen(HudOverlay::Trade));

    Clock.SkipUtc(TradeCaravanSystem::RotationSeconds);
    Play(2);
    EXPECT_FALSE(Sees("LOT TRADED"));
}

TEST_F(FrontierPagesTest, NobodyBuysWhatHasJustTakenThePlaceOfSomethingElse)
{
    for (const int x : {24, 28, 32}) Build(BuildingKind::Shelter, {x, 24});
    VantrethHud& hud = OpenHud();
    const TradeCaravanSystem& caravan = *Game->Trade;
    SetAllStocks(100);
    hud.OpenTradeCaravan();
    Play(0.1);
    // The new stock comes while the finger is on its way, or a moment before.
    for (const double seen : {0.0, 0.3})
    {
        const int before = caravan.Cycle();
        Clock.SkipUtc(TradeCaravanSystem::RotationSeconds);
        if (seen > 0)
        {
            ASSERT_TRUE(Until([&] { return caravan.Cycle() != before; }, 2));
            Play(seen);
        }
        Press("BUY WITH GOLD");
        EXPECT_EQ(caravan.TradesCompleted(), 0) << seen;
        EXPECT_EQ(said, "That caravan offer is no longer available.");
        Play(1);
    }
    Touch("BUY WITH GOLD");
    EXPECT_EQ(caravan.TradesCompleted(), 1);
}

TEST_F(FrontierPagesTest, NoMerchantComesToBeginners)
{
    Record.TutorialStage = 0;
    VantrethHud& hud = OpenHud();
    hud.OpenTradeCaravan();
    EXPECT_EQ(said, "Caravans arrive after the tutorial and three completed colony buildings.");
    EXPECT_FALSE(hud.IsAnyPageOpen());
    hud.OpenBeacon();
    Play(0.3);
    EXPECT_TRUE(Sees("CARAVAN LOCKED\nGrow colony"));
    EXPECT_THROW(Press("CARAVAN LOCKED"), std::exception);

    Touch("BUILD DEFENSES");
    EXPECT_EQ(said, "Arm residents before the next faction arrives.");
    EXPECT_FALSE(hud.IsAnyPageOpen()) << "there are no defenses yet";
}

TEST_F(FrontierPagesTest, AnAttackIsShownToWhoeverLooksElsewhere)
{
    VantrethHud& hud = OpenHud();
    StillWildlife(*Game);
    SetAllStocks(100);
    const Vector3 place = Game->World->GetStandingPosition({36, 36});
    const auto placeInPicture = [&] { return Camera::Main()->ToViewport(place); };
    const auto expectToBeShown = [&](const char* button) {
        Game->CameraController->SetWorldFrame({-20, 0, -20}, 6, 45);
        Touch(button);
        EXPECT_FALSE(hud.IsAnyPageOpen());
        Play(3);
        const Vector3 shown = placeInPicture();
        EXPECT_TRUE(shown.x > 0.08f && shown.x < 0.72f && shown.y > 0.13f && shown.y < 0.9f) << button;
        // Whoever sees the fight goes on looking at it.
        Game->CameraController->SetWorldFrame(place + Vector3(1, 0, 0), 6, 45);
    };

    RaiderSaveData raider;
    raider.X = place.x;
    raider.Y = place.y;
    raider.Z = place.z;
    RaiderAgent& attacker = Game->Raiders->Spawn(raider);
    attacker.SetUpdating(false);
    // Nobody is fit, and it is shown all the same.
    for (SettlerAgent* resident : Game->Settlers()) resident->Record.Health = 30;
    hud.OpenAlerts();
    Play(0.3);
    expectToBeShown("RALLY DEFENDERS");
    EXPECT_EQ(said, "No healthy residents are ready to defend the colony.");
    const float before = placeInPicture().x;
    for (SettlerAgent* resident : Game->Settlers()) resident->Record.Health = 100;
    hud.OpenAlerts();
    Play(0.3);
    Touch("RALLY DEFENDERS");
    EXPECT_EQ(said, "3 residents rallied against Dust Jackals.");
    Play(1);
    EXPECT_NEAR(placeInPicture().x, before, 0.01f);
    hud.OpenBeacon();
    Play(0.3);
    expectToBeShown("RALLY DEFENDERS");

    Game->Raiders->OnRaiderEscaped(attacker);
    attacker.Object().Destroy();
    PutAnimal(*Game, WildlifeKind::Tiger, place);
    hud.OpenFrontier();
    Play(0.3);
    expectToBeShown("RALLY RESIDENTS");
}

TEST_F(FrontierPagesTest, RaidersShowOnTheButtonAndAreMetFromThePage)
{
    VantrethHud& hud = OpenHud();
    RaiderSaveData raider;
    raider.Faction = RaiderFactionKind::AshVeil;
    const Vector3 place = Game->World->GetStandingPosition({36, 36});
    raider.X = place.x;
    raider.Y = place.y;
    raider.Z = place.z;
    RaiderAgent& attacker = Game->Raiders->Spawn(raider);
    attacker.SetUpdating(false);
    Play(0.3);
    Touch("BEACON\nRaiders 1");
    EXPECT_TRUE(Sees("LEVEL 4"));
    Touch("RALLY DEFENDERS\n1 attacker remains");
    EXPECT_FALSE(hud.IsAnyPageOpen());
    EXPECT_NE(said.find("rall"), std::string::npos) << said;

    Resident(2).Record.Health = 20;
    ASSERT_TRUE(Game->Raiders->TryCaptureResident(&attacker, &Resident(2)));
    hud.ShowToast("Ada is ill.");
    Play(7);
    EXPECT_TRUE(Sees("Mira was captured by Ash Veil! Open Beacon to organize a rescue.\nAda is ill."));
    Game->Raiders->OnRaiderEscaped(attacker);
    SetAllStocks(10);
    Touch("BEACON\n1 captive");
    Touch("ORGANIZE RESCUE\n8 food + 6 wood");
    EXPECT_EQ(Game->Raiders->CaptiveCount(), 0) << said;
    EXPECT_FALSE(hud.IsAnyPageOpen());
}
}
}
