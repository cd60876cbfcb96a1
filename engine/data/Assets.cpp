/*
 * Finds the folder of the program's files and, in it, the first file that exists for a path and a
 * list of endings.
 */
#include "engine/data/Assets.h"

#include "engine/data/Files.h"

#include <SDL.h>
#include <filesystem>

namespace Engine
{
namespace
{
std::string folder;

std::string FindBesideProgram()
{
    char* const base = SDL_GetBasePath();
    std::filesystem::path place = base ? base : ".";
    SDL_free(base);
    // Climbs until only the root is left, which is not tried itself: from /a/b it looks for
    // /a/b/assets, then /a/assets.
    for (; place.has_relative_path(); place = place.parent_path())
        if (std::filesystem::is_directory(place / "assets")) return (place / "assets").string();
    return "assets";
}
}

void AssetFolder::Set(std::string path) { folder = std::move(path); }

const std::string& AssetFolder::Path()
{
    if (folder.empty()) folder = FindBesideProgram();
    return folder;
}

std::string AssetFolder::Find(std::string_view path, const std::vector<std::string>& endings)
{
    for (const std::string& ending : endings)
    {
        std::string file = Path() + '/' + std::string(path) + '.' + ending;
        if (Files::Exists(file)) return file;
    }
    return {};
}
}
