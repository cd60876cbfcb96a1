#include "engine/draw/MeshRenderer.h"
#include "engine/math/Numbers.h"
#include "engine/math/Rotation.h"
#include "engine/math/SeededRandom.h"
#include "engine/pick/Collider.h"
#include "engine/text/Format.h"
#include "game/look/VantrethPalette.h"
#include "game/world/BareCrown.h"
#include "game/world/Heights.h"
#include "game/world/ResourceMeshes.h"
#include "game/world/ResourceNode.h"

#include <cmath>

// The models of trees and stones. The id alone decides every draw, so a tile always shows the same one. The names of
// the parts matter: the seasons and whoever clears the view find them by name.
namespace Vantreth
{
namespace
{
// A turn about the vertical, or about all axes, in the order in which it is drawn.
Vector3 AnyTurn(SeededRandom& random, float tilt)
{
    const float x = random.Range(-tilt, tilt);
    const float y = random.Range(0, 360);
    const float z = random.Range(-tilt, tilt);
    return {x, y, z};
}

Vector3 Around(float degrees, float radiusX, float radiusZ, float height)
{
    const float angle = glm::radians(degrees);
    return {radiusX * std::sin(angle), height, radiusZ * std::cos(angle)};
}

SeededRandom RandomOf(int id, std::uint32_t factor, std::uint32_t offset)
{
    return SeededRandom(static_cast<std::int32_t>(static_cast<std::uint32_t>(id) * factor + offset));
}

// Kinds of bark, leaf and stone are told apart by a hundredth of one channel, so that many nodes share a material.
Material& Shade(Pattern key, float channel, const Color& color)
{
    return VantrethPalette::Material(Fill(key, RoundToInt(channel * 100)), color);
}
}

MeshRenderer& ResourceNode::CreateMeshPart(const char* name, Engine::Mesh& mesh, Engine::Material& material,
                                           const Vector3& position, const Vector3& scale, const Vector3& degrees,
                                           SceneObject* parent)
{
    MeshRenderer& part = MeshRenderer::Create(name, parent ? parent : &Object(), mesh, material);
    const Vector3 start = parent ? Vector3(0) : besideMiddle - Vector3(0, Heights::ResourceDepth, 0);
    part.Object().SetLocal(start + position, FromEuler(degrees), scale);
    return part;
}

SceneObject& ResourceNode::CreateTaperedSegment(const char* name, const Vector3& start, const Vector3& end, float width,
                                                Engine::Material& material)
{
    MeshRenderer& part = MeshRenderer::Create(name, &Object(), ResourceMeshes::TaperedBranch(), material);
    part.Object().SetLocal(besideMiddle + (start + end) * 0.5f - Vector3(0, Heights::ResourceDepth, 0),
                           FromTo({0, 1, 0}, end - start), {width, glm::distance(start, end), width});
    return part.Object();
}

void ResourceNode::AddLeafCluster(Engine::Mesh& mesh, Engine::Material& material, const Vector3& position,
                                  const Vector3& scale, const Vector3& degrees)
{
    leafClusters.push_back({&CreateMeshPart("Leaf Cluster", mesh, material, position, scale, degrees), scale});
}

void ResourceNode::CreateTree()
{
    SeededRandom random = RandomOf(id, 92821, 17);
    const float height = random.Range(0.9f, 1.18f);
    // One in four, not every fourth: ids follow the rows of tiles.
    isEvergreen = (Scattered(id) >> 20) % 4 == 0;
    const float leafShare = static_cast<float>(random.NextDouble()) * 0.72f;
    const Color leaf = isEvergreen ? Blend(Hex("315541"), Hex("466D50"), leafShare)
                                   : Blend(VantrethPalette::Pine, Hex("4B794F"), leafShare);
    const Color bark = Blend(Hex("63472F"), Hex("866244"), static_cast<float>(random.NextDouble()) * 0.55f);
    Material& barkMaterial = Shade("TreeBark_{0}", bark.R, bark);
    Material& creaseMaterial = VantrethPalette::Material("TreeBarkCrease", Blend(bark, VantrethPalette::Ink, 0.36f));

    CreateMeshPart("Trunk", ResourceMeshes::TaperedTrunk(), barkMaterial, {0, 0.58f * height, 0},
                   {0.23f, 1.16f * height, 0.23f}, {0, random.Range(0, 360), 0});

    // Each tree is turned its own way, but by its id: one draw more would change all that follows.
    const std::uint32_t hash = Scattered(id);
    const float turned = static_cast<float>(hash >> 12 & 255) * (360 / 256.0f);
    for (int i = 0; i < 3; ++i)
    {
        const float angle = turned + static_cast<float>(i) * 120 + random.Range(-18, 18);
        const float reach = 0.26f + 0.05f * static_cast<float>(hash >> 4 * i & 3);
        roots[i] = &CreateTaperedSegment("Root Flare", {0, 0.15f, 0}, Around(angle, reach, reach, -0.08f), 0.18f,
                                         barkMaterial);
    }

    rootLevel = roots[0]->LocalPosition().y;

    const int branches = isEvergreen ? 3 : 4;
    for (int i = 0; i < branches; ++i)
    {
        const float angle = turned + static_cast<float>(i * 360 / branches) + random.Range(-24, 24);
        // Up among the leaves: below them they would look like hooks.
        const float start = height * (0.18f + random.Range(0.66f, 0.92f));
        const float reach = isEvergreen ? random.Range(0.28f, 0.39f) : random.Range(0.3f, 0.41f);
        const float rise = height * random.Range(0.27f, 0.42f);
        SceneObject& branch =
            CreateTaperedSegment("Connected Branch", {0, start, 0}, Around(angle, reach, reach, start + rise),
                                 isEvergreen ? 0.085f : 0.1f, barkMaterial);
        // All that would be seen of it are dots on the needles.
        if (isEvergreen) branch.SetActive(false);
        else leafyBranches.push_back(&branch);
    }

    if (!isEvergreen)
    {
        const Vector3 turn(0, turned + random.Range(0, 360), 0);
        const int form = static_cast<int>((hash >> 24) % BareCrown::Forms);
        fineCrown = &CreateMeshPart("Fine Branch Crown", BareCrown::Branches(form), barkMaterial, {0, 0, 0},
                                    {1, height, 1}, turn)
                         .Object();
        winterSnowTrace = &CreateMeshPart("Winter Branch Snow", BareCrown::Snow(form),
                                          VantrethPalette::Material("TreeSnowTrace", VantrethPalette::Snow), {0, 0, 0},
                                          {1, height, 1}, turn)
                               .Object();
        winterSnowTrace->SetActive(false);
    }
    CreateCanopy(random, height, turned, leaf);

    for (const float side : {-1.0f, 1.0f})
        CreateMeshPart("Bark Crease", Mesh::Cube(), creaseMaterial,
                       {0.055f * side, height * (side < 0 ? 0.43f : 0.72f), side < 0 ? -0.08f : -0.062f},
                       {0.025f, 0.18f, 0.018f}, {0, 0, 9 * side});

    Object().Add<CapsuleCollider>().Set({0, 0.84f * height, 0}, 1.72f * height, isEvergreen ? 0.4f : 0.48f);
}

void ResourceNode::CreateCanopy(SeededRandom& random, float height, float turned, const Color& leaf)
{
    Material& leaves = Shade("TreeLeaves_{0}", leaf.G, leaf);
    if (isEvergreen)
    {
        // Three cones that shrink upwards, none of them too steep for snow.
        for (int i = 0; i < 3; ++i)
        {
            const float x = random.Range(-0.035f, 0.035f);
            const float z = random.Range(-0.035f, 0.035f);
            const float turn = random.Range(0, 360);
            const float up = static_cast<float>(i) / 2;
            AddLeafCluster(ResourceMeshes::ConiferCanopy(), leaves, {x, height * (0.88f + 0.62f * up) + 0.04f * up, z},
                           {1.05f - 0.45f * up, 0.72f - 0.26f * up, 0.98f - 0.41f * up}, {0, turn, 0});
        }
        return;
    }

    Material& dark = Shade("TreeLeavesShadow_{0}", leaf.G, Blend(leaf, VantrethPalette::Ink, 0.12f));
    Material& light = Shade("TreeLeavesLight_{0}", leaf.G, Blend(leaf, Color::White(), 0.08f));
    AddLeafCluster(ResourceMeshes::BroadleafCanopy(), leaves, {0, 1.36f * height, 0}, {0.84f, 0.76f, 0.8f},
                   AnyTurn(random, 5));
    for (int i = 0; i < 3; ++i)
    {
        const float angle = turned + static_cast<float>(i) * 120 + random.Range(-22, 22);
        const float radiusX = random.Range(0.25f, 0.34f);
        const float level = height * random.Range(1.2f, 1.46f);
        const float radiusZ = random.Range(0.25f, 0.34f);
        const float scaleX = random.Range(0.54f, 0.68f);
        const float scaleY = random.Range(0.46f, 0.58f);
        const float scaleZ = random.Range(0.53f, 0.66f);
        AddLeafCluster(ResourceMeshes::BroadleafCanopy(), i == 1 ? light : dark, Around(angle, radiusX, radiusZ, level),
                       {scaleX, scaleY, scaleZ}, AnyTurn(random, 9));
    }
}

void ResourceNode::CreateStone()
{
    SeededRandom random = RandomOf(id, 7717, 41);
    const Color color = Blend(Hex("676D69"), Hex("858781"), static_cast<float>(random.NextDouble()) * 0.72f);
    Material& faceted = Shade("StoneFaceted_{0}", color.R, color);
    Material& shadowed = VantrethPalette::Material("StoneShadowFace", Blend(color, VantrethPalette::Ink, 0.25f));
    Material& quartz = VantrethPalette::Material("StoneQuartz", Blend(color, Hex("D5D1C2"), 0.45f));
    Engine::Mesh& stone = ResourceMeshes::AngularStone();

    const MeshRenderer& rock =
        CreateMeshPart("Stone", stone, faceted, {0, 0.28f, 0}, {0.92f, 0.64f, 0.78f}, AnyTurn(random, 8));
    CreateMeshPart("Stone Side", stone, shadowed, {0.34f, 0.12f, 0.18f}, {0.44f, 0.32f, 0.4f}, AnyTurn(random, 12));
    CreateMeshPart("Stone Ridge", stone, faceted, {-0.26f, 0.17f, -0.16f}, {0.42f, 0.38f, 0.35f},
                   {0, random.Range(0, 360), 14});
    for (const int side : {1, 4}) CreateQuartzSeam(rock.Object(), side, random.Range(-15, 15), quartz);
    for (int i = 0; i < 2; ++i)
    {
        const float angle = static_cast<float>(i) * 180 + random.Range(-25, 25);
        const float radiusX = random.Range(0.43f, 0.54f);
        const float radiusZ = random.Range(0.38f, 0.49f);
        const float scaleX = random.Range(0.16f, 0.23f);
        const float scaleY = random.Range(0.1f, 0.15f);
        const float scaleZ = random.Range(0.15f, 0.22f);
        CreateMeshPart("Loose Pebble", stone, i == 0 ? faceted : shadowed, Around(angle, radiusX, radiusZ, 0.02f),
                       {scaleX, scaleY, scaleZ}, AnyTurn(random, 8));
    }

    Object().Add<BoxCollider>().Set({0, 0.34f, 0}, {1, 0.72f, 0.9f});
}

// A pale flake that lies on one of the rock's own faces, however the rock is turned.
void ResourceNode::CreateQuartzSeam(const SceneObject& rock, int side, float degrees, Engine::Material& material)
{
    const std::span<const Vector3, 4> face = ResourceMeshes::SideOfStone(2, side);
    const auto corner = [&](std::size_t number) {
        return rock.LocalPosition() + rock.LocalRotation() * (rock.LocalScale() * face[number]);
    };
    const Vector3 a = corner(0), b = corner(1), c = corner(2), d = corner(3);
    MeshRenderer& seam =
        CreateMeshPart("Quartz Seam", ResourceMeshes::AngularStone(), material, Vector3(0), Vector3(1), Vector3(0));
    seam.Object().SetLocal((a + b + c + d) * 0.25f,
                           FromTo({0, 1, 0}, glm::cross(b - a, c - a)) * FromEuler(0, degrees, 0),
                           {0.17f, 0.05f, 0.06f});
}

// ---- Parts that are made when they are first needed

void ResourceNode::SetQueued(bool queued)
{
    isQueued = queued;
    if (queued && !queuedMarker)
    {
        // On a stone a small disc would lie inside the rock.
        const float width = kind == ResourceKind::Wood ? 0.56f : 1.2f;
        queuedMarker = &CreateMeshPart("GatherMarker", Mesh::Cylinder(),
                                       VantrethPalette::Material("GatherMarker", VantrethPalette::Gold), {0, 0.08f, 0},
                                       {width, 0.025f, width}, {0, 0, 0})
                            .Object();
    }
    if (queuedMarker) queuedMarker->SetActive(queued);
}

void ResourceNode::CreateImpactChips()
{
    const bool isTree = kind == ResourceKind::Wood;
    impactRoot = &SceneObject::Create("Readable Work Impact", &Object());
    Material& material = isTree ? VantrethPalette::Material("Fresh Wood Chips", Hex("D7A861"))
                                : VantrethPalette::Material("Stone Strike Chips", Hex("D7D2C2"));
    for (int i = 0; i < HarvestImpactChipCount; ++i)
    {
        const float number = static_cast<float>(i);
        const Vector3 scale(0.035f + 0.008f * number, 0.018f + 0.005f * number, 0.055f - 0.006f * number);
        MeshRenderer& chip = CreateMeshPart(isTree ? "Flying Wood Chip" : "Flying Stone Chip", Mesh::Cube(), material,
                                            Vector3(0), scale, Vector3(0), impactRoot);
        impactChips[i] = {&chip.Object(), scale};
    }
}

void ResourceNode::CreateHarvestWear()
{
    struct Piece
    {
        const char* Name;
        Vector3 Position, Scale, Degrees;
    };
    static const Piece treePieces[] = {
        {"Fresh Chop Face", {0, 0.39f, -0.118f}, {0.14f, 0.055f, 0.025f}, {0, 0, -8}},
        {"Side Chop Face", {0.118f, 0.34f, 0.01f}, {0.025f, 0.05f, 0.12f}, {0, 0, 9}},
        {"Bark Chip At Base", {0.21f, 0.025f, -0.12f}, {0.09f, 0.015f, 0.04f}, {0, 28, 8}},
    };
    static const Piece stonePieces[] = {
        {"Fresh Stone Face", {0.08f, 0.39f, -0.3f}, {0.25f, 0.075f, 0.07f}, {12, -7, -16}},
        {"Loose Stone Fragment Left", {-0.43f, 0.075f, 0.24f}, {0.17f, 0.11f, 0.14f}, {-8, 38, 12}},
        {"Loose Stone Fragment Right", {0.39f, 0.06f, -0.25f}, {0.14f, 0.09f, 0.12f}, {10, -31, -7}},
    };

    const bool isTree = kind == ResourceKind::Wood;
    Material& material = isTree ? VantrethPalette::Material("Fresh Tree Cut", Hex("D8A45F"))
                                : VantrethPalette::Material("Fresh Exposed Stone", Hex("C5C2B7"));
    harvestWearRoot = &SceneObject::Create("Visible Harvest Wear", &Object());
    harvestWearRoot->SetLocalPosition(besideMiddle - Vector3(0, Heights::ResourceDepth, 0));
    for (int i = 0; i < HarvestWearPartCount; ++i)
    {
        const Piece& piece = (isTree ? treePieces : stonePieces)[i];
        MeshRenderer& part = CreateMeshPart(piece.Name, isTree ? Mesh::Cube() : ResourceMeshes::AngularStone(),
                                            material, piece.Position, piece.Scale, piece.Degrees, harvestWearRoot);
        part.SetShadows(false, false);
        harvestWearParts[i] = {&part.Object(), piece.Scale};
    }
}
}
