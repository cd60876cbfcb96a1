#include "service/Database.h"

#include <algorithm>
#include <fcntl.h>
#include <filesystem>
#include <stdexcept>
#include <unistd.h>

namespace Online
{

namespace
{

// Every start, sign-in and heartbeat writes a little. A full disk must not keep the players out, so the file and its
// log of changes always have blocks to grow into, also while the service does not run.
void KeepRoom(const std::string& file, off_t bytes)
{
    const int descriptor = open(file.c_str(), O_WRONLY | O_CREAT | O_CLOEXEC, 0600);
    if (descriptor < 0) return;
    // When there is no room by now, all may go well without.
    fallocate(descriptor, FALLOC_FL_KEEP_SIZE, 0, bytes);
    close(descriptor);
}

// Never while the database is open: closing the file again ends every lock that this program has on it, and whoever
// looks into it with another one then deletes the log of changes.
void KeepRoomInDatabase(const std::string& file)
{
    constexpr off_t BytesToGrow = 1 << 20;
    std::error_code error;
    const std::uintmax_t size = std::filesystem::file_size(file, error);
    KeepRoom(file, (error ? 0 : static_cast<off_t>(size)) + BytesToGrow);
}

void KeepRoomInLog(const std::string& file)
{
    // The log begins anew after 4 MB and the save that goes beyond.
    constexpr off_t BytesOfLog = 6 << 20;
    KeepRoom(file + "-wal", BytesOfLog);
}

void Check(sqlite3* connection, bool isFine)
{
    if (!isFine) throw std::runtime_error(std::string("The database failed: ") + sqlite3_errmsg(connection));
}

}

Database::Rows::~Rows()
{
    sqlite3_reset(statement);
    sqlite3_clear_bindings(statement);
}

bool Database::Rows::Next()
{
    const int outcome = sqlite3_step(statement);
    Check(sqlite3_db_handle(statement), outcome == SQLITE_ROW || outcome == SQLITE_DONE);
    return outcome == SQLITE_ROW;
}

std::string Database::Rows::Text(int column) const
{
    const auto* const bytes = static_cast<const char*>(sqlite3_column_blob(statement, column));
    return bytes ? std::string(bytes, sqlite3_column_bytes(statement, column)) : std::string();
}

Json Database::Rows::Record(std::initializer_list<std::string_view> booleans) const
{
    Json record = Json::object();
    for (int column = 0; column < sqlite3_column_count(statement); ++column)
    {
        const std::string name = sqlite3_column_name(statement, column);
        if (std::ranges::find(booleans, name) != booleans.end()) record[name] = Integer(column) != 0;
        else if (sqlite3_column_type(statement, column) == SQLITE_INTEGER) record[name] = Integer(column);
        else record[name] = Text(column);
    }
    return record;
}

Json Database::Rows::Records(std::initializer_list<std::string_view> booleans)
{
    Json records = Json::array();
    while (Next()) records.push_back(Record(booleans));
    return records;
}

Database::Database(const std::string& file) : file(file)
{
    KeepRoomInDatabase(file);
    const int outcome = sqlite3_open(file.c_str(), &connection);
    if (outcome != SQLITE_OK) throw std::runtime_error("The file " + file + " cannot be opened.");
    sqlite3_busy_timeout(connection, BusyMilliseconds);
    // Every transaction outlives the program. Those that must outlive the machine too ask for a flush of their own.
    RunScript("PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL;");
    KeepRoomInLog(file);
}

void Database::Close()
{
    for (const auto& [sql, statement] : statements) sqlite3_finalize(statement);
    statements.clear();
    if (!connection) return;
    // The log stays, but empty: with changes in it, it would damage an older database that somebody puts in this place.
    int yes = 1;
    sqlite3_file_control(connection, nullptr, SQLITE_FCNTL_PERSIST_WAL, &yes);
    sqlite3_exec(connection, "PRAGMA journal_size_limit = 0", nullptr, nullptr, nullptr);
    sqlite3_close(connection);
    connection = nullptr;
    KeepRoomInDatabase(file);
    KeepRoomInLog(file);
}

void Database::RunScript(const std::string& sql)
{
    Check(connection, sqlite3_exec(connection, sql.c_str(), nullptr, nullptr, nullptr) == SQLITE_OK);
}

void Database::RollBack()
{
    if (!sqlite3_get_autocommit(connection)) RunScript("ROLLBACK");
}

sqlite3_stmt* Database::Prepare(const std::string& sql)
{
    sqlite3_stmt*& statement = statements[sql];
    if (!statement)
        Check(connection, sqlite3_prepare_v3(connection, sql.c_str(), static_cast<int>(sql.size()),
                                             SQLITE_PREPARE_PERSISTENT, &statement, nullptr) == SQLITE_OK);
    return statement;
}

}
