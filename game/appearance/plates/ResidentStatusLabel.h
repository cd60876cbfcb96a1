#pragma once

#include "game/appearance/plates/StatusPlate.h"

// Keeps a resident's plate readable: above its head, turned to the viewer, as large as the zoom asks for, and never on
// the plate of somebody beside it. Made with the resident, on an object of its own below it. Goes on in a pause.
namespace Engine
{
class Camera;
}

namespace Vantreth
{
class SettlerAgent;

class ResidentStatusLabel final : public Component
{
public:
    void Configure(SettlerAgent& resident);

    StatusPlate Plate;

    // Against the size that it was built with.
    static float ScaleForCamera(float zoom, bool selected);

    void OnAfterFrame() override;
    int AfterFrameOrder() const override { return 200; }

private:
    // On the picture, in units of the world.
    struct Place
    {
        float Middle = 0, HalfWidth = 0, Bottom = 0, Top = 0;
    };

    // Of two plates that would meet, the one that ranks higher makes room: the selected one before all others.
    bool RanksAbove(const ResidentStatusLabel& other) const;
    // How far up the nearest free place is, on a picture with these directions.
    float FindLift(const Vector3& right, const Vector3& up) const;

    Handle<SettlerAgent> owner;
    // All that can be seen: a sleeper's plate is away, and the label itself belongs to those who clear the near view.
    Handle<SceneObject> shown;
    float headHeight = 0;

    // Where it would be without anybody around.
    Place place;
    double nextLayoutTime = 0;
    float targetLift = 0;
    float lift = 0;
    float scale = 0;
    float bottom = 0;
};
}
