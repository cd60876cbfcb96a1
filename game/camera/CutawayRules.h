#pragma once

#include "engine/math/Vector.h"
#include "game/Engine.h"

#include <string_view>

// What must make way so that a resident can be seen. Distances are measured on the ground in units; offsets and radii
// on the screen, as shares of the picture. A value that is not finite never hides anything.
namespace Vantreth
{
struct CutawayRules
{
    static constexpr float SelectionCanopyRadius = 1.35f;
    static constexpr float SelectionOccluderSearchRadius = 4.2f;
    static constexpr float SelectionBuildingOccluderSearchRadius = 5.5f;
    static constexpr float ShelterResidentCutawayRadius = 1.45f;
    static constexpr float InspectionFullResourceRadius = 3.1f;
    static constexpr float InspectionFoliageRadius = 5.4f;
    static constexpr float InspectionFullBuildingRadius = 4.4f;
    static constexpr float InspectionWildlifeRadius = 7;
    static constexpr float InspectionNeighborResidentRadius = 6.5f;
    static constexpr float InspectionCutawayFollowDistance = 0.35f;

    // ---- On the screen: dx and dy lead from the subject to the centre of what may cover it
    static bool ShouldHideSelectionScreenOccluder(bool isInFront, float dx, float dy, float projectedRadius);
    static bool ShouldHideSelectionBuildingScreenOccluder(bool isInFront, float dx, float dy, float projectedRadius);
    static bool ShouldHideInspectionScreenOccluder(bool isInFront, float dx, float dy, float projectedRadius);

    // ---- A selected resident: crowns and the shell of buildings go, trunks, foundations and frames stay
    static bool ShouldHideSelectionCanopyRenderer(float distance, bool occludes, std::string_view name);
    static bool ShouldHideSelectionBuildingRenderer(float distance, bool occludes, std::string_view lowerName);

    // ---- Shelters, while nobody is selected
    static bool ShouldHideShelterResidentCutawayRenderer(std::string_view lowerName);
    static bool ShouldRevealShelterInterior(bool shelterComplete, int sleepingOccupants, bool occluded);

    // ---- A close-up
    static bool IsLeafCluster(std::string_view name);
    static bool ShouldHideInspectionResourceRenderer(float distance, std::string_view name);
    static bool ShouldHideInspectionBuildingRenderer(bool isShelter, std::string_view lowerName);
    // What hangs on walls goes with them.
    static bool IsPartOfShell(std::string_view lowerName);
    static bool ShouldHideFullInspectionBuilding(float distance, bool entersPortraitFrame = false);
    static bool ShouldHideInspectionWildlife(float distance, bool entersPortraitFrame = false);
    static bool ShouldHideInspectionNeighborResident(float distance, bool isSelected, bool entersPortraitFrame = false);
    static bool ShouldRefreshMovingInspectionCutaway(const Vector3& previous, const Vector3& current);
};
}
