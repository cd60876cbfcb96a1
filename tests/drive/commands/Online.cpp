/*
 * Does on the test service what a player cannot do from inside the game: set gold, give a settler,
 * answer a support ticket. The commands post to the service's test addresses and do not touch the
 * running game, which has to learn of the change from the service. Gold and settlers go to an
 * account by name, while a reply needs an open colony with a ticket.
 */
#include "game/online/VantrethOnlineSystem.h"
#include "game/root/VantrethGame.h"
#include "tests/drive/Commands.h"
#include "tests/support/ServiceTester.h"

using namespace Engine;
using namespace Vantreth;

namespace
{
// What no page can do: it comes from play or from the team behind the service.
Online::ServiceTester Service(const Play& play)
{
    // Only a service started for this run is written to. Without one, the command fails before
    // anything is posted.
    if (play.Run.Chosen().ServiceProcess == 0) Fail("the driver has no service of its own");
    return Online::ServiceTester(play.Run.Chosen().Service);
}

Answer GiveGold(Play& play)
{
    const std::string account = play.Words.Text();
    Service(play).Post("/test/account", {{"account", account}, {"gold", play.Words.Whole()}});
    return {};
}

Answer GiveSettler(Play& play)
{
    const std::string account = play.Words.Text();
    // Only the name comes from the script. The rest is fixed, so runs can be compared, and the
    // settler is marked as tradeable.
    const Online::TestRecord settler = {{"displayName", play.Words.Text()},
                                        {"title", "Deep Prospector"},
                                        {"rarity", "Rare"},
                                        {"bonusKind", "mining"},
                                        {"bonusPercent", 15},
                                        {"tradeable", true}};
    Service(play).Post("/test/account", {{"account", account}, {"settler", settler}});
    return {};
}

Answer AnswerTicket(Play& play)
{
    const auto& tickets = OpenColony().Online->SupportTickets();
    // front() must not be called on an empty list. The game's own list is used to learn the id
    // that the service knows the ticket by.
    if (tickets.empty()) Fail("the player has asked nothing");
    Service(play).Post("/test/notice", {{"ticket", tickets.front().id}, {"reply", play.Words.Text()}});
    return {};
}

constexpr Command Rows[] = {
    {"gold", "ACCOUNT AMOUNT", "sets an account's gold on the service", GiveGold},
    {"reward", "ACCOUNT \"NAME\"", "gives it a settler that can be traded", GiveSettler},
    {"reply", "\"TEXT\"", "the service's team answers the player's newest ticket", AnswerTicket},
};
const TablePart<Command> online("Online", Rows);
}
