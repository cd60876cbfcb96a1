/*
 * Builds the shapes of the wooden wall, the gate, the guard tower and the spike trap from parts at
 * fixed places around the root. BuildingSystem::CreateModel calls the one that fits the kind,
 * before signs and details are added. Loops over -1 and 1 mirror a part to both sides, with the
 * sign also turning its tilt where it leans. The gate's hinges are objects without a shape of
 * their own, which AddBuildingLife later finds by name.
 */
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/models/ModelParts.h"
#include "game/world/ResourceMeshes.h"

// The models of walls, gates, towers and traps. All their timber is thick, so that nobody sees through a palisade.
namespace Vantreth
{
namespace
{
constexpr Paint Timber{"DefenseTimber", Hex("A8784F")};
constexpr Paint Planks{"DefensePlanks", Hex("8E6645"), Cover::Boards};
}

// Just the post in the middle and its cut top. It does not depend on the neighbours, so it stays
// the same whatever is built beside it.
void BuildingSystem::CreateWoodenWall(SceneObject& root)
{
    constexpr Paint cut{"DefenseCutTimber", Hex("B48658")};
    AddPart(root, "Palisade Junction Post", ModelMeshes::Log(), Timber, {0, 0.43f, 0}, {0.17f, 0.45f, 0.17f});
    AddPart(root, "Palisade Cut Cap", Mesh::Cylinder(), cut, {0, 0.885f, 0}, {0.12f, 0.012f, 0.12f});
}

void BuildingSystem::CreateWoodenGate(SceneObject& root)
{
    constexpr Paint dark{"GateDarkTimber", Hex("7B5942")};
    constexpr Paint leafTimber{"GateTimber", Hex("B07E57")};
    constexpr Paint iron{"GateIron", Hex("59615F")};

    for (const float side : {-1.0f, 1.0f})
    {
        const bool isLeft = side < 0;
        AddPart(root, isLeft ? "Left Gate Post" : "Right Gate Post", ModelMeshes::Log(), dark, {0.47f * side, 0.54f, 0},
                {0.15f, 0.56f, 0.15f});
        SceneObject& hinge = SceneObject::Create(isLeft ? "Left Gate Hinge" : "Right Gate Hinge", &root);
        // The leaf's parts hang below the hinge and are measured from it, so turning this one
        // object swings the whole leaf.
        hinge.SetLocalPosition({0.41f * side, 0, 0});
        // Points from the hinge to the middle of the gate. On the left it is 1, which puts the
        // pickets at -0.345, -0.22 and -0.095; the right leaf mirrors them.
        const float inward = -side;
        for (const float x : {0.065f, 0.19f, 0.315f})
            AddPart(hinge, "Gate Leaf Picket", ModelMeshes::Stake(), leafTimber, {x * inward, 0.42f, 0},
                    {0.115f, x == 0.19f ? 0.4f : 0.37f, 0.09f});
        for (const float y : {0.24f, 0.56f})
            AddPart(hinge, "Gate Leaf Brace", Mesh::Cube(), dark, {0.19f * inward, y, -0.055f}, {0.38f, 0.06f, 0.035f});
        for (const float y : {0.24f, 0.56f})
            AddPart(hinge, "Gate Hinge Band", Mesh::Cube(), iron, {0.07f * inward, y, -0.077f},
                    {0.15f, 0.035f, 0.014f});
    }
    // Lying on its side, so the 0.6 that would be its height runs across the gate.
    AddPart(root, "Gate Header", ModelMeshes::Log(), dark, {0, 0.97f, 0}, {0.12f, 0.6f, 0.12f}, {0, 0, 90});
}

void BuildingSystem::CreateGuardTower(SceneObject& root)
{
    constexpr Paint roof{"TowerRoof", Hex("74503F"), Cover::Shingles};
    constexpr Paint rail{"TowerRail", Hex("6F4D35")};

    for (const float x : {-0.34f, 0.34f})
        for (const float z : {-0.34f, 0.34f})
            AddPart(root, "Tower Post", ModelMeshes::Log(), Timber, {x, 0.75f, z}, {0.1f, 0.77f, 0.1f});
    // Two braces cross on each of the four sides. Shifting them by 0.012 either way keeps their
    // faces out of one plane. At 45 degrees a length of 0.95 spans about 0.67, nearly the 0.68
    // between the posts.
    for (const float side : {-1.0f, 1.0f})
        for (const float lean : {-1.0f, 1.0f})
        {
            AddPart(root, "Tower Brace", Mesh::Cube(), rail, {0, 0.55f, 0.34f * side + 0.012f * lean},
                    {0.95f, 0.05f, 0.03f}, {0, 0, 45 * lean});
            AddPart(root, "Tower Brace", Mesh::Cube(), rail, {0.34f * side + 0.012f * lean, 0.55f, 0},
                    {0.03f, 0.05f, 0.95f}, {45 * lean, 0, 0});
        }
    AddPart(root, "Guard Platform", ModelMeshes::Slab(), Planks, {0, 1.0f, 0}, {0.9f, 0.08f, 0.9f});
    for (const float side : {-1.0f, 1.0f})
    {
        AddPart(root, "Guard Parapet", ModelMeshes::Wall(), Planks, {0, 1.13f, 0.41f * side}, {0.86f, 0.2f, 0.04f});
        // Shorter than the front and rear ones, since it fits between them: their inner faces lie
        // at 0.39, and twice that is 0.78.
        AddPart(root, "Guard Parapet", ModelMeshes::Wall(), Planks, {0.41f * side, 1.13f, 0}, {0.04f, 0.2f, 0.78f});
    }
    // The ladder leans against the front.
    for (const float side : {-1.0f, 1.0f})
        AddPart(root, "Tower Ladder Rail", Mesh::Cube(), rail, {0.09f * side, 0.48f, -0.48f}, {0.03f, 1.1f, 0.03f},
                {5, 0, 0});
    for (int i = 0; i < 5; ++i)
    {
        const float up = 0.12f + 0.19f * static_cast<float>(i);
        // 0.0875 is the tangent of the rails' 5 degrees, so the rungs follow their slope. The
        // lowest, at 0.12, lies at z -0.513, and the highest, at 0.88, at -0.447.
        AddPart(root, "Tower Ladder Rung", Mesh::Cube(), rail, {0, up, -0.48f + 0.0875f * (up - 0.5f)},
                {0.16f, 0.025f, 0.025f});
    }
    AddPart(root, "Tower Roof", ModelMeshes::HipRoof(), roof, {0, 1.46f, 0}, {1.08f, 0.36f, 1.08f});
}

void BuildingSystem::CreateSpikeTrap(SceneObject& root)
{
    constexpr Paint pit{"SpikeTrapPit", Hex("5A4635")};
    AddPart(root, "Trap Pit", ResourceMeshes::AngularStone(), pit, {0, -0.01f, 0}, {1.06f, 0.14f, 1.2f});
    // Three by three stakes, each leaning 16 degrees away from the middle along the axes on which
    // it is off centre. The one in the middle stands upright, and those at the corners lean both
    // ways.
    for (const float column : {-1.0f, 0.0f, 1.0f})
        for (const float row : {-1.0f, 0.0f, 1.0f})
            AddPart(root, "Sharpened Stake", ModelMeshes::Stake(), Timber, {0.25f * column, 0.19f, 0.25f * row},
                    {0.09f, 0.26f, 0.09f}, {16 * row, 0, -16 * column});
}
}
