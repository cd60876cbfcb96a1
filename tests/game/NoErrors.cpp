#include "engine/core/Log.h"

#include <gtest/gtest.h>

using namespace Engine;

// The game catches what its parts throw, logs it and goes on. So every error in the log fails the running test.
// A test that provokes one names it: `const LogCapture log("controller is missing");`.
namespace
{
struct NoErrors : testing::Environment
{
    void SetUp() override
    {
        SetLogListener([](LogLevel level, const std::string& text) {
            if (level == LogLevel::Error) ADD_FAILURE() << text;
        });
    }
    void TearDown() override { SetLogListener({}); }
};

// GoogleTest owns and deletes it.
const testing::Environment* const environment = testing::AddGlobalTestEnvironment(new NoErrors);
}
