#include "game/look/Rehearsal.h"

#include "engine/core/SceneObject.h"
#include "engine/draw/Camera.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/WorldText.h"
#include "engine/math/Rotation.h"
#include "game/buildings/models/MobileAtmosphericVfx.h"
#include "game/look/VantrethPalette.h"
#include "game/look/VantrethVisualUtility.h"
#include "game/surface/GroundPattern.h"

namespace Vantreth
{
namespace
{
void ShowWith(SceneObject& stage, Engine::Material& material)
{
    MeshRenderer::Create("Sample", &stage, Mesh::Cube(), material);
}

constexpr void (*Samples[])(SceneObject& stage) = {
    [](SceneObject&) { GroundPattern::PaintNext(); },
    [](SceneObject&) { GroundPattern::PaintNext(); },
    [](SceneObject&) { GroundPattern::PaintNext(); },
    [](SceneObject& stage) {
        Engine::Material& ground = VantrethPalette::Material("RehearsedGround", Color::White());
        ground.SetFloat("_TerrainSlopeTintStrength", 0.1f);
        ground.SetTexture(&GroundPattern::Picture());
        ShowWith(stage, ground);
    },
    [](SceneObject& stage) {
        Engine::Material& water = VantrethPalette::Material("RehearsedWater", Color::White());
        water.SetFloat("_WaterRippleStrength", 0.1f);
        ShowWith(stage, water);
    },
    [](SceneObject& stage) { ShowWith(stage, VantrethPalette::Material("Rehearsed", Color::White())); },
    [](SceneObject& stage) { VantrethVisualUtility::CreateSoftShadow(&stage, Vector3(0), Vector2(1)); },
    [](SceneObject& stage) { MobileAtmosphericVfx::CreateSmokePlume(stage, "Smoke", Vector3(0), true); },
    [](SceneObject& stage) { MobileAtmosphericVfx::CreateFlameLayer(stage, "Flames", true); },
    [](SceneObject& stage) { MobileAtmosphericVfx::CreateGroundGlow(stage); },
    [](SceneObject& stage) { SceneObject::Create("Text", &stage).Add<WorldText>().Text = "Ada"; },
};
}

void Rehearsal::OnCreated()
{
    SceneObject& eye = SceneObject::Create("Eye", &Object());
    eye.SetTag(Camera::MainTag);
    eye.SetLocal({0, 10, 0}, FromEuler(90, 0, 0), Vector3(1));
    eye.Add<Camera>();
}

void Rehearsal::OnUpdate()
{
    if (shown < static_cast<int>(std::size(Samples))) Samples[shown++](Object());
}
}
