#include "engine/sound/Sound.h"
#include "engine/core/Application.h"
#include "engine/core/SceneObject.h"
#include "engine/sound/SoundSource.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <thread>

using namespace Engine;

namespace
{
constexpr int Rate = 22050;

// A steady tone of this many samples a wave.
std::shared_ptr<const SoundClip> Tone(int wave, int count)
{
    std::vector<float> samples(static_cast<std::size_t>(count));
    for (int i = 0; i < count; ++i) samples[i] = 0.5f * std::sin(6.2831853f * i / wave);
    return std::make_shared<SoundClip>("Tone", samples, Rate);
}

class SoundTest : public testing::Test
{
protected:
    SoundTest()
    {
        // Machines that test may have no device of their own.
        setenv("ALSOFT_DRIVERS", "null", 1);
        EXPECT_TRUE(Sound::OpenForReading(Rate));
    }
    ~SoundTest() override
    {
        Application::End();
        Sound::Close();
    }

    static float Loudness(const std::vector<float>& samples)
    {
        float loudest = 0;
        for (const float sample : samples) loudest = std::max(loudest, std::abs(sample));
        return loudest;
    }
    // The first moments after a change, in which the mixer blends, are left out.
    static float LoudnessNow()
    {
        Sound::Render(2048);
        return Loudness(Sound::Render(2048));
    }
    static int Waves()
    {
        Sound::Render(2048);
        const std::vector<float> samples = Sound::Render(Rate / 2);
        int waves = 0;
        for (std::size_t i = 1; i < samples.size(); ++i) waves += samples[i - 1] < 0 && samples[i] >= 0;
        return waves;
    }

    SoundSource& source = SceneObject::Create("Source").Add<SoundSource>();
};
}

TEST_F(SoundTest, ALoopGoesOnUntilItIsStoppedOrItsObjectIsGone)
{
    source.SetClip(Tone(50, 500));
    source.SetLooping(true);
    EXPECT_EQ(LoudnessNow(), 0) << "nothing plays by itself";
    source.Play();
    const float full = LoudnessNow();
    EXPECT_GT(full, 0.3f);
    source.SetVolume(0.25f);
    EXPECT_NEAR(LoudnessNow(), full / 4, 0.01f);

    source.Stop();
    EXPECT_EQ(LoudnessNow(), 0);
    source.Play();
    source.OnPaused(true);
    EXPECT_EQ(LoudnessNow(), 0);
    source.OnPaused(false);
    EXPECT_GT(LoudnessNow(), 0);
    source.Object().Destroy();
    Application::RunFrame();
    EXPECT_EQ(LoudnessNow(), 0);
}

TEST_F(SoundTest, ShortSoundsOverlapAndBendWithTheSource)
{
    const auto tone = Tone(50, Rate * 4);
    source.SetVolume(0.8f);
    source.PlayOnce(tone, 0.25f);
    const float single = LoudnessNow();
    EXPECT_GT(single, 0.05f);
    EXPECT_NEAR(Waves(), Rate / 2 / 50, 2);
    source.SetPitch(2);
    EXPECT_NEAR(Waves(), Rate / 50, 2);

    // Exactly over each other both count.
    source.OnDisabled();
    source.PlayOnce(tone, 0.25f);
    source.PlayOnce(tone, 0.25f);
    EXPECT_NEAR(LoudnessNow(), single * 2, 0.02f);
}

TEST_F(SoundTest, WhatWasMadeForALostDeviceSoundsOnTheNextOne)
{
    source.SetClip(Tone(50, 500));
    source.SetLooping(true);
    source.Play();
    Sound::Close();
    const auto silent = Tone(50, Rate);
    source.SetVolume(0.5f);
    source.OnUpdate();
    ASSERT_TRUE(Sound::OpenForReading(Rate));
    EXPECT_EQ(LoudnessNow(), 0);
    source.OnUpdate();
    EXPECT_GT(LoudnessNow(), 0);

    source.Stop();
    source.PlayOnce(silent);
    EXPECT_GT(LoudnessNow(), 0);
    source.OnDisabled();

    Sound::Close();
    source.Play();
    ASSERT_TRUE(Sound::OpenForReading(Rate));
    source.OnUpdate();
    EXPECT_GT(LoudnessNow(), 0) << "the loop began without any device";
}

TEST_F(SoundTest, AnotherDeviceTakesThePlaceOfALostOne)
{
    Sound::Close();
    // It looks for one every two seconds.
    for (int i = 0; i < 60 && !Sound::IsOpen(); ++i)
    {
        Sound::Follow();
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
    }
    EXPECT_TRUE(Sound::IsOpen());
}
