#pragma once

#include "engine/data/Assets.h"
#include "engine/draw/Texture.h"

#include <memory>
#include <string>

namespace Engine
{
// The picture "Art/Sunrise" as it was made by the function registered for it in Assets<Texture>, else from a PNG or
// JPEG file in the asset folder; none if there is neither. It is freed with the last one who holds it.
std::shared_ptr<Texture> FindTexture(const std::string& path);
}
