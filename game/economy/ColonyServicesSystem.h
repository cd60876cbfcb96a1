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
struct VantrethSaveData;

class ColonyServicesSystem final : public Component
{
public:
    // What rest in the own bed costs and gives.
    static constexpr int ShelterRestFoodCost = 2;
    static constexpr int ShelterRestHealthRecovery = 18;

    void Configure(VantrethGame& owner, const VantrethSaveData& loaded);
    void Capture(VantrethSaveData& record) const;

    bool HasKitchen() const;
    bool HasClinic() const;
    bool SupperReady() const;
    std::string SupperCountdown() const;
    int SupperServingCost() const;
    int IllResidentCount() const;
    int SuppersHosted() const { return communalSuppers; }
    int PatientsTreated() const { return patientsTreated; }
    // A feast for everybody who is there, from the pantry.
    bool TryHostSupper(std::string& message);

    // The resident most in need of care, or none.
    SettlerAgent* FindMostInjured() const;
    bool TryTreatMostInjured(std::string& message);
    // With medicine, else in the patient's own bed.
    bool TryTreatResident(SettlerAgent* patient, std::string& message);
    bool TryProvideShelterRecovery(SettlerAgent* patient, std::string& message);
    bool TryRestMostInjured(std::string& message);
    std::string ResidentCarePrompt(const SettlerAgent* patient) const;
    std::string ResidentCareActionHint(const SettlerAgent* patient) const;
    // Empty while something can be done for the patient.
    std::string WhatBlocksCare(const SettlerAgent& patient) const;

private:
    bool TryFindPatient(const char* withoutClinic, SettlerAgent*& patient, std::string& message) const;
    void TreatInClinic(SettlerAgent& patient, std::string& message);
    void GiveFirstAid(SettlerAgent& patient, std::string& message);
    void Record(const std::string& title, const std::string& detail) const;

    Handle<VantrethGame> game;
    int communalSuppers = 0;
    int patientsTreated = 0;
    std::int64_t nextSupperUnix = 0;
};
}
