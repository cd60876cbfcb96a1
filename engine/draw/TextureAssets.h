#pragma once

#include "engine/data/Assets.h"
#include "engine/draw/Texture.h"

#include <future>
#include <memory>
#include <string>

namespace Engine
{
// The picture "Art/Sunrise" as it was made by the function registered for it in Assets<Texture>, else from a PNG or
// JPEG file in the asset folder; none if there is neither. It is freed with the last one who holds it.
std::shared_ptr<Texture> FindTexture(const std::string& path);

struct PictureFile
{
    std::string Path;
    int Width, Height;
    std::unique_ptr<unsigned char, void (*)(void*)> Pixels;
    std::string Failure;
};

// A large picture that will be needed soon: its file is read beside the game.
class ComingTexture
{
public:
    ComingTexture() = default;
    explicit ComingTexture(const std::string& path);

    // Waits for what is left to do; none without such a picture.
    const Texture* Get();

private:
    std::string path;
    std::future<PictureFile> picture;
    std::shared_ptr<Texture> texture;
};
}
