#pragma once

#include <cstdint>
#include <vector>

// A picture in plain memory that drawing can use. Whoever makes it owns it, before the display is open or after; the
// drawing device takes what has changed when the texture is next drawn. The pixels stay here, since a phone may take
// the device's memory away at any time.
namespace Engine
{
// Never used twice. What refers to a texture that is gone is not drawn.
using TextureId = std::uint32_t;

enum class TextureFormat
{
    // Four bytes a pixel, straight alpha.
    Rgba,
    // One byte a pixel: how much of the drawing colour shows, as for glyphs.
    Mask
};

enum class TextureFilter
{
    Linear,
    Point,
    // Goes on beyond its edges, and is smooth however small it is drawn. For surfaces; its sides are powers of two.
    Pattern
};

class Texture
{
public:
    Texture(int width, int height, TextureFormat format = TextureFormat::Rgba,
            TextureFilter filter = TextureFilter::Linear);
    ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    TextureId Id() const { return id; }
    int Width() const { return width; }
    int Height() const { return height; }
    TextureFormat Format() const { return format; }
    TextureFilter Filter() const { return filter; }
    int BytesPerPixel() const { return format == TextureFormat::Rgba ? 4 : 1; }

    // Of a pattern: how many of its texels lie along one unit of the world, as seen at a slant. From afar a smaller
    // copy is shown.
    float TexelsPerUnit = 70;

    // Replaces a part. Rows from top to bottom without gaps between them; what lies outside the texture is ignored.
    void Update(int x, int y, int partWidth, int partHeight, const std::uint8_t* part);
    void Update(const std::uint8_t* all) { Update(0, 0, width, height, all); }
    const std::vector<std::uint8_t>& Pixels() const { return pixels; }

    // None once the texture is gone.
    static Texture* Find(TextureId id);

    // The rows that have changed since the device last took them; taking them empties the range.
    struct RowRange
    {
        int First = 0;
        int End = 0;
    };
    RowRange TakeChangedRows();

private:
    TextureId id;
    int width;
    int height;
    TextureFormat format;
    TextureFilter filter;
    std::vector<std::uint8_t> pixels;
    RowRange changed;
};
}
