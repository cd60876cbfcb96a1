#pragma once

#include "engine/core/Component.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"
#include "game/society/FamilyLifeStage.h"

#include <string>
#include <vector>

// The figure of the founders' child as long as it is young. It wanders near its home where the way is free and no beast
// prowls, and needs nothing itself: the family knows how the child feels. Its floating name is the child object
// "Family Label".
namespace Vantreth
{
class FamilySystem;
class VantrethGame;

class YoungResidentAgent final : public Component
{
public:
    // Once, when the figure stands in its place. It is made anew for each stage.
    void Configure(VantrethGame& owner, const std::string& displayName, FamilyLifeStage lifeStage, float visualScale);
    void OnUpdate() override;

    std::string DisplayName;
    // "Baby", "Toddler", "Child" or "Teen".
    std::string StageName() const;

    // For its body and its face.
    bool IsMoving() const { return isMoving; }
    bool IsDistressed() const;
    bool IsContent() const;

private:
    const FamilySystem* Family() const;
    void LieAtHome();
    void ShowFeelings();
    void ChooseSafeTarget();
    bool IsSafe(const Vector3& place) const;
    Vector3 WayToTarget() const;
    bool HasArrived() const;
    void WalkTo(const Vector3& way);
    bool HasRoom() const;

    Handle<VantrethGame> game;
    FamilyLifeStage stage = FamilyLifeStage::Baby;
    float ageScale = 1;
    // Its height is that of the ground there.
    Vector3 target{0, 0, 0};
    // What comes after the target, when no straight way leads home.
    std::vector<Vector3> wayHome;
    double nextDecision = 0;
    bool isMoving = false;
};
}
