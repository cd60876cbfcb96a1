#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

#include <array>

// A Stockpile grows with its level, and shows what kinds of goods lie in it. It stands on the building's object.
namespace Vantreth
{
class PlacedBuilding;
struct BuildingSaveData;

class StockpileCapacityVisual final : public Component
{
public:
    static constexpr int WoodContentBit = 1;
    static constexpr int StoneContentBit = 2;
    static constexpr int FoodContentBit = 4;
    static constexpr int MetalContentBit = 8;
    static constexpr int WaterContentBit = 16;

    // Of the four things that the levels 2 to 5 bring.
    static int VisibleCapacityTierCount(int level);
    static int StoredContentMask(const BuildingSaveData& stockpile);

    // Once, after the model was made.
    void Configure(PlacedBuilding& owner);
    void OnUpdate() override;

private:
    void CreateCapacityTiers(SceneObject& model);
    void CreateContentGroups(SceneObject& model);
    void Refresh();

    Handle<PlacedBuilding> building;
    // Parts of the model, which end with it: by level, and by the contents' bits.
    std::array<SceneObject*, 4> capacityTiers{};
    std::array<SceneObject*, 5> contentGroups{};
    int shownTiers = -1;
    int shownContents = -1;
    // On the unscaled clock.
    double nextRefresh = 0;
};
}
