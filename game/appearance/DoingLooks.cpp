#include "game/appearance/DoingLooks.h"

#include "engine/text/Text.h"
#include "game/Engine.h"
#include "game/residents/Activity.h"

#include <algorithm>
#include <iterator>

namespace Vantreth
{
namespace
{
struct Look
{
    // None: the sentence itself.
    const char* Plate = nullptr;
    FigureActs Figure{};
};

struct Row
{
    Doing Is;
    Look There;
    Look OnTheWay{"MOVING", {.Walks = true}};
    bool IsPassing = false;
};

constexpr Look Walking{nullptr, {.Walks = true}};

using enum Doing;
constexpr Row Table[] = {
    {Other, {}, Walking},
    {Waiting, {}, Walking, true},

    // Whoever has nothing to do sits down.
    {Ready, {"READY"}, Walking, true},
    {AwaitingOrder, {"READY FOR AN ORDER"}},
    {OutOfWork, {"READY", {.Rests = true}}, Walking, true},
    {HavingPlenty, {nullptr, {.Rests = true}}, Walking, true},
    {WaitingSeated, {nullptr, {.Rests = true}}, Walking, true},
    {LackingRoom, {"STORAGE IS FULL", {.Rests = true}}, {"STORAGE IS FULL", {.Walks = true}}},
    {LackingBed, {"NEEDS A BED", {.Rests = true}}, Walking, true},

    {WoodDuty, {"WOOD DUTY"}, {"WOOD DUTY", {.Walks = true}}, true},
    {StoneDuty, {"STONE DUTY"}, {"STONE DUTY", {.Walks = true}}, true},
    {FarmingDuty, {"FARMING"}, {"FARMING", {.Walks = true}}, true},
    {IndustryDuty, {"CRAFTING"}, {"CRAFTING", {.Walks = true}}, true},
    {CookingDuty, {"COOKING", {.Cooks = true}}, {"COOKING", {.Walks = true, .Cooks = true}}, true},
    {WaterDuty, {}, Walking, true},

    {Moving, {"MOVING"}},
    {Chopping, {"CHOPPING WOOD", {.Chops = true}}},
    {Mining, {"MINING STONE", {.Mines = true}}},
    {Building, {"BUILDING", {.Builds = true}}, {"BUILDING", {.Walks = true, .Builds = true}}},
    {Hauling, {"HAULING", {.Hauls = true}}, {"HAULING", {.Hauls = true}}},
    {Farming, {"FARMING", {.Farms = true}}},
    {Crafting, {"CRAFTING", {.Crafts = true}}, {"CRAFTING", {.Walks = true}}},
    {Researching, {nullptr, {.Crafts = true}}},
    {Cooking, {"COOKING", {.Cooks = true}}, {"COOKING", {.Walks = true, .Cooks = true}}},
    {DrawingWater, {nullptr, {.DrawsWater = true}}, {"FETCHING WATER", {.Walks = true, .DrawsWater = true}}},
    {Hunting, {"HUNTING", {.Fights = true}}, {nullptr, {.Walks = true, .Fights = true}}},
    {DressingGame, {nullptr, {.DressesGame = true}}},
    {Fighting, {"DEFENDING", {.Fights = true}}, Walking},

    {Eating, {"EATING", {.Eats = true}}},
    {Relishing, {"EATING", {.Eats = true, .Delights = true}}},
    {Drinking, {"DRINKING", {.Eats = true}}},
    {Talking, {"SOCIALIZING", {.Talks = true}}},
    {Chatting, {nullptr, {.Talks = true}}},
    {Helping, {nullptr, {.Talks = true, .Helps = true}}},
    {Confiding, {"SOCIALIZING", {.Talks = true, .Helps = true}}},
    {Celebrating, {nullptr, {.Talks = true, .Celebrates = true}}},
    {Arguing, {nullptr, {.Argues = true}}},
    {Apologizing, {"SOCIALIZING", {.Talks = true, .MakesAmends = true}}},
    {Forgiving, {nullptr, {.Talks = true, .MakesAmends = true}}},

    {Resting, {nullptr, {.Rests = true}}},
    {Recreation, {"TAKING A BREAK", {.Rests = true}}},
    {Break, {"TAKING A BREAK"}},
    {Recovering, {"RECOVERING"}},
    {NeedingCare, {"NEEDS CARE"}},
    {Sleeping, {"SLEEPING"}},
};
static_assert(std::size(Table) == DoingCount &&
              std::ranges::adjacent_find(Table, std::greater_equal(), &Row::Is) == std::end(Table));

constexpr int LongestText = 33;
// Where a phrase can end without leaving anything open.
constexpr const char* Joints[] = {" AND ",  " AT ",   " BEFORE ", " BESIDE ", " BY ", " FOR ",   " FROM ", " IN ",
                                  " INTO ", " NEAR ", " OF ",     " ON ",     " TO ", " UNTIL ", " WITH "};

std::string CutShort(std::string_view sentence)
{
    std::string text = ToUpper(Trim(sentence));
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

const Row& RowOf(const Activity& activity) { return Table[static_cast<std::size_t>(activity.Is)]; }

const Look& LookOf(const Activity& activity)
{
    const Row& row = RowOf(activity);
    return activity.IsOnTheWay ? row.OnTheWay : row.There;
}
}

const FigureActs& FigureOf(const Activity& activity) { return LookOf(activity).Figure; }

std::string PlateOf(const Activity& activity)
{
    const char* plate = LookOf(activity).Plate;
    return plate ? plate : CutShort(activity.Text);
}

bool IsPassing(const Activity& activity) { return RowOf(activity).IsPassing; }
}
