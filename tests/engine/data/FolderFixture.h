#pragma once

#include "engine/data/Files.h"

#include <filesystem>
#include <gtest/gtest.h>
#include <stdlib.h>

namespace Engine
{
// An empty private data folder for one test.
class FolderFixture : public testing::Test
{
protected:
    FolderFixture()
    {
        std::string name = (std::filesystem::temp_directory_path() / "vantreth-test-XXXXXX").string();
        folder = mkdtemp(name.data());
        Files::SetFolder(folder);
    }
    ~FolderFixture() override
    {
        Files::SetWatcher({});
        Files::SetFolder(std::filesystem::temp_directory_path().string());
        std::filesystem::remove_all(folder);
    }

    std::string folder;
};
}
