#pragma once

#include "game/economy/MealQualityKind.h"
#include "game/economy/ResourceKind.h"
#include "game/residents/IllnessKind.h"
#include "game/residents/SettlerWorkFocus.h"
#include "game/save/ResidentMemorySaveData.h"

#include <cstdint>
#include <span>
#include <string>
#include <vector>

namespace Engine
{
struct JsonField;
}

// One resident.
namespace Vantreth
{
struct SettlerSaveData
{
    std::string Id;
    std::string DisplayName;
    bool NameChangeUsed = false;
    float X = 0;
    float Y = 0;
    float Z = 0;
    float Trust = 0;
    int AppearanceSeed = 0;
    float Health = 100;
    float Happiness = 78;
    float Hunger = 82;
    float Energy = 86;
    float Thirst = 86;
    float Warmth = 82;
    float Comfort = 68;
    float SocialNeed = 72;
    float Safety = 74;
    int MealsEnjoyed = 0;
    int FavoriteMealsServed = 0;
    int PoorMealsEaten = 0;
    MealQualityKind LastMealQuality = MealQualityKind::Simple;
    std::string LastMealName;
    std::int64_t LastMealUnix = 0;
    IllnessKind Illness = IllnessKind::None;
    float IllnessSeverity = 0;
    std::int64_t IllnessStartedUnix = 0;
    std::int64_t IllnessProtectionEndsUnix = 0;
    SettlerWorkFocus WorkFocus = SettlerWorkFocus::None;
    int Level = 1;
    int Experience = 0;
    int SkillPoints = 0;
    int IndustryRank = 0;
    int GuardianRank = 0;
    int CommunityRank = 0;
    bool HasHuntingBow = false;
    bool HasIronSword = false;
    bool HasPaddedArmor = false;
    std::string SocialPartnerId;
    std::string ParentOneId;
    std::string ParentTwoId;
    int Generation = 0;
    std::string HomeBuildingId;
    int HomeSlotIndex = -1;
    bool IsCaptured = false;
    std::string CapturedByFactionId;
    std::int64_t CapturedUnix = 0;
    int CarriedGameFood = 0;
    std::string CarriedGameName;
    bool CarriedFoodIsCrop = false;
    ResourceKind CarriedResourceKind = ResourceKind::Wood;
    int CarriedResourceAmount = 0;
    std::vector<int> ScheduleBlocks;
    std::vector<int> JobPriorities;
    bool RoutineCustomized = false;
    std::vector<ResidentMemorySaveData> Memories;

    static std::span<const Engine::JsonField> JsonFields();
};
}
