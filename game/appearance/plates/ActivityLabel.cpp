#include "game/appearance/plates/ActivityLabel.h"

#include "engine/text/Text.h"
#include "game/Engine.h"

#include <algorithm>
#include <span>

namespace Vantreth
{
namespace
{
constexpr const char* Ready = "READY";
constexpr int LongestText = 33;
// Where a phrase can end without leaving anything open.
constexpr const char* Joints[] = {" AND ",  " AT ",   " BEFORE ", " BESIDE ", " BY ", " FOR ",   " FROM ", " IN ",
                                  " INTO ", " NEAR ", " OF ",     " ON ",     " TO ", " UNTIL ", " WITH "};

struct Row
{
    // Any of these, anywhere in the sentence. A blank before one makes it the beginning of a word.
    const char* Words[4];
    const char* Text;
};

constexpr Row Doings[] = {
    {{"critical", "needs care"}, "NEEDS CARE"},
    {{"chopping"}, "CHOPPING WOOD"},
    {{"mining"}, "MINING STONE"},
    {{"wood duty"}, "WOOD DUTY"},
    {{"stone duty"}, "STONE DUTY"},
    {{"needs a home or bed", "cannot sleep"}, "NEEDS A BED"},
    {{"rested after scheduled sleep"}, "RESTED"},
    {{"sleep"}, "SLEEPING"},
    {{"recover"}, "RECOVERING"},
    // Nobody eats a threat, or the weather.
    {{" eat", "meal"}, "EATING"},
    {{"drink"}, "DRINKING"},
    {{"break", "recreation"}, "TAKING A BREAK"},
    {{"fight", "defend"}, "DEFENDING"},
    {{"hunt"}, "HUNTING"},
    {{"construct", "building"}, "BUILDING"},
    {{"haul", "deliver", "carrying"}, "HAULING"},
    {{"farm", "harvest", "plant"}, "FARMING"},
    {{"workshop", "craft", "industry"}, "CRAFTING"},
    {{"cook", "kitchen"}, "COOKING"},
    {{"well", "fetching water"}, "FETCHING WATER"},
    {{"talk", "social", "mend"}, "SOCIALIZING"},
    {{"storage is full"}, "STORAGE IS FULL"},
};
// These say little.
constexpr Row Readiness[] = {
    {{"ready for", "first order"}, "READY FOR AN ORDER"},
    {{"walk", "moving", "heading", "finding"}, "MOVING"},
};

const char* Find(std::span<const Row> rows, std::string_view sentence)
{
    const auto says = [&](const char* word) { return word && sentence.find(word) != std::string_view::npos; };
    for (const Row& row : rows)
        if (std::ranges::any_of(row.Words, says)) return row.Text;
    return nullptr;
}
}

std::string SelectedActivityText(std::string_view activity)
{
    const std::string lower = ToLower(Trim(activity));
    if (lower.empty() || lower == "waiting" || lower == "no priority work available") return Ready;

    // Whoever waits does nothing yet, and tells for what.
    if (lower.starts_with("waiting"))
        return lower.find("first world order") != std::string::npos ? "AWAITING ORDER"
                                                                    : CompactSelectedActivity(activity);

    // What people talk about is nothing they do.
    const std::string sentence = " " + lower.substr(0, lower.find(" about "));
    if (const char* doing = Find(Doings, sentence)) return doing;
    if (const char* readiness = Find(Readiness, sentence)) return readiness;
    return CompactSelectedActivity(activity);
}

std::string CompactSelectedActivity(std::string_view activity)
{
    std::string text = ToUpper(Trim(activity));
    if (text.empty()) return Ready;
    if (LengthOf(text) <= LongestText) return text;

    // Whatever follows only adds to it.
    for (const char* addition : {" - ", " — ", ":", " ABOUT "}) text = text.substr(0, text.find(addition));
    if (LengthOf(text) <= LongestText) return text;

    const std::string start = CutToLength(text, LongestText);
    std::size_t end = 0;
    for (const char* joint : Joints)
        if (const std::size_t place = text.rfind(joint, start.size() - 1); place != std::string::npos)
            end = std::max(end, place);
    return end > 0 ? text.substr(0, end) : Trim(start.substr(0, start.rfind(' ')));
}
}
