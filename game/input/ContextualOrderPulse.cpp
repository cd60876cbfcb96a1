#include "game/input/ContextualOrderPulse.h"

#include "engine/core/Time.h"
#include "engine/draw/BillboardLabel.h"
#include "engine/draw/Camera.h"
#include "engine/draw/LineRenderer.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/WorldText.h"
#include "engine/input/Screen.h"
#include "engine/math/Numbers.h"
#include "engine/math/Rotation.h"
#include "engine/text/EnumNames.h"
#include "engine/text/Format.h"
#include "game/camera/ResidentInspection.h"
#include "game/hud/shell/HudLayout.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/look/VantrethPalette.h"
#include "game/root/VantrethGame.h"

#include <algorithm>
#include <numbers>
#include <utility>

namespace Vantreth
{
namespace
{
// The labelled marker or guide on screen. A destroyed one reads as none.
Handle<ContextualOrderPulse> activeGuide;

constexpr auto KindNames = NamesOf<ContextualOrderKind>({"Move", "Work", "Hunt", "Place", "Blocked"});

constexpr float MarkerHeight = 0.08f;
constexpr float LineSourceHeight = 0.18f;
constexpr float LineTargetHeight = 0.04f;
constexpr float TurnPerSecond = 50;
// Label and plate stand so much nearer to the camera than their marker, before every crown and roof. The camera sees
// without perspective: on the screen their place stays.
constexpr float LabelNearness = 8;
// One em of a label, in its own units, and on the screen in those of the interface: no smaller than a button's caption.
constexpr float LetterSize = 0.147f;
constexpr float SmallestLettersOnScreen = 12;
constexpr Vector2 PlateMargin{0.16f, 0.1f};
// A guide's line stays solid for this share of its life.
constexpr float GuideFadeStart = 0.72f;

Vector3 Raised(const Vector3& point, float height) { return point + Vector3(0, height, 0); }

SceneObject& AddPart(std::string_view name, SceneObject& parent, Mesh& mesh, Material& material,
                     const Vector3& position, const Quaternion& rotation, const Vector3& scale)
{
    MeshRenderer& part = MeshRenderer::Create(name, &parent, mesh, material);
    part.Object().SetLocal(position, rotation, scale);
    part.SetShadows(false, false);
    return part.Object();
}

// To the side on which this place lies farthest outside the picture, if it does.
std::string ArrowTo(const Vector2& place)
{
    const Vector2 beyond = place - Vector2(Screen::Width(), Screen::Height());
    const std::pair<float, const char*> sides[] = {
        {0.0f, ""}, {-place.x, "← "}, {beyond.x, "→ "}, {-place.y, "↓ "}, {beyond.y, "↑ "}};
    return std::ranges::max(sides, {}, [](const auto& side) { return side.first; }).second;
}

Material& MaterialOf(ContextualOrderKind kind)
{
    return VantrethPalette::Material("ContextualOrder" + KindNames.Name(kind), ContextualOrderPulse::ColorOf(kind));
}
}

Color ContextualOrderPulse::ColorOf(ContextualOrderKind kind)
{
    switch (kind)
    {
    case ContextualOrderKind::Work:
    case ContextualOrderKind::Place: return Hex("73B487");
    case ContextualOrderKind::Hunt: return Hex("D97A4C");
    case ContextualOrderKind::Blocked: return Hex("D96058");
    case ContextualOrderKind::Move: break;
    }
    return VantrethPalette::Gold;
}

// ---- Showing

void ContextualOrderPulse::Show(const Vector3& worldPosition, ContextualOrderKind kind)
{
    Create(worldPosition, kind, nullptr, ConfirmationLifetime);
}

void ContextualOrderPulse::Show(const Vector3& worldPosition, ContextualOrderKind kind, const Vector3& sourcePosition)
{
    Create(worldPosition, kind, &sourcePosition, ConfirmationLifetime);
}

void ContextualOrderPulse::ShowLabeledConfirmation(SceneObject* target, ContextualOrderKind kind, SceneObject* source,
                                                   const std::string& calloutText, float calloutElevation)
{
    CreateLabeled(target, kind, source, calloutText, calloutElevation, LabeledConfirmationLifetime);
}

void ContextualOrderPulse::ShowGuide(SceneObject* target, ContextualOrderKind kind, SceneObject* source,
                                     const std::string& calloutText, float calloutElevation)
{
    ContextualOrderPulse* guide = CreateLabeled(target, kind, source, calloutText, calloutElevation, GuidanceLifetime);
    if (guide) guide->isGuide = true;
}

ContextualOrderPulse* ContextualOrderPulse::CreateLabeled(SceneObject* target, ContextualOrderKind kind,
                                                          SceneObject* source, const std::string& text, float elevation,
                                                          double duration)
{
    if (!target) return nullptr;

    const Vector3 from = source ? source->Position() : Vector3(0);
    ContextualOrderPulse* marker = Create(target->Position(), kind, source ? &from : nullptr, duration);
    if (!marker) return nullptr;
    marker->followedTarget = target;
    marker->followedSource = source;
    marker->BuildCallout(text, elevation);
    activeGuide = marker;
    return marker;
}

ContextualOrderPulse* ContextualOrderPulse::Create(const Vector3& position, ContextualOrderKind kind,
                                                   const Vector3* source, double duration)
{
    ClearGuide();
    if (ShouldSuppressWorldPulse()) return nullptr;

    SceneObject& object = SceneObject::Create("Contextual Order Confirmation");
    object.SetPosition(Raised(position, MarkerHeight));
    ContextualOrderPulse& marker = object.Add<ContextualOrderPulse>();
    marker.orderKind = kind;
    marker.startedAt = Time::Unscaled();
    marker.lifetime = std::max(duration, ConfirmationLifetime);
    if (source) marker.BuildLine(*source);
    marker.BuildMarker();
    return &marker;
}

void ContextualOrderPulse::ClearGuide()
{
    if (activeGuide) activeGuide->Object().Destroy();
}

bool ContextualOrderPulse::TryGetActiveGuideTarget(SceneObject*& target, ContextualOrderKind& kind)
{
    if (!activeGuide || !activeGuide->isGuide || !activeGuide->followedTarget) return false;

    target = activeGuide->followedTarget;
    kind = activeGuide->orderKind;
    return true;
}

bool ContextualOrderPulse::IsLabelShown() { return activeGuide; }

void ContextualOrderPulse::KeepGuide()
{
    if (activeGuide && activeGuide->isGuide) activeGuide->startedAt = Time::Unscaled();
}

bool ContextualOrderPulse::ShouldSuppressWorldPulse()
{
    const VantrethGame* game = VantrethGame::Instance();
    return game && game->Inspection->IsResidentInspectionActive();
}

// ---- Building

void ContextualOrderPulse::BuildLine(const Vector3& source)
{
    commandLine = &SceneObject::Create("Resident To Order", &Object()).Add<LineRenderer>();
    commandLine->Start.Position = Raised(source, LineSourceHeight);
    UpdateLine(0);
}

void ContextualOrderPulse::BuildMarker()
{
    Material& material = MaterialOf(orderKind);
    const Quaternion straight = FromEuler(0, 0, 0);
    for (int i = -1; i <= 1; i += 2)
    {
        const float aside = 0.34f * static_cast<float>(i);
        AddPart(Fill("Order Bracket X {0}", i), Object(), Mesh::Cube(), material, {aside, 0, 0}, straight,
                {0.035f, 0.018f, 0.22f});
        AddPart(Fill("Order Bracket Z {0}", i), Object(), Mesh::Cube(), material, {0, 0, aside}, straight,
                {0.22f, 0.018f, 0.035f});
    }
    AddPart("Order Center", Object(), Mesh::Cylinder(), material, {0, 0, 0}, straight, {0.06f, 0.014f, 0.06f});
    AddPart("Elevated Order Marker", Object(), Mesh::Cube(), material, {0, 0.2f, 0}, FromEuler(32, 45, 32),
            Vector3(orderKind == ContextualOrderKind::Blocked ? 0.075f : 0.095f));
}

void ContextualOrderPulse::BuildCallout(const std::string& text, float elevation)
{
    if (IsBlank(text)) return;

    Material& material = MaterialOf(orderKind);
    const Quaternion straight = FromEuler(0, 0, 0);
    const float height = std::clamp(elevation, 0.9f, 2.6f);
    stem = &AddPart("Guide Callout Stem", Object(), Mesh::Cube(), material, {0, 0, 0}, straight, Vector3(0.025f));
    arrow = &AddPart("Guide Callout Arrow", Object(), Mesh::Cube(), material, {0, 0, 0}, FromEuler(45, 45, 0),
                     Vector3(0.13f));

    SceneObject& label = SceneObject::Create("Guide Target Label", &Object());
    label.SetLocalPosition({0, height + 0.08f, 0});
    label.Add<BillboardLabel>();
    plate = &SceneObject::Create("Guide Target Label Plate", &label);
    SceneObject& textObject = SceneObject::Create("Guide Target Label Text", plate);
    textObject.SetLocalPosition({0, 0, -0.025f});
    words = &textObject.Add<WorldText>();
    words->FontSize = 10 * LetterSize;
    words->IsBold = true;
    words->Color = VantrethPalette::Cream;
    back = &AddPart("Guide Target Label Back", *plate, Mesh::Cube(),
                    VantrethPalette::Material("GuideTargetLabelBack", VantrethPalette::Ink), {0, 0, 0}, straight,
                    Vector3(1));
    callout = ToUpper(Trim(text));
    Write(callout);
    FitCallout();
}

void ContextualOrderPulse::Write(const std::string& text)
{
    if (words->Text == text) return;
    words->Text = text;
    float em = 0;
    plateSize = words->Measure(em) + PlateMargin;
    back->SetLocalScale({plateSize.x, plateSize.y, 0.035f});
}

// However far away the camera is, the words can be read. They grow upwards, away from what they name, and slide inwards
// where the picture ends. If their target lies outside, an arrow points there, or they would seem to name what stands
// at the edge.
void ContextualOrderPulse::FitCallout()
{
    const Camera* camera = Camera::Main();
    if (!plate || !camera) return;
    Write(ArrowTo(Vector2(camera->ToScreen(Object().Position()))) + callout);
    const float scale = std::max(1.0f, SmallestLettersOnScreen * HudLayout::UnitInWorld(*camera) / LetterSize);
    const SceneObject& label = *plate->Parent();
    const float pulse = Object().LocalScale().x;
    const Vector3 right = camera->Object().Right(), up = camera->Object().Up();
    const Vector2 size = plateSize * scale * pulse;
    const Vector3 place = label.Position() + up * ((size.y - plateSize.y * pulse) / 2);
    const Vector2 way = WayIntoSight(*camera, place, size);
    plate->SetLocalPosition({way.x / pulse, way.y / pulse + (scale - 1) * plateSize.y / 2, -LabelNearness});
    plate->SetLocalScale(Vector3(scale));
    LeadStemTo(label.Position() + right * way.x + up * way.y);
}

Vector2 ContextualOrderPulse::WayIntoSight(const Camera& camera, const Vector3& place, const Vector2& size)
{
    constexpr float Margin = 8, Step = 16, FarthestStep = 480;
    const float pixelsPerUnit = camera.View().PixelsPerUnit;
    const float scale = HudLayout::UnitInWorld(camera) * pixelsPerUnit;
    const Vector2 middle(camera.ToScreen(place)), half = size * (pixelsPerUnit / 2) + Margin * scale;
    const Rect screen = HudLayout::ValidSafeArea(Screen::Width(), Screen::Height(), Screen::SafeArea());
    const auto onScreen = [&](const Vector2& point) {
        const Vector2 lowest = Vector2(screen.X, screen.Y) + half, highest(screen.Right(), screen.Bottom());
        return glm::max(glm::min(point, highest - half), lowest);
    };
    const VantrethGame* const game = VantrethGame::Instance();
    const VantrethHud* const hud = game ? game->Hud.Get() : nullptr;
    const auto isFree = [&](const Vector2& point) {
        for (const Vector2& corner : {Vector2(-1, -1), Vector2(-1, 1), Vector2(1, -1), Vector2(1, 1)})
            if (hud->IsPointerOverUi(point.x + corner.x * half.x, point.y + corner.y * half.y)) return false;
        return true;
    };
    const Vector2 nearest = onScreen(middle);
    if (!hud || hud->IsAnyPageOpen() || isFree(nearest)) return (nearest - middle) / pixelsPerUnit;
    // A card lies there: to its nearest side.
    for (float way = Step; way <= FarthestStep; way += Step)
        for (const Vector2& side : {Vector2(0, -1), Vector2(-1, 0), Vector2(1, 0), Vector2(0, 1)})
            if (const Vector2 beside = onScreen(nearest + side * (way * scale)); isFree(beside))
                return (beside - middle) / pixelsPerUnit;
    return (nearest - middle) / pixelsPerUnit;
}

// From above its target, also when the sign had to slide aside.
void ContextualOrderPulse::LeadStemTo(const Vector3& sign)
{
    constexpr float Foot = 0.28f, ArrowBelowSign = 0.26f, GapBelowSign = 0.2f;
    const Vector3 foot = Raised(Object().Position(), Foot), way = sign - foot;
    const float length = glm::length(way), pulse = Object().LocalScale().x;
    if (length < 0.01f) return;
    const Vector3 along = way / length;
    const float shown = std::max(0.2f, length - GapBelowSign);
    stem->SetPosition(foot + along * (shown / 2));
    stem->SetRotation(FromTo({0, 1, 0}, along));
    stem->SetLocalScale({0.025f, shown / pulse, 0.025f});
    arrow->SetPosition(foot + along * (length - ArrowBelowSign));
}

// ---- Every frame, on unscaled time

void ContextualOrderPulse::OnUpdate()
{
    if (followedTarget) Object().SetPosition(Raised(followedTarget->Position(), MarkerHeight));

    const float age = Clamp01(static_cast<float>((Time::Unscaled() - startedAt) / lifetime));
    Object().SetLocalScale(Vector3(1 + 0.2f * std::sin(std::numbers::pi_v<float> * age)));
    Object().TurnAboutVertical(TurnPerSecond * static_cast<float>(Time::UnscaledStep()));
    UpdateLine(age);
    FitCallout();
    if (age >= 1) Object().Destroy();
}

void ContextualOrderPulse::UpdateLine(float age)
{
    if (!commandLine) return;

    const float fade = isGuide ? ShareBetween(GuideFadeStart, 1, age) : age;
    const Color color = ColorOf(orderKind).WithAlpha(1 - fade);
    if (followedSource) commandLine->Start.Position = Raised(followedSource->Position(), LineSourceHeight);
    commandLine->Start.Width = 0.055f - 0.041f * fade;
    commandLine->Start.Color = color;
    commandLine->Finish = {Raised(Object().Position(), LineTargetHeight), 0.032f - 0.023f * fade, color};
}
}
