/*
 * Turns a mesh, a paint and a place into a renderer below a parent object. AddBody and AddSlope
 * both go through AddPart, which fetches the paint's material and asks DepthBelow how far the part
 * must reach into the ground.
 */
#include "game/buildings/models/ModelParts.h"

#include "engine/math/Rotation.h"
#include "game/buildings/models/BuildingPatterns.h"

#include <algorithm>

namespace Vantreth
{
namespace
{
const Engine::Texture* PictureOf(Cover cover)
{
    switch (cover)
    {
    case Cover::Plain: return nullptr;
    case Cover::Shingles: return &BuildingPatterns::Shingles();
    case Cover::Boards: return &BuildingPatterns::Boards();
    case Cover::Canvas: return &BuildingPatterns::Canvas();
    }
    return nullptr;
}

// By how much a part must grow downwards to reach the bottom of every hollow.
float DepthBelow(const SceneObject& parent, const Engine::Mesh& mesh, const Vector3& position, const Vector3& scale,
                 const Vector3& degrees)
{
    constexpr float deepestHollow = -0.05f, highestHill = 0.045f;
    // Tilted parts and those of a raised parent keep their size. The parent's height is read here,
    // so it must be set before parts are added.
    if (parent.LocalPosition().y != 0 || degrees.x != 0 || degrees.z != 0) return 0;
    const float bottom = position.y + mesh.Bounds().Least.y * scale.y;
    // A bottom at 0 gives 0.05, one at 0.04 gives 0.09, and one already below -0.05 gives 0.
    return bottom < highestHill ? std::max(bottom - deepestHollow, 0.0f) : 0;
}
}

Engine::Material& MaterialOf(const Paint& paint)
{
    // Paints with the same key share this material, so the cover set last counts for all of them.
    Engine::Material& material = VantrethPalette::Material(paint.Key, paint.Color);
    material.SetFloat("_VertexColorStrength", 1);
    material.SetTexture(PictureOf(paint.Cover));
    return material;
}

MeshRenderer& AddPart(SceneObject& parent, std::string_view name, Engine::Mesh& mesh, const Paint& paint,
                      const Vector3& position, const Vector3& scale, const Vector3& degrees)
{
    MeshRenderer& part = MeshRenderer::Create(name, &parent, mesh, MaterialOf(paint));
    const float deeper = DepthBelow(parent, mesh, position, scale, degrees);
    const float height = mesh.Bounds().Greatest.y - mesh.Bounds().Least.y;
    // The top stays in place and the bottom sinks by deeper: a unit cube at y = 0.5 with scale 1
    // and deeper 0.05 moves to 0.475 with scale 1.05, and so reaches from -0.05 to 1. The mesh
    // needs some height, as both terms divide by it.
    part.Object().SetLocal(position - Vector3(0, deeper * mesh.Bounds().Greatest.y / height, 0), FromEuler(degrees),
                           scale + Vector3(0, deeper / height, 0));
    return part;
}

void AddBody(SceneObject& parent, std::string_view name, std::string_view wallName, const Paint& paint,
             const Vector3& position, const Vector3& scale)
{
    AddPart(SceneObject::Create(name, &parent), wallName, ModelMeshes::Wall(), paint, position, scale);
}

MeshRenderer& AddSlope(SceneObject& parent, std::string_view name, const Paint& paint, const Vector3& position,
                       const Vector3& size, float pitch, float turn)
{
    return AddPart(parent, name, ModelMeshes::Slab(), paint, position, size, {0, turn, pitch});
}
}
