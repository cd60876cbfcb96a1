#pragma once

#include "game/residents/SettlerState.h"

#include <cstdint>

// What a resident's body asks for: food, drink and warmth, getting over an illness, sleep and breaks. Made where it is
// needed and kept nowhere.
//
// For the folders game/residents and game/appearance only.
namespace Vantreth
{
class SettlerAgent;
class VantrethGame;
struct SettlerSaveData;
enum class Lesson : int;

// So tired somebody goes to sleep at any hour.
constexpr float CriticalEnergy = 14;
// So tired it needs a break.
constexpr float TiringEnergy = 22;
// Nobody works below it.
constexpr float MinimumRoutineWorkHealth = 26;
// Whoever is so thirsty or hungry takes water or food from the stock.
constexpr float PressingThirst = 38;
constexpr float PressingHunger = 30;
// So long nobody falls ill again after treatment. No protection is longer.
constexpr std::int64_t ClinicProtectionSeconds = 240;
// So near a shelter counts as its warmth and rest.
constexpr float NearShelter = 2.6f;

struct SettlerBody
{
    explicit SettlerBody(SettlerAgent& resident);

    // ---- In every frame
    void UpdateNeeds();
    void UpdateIllness();
    // It is well, however that came, and falls ill again after these times at the soonest.
    void EndIllness(std::int64_t protectedSeconds, double secondsUntilNextCheck);
    // From the stock, if it is hungry or thirsty.
    void EatAndDrink();

    // ---- Rest, breaks, warmth
    // Lies down, or is on its way. False without a bed that it can reach.
    bool TryGoToBed(bool scheduled, int scheduleSlot);
    bool TryBeginRest(bool scheduled, int scheduleSlot, bool forceRest);
    void LieDown(double seconds);
    void Wake(const Saying& activity);
    // A short one, or a medical one.
    void StartBreak(ResidentPause::Kind kind);
    // In its bed. False without one that it can reach: then it rests where it is.
    bool RestAsPatient();
    // Whoever has just been given something to do begins it first.
    void PutBreakOff();
    // Nor does its routine call it away from that for a while.
    void PutRoutineOff();
    // Some time after another one has ended.
    static double NextBreakTime(double lastEnd);
    bool TryBeginWarmup();
    // It has reached the fire.
    void WarmUp();
    // In every frame without work. Whoever has nothing to do goes from home to home, and to the fire if it burns.
    void SeekCompany();
    // With somebody to talk to, or down on the ground.
    void KeepCompany(ResidentPause::Kind kind, const Activity& activity, const Vector3& faceTarget, float duration,
                     float cooldown);

    // What a new colony's resident waits for, by the lesson, and why somebody without a bed does not sleep.
    static Saying OpeningIdleActivity(Lesson lesson);
    static Saying UnhousedRestActivity(Lesson lesson, bool scheduled);

    SettlerAgent& resident;
    SettlerState& state;
    SettlerSaveData& record;
    VantrethGame& game;
};
}
