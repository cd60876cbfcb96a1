#include "game/residents/SettlerAgent.h"

#include "game/residents/SettlerState.h"
#include "game/root/VantrethGame.h"

namespace Vantreth
{
SettlerAgent::SettlerAgent() : state(std::make_unique<SettlerState>()) {}

SettlerAgent::~SettlerAgent() = default;

SettlerState& SettlerState::Of(const SettlerAgent& resident) { return *resident.state; }

void SettlerAgent::Configure(VantrethGame& owner, const SettlerSaveData& saved)
{
    state->Game = &owner;
    Record = saved;
    Object().SetName("Settler_" + Record.DisplayName);
}

const std::string& SettlerAgent::CurrentActivity() const { return state->CurrentActivity; }
}
