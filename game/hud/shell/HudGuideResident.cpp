/*
 * Finds a resident for a guided order, makes it the selected one and points the player at a
 * target. The named variants pass their own test to Select, which does the choosing, and
 * LeadToResource chains the choice, the marker, the camera and the toast. The result is also left
 * behind as the hud's selection, so a successful call changes what the player has selected.
 */
#include "game/hud/shell/HudGuideResident.h"

#include "engine/core/SceneObject.h"
#include "engine/text/Format.h"
#include "game/camera/ResidentInspection.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/input/ContextualOrderPulse.h"
#include "game/residents/ColonyResidents.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"

namespace Vantreth
{
std::pair<bool, float> HudGuideResident::Rank(const SettlerAgent* resident)
{
    // Pairs compare their first members first, so health decides only between two with the same
    // answer: {true, 20} beats {false, 90}.
    return {resident->WorkFocus() == SettlerWorkFocus::None, resident->Health()};
}

SettlerAgent* HudGuideResident::Select(VantrethHud& hud, const std::function<bool(const SettlerAgent&)>& isSuitable)
{
    const auto isEligible = [&](const SettlerAgent* resident) {
        // Null is tested first, so the current selection can be passed in even when there is none.
        // The caller's test comes last and sees only living residents who are at hand.
        return resident && !resident->IsCaptured() && !resident->IsOnExpedition() && resident->Health() > 0 &&
               isSuitable(*resident);
    };
    // A suitable selection is kept without a look at its rank, even if somebody without a duty is
    // free. In the search below, the strict comparison keeps the earlier of two equals.
    SettlerAgent* chosen = isEligible(hud.SelectedSettler()) ? hud.SelectedSettler() : nullptr;
    if (!chosen)
        for (SettlerAgent* resident : hud.Game()->Settlers())
            if (isEligible(resident) && (!chosen || Rank(resident) > Rank(chosen))) chosen = resident;
    // The guide itself says what comes next.
    if (chosen) hud.SelectSettler(chosen, false);
    return chosen;
}

SettlerAgent* HudGuideResident::SelectAnybody(VantrethHud& hud)
{
    return Select(hud, [](const SettlerAgent&) { return true; });
}

SettlerAgent* HudGuideResident::SelectFounder(VantrethHud& hud)
{
    return Select(hud, [&](const SettlerAgent& resident) { return hud.Game()->Residents->IsFounder(&resident); });
}

SettlerAgent* HudGuideResident::SelectWorker(VantrethHud& hud, bool hunting, const char* nobody)
{
    SettlerAgent* worker = Select(hud, [hunting](const SettlerAgent& resident) {
        return hunting ? resident.CanAcceptHuntOrder() : resident.CanAcceptRoutineWorkOrder();
    });
    if (worker) return worker;
    // The second choice drops the fitness test, so that the toast can give this resident's own
    // reason. The text for nobody appears only if that fails too. The selection may therefore have
    // changed although null is returned.
    const SettlerAgent* unfit = SelectAnybody(hud);
    hud.ShowToast(unfit ? unfit->UnsafeWorkReason(hunting) : nobody);
    return nullptr;
}

ResourceNode* HudGuideResident::MarkResource(VantrethHud& hud, SettlerAgent& resident, ResourceKind kind)
{
    // The search starts from the resident's position, so the resident has to be chosen first.
    ResourceNode* node = hud.Game()->World->FindBestGuidedResource(kind, resident.Object().Position());
    if (!node) return nullptr;
    const bool isTree = kind == ResourceKind::Wood;
    ContextualOrderPulse::ShowGuide(
        &node->Object(), ContextualOrderKind::Work, &resident.Object(), isTree ? "TAP TREE" : "TAP ROCK",
        isTree ? ContextualOrderPulse::TreeGuideCalloutElevation : ContextualOrderPulse::StoneGuideCalloutElevation);
    return node;
}

void HudGuideResident::LeadToResource(VantrethHud& hud, ResourceKind kind, const char* targetName,
                                      const char* instruction)
{
    SettlerAgent* resident = SelectWorker(hud, false, "No resident is available for that order.");
    if (!resident) return;

    // A close-up shows no marks.
    hud.Game()->Inspection->ExitFocusedInspectionToWorld();
    const ResourceNode* node = MarkResource(hud, *resident, kind);
    // The resident stays selected here, which is why the text still names it.
    if (!node)
        return hud.ShowToast(
            Fill("{0} selected. No available {1} could be reached.", resident->DisplayName(), targetName));

    hud.ShowTogether(resident->Object(), node->Object());
    hud.ShowToast(Fill("{0} selected. {1}", resident->DisplayName(), instruction));
}
}
