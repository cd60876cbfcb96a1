#pragma once

// The game speaks the engine's types without a prefix. Every header of the game that names one includes this file.
namespace Engine
{}

namespace Vantreth
{
using namespace Engine;
}
