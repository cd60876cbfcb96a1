#pragma once

#include "game/society/story/BeginnerTutorialSystem.h"
