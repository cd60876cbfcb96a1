#pragma once

#include "engine/draw/Mesh.h"
#include "game/Engine.h"

// The surfaces of which buildings are made, beside the plain cube, ball and cylinder. Each is one unit large unless it
// says otherwise, and darker in its corners, where less light gets. Built at first use and kept for the whole run.
namespace Vantreth
{
struct ModelMeshes
{
    // A cube for walls: its pattern stands upright on the four sides, the top is plain.
    static Engine::Mesh& Wall();
    // A flat cube whose pattern lies on top and below. The pattern's rows run along z and rise towards +x, as on a roof
    // with its eaves at -x.
    static Engine::Mesh& Slab();
    // The same for what is half as large: it shows a quarter of the pattern.
    static Engine::Mesh& SmallSlab();
    // The wall below two roof slopes: a triangle with its base at y = 0 and its tip at y = 1, one unit deep.
    static Engine::Mesh& Gable();
    // Four slopes that meet in a point; the base lies at y = 0.
    static Engine::Mesh& HipRoof();
    // The Shelter's walls with both gables, in real size.
    static Engine::Mesh& ShelterWalls();

    // A post of diameter 1 from y = -1 to 1, with a fresh-cut point; it has no bottom.
    static Engine::Mesh& Stake();
    // A tree trunk of diameter 1 from y = -1 to 1, with bark around it and pale ends.
    static Engine::Mesh& Log();
    // A young plant that grows up from y = 0.
    static Engine::Mesh& Crop();

    // One course of rough stones around a floor; a stack of them, for chimneys; and a round wall of them, open above,
    // with diameter 1.
    static Engine::Mesh& StonePlinth();
    static Engine::Mesh& StoneStack();
    static Engine::Mesh& StoneRing();
};
}
