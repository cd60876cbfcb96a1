#include "engine/math/SeededRandom.h"

#include <gtest/gtest.h>

#include <stdexcept>

using Engine::SeededRandom;

// Saves hold seeds only. If one of these values changes, every saved world, face and name changes with it.
TEST(SeededRandomSequence, NeverChanges)
{
    SeededRandom zero(0);
    EXPECT_EQ(zero.Next(), 1559595546);
    EXPECT_EQ(zero.Next(), 1755192844);
    EXPECT_EQ(zero.Next(), 1649316166);

    SeededRandom other(42);
    EXPECT_EQ(other.Next(), 1434747710);
    EXPECT_EQ(other.Next(), 302596119);
    EXPECT_EQ(other.Next(), 269548474);

    SeededRandom ranged(777);
    EXPECT_EQ(ranged.Next(-10000, 10000), 3014);
    EXPECT_EQ(ranged.Next(-10000, 10000), 6071);

    SeededRandom negative(-5), positive(5);
    for (int i = 0; i < 100; ++i) EXPECT_EQ(negative.Next(), positive.Next());

    // Long enough that the state has been replaced many times over.
    SeededRandom longest(INT32_MIN), same(INT32_MAX);
    std::uint32_t sum = 0;
    for (int i = 0; i < 10000; ++i)
    {
        const std::int32_t value = longest.Next();
        ASSERT_EQ(value, same.Next());
        sum = sum * 31 + static_cast<std::uint32_t>(value);
    }
    EXPECT_EQ(sum, 668846159u);
}

TEST(SeededRandomSequence, StaysWithinItsRange)
{
    SeededRandom random(3);
    for (int i = 0; i < 1000; ++i)
    {
        const double share = random.NextDouble();
        EXPECT_TRUE(share >= 0 && share < 1);
        const std::int32_t small = random.Next(3);
        EXPECT_TRUE(small >= 0 && small < 3);
        EXPECT_LT(random.Next(INT32_MIN, INT32_MAX), INT32_MAX);
    }
    EXPECT_EQ(random.Next(0), 0);
    EXPECT_EQ(random.Next(7, 7), 7);
    EXPECT_THROW(random.Next(-1), std::invalid_argument);
    EXPECT_THROW(random.Next(2, 1), std::invalid_argument);
}
