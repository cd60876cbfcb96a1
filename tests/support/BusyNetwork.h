#pragma once

#include <string>
#include <vector>

// What the online service tells a player with many friends, a clan that talks, a full market and several tickets: every
// list is longer than its page, and names are long.
namespace Vantreth
{
struct NetworkAnswer
{
    // Of a GET request, without its query.
    std::string Path;
    std::string Body;
};

// Some of the settlers on the market are this account's own.
std::vector<NetworkAnswer> BusyNetwork(const std::string& accountId);
}
