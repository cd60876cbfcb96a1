#pragma once

#include "engine/core/Component.h"
#include "engine/core/Name.h"
#include "engine/math/Affine.h"

#include <memory>
#include <string_view>
#include <vector>

// A node of the one scene: a name, a placement under its parent, components and children. The scene owns it; whoever
// made it destroys it. It is never kept by plain pointer across frames, always by Handle<SceneObject>.
namespace Engine
{
class SceneObject final : public HandleTarget
{
public:
    // A child keeps its local values; it is not moved to keep its place in the world.
    static SceneObject& Create(std::string_view name, SceneObject* parent = nullptr);

    // Takes the children along. From now on nothing finds it; callbacks and memory go with the frame's removal step.
    void Destroy();

    const std::string& Name() const { return name.Text(); }
    const std::string& LowerName() const { return name.Lower(); }
    void SetName(std::string_view text) { name = Engine::Name(text); }
    // Positive, unique and stable for the object's life.
    int InstanceId() const { return instanceId; }

    const std::string& Tag() const { return tag.Text(); }
    void SetTag(std::string_view text) { tag = Engine::Name(text); }
    // Rays pass through everything on this layer.
    static constexpr int IgnoreRaysLayer = 2;
    int Layer() const { return layer; }
    void SetLayer(int value) { layer = value; }

    // The own switch, and whether all parents are on as well.
    bool IsActiveSelf() const { return activeSelf; }
    bool IsActive() const { return activeInHierarchy; }
    void SetActive(bool value);

    // None at top level.
    SceneObject* Parent() const { return parent && parent->parent ? parent : nullptr; }
    // Local values are kept here, too.
    void SetParent(SceneObject* newParent);
    // A copy, so that the loop may change the tree.
    std::vector<SceneObject*> Children() const;
    int ChildCount() const;

    // ---- Components

    template <class T>
    T& Add()
    {
        auto component = std::make_unique<T>();
        T& added = *component;
        Attach(std::move(component), Component::CallbacksOf<T>());
        return added;
    }

    template <class T>
    T* Get() const
    {
        for (Component* component = firstComponent; component; component = component->nextOnObject)
            if (T* found = ComponentAs<T>(component)) return found;
        return nullptr;
    }

    // On this object or the nearest parent that has one.
    template <class T>
    T* GetFromParents() const
    {
        for (const SceneObject* object = this; object; object = object->parent)
            if (T* found = object->Get<T>()) return found;
        return nullptr;
    }

    // All on this object and below, depth first in child order.
    template <class T>
    std::vector<T*> GetAll(bool includeInactive = false) const
    {
        std::vector<T*> all;
        Collect<T>(all, includeInactive);
        return all;
    }

    template <class T>
    void Collect(std::vector<T*>& all, bool includeInactive) const
    {
        if (!includeInactive && !activeInHierarchy) return;
        for (Component* component = firstComponent; component; component = component->nextOnObject)
            if (T* found = ComponentAs<T>(component)) all.push_back(found);
        for (const SceneObject* child = firstChild; child; child = child->nextSibling)
            child->Collect<T>(all, includeInactive);
    }

    // ---- Searches below; inactive objects are found as well

    SceneObject* Child(std::string_view exactName) const;
    SceneObject* Find(std::string_view exactName) const;
    SceneObject* FindIgnoringCase(std::string_view exactName) const;
    SceneObject* FindContaining(std::string_view lowerCasePart) const;

    // ---- Placement

    const Vector3& LocalPosition() const { return localPosition; }
    const Quaternion& LocalRotation() const { return localRotation; }
    const Vector3& LocalScale() const { return localScale; }
    void SetLocalPosition(const Vector3& value);
    void SetLocalRotation(const Quaternion& value);
    void SetLocalScale(const Vector3& value);
    void SetLocal(const Vector3& position, const Quaternion& rotation, const Vector3& scale);

    // The full product down the tree, with every stretch that uneven scales give.
    const Affine& World() const
    {
        if (worldIsStale) ComputeWorld();
        return world;
    }
    Vector3 Position() const { return World().Position; }
    Quaternion Rotation() const;
    void SetPosition(const Vector3& value);
    void SetRotation(const Quaternion& value);

    Vector3 Right() const { return Rotation() * Vector3(1, 0, 0); }
    Vector3 Up() const { return Rotation() * Vector3(0, 1, 0); }
    Vector3 Forward() const { return Rotation() * Vector3(0, 0, 1); }
    // Degrees about an axis of the object, or about the vertical of the world.
    void TurnAboutOwn(const Vector3& axis, float degrees);
    void TurnAboutVertical(float degrees);

    Vector3 PointToWorld(const Vector3& local) const { return World().Point(local); }
    Vector3 PointToLocal(const Vector3& point) const { return World().Inverse().Point(point); }
    // Rotation only: the length is kept.
    Vector3 DirectionToWorld(const Vector3& local) const { return Rotation() * local; }
    Vector3 DirectionToLocal(const Vector3& direction) const { return glm::conjugate(Rotation()) * direction; }

private:
    friend class Scene;
    friend class Component;

    explicit SceneObject(std::string_view name) : name(name) {}
    ~SceneObject() = default;

    void Attach(std::unique_ptr<Component> component, std::uint32_t callbacks);
    void Link(SceneObject* newParent);
    void Unlink();
    void RefreshActive(std::vector<Handle<Component>>& changed);
    void ApplyActive();
    void MarkMoved();
    void ComputeWorld() const;

    template <class Test>
    SceneObject* FindBelow(const Test& test) const
    {
        for (SceneObject* child = firstChild; child; child = child->nextSibling)
        {
            if (test(*child)) return child;
            if (SceneObject* found = child->FindBelow(test)) return found;
        }
        return nullptr;
    }

    mutable Affine world;
    Vector3 localPosition{0, 0, 0};
    Vector3 localScale{1, 1, 1};
    Quaternion localRotation{1, 0, 0, 0};
    mutable bool worldIsStale = true;
    bool activeSelf = true;
    bool activeInHierarchy = false;
    bool destroyed = false;
    bool tellsMoves = false;
    int layer = 0;
    int instanceId = 0;

    SceneObject* parent = nullptr;
    SceneObject* firstChild = nullptr;
    SceneObject* lastChild = nullptr;
    SceneObject* nextSibling = nullptr;
    SceneObject* previousSibling = nullptr;
    Component* firstComponent = nullptr;

    Engine::Name name;
    Engine::Name tag;
};
}
