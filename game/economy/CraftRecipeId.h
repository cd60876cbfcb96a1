#pragma once

// What the workshop makes. Saves store the numbers.
namespace Vantreth
{
enum class CraftRecipeId : int
{
    TimberParts = 0,
    StoneBricks = 1,
    ToolKit = 2,
    MedicinePack = 3,
    HuntingBow = 4,
    PaddedArmor = 5,
    IronIngot = 6,
    IronSword = 7
};
}
