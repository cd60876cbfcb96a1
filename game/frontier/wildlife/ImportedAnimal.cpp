#include "game/frontier/wildlife/ImportedAnimal.h"

#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/data/Assets.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/math/Numbers.h"
#include "engine/math/SeededRandom.h"
#include "game/look/OptionalModel.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <set>

namespace Vantreth
{
namespace
{
// Before the scale of the kind. No rabbit was ever modelled.
constexpr float Heights[] = {0.82f, 0, 1.42f, 1.1f, 0.92f};
constexpr double SecondsBetweenMoves = 1.0 / 18;

void TellOnce(const std::string& fault)
{
    static std::set<std::string> told;
    if (told.insert(fault).second) LogError(fault);
}

bool HasWalkingClip(const Model& model)
{
    return std::ranges::any_of(model.Clips, [](const std::shared_ptr<const AnimationClip>& clip) {
        const std::string name = ToLower(clip->Name);
        const auto has = [&](const char* word) { return name.find(word) != std::string::npos; };
        return !name.starts_with("__preview__") && (has("walk") || has("run") || has("gallop"));
    });
}
}

std::unique_ptr<ImportedAnimal> ImportedAnimal::Create(WildlifeKind kind, SceneObject& parent, SeededRandom& random)
{
    const float height = Heights[static_cast<std::size_t>(kind)];
    if (height == 0) return nullptr;

    const std::string name = WildlifeNames.Name(kind), path = "Wildlife/Models/" + name;
    const std::shared_ptr<Model> model = FindOptionalModel(path);
    if (!model) return nullptr;
    SceneObject& instance = Model::Create(model, name + " Rigged Model", &parent);
    const std::vector<MeshRenderer*> renderers = instance.GetAll<MeshRenderer>(true);
    if (renderers.empty())
    {
        instance.Destroy();
        return nullptr;
    }

    auto animal = std::make_unique<ImportedAnimal>();
    animal->instance = &instance;
    animal->parts.assign(renderers.begin(), renderers.end());
    const std::string controllerPath = "Wildlife/Controllers/" + name;
    if (const auto controller = Assets<AnimatorController>::Find(controllerPath))
    {
        animal->animator = &instance.Add<Animator>();
        animal->animator->Configure(model->Avatar, controller);
    }
    else TellOnce("Vantreth wildlife animation controller is missing: " + controllerPath);

    const double size = random.NextDouble();
    animal->FitTo(height * (0.965f + 0.07f * static_cast<float>(size)), parent);
    const double light = random.NextDouble();
    const double warmth = random.NextDouble();
    animal->VaryCoat(0.94f + 0.12f * static_cast<float>(light), 0.97f + 0.06f * static_cast<float>(warmth));
    if (!HasWalkingClip(*model)) animal->FindBones();
    return animal;
}

Bounds ImportedAnimal::In(const SceneObject& space) const
{
    const Affine toSpace = space.World().Inverse();
    Bounds bounds;
    for (const MeshRenderer* part : parts)
        if (part && part->Mesh()) bounds.Include(part->Mesh()->Bounds().In(toSpace * part->Object().World()));
    return bounds;
}

void ImportedAnimal::FitTo(float height, const SceneObject& space)
{
    const float ownHeight = 2 * In(space).Extents().y;
    if (ownHeight <= 0.001f) return;
    instance->SetLocalScale(instance->LocalScale() * (height / ownHeight));
    const Bounds fitted = In(space);
    instance->SetLocalPosition(instance->LocalPosition() - Vector3(fitted.Center().x, fitted.Least.y, 0));
}

void ImportedAnimal::VaryCoat(float light, float warmth)
{
    for (MeshRenderer* part : parts)
    {
        if (!part->Material() || !part->Material()->Has("_Color")) continue;
        const Color coat = part->Material()->MainColor();
        part->SetColor(
            {Clamp01(coat.R * light * warmth), Clamp01(coat.G * light), Clamp01(coat.B * (2 - light)), coat.A});
    }
}

void ImportedAnimal::Add(std::vector<Bone>& bones, const std::string& name)
{
    if (SceneObject* const bone = instance->Find(name)) bones.push_back({bone, bone->LocalRotation()});
}

void ImportedAnimal::FindBones()
{
    for (const char* leg : {"FrontShoulder_L", "FrontShoulder_R", "BackLeg1_L", "BackLeg1_R", "FrontLeg1_L",
                            "FrontLeg1_R", "BackLeg2_L", "BackLeg2_R"})
        Add(legs, leg);
    for (int i = 1; i <= 8; ++i) Add(tail, "Tail" + std::to_string(i));
    Add(head, "Head");
}

void ImportedAnimal::Move(bool isWalking, float time)
{
    if (Time::Unscaled() < nextMove) return;
    nextMove = Time::Unscaled() + SecondsBetweenMoves;
    if (animator)
    {
        animator->Set("Moving", isWalking);
        animator->Speed = isWalking ? 1.05f : 0.82f;
        return;
    }

    const float phase = time * (isWalking ? 7 : 1.25f);
    const auto turn = [](const Bone& bone, float x, float z) {
        if (bone.Object) bone.Object->SetLocalRotation(bone.Rest * FromEuler(x, 0, z));
    };
    for (std::size_t i = 0; i < legs.size(); ++i)
    {
        const float swing = i < 4 ? 17.0f : 10.0f;
        turn(legs[i], isWalking ? swing * std::sin(phase + (i % 2 ? std::numbers::pi_v<float> : 0)) : 0, 0);
    }
    for (std::size_t i = 0; i < tail.size(); ++i)
        turn(tail[i], 0,
             (isWalking ? 8 : 4) * std::sin(phase * (isWalking ? 0.55f : 0.8f) - 0.32f * static_cast<float>(i)));
    for (const Bone& bone : head)
        turn(bone, (isWalking ? 2.2f : 1.4f) * std::sin(phase * (isWalking ? 0.5f : 0.72f)), 0);
}
}
