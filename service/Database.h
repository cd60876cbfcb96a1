#pragma once

#include "service/Json.h"

#include <initializer_list>
#include <map>
#include <sqlite3.h>
#include <string>
#include <string_view>
#include <type_traits>

namespace Online
{

// Marks a text that is stored byte for byte, zero characters included.
struct Opaque
{
    const std::string& Text;
};

// The one SQLite file. Statements are prepared once and values are always bound, never written into the SQL. It knows
// nothing of threads: the service uses it only while it holds its lock.
class Database
{
public:
    // Somebody may look into the file with another program; a request then waits instead of failing.
    static constexpr int BusyMilliseconds = 15000;

    // The rows of a running query. Finish with it before the same statement is asked again.
    class Rows
    {
    public:
        explicit Rows(sqlite3_stmt* statement) : statement(statement) {}
        Rows(const Rows&) = delete;
        Rows& operator=(const Rows&) = delete;
        ~Rows();

        bool Next();
        long long Integer(int column) const { return sqlite3_column_int64(statement, column); }
        std::string Text(int column) const;
        // The row as a wire record whose keys are the column names; SQLite has no booleans, so they are named.
        Json Record(std::initializer_list<std::string_view> booleans = {}) const;
        Json Records(std::initializer_list<std::string_view> booleans = {});

    private:
        sqlite3_stmt* statement;
    };

    explicit Database(const std::string& file);
    Database(const Database&) = delete;
    Database& operator=(const Database&) = delete;
    ~Database() { Close(); }

    void Close();

    template <class... Values>
    Rows Query(const std::string& sql, const Values&... values)
    {
        sqlite3_stmt* const statement = Prepare(sql);
        int position = 0;
        (Bind(statement, ++position, values), ...);
        return Rows(statement);
    }

    // Returns the number of rows that it changed.
    template <class... Values>
    int Run(const std::string& sql, const Values&... values)
    {
        Query(sql, values...).Next();
        return sqlite3_changes(connection);
    }

    void RunScript(const std::string& sql);

    // Some faults have already ended the transaction by themselves.
    void RollBack();

private:
    sqlite3_stmt* Prepare(const std::string& sql);

    template <class Integer>
    requires std::is_integral_v<Integer>
    static void Bind(sqlite3_stmt* statement, int position, Integer value)
    {
        sqlite3_bind_int64(statement, position, value);
    }
    static void Bind(sqlite3_stmt* statement, int position, std::string_view value)
    {
        sqlite3_bind_text64(statement, position, value.data(), value.size(), SQLITE_TRANSIENT, SQLITE_UTF8);
    }
    static void Bind(sqlite3_stmt* statement, int position, const Opaque& value)
    {
        sqlite3_bind_blob64(statement, position, value.Text.data(), value.Text.size(), SQLITE_TRANSIENT);
    }

    const std::string file;
    sqlite3* connection = nullptr;
    std::map<std::string, sqlite3_stmt*> statements;
};

}
