#pragma once

#include "engine/animate/AnimationClip.h"
#include "engine/core/SceneObject.h"

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Moves the bones of a model, which are ordinary objects below it. A controller names the model's states and the clip
// of each; whoever owns the model sets the parameters that choose between them.
//
// All bones that any clip moves are written anew in every frame, also in a pause, before the callbacks after the frame.
// So these may bend the pose further, and always begin from the clip's.
namespace Engine
{
enum class HumanBone
{
    Hips,
    Head,
    LeftUpperLeg,
    LeftLowerLeg,
    LeftFoot,
    RightUpperLeg,
    RightLowerLeg,
    RightFoot,
    LeftUpperArm,
    LeftLowerArm,
    LeftHand,
    RightUpperArm,
    RightLowerArm,
    RightHand,
    Count
};

// Which nodes of a model are the bones of a person.
struct Avatar
{
    std::array<std::string, static_cast<std::size_t>(HumanBone::Count)> Bones;
};

struct AnimatorController
{
    struct State
    {
        std::string Name;
        // Without one the model rests.
        std::shared_ptr<const AnimationClip> Clip;
        // What the parameters must be. A parameter that was never set is 0.
        std::vector<std::pair<std::string, int>> When;
    };
    // The first that fits is played; if none does, the model rests.
    std::vector<State> States;
};

class Animator final : public Component
{
public:
    // While the model rests: later nobody could tell how that was. Either may be missing.
    void Configure(std::shared_ptr<const Avatar> newAvatar, std::shared_ptr<const AnimatorController> newController);

    // Whether all bones of a person are there.
    bool IsHuman() const;
    bool HasController() const { return controller != nullptr; }

    struct Bone
    {
        Handle<SceneObject> Object;
        Vector3 RestPosition{0};
        Quaternion RestRotation{1, 0, 0, 0};

        void Rest() const { Object->SetLocal(RestPosition, RestRotation, Object->LocalScale()); }
    };
    // Only of a human.
    const Bone& Find(HumanBone bone) const { return bones[static_cast<std::size_t>(bone)]; }

    float Speed = 1;
    void Set(std::string_view parameter, int value);
    // Empty while it rests.
    std::string_view StateName() const;

    void OnEnabled() override;
    void OnDisabled() override;

private:
    static void AdvanceAll();
    void Advance(float seconds);
    const AnimatorController::State* ChooseState() const;
    std::size_t IndexOf(const std::string& boneName);

    std::shared_ptr<const Avatar> avatar;
    std::shared_ptr<const AnimatorController> controller;
    std::vector<std::pair<std::string, int>> parameters;

    // Those of a person first, then all others that clips move.
    std::vector<Bone> bones;
    // For each state and track the place of its bone.
    std::vector<std::vector<std::size_t>> tracks;
    // What the clips ask of each bone, now and when the state last changed.
    std::vector<AnimationClip::Key> pose, before;
    const AnimatorController::State* state = nullptr;
    float time = 0;
    float arrived = 1;
};
}
