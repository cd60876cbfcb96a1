#include "engine/draw/Mesh.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/pick/Collider.h"
#include "game/look/VantrethPalette.h"
#include "game/look/VantrethVisualUtility.h"
#include "game/residents/SettlerAgent.h"

// A plain figure that can be seen and tapped, as long as residents have no body of their own.
namespace Vantreth
{
void SettlerAgent::CreateVisual()
{
    Object().Add<CapsuleCollider>().Set({0, 0.4f, 0}, 0.8f, 0.2f);
    VantrethVisualUtility::CreateSoftShadow(&Object(), {0, 0.01f, 0}, {0.42f, 0.36f});

    const auto add = [this](const char* name, Mesh& mesh, const Color& color, const Vector3& place,
                            const Vector3& size) {
        MeshRenderer::Create(name, &Object(), mesh, VantrethPalette::Material(name, color))
            .Object()
            .SetLocal(place, {1, 0, 0, 0}, size);
    };
    const bool isOdd = AppearanceSeed() % 2 != 0;
    add(isOdd ? "Plain Cloth Ada" : "Plain Cloth Rowan", Mesh::Capsule(),
        isOdd ? VantrethPalette::Ada : VantrethPalette::Rowan, {0, 0.28f, 0}, {0.26f, 0.28f, 0.2f});
    add("Plain Skin", Mesh::Sphere(), Hex("C68E6C"), {0, 0.66f, 0}, {0.2f, 0.23f, 0.2f});
}
}
