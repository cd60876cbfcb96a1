#pragma once

#include "engine/core/Component.h"
#include "engine/sound/SoundClip.h"

#include <memory>
#include <optional>
#include <vector>

// Plays clips, everywhere equally loud: one of its own, perhaps in a loop, and any number of short ones over each
// other. Falls silent with its object.
namespace Engine
{
class SoundSource final : public Component
{
public:
    void SetClip(std::shared_ptr<const SoundClip> value);
    void SetLooping(bool value);
    // From the beginning.
    void Play();
    void Stop();

    // At this share of the source's volume.
    void PlayOnce(std::shared_ptr<const SoundClip> once, float volumeScale = 1);

    // Both count at once, also for what still sounds.
    void SetVolume(float value);
    void SetPitch(float value);
    float Volume() const { return volume; }
    float Pitch() const { return pitch; }

    void OnUpdate() override;
    void OnDisabled() override;
    void OnPaused(bool paused) override;

private:
    struct Voice
    {
        unsigned Id = 0;
        unsigned Epoch = 0;
        std::shared_ptr<const SoundClip> Clip;
        float Scale = 1;
        bool IsOwn = false;
    };

    void Start(std::shared_ptr<const SoundClip> sound, float scale, bool isOwn);
    void Apply(const Voice& voice) const;
    void ApplyAll();
    template <class Ends>
    void Release(const Ends& ends);

    std::shared_ptr<const SoundClip> clip;
    std::vector<Voice> voices;
    float volume = 1;
    float pitch = 1;
    bool isLooping = false;
    // On which opening of the loudspeaker its own clip began; nothing once it was stopped.
    std::optional<unsigned> ownEpoch;
};

// Marks where the player listens from. Nothing has a place in space yet, so it changes nothing.
class SoundListener final : public Component
{};
}
