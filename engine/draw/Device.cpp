/*
 * Wraps OpenGL ES 3 for the drawing code: global state and the current target, then buffers,
 * textures, depth maps, vertex arrays and shader programs. Each object remembers the epoch in
 * which it got its name; Start and Stop raise the epoch, so older names count as lost and most
 * objects make new ones at their next use. Without graphics the GL work is skipped, while the
 * counts and the objects' bookkeeping go on. Programs and vertex arrays must be bound before
 * values, inputs or draws are given to them.
 */
#include "engine/draw/Device.h"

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
// Compared with the epoch stored in each DeviceObject; a difference means the object's name is
// from an earlier start.
unsigned currentEpoch = 0;
DrawCounts counts;
// The target is remembered so that ReturnToTarget can bring it back after a depth map has bound
// its own framebuffer.
unsigned target = 0;
int targetWidth = 0;
int targetHeight = 0;

// What glTexStorage2D and glTexSubImage2D need to agree on for one format; Bytes is the size of
// one texel, for the counts.
struct TexelLayout
{
    GLenum Internal;
    GLenum Format;
    GLenum Type;
    int Bytes;
};

TexelLayout LayoutOf(TexelFormat format)
{
    switch (format)
    {
    case TexelFormat::Rgba8: return {GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE, 4};
    case TexelFormat::R8: return {GL_R8, GL_RED, GL_UNSIGNED_BYTE, 1};
    case TexelFormat::Rgba32Float: return {GL_RGBA32F, GL_RGBA, GL_FLOAT, 16};
    // Integer texels need the INTEGER format and cannot be filtered, so such a texture has to be
    // created with isSmooth false.
    case TexelFormat::Rgba32Bits: return {GL_RGBA32UI, GL_RGBA_INTEGER, GL_UNSIGNED_INT, 16};
    }
    return {};
}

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

// ---- Device

void Device::Start(bool withGraphics)
{
    hasGraphics = withGraphics;
    // Raised before anything is drawn, so that objects kept from an earlier start build themselves
    // again in the new context.
    ++currentEpoch;
    counts = {};
    if (!hasGraphics) return;
    // GL takes counterclockwise triangles as front by default; here clockwise ones are, and
    // HidesBackFaces culls by that.
    glFrontFace(GL_CW);
    // Rows of texels lie tightly packed. With GL's default of 4, a one-byte texture 3 wide would
    // be read as if each row took 4 bytes.
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    // Colors are expected to be multiplied by their alpha already. A color with alpha 0 is
    // therefore added as pure light.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

void Device::Stop()
{
    hasGraphics = false;
    ++currentEpoch;
}

bool Device::HasGraphics() { return hasGraphics; }

// Returns the counts and sets them to zero in one step, so each call covers the time since the one
// before.
DrawCounts Device::TakeCounts() { return std::exchange(counts, {}); }

void Device::ReportErrors(std::string_view where)
{
    if (!hasGraphics) return;
    // glGetError hands out one error per call, so it is asked until none is left.
    for (GLenum error = glGetError(); error != GL_NO_ERROR; error = glGetError())
        LogError("Drawing failed (" + std::string(where) + "): " + NameOfError(error) + ".");
}

// Has to come before SetClip as well, which measures against the size kept here.
void Device::SetTarget(unsigned framebuffer, int width, int height)
{
    target = framebuffer;
    targetWidth = width;
    targetHeight = height;
    ReturnToTarget();
}

void Device::ReturnToTarget()
{
    if (!hasGraphics) return;
    glBindFramebuffer(GL_FRAMEBUFFER, target);
    glViewport(0, 0, targetWidth, targetHeight);
}

void Device::Clear(const Color& color)
{
    if (!hasGraphics) return;
    // Clearing respects the clip and the depth switch.
    ClearClip();
    glDepthMask(GL_TRUE);
    // Alpha is always 1, whatever the given color holds.
    glClearColor(color.R, color.G, color.B, 1);
    glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

void Device::SetClip(const Rect& rectangle)
{
    if (!hasGraphics) return;
    // Rounds edges, not sizes, so that neighbors sharing an edge at 10.4 both end at pixel 10
    // without gap or overlap.
    const auto pixel = [](float value, int end) {
        return static_cast<int>(std::lround(std::clamp(value, 0.0f, static_cast<float>(end))));
    };
    const int left = pixel(rectangle.X, targetWidth), right = pixel(rectangle.Right(), targetWidth);
    const int top = pixel(rectangle.Y, targetHeight), bottom = pixel(rectangle.Bottom(), targetHeight);
    glEnable(GL_SCISSOR_TEST);
    // The rectangle counts y from the top, GL from the bottom: in a target 600 high, top 100 and
    // bottom 250 give y 350 and height 150. A reversed rectangle becomes empty, since GL rejects
    // negative sizes.
    glScissor(left, targetHeight - bottom, std::max(right - left, 0), std::max(bottom - top, 0));
}

void Device::ClearClip()
{
    if (hasGraphics) glDisable(GL_SCISSOR_TEST);
}

// Sets every switch each time, so a draw does not depend on the state left by the one before.
void DrawState::Apply() const
{
    if (!hasGraphics) return;
    const auto set = [](GLenum switchName, bool on) { on ? glEnable(switchName) : glDisable(switchName); };
    set(GL_DEPTH_TEST, TestsDepth);
    glDepthMask(WritesDepth ? GL_TRUE : GL_FALSE);
    set(GL_CULL_FACE, HidesBackFaces);
    set(GL_BLEND, Blends);
    set(GL_POLYGON_OFFSET_FILL, DepthBias != 0);
    // The sign turns, so a positive DepthBias pulls surfaces nearer: 2 lowers their depth by two
    // of the smallest steps.
    glPolygonOffset(0, -DepthBias);
}

// ---- Objects

bool DeviceObject::IsLost() const { return epoch != currentEpoch; }

// Name and epoch change together. Holding 0 without graphics still marks the object as present, so
// it is not made anew at each use.
void DeviceObject::Hold(unsigned newName)
{
    name = newName;
    epoch = currentEpoch;
}

DeviceBuffer::~DeviceBuffer()
{
    const GLuint held = Name();
    if (held) glDeleteBuffers(1, &held);
}

void DeviceBuffer::Bind() const
{
    if (!hasGraphics) return;
    glBindBuffer(use == Use::Vertices  ? GL_ARRAY_BUFFER
                 : use == Use::Indices ? GL_ELEMENT_ARRAY_BUFFER
                                       : GL_UNIFORM_BUFFER,
                 Name());
}

// Programs whose uniform block is tied to this number read from this buffer until another takes
// the number.
void DeviceBuffer::BindBlock(unsigned block) const
{
    if (hasGraphics) glBindBufferBase(GL_UNIFORM_BUFFER, block, Name());
}

void DeviceBuffer::Send(const void* data, std::size_t bytes)
{
    // Counted before the check for graphics, so the numbers also hold when nothing is drawn.
    counts.BytesSent += static_cast<std::int64_t>(bytes);
    if (IsLost())
    {
        GLuint created = 0;
        if (hasGraphics) glGenBuffers(1, &created);
        Hold(created);
        // The new buffer has no storage yet, whatever the lost one had.
        room = 0;
    }
    if (!hasGraphics) return;
    // Indices belong to the bound vertices: those of an earlier draw must not take this buffer over.
    if (use == Use::Indices) glBindVertexArray(0);
    Bind();
    // This local target hides the framebuffer of the same name above.
    const GLenum target = use == Use::Vertices  ? GL_ARRAY_BUFFER
                          : use == Use::Indices ? GL_ELEMENT_ARRAY_BUFFER
                                                : GL_UNIFORM_BUFFER;
    // New room each time: the device may still read the old.
    room = std::max(room, bytes);
    // Room never shrinks while the buffer lives. After 1000 bytes, sending 400 asks for 1000 again
    // without data and then fills the first 400; what follows them is undefined.
    glBufferData(target, static_cast<GLsizeiptr>(room), room == bytes ? data : nullptr, GL_DYNAMIC_DRAW);
    if (room != bytes && bytes > 0) glBufferSubData(target, 0, static_cast<GLsizeiptr>(bytes), data);
}

DeviceTexture::~DeviceTexture()
{
    const GLuint held = Name();
    if (held) glDeleteTextures(1, &held);
}

// Makes a new texture even for the same size, since storage from glTexStorage2D cannot be resized.
// The contents are undefined until SendPart fills them.
void DeviceTexture::Create(int width, int height, TexelFormat newFormat, bool isSmooth)
{
    GLuint held = Name();
    if (held) glDeleteTextures(1, &held);
    held = 0;
    format = newFormat;
    if (hasGraphics)
    {
        glGenTextures(1, &held);
        // Takes over unit 0, so whatever was bound there has to be bound again before drawing.
        glActiveTexture(GL_TEXTURE0);
        glBindTexture(GL_TEXTURE_2D, held);
        const TexelLayout layout = LayoutOf(format);
        glTexStorage2D(GL_TEXTURE_2D, 1, layout.Internal, width, height);
        // There is only one level, so neither filter may use mipmaps. GL's default for shrinking
        // would, and the texture would count as incomplete.
        const GLint filter = isSmooth ? GL_LINEAR : GL_NEAREST;
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    }
    Hold(held);
}

void DeviceTexture::SendPart(int x, int y, int width, int height, const void* texels)
{
    const TexelLayout layout = LayoutOf(format);
    // The cast comes first so that the product is formed in 64 bits: 16 by 8 texels of Rgba8 give
    // 512 bytes.
    counts.BytesSent += static_cast<std::int64_t>(width) * height * layout.Bytes;
    if (!hasGraphics) return;
    // The upload goes to the texture bound to the active unit, so this too replaces what unit 0
    // held.
    Bind(0);
    glTexSubImage2D(GL_TEXTURE_2D, 0, x, y, width, height, layout.Format, layout.Type, texels);
}

void DeviceTexture::Bind(int unit) const
{
    if (!hasGraphics) return;
    glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
    glBindTexture(GL_TEXTURE_2D, Name());
}

DeviceDepthMap::~DeviceDepthMap()
{
    const GLuint held = Name();
    // The framebuffer is made together with the texture, so without a name there is neither.
    if (!held) return;
    glDeleteTextures(1, &held);
    glDeleteFramebuffers(1, &framebuffer);
}

// Builds the map only when it is lost or its size changes, and clears it on every call. Its
// framebuffer stays bound afterwards; ReturnToTarget leads back to the picture.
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
        if (hasGraphics)
        {
            glGenTextures(1, &held);
            glActiveTexture(GL_TEXTURE0);
            glBindTexture(GL_TEXTURE_2D, held);
            glTexStorage2D(GL_TEXTURE_2D, 1, GL_DEPTH_COMPONENT24, size, size);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
            // Lets a sampler2DShadow return the result of a depth comparison instead of the depth.
            // With linear filtering, neighboring results are blended, which softens edges.
            glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
            glGenFramebuffers(1, &framebuffer);
            glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
            // Depth is the only attachment; colors written by a shader go nowhere.
            glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, held, 0);
        }
        Hold(held);
    }
    if (!hasGraphics) return;
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glViewport(0, 0, size, size);
    // glClear leaves the depth alone while writing it is switched off, as an earlier DrawState may
    // have done.
    glDepthMask(GL_TRUE);
    glClear(GL_DEPTH_BUFFER_BIT);
}

void DeviceDepthMap::Bind(int unit) const
{
    if (!hasGraphics) return;
    glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
    glBindTexture(GL_TEXTURE_2D, Name());
}

DeviceVertices::~DeviceVertices()
{
    const GLuint held = Name();
    if (held) glDeleteVertexArrays(1, &held);
}

// A vertex array made here is empty, so after a loss its inputs and indices have to be fed again.
void DeviceVertices::Bind()
{
    if (IsLost())
    {
        GLuint created = 0;
        if (hasGraphics) glGenVertexArrays(1, &created);
        Hold(created);
    }
    if (hasGraphics) glBindVertexArray(Name());
}

// GL records the inputs in the bound vertex array, together with the buffer bound at that moment.
// So Bind comes first, and the buffer must be one for vertices.
void DeviceVertices::Feed(const DeviceBuffer& buffer, std::initializer_list<VertexInput> inputs, std::size_t stride,
                          std::size_t start, bool forEachInstance)
{
    if (!hasGraphics) return;
    buffer.Bind();
    for (const VertexInput& input : inputs)
    {
        const auto location = static_cast<GLuint>(input.Location);
        // With a buffer bound, GL reads this pointer as a distance in bytes: start 64 and Offset
        // 12 give 76.
        const auto* offset = reinterpret_cast<const void*>(start + input.Offset);
        glEnableVertexAttribArray(location);
        if (input.Type == VertexInput::Kind::Bits)
            glVertexAttribIPointer(location, input.Count, GL_UNSIGNED_INT, static_cast<GLsizei>(stride), offset);
        else if (input.Type == VertexInput::Kind::Direction)
            glVertexAttribPointer(location, 4, GL_INT_2_10_10_10_REV, GL_TRUE, static_cast<GLsizei>(stride), offset);
        else
        {
            // Shares are bytes scaled to 0..1, so 255 arrives as 1.0; other inputs here are plain
            // floats.
            const bool isShare = input.Type == VertexInput::Kind::Share;
            glVertexAttribPointer(location, input.Count, isShare ? GL_UNSIGNED_BYTE : GL_FLOAT, isShare,
                                  static_cast<GLsizei>(stride), offset);
        }
        // A divisor of 1 moves on once per instance, 0 once per vertex.
        glVertexAttribDivisor(location, forEachInstance ? 1 : 0);
    }
}

// Binding an index buffer is itself recorded in the bound vertex array, so that array's Bind has
// to come first.
void DeviceVertices::FeedIndices(const DeviceBuffer& buffer) { buffer.Bind(); }

// ---- Programs

DeviceProgram::DeviceProgram(std::string name, std::string_view vertexSource, std::string_view fragmentSource,
                             std::string definitions)
    : name(std::move(name)), vertexSource(vertexSource), fragmentSource(fragmentSource),
      definitions(std::move(definitions))
{}

DeviceProgram::~DeviceProgram()
{
    if (const GLuint held = Name()) glDeleteProgram(held);
}

namespace
{
GLuint Compile(GLenum stage, const std::string& definitions, std::string_view source, const std::string& name)
{
    // The version has to open the text. Definitions must end with a line break if there are any,
    // since #line needs a line of its own; it makes errors count from the first line of source.
    const std::string text = "#version 300 es\nprecision highp float;\nprecision highp int;\nprecision highp "
                             "usampler2D;\nprecision highp sampler2DShadow;\n" +
                             definitions + "#line 1\n" + std::string(source);
    const GLuint shader = glCreateShader(stage);
    const char* start = text.c_str();
    glShaderSource(shader, 1, &start, nullptr);
    glCompileShader(shader);
    GLint compiled = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    if (compiled) return shader;

    char message[2000] = {};
    glGetShaderInfoLog(shader, sizeof message, nullptr, message);
    LogError("The shader " + name + (stage == GL_VERTEX_SHADER ? " (vertices)" : " (pixels)") +
             " has an error: " + message);
    glDeleteShader(shader);
    return 0;
}
}

// Builds from the kept sources. Failure leaves isBroken set and a message in the log.
void DeviceProgram::Build()
{
    isBroken = false;
    // Locations belong to one linked program and mean nothing in the next.
    locations.clear();
    if (!hasGraphics) return Hold(0);

    const GLuint program = glCreateProgram();
    // Held before compiling, so a broken program does not count as lost: Use would otherwise build
    // it and log the same error at every draw.
    Hold(program);
    for (const auto& [stage, source] :
         {std::pair{GL_VERTEX_SHADER, vertexSource}, {GL_FRAGMENT_SHADER, fragmentSource}})
    {
        const GLuint shader = Compile(static_cast<GLenum>(stage), definitions, source, name);
        if (!shader) isBroken = true;
        if (isBroken) return;
        glAttachShader(program, shader);
        // An attached shader is only marked here; GL frees it along with the program.
        glDeleteShader(shader);
    }
    glLinkProgram(program);
    GLint linked = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &linked);
    if (linked) return;

    isBroken = true;
    char message[2000] = {};
    glGetProgramInfoLog(program, sizeof message, nullptr, message);
    LogError("The shader " + name + " does not fit together: " + message);
}

// False means nothing may be drawn with this program. Without graphics it still returns true, so
// that callers go on and their draws are counted.
bool DeviceProgram::Use()
{
    if (IsLost()) Build();
    if (isBroken) return false;
    if (hasGraphics) glUseProgram(Name());
    return true;
}

int DeviceProgram::Location(std::string_view uniform)
{
    if (!hasGraphics) return -1;
    for (const auto& [known, location] : locations)
        if (known == uniform) return location;
    // The name is stored first because GL needs a terminated string, which a string_view does not
    // promise. A result of -1 is kept too, so an unused uniform is asked for only once.
    locations.emplace_back(uniform, 0);
    return locations.back().second = glGetUniformLocation(Name(), locations.back().first.c_str());
}

void DeviceProgram::Set(std::string_view uniform, int value)
{
    // glUniform calls change the program in use, so Use has to come before any Set. A uniform the
    // shader lacks is skipped.
    if (const int location = Location(uniform); location >= 0) glUniform1i(location, value);
}

void DeviceProgram::Set(std::string_view uniform, float value)
{
    if (const int location = Location(uniform); location >= 0) glUniform1f(location, value);
}

void DeviceProgram::Set(std::string_view uniform, const Vector2& value)
{
    if (const int location = Location(uniform); location >= 0) glUniform2f(location, value.x, value.y);
}

void DeviceProgram::Set(std::string_view uniform, const Vector3& value)
{
    if (const int location = Location(uniform); location >= 0) glUniform3f(location, value.x, value.y, value.z);
}

void DeviceProgram::Set(std::string_view uniform, const float* values, int count)
{
    // Count is in vectors of four: a count of 3 reads 12 floats.
    if (const int location = Location(uniform); location >= 0) glUniform4fv(location, count, values);
}

void DeviceProgram::Set(std::string_view uniform, const Vector4& value)
{
    if (const int location = Location(uniform); location >= 0)
        glUniform4f(location, value.x, value.y, value.z, value.w);
}

// Takes its vertices from the bound vertex array and always starts at vertex 0.
void DeviceProgram::Draw(Shape shape, int vertices, int instances)
{
    if (instances <= 0) return;
    ++counts.Calls;
    counts.Instances += instances;
    if (hasGraphics)
        glDrawArraysInstanced(shape == Shape::Triangles ? GL_TRIANGLES : GL_TRIANGLE_STRIP, 0, vertices, instances);
}

void DeviceProgram::DrawIndexed(int first, int indices, bool areLarge, int instances)
{
    if (instances <= 0 || indices <= 0) return;
    ++counts.Calls;
    counts.Instances += instances;
    if (!hasGraphics) return;
    // First counts indices, while GL wants bytes: 300 gives 600 with small indices and 1200 with
    // large ones.
    const std::size_t offset = static_cast<std::size_t>(first) * (areLarge ? 4 : 2);
    glDrawElementsInstanced(GL_TRIANGLES, indices, areLarge ? GL_UNSIGNED_INT : GL_UNSIGNED_SHORT,
                            reinterpret_cast<const void*>(offset), instances);
}
}
