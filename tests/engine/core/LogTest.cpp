/*
 * Checks that a capture keeps lines with text and level in order, and what a capture inside
 * another passes on to the outer one.
 */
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

TEST(Log, WhoeverListenedBeforeStillHearsAllButTheExpectedError)
{
    const LogCapture outer;
    {
        // The text names the expected error. An error that contains it stays in this capture; an
        // information with the same words and another error still reach the outer one.
        const LogCapture inner("is missing");
        LogInfo("Nothing is missing.");
        LogError("A model is missing.");
        LogError("broken");
        EXPECT_EQ(inner.Lines().size(), 3u);
    }
    LogError("A tool is missing.");

    std::string heard;
    for (const LogCapture::Line& line : outer.Lines()) heard += line.Text + "\n";
    EXPECT_EQ(heard, "Nothing is missing.\nbroken\nA tool is missing.\n");
}
