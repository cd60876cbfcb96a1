#include "engine/core/Log.h"

#include <gtest/gtest.h>

using namespace Engine;

TEST(Log, ACaptureKeepsExactLinesInOrder)
{
    LogCapture capture;
    LogWarning("Could not read the file: no such file");
    LogError("broken");

    ASSERT_EQ(capture.Lines().size(), 2u);
    EXPECT_EQ(capture.Lines()[0].Text, "Could not read the file: no such file");
    EXPECT_EQ(capture.Lines()[1].Level, LogLevel::Error);
    EXPECT_TRUE(capture.Contains("no such"));
}
