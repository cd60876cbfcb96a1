#pragma once

#include "engine/draw/Mesh.h"
#include "game/Engine.h"

// The shapes that bodies have beyond spheres and cubes. Each is made once and shared by all figures; a part's scale
// fits it to its wearer. Unless said otherwise a shape is one unit wide, high and deep, like the cube.
namespace Vantreth
{
struct BodyMeshes
{
    static Mesh& HumanPelvis();
    static Mesh& HumanTorso();
    static Mesh& FittedWaistband();
    // Along y, wider at its top. Its round ends reach into the joints.
    static Mesh& Limb();
    // The part below a joint, round only at its top.
    static Mesh& LowerLimb();
    // The same with a hem at its lower end.
    static Mesh& Sleeve();
    static Mesh& HairDetail();
    // -1..1 along every axis.
    static Mesh& TaperedHead();
    // Fits a tapered head of the same scale, from the forehead to the nape.
    static Mesh& HairCap();
    // -1..1 along y; the toe lies ahead of the ankle.
    static Mesh& WorkBoot();
    static Mesh& ContinuousBraid();
    // Follows the chest, which it is scaled to.
    static Mesh& CurvedChestBand();
    // Hangs from the wrist at its origin.
    static Mesh& DetailedHand(bool leftSide);
};
}
