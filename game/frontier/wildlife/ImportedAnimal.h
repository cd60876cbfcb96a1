#pragma once

#include "engine/animate/Animator.h"
#include "engine/math/Bounds.h"
#include "game/Engine.h"
#include "game/frontier/WildlifeKind.h"

#include <memory>
#include <vector>

// A modelled animal that is seen instead of the one that is built here. No such model is shipped; one that lies in the
// asset folder is used by itself, "Wildlife/Models/Deer" with the controller "Wildlife/Controllers/Deer". Rabbits are
// always built.
//
// A controller moves it by its own clips. Without a controller, and without any clip for walking, its legs, tail and
// head are found by their names and moved here.
namespace Engine
{
class MeshRenderer;
class SeededRandom;
}

namespace Vantreth
{
class ImportedAnimal
{
public:
    // None if there is no such model, or if nothing of it could be seen. Its size and coat vary with the animal.
    static std::unique_ptr<ImportedAnimal> Create(WildlifeKind kind, SceneObject& parent, SeededRandom& random);

    // In every frame; the time is that of the animal, in seconds.
    void Move(bool isWalking, float time);

private:
    void FitTo(float height, const SceneObject& space);
    void VaryCoat(float light, float warmth);
    void FindBones();
    Bounds In(const SceneObject& space) const;

    struct Bone
    {
        Handle<SceneObject> Object;
        Quaternion Rest;
    };
    void Add(std::vector<Bone>& bones, const std::string& name);

    Handle<SceneObject> instance;
    Handle<Animator> animator;
    std::vector<Handle<MeshRenderer>> parts;
    std::vector<Bone> legs, tail, head;
    // Real time.
    double nextMove = 0;
};
}
