/*
 * Asks twice for one damaged model and two absent ones, then sorts the captured log lines by
 * level, so that a repeated request cannot add a second error or note.
 */
#include "game/look/OptionalModel.h"
#include "engine/core/Log.h"
#include "engine/data/Assets.h"
#include "tests/support/PrivateFolder.h"

#include <gtest/gtest.h>

namespace Vantreth
{
TEST(OptionalModelTest, ADamagedOneIsAnErrorAndMissingOnesAreANote)
{
    const PrivateFolder folder;
    AssetFolder::Set(folder.Path);
    // A vertex needs three coordinates, so this file exists but cannot be parsed.
    Files::WriteText(folder.Path + "/Deer.obj", "v 0 0");
    LogCapture log("Deer.obj cannot be read");
    for (int i = 0; i < 2; ++i)
        for (const char* path : {"Deer", "Wolf", "Bear"}) EXPECT_FALSE(FindOptionalModel(path));
    AssetFolder::Set("");

    int notes = 0, errors = 0;
    for (const LogCapture::Line& line : log.Lines())
    {
        notes += line.Level == LogLevel::Info;
        errors += line.Level == LogLevel::Error;
    }
    EXPECT_EQ(errors, 1);
    // An earlier test may have heard it.
    EXPECT_LE(notes, 1);
}
}
