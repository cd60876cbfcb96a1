#pragma once

#include "engine/draw/Camera.h"
#include "engine/draw/InstanceTable.h"
#include "engine/draw/MaterialTable.h"
#include "engine/draw/MeshRenderer.h"

#include <array>
#include <cstdint>
#include <unordered_map>
#include <vector>

// Everything that mesh renderers show, sorted for drawing: one batch for each program, texture and mesh. Within a batch
// what stands still lies in cells by its place on the map, so that whole cells are drawn or skipped; what moves lies in
// a plain list. Renderers report changes once, and only those are looked at before the next picture.
//
// For the folder engine/draw only.
namespace Engine
{
struct InstanceRun
{
    SurfaceProgram Program;
    TextureId Texture;
    Engine::Mesh* Mesh;
    // The one that all have in common, where the program wants that.
    int Material;
    // In the list of visible rows.
    int First;
    int Count;
};

class SceneInstances
{
public:
    static SceneInstances& Current();

    // ---- From renderers, meshes and materials
    int Add(MeshRenderer& renderer);
    void Remove(int slot);
    void Queue(int slot) { queue.push_back(slot); }
    // Bounds have changed, or the mesh is gone.
    void MeshChanged(const Mesh& mesh);
    void MaterialChanged(const Material& material);

    // ---- For drawing
    // Looks at everything that was queued.
    void Update();
    // Adds which rows can be seen, batch by batch. What is smaller than so many pixels is left out.
    void Collect(const View& view, float smallestPixels, std::vector<InstanceRun>& runs,
                 std::vector<std::uint32_t>& visible);

    const MeshRenderer& Owner(std::uint32_t row) const { return *slots[row].Owner; }

    InstanceTable Instances;
    MaterialTable Materials;

private:
    static constexpr int Nowhere = -1;
    static constexpr int Moving = -2;

    struct Slot
    {
        MeshRenderer* Owner = nullptr;
        int Batch = Nowhere;
        // A cell of the batch, Moving or Nowhere.
        int Cell = Nowhere;
        // In that list.
        int Place = 0;
        int Material = 0;
        std::uint32_t LastMove = 0;
        Vector3 Center;
        float Radius = 0;
    };
    struct Cell
    {
        std::vector<std::uint32_t> Rows;
        // Only grows until the cell is empty.
        Bounds Box;
        float LargestRadius = 0;
    };
    struct Batch
    {
        SurfaceProgram Program;
        TextureId Texture;
        int Material;
        Handle<Engine::Mesh> Mesh;
        std::vector<std::uint32_t> CellKeys;
        std::vector<Cell> Cells;
        std::vector<std::uint32_t> Moving;
    };
    // The rows of a batch that are drawn with the same mesh: its own or a simpler one.
    struct Level
    {
        Engine::Mesh* Mesh = nullptr;
        std::vector<std::uint32_t> Rows;
    };
    struct BatchKey
    {
        const Engine::Mesh* Mesh;
        SurfaceProgram Program;
        TextureId Texture;
        int Material;
        bool operator==(const BatchKey&) const = default;
    };
    struct BatchHash
    {
        std::size_t operator()(const BatchKey& key) const
        {
            return std::hash<const void*>()(key.Mesh) ^
                   (key.Texture * 31 + static_cast<std::size_t>(key.Program)) * 131;
        }
    };

    void ShortenQueue();
    void Look(int slot);
    void TakeLook(Slot& slot, int index);
    void TakePlace(Slot& slot, int index);
    void Insert(Slot& slot, int index, int cell);
    void TakeOut(Slot& slot);
    void Settle();
    void FollowMaterials();
    std::vector<std::uint32_t>& ListOf(const Slot& slot);
    int CellFor(Batch& batch, const Slot& slot);
    int BatchFor(const Slot& slot);
    void DropBatchesOf(const Mesh& mesh);

    std::vector<Slot> slots;
    std::vector<int> freeSlots;
    std::vector<int> queue;
    std::vector<Batch> batches;
    std::vector<int> freeBatches;
    // Batches in the order of drawing.
    std::vector<int> order;
    std::unordered_map<BatchKey, int, BatchHash> batchOf;
    std::array<Level, 4> levels;
    std::uint32_t pictures = 0;
};
}
