#include "engine/text/Text.h"
#include "game/root/VantrethGame.h"
#include "game/society/family/FamilySystem.h"
#include "tests/drive/Orders.h"

using namespace Vantreth;

namespace
{
bool StepOn(VantrethGame& game, Arguments&, std::string& sentence)
{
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
    constexpr const char* Names[] = {"feed", "comfort", "play", "teach"};
    const std::string name = values.Text();
    for (std::size_t i = 0; i < std::size(Names); ++i)
        if (name == Names[i])
            return game.Family->TryCare(static_cast<ChildCareAction>(i), &ResidentNamed(values.Text()), sentence);
    Fail("there is no care \"" + name + "\"");
}

constexpr Order Rows[] = {
    {"family", "", "lets the founders take the next step of their family", StepOn},
    {"name", "NAME", "gives the newborn its name", NameChild},
    {"care", "CARE NAME", "lets somebody feed, comfort, play with or teach the child: care play Ada", Care},
};
const TablePart<Order> society("Society", Rows);
}
