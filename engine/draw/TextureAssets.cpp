#include "engine/draw/TextureAssets.h"

#include "engine/core/Log.h"

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_PNG
#define STBI_ONLY_JPEG
#include <stb/stb_image.h>

namespace Engine
{
namespace
{
std::shared_ptr<Texture> ReadTexture(const std::string& file)
{
    int width = 0, height = 0;
    const std::unique_ptr<stbi_uc, void (*)(void*)> pixels(stbi_load(file.c_str(), &width, &height, nullptr, 4),
                                                           stbi_image_free);
    if (!pixels)
    {
        LogWarning("The picture " + file + " could not be read: " + stbi_failure_reason());
        return nullptr;
    }
    const auto texture = std::make_shared<Texture>(width, height);
    texture->Update(pixels.get());
    return texture;
}
}

std::shared_ptr<Texture> FindTexture(const std::string& path)
{
    static const bool readsFiles = (Assets<Texture>::ReadFiles({"png", "jpg"}, ReadTexture), true);
    return readsFiles ? Assets<Texture>::Find(path) : nullptr;
}
}
