/*
 * Turns local position, rotation and scale into a placement in the world and back. The setters
 * drop equal values, store new ones and call MarkMoved, which marks the subtree stale and tells
 * the components that asked for it; the product is computed only when World is next read.
 */
#include "engine/core/SceneObject.h"

namespace Engine
{
// An object whose world placement is stale has only stale ones below it, so that many changes in a frame walk the tree
// once.
void SceneObject::MarkMoved()
{
    // OnMoved hence comes once until somebody reads World again, not for each change.
    if (worldIsStale) return;
    worldIsStale = true;
    if (tellsMoves)
        for (Component* component = firstComponent; component; component = component->nextOnObject)
            if (component->callbacks & Component::MovedCallback) component->OnMoved();
    for (SceneObject* child = firstChild; child; child = child->nextSibling) child->MarkMoved();
}

void SceneObject::ComputeWorld() const
{
    world = Affine::From(localPosition, localRotation, localScale);
    // A stale parent is computed first, so no object is marked fresh below a stale one; the early
    // return in MarkMoved relies on that.
    if (parent) world = parent->World() * world;
    worldIsStale = false;
}

void SceneObject::SetLocalPosition(const Vector3& value)
{
    if (localPosition == value) return;
    localPosition = value;
    MarkMoved();
}

void SceneObject::SetLocalRotation(const Quaternion& value)
{
    if (localRotation == value) return;
    localRotation = value;
    MarkMoved();
}

void SceneObject::SetLocalScale(const Vector3& value)
{
    if (localScale == value) return;
    localScale = value;
    MarkMoved();
}

void SceneObject::SetLocal(const Vector3& position, const Quaternion& rotation, const Vector3& scale)
{
    if (localPosition == position && localRotation == rotation && localScale == scale) return;
    localPosition = position;
    localRotation = rotation;
    localScale = scale;
    MarkMoved();
}

Quaternion SceneObject::Rotation() const
{
    Quaternion rotation = localRotation;
    for (const SceneObject* above = parent; above; above = above->parent) rotation = above->localRotation * rotation;
    return rotation;
}

void SceneObject::SetPosition(const Vector3& value) { SetLocalPosition(parent ? parent->PointToLocal(value) : value); }

void SceneObject::SetRotation(const Quaternion& value)
{
    // Takes the parent's rotation off again; the conjugate is the inverse only for unit
    // quaternions.
    SetLocalRotation(parent ? glm::conjugate(parent->Rotation()) * value : value);
}

void SceneObject::TurnAboutOwn(const Vector3& axis, float degrees)
{
    // Multiplied from the right, the turn acts in the object's own axes; normalizing keeps
    // rounding errors from adding up.
    SetLocalRotation(glm::normalize(localRotation * FromAxisAngle(axis, degrees)));
}

void SceneObject::TurnAboutVertical(float degrees)
{
    SetRotation(glm::normalize(FromAxisAngle(Vector3(0, 1, 0), degrees) * Rotation()));
}
}
