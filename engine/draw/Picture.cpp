/*
 * Reads single pixels from a captured picture and writes it as a PNG through stb_image_write.
 */
#include "engine/draw/Picture.h"

#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#pragma GCC diagnostic ignored "-Wmissing-field-initializers"
#include <stb/stb_image_write.h>
#pragma GCC diagnostic pop

namespace Engine
{
PackedColor Picture::At(int x, int y) const
{
    PackedColor color;
    if (x < 0 || y < 0 || x >= Width || y >= Height) return color;
    // In a picture 10 wide, x 3 and y 2 start at byte (2 * 10 + 3) * 4 = 92.
    const std::uint8_t* pixel = &Pixels[(static_cast<std::size_t>(y) * Width + x) * 4];
    color.R = pixel[0];
    color.G = pixel[1];
    color.B = pixel[2];
    color.A = pixel[3];
    return color;
}

bool Picture::Save(const std::string& path) const
{
    // The last argument is the length of a row in bytes.
    return !IsEmpty() && stbi_write_png(path.c_str(), Width, Height, 4, Pixels.data(), Width * 4) != 0;
}
}
