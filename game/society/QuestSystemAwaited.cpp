// Neutral answers of what is still being built. Whoever defines one of these operations needs to change nothing here.
#include "game/society/QuestSystem.h"

#include <type_traits>

#define AWAITED __attribute__((weak))

namespace Vantreth
{
AWAITED int QuestSystem::Stage() const { return {}; }
AWAITED int QuestSystem::Progress() const { return {}; }
AWAITED int QuestSystem::Target() const { return {}; }
AWAITED int QuestSystem::TotalCount() const { return {}; }
AWAITED int QuestSystem::CurrentNumber() const { return {}; }
AWAITED std::string QuestSystem::Title() const { return {}; }
AWAITED std::string QuestSystem::Description() const { return {}; }
AWAITED std::string QuestSystem::Reward() const { return {}; }
AWAITED bool QuestSystem::IsStorageBlocked() const { return {}; }
}
