#include "service/Secrets.h"
#include "service/Service.h"
#include "service/Text.h"

namespace Online
{

namespace
{

constexpr int MostMembers = 50, GoalGold = 500;
constexpr long long WeekSeconds = 7 * 86400, FirstMonday = 4 * 86400;

void RequireLength(const std::string& text, int least, int most, const std::string& sentence)
{
    if (Length(text) < least || Length(text) > most) throw Refusal{400, sentence};
}

long long WeekStart(long long now) { return now - (now - FirstMonday) % WeekSeconds; }

}

// Only friends see each other's colony and whether the other is online. A sign of life from the future was given while
// the service's clock was ahead, and says nothing.
Answer Service::Friends(Call& call)
{
    Json friends =
        database
            .Query("SELECT id, username, displayName, bio, heartbeatUnix > ?2 AND heartbeatUnix <= ?3 AS online, "
                   "lastSeenUnix, publicColony, 0 AS isSelf, iif(isAccepted, 'friends', 'pending') AS friendStatus, "
                   "iif(isAccepted, 'mutual', iif(sender = ?1, 'outgoing', 'incoming')) AS direction, "
                   "'read_only' AS visitMode, 0 AS canModify FROM friendships "
                   "JOIN accounts ON id = iif(sender = ?1, receiver, sender) WHERE ?1 IN (sender, receiver) "
                   "ORDER BY direction = 'incoming' DESC, isAccepted DESC, usernameKey",
                   call.Account, OnlineSince(), Now())
            .Records({"online", "isSelf", "canModify"});
    for (Json& profile : friends)
    {
        const bool isFriend = profile["friendStatus"] == "friends";
        profile["publicColony"] =
            Colony(isFriend ? Json::parse(profile["publicColony"].get<std::string>()) : Json::object());
        if (isFriend) continue;
        profile["bio"] = "";
        profile["online"] = false;
        profile["lastSeenUnix"] = 0;
    }
    return Json{{"friends", friends}};
}

Answer Service::RequestFriend(Call& call)
{
    const std::string name = LowerCase(Trim(call.Body.Text("playerId")));
    std::string player;
    {
        Database::Rows rows = database.Query("SELECT id FROM accounts WHERE id = ?1 OR usernameKey = ?1", name);
        if (!rows.Next()) throw Refusal{404, "No player has this account ID or user name."};
        player = rows.Text(0);
    }
    if (player == call.Account) throw Refusal{400, "This is your own account."};
    if (database
            .Query("SELECT 1 FROM friendships WHERE isAccepted AND ((sender = ?1 AND receiver = ?2) OR (sender = ?2 "
                   "AND receiver = ?1))",
                   call.Account, player)
            .Next())
        throw Refusal{409, "You are friends already."};

    // A request back to the sender accepts theirs.
    if (database.Run("UPDATE friendships SET isAccepted = 1 WHERE sender = ? AND receiver = ?", player, call.Account) ==
        1)
        return {};
    if (database.Run("INSERT OR IGNORE INTO friendships (sender, receiver, isAccepted) VALUES (?, ?, 0)", call.Account,
                     player) == 0)
        throw Refusal{409, "This player has not answered your first request yet."};
    return {};
}

Answer Service::MyClan(Call& call)
{
    const std::string clan = ClanOf(call.Account);
    if (clan.empty()) return Json{{"clan", nullptr}, {"members", Json::array()}, {"goals", Json::array()}};

    Json record;
    {
        Database::Rows rows = database.Query(
            "SELECT id, name, description, ownerId, createdUnix, goldBank, (SELECT count(*) FROM members "
            "WHERE clanId = id) AS memberCount FROM clans WHERE id = ?",
            clan);
        rows.Next();
        record = rows.Record();
    }
    const Json members =
        database
            .Query("SELECT userId, role, joinedUnix, donatedGold, username, displayName, lastSeenUnix, "
                   "heartbeatUnix > ? AND heartbeatUnix <= ? AS online FROM members JOIN accounts ON id = userId "
                   "WHERE clanId = ? ORDER BY joinedUnix, members.rowid",
                   OnlineSince(), Now(), clan)
            .Records({"online"});

    const long long start = WeekStart(Now());
    Database::Rows progress =
        database.Query("SELECT progress FROM goals WHERE clanId = ? AND startsUnix = ?", clan, start);
    const long long donated = progress.Next() ? progress.Integer(0) : 0;
    const Json goal = {{"id", clan + "-" + std::to_string(start)},
                       {"clanId", clan},
                       {"title", "Fill the clan chest"},
                       {"target", GoalGold},
                       {"progress", donated},
                       {"startsUnix", start},
                       {"endsUnix", start + WeekSeconds},
                       {"completed", donated >= GoalGold ? 1 : 0}};
    return Json{{"clan", record}, {"members", members}, {"goals", Json::array({goal})}};
}

// The name of a friend's own clan leads into that one: the game has no other way to join, and none to leave.
Answer Service::FoundOrJoinClan(Call& call)
{
    const std::string name = Trim(OneLine(call.Body.Text("name")));
    RequireLength(name, 3, 32, "A clan name has 3 to 32 characters.");
    if (!ClanOf(call.Account).empty()) throw Refusal{409, "You belong to a clan already."};
    if (const std::string taken = ClanNamed(name); !taken.empty())
    {
        if (!IsFriendOfOwner(call.Account, taken))
            throw Refusal{409, "Another clan has this name. To join it, become friends with its owner first."};
        JoinClan(call.Account, taken, "member");
        return {};
    }

    const std::string clan = NewId();
    database.Run("INSERT INTO clans (id, name, nameKey, description, ownerId, createdUnix) VALUES (?, ?, ?, ?, ?, ?)",
                 clan, name, LowerCase(name), call.Body.Text("description"), call.Account, Now());
    JoinClan(call.Account, clan, "owner");
    return {};
}

Answer Service::ClanMessages(Call& call)
{
    RequireOwnClan(call);
    return Json{{"messages",
                 database
                     .Query("SELECT id, userId, displayName, body, createdUnix FROM (SELECT messages.rowid AS place, "
                            "messages.id, userId, displayName, body, messages.createdUnix FROM messages JOIN accounts "
                            "ON accounts.id = userId WHERE clanId = ? ORDER BY place DESC LIMIT ?) ORDER BY place",
                            call.Id, call.Limit(40))
                     .Records()}};
}

Answer Service::SendClanMessage(Call& call)
{
    RequireOwnClan(call);
    const std::string message = Trim(OneLine(call.Body.Text("message")));
    RequireLength(message, 1, 500, "A message has 1 to 500 characters.");
    database.Run("INSERT INTO messages (id, clanId, userId, body, createdUnix) VALUES (?, ?, ?, ?, ?)", NewId(),
                 call.Id, call.Account, message, Now());
    return {};
}

Answer Service::DonateToClan(Call& call)
{
    RequireOwnClan(call);
    return Once(call, "donate", [&]() -> Answer {
        const int amount = call.Body.Integer("amount");
        if (amount < 1) throw Refusal{400, "Donate 1 gold or more."};
        ChangeGold(call.Account, -amount);
        if (database.Run("UPDATE clans SET goldBank = goldBank + ?1 WHERE id = ?2 AND goldBank + ?1 <= 2147483647",
                         amount, call.Id) == 0)
            throw Refusal{409, "The clan's bank can hold no more gold."};
        database.Run("UPDATE members SET donatedGold = donatedGold + ? WHERE userId = ?", amount, call.Account);
        database.Run("INSERT INTO goals (clanId, startsUnix, progress) VALUES (?1, ?2, ?3) ON CONFLICT DO UPDATE SET "
                     "progress = progress + ?3",
                     call.Id, WeekStart(Now()), amount);
        return {};
    });
}

Answer Service::Tickets(Call& call)
{
    return Json{{"tickets",
                 database
                     .Query("SELECT id, subject, category, priority, status, assignedStaff, createdUnix, updatedUnix, "
                            "staffReplyCount, lastStaffReply FROM tickets WHERE account = ? ORDER BY rowid DESC",
                            call.Account)
                     .Records()}};
}

Answer Service::CreateTicket(Call& call)
{
    const std::string subject = Trim(OneLine(call.Body.Text("subject"))), message = Trim(call.Body.Text("message"));
    RequireLength(subject, 1, 120, "A subject has 1 to 120 characters.");
    RequireLength(message, 1, 4000, "Describe what happened in 1 to 4,000 characters.");
    database.Run("INSERT INTO tickets (id, account, subject, message, category, priority, createdUnix, updatedUnix) "
                 "VALUES (?, ?, ?, ?, ?, ?, ?7, ?7)",
                 NewId(), call.Account, subject, message, call.Body.Text("category"), call.Body.Text("priority"),
                 Now());
    return {};
}

Answer Service::Announcements(Call&)
{
    return Json{{"announcements",
                 database
                     .Query("SELECT * FROM announcements WHERE active AND startsUnix <= ?1 AND (endsUnix = 0 OR "
                            "endsUnix > ?1) ORDER BY rowid DESC",
                            Now())
                     .Records()}};
}

std::string Service::ClanOf(const std::string& account)
{
    Database::Rows rows = database.Query("SELECT clanId FROM members WHERE userId = ?", account);
    return rows.Next() ? rows.Text(0) : "";
}

std::string Service::ClanNamed(const std::string& name)
{
    Database::Rows rows = database.Query("SELECT id FROM clans WHERE nameKey = ?", LowerCase(name));
    return rows.Next() ? rows.Text(0) : "";
}

bool Service::IsFriendOfOwner(const std::string& account, const std::string& clan)
{
    return database
        .Query("SELECT 1 FROM clans JOIN friendships ON isAccepted AND ((sender = ?1 AND receiver = ownerId) OR "
               "(sender = ownerId AND receiver = ?1)) WHERE id = ?2",
               account, clan)
        .Next();
}

void Service::RequireOwnClan(const Call& call)
{
    if (ClanOf(call.Account) != call.Id) throw Refusal{403, "You are not a member of this clan."};
}

void Service::JoinClan(const std::string& account, const std::string& clan, const std::string& role)
{
    if (!ClanOf(account).empty()) throw Refusal{409, "This player belongs to a clan already."};
    Database::Rows count = database.Query("SELECT count(*) FROM members WHERE clanId = ?", clan);
    count.Next();
    if (count.Integer(0) >= MostMembers) throw Refusal{409, "The clan is full."};
    database.Run("INSERT INTO members (userId, clanId, role, joinedUnix) VALUES (?, ?, ?, ?)", account, clan, role,
                 Now());
}

}
