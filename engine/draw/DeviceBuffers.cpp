/*
 * Keeps vertex and index data on the device and describes to GL how shaders read it. Buffers and
 * vertex arrays get their GL names only at first use or after a loss, in Send and Bind. A vertex
 * array is bound first, then fed with buffers, and remembers them for later draws.
 */
#include "engine/draw/GraphicsDevice.h"

#include <GLES3/gl3.h>

#include <algorithm>

namespace Engine
{
DeviceBuffer::~DeviceBuffer()
{
    const GLuint held = Name();
    if (held) glDeleteBuffers(1, &held);
}

void DeviceBuffer::Bind() const
{
    if (!GraphicsDevice::HasGraphics()) return;
    glBindBuffer(use == Use::Vertices ? GL_ARRAY_BUFFER : GL_ELEMENT_ARRAY_BUFFER, Name());
}

void DeviceBuffer::Send(const void* data, std::size_t bytes)
{
    // Counted even when there are no graphics to receive the bytes.
    GraphicsDevice::CountBytes(bytes);
    if (IsLost())
    {
        GLuint created = 0;
        if (GraphicsDevice::HasGraphics()) glGenBuffers(1, &created);
        Hold(created);
        room = 0;
    }
    if (!GraphicsDevice::HasGraphics()) return;
    // Indices belong to the bound vertices: those of an earlier draw must not take this buffer over.
    if (use == Use::Indices) glBindVertexArray(0);
    Bind();
    const GLenum target = use == Use::Vertices ? GL_ARRAY_BUFFER : GL_ELEMENT_ARRAY_BUFFER;
    // New room each time: the device may still read the old.
    room = std::max(room, bytes);
    // A smaller load keeps the old size: 400 bytes after 1000 reserve 1000 and fill only the
    // front. An equal or larger one goes over in this single call.
    glBufferData(target, static_cast<GLsizeiptr>(room), room == bytes ? data : nullptr, GL_DYNAMIC_DRAW);
    if (room != bytes && bytes > 0) glBufferSubData(target, 0, static_cast<GLsizeiptr>(bytes), data);
}

DeviceVertices::~DeviceVertices()
{
    const GLuint held = Name();
    if (held) glDeleteVertexArrays(1, &held);
}

void DeviceVertices::Bind()
{
    if (IsLost())
    {
        GLuint created = 0;
        if (GraphicsDevice::HasGraphics()) glGenVertexArrays(1, &created);
        // The new array knows no inputs yet, so Feed and FeedIndices have to follow.
        Hold(created);
    }
    if (GraphicsDevice::HasGraphics()) glBindVertexArray(Name());
}

void DeviceVertices::Feed(const DeviceBuffer& buffer, std::initializer_list<VertexInput> inputs, std::size_t stride,
                          std::size_t start, bool forEachInstance)
{
    if (!GraphicsDevice::HasGraphics()) return;
    buffer.Bind();
    for (const VertexInput& input : inputs)
    {
        const auto location = static_cast<GLuint>(input.Location);
        // Not an address but a distance in bytes from the start of the bound buffer.
        const auto* offset = reinterpret_cast<const void*>(start + input.Offset);
        glEnableVertexAttribArray(location);
        // Bits reach the shader as whole numbers, while a Direction is unpacked from 32 bits to
        // four parts within -1..1.
        if (input.Type == VertexInput::Kind::Bits)
            glVertexAttribIPointer(location, input.Count, GL_UNSIGNED_INT, static_cast<GLsizei>(stride), offset);
        else if (input.Type == VertexInput::Kind::Direction)
            glVertexAttribPointer(location, 4, GL_INT_2_10_10_10_REV, GL_TRUE, static_cast<GLsizei>(stride), offset);
        else
        {
            const bool isShare = input.Type == VertexInput::Kind::Share;
            glVertexAttribPointer(location, input.Count, isShare ? GL_UNSIGNED_BYTE : GL_FLOAT, isShare,
                                  static_cast<GLsizei>(stride), offset);
        }
        glVertexAttribDivisor(location, forEachInstance ? 1 : 0);
    }
}

// The bound vertex array takes the index buffer over, so this must follow its Bind.
void DeviceVertices::FeedIndices(const DeviceBuffer& buffer) { buffer.Bind(); }
}
