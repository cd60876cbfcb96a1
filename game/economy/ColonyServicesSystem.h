#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

#include <cstdint>
#include <string>

// Communal suppers, and care for the hurt and the ill: with a clinic or without, with medicine, a bed or food. A
// refusal costs nothing.
namespace Vantreth
{
class SettlerAgent;
class VantrethGame;

class ColonyServicesSystem : public Component
{
public:
    bool HasKitchen() const;
    bool HasClinic() const;
    bool SupperReady() const;
    std::string SupperCountdown() const;
    int SupperServingCost() const;
    int IllResidentCount() const;
    int SuppersHosted() const;
    int PatientsTreated() const;
    bool TryHostSupper(std::string& message);

    // The resident most in need of care, or none.
    SettlerAgent* FindMostInjured() const;
    bool TryTreatMostInjured(std::string& message);
    bool TryTreatResident(SettlerAgent* patient, std::string& message);
    bool TryProvideShelterRecovery(SettlerAgent* patient, std::string& message);
    bool TryRestMostInjured(std::string& message);
    std::string ResidentCarePrompt(const SettlerAgent* patient) const;
    std::string ResidentCareActionHint(const SettlerAgent* patient) const;
    static std::string CareActionHint(bool hasMedicine, bool hasClinic, bool isHoused, bool hasRecoveryFood);
};
}
