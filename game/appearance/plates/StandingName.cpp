#include "game/appearance/plates/StandingName.h"

#include "engine/core/SceneObject.h"
#include "engine/draw/WorldText.h"

#include <cmath>

namespace Vantreth
{
std::vector<StandingName*> StandingName::all;

Vector2 StandingName::HalfSize() const
{
    const WorldText* const text = Object().Get<WorldText>();
    if (!text) return Vector2(0);
    float em = 0;
    const float scale = glm::length(Object().PointToWorld({0, 1, 0}) - Object().Position());
    return (text->Measure(em) / 2.0f + Margin) * scale;
}

float StandingName::FindLift(const Vector3& place) const
{
    const Vector2 half = HalfSize();
    float found = 0;
    for (const StandingName* other : all)
    {
        if (other == this) break;
        const Vector2 taken = other->HalfSize();
        const Vector3 way = other->Object().Position() - place;
        const float aside = glm::dot(way, Object().Right()), above = glm::dot(way, Object().Up());
        const float room = taken.y + half.y;
        if (std::abs(aside) < taken.x + half.x && std::abs(above - found) < room) found = above + room;
    }
    return found;
}

void StandingName::OnEnabled() { all.push_back(this); }
void StandingName::OnDisabled() { std::erase(all, this); }
}
