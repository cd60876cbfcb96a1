/*
 * Lets game time or the clock move on by a number of frames, by seconds, until a text is visible,
 * or by a jump.
 */
#include "tests/drive/Commands.h"

namespace
{
Answer Frames(Play& play)
{
    // Zero or a negative number plays no frame and still succeeds.
    for (int left = play.Words.Whole(); left > 0; --left) play.Run.Frame();
    return {};
}

Answer RunOn(Play& play)
{
    play.Run.Play(play.Words.Seconds());
    return {};
}

Answer Until(Play& play)
{
    const std::string part = play.Words.Text();
    if (!play.Run.Until([&] { return Player::Sees(part); }, play.Words.Seconds())) Fail("it did not appear in time");
    return {};
}

Answer SkipUtc(Play& play)
{
    play.Run.SkipUtc(static_cast<std::int64_t>(play.Words.Seconds()));
    // One frame runs after the jump, so that the game has met the new clock before the next
    // command.
    play.Run.Frame();
    return {};
}

constexpr Command Rows[] = {
    {"frames", "N", "plays N frames", Frames},
    {"run", "SECONDS", "plays for so long", RunOn},
    {"until", "\"TEXT\" SECONDS", "plays until a visible text contains TEXT", Until},
    {"utc", "SECONDS", "sets the clock forward, as if the device had slept", SkipUtc},
};
const TablePart<Command> time("Time", Rows);
}
