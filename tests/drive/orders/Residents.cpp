/*
 * Gives orders to a single resident: perks, the day's plan, job priorities, duty, equipment,
 * warmth and a new name. Every order reads the resident's name first and then, if needed, a word
 * or number for the choice. Words for enums go through Named, which turns them into values or ends
 * in Fail. Orders whose call can be refused pass on its bool and sentence; the rest change the
 * resident, describe the new state and return true.
 */
#include "engine/text/EnumNames.h"
#include "game/residents/SettlerAgent.h"
#include "tests/drive/Orders.h"

using namespace Engine;
using namespace Vantreth;

namespace
{
// No enumerator is named in these lists, so only a word's position ties it to its value. Whoever
// changes one of the enums must keep its list in step.
constexpr auto Perks = NamesOf<SettlerPerkKind>({"Industry", "Guardian", "Community"});
constexpr auto Routines = NamesOf<ResidentRoutineTemplate>({"Balanced", "EarlyWorker", "NightWorker", "Flexible"});
constexpr auto Duties = NamesOf<SettlerWorkFocus>({"None", "Wood", "Stone", "Farming", "Industry", "Cooking", "Water"});
constexpr auto Jobs = NamesOf<ResidentJobKind>(
    {"Construction", "Hauling", "Farming", "Wood", "Stone", "Hunting", "Crafting", "Cooking", "Water"});

// A template, because the name tables differ in type. The return type follows the table, so a perk
// name yields a SettlerPerkKind and a job name a ResidentJobKind.
template <class Names>
auto Named(Arguments& values, const Names& names)
{
    const std::string& name = values.Text();
    const auto found = names.Find(name);
    if (!found) Fail("nobody knows \"" + name + "\"");
    return *found;
}

bool UpgradePerk(VantrethGame&, Arguments& values, std::string& sentence)
{
    SettlerAgent& resident = ResidentNamed(values.Text());
    return resident.TryUpgradePerk(Named(values, Perks), sentence);
}

bool PlanDay(VantrethGame&, Arguments& values, std::string& sentence)
{
    SettlerAgent& resident = ResidentNamed(values.Text());
    resident.ApplyRoutineTemplate(Named(values, Routines));
    // Built after the template is applied, so that the sentence tells the new plan and not the old
    // one.
    sentence = resident.CurrentActivity() + ". " + resident.CurrentScheduleSummary();
    return true;
}

bool ChangeBlock(VantrethGame&, Arguments& values, std::string& sentence)
{
    SettlerAgent& resident = ResidentNamed(values.Text());
    const int slot = values.Whole();
    // Each order moves the block one mode on. A slot spans three hours from midnight, so slot 2 is
    // the time from 6 to 9.
    resident.CycleScheduleBlock(slot);
    sentence =
        SettlerAgent::ScheduleSlotLabel(slot) + " " + SettlerAgent::ScheduleModeName(resident.GetScheduleBlock(slot));
    return true;
}

bool ChangePriority(VantrethGame&, Arguments& values, std::string& sentence)
{
    SettlerAgent& resident = ResidentNamed(values.Text());
    const ResidentJobKind job = Named(values, Jobs);
    // The priority can only be cycled, not set. The sentence reads it back, which tells the player
    // where the cycle has arrived.
    resident.CycleJobPriority(job);
    sentence = SettlerAgent::JobName(job) + " " + SettlerAgent::PriorityName(resident.GetJobPriority(job));
    return true;
}

bool SetDuty(VantrethGame&, Arguments& values, std::string& sentence)
{
    SettlerAgent& resident = ResidentNamed(values.Text());
    resident.SetWorkFocus(Named(values, Duties));
    sentence = resident.CurrentActivity();
    return true;
}

// A row needs a plain function, but the toggles are methods. With the method as a template
// argument, each use becomes a function of its own with the signature of an order.
template <bool (SettlerAgent::*Toggle)(std::string&)>
bool ToggleOf(VantrethGame&, Arguments& values, std::string& sentence)
{
    return (ResidentNamed(values.Text()).*Toggle)(sentence);
}

bool Rename(VantrethGame&, Arguments& values, std::string& sentence)
{
    SettlerAgent& resident = ResidentNamed(values.Text());
    // The second word is the new name, as the first was used up in finding the resident.
    return resident.TryRename(values.Text(), sentence);
}

constexpr Order Rows[] = {
    {"perk", "NAME Industry|Guardian|Community", "spends a skill point", UpgradePerk},
    {"routine", "NAME Balanced|EarlyWorker|NightWorker|Flexible", "plans the whole day", PlanDay},
    {"block", "NAME 0..7", "changes what three hours are for, from midnight on", ChangeBlock},
    {"priority", "NAME JOB", "raises how gladly a job is done, and starts over after High", ChangePriority},
    {"duty", "NAME None|Wood|Stone|Farming|Industry|Cooking|Water", "gives a lasting duty", SetDuty},
    {"bow", "NAME", "takes a hunting bow from the Workshop, or returns it",
     ToggleOf<&SettlerAgent::TryToggleHuntingBow>},
    {"sword", "NAME", "the same with an iron sword", ToggleOf<&SettlerAgent::TryToggleIronSword>},
    {"armor", "NAME", "the same with padded armor", ToggleOf<&SettlerAgent::TryTogglePaddedArmor>},
    {"warmth", "NAME", "sends to bed against the cold", ToggleOf<&SettlerAgent::TryRequestShelterWarmthRest>},
    {"rename", "NAME NAME", "gives another name, once in a lifetime", Rename},
};
const TablePart<Order> residents("Residents", Rows);
}
