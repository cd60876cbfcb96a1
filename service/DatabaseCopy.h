#pragma once

#include <filesystem>

namespace Online
{

class Database;

// The copy that lies beside the database since the service last ended in order: whole, checked, and never written to.
class DatabaseCopy
{
public:
    // Before the database is opened. If that is missing, empty or damaged, what is left of it is set aside, and the
    // copy's content takes its place. Throws when nobody can tell just now: then it may be as good as ever.
    explicit DatabaseCopy(const std::filesystem::path& database);

    // Once nothing can change the database any more. When no new copy can be made, the earlier one stays.
    void Renew(Database& database) const;

private:
    void ReplaceDatabase() const;
    void SetDatabaseAside() const;

    const std::filesystem::path database, copy;
};

}
