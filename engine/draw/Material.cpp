/*
 * Stores surface settings by name, for a shared material and for the overrides of one renderer.
 * Both look the name up as a SurfaceProperty, whose index and count say which of the flat numbers
 * it takes, and ignore names or kinds that don't fit. A material reports its changes to
 * SceneInstances; overrides report nothing and mark with bits which numbers they hold.
 */
#include "engine/draw/Material.h"

#include "engine/draw/SceneInstances.h"

namespace Engine
{
Material::Material(std::string_view name, Engine::Shader shader, const Color& color) : name(name), shader(shader)
{
    SurfaceProperty::Find("_Color")->Set(values.Numbers, color);
}

Material::~Material()
{
    // Expire has to come first: MaterialTable::MaterialChanged asks IsAlive, and would keep its
    // pointer to a material that still seems alive.
    Expire();
    SceneInstances::Current().MaterialChanged(*this);
}

const SurfaceProperty* Material::Find(std::string_view property) const
{
    const SurfaceProperty* found = SurfaceProperty::Find(property);
    // The other programs know nothing but a colour.
    const bool hasAll = shader == Engine::Shader::LowPoly || shader == Engine::Shader::Rooted;
    return found && (hasAll || found->Index == 0) ? found : nullptr;
}

bool Material::Has(std::string_view property) const { return Find(property) != nullptr; }

void Material::SetFloat(std::string_view property, float value)
{
    const SurfaceProperty* found = Find(property);
    // A name that stands for a colour is refused here, and an equal value ends early, so no row is
    // sent again for nothing.
    if (!found || found->Count != 1 || found->GetNumber(values.Numbers) == value) return;
    found->Set(values.Numbers, value);
    SceneInstances::Current().MaterialChanged(*this);
}

void Material::SetColor(std::string_view property, const Color& value)
{
    const SurfaceProperty* found = Find(property);
    if (!found || found->Count == 1 || found->GetColor(values.Numbers) == value) return;
    found->Set(values.Numbers, value);
    SceneInstances::Current().MaterialChanged(*this);
}

float Material::GetFloat(std::string_view property) const
{
    const SurfaceProperty* found = Find(property);
    return found && found->Count == 1 ? found->GetNumber(values.Numbers) : 0;
}

Color Material::GetColor(std::string_view property) const
{
    const SurfaceProperty* found = Find(property);
    return found && found->Count > 1 ? found->GetColor(values.Numbers) : Color();
}

Color Material::MainColor() const { return GetColor("_Color"); }

void Material::SetTexture(const Texture* newTexture)
{
    // The id is kept, not the pointer, so nothing here reaches into the texture later.
    const TextureId id = newTexture ? newTexture->Id() : 0;
    if (texture == id) return;
    texture = id;
    SceneInstances::Current().MaterialChanged(*this);
}

// ---- Overrides

namespace
{
const SurfaceProperty* FindOverride(std::string_view name)
{
    // Vertex colours are a matter of the mesh and its material.
    const SurfaceProperty* found = name == "_VertexColorStrength" ? nullptr : SurfaceProperty::Find(name);
    return found && found->Index < MaterialOverrides::Count ? found : nullptr;
}

// One bit for each number the property takes: four numbers from index 4 give 15 << 4, or 0xF0.
unsigned BitsOf(const SurfaceProperty& property) { return ((1u << property.Count) - 1) << property.Index; }
}

bool MaterialOverrides::Has(std::string_view property) const
{
    const SurfaceProperty* found = FindOverride(property);
    return found && (present & BitsOf(*found));
}

void MaterialOverrides::SetFloat(std::string_view property, float value)
{
    const SurfaceProperty* found = FindOverride(property);
    if (!found || found->Count != 1) return;
    present |= BitsOf(*found);
    found->Set(numbers, value);
}

void MaterialOverrides::SetColor(std::string_view property, const Color& value)
{
    const SurfaceProperty* found = FindOverride(property);
    if (!found || found->Count == 1) return;
    present |= BitsOf(*found);
    found->Set(numbers, value);
}

float MaterialOverrides::GetFloat(std::string_view property) const
{
    // Needs no look at the bits: a number that was not set is still the 0 it began with.
    const SurfaceProperty* found = FindOverride(property);
    return found && found->Count == 1 ? found->GetNumber(numbers) : 0;
}

Color MaterialOverrides::GetColor(std::string_view property) const
{
    const SurfaceProperty* found = FindOverride(property);
    return found && found->Count > 1 && (present & BitsOf(*found)) ? found->GetColor(numbers) : Color();
}

void MaterialOverrides::ApplyOthers(SurfaceValues& values) const
{
    // Starts at 4 to leave out the main colour, as HasOthers does. The shift binds before the &,
    // so bit i alone is tested.
    for (std::size_t i = 4; i < Count; ++i)
        if (present & 1u << i) values.Numbers[i] = numbers[i];
}
}
