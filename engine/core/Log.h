#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

// The engine's log: one exact line a message, to standard error, so that standard output stays free for answers.
// A listener (a test, the driver) sees every line as well.
namespace Engine
{
enum class LogLevel
{
    Info,
    Warning,
    Error
};

void LogInfo(std::string_view text);
void LogWarning(std::string_view text);
void LogError(std::string_view text);

using LogListener = std::function<void(LogLevel level, const std::string& text)>;

// Replaces the listener and returns the earlier one, so that a test can put it back.
LogListener SetLogListener(LogListener listener);

// Keeps all lines from its creation to its end and holds them back from standard error. Whoever listened before still
// hears them, but for the errors that are expected here: those that contain the given words.
class LogCapture
{
public:
    struct Line
    {
        LogLevel Level;
        std::string Text;
    };

    explicit LogCapture(std::string expectedError = {});
    ~LogCapture();
    LogCapture(const LogCapture&) = delete;
    LogCapture& operator=(const LogCapture&) = delete;

    const std::vector<Line>& Lines() const { return lines; }
    bool Contains(std::string_view text) const;

private:
    void Hear(LogLevel level, const std::string& text);

    std::string expectedError;
    std::vector<Line> lines;
    LogListener previous;
};
}
