#include "game/residents/Newcomers.h"

#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/Engine.h"
#include "game/residents/Upbringing.h"

#include <algorithm>

namespace Vantreth
{
namespace
{
SettlerSaveData Resident(const std::string& id, const std::string& name, int appearanceSeed)
{
    SettlerSaveData record;
    record.Id = id;
    record.DisplayName = name;
    record.AppearanceSeed = appearanceSeed;
    return record;
}

// The share of a need that the grown child keeps, above a ground that nobody loses.
float Kept(float need, float share, float ground, float most)
{
    return std::clamp(need * share + ground, ground, most);
}
}

SettlerSaveData Newcomers::Visitor(int visitorSequence, const std::string& name, int appearanceSeed, float trust)
{
    const std::string id = Fill("visitor_{0}_{1}", std::max(1, visitorSequence), Replace(ToLower(name), " ", "_"));
    SettlerSaveData record = Resident(id, name, appearanceSeed);
    record.Trust = std::clamp(trust, 0.0f, 100.0f);
    record.Happiness = 82;
    record.Hunger = 76;
    record.Energy = 84;
    return record;
}

SettlerSaveData Newcomers::Specialist(const std::string& residentId, const std::string& name, int appearanceSeed)
{
    SettlerSaveData record = Resident(residentId, name, appearanceSeed);
    record.Trust = 75;
    record.Happiness = 90;
    record.Hunger = 86;
    record.Energy = 90;
    return record;
}

SettlerSaveData Newcomers::GrownChild(const std::string& name, int appearanceSeed, const Upbringing& upbringing)
{
    SettlerSaveData record = Resident("child_" + ToLower(name), name, appearanceSeed);
    record.Level = upbringing.Development >= 86 ? 3 : upbringing.Development >= 68 ? 2 : 1;
    record.Trust = Kept(upbringing.FamilyBond, 0.48f, 35, 88);
    record.Health = Kept(upbringing.Nutrition, 0.24f, 76, 100);
    record.Happiness = Kept(upbringing.Comfort, 0.32f, 60, 94);
    record.Hunger = Kept(upbringing.Nutrition, 0.36f, 58, 94);
    record.Energy = Kept(upbringing.Comfort, 0.22f, 72, 94);
    record.SkillPoints = upbringing.CareActions > 7 ? 1 : 0;
    record.IndustryRank = upbringing.Learning >= 72 ? 1 : 0;
    record.GuardianRank = upbringing.Comfort >= 72 && upbringing.Development >= 88 ? 1 : 0;
    record.CommunityRank = upbringing.FamilyBond >= 72 ? 1 : 0;
    record.ParentOneId = "ada";
    record.ParentTwoId = "rowan";
    record.Generation = 1;
    return record;
}
}
