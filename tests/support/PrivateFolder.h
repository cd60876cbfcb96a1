#pragma once

#include "engine/data/FileCall.h"
#include "engine/data/Files.h"

#include <filesystem>
#include <stdlib.h>
#include <string>

namespace Engine
{
// An empty private data folder, for as long as this lives. Measurements take one in memory, so that no device has to be
// waited for.
struct PrivateFolder
{
    static constexpr const char* InMemory = "/dev/shm";

    explicit PrivateFolder(const std::filesystem::path& place = std::filesystem::temp_directory_path())
        : Path(place / "vantreth-test-XXXXXX")
    {
        Files::SetFolder(mkdtemp(Path.data()));
    }
    ~PrivateFolder()
    {
        FileThread::WaitForAll();
        Files::SetWatcher({});
        Files::SetReadWatcher({});
        Files::SetFolder(std::filesystem::temp_directory_path().string());
        std::filesystem::remove_all(Path);
    }
    PrivateFolder(const PrivateFolder&) = delete;
    PrivateFolder& operator=(const PrivateFolder&) = delete;

    std::string Path;
};
}
