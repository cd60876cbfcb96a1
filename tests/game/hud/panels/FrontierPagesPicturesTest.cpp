#include "game/frontier/guild/BeaconNetworkSystem.h"
#include "game/frontier/guild/TradeCaravanSystem.h"
#include "game/frontier/raiders/RaiderAgent.h"
#include "game/frontier/raiders/RaiderIncursionSystem.h"
#include "game/frontier/wildlife/FrontierThreatSystem.h"
#include "game/hud/shell/VantrethHud.h"
#include "tests/game/hud/panels/PagePictures.h"
#include "tests/support/StillAnimals.h"

// The pages of what lies beyond the border.
namespace Vantreth
{
namespace
{
TEST_F(PagePictures, Beacon)
{
    Record.GuildRallyLastStrikeUnix = 0;
    OpenHud().OpenBeacon();
    Look("beacon-strike");
    Change(*Game->Beacon, [](VantrethSaveData& record) { record.GuildRallyDamage = 1'000'000; });
    Look("beacon-claim");
    Game->Hud->Close(HudOverlay::Beacon);

    RaiderSaveData raider;
    raider.Faction = RaiderFactionKind::IronDominion;
    const Vector3 place = Game->World->GetStandingPosition({30, 45});
    raider.X = place.x;
    raider.Y = place.y;
    raider.Z = place.z;
    RaiderAgent& attacker = Game->Raiders->Spawn(raider);
    attacker.SetUpdating(false);
    LookAtPage(HudOverlay::Beacon, "beacon-attack");

    Resident(7).Record.Health = 20;
    ASSERT_TRUE(Game->Raiders->TryCaptureResident(&attacker, &Resident(7)));
    Game->Raiders->OnRaiderEscaped(attacker);
    LookAtPage(HudOverlay::Beacon, "beacon-captive");
    End();

    Record.HasBeaconGuild = false;
    OpenHud();
    LookAtPage(HudOverlay::Beacon, "beacon-unclaimed");
}

TEST_F(PagePictures, GuildAidAndMerchant)
{
    const std::pair<HudOverlay, const char*> pages[] = {{HudOverlay::GuildAid, "guild-aid"},
                                                        {HudOverlay::Trade, "merchant"}};
    OpenHud();
    for (const auto& [page, name] : pages) LookAtPage(page, name);
    for (int kind = 0; kind < ResourceKindCount; ++kind) SetStock(static_cast<ResourceKind>(kind), 0);
    for (const auto& [page, name] : pages) LookAtPage(page, std::string(name) + "-short");

    Change(*Game->Beacon, [](VantrethSaveData& record) {
        record.GuildAidFulfilledMask = 0b111;
        record.GuildMobilizationRewardClaimed = true;
    });
    Change(*Game->Trade, [](VantrethSaveData& record) { record.CaravanPurchasedMask = 0b111; });
    for (const auto& [page, name] : pages) LookAtPage(page, std::string(name) + "-done");
}

TEST_F(PagePictures, Frontier)
{
    OpenHud();
    LookAtPage(HudOverlay::Frontier, "frontier-repairs");
    for (PlacedBuilding* building : Game->Buildings->PlacedBuildings()) building->SetCondition(100);
    LookAtPage(HudOverlay::Frontier, "frontier-calm");
    Change(*Game->Threats,
           [this](VantrethSaveData& record) { record.FrontierNextIncursionUnix = Clock.UtcSeconds() + 50; });
    LookAtPage(HudOverlay::Frontier, "frontier-tracks");
    for (const int x : {34, 36, 38}) PutAnimal(*Game, WildlifeKind::Tiger, Game->World->GetStandingPosition({x, 33}));
    LookAtPage(HudOverlay::Frontier, "frontier-attack");
}
}
}
