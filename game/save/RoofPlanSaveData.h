#pragma once

#include <span>
#include <string>

namespace Engine
{
struct JsonField;
}

// A roof over one tile that is planned or being built.
namespace Vantreth
{
struct RoofPlanSaveData
{
    int Id = 0;
    float Work = 0;
    std::string AssignedBuilderId;

    static std::span<const Engine::JsonField> JsonFields();
};
}
