#include "engine/sound/SoundSource.h"

#include "engine/sound/Sound.h"

#include <AL/al.h>

#include <algorithm>

namespace Engine
{
void SoundSource::SetClip(std::shared_ptr<const SoundClip> value)
{
    Stop();
    clip = std::move(value);
}

void SoundSource::SetLooping(bool value)
{
    isLooping = value;
    ApplyAll();
}

void SoundSource::Play()
{
    Stop();
    ownEpoch = Sound::Epoch();
    Start(clip, 1, true);
}

void SoundSource::Stop()
{
    ownEpoch.reset();
    Release([](const Voice& voice) { return voice.IsOwn; });
}

void SoundSource::PlayOnce(std::shared_ptr<const SoundClip> once, float volumeScale)
{
    Release([](const Voice& voice) {
        ALint state = AL_STOPPED;
        alGetSourcei(voice.Id, AL_SOURCE_STATE, &state);
        return !voice.IsOwn && state == AL_STOPPED;
    });
    Start(std::move(once), volumeScale, false);
}

void SoundSource::SetVolume(float value)
{
    volume = value;
    ApplyAll();
}

void SoundSource::SetPitch(float value)
{
    pitch = value;
    ApplyAll();
}

// A loop goes on when there is another device, also when it began without any.
void SoundSource::OnUpdate()
{
    if (isLooping && ownEpoch && Sound::IsOpen() && ownEpoch != Sound::Epoch()) Play();
}

void SoundSource::OnDisabled()
{
    ownEpoch.reset();
    Release([](const Voice&) { return true; });
}

void SoundSource::OnPaused(bool paused)
{
    if (!Sound::IsOpen()) return;
    for (const Voice& voice : voices)
    {
        ALint state = AL_STOPPED;
        if (voice.Epoch == Sound::Epoch()) alGetSourcei(voice.Id, AL_SOURCE_STATE, &state);
        if (paused && state == AL_PLAYING) alSourcePause(voice.Id);
        if (!paused && state == AL_PAUSED) alSourcePlay(voice.Id);
    }
}

// ---- Voices

void SoundSource::Start(std::shared_ptr<const SoundClip> sound, float scale, bool isOwn)
{
    if (!IsActive() || !sound || !sound->Buffer()) return;
    Voice voice{0, Sound::Epoch(), std::move(sound), scale, isOwn};
    alGetError();
    alGenSources(1, &voice.Id);
    // More than the device can mix at once: nobody would make this one out anyway.
    if (alGetError() != AL_NO_ERROR) return;

    alSourcei(voice.Id, AL_SOURCE_RELATIVE, AL_TRUE);
    alSourcei(voice.Id, AL_BUFFER, static_cast<ALint>(voice.Clip->Buffer()));
    Apply(voice);
    alSourcePlay(voice.Id);
    voices.push_back(std::move(voice));
}

void SoundSource::Apply(const Voice& voice) const
{
    alSourcef(voice.Id, AL_GAIN, std::max(volume * voice.Scale, 0.0f));
    alSourcef(voice.Id, AL_PITCH, std::max(pitch, 0.01f));
    alSourcei(voice.Id, AL_LOOPING, voice.IsOwn && isLooping);
}

void SoundSource::ApplyAll()
{
    for (const Voice& voice : voices)
        if (voice.Epoch == Sound::Epoch()) Apply(voice);
}

template <class Ends>
void SoundSource::Release(const Ends& ends)
{
    std::erase_if(voices, [&](const Voice& voice) {
        if (voice.Epoch != Sound::Epoch()) return true;
        if (!ends(voice)) return false;
        alDeleteSources(1, &voice.Id);
        return true;
    });
}
}
