#pragma once

#include "engine/draw/Material.h"
#include "game/appearance/SettlerLook.h"
#include "game/appearance/SettlerVisualFields.h"

// How a figure is put together. Configure calls BuildModel, which calls the others; each sets the fields of what it
// makes.
namespace Vantreth
{
struct BodyMaterials
{
    explicit BodyMaterials(const SettlerLook& look);

    Material &Skin, &Hair, &Shirt, &Jacket, &Trousers, &Boots, &EyeWhite, &Iris, &Pupil, &EyeDefinition, &Mouth,
        &Accent;
};

// Heights of the model that clothes and loads are placed by.
struct BodyFrame
{
    explicit BodyFrame(const SettlerLook& look);

    float Hip, Shoulder;
    // The middle of the head.
    float Head;
};

void BuildModel(SceneObject& figure, SettlerVisualRig::Fields& fields, const SettlerLook& look);

// Lengths under a face are those of the head, which spans -1..1.
void BuildFace(SettlerVisualRig::Fields& fields, SceneObject& face, const SettlerLook& look,
               const BodyMaterials& materials);
// The head turns what hangs on the pivot; the cap lies on the head itself.
void BuildHair(SceneObject& pivot, SceneObject& head, const SettlerLook& look, Material& hair);
void BuildReadableIdentityAccent(SceneObject& model, const SettlerLook& look, const BodyFrame& frame, Material& accent);
void BuildAccessory(SceneObject& model, const SettlerLook& look, const BodyFrame& frame, Material& accent,
                    Material& leather);
// For what is carried on the back: two loops around the shoulders, from their middle. The size is that of the torso.
void CreateShoulderStraps(SceneObject& parent, const Vector3& position, const Vector3& torso, Material& material);
// Four corners on the ground. Figures without a resident also get a pointer above the head.
SceneObject& CreateSelectionIndicator(SceneObject& figure, float radius, float worldHeight, bool hasPointer);
}
