#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"
#include "game/economy/ResourceKind.h"

#include <array>
#include <memory>

// All that the game lets be heard: a quiet wind and nine short cues, computed once when it is created. The root owns
// it; anybody plays a cue through the root or through Instance.
namespace Engine
{
class SoundClip;
class SoundSource;
}

namespace Vantreth
{
class VantrethAudio : public Component
{
public:
    static constexpr const char* AmbiencePreference = "vantreth.audio.ambience";
    static constexpr const char* EffectsPreference = "vantreth.audio.effects";
    static constexpr std::array<float, 4> AmbienceVolumes = {0, 0.3f, 0.65f, 0.95f};
    static constexpr std::array<float, 4> EffectsVolumes = {0, 0.32f, 0.52f, 0.72f};

    // The one that was created last, or none.
    static VantrethAudio* Instance();

    void OnCreated() override;

    void PlayUiTap();
    // Wood, stone and water can be heard; the other kinds are silent.
    void PlayResource(ResourceKind kind);
    void PlayBuild();
    void PlayFire();
    void PlaySocial();
    void PlayCombat();
    void PlayReward();

    // 0 (off) to 3 (full). The levels outlive the program.
    int AmbienceLevel() const { return ambienceLevel; }
    int EffectsLevel() const { return effectsLevel; }
    void CycleAmbienceLevel();
    void CycleEffectsLevel();
    const char* AmbienceLabel() const { return Label(ambienceLevel); }
    const char* EffectsLabel() const { return Label(effectsLevel); }

private:
    enum class Cue
    {
        Tap,
        Wood,
        Stone,
        Water,
        Fire,
        Build,
        Social,
        Combat,
        Reward,
        Count
    };

    static const char* Label(int level);
    // The pitch also bends what still sounds of earlier cues.
    void Play(Cue cue, float volumeScale, float lowestPitch, float highestPitch);
    void ApplyLevels();
    void Cycle(int& level, const char* preference);

    std::array<std::shared_ptr<SoundClip>, static_cast<int>(Cue::Count)> clips;
    Handle<SoundSource> ambienceSource;
    Handle<SoundSource> effectsSource;
    int ambienceLevel = 0;
    int effectsLevel = 0;
};
}
