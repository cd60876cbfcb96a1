#pragma once

#include "game/appearance/motion/BodyPose.h"
#include "game/appearance/motion/Posture.h"

// What a resident has in its hands and on its back. Tools, loads and food don't wait for a pose: whoever walks to cook
// carries the bowl. But a hand holds one thing at a time: a tool in use comes first, then the bowl, then the load.
namespace Vantreth
{
struct HeldThings
{
    bool Hammer = false, Axe = false, Pickaxe = false, Knife = false;
    HeldWeapon Weapon = HeldWeapon::None;
    bool Bowl = false;
    bool Wood = false, Stone = false;
    bool Bucket = false, Water = false;
    bool Game = false, Crops = false;

    bool HasTool() const { return Hammer || Axe || Pickaxe || Knife || Weapon != HeldWeapon::None; }
    bool HasLoad() const { return Wood || Stone; }
};

void Show(const SettlerVisualRig::Fields& fields, const HeldThings& things);
// After the arms have moved: loads and bowl stand between the hands, the bucket hangs from the right one.
void PlaceInHands(SettlerVisualRig::Fields& fields, const HeldThings& things, const FigureClock& clock);
}
