/*
 * Opens the window or the offscreen target, and takes each frame from its first draw to its
 * presentation. BeginPicture starts a picture once, from whichever of the drawing step, Draw, Read
 * or Present comes first; Draw puts quads above the scene, and Present ends the frame. While draws
 * rest, the quad lists are kept so that Read can have DrawNow draw the whole frame again. The size
 * and the begun flag are shared by all of this, and a graphics context must exist before the
 * device starts.
 */
#include "engine/draw/Display.h"

#include "engine/core/Application.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/draw/DeviceTextures.h"
#include "engine/draw/GraphicsDevice.h"
#include "engine/draw/QuadDrawer.h"
#include "engine/draw/SceneDrawer.h"
#include "engine/input/Screen.h"

#include <GLES3/gl3.h>
#include <SDL2/SDL.h>

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

namespace Engine
{
namespace
{
DisplayMode mode = DisplayMode::None;
SDL_Window* window = nullptr;
SDL_GLContext context = nullptr;
int width = 0;
int height = 0;
bool pictureBegun = false;
DrawCounts lastCounts;

// What lies above the scene of this frame, in case that it is drawn after all.
std::vector<QuadList> above;
// How many lists belong to this frame. The vector itself is not emptied, so its entries are
// overwritten in later frames instead of being made anew.
std::size_t aboveCount = 0;

// Without a screen the picture has a size of its own, which the platform's invisible window would not follow.
struct OwnTarget
{
    GLuint Framebuffer = 0;
    GLuint Color = 0;
    GLuint Depth = 0;

    // Uses the shared width and height, which must be set before.
    void Create()
    {
        glGenFramebuffers(1, &Framebuffer);
        glGenRenderbuffers(1, &Color);
        glGenRenderbuffers(1, &Depth);
        glBindRenderbuffer(GL_RENDERBUFFER, Color);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, width, height);
        glBindRenderbuffer(GL_RENDERBUFFER, Depth);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, width, height);
        glBindFramebuffer(GL_FRAMEBUFFER, Framebuffer);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, Color);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, Depth);
    }

    void Delete()
    {
        if (!Framebuffer) return;
        glDeleteFramebuffers(1, &Framebuffer);
        glDeleteRenderbuffers(1, &Color);
        glDeleteRenderbuffers(1, &Depth);
        // Also makes BeginPicture aim at framebuffer 0, the window's own, when a window is opened
        // next.
        Framebuffer = 0;
    }
};
OwnTarget ownTarget;

void FollowWindow()
{
    if (mode != DisplayMode::Window) return;
    // Counted in pixels, which on dense screens can be more than the window's size.
    SDL_GL_GetDrawableSize(window, &width, &height);
    Screen::SetSize(width, height);
}

bool OpenWindow(std::string_view title)
{
    // The hint must come before the video system starts, since the driver is chosen there.
    if (mode == DisplayMode::Offscreen) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;
    // Without any screen the platform falls back to one that nobody can see.
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    // Whoever named a driver in the environment gets it, even one without a screen.
    if (mode == DisplayMode::Window && !SDL_getenv("SDL_VIDEODRIVER") && (driver == "offscreen" || driver == "dummy"))
    {
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        // Set after shutting down, so that this is the message Open finds and logs.
        SDL_SetError("This machine has no screen.");
        return false;
    }

    // These are requests for the context and must be set before the window is created.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    const Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    window = SDL_CreateWindow(std::string(title).c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                              flags);
    if (!window) return false;
    context = SDL_GL_CreateContext(window);
    // The window remains stored; Open then calls Close, which destroys it.
    if (!context) return false;
    // The frame rate is the program's own choice.
    SDL_GL_SetSwapInterval(0);
    return true;
}
}

// Looked at when a picture begins, so a change made later in the frame counts from the next
// picture.
bool Display::drawsOnlyWhenRead = false;

bool Display::Open(DisplayMode newMode, int newWidth, int newHeight, std::string_view title)
{
    Close();
    static bool drawsInFrames = false;
    // Registered once for the whole run, as opening again would otherwise add a second step. While
    // the display is closed, BeginPicture returns at once.
    if (!drawsInFrames) Application::AddStep(FrameStep::Drawing, [] { BeginPicture(); });
    drawsInFrames = true;

    mode = newMode;
    width = std::max(newWidth, 1);
    height = std::max(newHeight, 1);
    const bool hasGraphics = mode == DisplayMode::Window || mode == DisplayMode::Offscreen;
    if (hasGraphics && !OpenWindow(title))
    {
        LogError(std::string("No picture can be shown: ") + SDL_GetError());
        Close();
        return false;
    }

    // A window may not get the size asked for, and a dense screen can turn 1280 by 720 into 2560
    // by 1440. The line after it passes on the size in the other modes too.
    FollowWindow();
    Screen::SetSize(width, height);
    GraphicsDevice::Start(hasGraphics);
    if (mode == DisplayMode::Offscreen) ownTarget.Create();
    return true;
}

// May be called when nothing is open. The target goes while its context still exists, the context
// before its window. Stopping the device marks what other objects still hold as lost, so their
// destructors do not call into a context that is gone.
void Display::Close()
{
    if (context)
    {
        ownTarget.Delete();
        SDL_GL_DeleteContext(context);
    }
    if (window)
    {
        SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }
    context = nullptr;
    window = nullptr;
    mode = DisplayMode::None;
    pictureBegun = false;
    GraphicsDevice::Stop();
}

DisplayMode Display::Mode() { return mode; }
SDL_Window* Display::Window() { return window; }
int Display::Width() { return width; }
int Display::Height() { return height; }

void Display::Resize(int newWidth, int newHeight)
{
    newWidth = std::max(newWidth, 1);
    newHeight = std::max(newHeight, 1);
    // The window is only asked here; Width and Height follow at the next Present. The other modes
    // change at once.
    if (mode == DisplayMode::Window) return SDL_SetWindowSize(window, newWidth, newHeight);
    if (width == newWidth && height == newHeight) return;
    width = newWidth;
    height = newHeight;
    Screen::SetSize(width, height);
    if (mode != DisplayMode::Offscreen) return;
    ownTarget.Delete();
    ownTarget.Create();
    // The new target is empty, so the next use draws the scene from the start.
    pictureBegun = false;
}

void Display::SetFullScreen(bool value)
{
    if (mode != DisplayMode::Window) return;
    // Where no window manager runs, nobody else would make the window as large as the screen.
    SDL_Rect screen;
    if (value && SDL_GetDisplayBounds(SDL_GetWindowDisplayIndex(window), &screen) == 0)
    {
        SDL_SetWindowPosition(window, screen.x, screen.y);
        SDL_SetWindowSize(window, screen.w, screen.h);
    }
    SDL_SetWindowFullscreen(window, value ? SDL_WINDOW_FULLSCREEN_DESKTOP : 0);
}

void Display::BeginPicture()
{
    if (pictureBegun || mode == DisplayMode::None) return;
    pictureBegun = true;
    aboveCount = 0;
    // Must be settled before DrawScene, which is the first to draw.
    GraphicsDevice::LetDrawsRest(drawsOnlyWhenRead);
    GraphicsDevice::SetTarget(ownTarget.Framebuffer, width, height);
    DrawScene(static_cast<float>(Time::UnscaledStep()));
}

// Does nothing if the frame was really drawn already, so reading twice does not draw twice.
// Afterwards draws no longer rest, and later quads of this frame go straight to the target.
void Display::DrawNow()
{
    if (!GraphicsDevice::HasGraphics() || GraphicsDevice::DoesDraw()) return;
    GraphicsDevice::LetDrawsRest(false);
    // The frame was counted already.
    const DrawCounts counts = GraphicsDevice::TakeCounts();
    GraphicsDevice::SetTarget(ownTarget.Framebuffer, width, height);
    // The step is 0 because BeginPicture has passed on this frame's time already.
    DrawScene(0);
    for (std::size_t i = 0; i < aboveCount; ++i) DrawQuads(above[i], width, height);
    // Puts the saved numbers back: a frame of 40 calls stays at 40, though the second drawing
    // counted its own.
    GraphicsDevice::SetCounts(counts);
}

void Display::Draw(const QuadList& list)
{
    if (mode == DisplayMode::None) return;
    BeginPicture();
    DrawQuads(list, width, height);
    // Only a picture that may still be drawn needs its lists; in the counting mode none are kept.
    if (GraphicsDevice::DoesDraw() || !GraphicsDevice::HasGraphics()) return;
    if (aboveCount == above.size()) above.emplace_back();
    above[aboveCount++] = list;
}

void Display::Present()
{
    // Gives a frame in which nothing asked for a picture its scene all the same.
    BeginPicture();
    GraphicsDevice::ReportErrors("frame");
    if (mode == DisplayMode::Window) SDL_GL_SwapWindow(window);
    else if (mode == DisplayMode::Offscreen) glFlush();
    DeviceTextures::Trim();
    // After the swap, so that the size cannot change in the middle of a picture.
    FollowWindow();
    lastCounts = GraphicsDevice::TakeCounts();
    pictureBegun = false;
}

Picture Display::Read()
{
    Picture picture;
    if (!GraphicsDevice::HasGraphics()) return picture;
    BeginPicture();
    DrawNow();
    picture.Width = width;
    picture.Height = height;
    const std::size_t row = static_cast<std::size_t>(width) * 4;
    picture.Pixels.resize(row * height);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, picture.Pixels.data());
    // The device counts rows from the bottom.
    for (int y = 0; y < height / 2; ++y)
        std::swap_ranges(picture.Pixels.begin() + y * row, picture.Pixels.begin() + (y + 1) * row,
                         picture.Pixels.begin() + (height - 1 - y) * row);
    // Blending leaves arbitrary alpha in the target, but the picture is meant to be opaque.
    for (std::size_t i = 3; i < picture.Pixels.size(); i += 4) picture.Pixels[i] = 255;
    return picture;
}

const DrawCounts& Display::Counts() { return lastCounts; }
}
