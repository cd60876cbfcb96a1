#include "game/hud/shell/HudAlarm.h"

#include "engine/core/SceneObject.h"
#include "engine/draw/Camera.h"
#include "game/camera/VantrethCameraController.h"
#include "game/frontier/raiders/RaiderAgent.h"
#include "game/frontier/raiders/RaiderIncursionSystem.h"
#include "game/frontier/wildlife/FrontierThreatSystem.h"
#include "game/frontier/wildlife/WildlifeAgent.h"
#include "game/frontier/wildlife/WildlifeSystem.h"
#include "game/hud/shell/HudLayoutPass.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/world/GroundDistance.h"

#include <algorithm>
#include <vector>

namespace Vantreth
{
namespace
{
using Objects = std::vector<const SceneObject*>;

template <class Distance>
const SceneObject& NearestOf(const Objects& objects, Distance distance)
{
    return **std::ranges::min_element(objects, {}, [&](const SceneObject* object) { return distance(*object); });
}

// Whoever is seen already stays below the finger.
void ShowNearestUnlessSeen(VantrethHud& hud, const Objects& attackers)
{
    const Camera* const camera = Camera::Main();
    if (!camera || attackers.empty()) return;
    const CoveredEdges covered = hud.Find<HudLayoutPass>()->EdgesAroundLand();
    const auto isSeen = [&](const SceneObject* attacker) {
        const Vector3 place = camera->ToViewport(attacker->Position());
        return place.x >= covered.Left && place.x <= 1 - covered.Right && place.y >= covered.Bottom &&
               place.y <= 1 - covered.Top;
    };
    if (std::ranges::any_of(attackers, isSeen)) return;

    const Vector2 middle(camera->ToScreen(camera->Object().Position()));
    const SceneObject& nearest = NearestOf(attackers, [&](const SceneObject& attacker) {
        return glm::distance(Vector2(camera->ToScreen(attacker.Position())), middle);
    });
    // It runs on, and the fight will be where it meets somebody.
    Objects met;
    for (const SettlerAgent* resident : hud.Game()->Settlers())
        if (resident && !resident->IsOnExpedition()) met.push_back(&resident->Object());
    if (met.empty()) met.push_back(&nearest);
    hud.HideQuestForWorldFocus();
    hud.ShowTogether(
        NearestOf(met,
                  [&](const SceneObject& resident) { return GroundDistance(resident.Position(), nearest.Position()); }),
        nearest);
}
}

void HudAlarm::RallyAgainstRaiders(VantrethHud& hud)
{
    RaiderIncursionSystem* raiders = hud.Game()->Raiders;
    if (!raiders) return;
    Objects attackers;
    for (const RaiderAgent* raider : raiders->Raiders())
        if (raider && !raider->IsDefeated) attackers.push_back(&raider->Object());
    std::string message;
    raiders->RallyResidents(message);
    hud.ShowToast(message);
    ShowNearestUnlessSeen(hud, attackers);
}

void HudAlarm::RallyAgainstPredators(VantrethHud& hud)
{
    FrontierThreatSystem* threats = hud.Game()->Threats;
    if (!threats) return;
    Objects attackers;
    if (const WildlifeSystem* wildlife = hud.Game()->Wildlife)
        for (const WildlifeAgent* animal : wildlife->Animals())
            // As everywhere, only tigers count.
            if (animal && !animal->IsDefeated && animal->Kind == WildlifeKind::Tiger)
                attackers.push_back(&animal->Object());
    std::string message;
    threats->RallyResidents(message);
    hud.ShowToast(message);
    ShowNearestUnlessSeen(hud, attackers);
}
}
