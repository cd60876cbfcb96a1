#include "engine/draw/Shader.h"

#include <map>
#include <string>

namespace Engine
{
namespace
{
std::map<std::string, Shader, std::less<>>& Registered()
{
    static std::map<std::string, Shader, std::less<>> registered;
    return registered;
}
}

void Shaders::Register(std::string_view name, Shader shader)
{
    Registered().insert_or_assign(std::string(name), shader);
}

const Shader* Shaders::Find(std::string_view name)
{
    const auto found = Registered().find(name);
    return found == Registered().end() ? nullptr : &found->second;
}
}
