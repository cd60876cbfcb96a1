/*
 * Once a frame, picks the state whose conditions the parameters meet, samples its clip and writes
 * the result over the rest pose of the bones. Configure turns bone names into places in one list,
 * so that Advance only follows indices: tracks goes by state, then track, while pose and before
 * run parallel to bones. When the state changes, the last pose is kept in before and faded out.
 */
#include "engine/animate/Animator.h"

#include "engine/core/Application.h"
#include "engine/core/Time.h"
#include "engine/draw/ActiveList.h"
#include "engine/math/Numbers.h"

#include <algorithm>
#include <cmath>

namespace Engine
{
namespace
{
constexpr float TransitionSeconds = 0.2f;
}

void Animator::OnEnabled()
{
    // A static initialiser runs once per process, so the step is added once, however many
    // animators are enabled.
    static const bool isStep = (Application::AddStep(FrameStep::Animators, AdvanceAll), true);
    static_cast<void>(isStep);
    ActiveList<Animator>::Add(*this);
}
void Animator::OnDisabled() { ActiveList<Animator>::Remove(*this); }

void Animator::Configure(std::shared_ptr<const Avatar> newAvatar,
                         std::shared_ptr<const AnimatorController> newController)
{
    avatar = std::move(newAvatar);
    controller = std::move(newController);
    // It pointed into the former controller's States, which may just have been freed.
    state = nullptr;
    bones.clear();
    tracks.clear();
    // These come first because Find and IsHuman use HumanBone as an index into bones. The names
    // must lead to different objects: a repeated one gets no place of its own.
    if (avatar)
        for (const std::string& name : avatar->Bones) IndexOf(name);
    if (controller)
        for (const AnimatorController::State& each : controller->States)
        {
            // Added even for a state without a clip, so that tracks keeps the same indices as
            // States.
            std::vector<std::size_t>& places = tracks.emplace_back();
            if (!each.Clip) continue;
            for (const AnimationClip::Track& track : each.Clip->Tracks) places.push_back(IndexOf(track.Bone));
        }
    pose.assign(bones.size(), {});
    before = pose;
}

std::size_t Animator::IndexOf(const std::string& boneName)
{
    SceneObject* const object = boneName.empty() ? nullptr : Object().Find(boneName);
    const auto known =
        std::ranges::find_if(bones, [&](const Bone& bone) { return object && bone.Object.Get() == object; });
    if (known != bones.end()) return static_cast<std::size_t>(known - bones.begin());
    // A name that leads to no object gets an empty entry, so the bones after it keep their places.
    Bone& bone = bones.emplace_back();
    if (object) bone = {object, object->LocalPosition(), object->LocalRotation()};
    return bones.size() - 1;
}

bool Animator::IsHuman() const
{
    constexpr auto Count = static_cast<std::ptrdiff_t>(HumanBone::Count);
    return avatar && std::ssize(bones) >= Count &&
           std::all_of(bones.begin(), bones.begin() + Count, [](const Bone& bone) { return bone.Object; });
}

// ---- What it plays

void Animator::Set(std::string_view parameter, int value)
{
    const auto known = std::ranges::find_if(parameters, [&](const auto& each) { return each.first == parameter; });
    if (known != parameters.end()) known->second = value;
    else parameters.emplace_back(parameter, value);
}

std::string_view Animator::StateName() const { return state ? std::string_view(state->Name) : std::string_view(); }

const AnimatorController::State* Animator::ChooseState() const
{
    if (!controller) return nullptr;
    const auto holds = [&](const std::pair<std::string, int>& wish) {
        const auto set = std::ranges::find_if(parameters, [&](const auto& each) { return each.first == wish.first; });
        return wish.second == (set == parameters.end() ? 0 : set->second);
    };
    for (const AnimatorController::State& each : controller->States)
        if (std::ranges::all_of(each.When, holds)) return &each;
    return nullptr;
}

void Animator::AdvanceAll()
{
    const float seconds = static_cast<float>(Time::ScaledStep());
    for (Animator* animator : ActiveList<Animator>::All())
        if (animator->IsActive()) animator->Advance(seconds * animator->Speed);
}

void Animator::Advance(float seconds)
{
    if (const AnimatorController::State* const chosen = ChooseState(); chosen != state)
    {
        // pose holds last frame's blended result, so a change in the middle of a fade starts from
        // what was shown.
        before = pose;
        // Coming from no state, the new one shows at once; a change to no state fades to rest.
        arrived = state ? 0.0f : 1.0f;
        state = chosen;
        time = 0;
    }
    // At Speed 1, a step of 0.05 seconds adds 0.25, so the fade takes four such frames. Speed
    // scales it too.
    arrived = std::min(1.0f, arrived + seconds / TransitionSeconds);

    // A default key means rest, which is where bones without a track in this clip go.
    std::ranges::fill(pose, AnimationClip::Key());
    if (state && state->Clip)
    {
        const AnimationClip& clip = *state->Clip;
        // Wraps round: 0.9 + 0.2 in a clip of one second gives 0.1.
        time = std::fmod(time + seconds, clip.Seconds);
        const std::vector<std::size_t>& places = tracks[static_cast<std::size_t>(state - controller->States.data())];
        for (std::size_t i = 0; i < places.size(); ++i) pose[places[i]] = clip.Tracks[i].At(time);
    }
    for (std::size_t i = 0; i < bones.size(); ++i)
    {
        pose[i].Turn = Blend(before[i].Turn, pose[i].Turn, arrived);
        pose[i].Shift = Blend(before[i].Shift, pose[i].Shift, arrived);
        const Bone& bone = bones[i];
        if (SceneObject* const object = bone.Object)
            object->SetLocal(bone.RestPosition + pose[i].Shift, bone.RestRotation * pose[i].Turn, object->LocalScale());
    }
}
}
