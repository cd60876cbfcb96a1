#pragma once

#include "engine/core/SceneObject.h"
#include "game/Engine.h"

#include <string_view>

// The table of all colony systems in the order in which the boot creates them; the order carries weight. Whoever builds
// a system gives it a row in ColonyWiring.cpp with the root's reference and includes its header there; boot and save
// only walk the table.
//
// All systems have one shape. Configure(VantrethGame&, const VantrethSaveData&) takes the system's own fields from the
// loaded record and brings them into their limits; Capture(VantrethSaveData&) const writes the same fields back.
// Whatever it leaves out is lost with the next save. The record shares nothing with the system, since it is written
// while play goes on. A system without saved values has Configure(VantrethGame&) alone.
//
// After the boot all systems are there. Whoever also runs earlier checks for each but inventory, world and job board.
namespace Vantreth
{
class VantrethGame;
struct VantrethSaveData;

enum class BootStep
{
    Tiles,
    Ground,
    Land,
    ColonySystems,
    Residents,
    Frontier,
    Presentation
};

struct SystemPlace
{
    BootStep Step;
    // The child object; none for a place that only does something at this point of the order.
    const char* ObjectName;
    // A save that lacked this system would lose its part of the colony, so without it nothing is saved.
    bool NeededBySave = false;

    // The object is a child of the root.
    void (*Create)(VantrethGame& game, SceneObject& object) = nullptr;
    bool (*Exists)(const VantrethGame& game) = nullptr;
    void (*Configure)(VantrethGame& game, const VantrethSaveData& loaded) = nullptr;
    void (*Capture)(const VantrethGame& game, VantrethSaveData& record) = nullptr;
};

struct ColonyWiring
{
    // Ada's seed is always odd and Rowan's even: the seed's parity chooses the figure.
    static int FounderAppearanceSeed(std::string_view founderId, int candidateSeed);

    // Creates and configures the places of one step, top to bottom.
    static void Run(BootStep step, VantrethGame& game, const VantrethSaveData& loaded);

    // Whether every system that a save needs exists.
    static bool IsReadyToSave(const VantrethGame& game);

    static void Capture(const VantrethGame& game, VantrethSaveData& record);
};
}
