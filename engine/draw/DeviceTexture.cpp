/*
 * Creates, fills and binds the device's textures and the depth maps that a scene can be drawn
 * into. A texture goes through Create, then SendPart, then MakeSmallerCopies if it is a pattern,
 * and ShowCopy picks the level that is sampled. A depth map makes itself anew in Begin when its
 * size or the device has changed. Without graphics, sizes and bytes are still tracked but the
 * library is not called.
 */
#include "engine/draw/GraphicsDevice.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <bit>

namespace Engine
{
namespace
{
struct TexelLayout
{
    GLenum Internal;
    GLenum Format;
    GLenum Type;
    int Bytes;
};

// No program reads here, so that a texture may be sent between a program's own and the draw.
constexpr int SendingUnit = 7;

TexelLayout LayoutOf(TexelFormat format)
{
    switch (format)
    {
    case TexelFormat::Rgba8: return {GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE, 4};
    case TexelFormat::R8: return {GL_R8, GL_RED, GL_UNSIGNED_BYTE, 1};
    // Integer texels need the integer transfer format and can only be sampled without smoothing,
    // so isSmooth must be false for them.
    case TexelFormat::Rgba32Bits: return {GL_RGBA32UI, GL_RGBA_INTEGER, GL_UNSIGNED_INT, 16};
    }
    return {};
}
}

DeviceTexture::~DeviceTexture()
{
    const GLuint held = Name();
    if (held) glDeleteTextures(1, &held);
}

void DeviceTexture::Create(int width, int height, TexelFormat newFormat, bool isSmooth, bool isPattern)
{
    GLuint held = Name();
    // The storage made below cannot change its size or format, so a new texture takes the place of
    // the old one.
    if (held) glDeleteTextures(1, &held);
    held = 0;
    format = newFormat;
    shownCopy = 0;
    if (GraphicsDevice::HasGraphics())
    {
        glGenTextures(1, &held);
        glActiveTexture(GL_TEXTURE0 + SendingUnit);
        glBindTexture(GL_TEXTURE_2D, held);
        const TexelLayout layout = LayoutOf(format);
        // Enough levels to halve the longer side down to 1: a side of 512 gives 10, and 300 gives
        // 9 (300, 150, 75, 37, 18, 9, 4, 2, 1).
        const int levels = isPattern ? std::bit_width(static_cast<unsigned>(std::max(width, height))) : 1;
        glTexStorage2D(GL_TEXTURE_2D, levels, layout.Internal, width, height);
        const GLint filter = isSmooth ? GL_LINEAR : GL_NEAREST, edge = isPattern ? GL_REPEAT : GL_CLAMP_TO_EDGE;
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, edge);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, edge);
    }
    Hold(held);
}

void DeviceTexture::SendPart(int x, int y, int width, int height, const void* texels)
{
    const TexelLayout layout = LayoutOf(format);
    GraphicsDevice::CountBytes(static_cast<std::size_t>(width) * height * layout.Bytes);
    if (!GraphicsDevice::HasGraphics()) return;
    Bind(SendingUnit);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, layout.Format, layout.Type, texels);
}

void DeviceTexture::MakeSmallerCopies()
{
    if (!GraphicsDevice::HasGraphics()) return;
    // The smaller copies are worked out from the base level, so that must be the full texture
    // again first.
    ShowCopy(0);
    Bind(SendingUnit);
    glGenerateMipmap(GL_TEXTURE_2D);
}

void DeviceTexture::ShowCopy(int level)
{
    if (!GraphicsDevice::HasGraphics() || shownCopy == level) return;
    shownCopy = level;
    Bind(SendingUnit);
    // The minifying filter set in Create uses no smaller copies by itself; it reads the base
    // level, so moving that level chooses the copy for every pixel.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_BASE_LEVEL, level);
}

void DeviceTexture::Bind(int unit) const
{
    if (!GraphicsDevice::HasGraphics()) return;
    glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
    glBindTexture(GL_TEXTURE_2D, Name());
}

DeviceDepthMap::~DeviceDepthMap()
{
    const GLuint held = Name();
    if (!held) return;
    glDeleteTextures(1, &held);
    // The framebuffer is made together with the texture, so the texture's name stands for both.
    glDeleteFramebuffers(1, &framebuffer);
}

void DeviceDepthMap::Begin(int newSize)
{
    if (IsLost() || size != newSize)
    {
        GLuint held = Name();
        if (held)
        {
            glDeleteTextures(1, &held);
            glDeleteFramebuffers(1, &framebuffer);
        }
        held = 0;
        size = newSize;
        if (GraphicsDevice::HasGraphics())
        {
            glGenTextures(1, &held);
            glActiveTexture(GL_TEXTURE0);
            glBindTexture(GL_TEXTURE_2D, held);
            glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH_COMPONENT24, size, size);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
            // Makes a shadow sampler return the result of a comparison instead of the depth; with
            // the linear filter, neighbouring results can be blended.
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
            glGenFramebuffers(1, &framebuffer);
            glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
            glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, held, 0);
        }
        Hold(held);
    }
    // While draws rest, the map exists but is neither bound nor cleared.
    if (!GraphicsDevice::DoesDraw()) return;
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glViewport(0, 0, size, size);
    // Clearing respects the depth switch, which an earlier DrawState may have left off.
    glDepthMask(GL_TRUE);
    glClear(GL_DEPTH_BUFFER_BIT);
}

void DeviceDepthMap::Bind(int unit) const
{
    if (!GraphicsDevice::HasGraphics()) return;
    glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
    glBindTexture(GL_TEXTURE_2D, Name());
}
}
