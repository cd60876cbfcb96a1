#include "service/Tables.h"

#include "service/Database.h"

#include <iterator>
#include <stdexcept>

namespace Online
{

namespace
{

// Each brings the database to its next version, whole or not at all. Players' databases have been through those that
// stand here: leave them as they are, and add one at the end for whatever changes.
constexpr const char* Steps[] = {
    // Older folders have all of this already, but no version.
    R"(
CREATE TABLE IF NOT EXISTS accounts (
    id TEXT PRIMARY KEY, username TEXT, usernameKey TEXT UNIQUE, displayName TEXT, email TEXT, emailKey TEXT UNIQUE,
    emailVerified INTEGER, bio TEXT DEFAULT '', salt TEXT, password TEXT, createdUnix INTEGER, lastSeenUnix INTEGER,
    heartbeatUnix INTEGER DEFAULT 0, gold INTEGER DEFAULT 1000, walletRevision INTEGER DEFAULT 1,
    leaseDevice TEXT DEFAULT '', leaseUntilUnix INTEGER DEFAULT 0, publicColony TEXT DEFAULT '{}');
CREATE TABLE IF NOT EXISTS tokens (hash TEXT PRIMARY KEY, account TEXT, usedUnix INTEGER);
CREATE TABLE IF NOT EXISTS links (hash TEXT PRIMARY KEY, account TEXT, purpose TEXT, expiresUnix INTEGER);
CREATE TABLE IF NOT EXISTS handOffs (hash TEXT PRIMARY KEY, userCode TEXT UNIQUE, account TEXT, expiresUnix INTEGER);
CREATE TABLE IF NOT EXISTS cloud (
    account TEXT PRIMARY KEY, revision INTEGER, sequence INTEGER, checksum TEXT, updatedUnix INTEGER, payload BLOB);

CREATE TABLE IF NOT EXISTS answers (
    account TEXT, endpoint TEXT, idempotencyKey TEXT, status INTEGER, body TEXT,
    PRIMARY KEY (account, endpoint, idempotencyKey));
CREATE TABLE IF NOT EXISTS settlers (
    id TEXT PRIMARY KEY, account TEXT, offerId TEXT, displayName TEXT, title TEXT, appearanceSeed INTEGER, rarity TEXT,
    bonusKind TEXT, bonusPercent INTEGER, goldValue INTEGER, source TEXT, tradeable INTEGER, acquiredUnix INTEGER);
CREATE INDEX IF NOT EXISTS settlersOfAccount ON settlers (account);
CREATE TABLE IF NOT EXISTS listings (
    id TEXT PRIMARY KEY, settlerId TEXT UNIQUE, sellerId TEXT, askingGold INTEGER, listingFee INTEGER, createdUnix INTEGER,
    expiresUnix INTEGER);

CREATE TABLE IF NOT EXISTS friendships (sender TEXT, receiver TEXT, isAccepted INTEGER, PRIMARY KEY (sender, receiver));
CREATE INDEX IF NOT EXISTS friendshipsOfReceiver ON friendships (receiver);
CREATE TABLE IF NOT EXISTS clans (
    id TEXT PRIMARY KEY, name TEXT, nameKey TEXT UNIQUE, description TEXT, ownerId TEXT, createdUnix INTEGER,
    goldBank INTEGER DEFAULT 0);
CREATE TABLE IF NOT EXISTS members (
    userId TEXT PRIMARY KEY, clanId TEXT, role TEXT, joinedUnix INTEGER, donatedGold INTEGER DEFAULT 0);
CREATE INDEX IF NOT EXISTS membersOfClan ON members (clanId);
CREATE TABLE IF NOT EXISTS goals (clanId TEXT, startsUnix INTEGER, progress INTEGER, PRIMARY KEY (clanId, startsUnix));
CREATE TABLE IF NOT EXISTS messages (id TEXT PRIMARY KEY, clanId TEXT, userId TEXT, body TEXT, createdUnix INTEGER);
CREATE INDEX IF NOT EXISTS messagesOfClan ON messages (clanId);
CREATE TABLE IF NOT EXISTS tickets (
    id TEXT PRIMARY KEY, account TEXT, subject TEXT, message TEXT, category TEXT, priority TEXT, status TEXT DEFAULT 'open',
    assignedStaff TEXT DEFAULT '', createdUnix INTEGER, updatedUnix INTEGER, staffReplyCount INTEGER DEFAULT 0,
    lastStaffReply TEXT DEFAULT '');
CREATE INDEX IF NOT EXISTS ticketsOfAccount ON tickets (account);
CREATE TABLE IF NOT EXISTS announcements (
    id TEXT PRIMARY KEY, title TEXT, body TEXT, severity TEXT, active INTEGER, startsUnix INTEGER, endsUnix INTEGER,
    createdBy TEXT, createdUnix INTEGER);
)",
};

}

void UpdateTables(Database& database)
{
    size_t version = 0;
    {
        Database::Rows rows = database.Query("PRAGMA user_version");
        rows.Next();
        version = static_cast<size_t>(rows.Integer(0));
    }
    if (version > std::size(Steps))
        throw std::runtime_error("A newer Vantreth has been played with this data folder. Start that one again.");
    for (; version < std::size(Steps); ++version)
        database.RunScript(std::string("BEGIN IMMEDIATE;") + Steps[version] +
                           ";PRAGMA user_version = " + std::to_string(version + 1) + ";COMMIT;");
}

}
