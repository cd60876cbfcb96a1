#pragma once

#include "game/save/SettlerSaveData.h"

#include <string>

// Who can join a running colony, and what each brings along. All other values are those of a new founder.
namespace Vantreth
{
struct Upbringing;

struct Newcomers
{
    static SettlerSaveData Visitor(int visitorSequence, const std::string& name, int appearanceSeed, float trust);
    static SettlerSaveData Specialist(const std::string& residentId, const std::string& name, int appearanceSeed);
    static SettlerSaveData GrownChild(const std::string& name, int appearanceSeed, const Upbringing& upbringing);
};
}
