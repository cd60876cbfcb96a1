#pragma once

#include "game/appearance/plates/StandingName.h"
#include "game/appearance/plates/StatusPlate.h"

#include <span>

// Keeps a resident's plate readable: above its head, turned to the viewer, as large as the zoom asks for, and never on
// the plate of somebody beside it. Made with the resident, on an object of its own below it. Goes on in a pause.
namespace Engine
{
class Camera;
}

namespace Vantreth
{
class SettlerAgent;
class VantrethGame;

class ResidentStatusLabel final : public Component
{
public:
    void Configure(SettlerAgent& resident);

    StatusPlate Plate;

    // Against the size that it was built with.
    static float ScaleForCamera(float zoom, bool selected);
    // The same for every name on this picture, also those of strangers.
    static float ShownScale(const Camera& camera, bool selected);

    void OnAfterFrame() override;
    int AfterFrameOrder() const override { return 200; }

private:
    // Once for each frame. Whoever stands further up on the picture has its plate above those of its neighbours, so
    // that plates slide along with people and hardly ever change places. All of them make room for the selected one.
    static void PlaceAll(const VantrethGame& game, const Camera& camera);
    // How far up there is room, above the plates and beside the names that stand already.
    float FindLift(std::span<ResidentStatusLabel* const> below, std::span<const PlaceOnPicture> names) const;
    // Where the plate begins without anybody around.
    Vector3 Foot() const;

    Handle<SettlerAgent> owner;
    // All that can be seen: a sleeper's plate is away, and the label itself belongs to those who clear the near view.
    Handle<SceneObject> shown;
    float headHeight = 0;

    // Where it would be without anybody around.
    PlaceOnPicture place;
    float lift = 0;
    float scale = 0;
    float bottom = 0;
};
}
