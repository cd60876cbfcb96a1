#pragma once

#include <optional>

// How the player looks after a resident: talk, a shared meal, a gift of food, another partner. Everything is checked
// before anything changes, and each act shows its outcome as one toast; a refused one has changed nothing.
namespace Vantreth
{
class SettlerAgent;
class VantrethGame;
struct MealExperience;
enum class Lesson : int;
enum class RationPolicy : int;

struct SocialActions
{
    // The lesson that teaches to care for somebody lets nobody wait.
    static bool CanUseTalkAction(Lesson lesson, bool selectedCanSocialize, bool partnerCanSocialize);
    static void TryTalk(VantrethGame& game, SettlerAgent* selected);
    static void TryShareMeal(VantrethGame& game, SettlerAgent* selected);
    static void TryGiveFood(VantrethGame& game, SettlerAgent* selected);
    // With whoever it has the oldest quarrel with.
    static void TryMendQuarrel(VantrethGame& game, SettlerAgent* selected);
    static void CycleSocialPartner(VantrethGame& game, SettlerAgent* selected);
    // A prepared serving, else raw food. There is no experience while nobody looks after the colony's welfare. The
    // ration is the one in force, unless another one is served.
    static bool TryServeAvailableMeal(VantrethGame& game, SettlerAgent* resident, int rawFallbackCost,
                                      std::optional<MealExperience>& experience, bool& prepared,
                                      std::optional<RationPolicy> served = {});
};
}
