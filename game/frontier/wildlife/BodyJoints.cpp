#include "game/frontier/wildlife/BodyJoints.h"

#include "engine/draw/MeshRenderer.h"
#include "engine/math/Numbers.h"
#include "game/look/VantrethPalette.h"

#include <map>

namespace Vantreth
{
Material& CoatMaterial(WildlifeKind kind)
{
    Material& material = VantrethPalette::Material(std::string(WildlifeNames.Name(kind)) + "Coat", Color::White());
    material.SetFloat("_VertexColorStrength", 1);
    return material;
}

void GlowAtNight(Material& material, const Color& color)
{
    material.SetColor("_EmissionColor", color);
    material.SetFloat("_EmissionStrength", 0.4f);
}

SceneObject& HangPart(std::string_view name, SceneObject& parent, const Vector3& joint, const Vector3& parentJoint,
                      Mesh& mesh, Material& material)
{
    SceneObject& part = MeshRenderer::Create(name, &parent, mesh, material).Object();
    part.SetLocalPosition(joint - parentJoint);
    return part;
}

void AddLeg(WildlifeBody& body, SceneObject& model, std::string_view name, std::string_view coat, const LegShape& left,
            float side, const Paint& paint, const Color& foot, Material& material)
{
    const bool isRight = side > 0;
    const auto placed = [&](const Vector3& place) { return isRight ? Mirrored(place) : place; };
    const std::string key = std::string(coat) + " " + std::string(name);
    const Vector3 hip = placed(left.Hip), knee = placed(left.Knee), ankle = placed(left.Ankle);

    Mesh& upper = BodyPart(key, [&](BodySketch& sketch) {
        sketch.SetJoint(hip);
        sketch.Tube({{hip, left.HipRadius},
                     {Blend(hip, knee, 0.45f), left.ThighRadius},
                     {Blend(hip, knee, 0.8f), Blend(left.ThighRadius, left.KneeRadius, 0.8f)},
                     {knee, left.KneeRadius}},
                    paint, left.Depth);
    });
    Mesh& lower = BodyPart(key + " Shin", [&](BodySketch& sketch) {
        sketch.SetJoint(knee);
        sketch.Tube({{knee, left.KneeRadius},
                     {Blend(knee, ankle, 0.35f), Blend(left.KneeRadius, left.AnkleRadius, 0.75f)},
                     {ankle, left.AnkleRadius}},
                    paint);
        sketch.Ball(placed(left.Foot), left.FootRadii, foot);
    });
    SceneObject& pivot = HangPart(name, model, hip, Vector3(0), upper, material);
    body.Legs.Add(pivot);
    body.Knees.Add(HangPart("Shin", pivot, knee, hip, lower, material));
    body.LegLength = left.Hip.y;
}

float Patch(const Vector3& place, const Vector3& center, const Vector3& radii, float softness)
{
    const float share = glm::length((place - center) / radii);
    return 1 - SmoothStep(ShareBetween(1 - softness, 1 + softness, share));
}

Mesh& BodyPart(const std::string& name, const std::function<void(BodySketch&)>& draw)
{
    static auto& parts = *new std::map<std::string, Mesh*>;
    Mesh*& part = parts[name];
    if (!part) part = &DrawBodyPart(name, draw);
    return *part;
}

WildlifeBody BuildWildlifeBody(WildlifeKind kind, SceneObject& model, SeededRandom& random)
{
    switch (kind)
    {
    case WildlifeKind::Chicken: return BuildChicken(model, random);
    case WildlifeKind::Rabbit: return BuildRabbit(model, random);
    case WildlifeKind::Deer: return BuildDeer(model, random);
    case WildlifeKind::Tiger: return BuildTiger(model);
    case WildlifeKind::Boar: return BuildBoar(model, random);
    }
    return {};
}
}
