/*
 * Turns the main camera's object and the screen size into a View, a plain snapshot that the
 * conversions and visibility tests work from. Cameras enter a shared list while enabled, and Main
 * searches that list. As there is no perspective, positions map to the picture by dot products
 * with the view's axes, without dividing by depth.
 */
#include "engine/draw/Camera.h"

#include "engine/draw/ActiveList.h"
#include "engine/input/Screen.h"

#include <algorithm>
#include <cmath>

namespace Engine
{
void Camera::OnEnabled() { ActiveList<Camera>::Add(*this); }
void Camera::OnDisabled() { ActiveList<Camera>::Remove(*this); }

Camera* Camera::Main()
{
    for (Camera* camera : ActiveList<Camera>::All())
        if (camera->IsActive() && camera->Object().Tag() == MainTag) return camera;
    return nullptr;
}

View Camera::View() const
{
    const Affine& world = Object().World();
    const float height = static_cast<float>(std::max(Screen::Height(), 1));
    const float halfHeight = std::max(Size, 1e-4f);
    // Normalizing keeps the object's scale out of the picture. With Size 5 on a screen of 1920 by
    // 1080, HalfWidth is about 8.89 and PixelsPerUnit is 108.
    return {world.Position,
            glm::normalize(world.X),
            glm::normalize(world.Y),
            glm::normalize(world.Z),
            halfHeight * static_cast<float>(std::max(Screen::Width(), 1)) / height,
            halfHeight,
            Near,
            Far,
            height / (2 * halfHeight)};
}

Vector3 Camera::ToViewport(const Vector3& point) const
{
    const Engine::View view = View();
    const Vector3 offset = point - view.Position;
    // A point HalfWidth to the right gives 1 * 0.5 + 0.5 = 1, the right edge. Nothing is clamped,
    // so points outside the picture fall outside 0..1.
    return {glm::dot(offset, view.Right) / view.HalfWidth * 0.5f + 0.5f,
            glm::dot(offset, view.Up) / view.HalfHeight * 0.5f + 0.5f, glm::dot(offset, view.Forward)};
}

Vector3 Camera::ToScreen(const Vector3& point) const
{
    return ToViewport(point) * Vector3(Screen::Width(), Screen::Height(), 1);
}

Ray Camera::ScreenRay(const Vector2& pixel) const
{
    const Engine::View view = View();
    // Undoes ToScreen: pixel 0 becomes -1 and the full width becomes 1.
    const float x = pixel.x / static_cast<float>(std::max(Screen::Width(), 1)) * 2 - 1;
    const float y = pixel.y / static_cast<float>(std::max(Screen::Height(), 1)) * 2 - 1;
    // Rays of all pixels run parallel; only their start on the near plane differs.
    return {view.Position + view.Right * (x * view.HalfWidth) + view.Up * (y * view.HalfHeight) +
                view.Forward * view.Near,
            view.Forward};
}

bool View::Meets(const Vector3& center, const Vector3& extents) const
{
    const Vector3 offset = center - Position;
    // How far the box extends along an axis from its center: extents of 1 and an axis of (0.71,
    // 0.71, 0) give about 1.42.
    const auto reach = [&](const Vector3& axis) { return glm::dot(extents, glm::abs(axis)); };
    if (std::abs(glm::dot(offset, Right)) > HalfWidth + reach(Right)) return false;
    if (std::abs(glm::dot(offset, Up)) > HalfHeight + reach(Up)) return false;
    const float depth = glm::dot(offset, Forward), depthReach = reach(Forward);
    return depth + depthReach >= Near && depth - depthReach <= Far;
}

bool View::Holds(const Bounds& box) const
{
    const Vector3 offset = box.Center() - Position, extents = box.Extents();
    const auto reach = [&](const Vector3& axis) {
        return std::abs(glm::dot(offset, axis)) + glm::dot(extents, glm::abs(axis));
    };
    // Near and Far play no part here, unlike in Meets.
    return reach(Right) <= HalfWidth && reach(Up) <= HalfHeight;
}

bool View::Meets(const Vector3& center, float radius) const
{
    const Vector3 offset = center - Position;
    // The radius widens each side alike, so a sphere just outside a corner of the picture may
    // still count as met.
    if (std::abs(glm::dot(offset, Right)) > HalfWidth + radius) return false;
    if (std::abs(glm::dot(offset, Up)) > HalfHeight + radius) return false;
    const float depth = glm::dot(offset, Forward);
    return depth + radius >= Near && depth - radius <= Far;
}
}
