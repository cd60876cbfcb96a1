#include "game/surface/GroundDetails.h"

#include "engine/draw/Mesh.h"
#include "engine/math/Numbers.h"
#include "game/look/VantrethPalette.h"
#include "game/world/WorldGrid.h"

#include <algorithm>

namespace Vantreth
{
namespace
{
constexpr int Size = WorldGrid::DefaultSize;

struct CoverTint
{
    Color Target;
    float Share;
};

CoverTint CoverTintOf(SeasonKind season)
{
    switch (season)
    {
    case SeasonKind::Spring: return {Hex("83A65D"), 0.22f};
    case SeasonKind::Summer: return {Hex("6F8B52"), 0.12f};
    case SeasonKind::Autumn: return {Hex("A77A3F"), 0.36f};
    case SeasonKind::Winter: return {Hex("8C8272"), 0.85f};
    }
    return {{}, 0};
}

int TileAlong(float place) { return std::clamp(FloorToInt(place + Size * 0.5f), 0, Size - 1); }
}

int GroundDetails::AddSurface(Mesh& surface)
{
    surfaces.push_back({&surface, surface.Positions(), surface.Positions(), surface.Colors()});
    return static_cast<int>(surfaces.size()) - 1;
}

void GroundDetails::AddThing(std::vector<Part> parts)
{
    Engine::Bounds bounds;
    for (const Part& part : parts)
        for (int i = part.First; i < part.First + part.Count; ++i) bounds.Include(surfaces[part.Surface].All[i]);
    const Vector3 size = bounds.Extents() * 2.0f, middle = bounds.Center();
    thingsByTile.resize(Size * Size);
    thingsByTile[TileAlong(middle.z) * Size + TileAlong(middle.x)].push_back(static_cast<int>(things.size()));
    things.push_back({std::move(parts), {bounds.Least.x, bounds.Least.z, size.x, size.z}});
}

void GroundDetails::ApplySeason(SeasonKind season)
{
    const CoverTint tint = CoverTintOf(season);
    std::vector<std::vector<Color>> colors;
    for (const Surface& surface : surfaces) colors.emplace_back(surface.All.size());
    for (const Thing& thing : things)
        for (const Part& part : thing.Parts)
        {
            const Year year = part.Color.Change;
            const bool isTinted = year == Year::Grows || (year == Year::Blooms && season == SeasonKind::Winter);
            const Color color = Blend(part.Color.Own, tint.Target, isTinted ? tint.Share : 0);
            const std::vector<PackedColor>& shades = surfaces[part.Surface].Shades;
            for (int i = part.First; i < part.First + part.Count; ++i)
            {
                const float shade = shades.empty() ? 1 : static_cast<float>(shades[i].R) / 255;
                colors[part.Surface][i] = Color(shade, shade, shade) * color;
            }
        }
    for (std::size_t i = 0; i < surfaces.size(); ++i)
        if (surfaces[i].Shape) surfaces[i].Shape->SetColors(colors[i]);
}

void GroundDetails::MakeWayFor(const std::vector<Rect>& areas)
{
    if (things.empty()) return;
    std::vector<bool> isCovered(things.size());
    for (const Rect& area : areas)
        // Things are smaller than a tile.
        for (int z = TileAlong(area.Y - 1); z <= TileAlong(area.Bottom() + 1); ++z)
            for (int x = TileAlong(area.X - 1); x <= TileAlong(area.Right() + 1); ++x)
                for (const int thing : thingsByTile[z * Size + x])
                {
                    const Rect common = Intersection(things[thing].Area, area);
                    if (common.Width > 0 && common.Height > 0) isCovered[thing] = true;
                }
    for (std::size_t i = 0; i < things.size(); ++i)
        if (things[i].IsHidden != isCovered[i]) Show(things[i], isCovered[i]);

    for (Surface& surface : surfaces)
        if (std::exchange(surface.HasChanged, false) && surface.Shape) surface.Shape->SetPositions(surface.Shown);
}

void GroundDetails::Show(Thing& thing, bool isHidden)
{
    thing.IsHidden = isHidden;
    for (const Part& part : thing.Parts)
    {
        Surface& surface = surfaces[part.Surface];
        surface.HasChanged = true;
        for (int i = part.First; i < part.First + part.Count; ++i)
            surface.Shown[i] = surface.All[isHidden ? part.First : i];
    }
}
}
