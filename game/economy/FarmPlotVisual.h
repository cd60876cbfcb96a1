#pragma once

#include "engine/core/Component.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"
#include "game/economy/CropKind.h"
#include "game/economy/FarmPlotStage.h"

#include <vector>

namespace Engine
{
class Material;
class MeshRenderer;
}

// What grows on a farm plot: the stems of its model, by crop, growth and ripeness. It stands on the plot's object.
namespace Vantreth
{
class PlacedBuilding;

class FarmPlotVisual final : public Component
{
public:
    // Once, after the plot's model was made.
    void Configure(PlacedBuilding& owner);
    void OnUpdate() override;
    void Refresh();

private:
    struct Stem
    {
        Handle<MeshRenderer> Renderer;
        Vector3 RestScale;
    };

    float Growth() const;

    Handle<PlacedBuilding> plot;
    std::vector<Stem> stems;
    // Its colour and whether it can be seen follow from this alone.
    Engine::Material* shown = nullptr;
    // On the unscaled clock.
    double nextRefresh = 0;
};
}
