#pragma once

#include <memory>
#include <span>

// All parts of the interface in one table, in which a row without a class waits for its part. The order is that in
// which they are made, built and refreshed, and so also how those that always stand on the screen lie above each other.
namespace Vantreth
{
class HudPanel;
class VantrethHud;

struct HudOrder
{
    struct Row
    {
        const char* Part;
        std::unique_ptr<HudPanel> (*Make)(VantrethHud&) = nullptr;
    };
    static std::span<const Row> Rows();
};
}
