#pragma once

#include "engine/draw/Display.h"
#include "engine/math/Vector.h"

#include <cstddef>
#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// The graphics library behind a few objects of our own. They count what they do and, without graphics, do nothing else,
// so that whoever draws need not know the difference. What they hold on the device is lost when the device is stopped
// (or taken away); IsLost tells when it has to be sent again.
//
// For the folder engine/draw only.
namespace Engine
{
class GraphicsDevice
{
public:
    // With graphics, a context of the library must be current.
    static void Start(bool hasGraphics);
    static void Stop();
    static bool HasGraphics();
    // While they rest, draws are counted and everything that they need is sent, but no pixel changes.
    static void LetDrawsRest(bool value);
    static bool DoesDraw();

    // Running numbers of the frame; taking them starts new ones.
    static DrawCounts TakeCounts();
    static void SetCounts(const DrawCounts& value);
    static void CountCall(int instances);
    static void CountBytes(std::size_t bytes);

    // Whatever the library complains about becomes an error in the log, with the place where it was noticed.
    static void ReportErrors(std::string_view where);

    // ---- Where pictures go
    static void SetTarget(unsigned framebuffer, int width, int height);
    // Back to the target that was set last, after drawing into a depth map.
    static void ReturnToTarget();
    static void Clear(const Color& color);
    // Pixels from the top left corner of the target.
    static void SetClip(const Rect& rectangle);
    static void ClearClip();
};

// How the following draws treat the picture. Each names everything, so that no draw depends on the one before.
struct DrawState
{
    bool TestsDepth = false;
    bool WritesDepth = false;
    bool HidesBackFaces = false;
    // The program's colour is multiplied by its alpha already.
    bool Blends = false;
    // Towards the viewer, in units of the smallest depth step.
    float DepthBias = 0;

    void Apply() const;
};

// An object of the device that knows when its device is gone.
class DeviceObject
{
public:
    DeviceObject() = default;
    DeviceObject(const DeviceObject&) = delete;
    DeviceObject& operator=(const DeviceObject&) = delete;

    // Nothing was sent yet, or the device that had it is no longer there.
    bool IsLost() const;

protected:
    // The name is kept until the device changes.
    void Hold(unsigned newName);
    unsigned Name() const { return IsLost() ? 0 : name; }

private:
    unsigned name = 0;
    unsigned epoch = 0;
};

class DeviceBuffer : public DeviceObject
{
public:
    enum class Use
    {
        Vertices,
        Indices
    };

    explicit DeviceBuffer(Use use = Use::Vertices) : use(use) {}
    ~DeviceBuffer();

    // Replaces everything; room only grows.
    void Send(const void* data, std::size_t bytes);
    void Bind() const;

private:
    Use use;
    std::size_t room = 0;
};

enum class TexelFormat
{
    Rgba8,
    R8,
    Rgba32Bits
};

class DeviceTexture : public DeviceObject
{
public:
    ~DeviceTexture();

    // Texels are undefined until they are sent. A pattern repeats beyond its edges and has smaller copies for the
    // distance, which are to be made after its texels were sent.
    void Create(int width, int height, TexelFormat format, bool isSmooth, bool isPattern = false);
    void MakeSmallerCopies();
    // Which copy is drawn from now on, 0 for the texture itself. One for all pixels costs less than a choice for each.
    void ShowCopy(int level);
    // The rows must lie without gaps in memory.
    void SendPart(int x, int y, int width, int height, const void* texels);
    void Bind(int unit) const;

private:
    TexelFormat format = TexelFormat::Rgba8;
    int shownCopy = 0;
};

// The depths of a scene as something else than the viewer sees it. Reading it compares: the answer is how much of a
// spot lies in front.
class DeviceDepthMap : public DeviceObject
{
public:
    ~DeviceDepthMap();

    // All that is drawn from now on goes here, until the device returns to its target. Starts empty.
    void Begin(int newSize);
    void Bind(int unit) const;

private:
    unsigned framebuffer = 0;
    int size = 0;
};

// Vertex data of one draw, and which of the program's inputs they feed.
struct VertexInput
{
    enum class Kind
    {
        Float,
        // Bytes read as 0..1.
        Share,
        Bits,
        // Three signed parts of ten bits each, read as -1..1.
        Direction
    };

    int Location;
    Kind Type;
    int Count;
    std::size_t Offset;
};

class DeviceVertices : public DeviceObject
{
public:
    ~DeviceVertices();

    void Bind();
    // Both apply to the bound vertices. Data for each instance advance with the instances.
    void Feed(const DeviceBuffer& buffer, std::initializer_list<VertexInput> inputs, std::size_t stride,
              std::size_t start = 0, bool forEachInstance = false);
    void FeedIndices(const DeviceBuffer& buffer);
};

class DeviceProgram : public DeviceObject
{
public:
    // Sources without the version line. The definitions come first in both.
    DeviceProgram(std::string name, std::string_view vertexSource, std::string_view fragmentSource,
                  std::string definitions = {});
    ~DeviceProgram();

    // Builds the program at its first use. False when it has an error; that is in the log, once.
    bool Use();
    // Of the program in use; unknown names are ignored. Samplers take their unit.
    void Set(std::string_view uniform, int value);
    void Set(std::string_view uniform, float value);
    void Set(std::string_view uniform, const Vector2& value);
    void Set(std::string_view uniform, const Vector3& value);
    void Set(std::string_view uniform, const Vector4& value);
    // So many times four numbers.
    void Set(std::string_view uniform, const float* values, int count);

    // Flat things of four corners, which the program places by their number.
    static void DrawQuads(int instances);
    static void DrawIndexed(int first, int indices, bool areLarge, int instances);

private:
    void Build();
    int Location(std::string_view uniform);

    std::string name;
    std::string_view vertexSource;
    std::string_view fragmentSource;
    std::string definitions;
    std::vector<std::pair<std::string, int>> locations;
    bool isBroken = false;
};
}
