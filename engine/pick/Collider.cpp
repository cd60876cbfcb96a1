/*
 * Keeps each collider registered with the index and works out where a ray enters it. Creation
 * stores the number that the index hands out, and moves and removal name the collider by it, so
 * Set must come after OnCreated. Moving only leaves a note; the index asks for Bounds at the next
 * ray. Enter computes from the object's present place, not from those bounds.
 */
#include "engine/pick/Collider.h"

#include "engine/pick/ColliderIndex.h"

#include <algorithm>
#include <cmath>

namespace Engine
{
void Collider::OnCreated() { index = ColliderIndex::Current().Add(*this); }
void Collider::OnMoved() { ColliderIndex::Current().MarkMoved(index); }
void Collider::OnDestroyed() { ColliderIndex::Current().Remove(index); }

// ---- Box

void BoxCollider::Set(const Vector3& newCenter, const Vector3& newSize)
{
    center = newCenter;
    // A negative size would put Least above Greatest in Bounds and fail the test for parallel
    // rays.
    size = glm::abs(newSize);
    OnMoved();
}

std::optional<float> BoxCollider::Enter(const Ray& ray) const
{
    // In the box's own space distances along the ray stay what they are, since its direction is not scaled back.
    const Affine inverse = Object().World().Inverse();
    const Vector3 origin = inverse.Point(ray.Origin) - center;
    const Vector3 direction = inverse.Direction(ray.Direction);
    // The stretches that the ray spends between each pair of faces are cut with one another. From
    // -5 along +x, a box of size 2 around 0 is entered at 4 and left at 6.
    float enter = -INFINITY, leave = INFINITY;
    for (int axis = 0; axis < 3; ++axis)
    {
        const float half = size[axis] / 2;
        // Parallel to these faces the ray lies between them all the way or never, and dividing
        // could give 0 / 0.
        if (direction[axis] == 0)
        {
            if (std::abs(origin[axis]) > half) return {};
            continue;
        }
        const float one = (-half - origin[axis]) / direction[axis];
        const float other = (half - origin[axis]) / direction[axis];
        enter = std::max(enter, std::min(one, other));
        leave = std::min(leave, std::max(one, other));
    }
    if (enter > leave || enter < 0) return {};
    return enter;
}

Bounds BoxCollider::Bounds() const { return Engine::Bounds::Around(center, size / 2.0f).In(Object().World()); }

// ---- Capsule

void CapsuleCollider::Set(const Vector3& newCenter, float newHeight, float newRadius, CapsuleAxis newAxis)
{
    center = newCenter;
    height = newHeight;
    radius = newRadius;
    axis = newAxis;
    OnMoved();
}

CapsuleCollider::Shape CapsuleCollider::InWorld() const
{
    const Affine& world = Object().World();
    const Vector3 axes[] = {world.X, world.Y, world.Z};
    const int along = static_cast<int>(axis);
    const float lengthScale = glm::length(axes[along]);
    const float widthScale = std::max(glm::length(axes[(along + 1) % 3]), glm::length(axes[(along + 2) % 3]));

    Shape shape{world.Point(center), Vector3(0), radius * widthScale};
    // Height 2 and radius 0.5 leave 0.5 each way for the core. If the round ends use up the
    // height, HalfCore stays zero and the shape is a sphere.
    const float halfCore = height * lengthScale / 2 - shape.Radius;
    if (halfCore > 0 && lengthScale > 0) shape.HalfCore = axes[along] * (halfCore / lengthScale);
    return shape;
}

namespace
{
std::optional<float> EnterSphere(const Ray& ray, const Vector3& center, float radius)
{
    const Vector3 way = center - ray.Origin;
    const float nearest = glm::dot(way, ray.Direction);
    const Vector3 gap = way - ray.Direction * nearest;
    // Half the chord, squared: a centre 10 ahead and 3 aside with radius 5 gives 25 - 9 = 16, so
    // the ray enters at 10 - 4 = 6.
    const float rest = radius * radius - glm::dot(gap, gap);
    if (rest < 0) return {};
    return nearest - std::sqrt(rest);
}
}

std::optional<float> CapsuleCollider::Enter(const Ray& ray) const
{
    const Shape shape = InWorld();
    const float coreSquared = glm::dot(shape.HalfCore, shape.HalfCore);
    const Vector3 offset = ray.Origin - shape.Center;

    // The point of the core that is nearest to the start tells whether the capsule holds it.
    const float nearest =
        coreSquared > 0 ? std::clamp(glm::dot(offset, shape.HalfCore) / coreSquared, -1.0f, 1.0f) : 0.0f;
    const Vector3 gap = offset - shape.HalfCore * nearest;
    if (glm::dot(gap, gap) <= shape.Radius * shape.Radius) return {};

    std::optional<float> first;
    // The start is outside, so the smallest distance not behind it is the entry into the whole.
    const auto take = [&](std::optional<float> distance) {
        if (distance && *distance >= 0 && (!first || *distance < *first)) first = distance;
    };
    take(EnterSphere(ray, shape.Center - shape.HalfCore, shape.Radius));
    take(EnterSphere(ray, shape.Center + shape.HalfCore, shape.Radius));
    if (coreSquared == 0) return first;

    // The tube between the two ends: everything at a right angle to the core.
    const Vector3 sideways = ray.Direction - shape.HalfCore * (glm::dot(ray.Direction, shape.HalfCore) / coreSquared);
    const Vector3 apart = offset - shape.HalfCore * (glm::dot(offset, shape.HalfCore) / coreSquared);
    const float speed = glm::dot(sideways, sideways);
    if (speed <= 0) return first;
    const float closest = -glm::dot(sideways, apart) / speed;
    const Vector3 miss = apart + sideways * closest;
    const float rest = shape.Radius * shape.Radius - glm::dot(miss, miss);
    if (rest < 0) return first;
    // Only the sideways part of the ray closes in on the core, so its squared length scales the
    // half chord.
    const float distance = closest - std::sqrt(rest / speed);
    // Beyond the ends the tube goes on without the capsule; there the spheres have answered.
    if (std::abs(glm::dot(ray.At(distance) - shape.Center, shape.HalfCore)) <= coreSquared) take(distance);
    return first;
}

Bounds CapsuleCollider::Bounds() const
{
    const Shape shape = InWorld();
    return Engine::Bounds::Around(shape.Center, glm::abs(shape.HalfCore) + shape.Radius);
}
}
