#pragma once

#include "engine/core/Handle.h"
#include "engine/core/SceneObject.h"
#include "engine/math/Rotation.h"
#include "game/Engine.h"
#include "game/frontier/WildlifeKind.h"

#include <array>
#include <cstddef>

// The body of an animal and its joints. Places are those of a model that looks along +z with its feet at height 0; the
// world scale of its kind makes it as large as it is seen.
namespace Engine
{
class SeededRandom;
}

namespace Vantreth
{
constexpr float WorldScales[] = {0.4f, 0.42f, 0.52f, 0.62f, 0.56f};
constexpr float WorldScaleOf(WildlifeKind kind) { return WorldScales[static_cast<std::size_t>(kind)]; }

// Something that turns about its own place, from how it is held at rest.
struct BodyJoint
{
    Handle<SceneObject> Object;
    Quaternion Rest{1, 0, 0, 0};
    Vector3 Place{0, 0, 0};

    void Turn(float x, float y = 0, float z = 0) const
    {
        if (Object) Object->SetLocalRotation(Rest * FromEuler(x, y, z));
    }
};

template <std::size_t Most>
struct BodyJoints
{
    std::array<BodyJoint, Most> All;
    std::size_t Count = 0;

    void Add(SceneObject& object) { All[Count++] = {&object, object.LocalRotation(), object.LocalPosition()}; }
    const BodyJoint* begin() const { return All.data(); }
    const BodyJoint* end() const { return All.data() + Count; }
};

struct WildlifeBody
{
    // Everything above the legs. It lies over the hips, about which a pecking hen tips forward.
    BodyJoint Trunk;
    Vector3 TrunkPlace{0, 0, 0};
    BodyJoint Head;
    // Legs swing in turns, those at odd places against those at even ones. Each has its knee at the same place.
    BodyJoints<4> Legs;
    BodyJoints<4> Knees;
    // From the body to the tip, each hanging on the one before.
    BodyJoints<5> Tail;
    // Left and right.
    BodyJoints<2> Ears;
    BodyJoints<2> Wings;
    // From the hip to the sole.
    float LegLength = 0.5f;
};

// Coat and shape are drawn from the animal's own generator, always with the same number of draws for a kind.
WildlifeBody BuildWildlifeBody(WildlifeKind kind, SceneObject& model, SeededRandom& random);

// The first animal of each kind takes longer than a frame has time for. Whoever makes the player wait anyway calls this
// in every frame: each shapes one, until there are no more.
void ShapeNextAnimal();

// ---- Each kind has a source file of its own
constexpr int ChickenCoats = 4, RabbitCoats = 4, DeerCoats = 3, BoarCoats = 2;

WildlifeBody BuildChicken(SceneObject& model, int coatNumber);
// How it holds its ears is drawn.
WildlifeBody BuildRabbit(SceneObject& model, int coatNumber, SeededRandom& random);
WildlifeBody BuildDeer(SceneObject& model, int coatNumber, bool hasAntlers);
WildlifeBody BuildTiger(SceneObject& model);
WildlifeBody BuildBoar(SceneObject& model, int coatNumber);
}
