/*
 * Measures sound in two stages: first the raw samples that SoundSynthesis returns, then what
 * VantrethAudio makes audible through Sound::Render. The fixture opens the sound for reading, so a
 * test pulls the samples itself, and rendering is also how it lets time pass. Levels travel
 * through Preferences, which a new VantrethAudio reads, so a stored level must be set before
 * Create() is called.
 */
#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/data/Preferences.h"
#include "engine/sound/Sound.h"
#include "engine/sound/SoundSource.h"
#include "game/sound/SoundSynthesis.h"
#include "game/sound/VantrethAudio.h"
#include "tests/engine/data/FolderFixture.h"
#include "tests/support/Loudness.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

using namespace Engine;
using namespace Vantreth;

namespace
{
class AudioTest : public FolderFixture
{
protected:
    AudioTest() { Sound::OpenForReading(SoundSynthesis::SampleRate); }
    // The application ends while the sound is still open. The base fixture is destroyed only after
    // this body has run.
    ~AudioTest() override
    {
        Application::End();
        Sound::Close();
    }

    static VantrethAudio& Create() { return SceneObject::Create("Vantreth Audio").Add<VantrethAudio>(); }
};
}

TEST_F(AudioTest, ATonePassesFromFullToSilenceWithoutAClick)
{
    const std::vector<float> tap = SoundSynthesis::Tone(240, 0.055f, 0.2f, 0.08f);
    // 0.055 s at 22050 samples a second is 1212.75, rounded up to 1213. A wrong size stops the
    // test here, because the ranges of 200 samples below rely on it.
    ASSERT_EQ(tap.size(), 1213u);
    EXPECT_EQ(tap.front(), 0);
    EXPECT_EQ(tap.back(), 0);
    EXPECT_GT(Loudest({tap.begin(), tap.begin() + 200}), 0.3f);
    EXPECT_LT(Loudest({tap.end() - 200, tap.end()}), 0.02f);

    // The peak in the later half of a 0.1 s tone, about 2205 samples long, where the decay has had
    // time to show.
    const auto late = [](float decay) {
        const std::vector<float> tone = SoundSynthesis::Tone(240, 0.1f, decay, 0);
        return Loudest({tone.begin() + 1100, tone.end()});
    };
    EXPECT_LT(late(0.8f), late(0.2f));
    // A decay above 1 counts as 1, so 7 and 1 leave the same peak.
    EXPECT_EQ(late(7), late(1));
    EXPECT_GT(late(-1), late(0.2f));
}

TEST_F(AudioTest, TheWindNeverChangesAndNeverShouts)
{
    const std::vector<float> wind = SoundSynthesis::Wind();
    ASSERT_EQ(wind.size(), 88200u);
    EXPECT_EQ(wind, SoundSynthesis::Wind());
    EXPECT_GT(Loudest(wind), 0.02f);
    EXPECT_LT(Loudest(wind), 0.3f);

    // From the last sample to the first it moves no further than anywhere else.
    float furthest = 0;
    for (std::size_t i = 1; i < wind.size(); ++i) furthest = std::max(furthest, std::abs(wind[i] - wind[i - 1]));
    EXPECT_LT(std::abs(wind.front() - wind.back()), furthest);
}

TEST_F(AudioTest, TheWindCanBeHeardFromSmallSpeakers)
{
    const VantrethAudio& audio = Create();
    EXPECT_STREQ(audio.AmbienceLabel(), "BALANCED");
    // The first second is rendered and dropped, so the start of the wind stays out of the measured
    // level.
    Sound::Render(SoundSynthesis::SampleRate);
    EXPECT_NEAR(LevelAbove200Hertz(Sound::Render(SoundSynthesis::WindSeconds * SoundSynthesis::SampleRate)), -50, 1);
}

TEST_F(AudioTest, LevelsAreClampedKeptAndHeard)
{
    VantrethAudio& audio = Create();
    EXPECT_EQ(VantrethAudio::Instance(), &audio);
    EXPECT_STREQ(audio.AmbienceLabel(), "BALANCED");
    EXPECT_STREQ(audio.EffectsLabel(), "FULL");
    EXPECT_GT(Loudest(Sound::Render(44100)), 0);

    audio.CycleAmbienceLevel();
    audio.CycleAmbienceLevel();
    audio.CycleEffectsLevel();
    EXPECT_STREQ(audio.AmbienceLabel(), "OFF");
    EXPECT_STREQ(audio.EffectsLabel(), "OFF");
    // What is still fading out goes into these dropped samples; after them the silence must be
    // exact.
    Sound::Render(4096);
    EXPECT_EQ(Loudest(Sound::Render(44100)), 0);
    EXPECT_EQ(Create().EffectsLevel(), 0);

    Preferences::SetInteger(VantrethAudio::AmbiencePreference, 7);
    Preferences::SetInteger(VantrethAudio::EffectsPreference, -1);
    // Stored levels are clamped on creation: 7 comes down to 3, and -1 goes up to 0.
    EXPECT_EQ(Create().AmbienceLevel(), 3);
    EXPECT_EQ(Create().EffectsLevel(), 0);
}

TEST_F(AudioTest, EveryCueCanBeHeardFromSmallSpeakersAndNoneDrownsTheOthers)
{
    // With the ambience off, the wind cannot mix into the cues measured below.
    Preferences::SetInteger(VantrethAudio::AmbiencePreference, 0);
    VantrethAudio& audio = Create();
    constexpr float Silence = -90;
    // Measures the first 2048 samples of a cue, then renders a further second so that its tail
    // does not reach the next one.
    const auto levelOf = [](auto play) {
        play();
        const std::vector<float> samples = Sound::Render(2048);
        Sound::Render(SoundSynthesis::SampleRate);
        return Loudest(samples) > 0 ? LevelAbove200Hertz(samples) : Silence;
    };
    // A braced list is evaluated from left to right, so the cues sound one after another.
    const std::pair<const char*, float> levels[] = {
        {"tap", levelOf([&] { audio.PlayUiTap(); })},
        {"build", levelOf([&] { audio.PlayBuild(); })},
        {"fire", levelOf([&] { audio.PlayFire(); })},
        {"social", levelOf([&] { audio.PlaySocial(); })},
        {"combat", levelOf([&] { audio.PlayCombat(); })},
        {"reward", levelOf([&] { audio.PlayReward(); })},
        {"wood", levelOf([&] { audio.PlayResource(ResourceKind::Wood); })},
        {"stone", levelOf([&] { audio.PlayResource(ResourceKind::Stone); })},
        {"water", levelOf([&] { audio.PlayResource(ResourceKind::Water); })},
    };
    for (const auto& [name, level] : levels) EXPECT_NEAR(level, -28, 7) << name;

    for (int kind = 0; kind < ResourceKindCount; ++kind)
    {
        const ResourceKind resource = static_cast<ResourceKind>(kind);
        const bool hasCue =
            resource == ResourceKind::Wood || resource == ResourceKind::Stone || resource == ResourceKind::Water;
        EXPECT_EQ(levelOf([&] { audio.PlayResource(resource); }) > Silence, hasCue) << kind;
    }
}
