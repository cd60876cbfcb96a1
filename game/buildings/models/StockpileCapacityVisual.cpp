/*
 * Turns a stockpile's level and stores into parts that are shown or hidden. Configure builds the
 * tiers and the goods groups once, below the Completed Model; from then on Refresh, run from
 * OnUpdate about every 0.55 seconds, only switches them. The last shown tier count and contents
 * mask are kept, so nothing is touched while they stay the same. The mask tells which goods are
 * there, not how much.
 */
#include "game/buildings/models/StockpileCapacityVisual.h"

#include "engine/core/Time.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/buildings/models/ModelParts.h"
#include "game/save/BuildingSaveData.h"
#include "game/world/ResourceMeshes.h"

#include <algorithm>

namespace Vantreth
{
namespace
{
constexpr double RefreshSeconds = 0.55;
constexpr int HighestLevel = 5;
// On which all goods lie.
constexpr float Deck = 0.135f;

constexpr Paint Rope{"StockpileRope", Hex("C9AD7E")};
}

// Levels outside 1 to 5 are pulled into the range first: level 0 or 1 gives 0 tiers, 3 gives 2,
// and 9 gives 4, so the count can't exceed the size of capacityTiers.
int StockpileCapacityVisual::VisibleCapacityTierCount(int level) { return std::clamp(level, 1, HighestLevel) - 1; }

int StockpileCapacityVisual::StoredContentMask(const BuildingSaveData& stockpile)
{
    if (stockpile.Kind != BuildingKind::Stockpile) return 0;
    // Ore and iron share one bit. Wood, food and ore together give 1 + 4 + 8 = 13.
    return (stockpile.StoredWood > 0 ? WoodContentBit : 0) | (stockpile.StoredStone > 0 ? StoneContentBit : 0) |
           (stockpile.StoredFood > 0 ? FoodContentBit : 0) |
           (stockpile.StoredIronOre > 0 || stockpile.StoredIron > 0 ? MetalContentBit : 0) |
           (stockpile.StoredWater > 0 ? WaterContentBit : 0);
}

void StockpileCapacityVisual::Configure(PlacedBuilding& owner)
{
    building = &owner;
    SceneObject* model = Object().Child("Completed Model");
    // Without the finished model there is nothing to hang the parts on, so updates are switched
    // off.
    if (!model) return SetUpdating(false);
    CreateCapacityTiers(*model);
    CreateContentGroups(*model);
    // Both shown values start at -1, which no tier count or mask can be, so this first call sets
    // all parts without waiting for OnUpdate.
    Refresh();
}

void StockpileCapacityVisual::OnUpdate()
{
    if (Time::Unscaled() < nextRefresh) return;
    nextRefresh = Time::Unscaled() + RefreshSeconds;
    Refresh();
}

void StockpileCapacityVisual::Refresh()
{
    // With no building or no data, what is shown stays as it was.
    if (!building || !building->Data) return;
    const int tiers = VisibleCapacityTierCount(building->Data->StockpileLevel);
    if (tiers != shownTiers)
    {
        shownTiers = tiers;
        for (int i = 0; i < static_cast<int>(capacityTiers.size()); ++i) capacityTiers[i]->SetActive(i < tiers);
    }
    const int contents = StoredContentMask(*building->Data);
    if (contents != shownContents)
    {
        shownContents = contents;
        // The shift binds tighter than the &, so this tests bit i: contents of 5 show groups 0 and
        // 2, wood and food.
        for (int i = 0; i < static_cast<int>(contentGroups.size()); ++i)
            contentGroups[i]->SetActive((contents & 1 << i) != 0);
    }
}

void StockpileCapacityVisual::CreateCapacityTiers(SceneObject& model)
{
    constexpr Paint timber{"StockpileCapacityTimber", Hex("7A573E")};
    constexpr Paint canvas{"StockpileCapacityCanvas", Hex("B39A70"), Cover::Canvas};
    constexpr Paint iron{"StockpileCapacityIron", Hex("515A58")};
    constexpr Paint mark{"StockpileCapacityMark", Hex("D3A348")};

    SceneObject& rails = SceneObject::Create("Level 2 Side Rails", &model);
    SceneObject& rack = SceneObject::Create("Level 3 Rear Rack", &model);
    SceneObject& canopy = SceneObject::Create("Level 4 Weather Canopy", &model);
    SceneObject& reinforcement = SceneObject::Create("Level 5 Reinforcement", &model);
    // The order matters: Refresh shows the first so many entries, so entry i must belong to level
    // i + 2.
    capacityTiers = {&rails, &rack, &canopy, &reinforcement};

    for (const float side : {-1.0f, 1.0f})
    {
        AddPart(rails, "Raised Side Rail", Mesh::Cube(), timber, {0.42f * side, Deck + 0.15f, 0.06f},
                {0.05f, 0.3f, 0.7f});
        AddPart(rack, "Rack Post", Mesh::Cube(), timber, {0.36f * side, Deck + 0.35f, 0.41f}, {0.06f, 0.72f, 0.06f});
        AddPart(canopy, "Canopy Front Post", Mesh::Cube(), timber, {0.4f * side, Deck + 0.41f, -0.04f},
                {0.055f, 0.84f, 0.055f});
        AddPart(reinforcement, "Iron Corner Brace", Mesh::Cube(), iron, {0.45f * side, 0.12f, -0.45f},
                {0.08f, 0.22f, 0.08f});
    }
    for (const float height : {0.36f, 0.68f})
        AddPart(rack, "Rack Beam", Mesh::Cube(), timber, {0, Deck + height, 0.41f}, {0.8f, 0.06f, 0.05f});
    // It covers the back; what lies in front stays in sight.
    AddSlope(canopy, "Weather Canvas", canvas, {0, 0.95f, 0.2f}, {0.6f, 0.045f, 0.98f}, 12, 90);
    AddPart(reinforcement, "Level Five Mark", Mesh::Cylinder(), mark, {0, 0.08f, -0.485f}, {0.11f, 0.012f, 0.11f},
            {90, 0, 0});
}

void StockpileCapacityVisual::CreateContentGroups(SceneObject& model)
{
    constexpr Paint wood{"StockpileStoredWood", Hex("C0895A")};
    constexpr Paint stone{"StockpileStoredStone", Hex("8F938A")};
    constexpr Paint sack{"StockpileFoodSack", Hex("C6A873")};
    constexpr Paint metal{"StockpileStoredMetal", Hex("84918F")};
    constexpr Paint band{"StockpileContentBand", Hex("444D4C")};
    constexpr Paint fill{"StockpileBarrelWater", Hex("4C91A6")};
    constexpr Paint barrel{"StockpileWaterBarrel", Hex("85603F")};

    SceneObject& logs = SceneObject::Create("Stored Wood", &model);
    SceneObject& stones = SceneObject::Create("Stored Stone", &model);
    SceneObject& food = SceneObject::Create("Stored Food", &model);
    SceneObject& crate = SceneObject::Create("Stored Metal", &model);
    SceneObject& water = SceneObject::Create("Stored Water", &model);
    // Entry i must answer to the bit 1 << i of the mask, so a new kind of goods needs its place
    // here and its bit in the same order.
    contentGroups = {&logs, &stones, &food, &crate, &water};

    // Three logs lie side by side, one thickness apart, and two rest in the gaps between them. The
    // log mesh runs from -1 to 1, so a scale of 0.23 makes a log 0.46 long, and the turn of 90
    // degrees lays it down.
    constexpr float thickness = 0.14f;
    for (const Vector2& place :
         {Vector2(-0.32f, 0), Vector2(-0.18f, 0), Vector2(-0.04f, 0), Vector2(-0.25f, 0.12f), Vector2(-0.11f, 0.12f)})
        AddPart(logs, "Stored Log", ModelMeshes::Log(), wood, {place.x, Deck + thickness / 2 + place.y, 0.17f},
                {thickness, 0.23f, thickness}, {90, 0, 0});
    // The logs reach from -0.39 to 0.03, which is 0.42; the rope is 0.43 wide, so it shows on both
    // sides.
    AddPart(logs, "Log Rope", Mesh::Cube(), Rope, {-0.18f, Deck + 0.065f, 0.17f}, {0.43f, 0.13f, 0.03f});

    const Vector3 places[] = {{0.14f, 0.07f, 0.24f}, {0.3f, 0.075f, 0.1f}, {0.23f, 0.19f, 0.2f}};
    for (int i = 0; i < 3; ++i)
        AddPart(stones, "Stored Stone", ResourceMeshes::AngularStone(), stone, places[i] + Vector3(0, Deck, 0),
                {0.24f, 0.18f, 0.23f}, {9 * static_cast<float>(i), 31 * static_cast<float>(i), 0});

    AddPart(food, "Provision Sack", Mesh::Sphere(), sack, {0.28f, Deck + 0.12f, -0.25f}, {0.24f, 0.29f, 0.22f});
    AddPart(food, "Sack Tie", Mesh::Cylinder(), Rope, {0.28f, Deck + 0.265f, -0.25f}, {0.08f, 0.02f, 0.08f});

    AddPart(crate, "Iron Crate", Mesh::Cube(), metal, {-0.25f, Deck + 0.13f, -0.25f}, {0.27f, 0.26f, 0.26f});
    // The bands are 0.272 high and deep against the crate's 0.26, so they stand out by 0.006 and
    // don't sink into its sides.
    for (const float side : {-1.0f, 1.0f})
        AddPart(crate, "Crate Band", Mesh::Cube(), band, {-0.25f + 0.085f * side, Deck + 0.13f, -0.25f},
                {0.035f, 0.272f, 0.272f});

    AddPart(water, "Water Barrel", Mesh::Cylinder(), barrel, {0.03f, Deck + 0.15f, -0.26f}, {0.22f, 0.15f, 0.22f});
    AddPart(water, "Barrel Fill", Mesh::Cylinder(), fill, {0.03f, Deck + 0.3f, -0.26f}, {0.18f, 0.004f, 0.18f});
    for (const float height : {0.06f, 0.24f})
        AddPart(water, "Barrel Iron Band", Mesh::Cylinder(), band, {0.03f, Deck + height, -0.26f},
                {0.232f, 0.014f, 0.232f});
}
}
