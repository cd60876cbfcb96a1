#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

#include <string>

// Who sleeps in which bed.
namespace Vantreth
{
class SettlerAgent;

class ResidentHousingSystem : public Component
{
public:
    virtual int HousedCount() const { return 0; }
    virtual std::string Summary() const { return {}; }
    virtual bool IsHoused(const SettlerAgent&) const { return false; }
    virtual bool IsShelterHoused(const SettlerAgent&) const { return false; }
};
}
