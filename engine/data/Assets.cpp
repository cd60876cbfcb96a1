#include "engine/data/Assets.h"

#include "engine/data/Files.h"

namespace Engine
{
namespace
{
std::string folder = "assets";
}

void AssetFolder::Set(std::string path) { folder = std::move(path); }

std::string AssetFolder::Find(std::string_view path, const std::vector<std::string>& endings)
{
    for (const std::string& ending : endings)
    {
        std::string file = folder + '/' + std::string(path) + '.' + ending;
        if (Files::Exists(file)) return file;
    }
    return {};
}
}
