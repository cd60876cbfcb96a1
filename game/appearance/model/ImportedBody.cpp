#include "game/appearance/model/ImportedBody.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/data/Assets.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/math/Numbers.h"
#include "game/appearance/SettlerLook.h"
#include "game/appearance/motion/AnimationChoice.h"
#include "game/appearance/motion/Beds.h"
#include "game/appearance/motion/Posture.h"
#include "game/look/OptionalModel.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <set>
#include <utility>

namespace Vantreth
{
namespace
{
constexpr const char* ControllerPath = "Settlers/Controllers/Resident";
// How firmly free hands hang where they belong, against what the clip does.
constexpr float RelaxedHandShare = 0.82f;
constexpr float ArmSwing = 0.34f;

void TellOnce(const char* fault)
{
    static bool isTold = false;
    if (!std::exchange(isTold, true)) LogError(fault);
}

float HeadScale(FamilyLifeStage stage)
{
    if (stage == FamilyLifeStage::Toddler) return 1.24f;
    if (stage == FamilyLifeStage::Child) return 1.16f;
    return stage == FamilyLifeStage::Teen ? 1.07f : 1;
}
}

// ---- Building

void ImportedBody::Wear(SettlerVisualRig::Fields& fields, const SettlerLook& look)
{
    const bool isFemale = SettlerVisualRig::IsFemale(look.Seed);
    const std::string path = std::string("Settlers/Models/Resident_") + (isFemale ? "Female" : "Male");
    const std::shared_ptr<Model> model = FindOptionalModel(path);
    if (!model) return;

    SceneObject& instance =
        Model::Create(model, isFemale ? "Imported Female Resident" : "Imported Male Resident", fields.modelRoot);
    const std::vector<MeshRenderer*> renderers = instance.GetAll<MeshRenderer>(true);
    if (renderers.empty()) return instance.Destroy();

    Animator& animator = instance.Add<Animator>();
    animator.Configure(model->Avatar, Assets<AnimatorController>::Find(ControllerPath));
    if (!animator.IsHuman() || !animator.HasController())
    {
        TellOnce("Vantreth imported resident requires a valid humanoid avatar and animation controller.");
        animator.SetEnabled(false);
    }

    ImportedBody& body = instance.Add<ImportedBody>();
    fields.importedBody = &body;
    body.fields = &fields;
    body.animator = &animator;
    body.parts.assign(renderers.begin(), renderers.end());
    if (SceneObject* const head = instance.FindIgnoringCase("Head"))
        head->SetLocalScale(Vector3(HeadScale(look.Stage)));
    PaintImportedBody(body.parts, look);
    body.FitTo(look.Height);
    body.HideBuiltBody();
    body.TakeTools();
}

Bounds ImportedBody::In(const SceneObject& space) const
{
    const Affine toSpace = space.World().Inverse();
    Bounds bounds;
    for (const MeshRenderer* part : parts)
        if (part && part->Mesh()) bounds.Include(part->Mesh()->Bounds().In(toSpace * part->Object().World()));
    return bounds;
}

Vector3 ImportedBody::Center() const { return fields->modelRoot->PointToWorld(In(*fields->modelRoot).Center()); }

void ImportedBody::FitTo(float height)
{
    const SceneObject& model = *fields->modelRoot;
    const float ownHeight = 2 * In(model).Extents().y;
    if (ownHeight > 0.001f) Object().SetLocalScale(Vector3(height / ownHeight));
    const Bounds fitted = In(model);
    Object().SetLocalPosition({-fitted.Center().x, -fitted.Least.y, -fitted.Center().z});
}

void ImportedBody::HideBuiltBody() const
{
    const SceneObject* const props[] = {fields->constructionTool, fields->axeTool,
                                        fields->pickaxeTool,      fields->fieldDressingKnife,
                                        fields->huntingTool,      fields->swordTool,
                                        fields->spearTool,        fields->shieldTool,
                                        fields->mealProp,         fields->carriedCrop,
                                        fields->carriedGame,      fields->carriedBucket,
                                        fields->hauledMaterials,  &Object()};
    std::set<const Renderer*> kept;
    for (const SceneObject* prop : props)
        if (prop)
            for (const Renderer* renderer : prop->GetAll<Renderer>(true)) kept.insert(renderer);
    for (Renderer* renderer : fields->modelRoot->GetAll<Renderer>(true))
        if (!kept.contains(renderer)) renderer->SetEnabled(false);
}

void ImportedBody::TakeTools() const
{
    SceneObject* const right = Object().FindIgnoringCase("hand_r");
    SceneObject* const left = Object().FindIgnoringCase("hand_l");
    if (!right) return;
    const auto take = [](SceneObject* grip, SceneObject* hand, const Vector3& place) {
        if (!grip || !hand) return;
        grip->SetParent(hand);
        grip->SetLocal(place, Quaternion(1, 0, 0, 0), Vector3(1));
    };
    take(fields->rightHandGrip, right, {0, 0.012f, 0.018f});
    take(fields->leftHandGrip, left, {0, 0.01f, 0.018f});
}

// ---- Every frame

void ImportedBody::OnUpdate()
{
    animator->Set("Moving", fields->importedResidentMoving);
    animator->Set("Action", fields->importedResidentAction);
    animator->Speed = AnimationSpeed(fields->importedResidentAction);
}

void ImportedBody::OnAfterFrame()
{
    // The built body leans with its legs left behind. This one bends by itself.
    SceneObject& model = *fields->modelRoot;
    const float height = model.LocalPosition().y;
    model.SetLocal(fields->lying > 0 ? model.LocalPosition() : fields->sway + Vector3(0, height, 0), fields->facing,
                   model.LocalScale());
    if (animator->IsHuman())
    {
        PoseLegs();
        PoseArms();
        Turn(HumanBone::Head, fields->head->LocalRotation());
    }
    PlaceOnGround();
}

double ImportedBody::StepPhase() const { return 2 * std::numbers::pi * fields->steps; }

const SceneObject* ImportedBody::SecondGrip() const
{
    const auto inHand = [](const SceneObject* tool) { return tool && tool->IsActive(); };
    if (inHand(fields->constructionTool)) return fields->constructionSecondHandGrip;
    if (inHand(fields->axeTool)) return fields->axeSecondHandGrip;
    return inHand(fields->pickaxeTool) ? fields->pickaxeSecondHandGrip : nullptr;
}

void ImportedBody::Turn(HumanBone bone, const Quaternion& turn) const
{
    const Animator::Bone& found = animator->Find(bone);
    const Quaternion toParent = glm::conjugate(found.Object->Parent()->Rotation()) * fields->modelRoot->Rotation();
    found.Object->SetLocalRotation(toParent * turn * glm::conjugate(toParent) * found.RestRotation);
}

void ImportedBody::PoseLegs() const
{
    const int action = fields->importedResidentAction;
    const bool walks = fields->importedResidentMoving, sleeps = fields->lastSleepingPose, hasTool = SecondGrip();
    const bool clipMovesLegs = !walks && !sleeps && !hasTool && action != StandOrWalk && action != TalkAction;
    if (clipMovesLegs) return;

    using enum HumanBone;
    for (const HumanBone bone : {Hips, LeftUpperLeg, LeftLowerLeg, LeftFoot, RightUpperLeg, RightLowerLeg, RightFoot})
        animator->Find(bone).Rest();
    const auto bend = [&](HumanBone bone, float degrees) { Turn(bone, FromEuler(degrees, 0, 0)); };
    if (sleeps)
    {
        bend(LeftUpperLeg, -34);
        bend(RightUpperLeg, -27);
        bend(LeftLowerLeg, 66);
        bend(RightLowerLeg, 57);
        return;
    }
    if (!walks || hasTool) return;
    const WalkingLegs legs(StepPhase());
    bend(LeftUpperLeg, legs.LeftThigh);
    bend(RightUpperLeg, legs.RightThigh);
    bend(LeftLowerLeg, legs.LeftKnee);
    bend(RightLowerLeg, legs.RightKnee);
    bend(LeftFoot, legs.LeftFoot);
    bend(RightFoot, legs.RightFoot);
}

void ImportedBody::PoseArms() const
{
    if (const SceneObject* const grip = SecondGrip()) return Reach(true, grip->Position(), 1);

    const auto isShown = [](const SceneObject* thing) { return thing && thing->IsActive(); };
    const bool holdsInBoth = isShown(fields->hauledMaterials) || isShown(fields->mealProp);
    const bool holdsBucket = isShown(fields->carriedBucket);
    const bool isFree = fields->importedResidentAction == StandOrWalk && !fields->lastSleepingPose;
    for (const bool isLeft : {true, false})
        if (holdsInBoth || (holdsBucket && !isLeft))
            Reach(isLeft, fields->modelRoot->PointToWorld(HandPlace(*fields, isLeft)), 1);
        else if (isFree) Reach(isLeft, PlaceBesideHips(isLeft), RelaxedHandShare);

    // Its arms may be shorter than those of the built body.
    const Vector3 left = animator->Find(HumanBone::LeftHand).Object->Position();
    const Vector3 right = animator->Find(HumanBone::RightHand).Object->Position();
    if (isShown(fields->hauledMaterials)) fields->hauledMaterials->SetPosition((left + right) * 0.5f);
    if (isShown(fields->mealProp)) fields->mealProp->SetPosition((left + right) * 0.5f);
    if (holdsBucket) fields->carriedBucket->SetPosition(right);
}

Vector3 ImportedBody::PlaceBesideHips(bool isLeft) const
{
    const SceneObject& model = *fields->modelRoot;
    const HumanBone upperArm = isLeft ? HumanBone::LeftUpperArm : HumanBone::RightUpperArm;
    const Vector3 hips = animator->Find(HumanBone::Hips).Object->Position();
    const Vector3 shoulder = animator->Find(upperArm).Object->Position();
    const float torso = std::max(std::abs(glm::dot(model.Up(), shoulder - hips)), 0.08f);
    const float side = isLeft ? -1.0f : 1.0f;
    // Arms swing against the legs.
    const float swing =
        fields->importedResidentMoving ? ArmSwing * side * static_cast<float>(std::sin(StepPhase())) : 0;
    return hips + model.DirectionToWorld(Vector3(0.4f * side, -0.1f, 0.055f + swing) * torso);
}

void ImportedBody::Reach(bool isLeft, const Vector3& target, float share) const
{
    SceneObject& upper = *animator->Find(isLeft ? HumanBone::LeftUpperArm : HumanBone::RightUpperArm).Object;
    SceneObject& lower = *animator->Find(isLeft ? HumanBone::LeftLowerArm : HumanBone::RightLowerArm).Object;
    const SceneObject& hand = *animator->Find(isLeft ? HumanBone::LeftHand : HumanBone::RightHand).Object;
    const Vector3 goal = Blend(hand.Position(), target, share);
    const Vector3 guide = fields->modelRoot->DirectionToWorld({isLeft ? -1.0f : 1.0f, -0.08f, 0.18f});
    const Vector3 elbow =
        CalculateElbowPosition(upper.Position(), goal, glm::distance(upper.Position(), lower.Position()),
                               glm::distance(lower.Position(), hand.Position()), guide);
    const auto aim = [](SceneObject& bone, const Vector3& end, const Vector3& wanted) {
        bone.SetRotation(FromTo(end - bone.Position(), wanted - bone.Position()) * bone.Rotation());
    };
    aim(upper, lower.Position(), elbow);
    aim(lower, hand.Position(), goal);
}

void ImportedBody::PlaceOnGround() const
{
    using Fields = SettlerVisualRig::Fields;
    SceneObject& model = *fields->modelRoot;
    const float surface =
        fields->lying > 0 ? Blend(Fields::GroundHeight, BerthOf(*fields).Surface, fields->lying) : Fields::GroundHeight;
    const float lift = surface - In(*model.Parent()).Least.y;
    model.SetLocalPosition(model.LocalPosition() + Vector3(0, lift, 0));
}

// ---- Limbs

Vector3 CalculateElbowPosition(const Vector3& shoulder, const Vector3& hand, float upperLength, float lowerLength,
                               const Vector3& guide)
{
    constexpr float Least = 0.0001f;
    const auto aside = [](const Vector3& way, const Vector3& direction) {
        return way - direction * glm::dot(way, direction);
    };
    const auto isPoint = [](const Vector3& way) { return glm::dot(way, way) <= 0.000001f; };
    const float upper = std::max(upperLength, Least), lower = std::max(lowerLength, Least);
    const Vector3 way = hand - shoulder;
    const Vector3 direction = isPoint(way) ? Vector3(0, 0, 1) : glm::normalize(way);
    Vector3 bend = aside(guide, direction);
    if (isPoint(bend)) bend = aside({0, 1, 0}, direction);
    if (isPoint(bend)) bend = {1, 0, 0};

    const float nearest = std::abs(upper - lower) + Least;
    const float distance = std::clamp(glm::length(way), nearest, std::max(upper + lower - Least, nearest));
    const float along = (upper * upper - lower * lower + distance * distance) / (2 * distance);
    const float height = std::sqrt(std::max(upper * upper - along * along, 0.0f));
    return shoulder + direction * along + glm::normalize(bend) * height;
}

WalkingLegs::WalkingLegs(double phase)
{
    constexpr float Stride = 0.19f, KneeFlex = 0.24f, PassingFlex = 0.34f, AnkleLift = 0.07f, Roll = 0.012f;
    // What a whole unit of each is in degrees.
    constexpr float Thigh = -90, Knee = 80, Foot = -50;
    const auto s = static_cast<float>(std::sin(phase)), c = static_cast<float>(std::cos(phase));
    LeftThigh = Thigh * Stride * s;
    RightThigh = -LeftThigh;
    LeftKnee = Knee * std::max({KneeFlex * -s, PassingFlex * c, 0.0f});
    RightKnee = Knee * std::max({KneeFlex * s, PassingFlex * -c, 0.0f});
    LeftFoot = Foot * (AnkleLift * std::max({-s, c, 0.0f}) - Roll * c);
    RightFoot = Foot * (AnkleLift * std::max({s, -c, 0.0f}) + Roll * c);
}
}
