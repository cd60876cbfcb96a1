#pragma once

#include "tests/support/ServiceProcess.h"

#include <chrono>

namespace Online
{
// The online service with a data folder of its own. Both end with this object.
class RunningService
{
public:
    explicit RunningService(const std::vector<std::string>& options = {"--test"});
    RunningService(const RunningService&) = delete;
    RunningService& operator=(const RunningService&) = delete;
    ~RunningService();

    const std::string& Address() const { return process.Address; }
    const std::filesystem::path& Data() const { return data; }
    int ProcessId() const { return process.Id; }
    std::string Log() const;
    // The path of the link in the newest letter of its outbox.
    std::string MailedLink() const;

    // Sends the signal, waits for the end and returns how long it took.
    std::chrono::milliseconds End(int signal);
    void Restart(const std::vector<std::string>& options = {"--test"});

private:
    std::filesystem::path folder, data;
    ServiceProcess process;
};

std::string ReadFile(const std::filesystem::path& file);
}
