#include "game/society/story/QuestSystem.h"

#include "engine/core/Time.h"
#include "engine/text/Format.h"
#include "game/buildings/BuildingSystem.h"
#include "game/economy/AgricultureSystem.h"
#include "game/economy/ColonyHydrationSystem.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/ColonyServicesSystem.h"
#include "game/economy/ColonyWelfareSystem.h"
#include "game/economy/CookingSystem.h"
#include "game/economy/ExtractionSystem.h"
#include "game/economy/ProductionSystem.h"
#include "game/frontier/guild/BeaconNetworkSystem.h"
#include "game/frontier/raiders/RaiderIncursionSystem.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/ColonyResidents.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/society/ResidentRelationshipSystem.h"
#include "game/society/family/FamilySystem.h"
#include "game/sound/VantrethAudio.h"
#include "game/world/WorldGrid.h"

#include <algorithm>

namespace Vantreth
{
namespace
{
constexpr int WoodStage = 1;
constexpr int StoneStage = 5;
// Territory that a new colony owns.
constexpr int FirstUnlockRadius = 7;
constexpr double ReadingSeconds = 1.5;

// What those two ask for.
ResourceKind GoodsOf(int stage) { return stage == WoodStage ? ResourceKind::Wood : ResourceKind::Stone; }
}

void QuestSystem::Configure(VantrethGame& owner, const VantrethSaveData& loaded)
{
    game = &owner;
    stage = std::clamp(loaded.QuestStage, 0, TotalCount());
    progress = std::max(0, loaded.QuestProgress);
}

void QuestSystem::Capture(VantrethSaveData& record) const
{
    record.QuestStage = stage;
    record.QuestProgress = progress;
}

void QuestSystem::OnUpdate()
{
    if (!game) return;
    if (!announced.empty()) RepeatWhatNobodyRead();
    if (unannounced.empty() || (game->Hud && game->Hud->IsToastShown())) return;

    announced = unannounced.front();
    readAt = Time::Unscaled() + ReadingSeconds;
    unannounced.pop_front();
    if (game->Audio && !isRepeated) game->Audio->PlayReward();
    game->Say(announced);
}

void QuestSystem::RepeatWhatNobodyRead()
{
    const bool isRead = Time::Unscaled() >= readAt;
    if (!isRead && (!game->Hud || game->Hud->ToastText() == announced)) return;
    // Once, and without the reward's sound: whoever taps on all the time would never hear the end of it.
    isRepeated = !isRead && !isRepeated;
    if (isRepeated) unannounced.push_front(announced);
    announced.clear();
}

void QuestSystem::ReconcileProgress()
{
    if (!game || !game->BootstrapComplete()) return;

    // Tasks that end in the same round are all measured against the colony as it stood before their rewards.
    const FirstHourQuestSnapshot colony = TakeSnapshot();
    while (const QuestDefinition* quest = Current())
    {
        const int measured = stage <= FirstHourLastStage ? FirstHourMeasure(stage, colony) : Measure(*quest);
        progress = std::clamp(measured, 0, quest->Target);
        if (progress < quest->Target) break;
        CompleteCurrent(*quest);
    }
    game->RequestSave();
}

void QuestSystem::CompleteCurrent(const QuestDefinition& quest)
{
    ++stage;
    progress = 0;
    unannounced.push_back(std::string("Quest complete: ") + quest.Title);
    if (IsComplete()) unannounced.push_back(Title() + ". " + Description());

    const auto [wood, stone, food, water, embers] = quest.Granted;
    const std::pair<ResourceKind, int> rewards[] = {{ResourceKind::Wood, wood},
                                                    {ResourceKind::Stone, stone},
                                                    {ResourceKind::Food, food},
                                                    {ResourceKind::Water, water},
                                                    {ResourceKind::Embers, embers}};
    for (const auto& [kind, amount] : rewards)
        if (amount > 0) game->Inventory->Add(kind, amount, true);
}

// ---- Measuring

FirstHourQuestSnapshot QuestSystem::TakeSnapshot() const
{
    FirstHourQuestSnapshot colony;
    colony.WoodGathered = game->WoodGatheredLifetime;
    colony.StoneGathered = game->StoneGatheredLifetime;
    colony.FounderBond = game->FounderBond();
    colony.HappinessBreaks = game->HappinessBreaksLifetime;
    colony.WildlifeDefeated = game->WildlifeDefeatedLifetime;
    if (const BuildingSystem* buildings = game->Buildings)
    {
        colony.ShelterCount = buildings->CountBuildings(BuildingKind::Shelter);
        colony.StockpileCount = buildings->CountBuildings(BuildingKind::Stockpile);
        colony.FarmCount = buildings->CountBuildings(BuildingKind::Farm);
        colony.HearthCount = buildings->CountBuildings(BuildingKind::Hearth);
        colony.WoodenGateCount = buildings->CountBuildings(BuildingKind::WoodenGate);
        colony.WoodenWallCount = buildings->CountBuildings(BuildingKind::WoodenWall);
    }
    if (game->World) colony.UnlockRadius = game->World->UnlockRadius();
    return colony;
}

int QuestSystem::FirstHourMeasure(int stage, const FirstHourQuestSnapshot& colony)
{
    switch (stage)
    {
    case 0: return colony.StockpileCount;
    case WoodStage: return colony.WoodGathered;
    case 2: return colony.ShelterCount;
    case 3:
    case 4: return static_cast<int>(colony.FounderBond);
    case StoneStage: return colony.StoneGathered;
    case 6: return colony.HappinessBreaks;
    case 7: return colony.WildlifeDefeated;
    case 8: return colony.FarmCount;
    case 9: return colony.HearthCount;
    case 10: return colony.WoodenGateCount;
    case 11: return colony.WoodenWallCount;
    case 12: return colony.UnlockRadius > FirstUnlockRadius ? 1 : 0;
    default: return 0;
    }
}

int QuestSystem::Measure(const QuestDefinition& quest) const
{
    // A system that is not there has counted nothing.
    const auto ask = [](const auto& system, auto answer) { return system ? static_cast<int>(answer(*system)) : 0; };
    const auto& residents = game->Settlers();

    switch (quest.Objective)
    {
    case QuestObjective::GatherWood: return game->WoodGatheredLifetime;
    case QuestObjective::GatherStone: return game->StoneGatheredLifetime;
    case QuestObjective::FounderBond: return static_cast<int>(game->FounderBond());
    case QuestObjective::Build:
        return ask(game->Buildings, [&](const BuildingSystem& town) { return town.CountBuildings(quest.Building); });
    case QuestObjective::HappinessBreak: return game->HappinessBreaksLifetime;
    case QuestObjective::HuntWildlife: return game->WildlifeDefeatedLifetime;
    case QuestObjective::MarkTown:
        return ask(game->World, [](const WorldGrid& world) { return world.HasBaseCenter(); });
    case QuestObjective::MarkRoof:
        return ask(game->World, [](const WorldGrid& world) { return world.RoofZoneIds().Count(); });
    case QuestObjective::Expand:
        return ask(game->World, [](const WorldGrid& world) { return world.UnlockRadius() > FirstUnlockRadius; });
    case QuestObjective::DefeatHostile: return game->HostileWildlifeDefeatedLifetime;
    case QuestObjective::FamilyStage:
        return ask(game->Family, [&](const FamilySystem& family) { return family.Stage() >= quest.FamilyStage; });
    case QuestObjective::RefineIron: return game->Inventory->Get(ResourceKind::Iron);
    case QuestObjective::Housing:
        return !residents.empty() && game->Residents->HousedResidentCount() >= static_cast<int>(residents.size());
    case QuestObjective::ClinicCare:
        return ask(game->Services, [](const ColonyServicesSystem& care) { return care.PatientsTreated(); });
    case QuestObjective::PersonalMemories: {
        std::size_t memories = 0;
        for (const SettlerAgent* resident : residents)
            if (resident) memories += resident->Memories().size();
        return static_cast<int>(memories);
    }
    case QuestObjective::GuildAid:
        return ask(game->Beacon, [](const BeaconNetworkSystem& guild) { return guild.GuildAidContributions(); });
    case QuestObjective::GuildRally:
        return ask(game->Beacon, [](const BeaconNetworkSystem& guild) { return guild.GuildRallyContributions(); });
    case QuestObjective::GuildMobilization:
        return ask(game->Beacon, [](const BeaconNetworkSystem& guild) { return guild.GuildMobilizationsClaimed(); });
    case QuestObjective::RaiderDefense:
        return ask(game->Raiders, [](const RaiderIncursionSystem& raiders) { return raiders.EventsRepelled(); });
    case QuestObjective::ResidentRoutine:
        return std::any_of(residents.begin(), residents.end(),
                           [](const SettlerAgent* resident) { return resident && resident->RoutineCustomized(); });
    case QuestObjective::RelationshipRepair:
        return ask(game->Relationships,
                   [](const ResidentRelationshipSystem& bonds) { return bonds.ResolvedConflictsLifetime(); });
    case QuestObjective::FavoriteMeal:
        return ask(game->Welfare, [](const ColonyWelfareSystem& welfare) { return welfare.FavoriteMealsServed(); });
    case QuestObjective::FurnishedRoom:
        return ask(game->Buildings, [](const BuildingSystem& town) {
            return town.FunctionalBedrollCount() >= 1 && town.FunctionalDiningTableCount() >= 1;
        });
    case QuestObjective::FarmLabor:
        return ask(game->Agriculture, [](const AgricultureSystem& farms) { return farms.LaborActionsCompleted(); });
    case QuestObjective::ChildCare:
        return ask(game->Family, [&](const FamilySystem& family) {
            // Whoever was not there while the child grew up could never make up for it.
            const int least = family.Stage() == FamilyLifeStage::Adult ? quest.Target : 0;
            return std::max(least, family.ChildCareActionsLifetime());
        });
    case QuestObjective::WorkshopLabor:
        return ask(game->Production, [](const ProductionSystem& shop) { return shop.LaborActionsCompleted(); });
    case QuestObjective::ResourceSiteLabor:
        return ask(game->Extraction, [](const ExtractionSystem& sites) { return sites.LaborActionsCompleted(); });
    case QuestObjective::CookingLabor:
        return ask(game->Cooking, [](const CookingSystem& kitchen) { return kitchen.LaborActionsCompleted(); });
    case QuestObjective::WaterLabor:
        return ask(game->Hydration, [](const ColonyHydrationSystem& wells) { return wells.LaborActionsCompleted(); });
    }
    return 0;
}

// ---- For the panels

int QuestSystem::Target() const { return Current() ? Current()->Target : 1; }
int QuestSystem::CurrentNumber() const { return std::min(stage + 1, TotalCount()); }
std::string QuestSystem::Title() const { return Current() ? Current()->Title : "The First Light"; }
std::string QuestSystem::Reward() const { return Current() ? Current()->Reward : "Chapter complete"; }

std::string QuestSystem::Description() const
{
    if (!Current()) return "The settlement has become a true frontier colony.";
    if (const std::string problem = BondProblem(); !problem.empty()) return problem;
    switch (StorageProblem())
    {
    case DeliveryFailureKind::None: return Current()->Description;
    case DeliveryFailureKind::Stockpile_Filter_Blocks_This_Resource:
        return Fill("No Stockpile accepts {0}. Open the Stockpile below and let it accept {0} again.",
                    ColonyLogisticsSystem::ShortName(GoodsOf(stage)));
    default: return StorageRecoveryDescription(stage);
    }
}

SettlerAgent* QuestSystem::FounderWithOtherCompany() const
{
    const QuestDefinition* quest = Current();
    const bool asksForBond =
        quest && (quest->Objective == QuestObjective::FounderBond ||
                  (quest->FamilyStage == FamilyLifeStage::Partners && game->FounderBond() < FamilySystem::PartnerBond));
    if (!asksForBond || !game->Relationships || game->Settlers().size() < 2) return nullptr;
    SettlerAgent *first = game->Settlers()[0], *second = game->Settlers()[1];
    // Nothing brings them together before both are here.
    if (!first || !second || first->IsOnExpedition() || second->IsOnExpedition()) return nullptr;
    if (game->Relationships->GetPartner(*first) != second) return first;
    return game->Relationships->GetPartner(*second) != first ? second : nullptr;
}

std::string QuestSystem::BondProblem() const
{
    const SettlerAgent* founder = FounderWithOtherCompany();
    if (!founder) return {};
    const SettlerAgent* other = game->Settlers()[founder == game->Settlers()[0] ? 1 : 0];
    // The button has another word before it during a quarrel, but always the name.
    return Fill("{0} now keeps {1} company, which doesn't count here. In {0}'s Jobs & More, tap that name until it "
                "says {2}.",
                founder->DisplayName(), game->Relationships->GetPartner(*founder)->DisplayName(), other->DisplayName());
}

DeliveryFailureKind QuestSystem::StorageProblem() const
{
    using enum DeliveryFailureKind;
    if (!IsStorageBlocked()) return None;
    // Where a full one accepts them, whoever followed the other advice would block them there.
    return game->Logistics->IsAccepted(GoodsOf(stage)) ? Storage_Full_Upgrade_Or_Build_Another_Stockpile
                                                       : Stockpile_Filter_Blocks_This_Resource;
}

bool QuestSystem::IsStorageBlocked() const
{
    if (IsComplete() || !game || !game->Logistics) return false;
    const ColonyLogisticsSystem& storage = *game->Logistics;
    return ShouldOfferStorageRecovery(stage, storage.StockpileCount() > 0, storage.CanStore(ResourceKind::Wood),
                                      storage.CanStore(ResourceKind::Stone));
}

bool QuestSystem::ShouldOfferStorageRecovery(int stage, bool hasStockpile, bool canStoreWood, bool canStoreStone)
{
    return hasStockpile && ((stage == WoodStage && !canStoreWood) || (stage == StoneStage && !canStoreStone));
}

std::string QuestSystem::StorageRecoveryDescription(int stage)
{
    return std::string("Storage is full. Open the Stockpile below and upgrade it before ") +
           (stage == WoodStage ? "cutting wood" : "mining stone") + ".";
}
}
