#pragma once

// What would happen if the building were let go here.
namespace Vantreth
{
enum class PlacementPreviewState : int
{
    None = 0,
    Clear = 1,
    // Trees and stones in the way would be cleared.
    AutoClear = 2,
    // It would stand on a free site close by.
    Nearby = 3,
    Blocked = 4
};
}
