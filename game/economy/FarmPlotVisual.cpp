#include "game/economy/FarmPlotVisual.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/math/Numbers.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/economy/AgricultureSystem.h"
#include "game/look/VantrethPalette.h"
#include "game/root/VantrethGame.h"
#include "game/save/BuildingSaveData.h"

#include <cmath>

namespace Vantreth
{
namespace
{
constexpr double RefreshSeconds = 0.35;

struct CropLook
{
    const char* Key;
    Color Growing;
    const char* ReadyKey;
    Color Ready;
};
constexpr CropLook Looks[] = {
    {"FarmRootCrop", Hex("6F9B4F"), "FarmRootCropReady", Hex("91B957")},
    {"FarmGrainCrop", Hex("B89443"), "FarmGrainCropReady", Hex("E1BA52")},
    {"FarmHerbCrop", Hex("4F8D71"), "FarmHerbCropReady", Hex("71B793")},
};

Engine::Material& MaterialFor(CropKind crop, bool isReady)
{
    const CropLook& look = Looks[crop == CropKind::Grain ? 1 : crop == CropKind::MedicinalHerbs ? 2 : 0];
    return isReady ? VantrethPalette::Material(look.ReadyKey, look.Ready)
                   : VantrethPalette::Material(look.Key, look.Growing);
}
}

void FarmPlotVisual::Configure(PlacedBuilding& owner)
{
    plot = &owner;
    if (SceneObject* model = Object().Child("Completed Model"))
        for (MeshRenderer* part : model->GetAll<MeshRenderer>(true))
            if (part->Object().Name() == "Crop") stems.push_back({part, part->Object().LocalScale()});
    for (const Stem& stem : stems) stem.Renderer->Object().SetActive(false);
    Refresh();
}

void FarmPlotVisual::OnUpdate()
{
    if (Time::Unscaled() < nextRefresh) return;
    nextRefresh = Time::Unscaled() + RefreshSeconds;
    Refresh();
}

float FarmPlotVisual::Growth() const
{
    if (plot->Data->FarmStage == FarmPlotStage::ReadyToHarvest) return 1;
    const VantrethGame* game = VantrethGame::Instance();
    return game && game->Agriculture ? game->Agriculture->GrowthProgress(plot) : 0.25f;
}

void FarmPlotVisual::Refresh()
{
    if (!plot || !plot->Data) return;

    const FarmPlotStage stage = plot->Data->FarmStage;
    const bool isReady = stage == FarmPlotStage::ReadyToHarvest;
    Engine::Material* look = plot->IsComplete() && (isReady || stage == FarmPlotStage::Growing)
                                 ? &MaterialFor(plot->Data->FarmCrop, isReady)
                                 : nullptr;
    if (look != shown)
        for (const Stem& stem : stems)
        {
            if (!stem.Renderer) continue;
            stem.Renderer->Object().SetActive(look != nullptr);
            if (look) stem.Renderer->SetMaterial(look);
        }
    shown = look;
    if (!look) return;

    const float growth = Growth();
    const float width = 0.72f + 0.36f * growth;
    const float height = 0.18f + 0.94f * growth;
    for (std::size_t i = 0; i < stems.size(); ++i)
    {
        if (!stems[i].Renderer) continue;
        // Ripe stems sway, each in its own time.
        const float sway =
            isReady ? 1 + 0.035f * static_cast<float>(std::sin(0.75 * static_cast<double>(i) + 3.5 * Time::Scaled()))
                    : 1;
        stems[i].Renderer->Object().SetLocalScale(stems[i].RestScale * Vector3(width * sway, height, width * sway));
    }
}
}
