// Neutral answers of what is still being built. Whoever defines one of these operations needs to change nothing here.
#include "game/economy/ColonyServicesSystem.h"

#include <type_traits>

#define AWAITED __attribute__((weak))

namespace Vantreth
{
AWAITED bool ColonyServicesSystem::HasKitchen() const { return {}; }
AWAITED bool ColonyServicesSystem::HasClinic() const { return {}; }
AWAITED bool ColonyServicesSystem::SupperReady() const { return {}; }
AWAITED std::string ColonyServicesSystem::SupperCountdown() const { return {}; }
AWAITED int ColonyServicesSystem::SupperServingCost() const { return {}; }
AWAITED int ColonyServicesSystem::IllResidentCount() const { return {}; }
AWAITED int ColonyServicesSystem::SuppersHosted() const { return {}; }
AWAITED int ColonyServicesSystem::PatientsTreated() const { return {}; }
AWAITED bool ColonyServicesSystem::TryHostSupper(std::string&) { return {}; }
AWAITED SettlerAgent* ColonyServicesSystem::FindMostInjured() const { return {}; }
AWAITED bool ColonyServicesSystem::TryTreatMostInjured(std::string&) { return {}; }
AWAITED bool ColonyServicesSystem::TryTreatResident(SettlerAgent*, std::string&) { return {}; }
AWAITED bool ColonyServicesSystem::TryProvideShelterRecovery(SettlerAgent*, std::string&) { return {}; }
AWAITED bool ColonyServicesSystem::TryRestMostInjured(std::string&) { return {}; }
AWAITED std::string ColonyServicesSystem::ResidentCarePrompt(const SettlerAgent*) const { return {}; }
AWAITED std::string ColonyServicesSystem::ResidentCareActionHint(const SettlerAgent*) const { return {}; }
AWAITED std::string ColonyServicesSystem::CareActionHint(bool, bool, bool, bool) { return {}; }
}
