#pragma once

namespace Online
{

class Database;

// Brings the tables of any earlier version up to the one that this service works with. Throws when a newer service has
// changed them already.
void UpdateTables(Database& database);

}
