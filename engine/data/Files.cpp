/*
 * Reads, writes and moves the program's files with POSIX calls. OpenFile owns a descriptor and
 * turns failures into FileError by way of Fail, so reading, writing and renaming either finish or
 * throw. The watcher is told before a change reaches the disk, and an exception from it stops that
 * change; ReadText tells a separate watcher.
 */
#include "engine/data/Files.h"

#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <sys/file.h>
#include <sys/stat.h>
#include <thread>
#include <unistd.h>
#include <utility>

namespace Engine
{
namespace
{
std::string folder = ".";
Files::Watcher watcher;
Files::Reader readWatcher;

void Announce(Files::Change change, const std::string& path, const std::string& to = {})
{
    if (watcher) watcher(change, path, to);
}

[[noreturn]] void Fail(const char* act, const std::string& path)
{
    // Taken first, since the calls below may change errno.
    const int code = errno;
    const std::string reason = std::string(std::strerror(code)) + '.';
    // The last argument tells a missing file or folder apart from other failures.
    throw FileError(std::string("Could not ") + act + ' ' + std::filesystem::path(path).filename().string() + ": " +
                        reason,
                    reason, code == ENOENT || code == ENOTDIR);
}

// Closes by itself when an error interrupts the work.
class OpenFile
{
public:
    OpenFile(const char* act, const std::string& path, int flags)
        : act(act), path(path), descriptor(open(path.c_str(), flags | O_CLOEXEC, 0600))
    {
        if (descriptor < 0) Fail(act, path);
    }
    ~OpenFile()
    {
        if (descriptor >= 0) close(descriptor);
    }
    OpenFile(const OpenFile&) = delete;
    OpenFile& operator=(const OpenFile&) = delete;

    std::string ReadAll()
    {
        struct stat status = {};
        if (fstat(descriptor, &status) != 0) Fail(act, path);
        // One byte more than the size: a file of 100 bytes fills 100 of 101, and the next read
        // returns 0 and ends the loop without growing the text. If there is more than fstat told,
        // the full buffer doubles below, as a read of 0 bytes would look like the end.
        std::string text(static_cast<std::size_t>(status.st_size) + 1, '\0');
        std::size_t length = 0;
        while (true)
        {
            const ssize_t count = read(descriptor, text.data() + length, text.size() - length);
            if (count < 0 && errno == EINTR) continue;
            if (count < 0) Fail(act, path);
            if (count == 0) break;
            length += static_cast<std::size_t>(count);
            if (length == text.size()) text.resize(length * 2);
        }
        text.resize(length);
        return text;
    }

    void WriteAll(std::string_view text)
    {
        while (!text.empty())
        {
            // write may take less than it was given, so only what it took is cut off and the rest
            // goes in the next round.
            const ssize_t count = write(descriptor, text.data(), text.size());
            if (count < 0 && errno == EINTR) continue;
            if (count < 0) Fail(act, path);
            text.remove_prefix(static_cast<std::size_t>(count));
        }
    }

    void Sync()
    {
        // Some file systems can't sync at all, or not a folder.
        if (fsync(descriptor) != 0 && errno != EINVAL && errno != ENOTSUP && errno != EROFS) Fail(act, path);
    }

    // Some file systems report a full disk only here.
    void Close()
    {
        // The descriptor is given up before the result is checked, so that the destructor doesn't
        // close it a second time when Fail throws.
        if (close(std::exchange(descriptor, -1)) != 0 && errno != EINTR) Fail(act, path);
    }

private:
    const char* const act;
    // Only a reference, so the caller's path must outlive this object.
    const std::string& path;
    int descriptor;
};
}

void Files::SetFolder(const std::string& path)
{
    CreateFolder(path);
    folder = path;
}

const std::string& Files::Folder() { return folder; }

bool Files::LockFolder()
{
    // Stays open to the end of the program, and no longer.
    const int descriptor = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    // Some file systems know no locks; nobody is kept out there.
    return flock(descriptor, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
}

std::string Files::PathOf(std::string_view name) { return folder + '/' + std::string(name); }

std::string Files::PlatformFolder(std::string_view program)
{
    const char* const data = std::getenv("XDG_DATA_HOME");
    if (data && *data == '/') return std::string(data) + '/' + std::string(program);
    const char* const home = std::getenv("HOME");
    return std::string(home && *home ? home : ".") + "/.local/share/" + std::string(program);
}

bool Files::Exists(const std::string& path) { return access(path.c_str(), F_OK) == 0; }

std::string Files::ReadText(const std::string& path)
{
    if (readWatcher) readWatcher(path);
    std::string text = OpenFile("read", path, O_RDONLY).ReadAll();
    // A UTF-8 byte order mark would otherwise stand before the first character of the text.
    if (text.starts_with("\xEF\xBB\xBF")) text.erase(0, 3);
    return text;
}

void Files::WriteText(const std::string& path, std::string_view text)
{
    Announce(Change::Write, path);
    OpenFile file("write", path, O_WRONLY | O_CREAT | O_TRUNC);
    file.WriteAll(text);
    Announce(Change::Sync, path);
    file.Sync();
    file.Close();
}

void Files::Copy(const std::string& from, const std::string& to)
{
    // Read in full before the target is opened, as O_TRUNC empties that at once; a source that
    // can't be read leaves the target untouched.
    const std::string content = OpenFile("read", from, O_RDONLY).ReadAll();
    Announce(Change::Copy, from, to);
    OpenFile file("write", to, O_WRONLY | O_CREAT | O_TRUNC);
    file.WriteAll(content);
    file.Close();
}

void Files::Rename(const std::string& from, const std::string& to)
{
    Announce(Change::Rename, from, to);
    if (rename(from.c_str(), to.c_str()) != 0) Fail("rename", from);
}

void Files::Delete(const std::string& path) noexcept
{
    if (!Exists(path)) return;
    // An exception that left this noexcept function would end the program. One thrown by the
    // watcher is swallowed here and only keeps the file from being deleted.
    try
    {
        Announce(Change::Delete, path);
        unlink(path.c_str());
    }
    catch (...)
    {}
}

void Files::CreateFolder(const std::string& path)
{
    std::error_code error;
    if (std::filesystem::is_directory(path, error)) return;
    Announce(Change::CreateFolder, path);
    std::filesystem::create_directories(path, error);
    if (error)
        throw FileError("Could not create the folder " + path + ": " + error.message() + '.', error.message() + '.');
}

std::string Files::FreeNameAside(const std::string& path)
{
    // Takes the first gap: with .aside1 and .aside3 there, the answer ends in .aside2. Nothing is
    // created, so the name is not reserved.
    int number = 1;
    while (Exists(path + ".aside" + std::to_string(number))) ++number;
    return path + ".aside" + std::to_string(number);
}

void Files::Sync(const std::string& path)
{
    Announce(Change::Sync, path);
    OpenFile(std::filesystem::is_directory(path) ? "sync the folder" : "sync", path, O_RDONLY).Sync();
}

void Files::SetWatcher(Watcher newWatcher) { watcher = std::move(newWatcher); }
void Files::SetReadWatcher(Reader newWatcher) { readWatcher = std::move(newWatcher); }

bool StartPatience::AllowsAnotherTry()
{
    using Clock = std::chrono::steady_clock;
    // The 500 ms start with the first call, not with the object. With at least 20 ms of sleep
    // before each yes, that allows 25 further tries at most.
    if (!end) end = Clock::now() + std::chrono::milliseconds(500);
    if (Clock::now() >= *end) return false;
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    return true;
}
}
