#pragma once

#include <string_view>

// The programs that surfaces can be drawn with. The layer ships them; the program that uses the layer registers them
// under the names that its materials ask for.
namespace Engine
{
enum class Shader
{
    // Loud magenta: something is missing.
    Error,
    // Nearly everything: lit, without textures, with many settings for its look.
    LowPoly,
    // The same for what grows out of the ground, so that its own soft shadow doesn't lie across its foot.
    Rooted,
    // A soft dark patch on a quad, in the material's colour and alpha.
    SoftShadow,
    Fire,
    Smoke,
    GroundGlow,
    Line
};

class Shaders
{
public:
    static void Register(std::string_view name, Shader shader);
    // None when nothing is registered under the name.
    static const Shader* Find(std::string_view name);
};
}
