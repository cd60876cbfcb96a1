#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Handle.h"
#include "game/Engine.h"

#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

namespace Engine
{
class UiDocument;
}

namespace Vantreth
{
class HudPanel;
class PlacedBuilding;
class SettlerAgent;
class VantrethGame;
enum class BuildingKind : int;
enum class HudOverlay : int;
enum class Lesson : int;
enum class ResourceKind : int;

// The whole interface in play: builds itself once, then polls the colony's systems every frame and writes only what has
// changed. The root owns it; the rest of the game speaks to the player through it and waits for nothing here.
//
// It owns its parts, each a HudPanel with files of its own, in the order of HudOrder.cpp. What only parts ask of each
// other they find there, through Find; here stands what everybody needs.
class VantrethHud : public Component
{
public:
    VantrethHud();
    ~VantrethHud() override;

    // Once, by the root's boot.
    void Configure(VantrethGame& owner);

    void OnUpdate() override;
    void OnDestroyed() override;

    // ---- For the parts
    // Never none while a part is built, opened, refreshed or tapped.
    VantrethGame* Game() const { return game; }
    UiDocument* Document() const { return document; }
    // Another part by its class: hud.Find<HudTimeControl>()->IsAccountGateActive().
    template <class Panel>
    Panel* Find() const
    {
        return static_cast<Panel*>(FindPanel(typeid(Panel)));
    }
    const std::vector<std::unique_ptr<HudPanel>>& Panels() const { return panels; }

    // Whoever fills a list anew under a finger takes its press away: ask this first, then whether the list has changed.
    static bool IsFingerDown();
    // Texts that other systems compose are asked for only while this is true: ten times a second, and at once after a
    // tap, a new selection or the opening of a page.
    bool IsTimeForTexts() const { return isTimeForTexts; }
    void AskForTexts();

    // ---- Pages
    void Open(HudOverlay page);
    void Close(HudOverlay page);
    bool IsOpen(HudOverlay page) const;
    bool IsAnyPageOpen() const;

    // Through what stands in the world, and with the Escape key.
    void OpenTradeCaravan();
    void OpenVisitor();
    void OpenFamily();
    void OpenBeacon();
    void OpenFrontier();
    void OpenServices();
    void OpenStockpileManagement();
    void OpenAlerts();
    // For Escape; false when no page is open.
    bool LeaveFrontPage();

    // ---- Voices: the toast answers the player, the ambient line tells colony news, the pulse sums up what came in
    void ShowToast(std::string_view message);
    // What goes on every day. Only now and then, and never in the place of a toast that is being read.
    void ShowReport(std::string_view message);
    // For whoever has something to say and can wait.
    bool IsToastShown() const;
    // The last one.
    const std::string& ToastText() const;
    void ShowAmbientUpdate(std::string_view message);
    void ShowResourceGain(ResourceKind kind, int amount);
    // Every toast and ambient line as it is shown.
    Event<const std::string&> Said;
    // Whether the warning was shown; it comes at most once in 75 seconds.
    bool TryShowUnhousedSleepToast(const SettlerAgent* resident);

    // ---- Touches: whether a point of the screen belongs to the interface, in pixels from the lower left
    bool IsPointerOverUi(float screenX, float screenY) const;
    // After a tap that has changed what its own place means: the second half of a double tap presses nothing there, but
    // one can draw from there. Buttons ask for it with HudPanel::Once.
    void GuardTappedSpot();

    // ---- Selection: at most one resident or building
    SettlerAgent* SelectedSettler() const { return selectedSettler; }
    PlacedBuilding* SelectedBuilding() const { return selectedBuilding; }
    // A resident cannot be selected before the player has accepted the welcome.
    void SelectSettler(SettlerAgent* settler, bool showSelectionToast = true);
    void SelectBuilding(PlacedBuilding* building, bool showSelectionToast = true);
    void CycleResidentSelection(bool showSelectionToast = true);
    // In the order in which NEXT goes through them; the first one after nobody.
    SettlerAgent* ResidentAfter(const SettlerAgent* resident) const;
    bool IsSelectedResidentInspectionActive() const;
    void FinishBuildingMove();
    // The selected resident's card shows jobs in place of the basic actions.
    bool showResidentJobControls = false;
    // The states of that card's buttons at once, not only with the next frame.
    void RefreshResidentControlPage();

    // ---- Paints the whole interface anew a moment later, once for a burst of requests
    void QueueHardInterfaceRefresh();
    void QueueTutorialRefresh() { QueueHardInterfaceRefresh(); }

    // ---- How far the colony is, and whether a new player is still being taught
    int StoryStage() const;
    bool IsTutorialComplete() const;

    // ---- Guidance
    static bool ShouldUsePersistentBuildDockInsteadOfToast(Lesson lesson, BuildingKind kind, bool actionSucceeded);
    static bool ShouldUseLabeledWorldOrderConfirmationInsteadOfToast(Lesson lesson, bool actionSucceeded,
                                                                     bool resourceTarget);
    void HideQuestForWorldFocus();
    // Both in the world view, beside the cards and bars.
    void ShowTogether(const SceneObject& actor, const SceneObject& target);
    // Selects it as well. A close-up would clear away what stands around it.
    void ShowFromAfar(PlacedBuilding& building);
    void BeginAlertBuildingPlacement(BuildingKind kind);
    // Whether there is an unfinished plan of this kind to show.
    bool TryFocusExistingBuildingPlan(BuildingKind kind);
    // Whether there is a stockpile to open.
    bool TryOpenStorageRecovery();
    // The Stockpile that people need, if nobody can reach it: more room would not help.
    bool TryShowRoomOutOfReach();

private:
    HudPanel* FindPanel(const std::type_info& type) const;
    void CreateDocument();
    void StabilizeInitialLayout();
    void RefreshTimeForTexts();

    Handle<VantrethGame> game;
    Handle<UiDocument> document;
    std::vector<std::unique_ptr<HudPanel>> panels;
    bool hardRefreshPending = false;

    bool isTimeForTexts = true;
    bool asksForTexts = false;
    double nextTextsAt = 0;

    Handle<SettlerAgent> selectedSettler;
    Handle<PlacedBuilding> selectedBuilding;
};
}
