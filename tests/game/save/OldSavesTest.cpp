#include "tests/game/save/SaveFixture.h"

namespace Vantreth
{
namespace
{
using OldSavesTest = SaveFixture;

TEST_F(OldSavesTest, AFieldCountsFromTheVersionThatBroughtIt)
{
    VantrethSaveData colony = Colony(9);
    colony.ActiveCraftRecipe = 4;
    colony.Season = SeasonKind::Winter;
    colony.SeasonStartedUnix = 5;
    colony.RoofPlans.resize(1);
    colony.HasCameraFrame = true;
    colony.RaiderEventsStarted = 6;
    colony.Raiders.resize(1);
    SettlerSaveData& ada = *colony.Settlers[0];
    ada.Comfort = 5;
    ada.HomeSlotIndex = 2;
    ada.IsCaptured = true;
    colony.Buildings = {std::make_shared<BuildingSaveData>()};
    colony.Buildings[0]->PositionOffsetX = 0.25f;
    colony.Buildings[0]->StockpileLevel = 4;

    struct Case
    {
        int FirstVersion;
        double (*Value)(const VantrethSaveData& colony);
        double Before, Since;
    };
    const Case cases[] = {
        {10, [](const VantrethSaveData& read) -> double { return read.ActiveCraftRecipe; }, -1, 4},
        {14, [](const VantrethSaveData& read) -> double { return static_cast<int>(read.Season); }, 0, 3},
        {14, [](const VantrethSaveData& read) -> double { return read.SeasonStartedUnix; }, 0, 5},
        {42, [](const VantrethSaveData& read) -> double { return read.RoofPlans.size(); }, 0, 1},
        {46, [](const VantrethSaveData& read) -> double { return read.Settlers[0]->Comfort; }, 68, 5},
        {58, [](const VantrethSaveData& read) -> double { return read.Settlers[0]->HomeSlotIndex; }, -1, 2},
        {59, [](const VantrethSaveData& read) -> double { return read.Settlers[0]->IsCaptured; }, 0, 1},
        {59, [](const VantrethSaveData& read) -> double { return read.RaiderEventsStarted; }, 0, 6},
        {59, [](const VantrethSaveData& read) -> double { return read.Raiders.size(); }, 0, 1},
        {91, [](const VantrethSaveData& read) -> double { return read.Buildings[0]->PositionOffsetX; }, 0, 0.25},
        {128, [](const VantrethSaveData& read) -> double { return read.Buildings[0]->StockpileLevel; }, 1, 4},
        {151, [](const VantrethSaveData& read) -> double { return read.HasCameraFrame; }, 0, 1},
    };
    for (const Case& field : cases)
        for (const int version : {field.FirstVersion - 1, field.FirstVersion})
        {
            const SaveReading reading = ReadSaveText(TextOfVersion(colony, version));
            ASSERT_TRUE(reading.Record) << reading.Failure;
            EXPECT_EQ(field.Value(*reading.Record), version < field.FirstVersion ? field.Before : field.Since)
                << version;
        }
}
}
}
