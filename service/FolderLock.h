#pragma once

#include <filesystem>

namespace Online
{

// Keeps a second service out of the data folder. The lock ends with the program, however that ends, and leaves no file.
class FolderLock
{
public:
    // Throws when another program holds the folder.
    explicit FolderLock(const std::filesystem::path& folder);
    FolderLock(const FolderLock&) = delete;
    FolderLock& operator=(const FolderLock&) = delete;
    ~FolderLock();

private:
    int descriptor;
};

}
