/*
 * Writes pictures to disk and shrinks many of them into one sheet. Add fills the cells row by row,
 * and Write averages the source pixels behind each sheet pixel. The count given at the start must
 * cover all calls of Add.
 */
#include "tests/views/Sheet.h"

#include <algorithm>
#include <cstdio>
#include <stdexcept>

using namespace Engine;

void Save(const Picture& picture, const std::filesystem::path& file)
{
    if (!picture.Save(file.string())) throw std::runtime_error("Cannot write " + file.string());
    std::puts(file.c_str());
}

ContactSheet::ContactSheet(int count, int width, int height, int columns)
    : width(width), height(height), columns(columns)
{
    sheet.Width = columns * width;
    // Rounds the rows up: 5 pictures in 3 columns need 2 rows, and the unused cell keeps its
    // zeros.
    sheet.Height = (count + columns - 1) / columns * height;
    sheet.Pixels.resize(static_cast<std::size_t>(sheet.Width) * static_cast<std::size_t>(sheet.Height) * 4);
}

void ContactSheet::Add(const Picture& picture)
{
    const int left = number % columns * width, top = number / columns * height;
    ++number;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) Write(left + x, top + y, picture, x, y);
}

// The mean of all pixels that fall together.
void ContactSheet::Write(int sheetX, int sheetY, const Picture& picture, int x, int y)
{
    const int fromX = x * picture.Width / width, toX = (x + 1) * picture.Width / width;
    const int fromY = y * picture.Height / height, toY = (y + 1) * picture.Height / height;
    int sums[4]{};
    for (int row = fromY; row < toY; ++row)
        for (int column = fromX; column < toX; ++column)
            for (int i = 0; i < 4; ++i)
                sums[i] += picture.Pixels[static_cast<std::size_t>((row * picture.Width + column) * 4 + i)];
    // A picture smaller than its cell can leave a span empty, and the 1 then prevents a division
    // by zero.
    const int count = std::max(1, (toX - fromX) * (toY - fromY));
    for (int i = 0; i < 4; ++i)
        sheet.Pixels[static_cast<std::size_t>((sheetY * sheet.Width + sheetX) * 4 + i)] =
            static_cast<std::uint8_t>(sums[i] / count);
}
