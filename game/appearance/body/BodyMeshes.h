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
    // A belt or a band around a body.
    static Mesh& FittedWaistband();
    // Wider at its lower end, as cloth falls.
    static Mesh& TunicHem();
    // Lies around a neck.
    static Mesh& SoftWrap();
    // A band around something with corners; it lies flat.
    static Mesh& Strap();
    // A box that has been leaned against.
    static Mesh& Pack();
    // Along y, wider at its top, which is round and fills the joint above it.
    static Mesh& Limb();
    // The same with a hem at its lower end.
    static Mesh& Sleeve();
    static Mesh& HairDetail();
    // Pointed at both ends, so that it grows out of the hair around it.
    static Mesh& HairLock();
    // -1..1 along every axis.
    static Mesh& TaperedHead();
    // A point of its skin, so many degrees round from the middle of the face to its left or, below 0, to its right.
    static Vector3 HeadSkin(float degrees, float height);
    // How far the face comes forward there.
    static float FaceDepth(float x, float height);
    // Fits a tapered head of the same scale, from the forehead to the nape.
    static Mesh& HairCap();
    // The front half of a flat ball, round at every size: faces are looked at first, and their parts are a few pixels
    // wide.
    static Mesh& FaceLens();
    // The same from ear to ear below the mouth.
    static Mesh& JawBeard();
    // -1..1 along y; the toe lies ahead of the ankle.
    static Mesh& WorkBoot();
    static Mesh& ContinuousBraid();
    // Hangs from the wrist at its origin.
    static Mesh& DetailedHand(bool leftSide);
};
}
