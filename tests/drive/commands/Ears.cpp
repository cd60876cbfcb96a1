/*
 * Plays the game for some seconds, collects the sound it makes and answers with its loudness. The
 * sound is rendered by hand, frame by frame, and not taken from a loudspeaker. It is opened for
 * reading on first use and left open, so a later call goes on with the same one.
 */
#include "engine/sound/Sound.h"
#include "game/sound/SoundSynthesis.h"
#include "tests/drive/Commands.h"
#include "tests/support/Loudness.h"

#include <cstdio>

using namespace Engine;
using namespace Vantreth;

namespace
{
Answer Listen(Play& play)
{
    const double seconds = play.Words.Seconds();
    if (!Sound::IsOpen() && !Sound::OpenForReading(SoundSynthesis::SampleRate)) Fail("nothing can be heard here");
    std::vector<float> heard;
    const double end = play.Run.Clock.RealSeconds() + seconds;
    while (play.Run.Clock.RealSeconds() < end)
    {
        // The frame comes first, then just as many samples as its time step covers, so that sound
        // and game stay in step.
        play.Run.Frame();
        const std::vector<float> frame =
            Sound::Render(static_cast<int>(std::lround(play.Run.Step * SoundSynthesis::SampleRate)));
        heard.insert(heard.end(), frame.begin(), frame.end());
    }
    if (heard.empty()) return {};
    // The loudest and the quietest second, of what small speakers give back.
    float loudest = -200, quietest = 0;
    constexpr int Second = SoundSynthesis::SampleRate;
    // Stretches do not overlap, and a rest shorter than Second is left out: two and a half of them
    // give two levels.
    for (std::size_t start = 0; start + Second <= heard.size(); start += Second)
    {
        const auto begin = heard.begin() + static_cast<std::ptrdiff_t>(start);
        const float level = LevelAbove200Hertz({begin, begin + Second});
        loudest = std::max(loudest, level);
        quietest = std::min(quietest, level);
    }
    char text[120];
    // A peak of 1 is 0 dB and 0.5 about -6 dB. The floor of 1e-6 makes silence -120 dB, where the
    // logarithm of 0 would be minus infinity.
    std::snprintf(text, sizeof text, "peak %.1f dB, above 200 Hz %.1f dB, seconds from %.1f to %.1f dB",
                  20 * std::log10(std::max(Loudest(heard), 1e-6f)), LevelAbove200Hertz(heard), quietest, loudest);
    return {text, {}};
}

constexpr Command Rows[] = {
    {"listen", "SECONDS", "plays on, and tells how loud it was; once before the colony opens, to hear its wind as well",
     Listen},
};
const TablePart<Command> ears("Ears", Rows);
}
