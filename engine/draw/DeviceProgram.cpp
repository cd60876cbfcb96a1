/*
 * Turns shader text into a linked program, passes it uniform values and issues draws. Use comes
 * first: it builds the program if the device has changed and makes it current, and the Set methods
 * then write to that current program. Uniform locations are remembered until the next Build.
 * Without graphics, Build holds the name 0, the setters do nothing and draws are only counted.
 */
#include "engine/draw/GraphicsDevice.h"

#include "engine/core/Log.h"

#include <GLES3/gl3.h>

#include <utility>

namespace Engine
{
// The sources are kept as views, so their text must outlive the program: Build reads it again
// after a change of device.
DeviceProgram::DeviceProgram(std::string name, std::string_view vertexSource, std::string_view fragmentSource,
                             std::string definitions)
    : name(std::move(name)), vertexSource(vertexSource), fragmentSource(fragmentSource),
      definitions(std::move(definitions))
{}

DeviceProgram::~DeviceProgram()
{
    // Name gives 0 once the device has changed, so a number that may by then belong to another
    // object is not deleted.
    if (const GLuint held = Name()) glDeleteProgram(held);
}

namespace
{
GLuint Compile(GLenum stage, const std::string& definitions, std::string_view source, const std::string& name)
{
    // ES 3.00 sets no default precision for these two samplers. The line directive makes messages
    // count from the source's own first line; it must start a line itself, so definitions that are
    // not empty have to end with a line break.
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

void DeviceProgram::Build()
{
    isBroken = false;
    locations.clear();
    if (!GraphicsDevice::HasGraphics()) return Hold(0);

    const GLuint program = glCreateProgram();
    // Held before compiling, so that a failed build does not count as lost and Use does not repeat
    // it until the device changes.
    Hold(program);
    for (const auto& [stage, source] :
         {std::pair{GL_VERTEX_SHADER, vertexSource}, {GL_FRAGMENT_SHADER, fragmentSource}})
    {
        const GLuint shader = Compile(static_cast<GLenum>(stage), definitions, source, name);
        if (!shader) isBroken = true;
        if (isBroken) return;
        glAttachShader(program, shader);
        // While attached, the shader is only marked here; it goes when the program does.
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

bool DeviceProgram::Use()
{
    if (IsLost()) Build();
    if (isBroken) return false;
    if (GraphicsDevice::HasGraphics()) glUseProgram(Name());
    return true;
}

int DeviceProgram::Location(std::string_view uniform)
{
    if (!GraphicsDevice::HasGraphics()) return -1;
    for (const auto& [known, location] : locations)
        if (known == uniform) return location;
    // Stored first because the library needs a terminated string, which a view does not promise.
    // An answer of -1 is kept as well, so an unknown name is looked up once per build.
    locations.emplace_back(uniform, 0);
    return locations.back().second = glGetUniformLocation(Name(), locations.back().first.c_str());
}

void DeviceProgram::Set(std::string_view uniform, int value)
{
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
    if (const int location = Location(uniform); location >= 0) glUniform4fv(location, count, values);
}

void DeviceProgram::Set(std::string_view uniform, const Vector4& value)
{
    if (const int location = Location(uniform); location >= 0)
        glUniform4f(location, value.x, value.y, value.z, value.w);
}

void DeviceProgram::DrawQuads(int instances)
{
    if (instances <= 0) return;
    // Counted before the check, so that resting draws appear in the numbers too.
    GraphicsDevice::CountCall(instances);
    if (GraphicsDevice::DoesDraw()) glDrawArraysInstanced(GL_TRIANGLE_STRIP, 0, 4, instances);
}

void DeviceProgram::DrawIndexed(int first, int indices, bool areLarge, int instances)
{
    if (instances <= 0 || indices <= 0) return;
    GraphicsDevice::CountCall(instances);
    if (!GraphicsDevice::DoesDraw()) return;
    // The library wants bytes, not indices: a first index of 6 lies at byte 12 with small indices
    // and at byte 24 with large ones.
    const std::size_t offset = static_cast<std::size_t>(first) * (areLarge ? 4 : 2);
    glDrawElementsInstanced(GL_TRIANGLES, indices, areLarge ? GL_UNSIGNED_INT : GL_UNSIGNED_SHORT,
                            reinterpret_cast<const void*>(offset), instances);
}
}
