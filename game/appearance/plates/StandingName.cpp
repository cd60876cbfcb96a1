#include "game/appearance/plates/StandingName.h"

#include "engine/core/SceneObject.h"
#include "engine/draw/WorldText.h"

namespace Vantreth
{
std::vector<StandingName*> StandingName::all;

Vector2 StandingName::HalfSize() const
{
    const WorldText* const text = Object().Get<WorldText>();
    if (!text) return Vector2(0);
    float em = 0;
    const float scale = glm::length(Object().PointToWorld({0, 1, 0}) - Object().Position());
    return text->Measure(em) * (scale / 2);
}

void StandingName::OnEnabled() { all.push_back(this); }
void StandingName::OnDisabled() { std::erase(all, this); }
}
