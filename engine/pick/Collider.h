#pragma once

#include "engine/core/SceneObject.h"
#include "engine/math/Bounds.h"
#include "engine/math/Ray.h"

#include <functional>
#include <optional>

// Shapes that rays can hit: a box or a capsule in its object's own space. It follows the object's place, turn and scale
// of this very moment. Nothing else happens to it: there are no forces and no collisions.
namespace Engine
{
class Collider : public Component
{
public:
    void OnCreated() override;
    void OnMoved() override;
    void OnDestroyed() override;

    // Where the ray enters, unless it starts inside or passes by.
    virtual std::optional<float> Enter(const Ray& ray) const = 0;
    virtual Engine::Bounds Bounds() const = 0;

private:
    int index = -1;
};

class BoxCollider final : public Collider
{
public:
    void Set(const Vector3& center, const Vector3& size);
    std::optional<float> Enter(const Ray& ray) const override;
    Engine::Bounds Bounds() const override;

private:
    Vector3 center{0, 0, 0};
    Vector3 size{1, 1, 1};
};

enum class CapsuleAxis
{
    X,
    Y,
    Z
};

// The height, round ends included, scales along the axis; the radius by the larger scale of the other two.
class CapsuleCollider final : public Collider
{
public:
    void Set(const Vector3& center, float height, float radius, CapsuleAxis axis = CapsuleAxis::Y);
    std::optional<float> Enter(const Ray& ray) const override;
    Engine::Bounds Bounds() const override;

private:
    struct Shape
    {
        Vector3 Center;
        Vector3 HalfCore;
        float Radius;
    };
    Shape InWorld() const;

    Vector3 center{0, 0, 0};
    float height = 2;
    float radius = 0.5f;
    CapsuleAxis axis = CapsuleAxis::Y;
};

struct RayHit
{
    Handle<Engine::Collider> Collider;
    Vector3 Point{0, 0, 0};
    float Distance = 0;
};

// The nearest collider up to this length. Inactive, disabled and destroyed ones do not count, nor those on the layer
// that rays pass through, nor one that holds the ray's start, nor any that the caller passes by.
std::optional<RayHit> CastRay(const Ray& ray, float length, const std::function<bool(const Collider&)>& passes = {});
}
