#include "engine/math/Rotation.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/models/Entrances.h"
#include "game/buildings/models/ModelParts.h"

// The models of what people live and meet in.
namespace Vantreth
{
namespace
{
constexpr float RoofPitch = 24;
}

void BuildingSystem::CreateGabledRoof(SceneObject& root, const std::string& prefix, float centerY, float width,
                                      float depth, const Paint& paint, float centerZ)
{
    const Vector3 size(0.57f * width, 0.1f, depth);
    AddSlope(root, prefix + " Roof Left", paint, {-0.22f * width, centerY, centerZ}, size, RoofPitch, 0);
    AddSlope(root, prefix + " Roof Right", paint, {0.22f * width, centerY, centerZ}, size, RoofPitch, 180);
}

void BuildingSystem::CreateShelterWallShell(SceneObject& root, const Paint& paint)
{
    AddPart(root, "Continuous Timber Walls", ModelMeshes::ShelterWalls(), paint, {0, 0, 0}, {1, 1, 1});
}

void BuildingSystem::CreateShelter(SceneObject& root)
{
    constexpr Paint stone{"ShelterFoundation", Hex("7B786E")};
    constexpr Paint walls{"ShelterWalls", Hex("BC8D62"), Cover::Boards};
    constexpr Paint roof{"ShelterRoof", Hex("8A5444"), Cover::Shingles};
    constexpr Paint roofEdge{"ShelterRoofEdge", Hex("5B3C32")};
    constexpr Paint timber{"ShelterFacadeTimber", Hex("62442F")};
    constexpr Paint door{"ShelterDoor", Hex("5A3F2E"), Cover::Boards};
    constexpr Paint iron{"ShelterDoorIron", Hex("B69A69")};
    constexpr Paint dark{"ShelterDoorway", Hex("241B16")};
    const Entrance entrance = EntranceOf(BuildingKind::Shelter);

    AddPart(root, "Stone Foundation", ModelMeshes::StonePlinth(), stone, {0, 0.05f, 0}, {0.9f, 0.2f, 0.86f});
    CreateShelterWallShell(root, walls);
    for (const float side : {-1.0f, 1.0f})
        AddSlope(root, side < 0 ? "Roof Left" : "Roof Right", roof, {0.23f * side, 0.87f, 0}, {0.57f, 0.11f, 0.98f}, 25,
                 side < 0 ? 0 : 180);
    AddPart(root, "Roof Ridge Cap", Mesh::Cube(), roofEdge, {0, 1.035f, 0}, {0.085f, 0.075f, 1.02f});

    // Two beds, seen while the house is open above a sleeper.
    constexpr Paint floor{"ShelterFloor", Hex("7A5C43"), Cover::Boards};
    constexpr Paint straw{"ShelterBedStraw", Hex("AE9468")};
    constexpr Paint blankets[] = {{"ShelterBlanketBlue", Hex("4F7177")}, {"ShelterBlanketRed", Hex("8C5145")}};
    AddPart(root, "Shelter Floor", ModelMeshes::Slab(), floor, {0, 0.15f, 0}, {0.8f, 0.02f, 0.76f}, {0, 90, 0});
    for (const float side : {-1.0f, 1.0f})
    {
        AddPart(root, "Shelter Bed", Mesh::Cube(), straw, {0.17f * side, 0.175f, 0.03f}, {0.27f, 0.05f, 0.64f});
        AddPart(root, "Shelter Bed Blanket", Mesh::Cube(), blankets[side > 0], {0.17f * side, 0.18f, 0.14f},
                {0.29f, 0.055f, 0.4f});
    }

    // The door swings inwards, and behind it the house is dark.
    const float height = 0.47f, middle = entrance.FloorY + height / 2;
    AddPart(root, "Doorway Wall", Mesh::Cube(), dark, {entrance.X, middle, -0.391f}, {0.25f, height, 0.008f});
    SceneObject& hinge = SceneObject::Create("Shelter Door Hinge", &root);
    hinge.SetLocalPosition({entrance.X - 0.145f, middle, -0.411f});
    AddDoor(hinge, "Door", door, {0.145f, 0, 0}, {0.25f, height, 0.03f});
    AddPart(hinge, "Door Latch", Mesh::Sphere(), iron, {0.235f, 0, -0.022f}, {0.03f, 0.03f, 0.03f});
    for (const float side : {-1.0f, 1.0f})
        AddPart(root, "Door Frame Side", Mesh::Cube(), timber, {entrance.X + 0.143f * side, middle, -0.41f},
                {0.036f, height + 0.02f, 0.05f});
    AddPart(root, "Door Frame Header", Mesh::Cube(), timber, {entrance.X, middle + height / 2 + 0.02f, -0.412f},
            {0.34f, 0.045f, 0.06f});

    const Vector3 window(0.235f, 0.45f, -0.4f);
    AddPart(root, "Wall Opening Trim", Mesh::Cube(), timber, window, {0.25f, 0.26f, 0.03f});
    // The frame has the colour of the pane, by day and at night, and stands on its sill also while the house is open.
    AddPart(root, "Window", Mesh::Cube(), DayWindow, window + Vector3(0, 0, -0.008f), {0.16f, 0.17f, 0.02f});
    for (const float side : {-1.0f, 1.0f})
    {
        AddPart(root, "Window Frame Side", Mesh::Cube(), DayWindow, window + Vector3(0.09f * side, 0, -0.01f),
                {0.02f, 0.2f, 0.035f});
        AddPart(root, "Window Frame Rail", Mesh::Cube(), DayWindow, window + Vector3(0, 0.0925f * side, -0.01f),
                {0.16f, 0.018f, 0.03f});
    }
    AddPart(root, "Window Mullion", Mesh::Cube(), DayWindow, window + Vector3(0, 0, -0.01f), {0.016f, 0.168f, 0.03f});
    AddPart(root, "Window Sill", Mesh::Cube(), DayWindow, window + Vector3(0, -0.117f, -0.03f), {0.27f, 0.04f, 0.07f});
    for (const float side : {-1.0f, 1.0f})
        AddWallWindow(root, "Wall Window", {0.41f * side, 0.47f, 0.04f}, {0.2f, 0.2f}, side < 0 ? 90 : 270, timber);
    AddWallWindow(root, "Wall Window", {-0.14f, 0.47f, 0.39f}, {0.2f, 0.2f}, 180, timber);

    AddPart(root, "Chimney", ModelMeshes::StoneStack(), stone, {-0.21f, 1.0f, 0.2f}, {0.18f, 0.44f, 0.18f});
    AddPart(root, "Chimney Cap", Mesh::Cube(), stone, {-0.21f, 1.23f, 0.2f}, {0.2f, 0.035f, 0.2f});
    AddPart(root, "Chimney Flue", Mesh::Cube(), dark, {-0.21f, 1.247f, 0.2f}, {0.12f, 0.012f, 0.12f});
}

void BuildingSystem::CreateClanTownHall(SceneObject& root)
{
    constexpr Paint stone{"ClanHallFoundation", Hex("7C7B70")};
    constexpr Paint walls{"ClanHallWalls", Hex("CBAF86"), Cover::Boards};
    constexpr Paint step{"BuildingFacadeStone", Hex("7C807A")};
    constexpr Paint timber{"ClanHallTimber", Hex("563D2C")};
    constexpr Paint door{"ClanHallDoor", Hex("6B4A34"), Cover::Boards};
    constexpr Paint roof{"ClanHallRoof", Hex("4C7A70"), Cover::Shingles};
    constexpr Paint ridge{"ClanHallRoofEdge", Hex("3B5F57")};
    constexpr Paint cloth{"ClanHallBanner", Hex("D6AE43")};
    constexpr Paint paper{"ClanHallNotice", Hex("C9BE9F")};

    AddPart(root, "Raised Stone Foundation", ModelMeshes::StonePlinth(), stone, {0, 0.05f, 0.03f}, {1.2f, 0.2f, 0.96f});
    AddBody(root, "Meeting Hall", "Meeting Hall Walls", walls, {0, 0.56f, 0.04f}, {1.08f, 0.84f, 0.82f});
    AddPart(root, "Clan Hall Gable Wall", ModelMeshes::Gable(), walls, {0, 0.975f, 0.04f}, {1.08f, 0.24f, 0.82f});
    CreateGabledRoof(root, "Clan Hall", 1.15f, 1.18f, 1.02f, roof, 0.04f);
    AddPart(root, "Clan Hall Roof Ridge", Mesh::Cube(), ridge, {0, 1.31f, 0.04f}, {0.1f, 0.075f, 1.06f});

    for (const float side : {-1.0f, 1.0f})
    {
        AddPart(root, "Front Timber Post", Mesh::Cylinder(), timber, {0.54f * side, 0.56f, -0.37f},
                {0.075f, 0.42f, 0.075f});
        AddPart(root, "Rear Timber Post", Mesh::Cylinder(), timber, {0.54f * side, 0.56f, 0.45f},
                {0.075f, 0.42f, 0.075f});
        AddWallWindow(root, "Tall Hall Window", {0.33f * side, 0.58f, -0.37f}, {0.18f, 0.32f}, 0, timber);
        AddWallWindow(root, "Rear Hall Window", {0.26f * side, 0.58f, 0.45f}, {0.18f, 0.32f}, 180, timber);
        for (const float z : {-0.15f, 0.23f})
            AddWallWindow(root, "Side Hall Window", {0.54f * side, 0.58f, z}, {0.16f, 0.3f}, side < 0 ? 90 : 270,
                          timber);
    }

    const Entrance entrance = EntranceOf(BuildingKind::ClanTownHall);
    const float middle = entrance.FloorY + 0.285f;
    AddDoor(root, "Town Hall Door", door, {entrance.X, middle, -0.38f}, {0.28f, 0.57f, 0.035f});
    AddPart(root, "Town Hall Step", Mesh::Cube(), step, {entrance.X, 0.03f, entrance.EdgeZ - 0.05f},
            {0.5f, 0.11f, 0.16f});
    AddPart(root, "Town Hall Door Frame", Mesh::Cube(), timber, {entrance.X, middle + 0.01f, -0.375f},
            {0.36f, 0.62f, 0.03f});

    // The beacon: a small tower on the ridge, lit at night, with the banner above it.
    constexpr Vector3 beacon(0, 1.38f, 0.04f);
    AddPart(root, "Roof Beacon Base", Mesh::Cube(), timber, beacon, {0.28f, 0.2f, 0.28f});
    AddPart(root, "Roof Beacon Window", Mesh::Cube(), DayWindow, beacon + Vector3(0, 0.18f, 0), {0.2f, 0.2f, 0.2f});
    for (const float x : {-0.11f, 0.11f})
        for (const float z : {-0.11f, 0.11f})
            AddPart(root, "Roof Beacon Post", Mesh::Cube(), timber, beacon + Vector3(x, 0.18f, z),
                    {0.04f, 0.21f, 0.04f});
    for (const float side : {-1.0f, 1.0f})
        AddPart(root, "Roof Beacon Top", ModelMeshes::SmallSlab(), roof, beacon + Vector3(0.085f * side, 0.33f, 0),
                {0.23f, 0.035f, 0.36f}, {0, side < 0 ? 0.0f : 180.0f, 32});
    // It carries the roof, from the floor up.
    AddPart(root, "Beacon Mast", Mesh::Cylinder(), timber, {0, 1.15f, 0.04f}, {0.035f, 1.01f, 0.035f});
    AddPart(root, "Clan Banner", Mesh::Cube(), cloth, {0.135f, 2.06f, 0.04f}, {0.25f, 0.17f, 0.02f});

    SceneObject& board = SceneObject::Create("Clan Notice Board", &root);
    board.SetLocal({0.56f, 0, -0.55f}, FromEuler(0, -20, 0), {0.85f, 0.95f, 1});
    AddPart(board, "Notice Board Panel", Mesh::Cube(), timber, {0, 0.36f, 0}, {0.3f, 0.24f, 0.04f});
    AddPart(board, "Notice Sheet", Mesh::Cube(), paper, {-0.055f, 0.37f, -0.022f}, {0.11f, 0.15f, 0.01f}, {0, 0, 4});
    AddPart(board, "Notice Sheet", Mesh::Cube(), paper, {0.07f, 0.35f, -0.022f}, {0.09f, 0.12f, 0.01f}, {0, 0, -5});
    for (const float side : {-1.0f, 1.0f})
        AddPart(board, "Notice Board Post", Mesh::Cube(), timber, {0.15f * side, 0.24f, 0}, {0.035f, 0.52f, 0.035f});
}
}
