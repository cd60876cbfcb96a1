#include "game/appearance/plates/StatusPlate.h"

#include "engine/draw/MeshRenderer.h"
#include "engine/draw/WorldText.h"
#include "engine/math/Numbers.h"
#include "engine/text/Text.h"
#include "game/look/VantrethPalette.h"

#include <algorithm>
#include <cmath>

namespace Vantreth
{
namespace
{
constexpr float BackdropHeight = 0.46f;
constexpr Vector3 BackdropPlace(0, 0.045f, 0.032f);
constexpr float Margin = 0.05f;
// Beside a name, up to the next person's.
constexpr float NameClearance = 0.05f;

constexpr float BarWidth = 0.56f, BarHeight = 0.07f;
constexpr Vector3 BarPlace(0, 0.035f, 0);
constexpr float FillWidth = 0.51f, ShortestFill = 0.012f;

constexpr float BadgeWidth = 0.18f;
constexpr Vector3 BadgePlace(0.43f, 0.16f, -0.018f);

// A plate is no part of the land: night does not darken it.
Material& Paint(const char* key, const char* color)
{
    Material& material = VantrethPalette::Material(key, Hex(color));
    material.SetColor("_EmissionColor", Hex(color));
    material.SetFloat("_EmissionStrength", 1);
    material.SetMainColor(Color::Black());
    return material;
}

MeshRenderer& AddPart(std::string_view name, SceneObject& parent, Mesh& mesh, const Vector3& position,
                      const Vector3& scale, Material& material)
{
    MeshRenderer& part = MeshRenderer::Create(name, &parent, mesh, material);
    part.Object().SetLocal(position, Quaternion(1, 0, 0, 0), scale);
    part.SetShadows(false, false);
    return part;
}

WorldText& AddText(std::string_view name, SceneObject& parent, const Vector3& position, float fontSize,
                   float characterSize)
{
    SceneObject& object = SceneObject::Create(name, &parent);
    object.SetLocalPosition(position);
    WorldText& text = object.Add<WorldText>();
    text.FontSize = fontSize;
    text.CharacterSize = characterSize;
    text.IsBold = true;
    text.Color = VantrethPalette::Cream;
    // Cream on snow could not be read.
    text.EdgeColor = VantrethPalette::Ink.WithAlpha(0.85f);
    return text;
}

Vector2 SizeOf(const WorldText& text)
{
    float em = 0;
    return text.Measure(em);
}

// A longer name is drawn smaller.
float WidthForName(const std::string& name)
{
    return std::clamp(0.065f * static_cast<float>(LengthOf(Trim(name))) + 0.46f, 0.76f, 1.02f);
}
}

// ---- Building

void StatusPlate::Build(SceneObject& root, const std::string& residentName)
{
    BuildIllnessMarker(root);
    name = &AddText("Name", root, {0, 0.18f, 0}, 32, 0.05f);
    backdrop = &AddPart("Selected Name Backdrop", root, Mesh::Cube(), BackdropPlace, {1, BackdropHeight, 0.018f},
                        Paint("SelectedResidentNameBackdrop", "17241F"))
                    .Object();
    activity = &AddText("Selected Activity", root, {0, -0.105f, -0.002f}, 28, 0.045f);
    BuildHealthBar(root);
    SetSelected(false);
    SetName(residentName);
}

void StatusPlate::BuildHealthBar(SceneObject& root)
{
    SceneObject& bar = SceneObject::Create("Resident Health Bar", &root);
    bar.SetLocalPosition(BarPlace);
    bar.SetActive(false);
    healthBar = &bar;
    AddPart("Health Bar Back", bar, Mesh::Cube(), Vector3(0), {BarWidth, BarHeight, 0.025f},
            Paint("ResidentHealthBack", "18231F"));
    healthFill =
        &AddPart("Health Bar Fill", bar, Mesh::Cube(), Vector3(0), Vector3(1), Paint("ResidentHealthGood", "67B77A"));
}

void StatusPlate::BuildIllnessMarker(SceneObject& root)
{
    SceneObject& marker = SceneObject::Create("Health Warning", &root);
    marker.SetLocalPosition(BadgePlace);
    marker.SetActive(false);
    illnessMarker = &marker;
    Material& cross = Paint("HealthWarningCross", "FFF1D2");
    AddPart("Medical Badge", marker, Mesh::Sphere(), Vector3(0), {BadgeWidth, BadgeWidth, 0.028f},
            Paint("HealthWarning", "D96C62"));
    AddPart("Vertical Medical Mark", marker, Mesh::Cube(), {0, 0, -0.021f}, {0.026f, 0.1f, 0.012f}, cross);
    AddPart("Horizontal Medical Mark", marker, Mesh::Cube(), {0, 0, -0.021f}, {0.1f, 0.026f, 0.012f}, cross);
}

// ---- What it tells

void StatusPlate::SetName(const std::string& newName)
{
    name->Text = newName;
    FitToName();
}

void StatusPlate::SetSelected(bool selected)
{
    isSelected = selected;
    name->Color = selected ? VantrethPalette::Gold : VantrethPalette::Cream;
    backdrop->SetActive(selected);
    activity->Object().SetActive(selected);
    FitToName();
}

void StatusPlate::ShowActivity(const std::string& text)
{
    if (activity->Text == text) return;
    activity->Text = text;
    FitToName();
}

void StatusPlate::ShowHealth(float health, bool isShown, bool force)
{
    constexpr float SmallestChange = 0.05f;
    if (healthBar->IsActiveSelf() != isShown)
    {
        healthBar->SetActive(isShown);
        Measure();
    }
    if (!isShown || (!force && std::abs(health - shownHealth) < SmallestChange)) return;

    shownHealth = health;
    const float width = std::max(FillWidth * Clamp01(health / 100), ShortestFill);
    // It shrinks towards its left end.
    healthFill->Object().SetLocal({(width - FillWidth) / 2, 0, -0.018f}, Quaternion(1, 0, 0, 0),
                                  {width, 0.045f, 0.028f});
    const HealthBand band = health > 60 ? HealthBand::Good : health > 30 ? HealthBand::Hurt : HealthBand::Critical;
    if (band == shownBand) return;
    shownBand = band;
    healthFill->SetMaterial(band == HealthBand::Good   ? &Paint("ResidentHealthGood", "67B77A")
                            : band == HealthBand::Hurt ? &Paint("ResidentHealthHurt", "E5B451")
                                                       : &Paint("ResidentHealthCritical", "D96058"));
}

void StatusPlate::ShowIllness(bool isShown)
{
    if (illnessMarker->IsActiveSelf() == isShown) return;
    illnessMarker->SetActive(isShown);
    Measure();
}

// ---- Its size

void StatusPlate::FitToName()
{
    // Whatever somebody does stands there in letters of one size.
    const float width = std::max(WidthForName(name->Text), SizeOf(*activity).x + 2 * Margin);
    backdrop->SetLocalScale({width, BackdropHeight, 0.018f});
    name->LargestWidth = isSelected ? width - Margin : 0;
    // Long names push the badge aside.
    const float besideName = SizeOf(*name).x / 2 + BadgeWidth / 2 + Margin / 2;
    illnessMarker->SetLocalPosition({std::max(BadgePlace.x, besideName), BadgePlace.y, BadgePlace.z});
    Measure();
}

void StatusPlate::Measure()
{
    if (isSelected)
    {
        size = {backdrop->LocalScale().x / 2, BackdropPlace.y - BackdropHeight / 2,
                BackdropPlace.y + BackdropHeight / 2};
        return;
    }
    // The rest of a line's height is empty.
    constexpr float LetterShare = 0.72f;
    const Vector2 words = SizeOf(*name);
    const float middle = name->Object().LocalPosition().y, half = words.y * LetterShare / 2;
    size = {words.x / 2 + NameClearance, middle - half, middle + half};
    if (healthBar->IsActiveSelf())
        size = {std::max(size.HalfWidth, BarWidth / 2), BarPlace.y - BarHeight / 2, size.Top};
    if (illnessMarker->IsActiveSelf())
        size = {std::max(size.HalfWidth, illnessMarker->LocalPosition().x + BadgeWidth / 2),
                std::min(size.Bottom, BadgePlace.y - BadgeWidth / 2),
                std::max(size.Top, BadgePlace.y + BadgeWidth / 2)};
}
}
