#include "engine/core/SceneObject.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/ColonyServicesSystem.h"
#include "game/economy/ColonyWarmthSystem.h"
#include "game/economy/ResourceInventory.h"
#include "game/frontier/wildlife/FrontierThreatSystem.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/society/ColonyEventSystem.h"
#include "game/society/visitors/VisitorSystem.h"
#include "tests/drive/play/ColonyPlayer.h"
#include "tests/drive/play/Household.h"
#include "tests/drive/play/Steps.h"

// What comes up while somebody has other plans: the golden buttons at the upper edge, and whoever needs care.
namespace Vantreth
{
namespace
{
bool IsPageOpen() { return ColonyPlayer::Colony().Hud->IsAnyPageOpen(); }

bool DefendTown(ColonyPlayer& me)
{
    const VantrethGame& colony = ColonyPlayer::Colony();
    if (!colony.Threats->HasActiveThreat()) return false;
    const auto isDefended = [&] {
        return std::ranges::any_of(
            colony.Settlers(), [](const SettlerAgent* resident) { return resident && resident->HasCombatTarget(); });
    };
    if (isDefended()) return false;
    me.ClearView();
    if (me.Try("FRONTIER ATTACK", IsPageOpen)) me.Try("RALLY RESIDENTS", isDefended);
    me.ClearView();
    return true;
}

bool Decide(ColonyPlayer& me)
{
    const ColonyEventSystem& events = *ColonyPlayer::Colony().ColonyEvents;
    if (!events.HasActiveEvent()) return false;
    me.ClearView();
    if (!me.CanPress("COLONY DECISION")) return false;
    if (me.Try("COLONY DECISION", IsPageOpen)) me.Try("CHOOSE THIS PATH", [&] { return !events.HasActiveEvent(); });
    me.ClearView();
    return true;
}

bool WelcomeSurvivor(ColonyPlayer& me)
{
    const VantrethGame& colony = ColonyPlayer::Colony();
    const VisitorSystem& visitors = *colony.Visitors;
    if (!visitors.HasActiveVisitor() || colony.Inventory->Get(ResourceKind::Food) < 10) return false;
    me.ClearView();
    if (!me.CanPress("SURVIVOR AT GATE")) return false;
    if (!me.Try("SURVIVOR AT GATE", IsPageOpen)) return true;
    const float trust = visitors.Trust();
    if (visitors.CanInvite()) me.Try("INVITE TO COLONY", [&] { return !visitors.HasActiveVisitor(); });
    else me.Try("OFFER FOOD", [&] { return visitors.Trust() > trust; });
    me.ClearView();
    return true;
}

bool CareForTheHurt(ColonyPlayer& me)
{
    const VantrethGame& colony = ColonyPlayer::Colony();
    for (SettlerAgent* resident : colony.Settlers())
    {
        if (!resident || resident->Health() > 45 || resident->IsOnExpedition() || resident->IsCaptured() ||
            resident->SocialCooldownSeconds() > 0)
            continue;
        if (!colony.IsResidentHoused(resident) || colony.Inventory->Get(ResourceKind::Food) < 2) continue;
        const float health = resident->Health();
        if (!me.Select(*resident)) return true;
        const char* caption = me.CanPress("CLINIC TREATMENT") ? "CLINIC TREATMENT"
                              : me.CanPress("FIRST AID")      ? "FIRST AID"
                                                              : "REST IN BED";
        me.Try(caption, [&] { return resident->Health() > health + 5; });
        me.ClearView();
        return true;
    }
    return false;
}

bool StokeHearth(ColonyPlayer& me)
{
    const VantrethGame& colony = ColonyPlayer::Colony();
    if (!colony.Warmth->CanStoke() || colony.Warmth->IsFueled() || colony.Warmth->AverageResidentWarmth() > 60)
        return false;
    PlacedBuilding* hearth = colony.Buildings->FinishedBuildings(BuildingKind::Hearth).front();
    me.ClearView();
    if (me.Touch("select the hearth", hearth->Object(), [&] { return colony.Hud->SelectedBuilding() == hearth; }))
        me.Try("STOKE HEARTH", [&] { return colony.Warmth->IsFueled(); });
    me.ClearView();
    return true;
}

// Loads that nobody can put down keep their carriers from all other work.
bool KeepStorageOpen(ColonyPlayer& me)
{
    const ColonyLogisticsSystem& storage = *ColonyPlayer::Colony().Logistics;
    if (storage.StockpileCount() == 0 || storage.TotalStored() < storage.TotalCapacity()) return false;
    MakeRoom(me);
    return true;
}
}

void LookAfterColony(ColonyPlayer& me)
{
    for (const auto act : {DefendTown, CareForTheHurt, KeepStorageOpen, StokeHearth, Decide, WelcomeSurvivor})
        if (act(me)) return;
}
}
