/*
 * Does the first chore that the colony has waiting, if there is one. LookAfterColony tries the
 * acts in a fixed order and stops at the first that returns true. True means that the turn was
 * used, even if a press failed; false means that the act had nothing to do or could not be done
 * now, so the next may try. The acts remember nothing and read the colony anew on each call.
 * PlayOn calls this before the task of each round, once the lessons are over.
 */
#include "engine/core/SceneObject.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/ColonyServicesSystem.h"
#include "game/economy/ColonyWarmthSystem.h"
#include "game/economy/ProductionSystem.h"
#include "game/economy/ResourceInventory.h"
#include "game/frontier/raiders/RaiderIncursionSystem.h"
#include "game/frontier/wildlife/FrontierThreatSystem.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/ColonyResidents.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/society/ColonyEventSystem.h"
#include "game/society/family/FamilySystem.h"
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

// Steps aside as soon as one resident has a combat target, even one sent out by DefeatPredator.
bool DefendTown(ColonyPlayer& me)
{
    const VantrethGame& colony = ColonyPlayer::Colony();
    // Whoever can hardly stand is no help.
    const auto isFit = [](const SettlerAgent* resident) {
        return resident && !resident->IsOnExpedition() && !resident->IsCaptured() && resident->Health() > 60;
    };
    if (!colony.Threats->HasActiveThreat() || std::ranges::none_of(colony.Settlers(), isFit)) return false;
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
    // With less than 10 food the guest is left waiting, so that the last of the stock is not given
    // away.
    if (!visitors.HasActiveVisitor() || colony.Inventory->Get(ResourceKind::Food) < 10) return false;
    me.ClearView();
    if (!me.CanPress("SURVIVOR AT GATE")) return false;
    if (!me.Try("SURVIVOR AT GATE", IsPageOpen)) return true;
    // Read before the press, since a gift shows itself in higher trust. One gift at most per call,
    // until an invitation is possible.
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
        const bool hasMedicine = colony.Production->CraftedCount(CraftRecipeId::MedicinePack) > 0;
        // Mild illness is left alone without medicine: severity 30 with health 80 is passed over,
        // while severity 51 counts as ill.
        const bool isIll = resident && resident->IsIll() && (hasMedicine || resident->IllnessSeverity() > 50);
        if (!resident || (resident->Health() > 45 && !isIll) || resident->IsOnExpedition() || resident->IsCaptured() ||
            resident->SocialCooldownSeconds() > 0)
            continue;
        // Without medicine, care takes a home and at least 2 food; whoever lacks them is passed
        // over so that somebody else can be helped.
        if (!hasMedicine &&
            (!colony.Residents->IsResidentHoused(resident) || colony.Inventory->Get(ResourceKind::Food) < 2))
            continue;
        // Illness and health in one figure that falls when either gets better: severity 60 and
        // health 40 give 20, and with health 55 it is 5.
        const float need = resident->IllnessSeverity() - resident->Health();
        if (!me.Select(*resident)) return true;
        // The selected resident's buttons need a moment to appear before CanPress is asked.
        me.Run().Play(0.3);
        const char* caption = me.CanPress("CLINIC TREATMENT") ? "CLINIC TREATMENT"
                              : me.CanPress("FIRST AID")      ? "FIRST AID"
                                                              : "REST IN BED";
        me.Try(caption, [&] { return resident->IllnessSeverity() - resident->Health() < need; });
        me.ClearView();
        return true;
    }
    return false;
}

bool StokeHearth(ColonyPlayer& me)
{
    const VantrethGame& colony = ColonyPlayer::Colony();
    // Nothing is burnt while the average warmth is above 60 or the hearth still has fuel.
    if (!colony.Warmth->CanStoke() || colony.Warmth->IsFueled() || colony.Warmth->AverageResidentWarmth() > 60)
        return false;
    PlacedBuilding* hearth = colony.Buildings->FinishedBuildings(BuildingKind::Hearth).front();
    me.ClearView();
    if (me.Touch("select the hearth", &hearth->Object(), [&] { return colony.Hud->SelectedBuilding() == hearth; }))
        me.Try("STOKE HEARTH", [&] { return colony.Warmth->IsFueled(); });
    me.ClearView();
    return true;
}

bool RepairWalls(ColonyPlayer& me)
{
    const VantrethGame& colony = ColonyPlayer::Colony();
    const int damaged = colony.Buildings->DamagedDefenseCount();
    int wood = 0, stone = 0;
    colony.Buildings->GetAllDefenseRepairCost(wood, stone);
    // Up to three damaged parts are left as they are. From four on, the wood and stone for all of
    // them must be there, as the button repairs everything at once.
    if (damaged < 4 || colony.Threats->HasActiveThreat() || !colony.Inventory->CanAfford(wood, stone, 0, 0, 0))
        return false;
    me.ClearView();
    if (!me.CanPress("PERIMETER DAMAGED")) return false;
    if (me.Try("PERIMETER DAMAGED", IsPageOpen))
        me.Try("REPAIR ALL", [&] { return colony.Buildings->DamagedDefenseCount() < damaged; });
    me.ClearView();
    return true;
}

// Also whoever was carried off.
bool FaceRaiders(ColonyPlayer& me)
{
    const VantrethGame& colony = ColonyPlayer::Colony();
    const RaiderIncursionSystem& raiders = *colony.Raiders;
    const bool isAttack = raiders.HasActiveThreat();
    // Without an attack there is something to do only if somebody is captive and the cost of a
    // rescue can be paid.
    if (!isAttack && (raiders.CaptiveCount() == 0 || !colony.Inventory->CanAfford(6, 0, 8, 0, 0))) return false;
    if (isAttack && std::ranges::none_of(colony.Settlers(), [](const SettlerAgent* resident) {
            return resident && !resident->IsCaptured() && !resident->IsOnExpedition() && resident->Health() > 60 &&
                   !resident->HasCombatTarget();
        }))
        return false;
    const int captives = raiders.CaptiveCount();
    me.ClearView();
    // A rally is known to have worked by the page closing, a rescue by fewer captives than before.
    if (me.Try("BEACON\n", IsPageOpen))
        isAttack ? me.Try("RALLY DEFENDERS", [] { return !IsPageOpen(); })
                 : me.Try("ORGANIZE RESCUE", [&] { return raiders.CaptiveCount() < captives; });
    me.ClearView();
    return true;
}

// Nothing is typed; the name already offered is confirmed.
bool NameChild(ColonyPlayer& me)
{
    const FamilySystem& family = *ColonyPlayer::Colony().Family;
    if (!family.NeedsChildName()) return false;
    me.Try("CONFIRM NAME", [&] { return !family.NeedsChildName(); });
    me.ClearView();
    return true;
}

// Illness goes only with medicine.
bool PrepareMedicine(ColonyPlayer& me)
{
    const VantrethGame& colony = ColonyPlayer::Colony();
    if (colony.Services->IllResidentCount() == 0 || !colony.Services->HasClinic() ||
        colony.Production->QueueCount() > 0 || colony.Inventory->Get(ResourceKind::IronOre) < 2)
        return false;
    // A Wait means HaveCrafted is still at work and the turn is used; an empty one means the pack
    // is in stock, so GrowTown may follow. The cast is needed because the conversion to bool is
    // explicit.
    return static_cast<bool>(HaveCrafted(me, CraftRecipeId::MedicinePack));
}

// What a colony needs before anybody asks for it, when there is material to spare. One site at a time.
bool GrowTown(ColonyPlayer& me)
{
    const VantrethGame& colony = ColonyPlayer::Colony();
    const BuildingSystem& town = *colony.Buildings;
    const int residents = static_cast<int>(colony.Settlers().size());
    if (town.PendingConstructionCount() > 0 || !colony.Hud->IsTutorialComplete()) return false;
    // Earlier rows come first. Seven residents give 4 Shelters, 1 Well, 3 Farms, 3 GuardTowers and
    // 12 WoodenWalls.
    const std::pair<BuildingKind, int> plan[] = {{BuildingKind::Shelter, (residents + 1) / 2},
                                                 {BuildingKind::Well, 1},
                                                 {BuildingKind::Farm, residents / 2},
                                                 {BuildingKind::GuardTower, residents / 2},
                                                 {BuildingKind::WoodenWall, 12}};
    // What must be left over after building: 15 wood and 15 / 3 = 5 stone.
    constexpr int Reserve = 15;
    for (const auto& [kind, count] : plan)
    {
        int wood = 0, stone = 0;
        BuildingSystem::GetCost(kind, wood, stone);
        if (town.CountBuildings(kind) >= count || !me.IsOffered(kind)) continue;
        // Stops instead of trying the next row, so that cheaper plans do not eat up what the
        // earlier one needs.
        if (!colony.Inventory->CanAfford(wood + Reserve, stone + Reserve / 3, 0, 0, 0)) return false;
        me.Build(kind);
        return true;
    }
    return false;
}

// Loads that nobody can put down keep their carriers from all other work.
bool KeepStorageOpen(ColonyPlayer& me)
{
    const VantrethGame& colony = ColonyPlayer::Colony();
    // Full storage alone is no reason; somebody must also be carrying a load.
    if (colony.Logistics->StockpileCount() == 0 ||
        colony.Logistics->TotalStored() < colony.Logistics->TotalCapacity() ||
        std::ranges::none_of(colony.Settlers(), [](const SettlerAgent* resident) {
            return resident && (resident->CarriedGameFood() > 0 || resident->CarriedResourceAmount() > 0);
        }))
        return false;
    MakeRoom(me);
    return true;
}
}

void LookAfterColony(ColonyPlayer& me)
{
    // The order is the precedence: GrowTown comes last, so it spends material when nothing else is
    // due. A new act needs the same signature.
    for (const auto act : {NameChild, CareForTheHurt, FaceRaiders, DefendTown, KeepStorageOpen, StokeHearth,
                           RepairWalls, Decide, WelcomeSurvivor, PrepareMedicine, GrowTown})
        if (act(me)) return;
}
}
