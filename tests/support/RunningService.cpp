/*
 * Runs the online service as a process of its own, with its data and log in a fresh temporary
 * folder. A restart uses the same folder, so the service finds the data it left behind.
 */
#include "tests/support/RunningService.h"

#include <algorithm>
#include <csignal>
#include <fstream>
#include <sstream>
#include <stdlib.h>

namespace Online
{
RunningService::RunningService(const std::vector<std::string>& options)
{
    std::string pattern = std::filesystem::temp_directory_path() / "vantreth-service-XXXXXX";
    folder = mkdtemp(pattern.data());
    data = folder / "data";
    Restart(options);
}

RunningService::~RunningService()
{
    // The process has to be gone before its folder is removed, and SIGKILL cannot be ignored.
    End(SIGKILL);
    std::filesystem::remove_all(folder);
}

std::string RunningService::Log() const { return ReadFile(folder / "log"); }

std::string RunningService::MailedLink() const
{
    std::filesystem::path newest;
    // The greatest path wins, so the names of the letters have to sort by age.
    for (const auto& mail : std::filesystem::directory_iterator(data / "outbox"))
        newest = std::max(newest, mail.path());
    const std::string text = ReadFile(newest);
    // The result begins with the slash after the address and stops before the line's end.
    const size_t start = text.find(Address() + "/");
    return start == text.npos
               ? ""
               : text.substr(start + Address().size(), text.find('\n', start) - start - Address().size());
}

void RunningService::Restart(const std::vector<std::string>& options)
{
    // What is said twice counts as said last.
    std::vector<std::string> all = {"--data", data, "--port", "0"};
    all.insert(all.end(), options.begin(), options.end());
    process = ServiceProcess::Start(all, folder / "log");
}

std::chrono::milliseconds RunningService::End(int signal)
{
    const auto start = std::chrono::steady_clock::now();
    process.End(signal);
    return std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now() - start);
}

std::string ReadFile(const std::filesystem::path& file)
{
    std::ostringstream text;
    // A file that cannot be opened gives an empty text and no error.
    text << std::ifstream(file, std::ios::binary).rdbuf();
    return text.str();
}
}
