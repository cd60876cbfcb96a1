#pragma once

#include "engine/draw/Picture.h"
#include "game/appearance/SettlerVisualRig.h"
#include "game/residents/Activity.h"
#include "game/residents/SettlerAgent.h"
#include "tests/support/ShownWorld.h"

#include <vector>

namespace Vantreth
{
// Not there yet.
constexpr Saying OnTheWay(Doing doing) { return {doing, "", true}; }

// What somebody does in front of the camera, as the game would tell its figure.
struct Act
{
    Saying Does;
    // In units of a second; the picture shows it in its place all the same.
    float Speed = 0;
    void (*Prepare)(SettlerSaveData& resident) = nullptr;
};

// The place where people stand to be looked at, as large as in the close-up on 1080 lines. Right runs along the
// picture, and a turn counts from facing the viewer.
class Studio
{
public:
    explicit Studio(int seed);

    SettlerVisualRig& Place(int seed, FamilyLifeStage stage, float right, float turn = 0);
    SettlerVisualRig& PlaceResident(int seed, float right, float turn, const Act& act);
    void Clear();

    void Play(double seconds);
    // So many pixels for each that a player sees, around a point above the middle.
    Picture Take(int width, int height, float above, float enlarged = 1);

    ShownWorld& Shown() { return shown; }

private:
    struct Actor
    {
        Handle<SceneObject> Figure;
        Vector3 Place;
        float Speed = 0;
    };

    SceneObject& Add(float right, float turn, float speed);

    ShownWorld shown;
    Vector3 middle;
    std::vector<Actor> actors;
};

// Whoever does this in the world, without anybody's order.
void Perform(SettlerAgent& resident, const Act& act);

// People who between them have every hair style, face detail and accessory.
std::vector<int> VariedSeeds(int count, int first);
}
