#include "engine/draw/Material.h"

#include "engine/draw/SceneInstances.h"

namespace Engine
{
Material::Material(std::string_view name, Engine::Shader shader, const Color& color) : name(name), shader(shader)
{
    SurfaceProperty::Find("_Color")->Set(values, color);
}

Material::~Material()
{
    Expire();
    SceneInstances::Current().MaterialChanged(*this);
}

const SurfaceProperty* Material::Find(std::string_view property) const
{
    const SurfaceProperty* found = SurfaceProperty::Find(property);
    // The other programs know nothing but a colour.
    return found && (shader == Engine::Shader::LowPoly || found->Index == 0) ? found : nullptr;
}

bool Material::Has(std::string_view property) const { return Find(property) != nullptr; }

void Material::SetFloat(std::string_view property, float value)
{
    const SurfaceProperty* found = Find(property);
    if (!found || found->Count != 1 || found->GetNumber(values) == value) return;
    found->Set(values, value);
    SceneInstances::Current().MaterialChanged(*this);
}

void Material::SetColor(std::string_view property, const Color& value)
{
    const SurfaceProperty* found = Find(property);
    if (!found || found->Count == 1 || found->GetColor(values) == value) return;
    found->Set(values, value);
    SceneInstances::Current().MaterialChanged(*this);
}

float Material::GetFloat(std::string_view property) const
{
    const SurfaceProperty* found = Find(property);
    return found && found->Count == 1 ? found->GetNumber(values) : 0;
}

Color Material::GetColor(std::string_view property) const
{
    const SurfaceProperty* found = Find(property);
    return found && found->Count > 1 ? found->GetColor(values) : Color();
}

Color Material::MainColor() const { return GetColor("_Color"); }

void Material::SetTexture(const Texture* newTexture)
{
    const TextureId id = newTexture ? newTexture->Id() : 0;
    if (texture == id) return;
    texture = id;
    SceneInstances::Current().MaterialChanged(*this);
}

// ---- Overrides

namespace
{
struct Override
{
    std::string_view Name;
    int Index;
    int Count;
};

constexpr Override OverrideTable[] = {{"_Color", 0, 4},       {"_Exposure", 4, 1},    {"_Saturation", 5, 1},
                                      {"_ShadowFloor", 6, 1}, {"_RimStrength", 7, 1}, {"_RimColor", 8, 3}};

const Override* FindOverride(std::string_view name)
{
    for (const Override& entry : OverrideTable)
        if (entry.Name == name) return &entry;
    return nullptr;
}

unsigned BitOf(const Override& entry) { return 1u << (&entry - OverrideTable); }
}

bool MaterialOverrides::Has(std::string_view property) const
{
    const Override* entry = FindOverride(property);
    return entry && (present & BitOf(*entry));
}

void MaterialOverrides::SetFloat(std::string_view property, float value)
{
    const Override* entry = FindOverride(property);
    if (!entry || entry->Count != 1) return;
    present |= BitOf(*entry);
    numbers[entry->Index] = value;
}

void MaterialOverrides::SetColor(std::string_view property, const Color& value)
{
    const Override* entry = FindOverride(property);
    if (!entry || entry->Count == 1) return;
    present |= BitOf(*entry);
    float* first = &numbers[entry->Index];
    first[0] = value.R;
    first[1] = value.G;
    first[2] = value.B;
    if (entry->Count == 4) first[3] = value.A;
}

float MaterialOverrides::GetFloat(std::string_view property) const
{
    const Override* entry = FindOverride(property);
    return entry && entry->Count == 1 ? numbers[entry->Index] : 0;
}

Color MaterialOverrides::GetColor(std::string_view property) const
{
    const Override* entry = FindOverride(property);
    if (!entry || entry->Count == 1 || !(present & BitOf(*entry))) return {};
    const float* first = &numbers[entry->Index];
    return {first[0], first[1], first[2], entry->Count == 4 ? first[3] : 1};
}

void MaterialOverrides::ApplyOthers(SurfaceValues& values) const
{
    for (const Override& entry : OverrideTable)
    {
        if (entry.Index == 0 || !(present & BitOf(entry))) continue;
        const SurfaceProperty& property = *SurfaceProperty::Find(entry.Name);
        for (int i = 0; i < entry.Count; ++i) values.Numbers[property.Index + i] = numbers[entry.Index + i];
    }
}
}
