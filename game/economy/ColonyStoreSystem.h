#pragma once

#include "game/economy/store/ColonyStoreSystem.h"
