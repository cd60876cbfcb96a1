#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

#include <string>

// The colony's journal of dated entries.
namespace Vantreth
{
enum class ChronicleCategory : int;

class ColonyChronicleSystem : public Component
{
public:
    virtual void Record(const std::string& /*title*/, const std::string& /*detail*/, ChronicleCategory,
                        bool /*requestSave*/)
    {}
};
}
