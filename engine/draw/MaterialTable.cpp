/*
 * Gives each material in use, with any overrides laid over it, a counted row of settings and
 * copies these rows to a texture. Acquire finds or fills a row, and Release frees it for reuse.
 * MaterialChanged merely notes the rows; Refresh recomputes them, tells whether renderers must
 * look again, and passes them on to Send. Whoever needs that answer calls Refresh before Send,
 * which calls it too but drops the result.
 */
#include "engine/draw/MaterialTable.h"

#include <algorithm>
#include <tuple>

namespace Engine
{
namespace
{
// The shaders know these, too.
constexpr int RowsPerLine = 256;

// Seen from afar, by day and by night.
SurfaceValues ErrorLook()
{
    const Color magenta(1, 0, 1);
    SurfaceValues look;
    SurfaceProperty::Find("_Color")->Set(look.Numbers, magenta);
    SurfaceProperty::Find("_EmissionColor")->Set(look.Numbers, magenta);
    SurfaceProperty::Find("_EmissionStrength")->Set(look.Numbers, 1.0f);
    return look;
}

SurfaceProgram ProgramFor(const Material* material)
{
    if (!material) return SurfaceProgram::Plain;
    switch (material->Shader())
    {
    case Shader::Error: return SurfaceProgram::Plain;
    case Shader::SoftShadow: return SurfaceProgram::SoftShadow;
    case Shader::Rooted: return SurfaceProgram::Rooted;
    case Shader::LowPoly: break;
    default: return SurfaceProgram::Blended;
    }
    const auto hasAny = [&](std::initializer_list<std::string_view> strengths) {
        return std::any_of(strengths.begin(), strengths.end(),
                           [&](std::string_view strength) { return material->GetFloat(strength) != 0; });
    };
    // Water is asked first, so a material with both ripples and a ground tint is drawn as water.
    // One strength other than 0 is enough.
    if (hasAny({"_WaterRippleStrength", "_WaterDetailRippleStrength", "_WaterGlintStrength", "_WaterDepthTintStrength",
                "_WaterFresnelStrength", "_WaterShoreStrength"}))
        return SurfaceProgram::Water;
    if (hasAny({"_GroundTintStrength", "_TerrainSlopeTintStrength"})) return SurfaceProgram::Ground;
    return SurfaceProgram::Plain;
}
}

MaterialTable::MaterialTable()
{
    // Row 0 stands for no material. It is not counted, freed or changed, so Acquire can hand it
    // out at once.
    rows.emplace_back();
    values.emplace_back();
    values[0] = ErrorLook();
}

int MaterialTable::Acquire(const Material* material, const MaterialOverrides* overrides)
{
    if (!material) return 0;
    // A tint alone does not count here, so such a renderer shares the material's plain row.
    const bool hasOthers = overrides && overrides->HasOthers();
    std::vector<int>& known = rowsOf[material];
    for (int row : known)
        if (hasOthers ? rows[row].Overrides == *overrides : rows[row].Overrides.IsEmpty())
        {
            ++rows[row].Users;
            return row;
        }

    int row = static_cast<int>(rows.size());
    if (free.empty())
    {
        rows.emplace_back();
        values.emplace_back();
    }
    else
    {
        row = free.back();
        free.pop_back();
    }
    known.push_back(row);
    rows[row].Material = material;
    rows[row].Overrides = hasOthers ? *overrides : MaterialOverrides();
    rows[row].Users = 1;
    // Filled at once, so that ProgramOf, TextureOf and ValuesOf hold before the next Refresh.
    Fill(row);
    Change(row);
    return row;
}

void MaterialTable::Release(int row)
{
    if (row <= 0 || --rows[row].Users > 0) return;
    // A row whose material is gone has a null one, which is no key of rowsOf, so it goes straight
    // to the free list.
    if (const auto found = rowsOf.find(rows[row].Material); found != rowsOf.end())
    {
        std::erase(found->second, row);
        if (found->second.empty()) rowsOf.erase(found);
    }
    rows[row].Material = nullptr;
    free.push_back(row);
}

void MaterialTable::MaterialChanged(const Material& material)
{
    const auto found = rowsOf.find(&material);
    if (found == rowsOf.end()) return;
    for (int row : found->second) Change(row);
    if (material.IsAlive()) return;
    // Its renderers still hold the rows; another material may get its address.
    for (int row : found->second) rows[row].Material = nullptr;
    rowsOf.erase(found);
}

void MaterialTable::Change(int row)
{
    if (rows[row].IsChanged) return;
    rows[row].IsChanged = true;
    changed.push_back(row);
}

void MaterialTable::Fill(int index)
{
    Row& row = rows[index];
    row.Program = ProgramFor(row.Material);
    row.Texture = row.Material ? row.Material->TextureIdentity() : 0;
    // Without its material a row keeps its last values, but has turned to the plain program and no
    // texture.
    if (!row.Material) return;
    if (row.Material->Shader() == Shader::Error) values[index] = ErrorLook();
    else values[index] = row.Material->Values();
    row.Overrides.ApplyOthers(values[index]);
}

bool MaterialTable::Refresh()
{
    bool anyNeeds = false;
    for (int index : changed)
    {
        Row& row = rows[index];
        const auto look = [&] {
            return std::tuple(row.Program, row.Texture, values[index].MainColor(), values[index].VertexColorStrength());
        };
        const auto earlier = look();
        Fill(index);
        row.IsChanged = false;
        // Program, texture, main colour and vertex colour strength call for a new look when they
        // differ; another rim strength, say, just sends the row again.
        row.NeedsNewLook = row.Users > 0 && (look() != earlier || !row.Material);
        anyNeeds |= row.NeedsNewLook;
    }
    unsent.insert(unsent.end(), changed.begin(), changed.end());
    changed.clear();
    return anyNeeds;
}

void MaterialTable::Send()
{
    Refresh();
    const int needed = static_cast<int>(rows.size() + RowsPerLine - 1) / RowsPerLine;
    const auto send = [&](int row) {
        texture.SendPart(row % RowsPerLine, row / RowsPerLine, 1, 1, values[row].Packed().data());
    };
    if (texture.IsLost() || needed > lines)
    {
        // Doubling keeps new textures rare: with 2 lines, 513 rows need 3 and get 4. A new texture
        // holds nothing yet, so all rows follow.
        if (needed > lines) lines = std::max(needed, lines * 2);
        texture.Create(RowsPerLine, lines, TexelFormat::Rgba32Bits, false);
        for (int row = 0; row < static_cast<int>(rows.size()); ++row) send(row);
    }
    else
        for (int row : unsent) send(row);
    unsent.clear();
}
}
