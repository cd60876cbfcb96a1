#include "engine/math/Numbers.h"
#include "engine/math/Random.h"

#include <gtest/gtest.h>

#include <set>

using namespace Engine;

TEST(Numbers, HalvesGoToTheEvenNeighbourAndNothingOverflows)
{
    const std::pair<double, int> cases[] = {
        {0.5, 0},  {1.5, 2},          {2.5, 2},           {-0.5, 0}, {-1.5, -2},
        {2.51, 3}, {1e30, INT32_MAX}, {-1e30, INT32_MIN}, {NAN, 0},  {INFINITY, INT32_MAX}};
    for (const auto& [value, expected] : cases) EXPECT_EQ(RoundToInt(value), expected) << value;
    EXPECT_EQ(FloorToInt(-0.25), -1);
    EXPECT_EQ(CeilToInt(0.25), 1);
    EXPECT_EQ(Absolute(INT32_MIN), 2147483648);
}

TEST(Numbers, RemaindersAndAnglesWorkBelowZero)
{
    EXPECT_FLOAT_EQ(Remainder(-0.25f, 1), 0.75f);
    EXPECT_FLOAT_EQ(TriangleWave(0.5f, 2), 0.5f);
    EXPECT_FLOAT_EQ(TriangleWave(3, 2), 1);
    EXPECT_FLOAT_EQ(TriangleWave(-1, 2), 1);
    EXPECT_FLOAT_EQ(AngleDifference(350, 10), 20);
    EXPECT_FLOAT_EQ(AngleDifference(10, 350), -20);
    EXPECT_FLOAT_EQ(AngleDifference(0, 180), 180);
    EXPECT_FLOAT_EQ(MoveAngleTowards(350, 10, 5), 355);
}

TEST(Numbers, OfAnyFileStayWithinTheirRange)
{
    constexpr std::int64_t last = std::numeric_limits<std::int64_t>::max();
    constexpr std::int64_t first = std::numeric_limits<std::int64_t>::min();
    EXPECT_EQ(CappedTimeSum(last, 1), last);
    EXPECT_EQ(CappedTimeSum(first, -1), first);
    EXPECT_EQ(CappedTimeSum(last, -1), last - 1);
    EXPECT_EQ(CappedTimeDifference(first, 1), first);
    EXPECT_EQ(CappedTimeDifference(0, first), last);
    EXPECT_EQ(CappedTimeDifference(5, 7), -2);

    EXPECT_EQ(ChosenPlace(11, 8), 3);
    EXPECT_EQ(ChosenPlace(-11, 8), 3);
    EXPECT_EQ(ChosenPlace(first, 8), 0);
}

TEST(Numbers, BlendsAndMovesNeverPassTheirTarget)
{
    EXPECT_FLOAT_EQ(Blend(2.0f, 4.0f, 7.0f), 4);
    EXPECT_EQ(Blend(Color(0, 0, 0, 0), Color(1, 1, 1, 1), 0.5f), Color(0.5f, 0.5f, 0.5f, 0.5f));
    EXPECT_FLOAT_EQ(SmoothStep(0.25f), 0.15625f);
    EXPECT_FLOAT_EQ(MoveTowards(1.0f, -1.0f, 0.5f), 0.5f);
    EXPECT_FLOAT_EQ(MoveTowards(1.0f, -1.0f, 5.0f), -1);
    EXPECT_EQ(MoveTowards(Vector3(0), Vector3(0, 3, 4), 2.5f), Vector3(0, 1.5f, 2));
    EXPECT_EQ(Normalized(Vector3(1e-5f, 0, 0)), Vector3(0));
    EXPECT_TRUE(ApproximatelyEqual(1, 1 + 5e-7f));
    EXPECT_FALSE(ApproximatelyEqual(1e-9f, 2e-9f));
}

TEST(UnseededRandom, CanBeSeededAndKeepsToItsRange)
{
    Random::Seed(1);
    const float first = Random::Range(0.0f, 1.0f);
    std::set<int> seen;
    for (int i = 0; i < 200; ++i) seen.insert(Random::Range(-2, 2));
    EXPECT_EQ(seen, (std::set<int>{-2, -1, 0, 1}));
    EXPECT_EQ(Random::Range(3, 3), 3);
    Random::Seed(1);
    EXPECT_EQ(Random::Range(0.0f, 1.0f), first);

    const std::string guid = NewGuid();
    EXPECT_EQ(guid.size(), 32u);
    EXPECT_EQ(guid.find_first_not_of("0123456789abcdef"), std::string::npos);
    EXPECT_NE(guid, NewGuid());
}
