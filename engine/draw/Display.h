#pragma once

#include "engine/draw/Picture.h"
#include "engine/draw/QuadList.h"

#include <cstdint>
#include <string_view>

struct SDL_Window;

// The place where pictures appear. It is opened once, in one of three ways, and everything else behaves the same in all
// of them. The frame's drawing step draws the scene; interfaces add their quads in steps of their own, in any order of
// registration. Whoever runs the frames calls Present after each.
namespace Engine
{
enum class DisplayMode
{
    Window,
    // Real drawing without a screen.
    Offscreen,
    // Everything but the drawing itself: calls, instances and bytes are counted.
    Counting,
    // No picture at all, for runs faster than real time.
    None
};

// What one frame cost the device.
struct DrawCounts
{
    int Calls = 0;
    int Instances = 0;
    std::int64_t BytesSent = 0;
};

class Display
{
public:
    // False, with an error in the log, when no window or no device can be had; the display is then open without
    // drawing, so that the program can say so and end, or go on.
    static bool Open(DisplayMode mode, int width, int height, std::string_view title = {});
    static void Close();

    static DisplayMode Mode();
    // None without a window.
    static SDL_Window* Window();

    // Framebuffer pixels, fixed from one Present to the next.
    static int Width();
    static int Height();
    static void Resize(int width, int height);
    static void SetFullScreen(bool value);

    // Draws on top of everything that this frame has drawn so far.
    static void Draw(const QuadList& list);
    static void Present();

    // The frame as a person would see it; to be asked for before Present. Empty without drawing.
    static Picture Read();

    // For runs of many frames of which few are looked at: everything is worked out, sent and counted as ever, but only
    // a frame that is read is really drawn.
    static void DrawOnlyWhenRead(bool value) { drawsOnlyWhenRead = value; }

    // Of the frame that was presented last.
    static const DrawCounts& Counts();

private:
    static void BeginPicture();
    static void DrawNow();

    static bool drawsOnlyWhenRead;
};
}
