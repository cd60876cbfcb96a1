#include "engine/sound/SoundClip.h"

#include "engine/sound/Sound.h"

#include <AL/al.h>
#include <AL/alext.h>

namespace Engine
{
SoundClip::SoundClip(std::string_view name, std::span<const float> samples, int rate)
    : name(name), epoch(Sound::Epoch())
{
    if (!Sound::IsOpen()) return;
    alGenBuffers(1, &buffer);
    alBufferData(buffer, AL_FORMAT_MONO_FLOAT32, samples.data(), static_cast<ALsizei>(samples.size_bytes()), rate);
}

SoundClip::~SoundClip()
{
    if (Buffer()) alDeleteBuffers(1, &buffer);
}

unsigned SoundClip::Buffer() const { return Sound::IsOpen() && epoch == Sound::Epoch() ? buffer : 0; }
}
