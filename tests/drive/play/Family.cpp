/*
 * Takes the founders from friendship to a grown child, settles quarrels and serves a favourite
 * meal. Each function looks at the colony's present state, does at most the next step with the
 * player's fingers and returns what to wait for, so it is meant to be called again until the goal
 * is reached. An empty Wait means that nothing holds up the next step. Progress is read from the
 * game's own counters and stages, not remembered here.
 */
#include "tests/drive/play/Family.h"

#include "engine/text/Text.h"
#include "game/buildings/BuildingKind.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/ColonyWelfareSystem.h"
#include "game/economy/CookingSystem.h"
#include "game/economy/ResourceInventory.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/society/ResidentRelationshipSystem.h"
#include "game/society/family/FamilySystem.h"
#include "tests/drive/play/ColonyPlayer.h"
#include "tests/drive/play/Household.h"

#include <algorithm>

namespace Vantreth
{
namespace
{
VantrethGame& Colony() { return ColonyPlayer::Colony(); }
bool IsPageOpen() { return Colony().Hud->IsAnyPageOpen(); }
SettlerAgent& Founder() { return *Colony().Settlers().front(); }

// Twice a day and before bed.
constexpr std::int64_t TimeBetweenVisits = 6 * 3600;

// The founders take the next step together.
Wait Decide(ColonyPlayer& me, const char* caption)
{
    // Remembered so that any change of stage counts as the step being taken. The return is empty
    // either way; the next call sees from the stage whether it has worked.
    const FamilyLifeStage stage = Colony().Family->Stage();
    if (me.OpenJobs(Founder())) me.Try(caption, [&] { return Colony().Family->Stage() != stage; });
    me.ClearView();
    return {};
}
}

Wait GrowBond(ColonyPlayer& me)
{
    // A quarrel stands where they would talk.
    if (Colony().Relationships->GetOpponent(Founder())) return MendQuarrel(me);
    // The second settler is taken for the other founder, so the colony must have at least two.
    SettlerAgent& other = *Colony().Settlers()[1];
    if (!Founder().CanSocialize() || !other.CanSocialize()) return "the founders want to talk again";
    const float bond = Colony().FounderBond();
    // The talk has worked once the bond is higher than before, by however little.
    if (me.Select(Founder())) me.Try("TALK TO", [&] { return Colony().FounderBond() > bond; });
    me.ClearView();
    return "the founders want to talk again";
}

Wait RaiseFamily(ColonyPlayer& me)
{
    const FamilySystem& family = *Colony().Family;
    // One stage is handled per call. Bonding needs enough of a bond before the button is tried,
    // and partners need the food in stock first.
    switch (family.Stage())
    {
    case FamilyLifeStage::Bonding:
        return Colony().FounderBond() < FamilySystem::PartnerBond ? GrowBond(me) : Decide(me, "BECOME PARTNERS");
    case FamilyLifeStage::Partners:
        if (Colony().Inventory->Get(ResourceKind::Food) < FamilySystem::FamilyFoodCost) return "food for a family";
        return Decide(me, "PLAN FAMILY");
    // Time away is in seconds, so this is 45 minutes.
    case FamilyLifeStage::Expecting: return {"the child is born", 2700};
    default:
        // Only a parent unfit to care leaves no time away, and that has to be waited out in play.
        // The other answers of CareForChild are replaced by the wait for the child to grow, with
        // the same six hours.
        if (const Wait care = CareForChild(me); care.Away == 0) return care;
        return {"the child grows up", TimeBetweenVisits};
    }
}

Wait CareForChild(ColonyPlayer& me)
{
    const FamilySystem& family = *Colony().Family;
    if (!family.HasYoungChild()) return {"the child is there", TimeBetweenVisits};
    if (family.CareCooldownRemaining() > 0) return {"the child needs somebody again", TimeBetweenVisits};
    // Only the cards of the parents lead there.
    SettlerAgent* carer = &Founder();
    // The second parent steps in only when the first is unfit.
    if (!carer->CanPerformFamilyCare()) carer = Colony().Settlers()[1].Get();
    if (!carer->CanPerformFamilyCare()) return "a parent is fit to care for the child";
    // Counts feeding and comforting alike, so one check serves both buttons.
    const int moments = family.ChildCareActionsLifetime();
    // Food is spared when it is short: with 11 in stock the child is fed, with 10 it is comforted.
    if (me.OpenJobs(*carer) && me.Try("FAMILY CARE", IsPageOpen))
        me.Try(Colony().Inventory->Get(ResourceKind::Food) > 10 ? "FEED\n" : "COMFORT\n",
               [&] { return family.ChildCareActionsLifetime() > moments; });
    me.ClearView();
    return {"the child needs somebody again", TimeBetweenVisits};
}

Wait MendQuarrel(ColonyPlayer& me)
{
    const ResidentRelationshipSystem& bonds = *Colony().Relationships;
    for (SettlerAgent* resident : Colony().Settlers())
    {
        // Takes the first resident who has an opponent; other quarrels wait for later calls.
        const SettlerAgent* opponent = resident ? bonds.GetOpponent(*resident) : nullptr;
        if (!opponent) continue;
        // Both must be fit to talk, or the button would be pressed in vain.
        if (!resident->CanSocialize() || !opponent->CanSocialize()) return "they are ready to make amends";
        const int mended = bonds.ResolvedConflictsLifetime();
        if (me.Select(*resident)) me.Try("QUARREL: ", [&] { return bonds.ResolvedConflictsLifetime() > mended; });
        me.ClearView();
        return {};
    }
    return Wait::ForChance("a quarrel");
}

Wait ServeFavorite(ColonyPlayer& me)
{
    // A Wait counts as true while something is missing, so everything below can rely on a finished
    // kitchen.
    if (const Wait missing = HaveBuilt(me, BuildingKind::Kitchen)) return missing;
    const ColonyWelfareSystem& welfare = *Colony().Welfare;
    const CookingSystem& kitchen = *Colony().Cooking;
    const std::string favorite = Founder().ComfortMeal();
    // A serving that is ready is given at once, whatever the menu says now.
    if (kitchen.ServingsOf(ColonyWelfareSystem::MenuIndexForName(favorite)) > 0)
    {
        const int served = welfare.FavoriteMealsServed();
        if (me.Select(Founder())) me.Try("GIVE ", [&] { return welfare.FavoriteMealsServed() > served; });
        me.ClearView();
        return {};
    }
    // The menu can only be stepped through, so the button is pressed until the favourite shows,
    // eight times at most. Each press must change the name before the next.
    if (!EqualIgnoringCase(welfare.CurrentMenu().Name, favorite))
    {
        PlacedBuilding* building = Colony().Buildings->FinishedBuildings(BuildingKind::Kitchen).front();
        me.ClearView();
        if (me.Touch("select the kitchen", &building->Object(),
                     [&] { return Colony().Hud->SelectedBuilding() == building; }) &&
            me.Try("OPEN KITCHEN", IsPageOpen))
            for (int left = 8; left > 0 && !EqualIgnoringCase(welfare.CurrentMenu().Name, favorite); --left)
            {
                const std::string menu = welfare.CurrentMenu().Name;
                me.Try("MENU  ", [&] { return welfare.CurrentMenu().Name != menu; });
            }
        me.ClearView();
    }
    // The right menu alone yields no meal; somebody has to cook until a serving is there.
    return KeepOnDuty(me, SettlerWorkFocus::Cooking);
}
}
