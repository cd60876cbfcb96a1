#pragma once

#include "engine/core/Handle.h"
#include "engine/draw/Shader.h"
#include "engine/draw/SurfaceValues.h"
#include "engine/draw/Texture.h"

#include <string>
#include <string_view>

// How a surface looks: a shader, a main colour and the shader's settings by name. Shared by many renderers, which only
// borrow it; whoever makes it owns it. Changes show in the next picture, wherever it is used.
namespace Engine
{
class Material : public HandleTarget
{
public:
    explicit Material(std::string_view name, Engine::Shader shader = Engine::Shader::LowPoly,
                      const Color& color = Color::White());
    ~Material();

    const std::string& Name() const { return name; }
    Engine::Shader Shader() const { return shader; }

    // The main colour, also known as "_Color".
    Color MainColor() const;
    void SetMainColor(const Color& color) { SetColor("_Color", color); }

    bool Has(std::string_view property) const;
    // As "_VertexColorStrength": the mesh's colours are no tint but paint over the main colour, which shows through
    // where their alpha is less than 1. They count as already multiplied by it.
    static constexpr float PaintedOver = 2;

    // What the shader does not have is ignored.
    void SetFloat(std::string_view property, float value);
    void SetColor(std::string_view property, const Color& value);
    // 0 and (0, 0, 0, 0) for what the shader does not have.
    float GetFloat(std::string_view property) const;
    Color GetColor(std::string_view property) const;

    // Multiplies the colour, and by its alpha what snow lies there. Borrowed: a texture that is gone shows nothing.
    void SetTexture(const Texture* texture);
    TextureId TextureIdentity() const { return texture; }

    // For the folder engine/draw only.
    const SurfaceValues& Values() const { return values; }

private:
    const SurfaceProperty* Find(std::string_view property) const;

    std::string name;
    Engine::Shader shader;
    SurfaceValues values;
    TextureId texture = 0;
};

// What a single renderer shows differently from its material: "_Color", "_Exposure", "_Saturation", "_ShadowFloor",
// "_RimStrength", "_RimColor". Everything else is ignored.
class MaterialOverrides
{
public:
    // They lie among the first numbers of a surface, at the same places as there.
    static constexpr int Count = 12;

    bool IsEmpty() const { return present == 0; }
    bool Has(std::string_view property) const;
    void SetFloat(std::string_view property, float value);
    void SetColor(std::string_view property, const Color& value);
    float GetFloat(std::string_view property) const;
    Color GetColor(std::string_view property) const;

    bool operator==(const MaterialOverrides&) const = default;

    // For the folder engine/draw only. The main colour stands apart, since a tint alone is by far the most frequent.
    bool HasOthers() const { return (present >> 4) != 0; }
    void ApplyOthers(SurfaceValues& values) const;

private:
    // One bit for each number.
    unsigned present = 0;
    std::array<float, Count> numbers{};
};
}
