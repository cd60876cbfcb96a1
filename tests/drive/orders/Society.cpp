/*
 * Holds the orders for the colony's social life: the founders' family, the child, decisions,
 * expeditions, requests and visitors. Words are turned into a number, a resident or a method, and
 * one system then carries the order out. Care and Welcome look their first word up in small local
 * tables and end in Fail if it is missing there.
 */
#include "engine/text/Text.h"
#include "game/root/VantrethGame.h"
#include "game/society/ColonyEventSystem.h"
#include "game/society/ExpeditionSystem.h"
#include "game/society/family/FamilySystem.h"
#include "game/society/story/ColonyRequestSystem.h"
#include "game/society/visitors/VisitorSystem.h"
#include "tests/drive/Orders.h"

using namespace Vantreth;

namespace
{
bool StepOn(VantrethGame& game, Arguments&, std::string& sentence)
{
    // The order's result is not taken from TryAction but from the stage, which must differ
    // afterwards. The sentence is whatever the game said during the call.
    const FamilyLifeStage before = game.Family->Stage();
    sentence = SaidDuring(game, [&] { game.Family->TryAction(); });
    return game.Family->Stage() != before;
}
bool NameChild(VantrethGame& game, Arguments& values, std::string& sentence)
{
    return game.Family->TryConfirmChildName(values.Text(), sentence);
}
bool Care(VantrethGame& game, Arguments& values, std::string& sentence)
{
    // The position is cast to ChildCareAction, so the order of the words must follow the enum:
    // play is found at index 2 and becomes value 2.
    constexpr const char* Names[] = {"feed", "comfort", "play", "teach"};
    const std::string name = values.Text();
    for (std::size_t i = 0; i < std::size(Names); ++i)
        if (name == Names[i])
            return game.Family->TryCare(static_cast<ChildCareAction>(i), &ResidentNamed(values.Text()), sentence);
    Fail("there is no care \"" + name + "\"");
}

bool Choose(VantrethGame& game, Arguments& values, std::string& sentence)
{
    return game.ColonyEvents->TryChoose(values.Whole(), sentence);
}
bool Scout(VantrethGame& game, Arguments& values, std::string& sentence)
{
    // Read in a statement of its own, because C++ does not fix the order in which the arguments of
    // one call are evaluated. The route has to be taken before the name.
    const int route = values.Whole();
    return game.Expeditions->TryStart(route, &ResidentNamed(values.Text()), sentence);
}
bool TakeReport(VantrethGame& game, Arguments&, std::string& sentence) { return game.Expeditions->TryClaim(sentence); }
bool TakeReward(VantrethGame& game, Arguments& values, std::string& sentence)
{
    return game.Requests->Claim(values.Whole(), sentence);
}

bool Welcome(VantrethGame& game, Arguments& values, std::string& sentence)
{
    // Pairs a word with a method of VisitorSystem. The four share one signature, so a further act
    // with it needs only another row.
    constexpr struct
    {
        const char* Name;
        bool (VisitorSystem::*Do)(std::string&);
    } Acts[] = {{"talk", &VisitorSystem::TryTalk},
                {"meal", &VisitorSystem::TryOfferFood},
                {"invite", &VisitorSystem::TryInvite},
                {"away", &VisitorSystem::SendAway}};
    const std::string name = values.Text();
    for (const auto& act : Acts)
        if (name == act.Name) return (*game.Visitors.*act.Do)(sentence);
    Fail("a visitor knows no \"" + name + "\"");
}

constexpr Order Rows[] = {
    {"family", "", "lets the founders take the next step of their family", StepOn},
    {"name", "NAME", "gives the newborn its name", NameChild},
    {"care", "CARE NAME", "lets somebody feed, comfort, play with or teach the child: care play Ada", Care},
    {"choose", "0|1", "answers the colony's decision", Choose},
    {"scout", "0..2 NAME", "sends somebody to scout: scout 1 Ada", Scout},
    {"report", "", "takes the scout's report", TakeReport},
    {"visitor", "talk|meal|invite|away", "talks with the survivor at the gate, and so on", Welcome},
    {"reward", "0..2", "takes the reward of a request", TakeReward},
};
const TablePart<Order> society("Society", Rows);
}
