#include "engine/draw/BillboardLabel.h"
#include "engine/draw/Mesh.h"
#include "engine/math/Numbers.h"
#include "game/appearance/body/BodyBuild.h"
#include "game/appearance/body/BodyParts.h"
#include "game/look/VantrethPalette.h"

namespace Vantreth
{
SceneObject& CreateSelectionIndicator(SceneObject& figure, float radius, float worldHeight, bool hasPointer)
{
    constexpr float Thickness = 0.018f, Breadth = 0.035f;
    Material& material = VantrethPalette::Material("SelectedResidentBrackets", VantrethPalette::Gold);
    SceneObject& brackets =
        CreatePivot("Resident Selection Brackets", figure, {0, SettlerVisualRig::Fields::GroundHeight, 0});

    const float length = 0.12f + 0.06f * Clamp01(radius / 0.46f);
    const float inset = radius - 0.45f * length;
    for (const float x : {-1.0f, 1.0f})
        for (const float z : {-1.0f, 1.0f})
        {
            CreatePart("Selection Corner X", brackets, Mesh::Cube(), {x * inset, 0.018f, z * radius},
                       {length, Thickness, Breadth}, material);
            CreatePart("Selection Corner Z", brackets, Mesh::Cube(), {x * radius, 0.018f, z * inset},
                       {Breadth, Thickness, length}, material);
        }
    if (!hasPointer) return brackets;

    SceneObject& pointer = CreatePivot("Selected Resident Pointer", brackets, {0, worldHeight + 0.24f, 0});
    pointer.Add<BillboardLabel>();
    CreatePart("Pointer Left", pointer, Mesh::Cube(), {-0.045f, 0, 0}, {0.105f, 0.026f, 0.028f}, material, {0, 0, -34});
    CreatePart("Pointer Right", pointer, Mesh::Cube(), {0.045f, 0, 0}, {0.105f, 0.026f, 0.028f}, material, {0, 0, 34});
    return brackets;
}
}
