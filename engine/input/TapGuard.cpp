#include "engine/input/TapGuard.h"

#include "engine/core/Time.h"
#include "engine/input/Input.h"

#include <algorithm>
#include <limits>

namespace Engine
{
namespace
{
constexpr double Never = -std::numeric_limits<double>::infinity();

struct
{
    Vector2 Spot{0, 0};
    float Radius = 0;
    double Seconds = 0;
    double EndsAt = Never;
} guard;

struct
{
    Vector2 Start{0, 0};
    bool IsDown = false;
    bool IsSecondTap = false;
} pointer;

bool IsClose(const Vector2& one, const Vector2& other)
{
    const Vector2 way = glm::abs(one - other);
    return std::max(way.x, way.y) <= guard.Radius;
}
}

void TapGuard::Begin(float radius, double seconds)
{
    const auto isTap = [](const InputEvent& event) { return event.Kind == InputKind::Release && event.IsPrimary; };
    const auto tap = std::ranges::find_if(Input::Events(), isTap);
    if (tap != Input::Events().end()) guard = {tap->Position, radius, seconds, Time::Unscaled() + seconds};
}

bool TapGuard::IsGuarded(const Vector2& position)
{
    return Time::Unscaled() < guard.EndsAt && IsClose(position, guard.Spot);
}

bool TapGuard::IsSecondTap() { return pointer.IsSecondTap; }

void TapGuard::Follow(const InputEvent& event)
{
    // Another finger comes to zoom or turn the view.
    const bool isPress = event.Kind == InputKind::Press;
    const bool isDrawn = isPress || (event.IsPrimary && !IsClose(event.Position, pointer.Start));
    if (pointer.IsDown && pointer.IsSecondTap && isDrawn)
    {
        pointer.IsSecondTap = false;
        guard.EndsAt = Never;
    }
    if (isPress && event.IsPrimary) pointer = {event.Position, true, IsGuarded(event.Position)};
    if (!pointer.IsDown || !event.IsPrimary || (event.Kind != InputKind::Release && event.Kind != InputKind::Cancel))
        return;
    pointer.IsDown = false;
    // Whoever goes on tapping there still means the first tap.
    if (pointer.IsSecondTap) guard.EndsAt = Time::Unscaled() + guard.Seconds;
}

void TapGuard::Reset()
{
    guard = {};
    pointer = {};
}
}
