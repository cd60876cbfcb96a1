#pragma once

#include "engine/animate/Animator.h"
#include "engine/math/Bounds.h"
#include "game/appearance/SettlerVisualFields.h"

#include <vector>

// A modelled body that a figure wears instead of the one that is built here. No such model is shipped; one that lies in
// the asset folder is used by itself, "Settlers/Models/Resident_Female" or "Resident_Male" with the controller
// "Settlers/Controllers/Resident".
//
// The built body stays below it, unseen: it goes on to decide where the figure is, which way it faces and where it
// holds its load. The model's own clips tell how it works, talks and strikes. Standing, walking and sleeping are posed
// here.
namespace Engine
{
class MeshRenderer;
}

namespace Vantreth
{
struct SettlerLook;

class ImportedBody final : public Component
{
public:
    // The last step of building a figure. Does nothing without a model.
    static void Wear(SettlerVisualRig::Fields& fields, const SettlerLook& look);

    // The middle of what is seen of it, in the world.
    Vector3 Center() const;

    // Before the model moves, and after it.
    void OnUpdate() override;
    void OnAfterFrame() override;
    int AfterFrameOrder() const override { return 100; }

private:
    // Everything but what it holds, in another object's space.
    Bounds In(const SceneObject& space) const;
    void FitTo(float height);
    void HideBuiltBody() const;
    void TakeTools() const;

    void PoseLegs() const;
    void PoseArms() const;
    void PlaceOnGround() const;
    // In radians.
    double StepPhase() const;
    // Where a hand hangs that has nothing to do, in the world.
    Vector3 PlaceBesideHips(bool isLeft) const;
    // The grip for the left hand on the tool that the right one swings; none without a tool.
    const SceneObject* SecondGrip() const;
    // From its rest, about an axis of the figure.
    void Turn(HumanBone bone, const Quaternion& turn) const;
    void Reach(bool isLeft, const Vector3& target, float share) const;

    SettlerVisualRig::Fields* fields = nullptr;
    Handle<Animator> animator;
    std::vector<Handle<MeshRenderer>> parts;
};

// The point that an elbow takes so that the hand arrives, bent towards the guide. Out of reach the arm is straight.
Vector3 CalculateElbowPosition(const Vector3& shoulder, const Vector3& hand, float upperLength, float lowerLength,
                               const Vector3& guide);
// How far thighs, knees and feet turn about the figure's right axis at this moment of a step, in degrees.
struct WalkingLegs
{
    explicit WalkingLegs(double phase);
    float LeftThigh, RightThigh, LeftKnee, RightKnee, LeftFoot, RightFoot;
};

// Skin, hair, eyes and clothes in the colours of the look, by the names of the parts.
void PaintImportedBody(const std::vector<Handle<MeshRenderer>>& parts, const SettlerLook& look);
}
