/*
 * Puts a face together on the head from flattened balls, lenses and bars, which are set on the
 * skin by asking the head's mesh how deep it is at a given x and y. Eyes, brows, ears and mouth
 * are built once per side, with side -1 for left and 1 for right, which also mirrors places and
 * turns. The pieces that move later are written into the rig's fields together with their rest
 * values, so a change to their parents or rest poses also changes what the rig starts from. The
 * nose and the one optional detail stay fixed.
 */
#include "engine/draw/Mesh.h"
#include "engine/math/Numbers.h"
#include "game/appearance/body/BodyBuild.h"
#include "game/appearance/body/BodyMeshes.h"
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
    // Everything is held by reference, so the builder must not outlive its arguments; BuildFace
    // uses it up within one statement.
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
        BuildDetail();
    }

private:
    static std::string Sided(float side, const char* name)
    {
        return (side < 0 ? "Left " : "Right ") + std::string(name);
    }

    // Doubles the half extents, because a part's scale spans its full size. Calls that go to
    // CreatePart directly must give full sizes.
    SceneObject& Ball(std::string_view name, const Vector3& position, const Vector3& halfSize, Material& material,
                      float tilt = 0)
    {
        return CreatePart(name, face, Mesh::Sphere(), position, halfSize * 2.0f, material, {0, 0, tilt});
    }

    // A place on the skin, or so far in front of it.
    static Vector3 On(float x, float y, float rise = 0) { return {x, y, BodyMeshes::FaceDepth(x, y) + rise}; }

    // Measured from the skin at the eye's middle, the fronts of the pieces are staggered: lower
    // eyelid 0.041, upper eyelid 0.048, white 0.065, upper lid 0.078, lashes 0.088. Changing one
    // rise or depth can make a piece vanish behind its neighbour.
    void BuildEye(float side)
    {
        const bool isLeft = side < 0;
        // With this height an iris is round.
        const float x = look.EyeSpacing * side, y = 0.12f, w = look.EyeWidth, h = look.EyeHeight * 1.45f;
        // Eyes lie on the curve of the face.
        const float turn = 12 * side;
        // The lids hang on the face beside the eye, not on it, so scaling the eye leaves them
        // alone. The height is added after the depth is looked up, so they share the depth of the
        // eye's middle. The rotation set here replaces the one from Ball, which is why the tilt is
        // passed again.
        const auto around = [&](const char* name, float height, const Vector3& size, Material& material, float rise,
                                float tilt = 0) {
            SceneObject& part = Ball(Sided(side, name), On(x, y, rise) + Vector3(0, height, 0), size, material);
            part.SetLocalRotation(FromEuler(0, turn, tilt));
        };
        // Sunk by 0.01, so that the rim of the white lies in the skin and leaves no gap.
        SceneObject& eye =
            Ball(isLeft ? "LeftEyeWhite" : "RightEyeWhite", On(x, y, -0.01f), {w, h, 0.075f}, materials.EyeWhite);
        // The turn is set before the rest scale is stored for the rig; the scale itself is the
        // doubled half size.
        eye.SetLocalRotation(FromEuler(0, turn, 0));
        (isLeft ? fields.leftEye : fields.rightEye) = &eye;
        (isLeft ? fields.leftEyeScale : fields.rightEyeScale) = eye.LocalScale();
        // The skin rises a little all around.
        around("Upper Eyelid", 0.14f * h, {1.14f * w, 1.1f * h, 0.06f}, materials.Skin, -0.012f);
        around("Lower Eyelid", -0.12f * h, {1.08f * w, 1.08f * h, 0.055f}, materials.Skin, -0.014f);
        // It covers the top of the iris, or everybody would stare.
        around("Upper Lid", 0.94f * h, {1.1f * w, 0.42f * h, 0.062f}, materials.Skin, 0.016f, 2.5f * side);
        // The lashes lie at 0.62 of the eye's half height, just above the lid's lower edge at 0.94
        // - 0.42 = 0.52.
        around("Upper Lash Definition", 0.62f * h, {0.98f * w, 0.024f, 0.03f}, materials.EyeDefinition, 0.058f,
               2.5f * side);

        // In the eye's own space, where the front of the ball is at 0.5. Whatever hangs on the
        // focus is therefore a share of the eye's size, and moving the focus moves iris, pupil and
        // catchlight as one.
        const Vector3 rest(0, 0, 0.48f);
        SceneObject& focus = CreatePivot(Sided(side, "Eye Focus"), eye, rest);
        (isLeft ? fields.leftIris : fields.rightIris) = &focus;
        (isLeft ? fields.leftIrisBasePosition : fields.rightIrisBasePosition) = rest;
        const auto layer = [&](const std::string& name, const Vector3& position, const Vector3& size,
                               Material& material) {
            CreatePart(name, focus, BodyMeshes::FaceLens(), position, size, material);
        };
        // Thin discs, one before the other, so that no eye stands out from the side.
        layer(Sided(side, "Iris Definition Rim"), Vector3(0), {0.66f, 0.7f, 0.12f}, materials.EyeDefinition);
        // Each layer is 0.05 further forward than the last. The eye is 0.15 deep, so that is
        // 0.0075 on the face, enough to keep the discs from flickering through each other.
        layer(isLeft ? "LeftIris" : "RightIris", {0, 0, 0.05f}, {0.57f, 0.6f, 0.12f}, materials.Iris);
        layer(isLeft ? "LeftPupil" : "RightPupil", {0, 0, 0.1f}, {0.3f, 0.32f, 0.12f}, materials.Pupil);
        // On the same side in both eyes, as the light is.
        layer(Sided(side, "Eye Catchlight"), {-0.1f, 0.13f, 0.15f}, {0.13f, 0.14f, 0.1f}, materials.EyeWhite);
    }

    // Builds a brow and an ear. The brow needs two objects: the outer one takes the tilt that the
    // rig may change, the inner one keeps the fixed turn along the forehead.
    void BuildSide(float side)
    {
        const bool isLeft = side < 0;

        const SettlerLook::Brow& brow = isLeft ? look.LeftBrow : look.RightBrow;
        // It is turned with the mood, and always lies on the curve of the forehead.
        SceneObject& turned = CreatePivot(isLeft ? "LeftBrow" : "RightBrow", face, On(look.EyeSpacing * side, 0.375f));
        // Cast before halving, so an odd tilt keeps its half: 5 gives 2.5 degrees.
        const float tilt = static_cast<float>(brow.Tilt) / 2;
        turned.SetLocalRotation(FromEuler(0, 0, tilt));
        (isLeft ? fields.leftBrowTilt : fields.rightBrowTilt) = tilt;
        (isLeft ? fields.leftBrow : fields.rightBrow) = &turned;
        // Doubled by hand, since this part hangs on the brow's pivot and cannot go through Ball.
        CreatePart(Sided(side, "Brow Hair"), turned, Mesh::Sphere(), Vector3(0),
                   Vector3(1.2f * look.EyeWidth, brow.Thickness, 0.045f) * 2.0f, materials.Hair, {0, 20 * side, 0});
        // The ear ends at 0.985 + 0.08 = 1.065 and the inner ear at 1.07, so the darker piece just
        // shows. Moving one means moving the other.
        Ball(isLeft ? "LeftEar" : "RightEar", {0.985f * side, -0.04f, -0.04f}, {0.08f, 0.205f, 0.13f}, materials.Skin);
        Ball(Sided(side, "Inner Ear"), {1.045f * side, -0.03f, -0.02f}, {0.025f, 0.11f, 0.06f}, materials.Mouth);
    }

    void BuildNose()
    {
        // Youthful faces get a nose smaller by 12 percent. The factor changes sizes, not places,
        // and leaves the nostrils as they are.
        const float k = look.IsYouthful() ? 0.88f : 1.0f;
        Ball("Nose Bridge", On(0, -0.02f, 0.01f), {0.08f * k * look.NoseWidth, 0.2f * k * look.NoseHeight, 0.07f * k},
             materials.Skin);
        // The tip stands 0.04 + 0.1 = 0.14 in front of the skin, the bridge only 0.08, which gives
        // the nose its slope.
        Ball("Nose Tip", On(0, -0.13f, 0.04f), {0.115f * k * look.NoseWidth, 0.09f * k * look.NoseHeight, 0.1f * k},
             materials.Skin);
        for (const float side : {-1.0f, 1.0f})
            Ball(Sided(side, "Nostril"), On(0.055f * side, -0.2f, 0.06f), {0.019f, 0.014f, 0.014f}, materials.Mouth);
    }

    // Each half turns about the middle and once more before its corner, so that a smile is a curve.
    void BuildMouth()
    {
        // Half the mouth reaches about 1.52 of this: the corner sits at 0.72 and its lip goes on
        // for 0.8.
        const float m = look.MouthWidth * 1.8f;
        for (const float side : {-1.0f, 1.0f})
        {
            const bool isLeft = side < 0;
            // A lip runs from 0.12 of its length behind its pivot to its full length in front. The
            // part behind overlaps its neighbour, so no gap opens when a pivot turns.
            const auto lip = [&](const char* name, SceneObject& pivot, float length, float height) {
                CreatePart(Sided(side, name), pivot, BodyMeshes::FaceLens(), {0.44f * length * side, 0, -0.01f},
                           Vector3(0.56f * length, height, 0.03f) * 2.0f, materials.Mouth, {0, 8 * side, 0});
            };
            SceneObject& half = CreatePivot(Sided(side, "Mouth"), face, On(0, -0.36f, 0.016f));
            (isLeft ? fields.leftMouth : fields.rightMouth) = &half;
            lip("Lip", half, 0.85f * m, 0.034f);
            // Hangs on the half, so it follows that turn and adds its own.
            SceneObject& corner = CreatePivot(Sided(side, "Mouth Corner"), half, Vector3(0.72f * m * side, 0, -0.004f));
            (isLeft ? fields.leftMouthCorner : fields.rightMouthCorner) = &corner;
            lip("Lip End", corner, 0.8f * m, 0.03f);
        }
        // Belongs to the face and is not given to the rig, so it stays still while the halves
        // turn.
        Ball("Lower Lip Definition", On(0, -0.388f), {0.66f * m, 0.036f, 0.03f}, materials.Mouth);
    }

    // Adds at most one detail. The skin's number is used as an index and must lie within
    // SkinTones.
    void BuildDetail()
    {
        // On every skin they must be seen, and look grown.
        const Color& skin = SettlerVisualRig::SkinTones[static_cast<std::size_t>(look.Traits.Skin)];
        // The colour depends on the skin, so the number joins the key: "BeautyMark" on skin 2
        // becomes "BeautyMark2". Without it, different colours would go by one name.
        const auto material = [&](const char* key, const Color& color) -> Material& {
            return VantrethPalette::Material(key + std::to_string(look.Traits.Skin), color);
        };
        switch (look.Detail)
        {
        case SettlerLook::Freckles:
            for (int i = 0; i < 6; ++i)
            {
                // The first three freckles go left, the others right, at 0.22, 0.285 and 0.35. Odd
                // ones sit lower, so the zigzag differs between the cheeks: number 1 is at -0.155,
                // number 4 opposite it at -0.11.
                const float x = 0.22f + 0.065f * static_cast<float>(i % 3);
                Ball("Freckle", On(i < 3 ? -x : x, i % 2 ? -0.155f : -0.11f), Vector3(0.018f),
                     material("FreckleDetail", Hex("B47A5C") * skin));
            }
            break;
        case SettlerLook::Scar:
            CreatePart("Small Facial Scar", face, Mesh::Cube(), On(0.5f, -0.08f), {0.05f, 0.4f, 0.05f}, materials.Mouth,
                       {0, 0, -24});
            break;
        case SettlerLook::Glasses:
            BuildGlasses(look.Traits.Skin > 3 ? VantrethPalette::Material("ResidentBrassGlasses", Hex("C2A263"))
                                              : VantrethPalette::Material("ResidentGlasses", Hex("343936")));
            break;
        case SettlerLook::Cheeks:
            for (const float side : {-1.0f, 1.0f})
                CreatePart(Sided(side, "Cheek"), face, BodyMeshes::FaceLens(), On(0.46f * side, -0.17f, -0.012f),
                           {0.32f, 0.19f, 0.08f}, material("CheekDetail", Blend(skin, Hex("D96F62"), 0.4f)),
                           {0, 28 * side, 0});
            break;
        case SettlerLook::Stubble:
            // No offset and a scale of 1, because this mesh is already shaped in the head's space.
            CreatePart("Short Jaw Beard", face, BodyMeshes::JawBeard(), Vector3(0), Vector3(1), materials.Hair);
            break;
        case SettlerLook::BeautyMark:
            Ball("Beauty Mark", On(-0.42f, -0.23f), Vector3(0.028f), material("BeautyMark", Hex("74483C") * skin));
            break;
        default: break;
        }
    }

    // The frames stand in a flat plane at a fixed depth and do not follow the skin or the eye
    // spacing.
    void BuildGlasses(Material& frame)
    {
        for (const float side : {-1.0f, 1.0f})
        {
            SceneObject& lens = CreatePivot(Sided(side, "Glasses Frame"), face, {0.33f * side, 0.12f, 1.065f});
            // Enlarges the bars and their distances alike: the inner side bar ends up at 0.33 -
            // 0.17 * 1.15 = 0.1345.
            lens.SetLocalScale(Vector3(1.15f));
            const auto bar = [&](const char* name, float x, float y, const Vector3& size) {
                CreatePart(name, lens, Mesh::Cube(), {x, y, 0}, size, frame);
            };
            bar("Frame Top", 0, 0.14f, {0.34f, 0.035f, 0.025f});
            bar("Frame Bottom", 0, -0.14f, {0.34f, 0.035f, 0.025f});
            bar("Frame Side", -0.17f, 0, {0.03f, 0.28f, 0.025f});
            bar("Frame Side", 0.17f, 0, {0.03f, 0.28f, 0.025f});
        }
        // It ends at 0.13, within the inner side bars, so the frame looks like one piece. It hangs
        // on the face and is not enlarged with the lenses.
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
