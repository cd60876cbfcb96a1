#include "engine/core/Time.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/residents/ColonyResidents.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/society/family/FamilySystem.h"

#include <algorithm>
#include <iterator>

// How the child gets its name, and keeps it.
namespace Vantreth
{
namespace
{
using enum FamilyLifeStage;
constexpr const char* ChildNames[] = {"Lyra", "Finn", "Mira", "Cael", "Elowen", "Theo", "Jun", "Sora"};
constexpr int ChildNameCount = static_cast<int>(std::size(ChildNames));
}

std::string FamilySystem::ChildDisplayName() const
{
    if (isNameConfirmed && !IsBlank(childName)) return childName;
    return stage > Expecting ? "Newborn" : "Future child";
}

std::string FamilySystem::SuggestedChildName(int offset) const
{
    return ChildNames[(std::max(0, offset) + FamilySeed()) % ChildNameCount];
}

bool FamilySystem::TryConfirmChildName(const std::string& requestedName, std::string& message)
{
    std::string name;
    if (stage < Baby) return Refuse(message, "The child can be named when the birth is announced.");
    if (isNameConfirmed) return Refuse(message, "{0}'s birth name is already recorded.", childName);
    if (!SettlerAgent::TryNormalizeResidentName(requestedName, name, message)) return false;
    if (!game->Residents->IsNameFree(name, nullptr, message)) return false;

    childName = name;
    isNameConfirmed = true;
    // The young life begins with its name.
    if (stage == Baby)
    {
        stageStartedUnix = child.LastNeedsUnix = Time::Utc();
        nextStageUnix = stageStartedUnix + DurationFor(Baby);
    }
    RefreshYoungChildVisual();
    Remember(name + " Was Born", Fill("{0} and {1} welcomed {2}. The name is now part of the colony's lineage.",
                                      FounderName(0), FounderName(1), name));
    LetQuestsLook();
    game->RequestSave();
    message = Fill("Welcome, {0}. Direct family care is now available.", name);
    return true;
}

void FamilySystem::SettleOnSuggestedName()
{
    const auto isTaken = [this] {
        std::string ignored;
        return !game->Residents->IsNameFree(childName, nullptr, ignored);
    };
    for (int offset = 0; offset < ChildNameCount && isTaken(); ++offset) childName = SuggestedChildName(offset);
    const std::string last = childName;
    for (int number = 2; isTaken(); ++number) childName = Fill("{0} {1}", last, number);
    isNameConfirmed = true;
}

void FamilySystem::OnResidentRenamed(const SettlerAgent& resident)
{
    if (!game || stage != Adult || resident.Generation() <= 0 || resident.AppearanceSeed() != childAppearanceSeed)
        return;
    childName = resident.DisplayName();
    isNameConfirmed = true;
    game->RequestSave();
}
}
