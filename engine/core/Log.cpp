/*
 * Sends every message through one function, which prints it to standard error and then hands it to
 * the single listener, all under one mutex. A capture takes the listener's place and remembers the
 * earlier one, so nested captures must end in reverse order. A listener runs with the mutex held
 * and must not log or replace the listener itself.
 */
#include "engine/core/Log.h"

#include <atomic>
#include <cstdio>
#include <mutex>
#include <utility>

namespace Engine
{
namespace
{
LogListener currentListener;
// A count, since captures may nest: standard error comes back when the last one ends.
std::atomic<int> activeCaptures = 0;
// Requests tell their failures from a thread of their own.
std::mutex lineMutex;

void Write(LogLevel level, const char* label, std::string_view text)
{
    std::string line(text);
    std::scoped_lock lock(lineMutex);
    if (activeCaptures == 0) std::fprintf(stderr, "%s%s\n", label, line.c_str());
    if (currentListener) currentListener(level, line);
}
}

void LogInfo(std::string_view text) { Write(LogLevel::Info, "", text); }
void LogWarning(std::string_view text) { Write(LogLevel::Warning, "warning: ", text); }
void LogError(std::string_view text) { Write(LogLevel::Error, "error: ", text); }

LogListener SetLogListener(LogListener listener)
{
    std::scoped_lock lock(lineMutex);
    return std::exchange(currentListener, std::move(listener));
}

LogCapture::LogCapture(std::string expectedError) : expectedError(std::move(expectedError))
{
    ++activeCaptures;
    // Not through SetLogListener: a line of another thread must always find the earlier listener in its place.
    std::scoped_lock lock(lineMutex);
    previous = std::exchange(currentListener, [this](LogLevel level, const std::string& text) { Hear(level, text); });
}

LogCapture::~LogCapture()
{
    --activeCaptures;
    std::scoped_lock lock(lineMutex);
    currentListener = std::move(previous);
}

void LogCapture::Hear(LogLevel level, const std::string& text)
{
    lines.push_back({level, text});
    if (!previous) return;
    // Any text contains the empty string, so without the check for expected words every error
    // would be held back here.
    if (level == LogLevel::Error && !expectedError.empty() && text.find(expectedError) != std::string::npos) return;
    previous(level, text);
}

bool LogCapture::Contains(std::string_view text) const
{
    for (const Line& line : lines)
        if (line.Text.find(text) != std::string::npos) return true;
    return false;
}
}
