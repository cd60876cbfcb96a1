#pragma once

#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>

// The files of the program's private data folder. Paths are whole ones; PathOf makes one from a name in the folder.
//
// Only these operations raise errors, each with a text that a person can read. None of them changes a file in one piece
// except Rename: who must survive a power cut writes, syncs, renames, and syncs the folder.
namespace Engine
{
class FileError : public std::runtime_error
{
public:
    using std::runtime_error::runtime_error;
};

class Files
{
public:
    // Made if missing. The program sets it once at start, before anything reads or writes.
    static void SetFolder(const std::string& path);
    static const std::string& Folder();
    static std::string PathOf(std::string_view name);
    // Where the platform wants a program of that name to keep its private data.
    static std::string PlatformFolder(std::string_view program);

    static bool Exists(const std::string& path);
    // A leading byte-order mark is dropped.
    static std::string ReadText(const std::string& path);
    // Creates or truncates, writes, flushes, and syncs to the device.
    static void WriteText(const std::string& path, std::string_view text);
    // Over an existing file. The copy is on the device only after a Sync.
    static void Copy(const std::string& from, const std::string& to);
    static void Rename(const std::string& from, const std::string& to);
    // A missing file or a failure does not matter.
    static void Delete(const std::string& path) noexcept;
    static void CreateFolder(const std::string& path);

    // A file's content, or a folder's list of names: what was created, renamed or deleted in it. Skipped silently where
    // the platform cannot.
    static void Sync(const std::string& path);
    static void SyncFolder() { Sync(Folder()); }

    // ---- For tests of crashes and full disks
    enum class Change
    {
        Write,
        Sync,
        Copy,
        Rename,
        Delete,
        CreateFolder
    };
    // Called before each change with the paths it concerns; an error that it throws takes the place of the change.
    using Watcher = std::function<void(Change change, const std::string& path, const std::string& to)>;
    static void SetWatcher(Watcher watcher);
};
}
