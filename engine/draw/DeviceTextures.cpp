/*
 * Keeps one device texture for each texture id that was bound, and sends changed rows just before
 * use. Bind finds the texture, creates its copy again if the device has changed, sends what is
 * needed and binds it. Trim drops copies whose texture can no longer be found.
 */
#include "engine/draw/DeviceTextures.h"

#include "engine/math/Numbers.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

namespace Engine
{
namespace
{
// Never destroyed: the device and its context may be gone before static variables are.
std::unordered_map<TextureId, DeviceTexture>& Copies()
{
    static auto& copies = *new std::unordered_map<TextureId, DeviceTexture>;
    return copies;
}
}

bool DeviceTextures::Bind(TextureId id, int unit, float pixelsPerUnit)
{
    Texture* texture = Texture::Find(id);
    if (!texture) return false;

    DeviceTexture& copy = Copies()[id];
    Texture::RowRange changed = texture->TakeChangedRows();
    const bool isPattern = texture->Filter() == TextureFilter::Pattern;
    if (copy.IsLost())
    {
        const bool isMask = texture->Format() == TextureFormat::Mask;
        copy.Create(texture->Width(), texture->Height(), isMask ? TexelFormat::R8 : TexelFormat::Rgba8,
                    texture->Filter() != TextureFilter::Point, isPattern);
        // A new copy has no texels yet, so all rows are sent, whatever had changed.
        changed = {0, texture->Height()};
    }
    if (changed.First < changed.End)
    {
        const std::size_t row = static_cast<std::size_t>(texture->Width()) * texture->BytesPerPixel();
        // The range excludes End: with rows 10 to 14 of a texture 256 wide and 4 bytes per pixel,
        // 4 rows are sent from byte 10240.
        copy.SendPart(0, changed.First, texture->Width(), changed.End - changed.First,
                      &texture->Pixels()[changed.First * row]);
        if (isPattern) copy.MakeSmallerCopies();
    }
    // Each level halves the texels: 64 texels per unit on 16 pixels per unit give log2(4), so
    // level 2. The large default for pixelsPerUnit gives a negative number, which is clamped to
    // the full texture.
    if (isPattern) copy.ShowCopy(std::clamp(RoundToInt(std::log2(texture->TexelsPerUnit / pixelsPerUnit)), 0, 5));
    copy.Bind(unit);
    return true;
}

void DeviceTextures::Trim()
{
    std::erase_if(Copies(), [](const auto& entry) { return !Texture::Find(entry.first); });
}
}
