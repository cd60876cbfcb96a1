/*
 * Looks up two parts of the model by name and remembers their rest pose; each update then sets the
 * pose anew from that rest and the scaled clock, so errors can't add up. If either part is
 * lacking, updates stop.
 */
#include "game/buildings/models/ResearchTableVisual.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "game/economy/ResearchSystem.h"
#include "game/root/VantrethGame.h"

#include <cmath>

namespace Vantreth
{
void ResearchTableVisual::Configure()
{
    quill = Object().Find("Research Quill");
    glow = Object().Find("Study Glow");
    if (!quill || !glow) return SetUpdating(false);
    quillPlace = quill->LocalPosition();
    quillRotation = quill->LocalRotation();
    glowScale = glow->LocalScale();
}

void ResearchTableVisual::OnUpdate()
{
    if (Time::ScaledStep() == 0) return;
    const VantrethGame* game = VantrethGame::Instance();
    const bool isActive = game && game->Research && game->Research->HasActiveProject();
    const auto wave = [](double speed) { return static_cast<float>(std::sin(speed * Time::Scaled())); };
    const float stroke = isActive ? wave(7.2) : 0;
    quill->SetLocal(quillPlace + Vector3(0.035f * stroke, 0.012f * std::abs(stroke), 0),
                    quillRotation * FromEuler(0, 0, 8 * stroke), quill->LocalScale());
    // While active, the factor runs from 0.96 to 1.12; idle, from 0.835 to 0.885, so the lamp
    // stays dim.
    glow->SetLocalScale(glowScale * (isActive ? 1.04f + 0.08f * wave(3.4) : 0.86f + 0.025f * wave(1.3)));
}
}
