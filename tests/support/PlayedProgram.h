#pragma once

#include "engine/core/Time.h"
#include "engine/math/Vector.h"

#include <functional>

// The running program between two acts of a player: a clock that only its frames move on, and a screen that nobody
// touches yet. Fixtures, driver, pictures and benchmarks all play this one. Whatever is in the scene ends with it.
namespace Engine
{
class PlayedProgram
{
public:
    explicit PlayedProgram(std::int64_t utc = 1'700'000'000);
    virtual ~PlayedProgram();
    PlayedProgram(const PlayedProgram&) = delete;
    PlayedProgram& operator=(const PlayedProgram&) = delete;

    // A step; its picture can be read until the next one begins. Time stands still while the answer of a service is on
    // its way, so that no time-out passes before it can come.
    virtual void Frame();
    // Two are enough for an interface to be laid out anew.
    void Frames(int count = 2);
    // One of this length, whatever is on its way.
    void RunFrame(double seconds);
    // Until so much unscaled time has passed.
    void Play(double seconds);
    // Until it holds. False when so much time has passed first.
    virtual bool Until(const std::function<bool()>& condition, double seconds);

    // As if the player turned the device or pulled at the window. The insets are those of its left, top, right and
    // bottom.
    static void SetScreen(int width, int height, const Vector4& insets = Vector4(0));
    // As the platform would end it. Another start can follow.
    virtual void End();

    ManualClock Clock;
    // The length of a frame in seconds.
    double Step = 1 / 60.0;
    // A frame ends when the thread for files has done its work. Otherwise seconds would pass during one save.
    bool WaitsForFiles = true;

protected:
    // The last picture is presented only now, in case somebody wanted to look at it.
    void Present();

private:
    bool hasPicture = false;
};
}
