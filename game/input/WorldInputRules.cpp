#include "engine/text/Text.h"
#include "game/input/WorldInputController.h"
#include "game/society/story/Lesson.h"

#include <algorithm>
#include <initializer_list>

// The pure rules of taps and orders.
namespace Vantreth
{
namespace
{
bool IsWithin(float distance, float radius) { return distance >= 0 && distance <= radius && radius > 0; }

bool Contains(const std::string& text, const char* part) { return text.find(part) != std::string::npos; }

struct OrderCallout
{
    ContextualOrderKind Kind;
    WorldInputController::OrderTarget Target;
    const char* Label;
    float Elevation;
};
using enum WorldInputController::OrderTarget;
constexpr OrderCallout OrderCallouts[] = {
    {ContextualOrderKind::Work, Tree, "WOOD DUTY", ContextualOrderPulse::TreeGuideCalloutElevation},
    {ContextualOrderKind::Work, Stone, "STONE DUTY", ContextualOrderPulse::StoneGuideCalloutElevation},
    {ContextualOrderKind::Work, OtherResource, "GATHER DUTY", 1.25f},
    {ContextualOrderKind::Work, Building, "BUILD ORDER", 1.25f},
    {ContextualOrderKind::Hunt, Carcass, "COLLECT GAME", 1.25f},
    {ContextualOrderKind::Hunt, Animal, "HUNT ORDER", 1.25f},
};
constexpr OrderCallout MoveCallout{ContextualOrderKind::Move, Ground, "MOVE HERE", 0.95f};
constexpr OrderCallout OtherCallout{ContextualOrderKind::Place, Ground, "ORDER SET", 1.25f};

const OrderCallout& CalloutOf(ContextualOrderKind kind, WorldInputController::OrderTarget target)
{
    if (kind == ContextualOrderKind::Move) return MoveCallout;
    for (const OrderCallout& callout : OrderCallouts)
        if (callout.Kind == kind && callout.Target == target) return callout;
    return OtherCallout;
}
}

bool WorldInputController::HasActivePlacementContact(bool pointerIsActive, bool placementDragActive)
{
    return pointerIsActive && placementDragActive;
}

Vector2 WorldInputController::GuidedPlacementScreenPosition(int screenWidth, int screenHeight)
{
    return {static_cast<float>(std::max(1, screenWidth)) * 0.5f, static_cast<float>(std::max(1, screenHeight)) * 0.5f};
}

std::string WorldInputController::ResidentSelectionPrompt(const std::string& residentName)
{
    return (IsBlank(residentName) ? "Resident" : Trim(residentName)) +
           " selected. Tap ground to move, a tree or rock to gather, or an animal to hunt.";
}

bool WorldInputController::ShouldShowUnsecuredFrontierHint(Lesson lesson) { return lesson == Lesson::Over; }

bool WorldInputController::ShouldBlockAutomaticResourceMark(bool hasCompletedStockpile)
{
    return !hasCompletedStockpile;
}

// ---- Near misses

bool WorldInputController::IsWithinTouchAssist(float pixelDistance, float worldDistance, float worldRadius,
                                               float pixelRadius)
{
    return IsWithin(pixelDistance, pixelRadius) && IsWithin(worldDistance, worldRadius);
}

bool WorldInputController::IsWithinResidentOccluderAssist(float pixelDistance, float radius)
{
    return IsWithin(pixelDistance, radius);
}

bool WorldInputController::IsWithinGuidedTargetTouchAssist(float pixelDistance)
{
    return IsWithin(pixelDistance, GuidedTargetTouchAssistRadiusPixels);
}

float WorldInputController::ResidentOccluderThreshold(bool buildingHit, bool isSleepingResident)
{
    if (!buildingHit) return TouchAssistRadiusPixels;
    return isSleepingResident ? SleepingResidentOccluderAssistRadiusPixels : ResidentOccluderAssistRadiusPixels;
}

bool WorldInputController::ShouldPreferResidentSelectionAssist(float pixelDistance, float threshold, bool isPlacing,
                                                               bool hasSelectedResident, bool isSelectedResident)
{
    return IsWithinResidentOccluderAssist(pixelDistance, threshold) && !isPlacing &&
           (!hasSelectedResident || isSelectedResident);
}

bool WorldInputController::IsGuideCompatibleWithCommand(AssistedTargetKind targetKind, ContextualOrderKind command)
{
    if (command == ContextualOrderKind::Work)
        return targetKind == AssistedTargetKind::Resource || targetKind == AssistedTargetKind::Building;
    return command == ContextualOrderKind::Hunt &&
           (targetKind == AssistedTargetKind::Wildlife || targetKind == AssistedTargetKind::Carcass);
}

float WorldInputController::DistanceToScreenSegment(const Vector2& point, const Vector2& start, const Vector2& end)
{
    const Vector2 way = end - start;
    const float lengthSquared = glm::dot(way, way);
    if (lengthSquared <= 0.0001f) return glm::length(point - start);
    return glm::length(point - (start + way * std::clamp(glm::dot(point - start, way) / lengthSquared, 0.0f, 1.0f)));
}

// ---- Labels of orders

const char* WorldInputController::SuccessfulContextualOrderLabel(ContextualOrderKind kind, OrderTarget target)
{
    return CalloutOf(kind, target).Label;
}

float WorldInputController::SuccessfulContextualOrderElevation(ContextualOrderKind kind, OrderTarget target)
{
    return CalloutOf(kind, target).Elevation;
}

const char* WorldInputController::RejectedContextualOrderLabel(const std::string& sentence)
{
    const std::string text = ToLower(sentence);
    const auto names = [&](std::initializer_list<const char*> parts) {
        return std::any_of(parts.begin(), parts.end(), [&](const char* part) { return Contains(text, part); });
    };

    if (names({"stockpile", "storage"})) return "STORAGE NEEDED";
    if (names({"unreachable", "no safe route", "no route", "no safe path", "cannot find a", "cannot reach"}))
        return "NO ROUTE";
    if (names({"select"}) && names({"settler", "resident"})) return "SELECT RESIDENT";
    if (names({"tired", "rest", "sleep"})) return "NEEDS REST";
    return "ORDER BLOCKED";
}
}
