#pragma once

#include "engine/draw/GraphicsDevice.h"
#include "engine/draw/Material.h"

#include <unordered_map>
#include <vector>

// All settings of all materials in use, one row each on the device. A renderer with overrides of its own gets a row
// that holds its material's settings with the overrides laid over them; renderers with equal ones share it.
//
// For the folder engine/draw only.
namespace Engine
{
enum class SurfaceProgram
{
    Plain,
    // What covers much of the picture comes last: most of it is hidden by then.
    Ground,
    SoftShadow,
    // Like the plain ones, but after the shadows, which would leave a hard band across their feet.
    Rooted,
    // Over the shadows, which would stain it along every wooded shore.
    Water,
    // Sorted among particles and lines.
    Blended
};

class MaterialTable
{
public:
    MaterialTable();

    // Each acquired row is released once. Without a material: loud magenta.
    int Acquire(const Material* material, const MaterialOverrides* overrides);
    void Release(int row);
    SurfaceProgram ProgramOf(int row) const { return rows[row].Program; }
    TextureId TextureOf(int row) const { return rows[row].Texture; }
    const SurfaceValues& ValuesOf(int row) const { return values[row]; }

    // The settings have changed, or the material is gone.
    void MaterialChanged(const Material& material);
    // Brings all rows up to date. True when some renderers have to look at theirs anew, as NeedsNewLook tells.
    bool Refresh();
    bool NeedsNewLook(int row) const { return rows[row].NeedsNewLook; }

    void Send();
    void Bind(int unit) const { texture.Bind(unit); }

private:
    struct Row
    {
        const Engine::Material* Material = nullptr;
        MaterialOverrides Overrides;
        SurfaceProgram Program = SurfaceProgram::Plain;
        TextureId Texture = 0;
        int Users = 0;
        bool IsChanged = false;
        bool NeedsNewLook = false;
    };

    void Change(int row);
    void Fill(int row);

    std::vector<Row> rows;
    std::vector<SurfaceValues> values;
    std::vector<int> free;
    std::vector<int> changed;
    std::vector<int> unsent;
    std::unordered_map<const Material*, std::vector<int>> rowsOf;
    DeviceTexture texture;
    int lines = 0;
};
}
