#include "game/sound/VantrethAudio.h"

#include "engine/core/SceneObject.h"
#include "engine/data/Preferences.h"
#include "engine/math/Numbers.h"
#include "engine/math/Random.h"
#include "engine/sound/SoundSource.h"
#include "game/sound/SoundSynthesis.h"

namespace Vantreth
{
namespace
{
Handle<VantrethAudio> instance;

// In the order of the cues.
struct CueTone
{
    const char* ClipName;
    float Frequency;
    float Seconds;
    float Decay;
    float Overtone;
    float KnockFrequency = 0;
    float KnockLoudness = 0;
};
constexpr CueTone CueTones[] = {
    {"Soft Tap", 240, 0.055f, 0.2f, 0.08f},
    {"Wood Gather", 128, 0.13f, 0.62f, 0.15f, 520, 0.3f},
    {"Stone Gather", 196, 0.11f, 0.74f, 0.05f, 940, 0.2f},
    {"Fresh Water", 520, 0.18f, 0.2f, 0.5f},
    {"Hearth Stoked", 156, 0.24f, 0.46f, 0.28f, 310, 0.16f},
    {"Construction", 168, 0.23f, 0.48f, 0.2f, 430, 0.24f},
    {"Relationship", 440, 0.3f, 0.2f, 0.35f},
    {"Combat", 96, 0.16f, 0.82f, 0.08f, 350, 0.36f},
    {"Reward", 620, 0.34f, 0.16f, 0.42f},
};

int StoredLevel(const char* preference, int otherwise)
{
    return std::clamp(Preferences::GetInteger(preference, otherwise), 0, 3);
}
}

VantrethAudio* VantrethAudio::Instance() { return instance; }

void VantrethAudio::OnCreated()
{
    static_assert(std::size(CueTones) == static_cast<std::size_t>(Cue::Count));
    instance = this;

    ambienceSource = &Object().Add<SoundSource>();
    ambienceSource->SetClip(
        std::make_shared<SoundClip>("Vantreth Wind", SoundSynthesis::Wind(), SoundSynthesis::SampleRate));
    ambienceSource->SetLooping(true);
    effectsSource = &Object().Add<SoundSource>();

    ambienceLevel = StoredLevel(AmbiencePreference, 2);
    effectsLevel = StoredLevel(EffectsPreference, 3);
    ApplyLevels();
    ambienceSource->Play();

    for (std::size_t i = 0; i < clips.size(); ++i)
    {
        const CueTone& tone = CueTones[i];
        std::vector<float> samples = SoundSynthesis::Tone(tone.Frequency, tone.Seconds, tone.Decay, tone.Overtone);
        SoundSynthesis::AddKnock(samples, tone.KnockFrequency, tone.KnockLoudness);
        clips[i] = std::make_shared<SoundClip>(tone.ClipName, std::move(samples), SoundSynthesis::SampleRate);
    }
}

void VantrethAudio::PlayUiTap() { Play(Cue::Tap, 0.48f, 0.97f, 1.04f); }
void VantrethAudio::PlayBuild() { Play(Cue::Build, 0.52f, 0.97f, 1.03f); }
void VantrethAudio::PlayFire() { Play(Cue::Fire, 0.44f, 0.94f, 1.04f); }
void VantrethAudio::PlaySocial() { Play(Cue::Social, 0.42f, 1, 1); }
void VantrethAudio::PlayCombat() { Play(Cue::Combat, 0.48f, 0.94f, 1.03f); }
void VantrethAudio::PlayReward() { Play(Cue::Reward, 0.45f, 1, 1); }

void VantrethAudio::PlayResource(ResourceKind kind)
{
    if (kind == ResourceKind::Wood) Play(Cue::Wood, 0.42f, 0.93f, 1.05f);
    if (kind == ResourceKind::Stone) Play(Cue::Stone, 0.38f, 0.96f, 1.06f);
    if (kind == ResourceKind::Water) Play(Cue::Water, 0.34f, 0.98f, 1.04f);
}

void VantrethAudio::Play(Cue cue, float volumeScale, float lowestPitch, float highestPitch)
{
    const std::shared_ptr<SoundClip>& clip = clips[static_cast<int>(cue)];
    if (!effectsSource || !clip) return;

    effectsSource->SetPitch(lowestPitch == highestPitch ? lowestPitch : Random::Range(lowestPitch, highestPitch));
    effectsSource->PlayOnce(clip, volumeScale);
}

void VantrethAudio::CycleAmbienceLevel() { Cycle(ambienceLevel, AmbiencePreference); }
void VantrethAudio::CycleEffectsLevel() { Cycle(effectsLevel, EffectsPreference); }

void VantrethAudio::Cycle(int& level, const char* preference)
{
    level = (level + 1) % 4;
    Preferences::SetInteger(preference, level);
    Preferences::Flush();
    ApplyLevels();
}

void VantrethAudio::ApplyLevels()
{
    if (ambienceSource) ambienceSource->SetVolume(AmbienceVolumes[ambienceLevel]);
    if (effectsSource) effectsSource->SetVolume(EffectsVolumes[effectsLevel]);
}

const char* VantrethAudio::Label(int level)
{
    constexpr const char* Labels[] = {"OFF", "QUIET", "BALANCED", "FULL"};
    return Labels[level >= 0 && level < 3 ? level : 3];
}
}
