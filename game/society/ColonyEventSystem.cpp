#include "game/society/ColonyEventSystem.h"

#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "game/economy/CraftRecipeId.h"
#include "game/economy/ProductionSystem.h"
#include "game/economy/ResearchSystem.h"
#include "game/frontier/WildlifeKind.h"
#include "game/frontier/raiders/RaiderIncursionSystem.h"
#include "game/frontier/wildlife/FrontierThreatSystem.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/ColonyProgression.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/sound/VantrethAudio.h"

#include <algorithm>

namespace Vantreth
{
namespace
{
constexpr std::int64_t FirstDecisionSeconds = 480;
constexpr std::int64_t LongestWaitSeconds = 720;
// Colonies from before there were decisions have waited long enough.
constexpr int VersionWithDecisions = 11;
constexpr std::int64_t FirstDecisionOfOldColonySeconds = 12;

constexpr ColonyEventDefinition Events[] = {
    {"The Fallen Signal",
     "Scout report",
     "Scouts found a wind-bent relay mast blinking weakly beyond the shallows. Its old cells may still hold charge, "
     "but "
     "the frame itself would make valuable building stock.",
     {{"Recover the Cells", "Carefully trace the remaining circuits.", "+6 embers, +2 ore, +5 insight"},
      {"Strip the Mast", "Dismantle the whole frame for immediate supplies.", "+8 wood, +10 stone, +2 insight"}}},
    {"A Hungry Flock",
     "Boundary watch",
     "A large flock of half-wild chickens has begun scratching near the settlement edge. They could learn to stay near "
     "the colony—or fill the cooking pots tonight.",
     {{"Scatter Grain", "Spend 4 food and let the flock settle nearby.", "Trust +2, morale +8, +4 insight"},
      {"Hunt for Stores", "Take the sure meal before the birds scatter.", "+9 food, morale -3"}}},
    {"The Broken Cart",
     "Trail discovery",
     "A merchant cart lies abandoned in the mud, still piled with cut timber and stone. Its axle is ruined, but a "
     "shaped timber part could make it roll again.",
     {{"Repair the Axle", "Use 1 crafted timber part to bring back the full load.", "+20 wood, +12 stone, +6 insight"},
      {"Salvage by Hand", "Carry what the crew can lift without special parts.", "+9 wood, +5 stone, energy -5"}}},
    {"Tracks at the Boundary",
     "Hunter warning",
     "Fresh tiger tracks circle the newest work sites. The colony must either meet the predator in the brush or "
     "reinforce the approach before nightfall.",
     {{"Form a Hunting Party", "Residents face the danger together and bring back meat.",
       "+12 food, trust +3, minor wounds"},
      {"Raise a Stone Barrier", "Use 1 crafted stone brick to turn the animal away.", "Morale +7, +7 insight"}}},
    {"The Sealed Cache",
     "Ruins excavation",
     "A rusted clinic locker has been uncovered beneath old masonry. Two medicine packets remain sealed, and a passing "
     "trail trader is already asking to barter for them.",
     {{"Keep the Medicine", "Store the packets for automatic emergency treatment.", "+2 medicine packs, morale +4"},
      {"Trade the Packets", "Exchange the rare find for supplies now.", "+14 food, +5 embers"}}},
    {"A Night of Stories",
     "Hearth gathering",
     "The work fires burn low and every resident has a story they have never shared. A small feast could turn this "
     "evening into a lasting colony tradition.",
     {{"Share a Feast", "Spend 5 food and invite everyone to the fire.", "Bond +6, trust +3, morale +10"},
      {"Keep a Quiet Watch", "Rest in shifts and listen to the night.", "Energy +12, +3 insight"}}},
};
constexpr int EventCount = static_cast<int>(std::size(Events));

// What a choice really does; its preview only says so much.
struct Outcome
{
    const char* Result;
    int FoodCost = 0;
    // One crafted thing; none below 0.
    int PartCost = -1;
    const char* Requirement = "";
    // For everybody.
    float Trust = 0, Happiness = 0, Energy = 0, Wounds = 0;
    int Wood = 0, Stone = 0, Food = 0, IronOre = 0, Embers = 0, Insight = 0;
    int Medicine = 0;
    float FounderBond = 0;
    int Tigers = 0;
};
constexpr int TimberPart = static_cast<int>(CraftRecipeId::TimberParts);
constexpr int StoneBrick = static_cast<int>(CraftRecipeId::StoneBricks);

constexpr Outcome Outcomes[EventCount][2] = {
    {{.Result = "The relay cells still held a charge: +6 embers, +2 ore, +5 insight.",
      .IronOre = 2,
      .Embers = 6,
      .Insight = 5},
     {.Result = "The mast became useful stock: +8 wood, +10 stone, +2 insight.", .Wood = 8, .Stone = 10, .Insight = 2}},
    {{.Result = "The flock settled near the colony. Residents gained trust and morale.",
      .FoodCost = 4,
      .Requirement = "Needs 4 food",
      .Trust = 2,
      .Happiness = 8,
      .Insight = 4},
     {.Result = "The hunt filled the stores with 9 food, though not everyone approved.", .Happiness = -3, .Food = 9}},
    {{.Result = "The repaired cart hauled everything home: +20 wood, +12 stone, +6 insight.",
      .PartCost = TimberPart,
      .Requirement = "Needs 1 timber part",
      .Wood = 20,
      .Stone = 12,
      .Insight = 6},
     {.Result = "Hand salvage recovered 9 wood and 5 stone, but exhausted the crew.",
      .Happiness = -2,
      .Energy = -5,
      .Wood = 9,
      .Stone = 5}},
    {{.Result = "The hunting party prevailed: +12 food and shared trust, with minor wounds.",
      .Trust = 3,
      .Happiness = 5,
      .Wounds = 6,
      .Food = 12,
      .Tigers = 1},
     {.Result = "A stone barrier turned the tiger away. Morale rose and the design yielded insight.",
      .PartCost = StoneBrick,
      .Requirement = "Needs 1 stone brick",
      .Trust = 1,
      .Happiness = 7,
      .Insight = 7}},
    {{.Result = "Two sealed medicine packs were added to the Workshop stock.", .Happiness = 4, .Medicine = 2},
     {.Result = "A trail trader exchanged the medicine for 14 food and 5 embers.", .Food = 14, .Embers = 5}},
    {{.Result = "The shared feast became a colony memory. Bond, trust, and morale increased.",
      .FoodCost = 5,
      .Requirement = "Needs 5 food",
      .Trust = 3,
      .Happiness = 10,
      .Insight = 6,
      .FounderBond = 6},
     {.Result = "A quiet watch restored energy and revealed useful patterns in the night.",
      .Happiness = 2,
      .Energy = 12,
      .Insight = 3}},
};

// Counters from a save can be any: the sum wraps.
int Mixed(int seed, std::uint32_t factor, int sequence, std::uint32_t otherFactor, int resolved)
{
    return static_cast<std::int32_t>(static_cast<std::uint32_t>(seed) + factor * static_cast<std::uint32_t>(sequence) +
                                     otherFactor * static_cast<std::uint32_t>(resolved));
}

bool IsEstablished(const VantrethGame* game)
{
    return ColonyProgression::CurrentStage(game) >= ColonyProgression::EstablishedColonyStage;
}

void Apply(VantrethGame& game, const Outcome& outcome)
{
    if (outcome.FoodCost > 0) game.Inventory->Spend(0, 0, outcome.FoodCost, 0, 0);
    if (outcome.PartCost >= 0) game.Production->TrySpendCrafted(static_cast<CraftRecipeId>(outcome.PartCost), 1);
    for (SettlerAgent* resident : game.Settlers())
    {
        if (!resident) continue;
        resident->AddTrust(outcome.Trust);
        resident->AddHappiness(outcome.Happiness);
        resident->AddEnergy(outcome.Energy);
        if (outcome.Wounds > 0) resident->TakeDamage(outcome.Wounds, nullptr);
    }
    const std::pair<ResourceKind, int> goods[] = {{ResourceKind::Wood, outcome.Wood},
                                                  {ResourceKind::Stone, outcome.Stone},
                                                  {ResourceKind::Food, outcome.Food},
                                                  {ResourceKind::IronOre, outcome.IronOre},
                                                  {ResourceKind::Embers, outcome.Embers}};
    for (const auto& [kind, amount] : goods)
        if (amount > 0) game.Inventory->Add(kind, amount, true);
    if (outcome.Insight > 0 && game.Research) game.Research->AddInsight(outcome.Insight);
    if (outcome.Medicine > 0 && game.Production)
        game.Production->GrantCrafted(CraftRecipeId::MedicinePack, outcome.Medicine);
    game.AddFounderBond(outcome.FounderBond);
    for (int i = 0; i < outcome.Tigers; ++i) game.RecordWildlifeDefeated(WildlifeKind::Tiger);
}
}

std::span<const ColonyEventDefinition> ColonyEventSystem::Definitions() { return Events; }

void ColonyEventSystem::Configure(VantrethGame& owner, const VantrethSaveData& loaded)
{
    game = &owner;
    seed = loaded.Seed;
    activeEvent =
        loaded.ActiveColonyEvent >= 0 && loaded.ActiveColonyEvent < EventCount ? loaded.ActiveColonyEvent : -1;
    nextEventUnix = loaded.NextColonyEventUnix;
    sequence = std::max(0, loaded.ColonyEventSequence);
    resolvedCount = std::max(0, loaded.ColonyEventsResolved);

    const std::int64_t now = Time::Utc();
    if (!IsEstablished(game))
    {
        if (HasActiveEvent() || nextEventUnix <= now) nextEventUnix = now + FirstDecisionSeconds;
        activeEvent = -1;
    }
    else if (!HasActiveEvent() && nextEventUnix <= 0)
        nextEventUnix =
            now + (loaded.Version < VersionWithDecisions ? FirstDecisionOfOldColonySeconds : FirstDecisionSeconds);
}

void ColonyEventSystem::Capture(VantrethSaveData& record) const
{
    record.ActiveColonyEvent = activeEvent;
    record.ColonyEventSequence = sequence;
    record.NextColonyEventUnix = nextEventUnix;
    record.ColonyEventsResolved = resolvedCount;
}

void ColonyEventSystem::OnUpdate()
{
    if (!game || HasActiveEvent() || Time::Unscaled() < nextCheck) return;
    nextCheck = Time::Unscaled() + 1;
    // No wait is longer than that, even where the clock was set back.
    nextEventUnix = std::min(nextEventUnix, Time::Utc() + LongestWaitSeconds);
    if (!game->BootstrapComplete() || Time::Utc() < nextEventUnix || !IsEstablished(game)) return;
    // An attack takes the place of the button that leads to a decision.
    if ((game->Raiders && game->Raiders->HasActiveThreat()) || (game->Threats && game->Threats->HasActiveThreat()))
        return;

    activeEvent = ChosenPlace(Mixed(seed, 5, sequence, 2, resolvedCount), EventCount);
    sequence = CappedSum(sequence, 1);
    game->Announce(Fill("Colony decision: {0}. Tap COLONY DECISION to respond.", ActiveEvent()->Title));
    game->RequestSave();
}

const ColonyEventDefinition* ColonyEventSystem::ActiveEvent() const
{
    return HasActiveEvent() ? &Events[activeEvent] : nullptr;
}

bool ColonyEventSystem::CanChoose(int choice, std::string& requirement) const
{
    requirement.clear();
    if (!HasActiveEvent() || choice < 0 || choice > 1)
        return Refuse(requirement, "This decision is no longer available.");
    const Outcome& outcome = Outcomes[activeEvent][choice];
    const bool hasPart =
        outcome.PartCost < 0 ||
        (game->Production && game->Production->CraftedCount(static_cast<CraftRecipeId>(outcome.PartCost)) > 0);
    if (hasPart && game->Inventory->Get(ResourceKind::Food) >= outcome.FoodCost) return true;
    requirement = outcome.Requirement;
    return false;
}

bool ColonyEventSystem::TryChoose(int choice, std::string& message)
{
    if (!CanChoose(choice, message)) return false;
    const Outcome& outcome = Outcomes[activeEvent][choice];
    Apply(*game, outcome);
    message = outcome.Result;
    activeEvent = -1;
    resolvedCount = CappedSum(resolvedCount, 1);
    nextEventUnix = Time::Utc() + NextDelaySeconds();
    if (game->Audio) game->Audio->PlaySocial();
    game->RequestSave();
    return true;
}

std::int64_t ColonyEventSystem::NextDelaySeconds() const
{
    return FirstDecisionSeconds +
           ChosenPlace(Mixed(seed, 37, sequence, 11, resolvedCount), LongestWaitSeconds - FirstDecisionSeconds + 1);
}
}
