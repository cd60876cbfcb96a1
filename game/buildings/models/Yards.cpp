#include "engine/math/Numbers.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/models/ModelParts.h"
#include "game/world/ResourceMeshes.h"

#include <cmath>

// The models of what lies open to the sky: stores, fields, water and fire; and the furniture of roofed rooms.
namespace Vantreth
{
namespace
{
Vector3 OnCircle(float degrees, float radius, float y)
{
    const float angle = glm::radians(degrees);
    return {radius * std::sin(angle), y, radius * std::cos(angle)};
}
}

void BuildingSystem::CreateStockpile(SceneObject& root)
{
    constexpr Paint platform{"StockpilePlatform", Hex("8A6447"), Cover::Boards};
    constexpr Paint edge{"StockpileDeckEdge", Hex("5B4333")};
    constexpr Paint log{"StockpileCornerLog", Hex("B78A5C")};

    AddPart(root, "Platform", Mesh::Cube(), edge, {0, 0.03f, 0}, {0.9f, 0.14f, 0.9f});
    AddPart(root, "Deck Plank", ModelMeshes::Slab(), platform, {0, 0.11f, 0}, {0.88f, 0.05f, 0.88f}, {0, 90, 0});
    for (const float side : {-1.0f, 1.0f})
    {
        AddPart(root, "Deck Edge", Mesh::Cube(), edge, {0.45f * side, 0.09f, 0}, {0.06f, 0.15f, 0.96f});
        AddPart(root, "Deck Edge", Mesh::Cube(), edge, {0, 0.085f, 0.45f * side}, {0.86f, 0.14f, 0.06f});
        for (const float x : {-0.45f, 0.45f})
            AddPart(root, "Corner Log", ModelMeshes::Log(), log, {x, 0.13f, 0.45f * side}, {0.11f, 0.15f, 0.11f});
    }
}

void BuildingSystem::CreateFarm(SceneObject& root)
{
    constexpr Paint soil{"FarmSoil", Hex("806447")};
    constexpr Paint row{"FarmRow", Hex("6A4E3A")};
    constexpr Paint crop{"Crop", VantrethPalette::Fertile};
    constexpr Paint fence{"FarmBorder", Hex("8C6A48")};

    AddPart(root, "Soil", Mesh::Cube(), soil, {0, 0, 0}, {0.92f, 0.12f, 0.92f});
    for (const float side : {-1.0f, 1.0f})
    {
        AddPart(root, "Border Log", ModelMeshes::Log(), fence, {0.46f * side, 0.025f, 0}, {0.08f, 0.48f, 0.15f},
                {90, 0, 0});
        AddPart(root, "Border Log", ModelMeshes::Log(), fence, {0, 0.02f, 0.46f * side}, {0.15f, 0.43f, 0.08f},
                {0, 0, 90});
    }
    for (const float z : {-0.27f, 0.0f, 0.27f})
    {
        AddPart(root, "Raised Row", Mesh::Cylinder(), row, {0, 0.035f, z}, {0.18f, 0.4f, 0.17f}, {0, 0, 90});
        for (int i = -2; i <= 2; ++i)
            AddPart(root, "Crop", ModelMeshes::Crop(), crop, {0.17f * static_cast<float>(i), 0.11f, z},
                    {0.27f, 0.3f, 0.27f}, {0, 37 * static_cast<float>(i) + 200 * z, 0});
    }
}

void BuildingSystem::CreateWell(SceneObject& root)
{
    constexpr Paint stone{"WellStone", Hex("83867E")};
    constexpr Paint opening{"WellOpening", Hex("273532")};
    constexpr Paint water{"WellWater", Hex("3E7C90")};
    constexpr Paint timber{"WellTimber", Hex("80593D")};
    constexpr Paint rope{"WellRope", Hex("C0A273")};
    constexpr Paint iron{"WellIron", Hex("59615F")};

    AddPart(root, "Stone Well", ModelMeshes::StoneRing(), stone, {0, 0.2f, 0}, {0.74f, 0.48f, 0.74f});
    AddPart(root, "Dark Opening", Mesh::Cylinder(), opening, {0, 0.33f, 0}, {0.56f, 0.02f, 0.56f});
    AddPart(root, "Fresh Water", Mesh::Cylinder(), water, {0, 0.36f, 0}, {0.52f, 0.01f, 0.52f});
    for (const float side : {-1.0f, 1.0f})
    {
        AddPart(root, side < 0 ? "Left Well Post" : "Right Well Post", Mesh::Cube(), timber, {0.41f * side, 0.62f, 0},
                {0.08f, 1.28f, 0.09f});
        AddPart(root, "Well Brace", Mesh::Cube(), timber, {0.32f * side, 1.13f, 0}, {0.22f, 0.045f, 0.05f},
                {0, 0, -45 * side});
    }
    AddPart(root, "Well Crossbeam", Mesh::Cube(), timber, {0, 1.27f, 0}, {0.98f, 0.09f, 0.11f});
    AddPart(root, "Pulley", Mesh::Cylinder(), timber, {0, 1.15f, 0}, {0.17f, 0.035f, 0.17f}, {0, 0, 90});
    AddPart(root, "Bucket Rope", Mesh::Cylinder(), rope, {0, 0.93f, -0.08f}, {0.022f, 0.2f, 0.022f});
    AddPart(root, "Bucket", Mesh::Cylinder(), timber, {0, 0.66f, -0.08f}, {0.17f, 0.08f, 0.17f});
    AddPart(root, "Bucket Band", Mesh::Cylinder(), iron, {0, 0.7f, -0.08f}, {0.18f, 0.012f, 0.18f});
}

void BuildingSystem::CreateHearth(SceneObject& root)
{
    constexpr Paint ash{"HearthAsh", Hex("3A3B37")};
    constexpr Paint stone{"HearthStone", Hex("8B8981")};
    constexpr Paint wood{"HearthLog", Hex("B98855")};
    constexpr Paint ember{"HearthEmber", Hex("E56C32")};

    AddPart(root, "Ash Bed", ResourceMeshes::AngularStone(), ash, {0, -0.01f, 0}, {0.8f, 0.14f, 0.92f});
    for (int i = 0; i < 8; ++i)
    {
        const auto number = static_cast<float>(i);
        AddPart(root, "Hearth Ring Stone", ResourceMeshes::AngularStone(), stone, OnCircle(45 * number, 0.37f, 0.07f),
                {0.22f + 0.02f * static_cast<float>(i % 3), 0.16f + 0.03f * static_cast<float>(i % 2), 0.2f},
                {0, 45 * number + 7 * static_cast<float>(i % 3), 0});
    }
    for (int i = 0; i < 3; ++i)
        AddPart(root, "Split Firewood", ModelMeshes::Log(), wood, {0, 0.1f + 0.03f * static_cast<float>(i), 0},
                {0.075f, 0.25f, 0.075f}, {90, 60 * static_cast<float>(i) + 12, 0});
    for (int i = 0; i < 5; ++i)
        AddPart(root, "Glowing Ember", Mesh::Sphere(), ember, OnCircle(72 * static_cast<float>(i) + 20, 0.14f, 0.06f),
                {0.06f, 0.035f, 0.06f});
}

void BuildingSystem::CreateBedroll(SceneObject& root)
{
    constexpr Paint frame{"BedrollFrame", Hex("755440")};
    constexpr Paint mattress{"BedrollMattress", Hex("A38B67")};
    constexpr Paint blanket{"BedrollBlanket", Hex("4F7B80"), Cover::Canvas};
    constexpr Paint roll{"BedrollSpareBlanket", Hex("466E73")};
    constexpr Paint hem{"BedrollBlanketHem", Hex("B08F4E")};
    constexpr Paint pillow{"BedrollPillow", Hex("B9AC8E")};

    AddPart(root, "Low Timber Frame", Mesh::Cube(), frame, {0, 0.03f, 0}, {0.66f, 0.1f, 0.92f});
    for (const float x : {-0.31f, 0.31f})
        for (const float z : {-0.44f, 0.44f})
            AddPart(root, "Bed Post", Mesh::Cube(), frame, {x, z < 0 ? 0.13f : 0.1f, z},
                    {0.07f, z < 0 ? 0.3f : 0.22f, 0.07f});
    AddPart(root, "Bed Headboard", Mesh::Cube(), frame, {0, 0.17f, -0.44f}, {0.56f, 0.14f, 0.035f});
    AddPart(root, "Stuffed Mattress", Mesh::Cube(), mattress, {0, 0.125f, 0}, {0.58f, 0.1f, 0.83f});
    AddPart(root, "Folded Blanket", ModelMeshes::Slab(), blanket, {0, 0.165f, 0.13f}, {0.61f, 0.08f, 0.56f});
    AddPart(root, "Folded Blanket Hem", Mesh::Cube(), hem, {0, 0.17f, -0.17f}, {0.615f, 0.085f, 0.07f});
    AddPart(root, "Rolled Spare Blanket", Mesh::Cylinder(), roll, {0, 0.245f, 0.33f}, {0.12f, 0.24f, 0.12f},
            {0, 0, 90});
    AddPart(root, "Pillow", Mesh::Sphere(), pillow, {0, 0.19f, -0.3f}, {0.42f, 0.11f, 0.2f});
}

void BuildingSystem::CreateDiningTable(SceneObject& root)
{
    constexpr Paint timber{"DiningTimber", Hex("926747"), Cover::Boards};
    constexpr Paint bench{"DiningBenchTimber", Hex("6F4E36")};
    constexpr Paint dark{"DiningDarkTimber", Hex("5A3F30")};
    constexpr Paint ceramic{"DiningCeramic", Hex("B5A880")};
    constexpr Paint meal{"DiningMeal", Hex("A87345")};
    constexpr Paint candle{"DiningCandle", Hex("E9C06B")};
    constexpr Paint bread{"DiningBread", Hex("C08A4E")};

    AddPart(root, "Table Top", ModelMeshes::Slab(), timber, {0, 0.52f, 0}, {0.84f, 0.07f, 0.48f});
    for (const float side : {-1.0f, 1.0f})
    {
        AddPart(root, "Bench Seat", Mesh::Cube(), bench, {0, 0.3f, 0.39f * side}, {0.76f, 0.055f, 0.17f});
        for (const float x : {-0.32f, 0.32f})
        {
            AddPart(root, "Table Leg", Mesh::Cube(), dark, {x, 0.24f, 0.16f * side}, {0.075f, 0.52f, 0.075f});
            AddPart(root, "Bench Leg", Mesh::Cube(), dark, {x * 0.9f, 0.13f, 0.39f * side}, {0.06f, 0.3f, 0.12f});
        }
        AddPart(root, "Meal Bowl", Mesh::Cylinder(), ceramic, {0.22f * side, 0.575f, 0.08f * side},
                {0.13f, 0.025f, 0.13f});
        AddPart(root, "Served Meal", Mesh::Sphere(), meal, {0.22f * side, 0.598f, 0.08f * side}, {0.1f, 0.03f, 0.1f});
    }
    AddPart(root, "Bread Loaf", Mesh::Sphere(), bread, {0.09f, 0.585f, -0.12f}, {0.17f, 0.09f, 0.09f}, {0, 24, 0});
    AddPart(root, "Center Candle", Mesh::Cylinder(), candle, {-0.04f, 0.62f, 0.03f}, {0.04f, 0.07f, 0.04f});
}
}
