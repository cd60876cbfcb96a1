#pragma once

#include <vector>

// The loudspeaker. It is opened once, by whoever wants to hear something; a machine without one, or a program that
// never opens it, is silent and notices no difference.
namespace Engine
{
class Sound
{
public:
    // False when there is no device.
    static bool Open();
    // Mixes into memory instead, one channel, for whoever reads the samples with Render.
    static bool OpenForReading(int rate);
    static std::vector<float> Render(int count);
    static void Close();
    // To be called in each frame. A device may leave while it plays, as a headset does that is switched off; another
    // one takes its place.
    static void Follow();

    static bool IsOpen() { return epoch != 0; }
    // A new number for each opening, 0 while closed: what was made for an earlier one is gone.
    static unsigned Epoch() { return epoch; }

private:
    static bool Start();
    static unsigned epoch;
};
}
