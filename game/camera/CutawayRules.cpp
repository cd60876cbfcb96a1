#include "game/camera/CutawayRules.h"

#include <algorithm>
#include <cmath>
#include <initializer_list>

namespace Vantreth
{
namespace
{
// The part of the screen around the subject in which something counts as covering it. It grows with the size of what is
// tested, up to a limit, so that a huge crown far aside stays.
struct ScreenWindow
{
    float HalfWidth;
    float ClearBelow;
    float ClearAbove;
    float LargestRadius;

    bool Covers(float dx, float dy, float projectedRadius) const
    {
        if (!std::isfinite(projectedRadius)) return false;
        const float radius = std::clamp(projectedRadius, 0.0f, LargestRadius);
        return std::abs(dx) <= radius + HalfWidth && dy >= -ClearBelow - radius && dy <= radius + ClearAbove;
    }
};
constexpr ScreenWindow SelectionWindow{0.05f, 0.11f, 0.08f, 0.07f};
constexpr ScreenWindow SelectionBuildingWindow{0.08f, 0.14f, 0.18f, 0.12f};
constexpr ScreenWindow InspectionWindow{0.12f, 0.28f, 0.2f, 0.16f};

constexpr std::string_view LeafCluster = "Leaf Cluster";

bool ContainsAny(std::string_view text, std::initializer_list<std::string_view> words)
{
    return std::any_of(words.begin(), words.end(),
                       [&](std::string_view word) { return text.find(word) != std::string_view::npos; });
}

bool IsWithin(float distance, float radius) { return distance >= 0 && distance <= radius; }
}

bool CutawayRules::ShouldHideSelectionScreenOccluder(bool isInFront, float dx, float dy, float projectedRadius)
{
    return isInFront && SelectionWindow.Covers(dx, dy, projectedRadius);
}

bool CutawayRules::ShouldHideSelectionBuildingScreenOccluder(bool isInFront, float dx, float dy, float projectedRadius)
{
    return isInFront && SelectionBuildingWindow.Covers(dx, dy, projectedRadius);
}

bool CutawayRules::ShouldHideInspectionScreenOccluder(bool isInFront, float dx, float dy, float projectedRadius)
{
    return isInFront && InspectionWindow.Covers(dx, dy, projectedRadius);
}

bool CutawayRules::ShouldHideSelectionCanopyRenderer(float distance, bool occludes, std::string_view name)
{
    if (name == LeafCluster && IsWithin(distance, SelectionCanopyRadius)) return true;
    return occludes && IsWithin(distance, SelectionOccluderSearchRadius) &&
           (name == LeafCluster || name == "Connected Branch" || name == "Fine Branch Crown" ||
            name == "Winter Branch Snow");
}

bool CutawayRules::ShouldHideSelectionBuildingRenderer(float distance, bool occludes, std::string_view lowerName)
{
    return occludes && IsWithin(distance, SelectionBuildingOccluderSearchRadius) &&
           ContainsAny(lowerName, {"roof", "canopy", "awning", "wall", "facade", "door", "window", "chimney"});
}

bool CutawayRules::ShouldHideShelterResidentCutawayRenderer(std::string_view lowerName)
{
    return lowerName == "door" || lowerName == "window" ||
           ContainsAny(lowerName, {"roof", "canopy", "awning", "wall", "chimney", "door latch"});
}

bool CutawayRules::ShouldRevealShelterInterior(bool shelterComplete, int sleepingOccupants, bool occluded)
{
    return shelterComplete && (sleepingOccupants > 0 || occluded);
}

bool CutawayRules::IsLeafCluster(std::string_view name) { return name == LeafCluster; }

bool CutawayRules::ShouldHideInspectionResourceRenderer(float distance, std::string_view name)
{
    return IsWithin(distance, InspectionFullResourceRadius) ||
           (name == LeafCluster && IsWithin(distance, InspectionFoliageRadius));
}

bool CutawayRules::ShouldHideInspectionBuildingRenderer(bool isShelter, std::string_view lowerName)
{
    return ContainsAny(lowerName, {"roof", "canopy", "awning"}) ||
           (isShelter && ContainsAny(lowerName, {"wall", "door", "window", "chimney"}));
}

bool CutawayRules::IsPartOfShell(std::string_view lowerName)
{
    return ContainsAny(lowerName, {"roof", "canopy", "awning", "wall", "window", "door", "chimney", "gable"});
}

bool CutawayRules::ShouldHideFullInspectionBuilding(float distance, bool entersPortraitFrame)
{
    return entersPortraitFrame || IsWithin(distance, InspectionFullBuildingRadius);
}

bool CutawayRules::ShouldHideInspectionWildlife(float distance, bool entersPortraitFrame)
{
    return entersPortraitFrame || IsWithin(distance, InspectionWildlifeRadius);
}

bool CutawayRules::ShouldHideInspectionNeighborResident(float distance, bool isSelected, bool entersPortraitFrame)
{
    return !isSelected && (entersPortraitFrame || IsWithin(distance, InspectionNeighborResidentRadius));
}

bool CutawayRules::ShouldRefreshMovingInspectionCutaway(const Vector3& previous, const Vector3& current)
{
    const float x = current.x - previous.x, z = current.z - previous.z;
    return x * x + z * z >= InspectionCutawayFollowDistance * InspectionCutawayFollowDistance;
}
}
