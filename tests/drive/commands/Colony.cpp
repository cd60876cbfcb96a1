/*
 * Brings a run into its colony, saves that colony, or puts another in its place. Edited and
 * prepared colonies take the same way: a whole record is made while the game still runs, then
 * RestartWith ends the game, writes the record and stops the run. Edits are made in the JSON of a
 * fresh save and sent through the game's own record type, so a value that the record would not
 * keep is found before the game is ended.
 */
#include "engine/core/Time.h"
#include "engine/data/Json.h"
#include "game/root/VantrethGame.h"
#include "game/save/SaveText.h"
#include "game/save/VantrethSaveData.h"
#include "game/save/VantrethSaveService.h"
#include "tests/drive/Commands.h"
#include "tests/support/FullColony.h"
#include "tests/support/LonelyColonies.h"
#include "tests/support/SignIn.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <sys/stat.h>

using namespace Engine;
using namespace Vantreth;

namespace
{
using Json = nlohmann::json;

Answer EnterColony(Play& play)
{
    SignIn(play.Run, play.Hands, play.Words.Text());
    return {};
}

Answer Save(Play& play)
{
    VantrethGame& game = OpenColony();
    const std::string path = VantrethSaveService::SavePath();
    // Every save is a new file under the old name.
    const auto find = [&] {
        // If there is no file yet, stat fails and found stays zero, so the very first save shows
        // as a change too.
        struct stat found = {};
        stat(path.c_str(), &found);
        // A replaced file has another inode or, should the number be used again, another time. The
        // time is one number in nanoseconds: 2 s and 5 ns give 2000000005.
        return std::pair(found.st_ino, found.st_mtim.tv_sec * 1'000'000'000 + found.st_mtim.tv_nsec);
    };
    // Must be taken before the request. A save that was written at once would otherwise be in it
    // already, and the wait would see no change.
    const auto before = find();
    game.RequestSave();
    if (play.Run.Until([&] { return find() != before; }, 30)) return {path, {}};
    Fail("nothing was written. " + VantrethSaveService::LastFailureReason());
}

// ---- Another colony for the same account

// The game must have ended before the record is written, or its last save would replace it. What the save service would
// refuse is refused while the game still runs.
[[noreturn]] void RestartWith(Play& play, VantrethSaveData record)
{
    const std::string failure = ReadSaveText(WriteSaveText(record)).Failure;
    if (!failure.empty()) Fail(failure);
    play.Run.End();
    if (!VantrethSaveService::Save(record)) Fail(VantrethSaveService::LastFailureReason());
    play.Run.Kill();
}

Json SavedColony()
{
    // Saving first makes the text read below the colony as it is now, not as it was at some
    // earlier save.
    if (!OpenColony().SaveNow()) Fail("the colony cannot be saved. " + VantrethSaveService::LastFailureReason());
    std::string text, failure;
    std::int64_t sequence = 0;
    if (!VantrethSaveService::TryReadLatestAccountSnapshot(text, sequence, failure)) Fail(failure);
    return Json::parse(text);
}

// Where "Settlers[0].Health" stands.
Json::json_pointer PlaceOf(const std::string& field)
{
    // "Settlers[0].Health" becomes "/Settlers[0]/Health", then "/Settlers/0]/Health", and without
    // the closing bracket "/Settlers/0/Health", the form that a JSON pointer needs.
    std::string path = "/" + field;
    std::ranges::replace(path, '.', '/');
    std::ranges::replace(path, '[', '/');
    std::erase(path, ']');
    return Json::json_pointer(path);
}

// Whether the record has taken a value over: one of the wrong kind was passed over when it was read.
bool Holds(const Json& found, const Json& wanted)
{
    // Compared as floats, because a field kept as a float does not come back as the double that
    // was parsed: 0.1 would differ from itself in the last digits.
    if (found.is_number() && wanted.is_number()) return found.get<float>() == wanted.get<float>();
    if (found.is_array() && wanted.is_array())
        return std::equal(found.begin(), found.end(), wanted.begin(), wanted.end(), Holds);
    if (!found.is_object() || !wanted.is_object()) return found == wanted;
    // Only the wanted keys count, and found may have more of them. The two sides are therefore not
    // interchangeable: the record comes first, the wish second.
    for (const auto& [key, value] : wanted.items())
        if (!found.contains(key) || !Holds(found[key], value)) return false;
    return true;
}

Answer SetFields(Play& play)
{
    Json colony = SavedColony();
    std::vector<std::pair<std::string, Json>> changes;
    // At least one pair is needed, so the words are read before HasMore() is asked.
    do {
        const std::string field = play.Words.Text(), value = play.Words.Text();
        const Json::json_pointer place = PlaceOf(field);
        if (!colony.contains(place)) Fail("a saved colony has no " + field);
        // The words of a script have lost their quotation marks.
        Json wanted = colony[place].is_string() ? Json(value) : Json::parse(value, nullptr, false);
        // The parser was told not to throw; text that is no JSON comes back as discarded. For a
        // field that is no string, 500 is a number and true a boolean, while a bare word ends
        // here.
        if (wanted.is_discarded()) Fail(field + " cannot be " + value);
        colony[place] = wanted;
        changes.emplace_back(field, std::move(wanted));
    } while (play.Words.HasMore());

    // From JSON to the record and back again: what survives is what the game would really load.
    // Each pair is checked against this end result, so one field given twice with different values
    // is refused.
    VantrethSaveData record;
    ReadJson(colony.dump(), record);
    const Json changed = Json::parse(WriteSaveText(record));
    for (const auto& [field, wanted] : changes)
        if (const auto place = PlaceOf(field); !changed.contains(place) || !Holds(changed.at(place), wanted))
            Fail(field + " cannot be " + wanted.dump());
    RestartWith(play, std::move(record));
}

Answer OpenOther(Play& play)
{
    const std::string name = play.Words.Text();
    if (name != "full")
    {
        const auto lonely = FindLonelyColony(name);
        if (!lonely) Fail("there is no such colony");
        OpenColony();
        RestartWith(play, lonely->Record);
    }
    bool isRaid = false;
    // The seed used when the script names none, so that plain "full" gives the same seed each
    // time.
    int seed = 12345;
    while (play.Words.HasMore())
    {
        const std::string word = play.Words.Text();
        // The words may come in either order: "raid 7" and "7 raid" both give a raid with seed 7.
        // atoi turns a word without a number into 0, which fails here together with zero and
        // negative seeds.
        if (word == "raid") isRaid = true;
        else if ((seed = std::atoi(word.c_str())) <= 0) Fail("the full colony lives in peace, or in a raid");
    }
    OpenColony();
    RestartWith(play, isRaid ? FullColonyInRaid(seed, Time::Utc()) : FullColony(seed, Time::Utc()));
}

constexpr Command Rows[] = {
    {"signin", "NAME", "carries an account through the start-up screens until the colony is open", EnterColony},
    {"save", "", "requests a save, waits for it and prints the file's path", Save},
    {"set", "FIELD VALUE ...", "changes the saved colony, as its file has it, and starts again: set Wood 500",
     SetFields},
    {"colony", "full [raid] [SEED] | NAME",
     "the same with a colony after months of play, in peace or with raiders at the wall, on any map, "
     "or with one of those that NobodyStandsStillTest leaves alone, by name or number",
     OpenOther},
};
const TablePart<Command> colony("Colony", Rows);
}
