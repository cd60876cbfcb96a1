#include "engine/sound/Sound.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>

#include <chrono>
#include <fcntl.h>
#include <unistd.h>

namespace Engine
{
namespace
{
ALCdevice* device = nullptr;
ALCcontext* context = nullptr;
unsigned openings = 0;

// The libraries below complain on standard error about every kind of device that is not there.
class Hush
{
public:
    Hush() : errors(dup(STDERR_FILENO))
    {
        const int nowhere = open("/dev/null", O_WRONLY | O_CLOEXEC);
        if (errors >= 0 && nowhere >= 0) dup2(nowhere, STDERR_FILENO);
        if (nowhere >= 0) close(nowhere);
    }
    ~Hush()
    {
        if (errors < 0) return;
        dup2(errors, STDERR_FILENO);
        close(errors);
    }
    Hush(const Hush&) = delete;
    Hush& operator=(const Hush&) = delete;

private:
    const int errors;
};
}

unsigned Sound::epoch = 0;

bool Sound::Open()
{
    Close();
    const Hush hush;
    device = alcOpenDevice(nullptr);
    if (device) context = alcCreateContext(device, nullptr);
    return Start();
}

bool Sound::OpenForReading(int rate)
{
    Close();
    const auto open =
        reinterpret_cast<LPALCLOOPBACKOPENDEVICESOFT>(alcGetProcAddress(nullptr, "alcLoopbackOpenDeviceSOFT"));
    if (!open) return false;
    device = open(nullptr);
    const ALCint format[] = {
        ALC_FORMAT_CHANNELS_SOFT, ALC_MONO_SOFT, ALC_FORMAT_TYPE_SOFT, ALC_FLOAT_SOFT, ALC_FREQUENCY, rate, 0};
    if (device) context = alcCreateContext(device, format);
    return Start();
}

bool Sound::Start()
{
    if (!context || !alcMakeContextCurrent(context))
    {
        Close();
        return false;
    }
    epoch = ++openings;
    return true;
}

std::vector<float> Sound::Render(int count)
{
    static const auto render =
        reinterpret_cast<LPALCRENDERSAMPLESSOFT>(alcGetProcAddress(nullptr, "alcRenderSamplesSOFT"));
    std::vector<float> samples(static_cast<std::size_t>(count));
    if (epoch && render) render(device, samples.data(), count);
    return samples;
}

void Sound::Follow()
{
    using Clock = std::chrono::steady_clock;
    static Clock::time_point next;
    // Whoever never had a device is not asked for one again and again.
    if (!openings || Clock::now() < next) return;
    next = Clock::now() + std::chrono::seconds(2);
    ALCint isConnected = ALC_FALSE;
    if (device) alcGetIntegerv(device, ALC_CONNECTED, 1, &isConnected);
    if (!isConnected) Open();
}

void Sound::Close()
{
    epoch = 0;
    alcMakeContextCurrent(nullptr);
    if (context) alcDestroyContext(context);
    if (device) alcCloseDevice(device);
    context = nullptr;
    device = nullptr;
}
}
