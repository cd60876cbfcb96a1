#pragma once

// Why a load finds no place.
namespace Vantreth
{
enum class DeliveryFailureKind : int
{
    None = 0,
    Build_A_Completed_Stockpile_First = 1,
    Stockpile_Filter_Blocks_This_Resource = 2,
    Storage_Full_Upgrade_Or_Build_Another_Stockpile = 3,
    Stockpile_Unreachable_Open_A_Gate_Or_Path = 4
};
}
