#pragma once

#include <filesystem>
#include <string>
#include <vector>

// The started program of the online service. It ends with the one that started it, however that ends.
namespace Online
{
struct ServiceProcess
{
    // It lies beside the running one.
    static std::string Program();
    // Returns when it listens. Its log is added to the file.
    static ServiceProcess Start(const std::vector<std::string>& options, const std::filesystem::path& log);
    // Waits for the end. Without a process there is nothing to do.
    void End(int signal);

    std::string Address;
    int Id = 0;
};
}
