#include "game/appearance/body/BodyBuild.h"

#include "engine/draw/MeshRenderer.h"
#include "engine/math/Numbers.h"
#include "engine/pick/Collider.h"
#include "game/appearance/body/BodyMeshes.h"
#include "game/appearance/body/BodyParts.h"
#include "game/appearance/model/ImportedBody.h"
#include "game/appearance/tools/CarriedProps.h"
#include "game/look/VantrethPalette.h"
#include "game/look/VantrethVisualUtility.h"

#include <string>

namespace Vantreth
{
namespace
{
struct Footprint
{
    float Shadow, Brackets;
};

Footprint FootprintOf(FamilyLifeStage stage)
{
    if (stage == FamilyLifeStage::Toddler) return {0.30f, 0.27f};
    if (stage == FamilyLifeStage::Child) return {0.36f, 0.33f};
    if (stage == FamilyLifeStage::Teen) return {0.43f, 0.39f};
    return {0.50f, 0.46f};
}

// Of each person alone; the cache is for figures with the same seed.
Material& Own(const SettlerLook& look, const char* key, const Color& color)
{
    return VantrethPalette::Material(key + std::to_string(look.Seed), color);
}

void BuildShadow(SceneObject& figure, SettlerVisualRig::Fields& fields, float size)
{
    SceneObject* const shadow = VantrethVisualUtility::CreateSoftShadow(
        &figure, {0, SettlerVisualRig::Fields::GroundHeight, 0}, {size, size * 0.68f});
    fields.contactShadow = shadow;
    if (!shadow) return;
    fields.contactShadowRestScale = shadow->LocalScale();
}

void BuildLegs(SettlerVisualRig::Fields& fields, SceneObject& model, const SettlerLook& look, const BodyFrame& frame,
               const BodyMaterials& materials)
{
    const auto leg = [&](const char* name, float side, auto& pivot, auto& knee, auto& foot) {
        SceneObject& hip = CreatePivot(name, model, {0.185f * side * look.TorsoWidth, frame.Hip, 0});
        pivot = &hip;
        knee = &CreateLeg(hip, look.LegLength, look.LimbWidth, materials.Trousers, materials.Boots);
        foot = knee->Child("One Piece Work Boot");
    };
    leg("LeftLeg", -1, fields.leftLeg, fields.leftKnee, fields.leftFoot);
    leg("RightLeg", 1, fields.rightLeg, fields.rightKnee, fields.rightFoot);
}

void BuildArms(SettlerVisualRig::Fields& fields, SceneObject& model, const SettlerLook& look, const BodyFrame& frame,
               const BodyMaterials& materials)
{
    // A jacket has no sleeves: with the shirt's colour below it, few people look alike from afar.
    const auto arm = [&](const char* name, bool leftSide, auto& pivot, auto& elbow) {
        const float x = (leftSide ? -0.44f : 0.44f) * look.TorsoWidth;
        SceneObject& shoulder = CreatePivot(name, model, {x, frame.Shoulder, 0});
        pivot = &shoulder;
        elbow = &CreateArm(shoulder, look.ArmLength, look.LimbWidth, materials.Shirt, materials.Skin, leftSide);
    };
    arm("LeftArm", true, fields.leftArm, fields.leftElbow);
    arm("RightArm", false, fields.rightArm, fields.rightElbow);
    fields.handPlace = {0, -0.48f * look.ArmLength, 0};
    fields.rightHandGrip = &CreatePivot("Right Hand Tool Grip", *fields.rightElbow, fields.handPlace);
    fields.leftHandGrip = &CreatePivot("Left Hand Equipment Grip", *fields.leftElbow, fields.handPlace);
}

void BuildTorso(SettlerVisualRig::Fields& fields, SceneObject& model, const SettlerLook& look, const BodyFrame& frame,
                const BodyMaterials& materials)
{
    const float width = look.TorsoWidth, height = look.TorsoHeight, depth = look.TorsoDepth;
    // From behind, whoever kneels shows what is below the hem of its jacket.
    const float seat = look.HasJacket ? 0.045f : 0;
    CreatePart("Shaped Pelvis", model, BodyMeshes::HumanPelvis(), {0, frame.Hip + (0.055f - seat / 2) * height, 0},
               {0.62f * width, (0.2f + seat) * height, 0.7f * depth}, materials.Trousers);

    SceneObject& torso = CreatePart("Human Torso", model, BodyMeshes::HumanTorso(), {0, frame.Hip + height / 2, 0},
                                    {width, height, depth}, look.HasJacket ? materials.Jacket : materials.Shirt);
    fields.torso = &torso;
    fields.torsoBaseScale = torso.LocalScale();
    fields.torsoHeight = height;

    if (look.IsYouthful())
        CreatePart("Child Tunic Hem", model, BodyMeshes::TunicHem(), {0, frame.Hip + 0.04f * height, 0},
                   {0.84f * width, 0.3f * height, 0.98f * depth}, materials.Shirt);
    else
        CreatePart("Belt", model, BodyMeshes::FittedWaistband(), {0, frame.Hip + 0.115f * height, 0},
                   {0.725f * width, 0.045f, 0.82f * depth}, materials.Boots);
    if (look.HasJacket)
        CreatePart("Shirt Hem", model, BodyMeshes::TunicHem(), {0, frame.Hip - 0.005f * height, 0},
                   {0.79f * width, 0.13f * height, 0.87f * depth}, materials.Shirt);
}

void BuildHead(SettlerVisualRig::Fields& fields, SceneObject& model, const SettlerLook& look, const BodyFrame& frame,
               const BodyMaterials& materials)
{
    const float width = look.HeadWidth, height = look.HeadHeight;
    CreatePart("Neck", model, BodyMeshes::FittedWaistband(), {0, frame.Head - 0.6f * height, 0},
               {0.33f * width, 0.11f, 0.33f * width}, materials.Skin);

    SceneObject& pivot = CreatePivot("HeadPivot", model, {0, frame.Head, 0});
    fields.head = &pivot;
    SceneObject& head = CreatePart("Head", pivot, BodyMeshes::TaperedHead(), Vector3(0),
                                   {0.5f * width, 0.54f * height, 0.46f * width}, materials.Skin);
    SceneObject& face = CreatePivot("Face", head, Vector3(0));
    fields.face = &face;
    BuildFace(fields, face, look, materials);
    BuildHair(pivot, head, look, materials.Hair);
}
}

BodyMaterials::BodyMaterials(const SettlerLook& look)
    : Skin(Own(look, "SkinDetailed_", SettlerVisualRig::SkinTones[static_cast<std::size_t>(look.Traits.Skin)])),
      Hair(Own(look, "HairDetailed_", SettlerVisualRig::HairColors[static_cast<std::size_t>(look.Traits.Hair)])),
      Shirt(Own(look, "ShirtDetailed_", look.Shirt)), Jacket(Own(look, "JacketDetailed_", look.Jacket)),
      Trousers(Own(look, "TrouserDetailed_", look.Trousers)), Boots(Own(look, "BootDetailed_", look.Boots)),
      EyeWhite(VantrethPalette::Material("EyeWhite", Hex("F4F0E7"))),
      Iris(Own(look, "Iris_", SettlerVisualRig::EyeColors[static_cast<std::size_t>(look.Traits.Eye)])),
      Pupil(VantrethPalette::Material("Pupil", Hex("151311"))),
      EyeDefinition(Own(look, "EyeDefinition_", Blend(Hair.MainColor(), VantrethPalette::Ink, 0.72f))),
      Mouth(Own(look, "Mouth_", Blend(Hex("8F3E43"), Skin.MainColor(), 0.28f))),
      // A child's accent suits its shirt, and grown up it may wear a jacket.
      Accent(Own(look, look.HasJacket ? "IdentityAccentJacket_" : "IdentityAccent_", look.Accent))
{}

BodyFrame::BodyFrame(const SettlerLook& look)
    : Hip(look.LegLength - 0.10151515f + 0.06f * look.LimbWidth), Shoulder(Hip + 0.865f * look.TorsoHeight),
      Head(Hip + look.TorsoHeight + 0.62f * look.HeadHeight + 0.014f)
{}

void BuildModel(SceneObject& figure, SettlerVisualRig::Fields& fields, const SettlerLook& look)
{
    constexpr float Scale = SettlerVisualRig::Fields::AdultWorldScale;
    const BodyMaterials materials(look);
    const BodyFrame frame(look);
    const Footprint footprint = FootprintOf(look.Stage);

    SceneObject& model = SceneObject::Create("DetailedCharacter", &figure);
    model.SetLocalScale(Vector3(Scale));
    fields.modelRoot = &model;
    fields.worldHeight = look.Height * Scale;
    fields.hipHeight = frame.Hip;
    fields.limbWidth = look.LimbWidth;
    fields.headRadius = look.HeadWidth / 2;

    BuildShadow(figure, fields, footprint.Shadow);
    BuildLegs(fields, model, look, frame, materials);
    BuildTorso(fields, model, look, frame, materials);
    BuildReadableIdentityAccent(model, look, frame, materials.Accent);
    BuildArms(fields, model, look, frame, materials);
    BuildHead(fields, model, look, frame, materials);
    BuildAccessory(model, look, frame, materials.Accent, materials.Boots);

    if (fields.agent) BuildConstructionProps(figure, fields, look, frame);
    ImportedBody::Wear(fields, look);

    SceneObject& brackets = CreateSelectionIndicator(figure, footprint.Brackets, fields.worldHeight, !fields.agent);
    brackets.SetActive(false);
    fields.selectionRing = &brackets;
    fields.selectionRingBaseScale = brackets.LocalScale();

    fields.portraitSurfaceRenderers.clear();
    for (Renderer* renderer : model.GetAll<Renderer>(true)) fields.portraitSurfaceRenderers.push_back(renderer);

    figure.Add<CapsuleCollider>().Set({0, fields.worldHeight / 2, 0}, fields.worldHeight,
                                      look.TorsoWidth * Scale * 0.58f);
}
}
