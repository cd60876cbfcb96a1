#pragma once

// What a resident's skill points can be spent on.
namespace Vantreth
{
enum class SettlerPerkKind : int
{
    Industry = 0,
    Guardian = 1,
    Community = 2
};
}
