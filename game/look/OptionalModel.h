#pragma once

#include "engine/draw/Model.h"
#include "game/Engine.h"

#include <memory>
#include <string>

namespace Vantreth
{
// A model that may come with the program: people, animals and tools without one have a shape of the game's own. A run
// notes once that some are missing. One that is there and can't be read is an error.
std::shared_ptr<Model> FindOptionalModel(const std::string& path);
}
