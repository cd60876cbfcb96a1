#pragma once

// How far a farm plot has come since its last harvest. Saves store the numbers.
namespace Vantreth
{
enum class FarmPlotStage : int
{
    Fallow = 0,
    AwaitingPlanting = 1,
    Growing = 2,
    ReadyToHarvest = 3
};
}
