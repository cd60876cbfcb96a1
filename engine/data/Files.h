#pragma once

#include <chrono>
#include <functional>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>

// The files of the program's private data folder. Paths are whole ones; PathOf makes one from a name in the folder.
//
// Only these operations raise errors, each with a text that a person can read. None of them changes a file in one piece
// except Rename: who must survive a power cut writes, syncs, renames, and syncs the folder.
namespace Engine
{
class FileError : public std::runtime_error
{
public:
    explicit FileError(const std::string& text) : FileError(text, text) {}
    FileError(const std::string& text, std::string reason, bool isMissing = false)
        : std::runtime_error(text), reason(std::move(reason)), isMissing(isMissing)
    {}

    // What the device said, without the file: enough for a player.
    const std::string& Reason() const { return reason; }
    // There is no such file. All else may pass.
    bool IsMissing() const { return isMissing; }

private:
    std::string reason;
    bool isMissing;
};

// At a start the device may need a moment until it can be read. Tries are repeated for half a second, however many
// files there are.
class StartPatience
{
public:
    // Waits a little; false when the time is over.
    bool AllowsAnotherTry();

private:
    std::optional<std::chrono::steady_clock::time_point> end;
};

class Files
{
public:
    // Made if missing. The program sets it once at start, before anything reads or writes.
    static void SetFolder(const std::string& path);
    static const std::string& Folder();
    // Keeps the folder for this program until it ends, however that happens, and leaves no trace in it. False when
    // another one has it.
    static bool LockFolder();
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
    // The first free of the names that end in ".aside1" and on. What lies under such a name is never touched again.
    static std::string FreeNameAside(const std::string& path);
    static void SetAside(const std::string& path) { Rename(path, FreeNameAside(path)); }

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
    // Called before each file is read; likewise.
    using Reader = std::function<void(const std::string& path)>;
    static void SetReadWatcher(Reader watcher);
};
}
