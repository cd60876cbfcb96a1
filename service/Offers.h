#pragma once

#include "service/Json.h"

namespace Online
{

// The six settlers, one of each rarity, that every player can buy on this day. The same day always gives the same six.
Json OffersOfDay(int utcDay);

}
