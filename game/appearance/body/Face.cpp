#include "engine/draw/Mesh.h"
#include "game/appearance/body/BodyBuild.h"
#include "game/appearance/body/BodyParts.h"
#include "game/look/VantrethPalette.h"

// A face is made of balls on the head. Their sizes are half extents, as the head's are.
namespace Vantreth
{
namespace
{
class FaceBuilder
{
public:
    FaceBuilder(SettlerVisualRig::Fields& fields, SceneObject& face, const SettlerLook& look,
                const BodyMaterials& materials)
        : fields(fields), face(face), look(look), materials(materials)
    {}

    void Build()
    {
        for (const float side : {-1.0f, 1.0f}) BuildEye(side);
        for (const float side : {-1.0f, 1.0f}) BuildSide(side);
        BuildNose();
        BuildMouth();
        Ball("Chin", {0, -0.55f, 0.48f}, Vector3(0.28f, 0.12f, 0.16f) * 0.5f, materials.Skin);
        BuildDetail();
    }

private:
    static std::string Sided(float side, const char* name)
    {
        return (side < 0 ? "Left " : "Right ") + std::string(name);
    }

    SceneObject& Ball(std::string_view name, const Vector3& position, const Vector3& halfSize, Material& material,
                      float tilt = 0)
    {
        return CreatePart(name, face, Mesh::Sphere(), position, halfSize * 2.0f, material, {0, 0, tilt});
    }

    void BuildEye(float side)
    {
        const bool isLeft = side < 0;
        const float x = look.EyeSpacing * side, w = look.EyeWidth, h = look.EyeHeight;
        SceneObject& eye =
            Ball(isLeft ? "LeftEyeWhite" : "RightEyeWhite", {x, 0.12f, 0.91f}, {w, h, 0.075f}, materials.EyeWhite);
        (isLeft ? fields.leftEye : fields.rightEye) = &eye;
        (isLeft ? fields.leftEyeScale : fields.rightEyeScale) = eye.LocalScale();
        Ball(Sided(side, "Upper Eyelid"), {x, 0.12f + 0.76f * h, 0.945f}, {1.07f * w, 0.36f * h, 0.078f},
             materials.Skin);
        Ball(Sided(side, "Lower Eyelid"), {x, 0.12f - 0.72f * h, 0.94f}, {1.04f * w, 0.22f * h, 0.076f},
             materials.Skin);
        Ball(Sided(side, "Upper Lash Definition"), {x, 0.12f + 0.71f * h, 1.022f}, {1.08f * w, 0.018f, 0.022f},
             materials.EyeDefinition, 2.5f * side);

        const Vector3 rest(0, 0, 0.48f);
        SceneObject& focus = CreatePivot(Sided(side, "Eye Focus"), eye, rest);
        (isLeft ? fields.leftIris : fields.rightIris) = &focus;
        (isLeft ? fields.leftIrisBasePosition : fields.rightIrisBasePosition) = rest;
        const auto layer = [&](const std::string& name, const Vector3& position, const Vector3& size,
                               Material& material) {
            CreatePart(name, focus, Mesh::Sphere(), position, size, material);
        };
        layer(Sided(side, "Iris Definition Rim"), {0, 0, -0.012f}, {0.5f, 0.62f, 0.42f}, materials.EyeDefinition);
        layer(isLeft ? "LeftIris" : "RightIris", Vector3(0), {0.41f, 0.52f, 0.43f}, materials.Iris);
        layer(isLeft ? "LeftPupil" : "RightPupil", {0, 0, 0.3f}, {0.19f, 0.27f, 0.22f}, materials.Pupil);
        // On the same side in both eyes, as the light is.
        layer(Sided(side, "Eye Catchlight"), {-0.08f, 0.1f, 0.39f}, {0.075f, 0.085f, 0.05f}, materials.EyeWhite);
    }

    void BuildSide(float side)
    {
        const bool isLeft = side < 0;
        const float youth = look.IsYouthful() ? 0.82f : 1.0f;
        const SettlerLook::Brow& brow = isLeft ? look.LeftBrow : look.RightBrow;
        (isLeft ? fields.leftBrow : fields.rightBrow) =
            &Ball(isLeft ? "LeftBrow" : "RightBrow", {look.EyeSpacing * side, 0.355f, 0.922f},
                  {1.26f * look.EyeWidth, brow.Thickness, 0.036f}, materials.Hair, static_cast<float>(brow.Tilt));
        Ball(Sided(side, "Cheek Plane"), {0.47f * side, -0.16f, 0.73f}, Vector3(0.2f, 0.16f, 0.13f) * (youth / 2),
             materials.Skin);
        Ball(Sided(side, "Jaw Plane"), {0.34f * side, -0.43f, 0.53f}, Vector3(0.2f, 0.15f, 0.13f) * (youth / 2),
             materials.Skin);
        Ball(isLeft ? "LeftEar" : "RightEar", {0.875f * side, -0.025f, -0.005f}, {0.13f, 0.205f, 0.09f},
             materials.Skin);
        Ball(Sided(side, "Inner Ear"), {0.893f * side, -0.025f, 0.066f}, {0.045f, 0.09f, 0.034f}, materials.Mouth);
    }

    void BuildNose()
    {
        const float k = look.IsYouthful() ? 0.88f : 1.0f;
        Ball("Nose Bridge", {0, -0.015f, 0.94f}, {0.092f * k * look.NoseWidth, 0.22f * k * look.NoseHeight, 0.09f * k},
             materials.Skin);
        Ball("Nose Tip", {0, -0.12f, 1.015f}, {0.136f * k * look.NoseWidth, 0.115f * k * look.NoseHeight, 0.125f * k},
             materials.Skin);
        for (const float side : {-1.0f, 1.0f})
            Ball(Sided(side, "Nostril"), {0.043f * side, -0.16f, 1.07f}, {0.019f, 0.014f, 0.014f}, materials.Mouth);
    }

    void BuildMouth()
    {
        const float m = look.MouthWidth * 1.8f;
        Ball("Philtrum Definition", {0, -0.255f, 0.997f}, {0.025f, 0.052f, 0.016f}, materials.Mouth);
        fields.leftMouth = &Ball("Left Mouth", {-0.45f * m, -0.325f, 0.955f}, {m, 0.022f, 0.028f}, materials.Mouth);
        fields.rightMouth = &Ball("Right Mouth", {0.45f * m, -0.325f, 0.955f}, {m, 0.022f, 0.028f}, materials.Mouth);
        Ball("Lower Lip Definition", {0, -0.353f, 0.945f}, {0.82f * m, 0.035f, 0.032f}, materials.Mouth);
    }

    void BuildDetail()
    {
        const auto material = [](const char* key, const char* color) -> Material& {
            return VantrethPalette::Material(key, Hex(color));
        };
        switch (look.Detail)
        {
        case SettlerLook::Freckles:
            for (int i = 0; i < 6; ++i)
            {
                const float x = 0.22f + 0.065f * static_cast<float>(i % 3);
                Ball("Freckle", {i < 3 ? -x : x, i % 2 ? -0.155f : -0.11f, 0.98f}, Vector3(0.018f),
                     material("FreckleDetail", "9A624B"));
            }
            break;
        case SettlerLook::Scar:
            CreatePart("Small Facial Scar", face, Mesh::Cube(), {0.43f, -0.04f, 0.965f}, {0.07f, 0.44f, 0.05f},
                       materials.Mouth, {0, 0, -24});
            break;
        case SettlerLook::Glasses: BuildGlasses(material("ResidentGlasses", "343936")); break;
        case SettlerLook::Cheeks:
            for (const float side : {-1.0f, 1.0f})
                Ball(Sided(side, "Cheek"), {0.48f * side, -0.14f, 0.9f}, {0.19f, 0.09f, 0.035f},
                     material("CheekDetail", "D99082"));
            break;
        case SettlerLook::Stubble:
            Ball("Short Jaw Beard", {0, -0.49f, 0.57f}, {0.52f, 0.22f, 0.16f}, materials.Hair);
            break;
        case SettlerLook::BeautyMark:
            Ball("Beauty Mark", {-0.42f, -0.23f, 0.96f}, Vector3(0.028f), material("BeautyMark", "53342D"));
            break;
        default: break;
        }
    }

    void BuildGlasses(Material& frame)
    {
        for (const float side : {-1.0f, 1.0f})
        {
            SceneObject& lens = CreatePivot(Sided(side, "Glasses Frame"), face, {0.33f * side, 0.12f, 1.065f});
            lens.SetLocalScale(Vector3(1.15f));
            const auto bar = [&](const char* name, float x, float y, const Vector3& size) {
                CreatePart(name, lens, Mesh::Cube(), {x, y, 0}, size, frame);
            };
            bar("Frame Top", 0, 0.14f, {0.34f, 0.035f, 0.025f});
            bar("Frame Bottom", 0, -0.14f, {0.34f, 0.035f, 0.025f});
            bar("Frame Side", -0.17f, 0, {0.03f, 0.28f, 0.025f});
            bar("Frame Side", 0.17f, 0, {0.03f, 0.28f, 0.025f});
        }
        CreatePart("Glasses Bridge", face, Mesh::Cube(), {0, 0.12f, 1.075f}, {0.26f, 0.032f, 0.025f}, frame);
    }

    SettlerVisualRig::Fields& fields;
    SceneObject& face;
    const SettlerLook& look;
    const BodyMaterials& materials;
};
}

void BuildFace(SettlerVisualRig::Fields& fields, SceneObject& face, const SettlerLook& look,
               const BodyMaterials& materials)
{
    FaceBuilder(fields, face, look, materials).Build();
}
}
