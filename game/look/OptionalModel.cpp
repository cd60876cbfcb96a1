#include "game/look/OptionalModel.h"

#include "engine/core/Log.h"
#include "engine/data/Assets.h"

#include <set>

namespace Vantreth
{
std::shared_ptr<Model> FindOptionalModel(const std::string& path)
{
    std::shared_ptr<Model> model = FindModel(path);
    if (model) return model;

    static std::set<std::string> told;
    const std::string file = AssetFolder::Find(path, {"obj"});
    if (!told.insert(file).second) return nullptr;
    if (file.empty())
        LogInfo("Some models, such as " + path + ", are not there. The game's own shapes take their place.");
    else LogError("The model " + file + " cannot be read.");
    return nullptr;
}
}
