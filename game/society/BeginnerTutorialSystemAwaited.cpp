// Neutral answers of what is still being built. Whoever defines one of these operations needs to change nothing here.
#include "game/society/BeginnerTutorialSystem.h"

#include <type_traits>

#define AWAITED __attribute__((weak))

namespace Vantreth
{
AWAITED void BeginnerTutorialSystem::NotifyTasksOpened() {}
AWAITED int BeginnerTutorialSystem::CurrentNumber() const { return {}; }
AWAITED int BeginnerTutorialSystem::Target() const { return {}; }
AWAITED int BeginnerTutorialSystem::Progress() const { return {}; }
AWAITED std::string BeginnerTutorialSystem::Title() const { return {}; }
AWAITED std::string BeginnerTutorialSystem::Instruction() const { return {}; }
AWAITED std::string BeginnerTutorialSystem::ActionLabel() const { return {}; }
AWAITED void BeginnerTutorialSystem::AcceptWelcome() {}
AWAITED bool BeginnerTutorialSystem::ContinueResidentIntroduction() { return {}; }
}
