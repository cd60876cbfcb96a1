#pragma once

#include "game/society/ColonyRequestKind.h"

#include <span>

namespace Engine
{
struct JsonField;
}

// One wish of the colony in the current round.
namespace Vantreth
{
struct ColonyRequestSaveData
{
    ColonyRequestKind Kind = ColonyRequestKind::GatherWood;
    int Target = 0;
    int StartValue = 0;
    bool Claimed = false;

    static std::span<const Engine::JsonField> JsonFields();
};
}
