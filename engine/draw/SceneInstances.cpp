/*
 * Keeps track of what mesh renderers show and works out which rows to draw. Changes wait in a
 * queue; Update goes through it, refreshes material, batch and place of what has changed, and
 * moves rows between the cells and the moving list of their batch. Collect then walks the batches
 * in drawing order and adds runs that point into one list of visible rows, so Update has to come
 * before it. A slot knows its list and its place there, which makes taking it out cheap, but slot
 * and list must change together.
 */
#include "engine/draw/SceneInstances.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <tuple>

namespace Engine
{
namespace
{
// A section is about a third of a usual view wide.
constexpr float SectionSize = 8;
// 32 sections of 8 units cover -128 to 128 on x and z. What lies beyond falls into the sections at
// the rim.
constexpr int SectionsPerSide = 32;
// What has not moved for so many pictures stands still.
constexpr std::uint32_t PicturesToSettle = 40;

// Small parts lie apart from large ones, so that a wide view can leave them out or simplify them together. Each class
// is half as large again as the one before.
constexpr std::uint32_t SizeClasses = 16;
// 0.585 is about log2(1.5), so dividing by it counts steps of half as large again from 0.01. A
// radius of 0.5 gives log2(50) / 0.585 + 1 = 10.6, class 10. From about 2.9 on everything is in
// class 15, and the lower limit keeps a radius of 0 out of the logarithm.
std::uint32_t SizeClass(float radius)
{
    const float steps = std::log2(std::max(radius, 1e-6f) / 0.01f) / 0.585f;
    return static_cast<std::uint32_t>(std::clamp<float>(steps + 1, 0, SizeClasses - 1));
}

// Height plays no part. For x = 10 and z = -4 the sections are 1 + 16 = 17 and -1 + 16 = 15, which
// gives 15 * 32 + 17 = 497.
std::uint32_t SectionAt(const Vector3& point)
{
    const auto along = [](float coordinate) {
        const float section = std::floor(coordinate / SectionSize) + SectionsPerSide / 2;
        return static_cast<std::uint32_t>(std::clamp<float>(section, 0, SectionsPerSide - 1));
    };
    return along(point.z) * SectionsPerSide + along(point.x);
}
}

SceneInstances& SceneInstances::Current()
{
    // Never destroyed: meshes and materials in static variables may outlive it.
    static SceneInstances& instances = *new SceneInstances;
    return instances;
}

// ---- Slots. A renderer's slot is also its row on the device.

int SceneInstances::Add(MeshRenderer& renderer)
{
    // Nothing looks at the queue while nothing is drawn.
    if (queue.size() > slots.size() * 2 + 1000) ShortenQueue();
    int index = static_cast<int>(slots.size());
    if (freeSlots.empty())
    {
        slots.emplace_back();
        // The table grows along with the slots, so that a slot's index is a row there too.
        Instances.Grow();
    }
    else
    {
        index = freeSlots.back();
        freeSlots.pop_back();
    }
    slots[index].Owner = &renderer;
    return index;
}

void SceneInstances::Remove(int index)
{
    Slot& slot = slots[index];
    // Has to come before the slot is reset, since it needs the batch, cell and place. The index
    // may still be queued; Look passes over a slot without an owner.
    TakeOut(slot);
    Materials.Release(slot.Material);
    slot = {};
    freeSlots.push_back(index);
}

// Builds the queue anew from the renderers' own flags, which drops removed slots and repeated
// entries. With 100 slots, Add calls this once more than 1200 entries wait.
void SceneInstances::ShortenQueue()
{
    queue.clear();
    for (std::size_t index = 0; index < slots.size(); ++index)
        if (slots[index].Owner && slots[index].Owner->isQueued) queue.push_back(static_cast<int>(index));
}

void SceneInstances::Update()
{
    // Counted first, so that TakePlace stamps moves with this picture. Materials come before the
    // queue because they add to it, and Settle comes last to see the new stamps. Look itself must
    // not add to the queue while the loop runs over it.
    ++pictures;
    FollowMaterials();
    for (int index : queue) Look(index);
    queue.clear();
    Settle();
}

void SceneInstances::Look(int index)
{
    Slot& slot = slots[index];
    if (!slot.Owner) return;
    MeshRenderer& renderer = *slot.Owner;
    // Cleared before the early return, so that a hidden renderer can queue again. Its other two
    // flags stay set until it is shown.
    renderer.isQueued = false;
    if (!renderer.IsDrawn() || !renderer.mesh.Get()) return TakeOut(slot);
    // The look goes first: it may change the batch, and a cell belongs to one batch.
    if (renderer.hasNewLook) TakeLook(slot, index);
    // Shown again or given another batch without having moved: the old centre and radius still
    // hold.
    if (renderer.hasMoved) TakePlace(slot, index);
    else if (slot.Cell == Nowhere) Insert(slot, index, CellFor(batches[slot.Batch], slot));
}

void SceneInstances::TakeLook(Slot& slot, int index)
{
    MeshRenderer& renderer = *slot.Owner;
    renderer.hasNewLook = false;

    // Acquired before the old one is released, so that an entry both share stays held throughout.
    const int material = Materials.Acquire(renderer.material, renderer.overrides.get());
    Materials.Release(slot.Material);
    slot.Material = material;

    InstanceRow& row = Instances.Change(index);
    row.Material = static_cast<std::uint32_t>(material);
    row.Flags = (renderer.castsShadows ? InstanceRow::CastsShadows : 0u) |
                (renderer.receivesShadows ? InstanceRow::ReceivesShadows : 0u);
    const SurfaceValues& values = Materials.ValuesOf(material);
    const bool hasOwnColor = renderer.overrides && renderer.overrides->Has("_Color");
    row.Color = hasOwnColor ? renderer.overrides->GetColor("_Color") : values.MainColor();
    row.VertexColorStrength = values.VertexColorStrength();

    const int batch = BatchFor(slot);
    // Another material with the same batch changes the row alone; the slot stays in its list.
    if (batch == slot.Batch) return;
    // ListOf goes by slot.Batch, so the slot must leave its list before that changes. Look puts it
    // into the new batch.
    TakeOut(slot);
    slot.Batch = batch;
}

void SceneInstances::TakePlace(Slot& slot, int index)
{
    MeshRenderer& renderer = *slot.Owner;
    renderer.hasMoved = false;

    const Affine& world = renderer.Object().World();
    Instances.Change(index).SetPlacement(world);
    const Bounds& own = renderer.mesh->Bounds();
    const Vector3 half = own.Extents();
    slot.Center = world.Point(own.Center());
    // The sum holds the half sides of the upright box around the turned and scaled one; its length
    // reaches the corners. Unturned half sides of 3, 4 and 0 give a radius of 5.
    slot.Radius = glm::length(glm::abs(world.X * half.x) + glm::abs(world.Y * half.y) + glm::abs(world.Z * half.z));
    slot.LastMove = pictures;
    // The moving list does not depend on the place, so the new centre and radius are enough.
    if (slot.Cell == Moving) return;

    // New things stand still until they move for the first time.
    const bool isNew = slot.Cell == Nowhere;
    TakeOut(slot);
    Insert(slot, index, isNew ? CellFor(batches[slot.Batch], slot) : Moving);
}

void SceneInstances::Settle()
{
    // What moved last in picture 100 goes back to a cell in picture 140. TakeOut fills the gap
    // with the last row of the list, so place stays where it is to look at that one next. The
    // unsigned difference stays right when the counter wraps round.
    for (Batch& batch : batches)
        for (std::size_t place = 0; place < batch.Moving.size();)
        {
            const int index = static_cast<int>(batch.Moving[place]);
            Slot& slot = slots[index];
            if (pictures - slot.LastMove < PicturesToSettle)
            {
                ++place;
                continue;
            }
            TakeOut(slot);
            Insert(slot, index, CellFor(batch, slot));
        }
}

// ---- Lists

std::vector<std::uint32_t>& SceneInstances::ListOf(const Slot& slot)
{
    // Needs a slot that is in a list: Nowhere is no index for a cell.
    Batch& batch = batches[slot.Batch];
    return slot.Cell == Moving ? batch.Moving : batch.Cells[slot.Cell].Rows;
}

void SceneInstances::Insert(Slot& slot, int index, int cell)
{
    // Set before ListOf is asked, which goes by it.
    slot.Cell = cell;
    std::vector<std::uint32_t>& list = ListOf(slot);
    slot.Place = static_cast<int>(list.size());
    list.push_back(static_cast<std::uint32_t>(index));
    if (cell == Moving) return;

    Cell& home = batches[slot.Batch].Cells[cell];
    // The first row in an empty cell starts the box and radius afresh, dropping what earlier rows
    // had stretched.
    if (list.size() == 1)
    {
        home.Box = {};
        home.LargestRadius = 0;
    }
    home.Box.Include(Bounds::Around(slot.Center, Vector3(slot.Radius)));
    home.LargestRadius = std::max(home.LargestRadius, slot.Radius);
}

void SceneInstances::TakeOut(Slot& slot)
{
    if (slot.Cell == Nowhere) return;
    std::vector<std::uint32_t>& list = ListOf(slot);
    // The last row takes the gap, so order is not kept. Taking 7 out of 7, 3, 9 leaves 9, 3, and
    // slot 9 now has place 0. If the row is itself the last, both assignments change nothing.
    list[slot.Place] = list.back();
    slots[list.back()].Place = slot.Place;
    list.pop_back();
    slot.Cell = Nowhere;
}

int SceneInstances::CellFor(Batch& batch, const Slot& slot)
{
    // Section 497 and size class 10 give 497 * 16 + 10 = 7962. Keys and cells stand at the same
    // index in their lists, and emptied cells stay, because slots remember cells by index.
    const std::uint32_t key = SectionAt(slot.Center) * SizeClasses + SizeClass(slot.Radius);
    const auto found = std::find(batch.CellKeys.begin(), batch.CellKeys.end(), key);
    if (found != batch.CellKeys.end()) return static_cast<int>(found - batch.CellKeys.begin());
    batch.CellKeys.push_back(key);
    batch.Cells.emplace_back();
    return static_cast<int>(batch.Cells.size()) - 1;
}

// ---- Batches

int SceneInstances::BatchFor(const Slot& slot)
{
    Mesh* mesh = slot.Owner->mesh;
    const SurfaceProgram program = Materials.ProgramOf(slot.Material);
    // Ground and water get a batch for each material. Other programs leave the material out of the
    // key, so their batches may mix materials; the rows carry them.
    const bool isAlone = program == SurfaceProgram::Ground || program == SurfaceProgram::Water;
    const BatchKey key{mesh, program, Materials.TextureOf(slot.Material), isAlone ? slot.Material : 0};
    if (const auto found = batchOf.find(key); found != batchOf.end()) return found->second;

    int index = static_cast<int>(batches.size());
    if (freeBatches.empty()) batches.emplace_back();
    else
    {
        index = freeBatches.back();
        freeBatches.pop_back();
    }
    batches[index] = {key.Program, key.Texture, key.Material, mesh, {}, {}, {}};
    batchOf.emplace(key, index);
    order.push_back(index);
    // Batches with the same program and texture end up side by side. The index settles ties, and
    // as only indices are sorted, the batch numbers in the slots stay valid.
    std::sort(order.begin(), order.end(), [&](int a, int b) {
        return std::tuple(batches[a].Program, batches[a].Texture, a) <
               std::tuple(batches[b].Program, batches[b].Texture, b);
    });
    return index;
}

void SceneInstances::MeshChanged(const Mesh& mesh)
{
    if (!mesh.IsAlive()) return DropBatchesOf(mesh);
    for (const Slot& slot : slots)
    {
        if (!slot.Owner || slot.Owner->mesh.Get() != &mesh) continue;
        // Counting as moved makes TakePlace work out centre and radius from the new bounds, even
        // though the object stayed where it was.
        slot.Owner->hasMoved = true;
        if (!slot.Owner->isQueued) slot.Owner->Renderer::Queue();
    }
}

// Keys hold the plain address of a mesh, so its entries must go with it. The rows are marked as
// being in no list before the lists are emptied, and their new look makes them seek a batch again.
void SceneInstances::DropBatchesOf(const Mesh& mesh)
{
    for (auto entry = batchOf.begin(); entry != batchOf.end();)
    {
        if (entry->first.Mesh != &mesh)
        {
            ++entry;
            continue;
        }
        const int index = entry->second;
        const auto drop = [&](const std::vector<std::uint32_t>& rows) {
            for (std::uint32_t row : rows)
            {
                slots[row].Cell = Nowhere;
                slots[row].Owner->hasNewLook = true;
            }
        };
        for (const Cell& cell : batches[index].Cells) drop(cell.Rows);
        drop(batches[index].Moving);
        batches[index] = {};
        std::erase(order, index);
        freeBatches.push_back(index);
        entry = batchOf.erase(entry);
    }
}

void SceneInstances::MaterialChanged(const Material& material) { Materials.MaterialChanged(material); }

void SceneInstances::FollowMaterials()
{
    // The walk over all slots is made only when a material has changed.
    if (!Materials.Refresh()) return;
    for (Slot& slot : slots)
    {
        if (!slot.Owner || !Materials.NeedsNewLook(slot.Material)) continue;
        slot.Owner->hasNewLook = true;
        if (!slot.Owner->isQueued) slot.Owner->Renderer::Queue();
    }
}

// ---- What can be seen

void SceneInstances::Collect(const View& view, float smallestPixels, std::vector<InstanceRun>& runs,
                             std::vector<std::uint32_t>& visible)
{
    // Half the pixels, since radii are compared: 4 pixels at 50 pixels a unit give 0.04.
    const float smallest = smallestPixels / 2 / view.PixelsPerUnit;
    for (int index : order)
    {
        Batch& batch = batches[index];
        // What is far away is drawn with simpler meshes; there are at most four for each batch.
        const auto listFor = [&](float radius) -> std::vector<std::uint32_t>& {
            Mesh* mesh = &batch.Mesh->ForRadius(radius * view.PixelsPerUnit);
            std::size_t place = 0;
            while (levels[place].Mesh && levels[place].Mesh != mesh) ++place;
            levels[place].Mesh = mesh;
            return levels[place].Rows;
        };
        for (const Cell& cell : batch.Cells)
        {
            // The cell goes by its largest row, so small ones beside it may still be drawn. A box
            // that is wider than its rows costs time, but hides nothing.
            if (cell.Rows.empty() || cell.LargestRadius <= smallest || !view.Meets(cell.Box)) continue;
            // Chosen by the largest radius, so that no row in the cell gets a mesh too simple for
            // its size.
            std::vector<std::uint32_t>& rows = listFor(cell.LargestRadius);
            if (view.Holds(cell.Box)) rows.insert(rows.end(), cell.Rows.begin(), cell.Rows.end());
            else
                // At the edge of the view it is quicker to look at each than to draw all.
                std::copy_if(cell.Rows.begin(), cell.Rows.end(), std::back_inserter(rows),
                             [&](std::uint32_t row) { return view.Meets(slots[row].Center, slots[row].Radius); });
        }
        for (std::uint32_t row : batch.Moving)
        {
            const Slot& slot = slots[row];
            if (slot.Radius > smallest && view.Meets(slot.Center, slot.Radius)) listFor(slot.Radius).push_back(row);
        }
        for (Level& level : levels)
        {
            // The run is added before its rows, while the size of the list is still their start:
            // with 12 rows there and 5 to come, First is 12 and Count 5.
            if (!level.Rows.empty())
                runs.push_back({batch.Program, batch.Texture, level.Mesh, batch.Material,
                                static_cast<int>(visible.size()), static_cast<int>(level.Rows.size())});
            visible.insert(visible.end(), level.Rows.begin(), level.Rows.end());
            // An empty mesh marks the level as free for the next batch.
            level.Mesh = nullptr;
            level.Rows.clear();
        }
    }
}
}
