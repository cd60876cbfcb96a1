#pragma once

// The colony's discoveries. The number is also the bit in the saved mask of completed ones.
namespace Vantreth
{
enum class ResearchId : int
{
    Hearthkeeping = 0,
    CropRotation = 1,
    TrailLogistics = 2,
    PalisadeEngineering = 3,
    BloomeryMethods = 4,
    BeaconTactics = 5
};
}
