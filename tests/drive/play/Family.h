#pragma once

#include "tests/drive/play/Steps.h"

// What people are to each other.
namespace Vantreth
{
// The founders spend time together.
Wait GrowBond(ColonyPlayer& me);
// From partners to a grown child. The years pass while the player is away.
Wait RaiseFamily(ColonyPlayer& me);
Wait CareForChild(ColonyPlayer& me);
Wait MendQuarrel(ColonyPlayer& me);
// Somebody eats what it likes best.
Wait ServeFavorite(ColonyPlayer& me);
}
