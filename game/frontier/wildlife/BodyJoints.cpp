/*
 * Holds what the builders of all animals share, and picks the builder for a kind. A part is drawn
 * once by BodyPart and kept under its name; HangPart gives each animal its own object for it, set
 * at a joint, and Dye gives that object its colour. AddLeg makes a leg of two such parts and
 * enters it in the WildlifeBody. ShapeNextAnimal goes through the same builders ahead of need, one
 * animal for each call, so that the meshes are there already.
 */
#include "game/frontier/wildlife/BodyJoints.h"

#include "engine/draw/MeshRenderer.h"
#include "engine/math/Numbers.h"
#include "engine/math/SeededRandom.h"
#include "game/frontier/wildlife/CarcassLook.h"
#include "game/look/VantrethPalette.h"

#include <cmath>
#include <map>
#include <numbers>

namespace Vantreth
{
// White, because the colour of an animal is set on its renderers by Dye. One material thus serves
// all coats of a kind.
Material& CoatMaterial(WildlifeKind kind)
{
    Material& material = VantrethPalette::Material(std::string(WildlifeNames.Name(kind)) + "Coat", Color::White());
    material.SetFloat("_VertexColorStrength", Material::PaintedOver);
    return material;
}

void Dye(const SceneObject& model, const Color& coat)
{
    for (MeshRenderer* part : model.GetAll<MeshRenderer>(true)) part->SetColor(coat);
}

// Changes the material itself, so everything drawn with it glows.
void GlowAtNight(Material& material, const Color& color)
{
    material.SetColor("_EmissionColor", color);
    material.SetFloat("_EmissionStrength", 0.4f);
}

// One unit across, flat in z. It is made at the first call and kept until the program ends.
Mesh& Disc()
{
    static Mesh& mesh = []() -> Mesh& {
        constexpr std::uint32_t Sides = 20;
        MeshShape shape;
        shape.Positions.emplace_back(0);
        for (std::uint32_t side = 0; side < Sides; ++side)
        {
            const float angle = 2 * std::numbers::pi_v<float> * static_cast<float>(side) / Sides;
            shape.Positions.emplace_back(std::cos(angle) / 2, std::sin(angle) / 2, 0);
            // Point 0 is the middle and the rim has 1 to 20. The remainder closes the ring: side
            // 19 gives 0, 1, 20.
            shape.Triangles.insert(shape.Triangles.end(), {0, (side + 1) % Sides + 1, side + 1});
        }
        Mesh& disc = *new Mesh("Vantreth Disc", std::move(shape));
        disc.SetSimpler({});
        return disc;
    }();
    return mesh;
}

SceneObject& HangPart(std::string_view name, SceneObject& parent, const Vector3& joint, const Vector3& parentJoint,
                      Mesh& mesh, Material& material)
{
    SceneObject& part = MeshRenderer::Create(name, &parent, mesh, material).Object();
    // Both joints are in coordinates of the whole animal, and their difference is the place within
    // the parent. This holds for a parent that was not turned or scaled when its own joint was
    // measured.
    part.SetLocalPosition(joint - parentJoint);
    return part;
}

void AddLeg(WildlifeBody& body, SceneObject& model, std::string_view name, std::string_view animal,
            const LegShape& left, float side, const Paint& paint, const Color& foot, Material& material)
{
    const bool isRight = side > 0;
    const auto placed = [&](const Vector3& place) { return isRight ? Mirrored(place) : place; };
    // Both sides have the same meshes, which costs half the draws.
    std::string key = std::string(animal) + " " + std::string(name);
    // "Back Left Leg" and "Back Right Leg" both become "Back Leg". A name without a side stays as
    // it is and gets meshes of its own.
    for (const std::string_view which : {"Left ", "Right "})
        if (const std::size_t at = key.find(which); at != std::string::npos) key.erase(at, which.size());

    // Drawn from the left shape, whichever side comes first. Only the joints are mirrored, not the
    // mesh, so a leg that leans sideways would lean the same way on both sides. The boar's legs
    // keep one x from hip to foot.
    Mesh& upper = BodyPart(key, [&](BodySketch& sketch) {
        sketch.SetJoint(left.Hip);
        sketch.Tube({{left.Hip, left.HipRadius},
                     {Blend(left.Hip, left.Knee, 0.45f), left.ThighRadius},
                     {Blend(left.Hip, left.Knee, 0.8f), Blend(left.ThighRadius, left.KneeRadius, 0.8f)},
                     {left.Knee, left.KneeRadius}},
                    paint, left.Depth);
    });
    // Begins with the radius at which the upper part ends, so no step shows at the knee.
    Mesh& lower = BodyPart(key + " Shin", [&](BodySketch& sketch) {
        sketch.SetJoint(left.Knee);
        sketch.Tube({{left.Knee, left.KneeRadius},
                     {Blend(left.Knee, left.Ankle, 0.35f), Blend(left.KneeRadius, left.AnkleRadius, 0.75f)},
                     {left.Ankle, left.AnkleRadius}},
                    paint);
        sketch.Ball(left.Foot, left.FootRadii, foot);
    });
    const Vector3 hip = placed(left.Hip), knee = placed(left.Knee);
    SceneObject& pivot = HangPart(name, model, hip, Vector3(0), upper, material);
    // Legs and Knees grow together, so a number means the same leg in both.
    body.Legs.Add(pivot);
    body.Knees.Add(HangPart("Shin", pivot, knee, hip, lower, material));
    // Each leg overwrites this, and the last one added counts.
    body.LegLength = left.Hip.y;
}

float Patch(const Vector3& place, const Vector3& center, const Vector3& radii, float softness)
{
    // Distance from the middle in shares of the radii, so 1 is the surface of the ellipsoid. With
    // a softness of 0.5 the patch is full up to 0.5, half at 1 and gone at 1.5.
    const float share = glm::length((place - center) / radii);
    return 1 - SmoothStep(ShareBetween(1 - softness, 1 + softness, share));
}

Mesh& BodyPart(const std::string& name, const std::function<void(BodySketch&)>& draw)
{
    static auto& parts = *new std::map<std::string, Mesh*>;
    // A new name gets a null entry, which is filled at once. For a known name draw is not called
    // at all, so anything that changes the shape or its paint has to be part of the name.
    Mesh*& part = parts[name];
    if (!part) part = &DrawBodyPart(name, draw);
    return *part;
}

WildlifeBody BuildWildlifeBody(WildlifeKind kind, SceneObject& model, SeededRandom& random)
{
    switch (kind)
    {
    case WildlifeKind::Chicken: return BuildChicken(model, random.Next(ChickenCoats));
    case WildlifeKind::Rabbit: {
        const int coat = random.Next(RabbitCoats);
        return BuildRabbit(model, coat, random);
    }
    case WildlifeKind::Deer: {
        // Coat and antlers are drawn in statements of their own, since C++ leaves the order of
        // arguments open. The same seed thus gives the same deer everywhere.
        const int coat = random.Next(DeerCoats);
        const bool hasAntlers = random.NextDouble() > 0.4;
        return BuildDeer(model, coat, hasAntlers);
    }
    case WildlifeKind::Tiger: return BuildTiger(model);
    case WildlifeKind::Boar: return BuildBoar(model, random.Next(BoarCoats));
    }
    // A kind without a case gets an empty body and nothing is hung on the model.
    return {};
}

void ShapeNextAnimal()
{
    using Build = std::function<void(SceneObject & model)>;
    // Coat 0 will do where a coat is asked for, as with the boar, whose coat only dyes the
    // finished parts. The deer is there with and without antlers. The carcasses of all named kinds
    // come after the living animals.
    static const std::vector<Build> animals = [] {
        std::vector<Build> all{[](SceneObject& model) { BuildTiger(model); },
                               [](SceneObject& model) { BuildChicken(model, 0); },
                               [](SceneObject& model) {
                                   SeededRandom ears(0);
                                   BuildRabbit(model, 0, ears);
                               },
                               [](SceneObject& model) { BuildDeer(model, 0, false); },
                               [](SceneObject& model) { BuildDeer(model, 0, true); },
                               [](SceneObject& model) { BuildBoar(model, 0); }};
        for (int kind = 0; kind < static_cast<int>(std::size(WildlifeNames.Names)); ++kind)
            all.emplace_back([=](SceneObject& model) { BuildCarcass(static_cast<WildlifeKind>(kind), model); });
        return all;
    }();
    static std::size_t next = 0;
    // From here on a call costs nothing, so it may go on being called.
    if (next == animals.size()) return;

    SceneObject& model = SceneObject::Create("Animal");
    // Switched off before anything hangs on it, so the animal is not seen while it is built.
    model.SetActive(false);
    animals[next++](model);
    // Only the objects go. The meshes stay in the map of BodyPart, which was the purpose of
    // building them.
    model.Destroy();
}
}
