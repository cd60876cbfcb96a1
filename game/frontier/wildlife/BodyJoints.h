#pragma once

#include "game/frontier/wildlife/BodySketch.h"
#include "game/frontier/wildlife/WildlifeBody.h"

#include <string>

// What all kinds of animals are put together with.
namespace Engine
{
class Material;
}

namespace Vantreth
{
// For all that is painted with colours of its own; each kind has one.
Material& CoatMaterial(WildlifeKind kind);
// To paint and to blend with in place of the colour in which animals of a kind differ: so they share their meshes.
constexpr Color Coat(0, 0, 0, 0);
// Gives it to all parts of an animal.
void Dye(const SceneObject& model, const Color& coat);

// What the player must see in the dark as well.
void GlowAtNight(Material& material, const Color& color);
// For marks that always face the player; 1 across, and round however small it is seen.
Mesh& Disc();

// A child with a mesh, whose place is that of its joint in the model; the parent's joint lies at the origin given.
SceneObject& HangPart(std::string_view name, SceneObject& parent, const Vector3& joint, const Vector3& parentJoint,
                      Mesh& mesh, Material& material);

// Three places and thicknesses: hip, knee or hock, and ankle. The foot lies below the ankle.
struct LegShape
{
    Vector3 Hip, Knee, Ankle;
    float HipRadius, ThighRadius, KneeRadius, AnkleRadius;
    Vector3 Foot, FootRadii;
    // How much deeper than wide its upper end is.
    float Depth = 1.2f;
};

// The left one and the right one are the same but for their side. The names belong to the meshes as well.
void AddLeg(WildlifeBody& body, SceneObject& model, std::string_view name, std::string_view animal,
            const LegShape& left, float side, const Paint& paint, const Color& foot, Material& material);

// The same on the other side of the body.
constexpr Vector3 Mirrored(const Vector3& place) { return {-place.x, place.y, place.z}; }
// How much of a colour lies inside of a soft ball, 0..1.
float Patch(const Vector3& place, const Vector3& center, const Vector3& radii, float softness = 0.25f);

// Meshes are made once for each name.
Mesh& BodyPart(const std::string& name, const std::function<void(BodySketch&)>& draw);
}
