#include "engine/core/SceneObject.h"
#include "game/buildings/BuildingKind.h"
#include "game/economy/ResourceKind.h"
#include "game/frontier/wildlife/WildlifeAgent.h"
#include "game/frontier/wildlife/WildlifeSystem.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/society/story/QuestSystem.h"
#include "game/society/story/Quests.h"
#include "game/world/WorldGrid.h"
#include "tests/drive/play/ColonyPlayer.h"
#include "tests/drive/play/Household.h"
#include "tests/drive/play/Steps.h"

#include <algorithm>

namespace Vantreth
{
namespace
{
std::string GrowBond(ColonyPlayer& me)
{
    VantrethGame& colony = ColonyPlayer::Colony();
    SettlerAgent& founder = *colony.Settlers().front();
    if (!founder.CanSocialize() || !colony.Settlers()[1]->CanSocialize()) return "the founders want to talk again";
    const float bond = colony.FounderBond();
    if (me.Select(founder)) me.Try("TALK TO", [&] { return colony.FounderBond() > bond; });
    me.ClearView();
    return {};
}

std::string Hunt(ColonyPlayer& me)
{
    VantrethGame& colony = ColonyPlayer::Colony();
    const auto isHunting = [](const SettlerAgent* resident) {
        return resident &&
               (resident->HasActiveHuntOrder() || resident->IsFieldDressing() || resident->CarriedGameFood() > 0);
    };
    if (std::ranges::any_of(colony.Settlers(), isHunting)) return "the hunt";
    for (SettlerAgent* hunter : colony.Settlers())
    {
        WorldTile* approach = nullptr;
        if (!hunter || !hunter->CanAcceptHuntOrder() || hunter->IsSleeping() || hunter->CarriedResourceAmount() > 0)
            continue;
        const Handle<WildlifeAgent> prey = colony.Wildlife->FindNearestReachableHuntable(hunter, approach);
        if (!prey) return "an animal comes near";
        me.Send(*hunter, "hunt", prey->Object(), [&] { return isHunting(hunter); });
        me.ClearView();
        return "the hunt";
    }
    return "a hunter is fit";
}

std::string SecureLand(ColonyPlayer& me)
{
    VantrethGame& colony = ColonyPlayer::Colony();
    int wood = 0, stone = 0;
    colony.World->GetExpansionCost(wood, stone);
    if (const std::string missing = HaveStored(me, wood, stone); !missing.empty()) return missing;
    const int radius = colony.World->UnlockRadius();
    me.ClearView();
    me.Try("SECURE LAND", [&] { return colony.World->UnlockRadius() > radius; });
    return {};
}
}

std::string DoTask(ColonyPlayer& me)
{
    const QuestSystem& quests = *ColonyPlayer::Colony().Quests;
    const QuestDefinition& task = Quests()[static_cast<std::size_t>(quests.Stage())];
    switch (task.Objective)
    {
    case QuestObjective::Build: return HaveBuilt(me, task.Building, task.Target);
    case QuestObjective::GatherWood: return KeepGathering(me, ResourceKind::Wood);
    case QuestObjective::GatherStone: return KeepGathering(me, ResourceKind::Stone);
    case QuestObjective::FounderBond: return GrowBond(me);
    // Whoever works needs a break.
    case QuestObjective::HappinessBreak: KeepGathering(me, ResourceKind::Wood); return "a break";
    case QuestObjective::HuntWildlife: return Hunt(me);
    case QuestObjective::Expand: return SecureLand(me);
    default: return "somebody who knows how this is done";
    }
}
}
