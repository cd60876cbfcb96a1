/*
 * Holds the state that all drawing shares: whether there are graphics, whether draws rest, the
 * target, the frame's counts and the number of the current device. Start and Stop raise that
 * number, and an object is lost when the number it stored in Hold differs. SetTarget remembers
 * where pictures go, so that ReturnToTarget can restore it after a depth map.
 */
#include "engine/draw/GraphicsDevice.h"

#include "engine/core/Log.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <cmath>
#include <utility>

namespace Engine
{
namespace
{
bool hasGraphics = false;
bool drawsRest = false;
// From the first Start or Stop on it is above 0, so an object that has held nothing yet counts as
// lost.
unsigned currentEpoch = 0;
DrawCounts counts;
unsigned target = 0;
int targetWidth = 0;
int targetHeight = 0;

const char* NameOfError(GLenum error)
{
    switch (error)
    {
    case GL_INVALID_ENUM: return "invalid enumeration";
    case GL_INVALID_VALUE: return "invalid value";
    case GL_INVALID_OPERATION: return "invalid operation";
    case GL_INVALID_FRAMEBUFFER_OPERATION: return "incomplete target";
    case GL_OUT_OF_MEMORY: return "out of memory";
    default: return "unknown error";
    }
}
}

// ---- GraphicsDevice

void GraphicsDevice::Start(bool withGraphics)
{
    hasGraphics = withGraphics;
    ++currentEpoch;
    counts = {};
    if (!hasGraphics) return;
    glFrontFace(GL_CW);
    // Rows lie without gaps. With the library's default of 4, a row of 5 one-byte texels would be
    // read as 8 bytes.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    // Takes colours already multiplied by alpha: at alpha 0.25 the colour is added whole to 0.75
    // of what is there.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

void GraphicsDevice::Stop()
{
    hasGraphics = false;
    ++currentEpoch;
}

bool GraphicsDevice::HasGraphics() { return hasGraphics; }
void GraphicsDevice::LetDrawsRest(bool value) { drawsRest = value; }
bool GraphicsDevice::DoesDraw() { return hasGraphics && !drawsRest; }

// Leaves zeros behind, so the next frame, or a second drawing of this one, counts from the start.
DrawCounts GraphicsDevice::TakeCounts() { return std::exchange(counts, {}); }

void GraphicsDevice::SetCounts(const DrawCounts& value) { counts = value; }

void GraphicsDevice::CountCall(int instances)
{
    ++counts.Calls;
    counts.Instances += instances;
}

void GraphicsDevice::CountBytes(std::size_t bytes) { counts.BytesSent += static_cast<std::int64_t>(bytes); }

void GraphicsDevice::ReportErrors(std::string_view where)
{
    if (!hasGraphics) return;
    // Several errors can be waiting and each call returns just one, so it asks until none is left.
    for (GLenum error = glGetError(); error != GL_NO_ERROR; error = glGetError())
        LogError("Drawing failed (" + std::string(where) + "): " + NameOfError(error) + ".");
}

void GraphicsDevice::SetTarget(unsigned framebuffer, int width, int height)
{
    target = framebuffer;
    targetWidth = width;
    targetHeight = height;
    ReturnToTarget();
}

void GraphicsDevice::ReturnToTarget()
{
    if (!hasGraphics) return;
    glBindFramebuffer(GL_FRAMEBUFFER, target);
    glViewport(0, 0, targetWidth, targetHeight);
}

void GraphicsDevice::Clear(const Color& color)
{
    if (!DoesDraw()) return;
    // Clearing respects the clip and the depth switch.
    ClearClip();
    glDepthMask(GL_TRUE);
    glClearColor(color.R, color.G, color.B, 1);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

void GraphicsDevice::SetClip(const Rect& rectangle)
{
    if (!hasGraphics) return;
    const auto pixel = [](float value, int end) {
        return static_cast<int>(std::lround(std::clamp(value, 0.0f, static_cast<float>(end))));
    };
    // Edges are rounded rather than sizes, so rectangles that meet at 10.4 both end up at 10,
    // without a gap or an overlap.
    const int left = pixel(rectangle.X, targetWidth), right = pixel(rectangle.Right(), targetWidth);
    const int top = pixel(rectangle.Y, targetHeight), bottom = pixel(rectangle.Bottom(), targetHeight);
    glEnable(GL_SCISSOR_TEST);
    // The library counts from the bottom: in a target 600 high, a clip from 50 to 150 starts at
    // 450 and is 100 high. Negative sizes would be an error, so they become 0, which lets nothing
    // through.
    glScissor(left, targetHeight - bottom, std::max(right - left, 0), std::max(bottom - top, 0));
}

void GraphicsDevice::ClearClip()
{
    if (hasGraphics) glDisable(GL_SCISSOR_TEST);
}

void DrawState::Apply() const
{
    // Applied while draws rest too, as only missing graphics stop it.
    if (!hasGraphics) return;
    const auto set = [](GLenum switchName, bool on) { on ? glEnable(switchName) : glDisable(switchName); };
    set(GL_DEPTH_TEST, TestsDepth);
    glDepthMask(WritesDepth ? GL_TRUE : GL_FALSE);
    set(GL_CULL_FACE, HidesBackFaces);
    set(GL_BLEND, Blends);
    set(GL_POLYGON_OFFSET_FILL, DepthBias != 0);
    // Smaller depths are nearer, hence the minus. The slope factor is 0, so tilted faces get no
    // extra shift.
    glPolygonOffset(0, -DepthBias);
}

// ---- Objects

bool DeviceObject::IsLost() const { return epoch != currentEpoch; }

// A name of 0 may be held as well: without graphics the object then still counts as sent until the
// device changes.
void DeviceObject::Hold(unsigned newName)
{
    name = newName;
    epoch = currentEpoch;
}
}
