/*
 * Starts and ends a service process and sets its clock; its address and process id are kept in
 * Settings, where later calls find them.
 */
#include "tests/drive/LocalService.h"

#include "tests/support/ServiceProcess.h"
#include "tests/support/ServiceTester.h"

#include <csignal>
#include <utility>

void StartLocalService(Settings& settings, const std::string& port)
{
    // With an address already set, from an option or from before a restart, nothing is started.
    if (!settings.Service.empty()) return;
    const auto process = Online::ServiceProcess::Start({"--data", settings.Data + "/service", "--port", port, "--test"},
                                                       settings.Data + "/service.log");
    settings.Service = process.Address;
    settings.ServiceProcess = process.Id;
}

void EndLocalService(Settings& settings)
{
    // The id becomes 0, so SetServiceClock posts nothing more to it.
    Online::ServiceProcess{settings.Service, std::exchange(settings.ServiceProcess, 0)}.End(SIGTERM);
}

void SetServiceClock(const Settings& settings, std::int64_t utc)
{
    if (settings.ServiceProcess == 0) return;
    Online::ServiceTester(settings.Service).Post("/test/config", {{"utc", utc}});
}
