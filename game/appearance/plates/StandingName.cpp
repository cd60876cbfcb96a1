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
    float em = 0;
    const Vector2 letters = text ? text->Measure(em) / 2.0f : Vector2(0);
    const float scale = glm::length(Object().PointToWorld({0, 1, 0}) - Object().Position());
    return (letters + Margin) * scale;
}

float StandingName::FindLift(const Vector3& place) const
{
    // Less is no overlap, only what sums lose.
    constexpr float Slack = 0.0001f;
    const Vector2 half = HalfSize();
    float found = 0;
    // What is free above one of them may be another one's.
    for (bool isFree = false; !isFree;)
    {
        isFree = true;
        bool cameLater = false;
        for (const StandingName* other : all)
        {
            cameLater |= other == this;
            if (other == this || (cameLater && other->Object().Get<WorldText>())) continue;
            const Vector2 room = other->HalfSize() + half;
            const Vector3 way = other->Object().Position() - place;
            const float aside = glm::dot(way, Object().Right()), above = glm::dot(way, Object().Up());
            if (std::abs(aside) < room.x && std::abs(above - found) < room.y - Slack)
            {
                found = above + room.y;
                isFree = false;
            }
        }
    }
    return found;
}

void StandingName::OnEnabled() { all.push_back(this); }
void StandingName::OnDisabled() { std::erase(all, this); }
}
