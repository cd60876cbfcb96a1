#include "service/Database.h"

#include <algorithm>
#include <stdexcept>

namespace Online
{

namespace
{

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

Database::Database(const std::string& file)
{
    const int outcome = sqlite3_open(file.c_str(), &connection);
    if (outcome != SQLITE_OK) throw std::runtime_error("The file " + file + " cannot be opened.");
    sqlite3_busy_timeout(connection, BusyMilliseconds);
    // Every transaction outlives the program. Those that must outlive the machine too ask for a flush of their own.
    RunScript("PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL;");
}

void Database::Close()
{
    for (const auto& [sql, statement] : statements) sqlite3_finalize(statement);
    statements.clear();
    sqlite3_close(connection);
    connection = nullptr;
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
