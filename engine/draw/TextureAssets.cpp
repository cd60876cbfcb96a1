/*
 * Turns picture files into shared textures, either at once through FindTexture or ahead of need
 * through ComingTexture. Both use ReadPicture, which only decodes, and TextureOf, which makes the
 * texture or logs the failure; ComingTexture runs the first on another thread and the second in
 * Get.
 */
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
PictureFile ReadPicture(std::string file)
{
    PictureFile picture{std::move(file), 0, 0, {nullptr, stbi_image_free}, {}};
    picture.Pixels.reset(stbi_load(picture.Path.c_str(), &picture.Width, &picture.Height, nullptr, 4));
    // Asked for on the thread that decoded, and kept as text so that TextureOf can log it later.
    if (!picture.Pixels) picture.Failure = stbi_failure_reason();
    return picture;
}

std::shared_ptr<Texture> TextureOf(const PictureFile& picture)
{
    if (!picture.Pixels)
    {
        LogWarning("The picture " + picture.Path + " could not be read: " + picture.Failure);
        return nullptr;
    }
    const auto texture = std::make_shared<Texture>(picture.Width, picture.Height);
    texture->Update(picture.Pixels.get());
    return texture;
}

const std::vector<std::string> Endings = {"png", "jpg"};
}

ComingTexture::ComingTexture(const std::string& path) : path(path)
{
    std::string file = AssetFolder::Find(path, Endings);
    if (!file.empty()) picture = std::async(std::launch::async, ReadPicture, std::move(file));
}

const Texture* ComingTexture::Get()
{
    // The future is valid only until its first get, so later calls return the texture kept here.
    if (picture.valid()) texture = Assets<Texture>::Share(path, TextureOf(picture.get()));
    return texture.get();
}

std::shared_ptr<Texture> FindTexture(const std::string& path)
{
    static const bool readsFiles =
        (Assets<Texture>::ReadFiles(Endings, [](const std::string& file) { return TextureOf(ReadPicture(file)); }),
         true);
    return readsFiles ? Assets<Texture>::Find(path) : nullptr;
}
}
