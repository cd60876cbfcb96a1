#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"
#include "game/society/story/Quests.h"

#include <deque>
#include <string>

// The story chain: tasks taken strictly one after another. Nothing is counted here. Whatever the chain is told, it
// measures its current task anew from counters that the colony keeps anyway, so earlier work counts by itself.
namespace Vantreth
{
class SettlerAgent;
class VantrethGame;
enum class DeliveryFailureKind : int;
enum class ResourceKind : int;
struct VantrethSaveData;

// What the tasks of the first hour measure, all taken at the same moment.
struct FirstHourQuestSnapshot
{
    int WoodGathered = 0;
    int StoneGathered = 0;
    float FounderBond = 0;
    int ShelterCount = 0;
    int StockpileCount = 0;
    int HappinessBreaks = 0;
    int WildlifeDefeated = 0;
    int FarmCount = 0;
    int HearthCount = 0;
    int WoodenGateCount = 0;
    int WoodenWallCount = 0;
    int UnlockRadius = 0;
};

class QuestSystem final : public Component
{
public:
    static constexpr int FirstHourLastStage = 12;

    void Configure(VantrethGame& owner, const VantrethSaveData& loaded);
    void Capture(VantrethSaveData& record) const;
    void OnUpdate() override;

    // Measures, rewards and goes on, through several tasks if their targets are met. Nothing happens before the boot is
    // complete: without residents and buildings everything would measure wrong.
    void ReconcileProgress();

    // ---- What the other systems report
    void NotifyResourceGathered(ResourceKind, int) { ReconcileProgress(); }
    void NotifyBuildingPlaced(BuildingKind) { ReconcileProgress(); }
    void NotifyExpanded() { ReconcileProgress(); }
    void NotifyWildlifeDefeated() { ReconcileProgress(); }
    void NotifyHappinessBreak() { ReconcileProgress(); }
    void NotifyRelationshipChanged() { ReconcileProgress(); }
    void NotifyZoneChanged() { ReconcileProgress(); }
    void NotifyResidentPlanChanged() { ReconcileProgress(); }
    void NotifyFarmLabor() { ReconcileProgress(); }
    void NotifyWorkshopLabor() { ReconcileProgress(); }
    void NotifyResourceSiteLabor() { ReconcileProgress(); }
    void NotifyCookingLabor() { ReconcileProgress(); }
    void NotifyWaterLabor() { ReconcileProgress(); }

    // ---- The current task, for the panels
    int Stage() const { return stage; }
    int Progress() const { return progress; }
    int Target() const;
    static int TotalCount() { return static_cast<int>(Quests().size()); }
    int CurrentNumber() const;
    bool IsComplete() const { return stage >= TotalCount(); }
    std::string Title() const;
    std::string Description() const;
    std::string Reward() const;
    // The founder who keeps others company while the task asks for the founders' bond; mostly nobody. It could talk for
    // hours, and the task would never count it.
    SettlerAgent* FounderWithOtherCompany() const;
    // Why the bond doesn't grow then, and what to tap; otherwise empty.
    std::string BondProblem() const;

    // No stockpile takes what the task asks for. The measured progress stays as it is.
    bool IsStorageBlocked() const;
    // Why not, or None. Nobody should pay for a larger stockpile when it is the filter that refuses the goods.
    DeliveryFailureKind StorageProblem() const;
    static bool ShouldOfferStorageRecovery(int stage, bool hasStockpile, bool canStoreWood, bool canStoreStone);
    static std::string StorageRecoveryDescription(int stage);

    static int FirstHourMeasure(int stage, const FirstHourQuestSnapshot& colony);

private:
    const QuestDefinition* Current() const
    {
        return IsComplete() ? nullptr : &Quests()[static_cast<std::size_t>(stage)];
    }
    FirstHourQuestSnapshot TakeSnapshot() const;
    int Measure(const QuestDefinition& quest) const;
    void CompleteCurrent(const QuestDefinition& quest);
    void RepeatWhatNobodyRead();

    Handle<VantrethGame> game;
    int stage = 0;
    int progress = 0;
    // What completed tasks have to say. Each is announced as soon as no other toast is up, or it would be read by
    // nobody: whoever reports to the chain shows a toast of its own right after.
    std::deque<std::string> unannounced;
    // The one whose toast has not been up long enough to be read.
    std::string announced;
    double readAt = 0;
    // It has been up before, or comes next for the second time.
    bool isRepeated = false;
};
}
