#pragma once

#include "game/economy/ResourceKind.h"

#include <span>

namespace Engine
{
struct JsonField;
}

// A tree or stone that grew back during play. The seeded ones are never saved.
namespace Vantreth
{
struct ResourceNodeSaveData
{
    int Id = 0;
    ResourceKind Kind = ResourceKind::Wood;
    int Remaining = 0;

    static std::span<const Engine::JsonField> JsonFields();
};
}
