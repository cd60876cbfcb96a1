#include "game/world/BareCrown.h"

#include "engine/math/Numbers.h"
#include "engine/math/SeededRandom.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <span>
#include <vector>

namespace Vantreth
{
namespace
{
constexpr Vector3 Up(0, 1, 0);

struct Joint
{
    Vector3 Place;
    float Radius;
};

// Limbs leave the trunk, boughs the limbs and twigs the boughs.
enum class BranchKind
{
    Limb,
    Bough,
    Twig
};

struct Branch
{
    BranchKind Kind;
    std::array<Joint, 3> Joints;
};

using Branches = std::vector<Branch>;

struct Form
{
    int Limbs;
    // Where the first and the last limb leave the trunk, whose top is at 1.3.
    float Lowest, Highest;
    float Length;
    // Of the lowest limb and of the highest.
    float LeastDegrees, MostDegrees;
};
constexpr Form Shapes[BareCrown::Forms] = {
    // Round, slender, spreading, and one that forks high up.
    {6, 0.62f, 1.22f, 0.5f, 38, 78},
    {6, 0.56f, 1.24f, 0.45f, 52, 82},
    {5, 0.76f, 1.2f, 0.58f, 30, 72},
    {5, 0.88f, 1.2f, 0.56f, 44, 76},
};

// It bends towards the light, and goes on as two thinner ones of which the first leaves it half-way.
void Grow(Branches& branches, SeededRandom& random, BranchKind kind, const Vector3& start, const Vector3& way,
          float radius)
{
    const float length = glm::length(way);
    const float bend = random.Range(0.08f, 0.2f), thinner = kind == BranchKind::Twig ? 0.3f : 0.62f;
    const Vector3 middle = start + way * 0.5f;
    const Vector3 onward = glm::normalize(way + Up * (bend * length)) * (0.5f * length);
    const Vector3 end = middle + onward;
    branches.push_back(
        {kind, {{{start, radius}, {middle, Blend(radius, radius * thinner, 0.5f)}, {end, radius * thinner}}}});
    if (kind == BranchKind::Twig) return;

    const BranchKind next = kind == BranchKind::Limb ? BranchKind::Bough : BranchKind::Twig;
    const Vector3 aside = glm::normalize(glm::cross(way, Up + Vector3(0.13f, 0, 0.07f)));
    const float side = random.Range(-1, 1) < 0 ? -1.0f : 1.0f;
    for (const bool isFirst : {true, false})
    {
        const float spread = isFirst ? random.Range(0.6f, 0.85f) : -random.Range(0.3f, 0.45f);
        const float rise = random.Range(0, 0.25f), share = isFirst ? 0.72f : 0.8f;
        const Vector3 direction = glm::normalize(2.0f * onward / length + aside * (side * spread) + Up * rise);
        Grow(branches, random, next, isFirst ? middle : end, direction * (length * share * random.Range(0.85f, 1.15f)),
             radius * thinner * (isFirst ? 0.85f : 1.0f));
    }
}

Branches GrowCrown(const Form& form, int seed)
{
    // The golden angle, at which no limb grows right above another.
    constexpr float TurnDegrees = 137.5f;
    SeededRandom random(seed);
    Branches branches;
    for (int i = 0; i < form.Limbs; ++i)
    {
        const float up = static_cast<float>(i) / static_cast<float>(form.Limbs - 1);
        const float turn = glm::radians(static_cast<float>(i) * TurnDegrees + random.Range(-18, 18));
        const float steepness = glm::radians(Blend(form.LeastDegrees, form.MostDegrees, up) + random.Range(-6, 6));
        const float length = form.Length * Blend(1, 0.72f, up) * random.Range(0.88f, 1.12f);
        const Vector3 way(std::cos(steepness) * std::sin(turn), std::sin(steepness),
                          std::cos(steepness) * std::cos(turn));
        Grow(branches, random, BranchKind::Limb, {0, Blend(form.Lowest, form.Highest, up), 0}, way * length,
             Blend(0.056f, 0.042f, up));
    }
    return branches;
}

const Branches& CrownOf(int form)
{
    static const std::array<Branches, BareCrown::Forms> crowns = [] {
        std::array<Branches, BareCrown::Forms> grown;
        for (int i = 0; i < BareCrown::Forms; ++i) grown[i] = GrowCrown(Shapes[i], 31 * i + 7);
        return grown;
    }();
    return crowns[static_cast<std::size_t>(form)];
}

// ---- Meshes

struct Detail
{
    BranchKind Finest;
    bool Bends;
    int Sides;
    // Thinner ones would flicker.
    float LeastRadius;
};
constexpr Detail Near{BranchKind::Twig, true, 5, 0};
constexpr std::array<Detail, 3> Afar{{{BranchKind::Bough, false, 3, 0.02f},
                                      {BranchKind::Bough, false, 3, 0.026f},
                                      {BranchKind::Bough, false, 3, 0.036f}}};

// A tube whose ends stay open: one lies in what it grew from, the other is a tip or lies in what grows from it.
void AddTube(MeshShape& shape, std::span<const Joint> joints, int sides)
{
    const auto first = static_cast<std::uint32_t>(shape.Positions.size()), count = static_cast<std::uint32_t>(sides);
    const Vector3 way = glm::normalize(joints.back().Place - joints.front().Place);
    const Vector3 across = glm::normalize(glm::cross(std::abs(way.y) > 0.9f ? Vector3(1, 0, 0) : Up, way));
    const Vector3 along = glm::cross(way, across);
    for (const Joint& joint : joints)
        for (int i = 0; i < sides; ++i)
        {
            const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / static_cast<float>(sides);
            shape.Positions.push_back(joint.Place +
                                      (across * std::cos(angle) + along * std::sin(angle)) * joint.Radius);
        }
    for (std::uint32_t ring = first; ring + count < shape.Positions.size(); ring += count)
        for (std::uint32_t i = 0; i < count; ++i)
        {
            const std::uint32_t a = ring + i, b = ring + (i + 1) % count, c = a + count, d = b + count;
            shape.Triangles.insert(shape.Triangles.end(), {a, b, c, b, d, c});
        }
}

std::unique_ptr<Mesh> Build(const char* name, const Branches& branches, const Detail& detail)
{
    MeshShape shape;
    for (const Branch& branch : branches)
    {
        if (branch.Kind > detail.Finest) continue;
        std::array<Joint, 3> joints = branch.Joints;
        for (Joint& joint : joints) joint.Radius = std::max(joint.Radius, detail.LeastRadius);
        if (!detail.Bends) joints[1] = joints[2];
        AddTube(shape, std::span(joints).first(detail.Bends ? 3 : 2),
                std::max(3, detail.Sides - static_cast<int>(branch.Kind)));
    }
    return std::make_unique<Mesh>(name, std::move(shape));
}

// Made coarse like other meshes, branches would be one lump.
std::unique_ptr<Mesh> BuildForAllDistances(const char* name, const Branches& branches)
{
    std::unique_ptr<Mesh> mesh = Build(name, branches, Near);
    mesh->SetSimpler({Build(name, branches, Afar[0]), Build(name, branches, Afar[1]), Build(name, branches, Afar[2])});
    return mesh;
}

// It lies along the top of what is thick enough, and slides off what is steep.
Branches SnowOn(const Branches& branches)
{
    Branches snow;
    for (Branch branch : branches)
    {
        if (branch.Kind == BranchKind::Twig) continue;
        const Vector3 way = glm::normalize(branch.Joints[2].Place - branch.Joints[0].Place);
        const float level = std::sqrt(1 - way.y * way.y);
        if (level < 0.4f) continue;
        branch.Joints[0].Place = Blend(branch.Joints[0].Place, branch.Joints[1].Place, 0.3f);
        for (Joint& joint : branch.Joints)
        {
            joint.Place.y += joint.Radius * 0.55f;
            joint.Radius *= 0.6f * level;
        }
        snow.push_back(branch);
    }
    return snow;
}

using Meshes = std::array<std::unique_ptr<Mesh>, BareCrown::Forms>;
}

Mesh& BareCrown::Branches(int form)
{
    static Meshes meshes;
    std::unique_ptr<Mesh>& mesh = meshes[static_cast<std::size_t>(form)];
    if (!mesh) mesh = BuildForAllDistances("Vantreth Fine Branch Crown", CrownOf(form));
    return *mesh;
}

Mesh& BareCrown::Snow(int form)
{
    static Meshes meshes;
    std::unique_ptr<Mesh>& mesh = meshes[static_cast<std::size_t>(form)];
    if (!mesh) mesh = BuildForAllDistances("Vantreth Winter Branch Snow Trace", SnowOn(CrownOf(form)));
    return *mesh;
}
}
