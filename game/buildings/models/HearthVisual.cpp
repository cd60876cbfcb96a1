#include "game/buildings/models/HearthVisual.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/draw/Light.h"
#include "game/buildings/models/MobileAtmosphericVfx.h"
#include "game/economy/ColonyWarmthSystem.h"
#include "game/look/VantrethPalette.h"
#include "game/root/VantrethGame.h"

#include <cmath>

namespace Vantreth
{
void HearthVisual::Configure()
{
    glow = &MobileAtmosphericVfx::CreateGroundGlow(Object());
    glowScale = glow->LocalScale();

    flames = &SceneObject::Create("Living Fire", &Object());
    MobileAtmosphericVfx::CreateFlameLayer(*flames, "Outer Dancing Flame", false);
    MobileAtmosphericVfx::CreateFlameLayer(*flames, "Hot Flame Core", true);
    MobileAtmosphericVfx::CreateEmbers(*flames);

    smoke = &SceneObject::Create("Natural Fire Smoke", &Object());
    MobileAtmosphericVfx::CreateSmokePlume(*smoke, "Subtle Hearth Smoke Plume", {0, 0.38f, 0}, false);

    SceneObject& light = SceneObject::Create("Hearth Firelight", &Object());
    light.SetLocalPosition({0, 0.42f, 0});
    firelight = &light.Add<Light>();
    firelight->Color = Hex("FF9943");
    firelight->Range = 4.6f;
    firelight->Intensity = 1.65f;

    const Vector3 place = Object().Position();
    phase = std::abs(0.71f * place.x + 1.13f * place.z);
}

void HearthVisual::ShowBurning(bool burns)
{
    if (burns == isBurning) return;
    isBurning = burns;
    for (SceneObject* part : {flames, glow, smoke}) part->SetActive(burns);
    firelight->SetEnabled(burns);
    for (SceneObject* part : Object().Children())
        if (part->Name() == "Glowing Ember") part->SetActive(burns);
}

void HearthVisual::OnUpdate()
{
    const VantrethGame* game = VantrethGame::Instance();
    ShowBurning(game && game->Warmth && game->Warmth->IsFueled());
    if (!isBurning) return;
    const double now = Time::Unscaled();
    const auto wave = [&](double speed, float offset) { return static_cast<float>(std::sin(speed * now + offset)); };
    glow->SetLocalScale(glowScale * (0.96f + 0.06f * wave(5.6, phase)));
    firelight->Intensity = 1.75f + 2.6f * (0.04f + 0.08f * wave(8.3, phase) + 0.035f * wave(14.7, 2 * phase));
}
}
