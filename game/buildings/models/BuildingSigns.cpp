/*
 * Gives a building its family's sign, and where its kind calls for them, foundation stones and a
 * timber frame. Small tables choose colour, place and measures by kind; the methods below turn
 * them into parts of the model. CreateCraftedBuildingIdentity calls CreateFrontierReadability,
 * which sets the stones first, and then CreateArchitecturalTrim. A new kind falls into the default
 * of most tables, so it gets a blue sign with a cross but no frame until it is given a case.
 */
#include "game/buildings/models/BuildingAmbientVisual.h"
#include "game/buildings/models/Entrances.h"
#include "game/buildings/models/ModelParts.h"
#include "game/world/ResourceMeshes.h"

// What tells a building's family and holds it together: signs, stones at the corners, steps and posts.
namespace Vantreth
{
namespace
{
Color FamilyColor(BuildingKind kind)
{
    switch (kind)
    {
    case BuildingKind::Shelter: return Hex("D5A347");
    case BuildingKind::Stockpile:
    case BuildingKind::Farm:
    case BuildingKind::LumberCamp:
    case BuildingKind::Quarry:
    case BuildingKind::Well: return Hex("66805D");
    case BuildingKind::GuardTower: return Hex("B95545");
    default: return Hex("547B86");
    }
}

// Finds the name by comparing colours, so a colour changed in FamilyColor must be changed here as
// well. Otherwise that family falls through to the blue name while it is painted in its own
// colour.
const char* FamilyKey(BuildingKind kind)
{
    const Color color = FamilyColor(kind);
    return color == Hex("D5A347")   ? "FrontierWayfinding_Gold"
           : color == Hex("66805D") ? "FrontierWayfinding_Green"
           : color == Hex("B95545") ? "FrontierWayfinding_Red"
                                    : "FrontierWayfinding_Blue";
}

// At the front left corner, beside what stands there.
Vector3 SignPlace(BuildingKind kind)
{
    switch (kind)
    {
    case BuildingKind::WoodenGate: return {-0.57f, 0, -0.13f};
    case BuildingKind::GuardTower: return {-0.5f, 0, -0.46f};
    case BuildingKind::ClanTownHall: return {-0.6f, 0, -0.58f};
    case BuildingKind::Hearth: return {-0.56f, 0, -0.5f};
    default: return {-0.49f, 0, -0.52f};
    }
}

// Half the width and depth of the floor, and where its middle lies.
struct Floor
{
    float X;
    float Z;
    // Added to z alone, for a floor that does not lie evenly around the origin. The hall's stones
    // stand at 0.02 - 0.47 = -0.45 and 0.02 + 0.47 = 0.49.
    float Middle = 0;
};

const Floor* FloorWithCorners(BuildingKind kind)
{
    // Static, so that the returned pointers stay valid after the call.
    static constexpr Floor shelter{0.43f, 0.41f}, workshop{0.43f, 0.39f}, deck{0.45f, 0.43f}, tower{0.34f, 0.34f},
        hall{0.59f, 0.47f, 0.02f}, other{0.39f, 0.37f};
    switch (kind)
    {
    case BuildingKind::Shelter: return &shelter;
    case BuildingKind::Workshop: return &workshop;
    case BuildingKind::Kitchen:
    case BuildingKind::Clinic: return &deck;
    case BuildingKind::GuardTower: return &tower;
    case BuildingKind::ClanTownHall: return &hall;
    case BuildingKind::Stockpile:
    case BuildingKind::Farm:
    case BuildingKind::LumberCamp:
    case BuildingKind::Quarry:
    case BuildingKind::Well:
    case BuildingKind::Hearth:
    case BuildingKind::Bedroll:
    case BuildingKind::DiningTable:
    case BuildingKind::ResearchTable:
    case BuildingKind::WoodenGate:
    case BuildingKind::WoodenWall:
    // No floor means no stones: CreateFoundationCorners then returns without adding a part.
    case BuildingKind::SpikeTrap: return nullptr;
    }
    return &other;
}
}

void BuildingAmbientVisual::CreateFoundationCorners(BuildingKind kind)
{
    constexpr Paint stone{"FrontierFoundationStone", Hex("7A7B73")};
    const Floor* floor = FloorWithCorners(kind);
    if (!floor) return;
    // The four stones share one mesh but are turned by -86, -70, 70 and 86 degrees, so that they
    // do not look alike.
    for (const float x : {-1.0f, 1.0f})
        for (const float z : {-1.0f, 1.0f})
            AddPart(Object(), "Foundation Corner", ResourceMeshes::AngularStone(), stone,
                    {floor->X * x, 0.07f, floor->Middle + floor->Z * z}, {0.2f, 0.21f, 0.21f},
                    {0, 8 * (x + z) + 70 * x, 0});
}

void BuildingAmbientVisual::CreateFrontierReadability(BuildingKind kind)
{
    constexpr Paint postPaint{"FrontierWayfindingPost", Hex("6B4932")};
    constexpr Paint boardPaint{"FrontierWayfindingBoard", Hex("B59368")};
    const Paint mark{FamilyKey(kind), FamilyColor(kind)};
    CreateFoundationCorners(kind);

    // The parts of the sign are measured from its own foot, so SignPlace alone decides where it
    // stands.
    SceneObject& sign = SceneObject::Create("Frontier Wayfinding Sign", &Object());
    sign.SetLocalPosition(SignPlace(kind));
    AddPart(sign, "Sign Post", Mesh::Cylinder(), postPaint, {0, 0.2f, 0.005f}, {0.035f, 0.24f, 0.035f});
    AddPart(sign, "Painted Sign Board", Mesh::Cube(), boardPaint, {0, 0.4f, -0.015f}, {0.24f, 0.16f, 0.05f}, {0, 0, 2});
    // They reach through the board, so that its back tells as much.
    const auto add = [&](const char* name, float x, float depth, const Vector2& size, float turn) {
        AddPart(sign, name, Mesh::Cube(), mark, {x, 0.4f, -0.015f}, {size, depth}, {0, 0, turn});
    };
    // The board is 0.05 deep and shares its middle with the marks, so these stand out by 0.007 on
    // either side.
    constexpr float front = 0.064f;
    switch (kind)
    {
    // The quarter-right turn makes a diamond of the square.
    case BuildingKind::GuardTower: add("Defense Mark", 0, front, {0.075f, 0.075f}, 45); break;
    case BuildingKind::Shelter:
        add("Shelter Mark", -0.036f, front, {0.1f, 0.028f}, 32);
        // The two strokes lean against each other like a gable. The second is deeper by 0.002,
        // which keeps their faces out of one plane where they cross and so from flickering.
        add("Shelter Mark", 0.036f, front + 0.002f, {0.1f, 0.028f}, -32);
        break;
    case BuildingKind::Stockpile:
    case BuildingKind::Farm:
    case BuildingKind::LumberCamp:
    case BuildingKind::Quarry:
    case BuildingKind::Well:
        for (const float x : {-0.035f, 0.035f}) add("Resource Mark", x, front, {0.035f, 0.12f}, 0);
        break;
    default:
        add("Service Mark Vertical", 0, front, {0.035f, 0.12f}, 0);
        // Lies across the upright bar to form a cross, and is deeper for the same reason as the
        // second stroke of the shelter's mark.
        add("Service Mark Horizontal", 0, front + 0.002f, {0.12f, 0.035f}, 0);
    }
}

// Step, corner posts and a beam across the front.
void BuildingAmbientVisual::CreateArchitecturalTrim(BuildingKind kind)
{
    struct Frame
    {
        // Measured to the middle of the posts, not to their outer faces.
        float HalfWidth;
        float FrontZ;
        float RearZ;
        float Below;
        float Above;
    };
    Frame frame{};
    switch (kind)
    {
    case BuildingKind::Shelter: frame = {0.415f, -0.395f, 0.395f, 0.12f, 0.72f}; break;
    case BuildingKind::Workshop: frame = {0.435f, -0.395f, 0.395f, 0.1f, 0.74f}; break;
    case BuildingKind::Kitchen: frame = {0.425f, -0.155f, 0.435f, 0.1f, 0.68f}; break;
    case BuildingKind::Clinic: frame = {0.415f, -0.265f, 0.425f, 0.1f, 0.71f}; break;
    // Kinds without a frame of their own get no step either.
    default: return;
    }
    constexpr Paint stone{"BuildingFacadeStone", Hex("7C807A")};
    constexpr Paint timber{"BuildingFacadeTimber", Hex("6D4C34")};
    const Entrance entrance = EntranceOf(kind);
    // The step reaches from 0.015 inside the entrance's edge to 0.155 before it, so no gap opens
    // between them.
    AddPart(Object(), "Front Step", Mesh::Cube(), stone, {entrance.X, 0.025f, entrance.EdgeZ - 0.07f},
            {0.42f, 0.11f, 0.17f});
    // The cube is placed by its middle: for the shelter, 0.12 and 0.72 give a post 0.6 high around
    // 0.42.
    const float middle = (frame.Below + frame.Above) / 2, height = frame.Above - frame.Below;
    for (const float side : {-1.0f, 1.0f})
    {
        AddPart(Object(), "Front Corner Post", Mesh::Cube(), timber, {frame.HalfWidth * side, middle, frame.FrontZ},
                {0.06f, height, 0.06f});
        AddPart(Object(), "Rear Corner Post", Mesh::Cube(), timber, {frame.HalfWidth * side, middle, frame.RearZ},
                {0.06f, height, 0.06f});
    }
    // The beam's underside lies 0.0125 below the top of the posts, so it rests in them without a
    // gap. Moving it out by 0.005 brings its face 0.0025 before theirs, so the two do not flicker.
    AddPart(Object(), "Front Cross Beam", Mesh::Cube(), timber, {0, frame.Above + 0.015f, frame.FrontZ - 0.005f},
            {frame.HalfWidth * 2 + 0.02f, 0.055f, 0.055f});
    AddPart(Object(), "Rear Cross Beam", Mesh::Cube(), timber, {0, frame.Above + 0.015f, frame.RearZ + 0.005f},
            {frame.HalfWidth * 2 + 0.02f, 0.055f, 0.055f});
}
}
