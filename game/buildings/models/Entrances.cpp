#include "game/buildings/models/Entrances.h"

#include "engine/math/Rotation.h"
#include "game/buildings/BuildingSystem.h"

namespace Vantreth
{
Entrance EntranceOf(BuildingKind kind)
{
    switch (kind)
    {
    case BuildingKind::Shelter: return {-0.1f, -0.39f, -0.44f, 0.15f};
    case BuildingKind::LumberCamp: return {0.2f, -0.4f, -0.45f, 0.1f};
    case BuildingKind::Workshop: return {-0.2f, -0.39f, -0.41f, 0.12f};
    case BuildingKind::Kitchen: return {0.0f, -0.19f, -0.45f, 0.11f};
    case BuildingKind::Clinic: return {-0.2f, -0.26f, -0.45f, 0.11f};
    case BuildingKind::ClanTownHall: return {0, -0.37f, -0.48f, 0.15f};
    default: return {0, -0.4f, -0.45f, 0.1f};
    }
}

void BuildingSystem::CreateEntranceThreshold(SceneObject& root, BuildingKind kind)
{
    constexpr Paint board{"BuildingEntranceThreshold", Hex("86714F")};
    constexpr Paint edge{"BuildingEntranceThresholdEdge", Hex("5A4D3D")};
    const Entrance entrance = EntranceOf(kind);
    const float z = entrance.EdgeZ + 0.045f;
    AddPart(root, "Entrance Threshold", Mesh::Cube(), board, {entrance.X, entrance.FloorY, z}, {0.34f, 0.03f, 0.12f});
    AddPart(root, "Entrance Threshold Edge", Mesh::Cube(), edge, {entrance.X, entrance.FloorY - 0.01f, z - 0.065f},
            {0.38f, 0.04f, 0.035f});
}

MeshRenderer& AddDoor(SceneObject& parent, const char* name, const Paint& boards, const Vector3& middle,
                      const Vector3& size)
{
    return AddPart(parent, name, ModelMeshes::SmallSlab(), boards, middle, {size.y, size.z, size.x}, {0, -90, 90});
}

void AddWallWindow(SceneObject& root, const char* name, const Vector3& middle, const Vector2& size, float degrees,
                   const Paint& timber)
{
    const Vector3 turn(0, degrees, 0), out = FromEuler(turn) * Vector3(0, 0, -1);
    AddPart(root, "Wall Opening Trim", Mesh::Cube(), timber, middle, {size.x + 0.06f, size.y + 0.06f, 0.035f}, turn);
    AddPart(root, name, Mesh::Cube(), DayWindow, middle + out * 0.012f, {size.x, size.y, 0.025f}, turn);
    AddPart(root, "Wall Opening Mullion", Mesh::Cube(), timber, middle + out * 0.015f, {0.018f, size.y - 0.01f, 0.028f},
            turn);
}
}
