#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/ResourceInventory.h"
#include "game/economy/ResourceKind.h"
#include "game/frontier/guild/BeaconNetworkSystem.h"
#include "game/frontier/guild/TradeCaravanSystem.h"
#include "game/frontier/raiders/RaiderAgent.h"
#include "game/frontier/raiders/RaiderIncursionSystem.h"
#include "game/hud/shell/HudOverlay.h"
#include "game/residents/SettlerAgent.h"
#include "game/save/VantrethSaveData.h"
#include "game/world/WorldGrid.h"
#include "tests/game/hud/shell/HudPictures.h"
#include "tests/support/StillAnimals.h"

namespace Vantreth
{
namespace
{
TEST_F(HudPictures, FrontierPages)
{
    VantrethHud& hud = OpenHud();
    std::string message;
    StillWildlife(*game);
    const auto raise = [&](BuildingKind kind, GridPosition tile, float condition) {
        BuildingSaveData record;
        record.Kind = kind;
        record.X = tile.X;
        record.Z = tile.Z;
        record.ConstructionComplete = true;
        game->Buildings->Restore(record, VantrethSaveData().Version)->SetCondition(condition);
    };

    hud.OpenBeacon();
    Look("beacon-unclaimed");
    hud.Close(HudOverlay::Beacon);
    hud.OpenFrontier();
    Look("frontier-calm");
    hud.Close(HudOverlay::Frontier);

    for (int x = 24; x <= 36; x += 4) raise(BuildingKind::WoodenWall, {x, 22}, 30);
    game->Inventory->Restore(90, 90, 90, 20, 20, 10, 40, 60);
    ASSERT_TRUE(game->Beacon->TryGuildAction(message)) << message;
    ASSERT_TRUE(game->Beacon->TryGuildRally(message)) << message;
    hud.OpenBeacon();
    Look("beacon-guild");
    hud.Close(HudOverlay::Beacon);

    hud.Open(HudOverlay::GuildAid);
    ASSERT_TRUE(game->Beacon->TrySendGuildAid(0, message)) << message;
    Look("guild-aid");
    hud.Close(HudOverlay::GuildAid);

    ASSERT_TRUE(game->Trade->TradersUnlocked());
    ASSERT_TRUE(game->Trade->TryTrade(0, message)) << message;
    game->Inventory->SpendUpTo(ResourceKind::Gold, 1000);
    game->Inventory->Add(ResourceKind::Gold, std::min(game->Trade->GetCost(1), game->Trade->GetCost(2)), false);
    hud.OpenTradeCaravan();
    Look("merchant");
    hud.Close(HudOverlay::Trade);

    PutAnimal(*game, WildlifeKind::Tiger, game->World->GetStandingPosition({36, 36}));
    hud.OpenFrontier();
    Look("frontier-attack");
    hud.Close(HudOverlay::Frontier);

    const Vector3 place = game->World->GetStandingPosition({38, 38});
    RaiderSaveData raider;
    raider.Faction = RaiderFactionKind::IronDominion;
    raider.X = place.x;
    raider.Y = place.y;
    raider.Z = place.z;
    RaiderAgent& attacker = game->Raiders->Spawn(raider);
    hud.OpenBeacon();
    Look("beacon-attack");
    hud.Close(HudOverlay::Beacon);

    SettlerAgent* wounded = game->Settlers().back();
    wounded->Record.Health = 20;
    ASSERT_TRUE(game->Raiders->TryCaptureResident(&attacker, wounded));
    game->Raiders->OnRaiderEscaped(attacker);
    hud.OpenBeacon();
    Look("beacon-captive");
}
}
}
