/*
 * Lets a script give orders to the open colony: the command "ask" finds an order by its name,
 * gives it and answers with its sentence.
 */
#include "tests/drive/Orders.h"

#include "game/hud/shell/VantrethHud.h"
#include "game/root/VantrethGame.h"

using namespace Vantreth;

std::string SaidDuring(VantrethGame& game, const std::function<void()>& act)
{
    std::string last;
    VantrethHud& hud = *game.Hud;
    // The handler writes to a local variable, so it has to be unsubscribed before the return. If
    // nothing is said, the result stays empty.
    const Subscription subscription = hud.Said.Subscribe(hud, [&](const std::string& line) { last = line; });
    act();
    hud.Said.Unsubscribe(subscription);
    return last;
}

namespace
{
Answer Ask(Play& play)
{
    const std::string name = play.Words.Text();
    const Order* order = TablePart<Order>::Find(name);
    if (!order) Fail("there is no order \"" + name + "\"");
    std::string sentence;
    const bool isDone = order->Give(OpenColony(), play.Words, sentence);
    play.Run.Frame();
    return {(isDone ? "yes: " : "no: ") + AsRow(sentence), {}};
}

constexpr Command Rows[] = {
    {"ask", "ORDER VALUES...", "gives an order as its panel does: \"yes\" or \"no\" and the answer. None is a failure",
     Ask},
};
const TablePart<Command> orders("Orders", Rows);
}
