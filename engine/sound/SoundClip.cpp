#include "engine/sound/SoundClip.h"

#include "engine/sound/Sound.h"

#include <AL/al.h>
#include <AL/alext.h>

namespace Engine
{
SoundClip::SoundClip(std::string_view name, std::span<const float> samples, int rate)
    : name(name), samples(samples.begin(), samples.end()), rate(rate)
{}

SoundClip::~SoundClip()
{
    if (buffer && epoch == Sound::Epoch()) alDeleteBuffers(1, &buffer);
}

unsigned SoundClip::Buffer() const
{
    if (epoch == Sound::Epoch()) return buffer;
    epoch = Sound::Epoch();
    buffer = 0;
    if (!Sound::IsOpen()) return 0;
    alGenBuffers(1, &buffer);
    alBufferData(buffer, AL_FORMAT_MONO_FLOAT32, samples.data(), static_cast<ALsizei>(samples.size() * sizeof(float)),
                 rate);
    return buffer;
}
}
