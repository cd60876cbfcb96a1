#include "service/Offers.h"
#include "service/Secrets.h"
#include "service/Service.h"

#include <algorithm>
#include <charconv>

namespace Online
{

namespace
{

constexpr long long DaySeconds = 86400, ListingSeconds = 7 * DaySeconds;
constexpr int HighestPrice = 1'000'000;

constexpr const char* SettlerFields =
    "id, offerId, displayName, title, appearanceSeed, rarity, bonusKind, bonusPercent, goldValue, source, tradeable, "
    "EXISTS (SELECT 1 FROM listings WHERE settlerId = settlers.id) AS listed, acquiredUnix FROM settlers";

constexpr const char* SettlerRecord =
    "id:s offerId:s displayName:s title:s appearanceSeed:i rarity:s bonusKind:s bonusPercent:i goldValue:i priceGold:i "
    "source:s tradeable:b listed:b acquiredUnix:l";

// Both fees are rounded up to whole gold.
constexpr int ListingFee(int askingGold) { return (askingGold * 2 + 99) / 100; }
constexpr int SaleFee(int askingGold) { return (askingGold + 9) / 10; }

}

Answer Service::StoreOffers(Call&)
{
    const long long day = Now() / DaySeconds;
    return Json{{"day", day}, {"refreshUnix", (day + 1) * DaySeconds}, {"offers", OffersOfDay(static_cast<int>(day))}};
}

Answer Service::PurchaseSettler(Call& call)
{
    return Once(call, "store", [&]() -> Answer {
        const Json offers = OffersOfDay(static_cast<int>(Now() / DaySeconds));
        const auto offer =
            std::ranges::find_if(offers, [&](const Json& o) { return o["offerId"] == call.Body.Text("offerId"); });
        if (offer == offers.end()) throw Refusal{404, "This settler has moved on. New ones have arrived."};
        if (database
                .Query("SELECT 1 FROM settlers WHERE account = ? AND offerId = ?", call.Account,
                       call.Body.Text("offerId"))
                .Next())
            throw Refusal{409, (*offer)["displayName"].get<std::string>() + " belongs to your account already."};

        ChangeGold(call.Account, -(*offer)["priceGold"].get<long long>());
        const std::string settler = AddSettler(call.Account, *offer, "store");
        return Json{{"settler", Settler(settler)}, {"wallet", Wallet(call.Account)}};
    });
}

Answer Service::OwnedSettlers(Call& call)
{
    EndListings();
    return Json{
        {"settlers", database
                         .Query(std::string("SELECT ") + SettlerFields + " WHERE account = ? ORDER BY acquiredUnix, id",
                                call.Account)
                         .Records({"tradeable", "listed"})}};
}

Answer Service::Market(Call& call)
{
    EndListings();
    Json listings =
        database
            .Query("SELECT listings.id, settlerId, sellerId, displayName AS sellerName, askingGold, listingFee, "
                   "'active' AS status, listings.createdUnix, expiresUnix FROM listings JOIN accounts ON "
                   "accounts.id = sellerId ORDER BY listings.rowid DESC LIMIT ?",
                   call.Limit(50))
            .Records();
    for (Json& listing : listings)
    {
        Database::Rows rows =
            database.Query("SELECT displayName, title, appearanceSeed, rarity, bonusKind, bonusPercent, "
                           "goldValue FROM settlers WHERE id = ?",
                           listing["settlerId"].get<std::string>());
        rows.Next();
        listing["settler"] = rows.Record();
    }
    return Json{{"listings", listings}};
}

Answer Service::ListSettler(Call& call)
{
    return Once(call, "list", [&]() -> Answer {
        EndListings();
        const std::string& settler = call.Body.Text("settlerId");
        const int askingGold = call.Body.Integer("askingGold");

        const Json record = Settler(settler);
        if (!database.Query("SELECT 1 FROM settlers WHERE id = ? AND account = ?", settler, call.Account).Next())
            throw Refusal{403, "This settler does not belong to your account."};
        if (askingGold < 1 || askingGold > HighestPrice) throw Refusal{400, "Ask for 1 to 1,000,000 gold."};
        if (record["tradeable"] == false) throw Refusal{409, "This settler cannot be traded."};
        if (record["listed"] == true) throw Refusal{409, "This settler is on the market already."};

        ChangeGold(call.Account, -ListingFee(askingGold));
        database.Run("INSERT INTO listings (id, settlerId, sellerId, askingGold, listingFee, createdUnix, expiresUnix) "
                     "VALUES (?, ?, ?, ?, ?, ?, ?)",
                     NewId(), settler, call.Account, askingGold, ListingFee(askingGold), Now(), Now() + ListingSeconds);
        return {};
    });
}

Answer Service::BuyListing(Call& call)
{
    return Once(call, "buy", [&]() -> Answer {
        EndListings();
        std::string settler, seller;
        int askingGold = 0;
        {
            Database::Rows rows =
                database.Query("SELECT settlerId, sellerId, askingGold FROM listings WHERE id = ?", call.Id);
            if (!rows.Next()) throw Refusal{404, "This settler is no longer on the market."};
            settler = rows.Text(0);
            seller = rows.Text(1);
            askingGold = static_cast<int>(rows.Integer(2));
        }
        if (seller == call.Account) throw Refusal{409, "This is your own listing."};

        ChangeGold(call.Account, -askingGold);
        ChangeGold(seller, askingGold - SaleFee(askingGold));
        database.Run("UPDATE settlers SET account = ?, source = 'market', acquiredUnix = ? WHERE id = ?", call.Account,
                     Now(), settler);
        database.Run("DELETE FROM listings WHERE id = ?", call.Id);
        return {};
    });
}

// A repeated request, whose first answer was perhaps lost, gets that answer again and moves no gold.
Answer Service::Once(Call& call, const std::string& endpoint, const std::function<Answer()>& work)
{
    const std::string& key = call.Body.Text("idempotencyKey");
    if (key.empty()) throw Refusal{400, "The request has no idempotency key."};
    Answer answer;
    {
        Database::Rows rows =
            database.Query("SELECT status, body FROM answers WHERE account = ? AND endpoint = ? AND idempotencyKey = ?",
                           call.Account, endpoint, key);
        if (rows.Next())
        {
            answer.Status = static_cast<int>(rows.Integer(0));
            answer.Body = rows.Text(1);
            return answer;
        }
    }

    database.Run("SAVEPOINT work");
    try
    {
        answer = work();
    }
    catch (const Refusal& refusal)
    {
        database.Run("ROLLBACK TO work");
        answer = refusal;
    }
    database.Run("RELEASE work");
    database.Run("INSERT INTO answers (account, endpoint, idempotencyKey, status, body) VALUES (?, ?, ?, ?, ?)",
                 call.Account, endpoint, key, answer.Status, answer.Body);
    return answer;
}

void Service::ChangeGold(const std::string& account, long long change)
{
    const int changed =
        database.Run("UPDATE accounts SET gold = gold + ?1, walletRevision = walletRevision + 1 WHERE id = ?2 AND "
                     "gold + ?1 BETWEEN 0 AND 2147483647",
                     change, account);
    if (changed == 1) return;
    throw Refusal{409,
                  change < 0 ? "You do not have enough server gold." : "The seller's wallet can hold no more gold."};
}

std::string Service::AddSettler(const std::string& account, const Json& record, const std::string& source)
{
    const Fields settler(record.dump(), SettlerRecord);
    if (settler.Text("displayName").empty()) throw Refusal{400, "A settler needs a displayName."};
    const std::string id = settler.Has("id") ? settler.Text("id") : NewId();
    if (database.Query("SELECT 1 FROM settlers WHERE id = ?", id).Next())
        throw Refusal{409, "This settler exists already."};

    database.Run("INSERT INTO settlers (id, account, offerId, displayName, title, appearanceSeed, rarity, bonusKind, "
                 "bonusPercent, goldValue, source, tradeable, acquiredUnix) "
                 "VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)",
                 id, account, settler.Text("offerId"), settler.Text("displayName"), settler.Text("title"),
                 settler.Integer("appearanceSeed"), settler.Text("rarity"), settler.Text("bonusKind"),
                 settler.Integer("bonusPercent"), settler.Integer("goldValue"),
                 settler.Has("source") ? settler.Text("source") : source, settler.Flag("tradeable"),
                 settler.Has("acquiredUnix") ? settler.Long("acquiredUnix") : Now());
    return id;
}

Json Service::Settler(const std::string& id)
{
    Database::Rows rows = database.Query(std::string("SELECT ") + SettlerFields + " WHERE id = ?", id);
    if (!rows.Next()) throw Refusal{404, "Nobody knows this settler."};
    return rows.Record({"tradeable", "listed"});
}

void Service::EndListings() { database.Run("DELETE FROM listings WHERE expiresUnix <= ?", Now()); }

}
