#pragma once

#include "engine/math/Rotation.h"

#include <string>
#include <vector>

// A movement that repeats: how the bones of a model turn and shift against their rest.
namespace Engine
{
struct AnimationClip
{
    struct Key
    {
        float Time = 0;
        // About the bone's own axes at rest.
        Quaternion Turn{1, 0, 0, 0};
        Vector3 Shift{0};
    };
    struct Track
    {
        std::string Bone;
        // In order; before the first and after the last the bone holds still.
        std::vector<Key> Keys;

        Key At(float time) const;
    };

    std::string Name;
    float Seconds = 1;
    std::vector<Track> Tracks;
};
}
