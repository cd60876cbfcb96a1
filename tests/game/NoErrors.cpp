#include "engine/core/Log.h"
#include "tests/drive/Settings.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace Engine;

// The game catches what its parts throw, logs it and goes on. So every error in the log fails the running test.
// A test that provokes one names it: `const LogCapture log("work-tool model is missing");`.
namespace
{
struct NoErrors : testing::Environment
{
    void SetUp() override
    {
        SetLogListener([allowed = Settings().AllowedErrors](LogLevel level, const std::string& text) {
            const auto begins = [&](const std::string& start) { return text.starts_with(start); };
            if (level == LogLevel::Error && std::ranges::none_of(allowed, begins)) ADD_FAILURE() << text;
        });
    }
    void TearDown() override { SetLogListener({}); }
};

// GoogleTest owns and deletes it.
const testing::Environment* const environment = testing::AddGlobalTestEnvironment(new NoErrors);
}
