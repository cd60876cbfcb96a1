/*
 * Copies the rows edited through Change to a texture on the device, where 256 rows share a line.
 * Send walks the bits that Change has set and joins near rows into ranges, and SendRange cuts a
 * range into the rectangles that a texture takes. When the texture is lost or too short, all rows
 * go instead and the bits are dropped.
 */
#include "engine/draw/InstanceTable.h"

#include <algorithm>
#include <bit>

namespace Engine
{
namespace
{
constexpr std::uint32_t TexelsPerRow = 4;
constexpr std::uint32_t RowsPerLine = 256;
// Sending a few unchanged rows costs less than another call.
constexpr std::uint32_t LargestGap = 24;
}

void InstanceTable::SendRange(std::uint32_t first, std::uint32_t end)
{
    while (first < end)
    {
        const std::uint32_t line = first / RowsPerLine, place = first % RowsPerLine;
        // Whole lines go together.
        if (place == 0 && end - first >= RowsPerLine)
        {
            const std::uint32_t count = (end - first) / RowsPerLine;
            texture.SendPart(0, line, RowsPerLine * TexelsPerRow, count, &rows[first]);
            first += count * RowsPerLine;
            continue;
        }
        const std::uint32_t count = std::min(end - first, RowsPerLine - place);
        texture.SendPart(place * TexelsPerRow, line, count * TexelsPerRow, 1, &rows[first]);
        first += count;
    }
}

void InstanceTable::Send()
{
    const std::uint32_t count = static_cast<std::uint32_t>(rows.size());
    const int needed = static_cast<int>((count + RowsPerLine - 1) / RowsPerLine);
    if (needed == 0) return;
    if (texture.IsLost() || needed > lines)
    {
        // Room for a town that grows: to send all of them anew takes longer than a frame has time for.
        if (needed > lines) lines = needed + needed / 2;
        texture.Create(RowsPerLine * TexelsPerRow, lines, TexelFormat::Rgba32Bits, false);
        std::fill(changed.begin(), changed.end(), 0);
        return SendRange(0, count);
    }

    std::uint32_t first = 0, end = 0;
    for (std::size_t word = 0; word < changed.size(); ++word)
    {
        std::uint64_t bits = changed[word];
        changed[word] = 0;
        while (bits)
        {
            const std::uint32_t row = static_cast<std::uint32_t>(word * 64 + std::countr_zero(bits));
            bits &= bits - 1;
            // Rows 3 and 20 go as one range, since 20 is not above 4 + 24; a row 60 after them
            // starts a new one. Before the first bit the range is empty, and sending it does
            // nothing.
            if (row > end + LargestGap)
            {
                SendRange(first, end);
                first = row;
            }
            else if (first == end) first = row;
            end = row + 1;
        }
    }
    SendRange(first, end);
}
}
