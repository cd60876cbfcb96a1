#include "game/appearance/plates/StandingName.h"

#include "engine/core/SceneObject.h"
#include "engine/draw/WorldText.h"

#include <cmath>

namespace Vantreth
{
float PlaceOnPicture::FindLift(std::span<const PlaceOnPicture> others, float least) const
{
    // Less is no overlap, only what sums lose.
    constexpr float Slack = 0.001f;
    float found = least;
    // What is free above one of them may be another one's.
    for (bool isFree = false; !isFree;)
    {
        isFree = true;
        for (const PlaceOnPicture& other : others)
        {
            const bool isBeside = std::abs(other.Middle - Middle) >= other.HalfWidth + HalfWidth;
            if (isBeside || Bottom + found + Slack >= other.Top || other.Bottom >= Top + found) continue;
            found = other.Top - Bottom;
            isFree = false;
        }
    }
    return found;
}

std::vector<StandingName*> StandingName::all;

Vector2 StandingName::HalfSize() const
{
    const WorldText* const text = Object().Get<WorldText>();
    float em = 0;
    const Vector2 letters = text ? text->Measure(em) / 2.0f : Vector2(0);
    const float scale = glm::length(Object().PointToWorld({0, 1, 0}) - Object().Position());
    return (letters + Margin) * scale;
}

PlaceOnPicture StandingName::PlaceAt(const Vector3& middle, const SceneObject& eye) const
{
    const Vector2 half = HalfSize();
    const float height = glm::dot(middle, eye.Up());
    return {glm::dot(middle, eye.Right()), half.x, height - half.y, height + half.y};
}

float StandingName::FindLift(const Vector3& place) const
{
    static std::vector<PlaceOnPicture> taken;
    taken.clear();
    bool cameBefore = true;
    for (const StandingName* other : all)
    {
        if (other == this) cameBefore = false;
        else if (cameBefore || !other->Object().Get<WorldText>())
            taken.push_back(other->PlaceAt(other->Object().Position(), Object()));
    }
    return PlaceAt(place, Object()).FindLift(taken);
}

void StandingName::OnEnabled() { all.push_back(this); }
void StandingName::OnDisabled() { std::erase(all, this); }
}
