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

LogCapture::LogCapture()
{
    ++activeCaptures;
    previous = SetLogListener([this](LogLevel level, const std::string& text) { lines.push_back({level, text}); });
}

LogCapture::~LogCapture()
{
    --activeCaptures;
    SetLogListener(std::move(previous));
}

bool LogCapture::Contains(std::string_view text) const
{
    for (const Line& line : lines)
        if (line.Text.find(text) != std::string::npos) return true;
    return false;
}
}
