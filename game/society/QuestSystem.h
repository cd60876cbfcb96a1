#pragma once

#include "game/society/story/QuestSystem.h"
