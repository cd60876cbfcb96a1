#pragma once

// What a resident grows into, how much it keeps in mind, and what it is armed with.
//
// For the folders game/residents and game/appearance only.
namespace Vantreth
{
class SettlerAgent;
struct SettlerSaveData;

constexpr int MostLevels = 20;
constexpr int MostRanks = 5;
// The oldest are forgotten first.
constexpr int MostMemories = 6;
// Of a memory, for better or worse.
constexpr int StrongestMood = 20;

// All that it takes to leave this level.
constexpr int ExperienceOfLevel(int level) { return 15 * level + 20; }

struct Weapon
{
    const char* Name;
    float Damage;
    float Range;
    float Cooldown;
};
const Weapon& WeaponOf(const SettlerSaveData& record);

// From the seed of its looks.
void ConfigureTrait(SettlerAgent& resident);
// Anew whenever its rank in community has changed.
void RefreshSocialBondMultiplier(SettlerAgent& resident);
}
