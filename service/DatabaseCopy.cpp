#include "service/DatabaseCopy.h"

#include "service/Database.h"

#include <cstdio>
#include <fcntl.h>
#include <fstream>
#include <memory>
#include <stdexcept>
#include <unistd.h>
#include <vector>

namespace Online
{

namespace
{

std::filesystem::path With(std::filesystem::path file, const std::string& ending) { return file += ending; }

void Sync(const std::filesystem::path& path)
{
    const int descriptor = open(path.c_str(), O_RDONLY | O_CLOEXEC);
    const bool isSynced = descriptor >= 0 && fsync(descriptor) == 0;
    close(descriptor);
    if (!isSynced) throw std::runtime_error("The device did not take " + path.filename().string() + '.');
}

using Connection = std::unique_ptr<sqlite3, decltype(&sqlite3_close)>;

Connection Connect(const std::filesystem::path& file)
{
    sqlite3* opened = nullptr;
    sqlite3_open_v2(file.c_str(), &opened, SQLITE_OPEN_READWRITE, nullptr);
    sqlite3_busy_timeout(opened, Database::BusyMilliseconds);
    // What is damaged stays as it is.
    sqlite3_db_config(opened, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);
    return {opened, sqlite3_close};
}

// The check below takes whatever the device does not give for damage. What has just been read comes from memory.
void ReadThrough(const std::filesystem::path& file)
{
    std::ifstream stream(file, std::ios::binary);
    std::vector<char> part(1 << 20);
    while (stream.read(part.data(), static_cast<std::streamsize>(part.size())))
    {}
    if (!stream.eof()) throw std::runtime_error("The file " + file.string() + " cannot be read.");
}

enum class Content
{
    // As before the first start, also one that broke off.
    Nothing,
    Damaged,
    Accounts
};

int SayWhetherOk(void* isOk, int, char** values, char**)
{
    *static_cast<bool*>(isOk) = values[0] && std::string_view(values[0]) == "ok";
    return 0;
}

// Throws when that cannot be told.
Content ContentOf(const std::filesystem::path& file)
{
    std::error_code error;
    const auto size = std::filesystem::file_size(file, error);
    if (error == std::errc::no_such_file_or_directory || (!error && size == 0)) return Content::Nothing;
    ReadThrough(file);

    const Connection connection = Connect(file);
    bool isFine = false, hasAccounts = false;
    int outcome = sqlite3_exec(connection.get(), "PRAGMA quick_check(1)", SayWhetherOk, &isFine, nullptr);
    if (outcome == SQLITE_OK && isFine)
        outcome = sqlite3_exec(connection.get(), "SELECT 'ok' FROM sqlite_master WHERE name = 'accounts'", SayWhetherOk,
                               &hasAccounts, nullptr);
    if (outcome == SQLITE_OK) return hasAccounts ? Content::Accounts : isFine ? Content::Nothing : Content::Damaged;
    if (outcome == SQLITE_CORRUPT || outcome == SQLITE_NOTADB) return Content::Damaged;
    throw std::runtime_error("The file " + file.string() + " cannot be read: " + sqlite3_errmsg(connection.get()));
}

// No account ever ends. Where the copy has all that the database has, and one more, the database has gone back: its log
// of changes was lost, or an older file lies in its place. One that was brought here from elsewhere has others.
bool HasLostAccounts(const std::filesystem::path& database, const std::filesystem::path& copy)
{
    const Connection connection = Connect(database);
    const std::unique_ptr<char, decltype(&sqlite3_free)> order(
        sqlite3_mprintf("ATTACH %Q AS copy; SELECT 'ok' WHERE "
                        "EXISTS (SELECT id FROM copy.accounts EXCEPT SELECT id FROM main.accounts) AND "
                        "NOT EXISTS (SELECT id FROM main.accounts EXCEPT SELECT id FROM copy.accounts)",
                        copy.c_str()),
        sqlite3_free);
    bool isLost = false;
    sqlite3_exec(connection.get(), order.get(), SayWhetherOk, &isLost, nullptr);
    return isLost;
}

}

DatabaseCopy::DatabaseCopy(const std::filesystem::path& database) : database(database), copy(With(database, ".copy"))
{
    const Content found = ContentOf(database);
    const bool hasCopy = std::filesystem::exists(copy);
    const bool isWhole = found == Content::Accounts && !(hasCopy && HasLostAccounts(database, copy));
    if (isWhole || (found == Content::Nothing && !hasCopy)) return;
    if (hasCopy && ReplaceDatabase()) return;
    // Whoever began anew then would give up accounts that are whole.
    if (found == Content::Accounts)
        throw std::runtime_error("The accounts are older than their copy, which is damaged. To go on with them, move " +
                                 copy.string() + " away. Nothing has been changed.");
    throw std::runtime_error("The accounts in " + database.string() +
                             " cannot be read, and no copy beside them can. Put an earlier copy of that folder in "
                             "its place, or move it away to begin anew. Nothing has been changed.");
}

bool DatabaseCopy::ReplaceDatabase() const
{
    // An end in the middle of this leaves the old database or none, and the next start does it again.
    const std::filesystem::path arriving = With(database, ".new");
    std::filesystem::copy_file(copy, arriving, std::filesystem::copy_options::overwrite_existing);
    if (ContentOf(arriving) != Content::Accounts)
    {
        std::filesystem::remove(arriving);
        return false;
    }
    Sync(arriving);
    SetDatabaseAside();
    std::filesystem::rename(arriving, database);
    Sync(database.parent_path());
    std::fprintf(stderr, "The database was missing, empty, outdated or damaged. Its copy has taken its place.\n");
    return true;
}

void DatabaseCopy::SetDatabaseAside() const
{
    // Left beside another database, the last two would damage it.
    const char* const parts[] = {"", "-wal", "-shm"};
    const auto isTaken = [&](const std::string& name) {
        for (const char* const part : parts)
            if (std::filesystem::exists(With(database, name + part))) return true;
        return false;
    };
    int number = 1;
    while (isTaken(".aside" + std::to_string(number))) ++number;
    for (const char* const part : parts)
    {
        const std::filesystem::path file = With(database, part);
        const std::filesystem::path aside = With(database, ".aside" + std::to_string(number) + part);
        if (!std::filesystem::exists(file)) continue;
        std::filesystem::rename(file, aside);
        std::fprintf(stderr, "%s was set aside as %s.\n", file.filename().c_str(), aside.filename().c_str());
    }
}

void DatabaseCopy::Renew()
{
    {
        const std::lock_guard lock(mutex);
        isDue = true;
    }
    changed.notify_one();
}

void DatabaseCopy::Finish()
{
    Renew();
    worker.request_stop();
    worker.join();
}

void DatabaseCopy::KeepUp(const std::stop_token& end)
{
    std::unique_lock lock(mutex);
    while (changed.wait(lock, end, [this] { return isDue; }))
    {
        isDue = false;
        lock.unlock();
        Make();
        lock.lock();
    }
}

void DatabaseCopy::Make() const
{
    const std::filesystem::path arriving = With(copy, ".new");
    std::error_code unimportant;
    std::filesystem::remove(arriving, unimportant);
    try
    {
        // No second Database: that also opens the file by itself, and closing it would end all locks on it.
        const Connection source = Connect(database);
        const std::unique_ptr<char, decltype(&sqlite3_free)> order(sqlite3_mprintf("VACUUM INTO %Q", arriving.c_str()),
                                                                   sqlite3_free);
        if (sqlite3_exec(source.get(), order.get(), nullptr, nullptr, nullptr) != SQLITE_OK)
            throw std::runtime_error(sqlite3_errmsg(source.get()));
        if (ContentOf(arriving) != Content::Accounts) throw std::runtime_error("It is damaged.");
        Sync(arriving);
        std::filesystem::rename(arriving, copy);
        Sync(copy.parent_path());
    }
    catch (const std::exception& fault)
    {
        std::filesystem::remove(arriving, unimportant);
        std::fprintf(stderr, "No copy of the database could be made. %s\n", fault.what());
    }
}

}
