#include "game/economy/ResourceInventory.h"
#include "game/world/GridPosition.h"

#include <gtest/gtest.h>

using namespace Vantreth;

namespace
{
struct Listener : Engine::HandleTarget
{};

// Writes down what the inventory tells, such as "Wood-8 changed".
class InventoryTest : public testing::Test
{
protected:
    InventoryTest()
    {
        inventory.Changed.Subscribe(listener, [this] { told += "changed "; });
        inventory.ResourceChanged.Subscribe(listener, [this](ResourceKind kind, int delta) {
            told += std::to_string(int(kind)) + ":" + std::to_string(delta) + " ";
        });
    }

    std::string Told() { return std::exchange(told, ""); }

    Listener listener;
    ResourceInventory inventory;
    std::string told;
};
}

TEST_F(InventoryTest, AddClampsAtZeroAndTellsTheRealDifference)
{
    inventory.Add(ResourceKind::Wood, 0, true);
    EXPECT_EQ(Told(), "");
    inventory.Add(ResourceKind::Wood, -20, true);
    EXPECT_EQ(Told(), "0:-8 changed ");
    inventory.Add(ResourceKind::Wood, -5, true);
    EXPECT_EQ(Told(), "changed ");
    inventory.Add(ResourceKind::Wood, -5, false);
    EXPECT_EQ(Told(), "");
    inventory.Add(static_cast<ResourceKind>(9), 5, true);
    EXPECT_EQ(Told(), "changed ");
    inventory.Add(ResourceKind::Gold, 2147483647, false);
    EXPECT_EQ(inventory.Get(ResourceKind::Gold), 2147483647);
}

TEST_F(InventoryTest, SpendIsAllOrNothing)
{
    EXPECT_FALSE(inventory.Spend(5, 0, 0, 0, 30));
    EXPECT_EQ(inventory.Get(ResourceKind::Wood), 8);
    EXPECT_EQ(Told(), "");
    EXPECT_TRUE(inventory.Spend(2, 1, 0, 0, 1));
    EXPECT_EQ(Told(), "0:-2 1:-1 6:-1 changed ");
    EXPECT_TRUE(inventory.Spend(0, 0, 0, 0, 0));
    EXPECT_EQ(Told(), "changed ");
}

TEST_F(InventoryTest, SpendUpToTakesWhatIsThere)
{
    EXPECT_EQ(inventory.SpendUpTo(ResourceKind::Food, -3), 0);
    EXPECT_EQ(Told(), "");
    EXPECT_EQ(inventory.SpendUpTo(ResourceKind::Food, 50), 12);
    EXPECT_EQ(Told(), "2:-12 changed ");
}

TEST_F(InventoryTest, RestoreRaisesNegativeValuesToZero)
{
    inventory.Restore(-1, 2, 3, 4, 5, 6, 7, -8);
    EXPECT_EQ(inventory.Get(ResourceKind::Wood), 0);
    EXPECT_EQ(inventory.Get(ResourceKind::Water), 7);
    EXPECT_EQ(inventory.Get(ResourceKind::Gold), 0);
    EXPECT_EQ(Told(), "changed ");
}

TEST(GridPosition, HashWrapsAndFollowsTheStoredRule)
{
    EXPECT_EQ(GridPosition(3, 4).HashCode(), 1187);
    EXPECT_EQ(GridPosition(2147483647, 1).HashCode(), static_cast<int>(2147483647u * 397u ^ 1u));
}
