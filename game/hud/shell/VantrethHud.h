#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/core/Handle.h"
#include "game/Engine.h"

#include <memory>
#include <string>
#include <string_view>

namespace Engine
{
class Element;
class UiDocument;
}

namespace Vantreth
{
class PlacedBuilding;
class SettlerAgent;
class VantrethGame;
enum class BuildingKind : int;
enum class ResourceKind : int;
struct HudBottomBar;
struct HudDisclosure;
struct HudLayoutPass;
struct HudOnlinePages;
struct HudOverlays;
struct HudResourceBar;
struct HudTimeControl;
struct HudVoices;

// The order that the next tap in the world gives the selected resident.
enum class SettlerCommandMode
{
    None
};

// The whole interface in play: builds itself once, then polls the colony's systems every frame and writes only what has
// changed. The root owns it; the rest of the game speaks to the player through it and waits for nothing here.
//
// Each topic is a struct of its own with a header and a source file beside this one; what it remembers stands there, so
// that a new label rebuilds one panel and not the game. HudOrder.cpp holds the two tables that put them in order.
class VantrethHud : public Component
{
public:
    VantrethHud();
    ~VantrethHud() override;

    // Once, by the root's boot.
    void Configure(VantrethGame& owner);

    void OnUpdate() override;
    void OnDestroyed() override;

    // ---- Voices: the toast answers the player, the ambient line tells colony news, the pulse sums up what came in
    void ShowToast(std::string_view message);
    void ShowAmbientUpdate(std::string_view message);
    void ShowResourceGain(ResourceKind kind, int amount);
    // Every toast and ambient line as it is shown.
    Event<const std::string&> Said;
    // Whether the warning was shown; it comes at most once in 75 seconds.
    bool TryShowUnhousedSleepToast(const SettlerAgent* resident);

    // ---- Touches: whether a point of the screen belongs to the interface, in pixels from the lower left
    bool IsPointerOverUi(float screenX, float screenY) const;

    // ---- Selection: at most one resident or building
    SettlerAgent* SelectedSettler() const { return selectedSettler; }
    PlacedBuilding* SelectedBuilding() const { return selectedBuilding; }
    SettlerCommandMode ActiveCommandMode() const { return activeCommandMode; }
    // A resident cannot be selected before the player has accepted the welcome.
    void SelectSettler(SettlerAgent* settler);
    void SelectBuilding(PlacedBuilding* building, bool showSelectionToast = true);
    // The world has carried the order of the command mode out.
    void FinishCommand() { activeCommandMode = SettlerCommandMode::None; }
    void FinishBuildingMove() {}
    void RefreshResidentControlPage() {}
    bool showResidentJobControls = false;

    // ---- Layout: hides the whole interface for a moment so that it is laid out anew, once for a burst of requests
    void QueueHardInterfaceRefresh();
    void QueueTutorialRefresh() { QueueHardInterfaceRefresh(); }

    // ---- Account gate and speed of time
    void UpdateRequiredAccountGate();
    void CycleSimulationSpeed();

    // ---- Guidance
    static bool ShouldUsePersistentBuildDockInsteadOfToast(int tutorialStage, BuildingKind kind, bool actionSucceeded);
    static bool ShouldUseLabeledWorldOrderConfirmationInsteadOfToast(int tutorialStage, bool actionSucceeded,
                                                                     bool resourceTarget);
    void HideQuestForWorldFocus() {}
    void BeginAlertBuildingPlacement(BuildingKind) {}
    bool TryFocusExistingBuildingPlan(BuildingKind) { return false; }

    // ---- Colony alerts
    void OpenAlerts() {}
    void CloseAlerts() {}
    void RefreshAlertCenter() {}
    void HandleStatusButtonPressed() {}
    void HandleAlertAction(int) {}
    bool TryOpenStorageRecovery() { return false; }

    // ---- Panels that the game opens
    void OpenTradeCaravan() {}
    void OpenVisitor() {}
    void OpenFamily() {}
    void OpenBeacon() {}
    void OpenFrontier() {}
    void OpenServices() {}
    void OpenStockpileManagement() {}
    void CloseStore() {}
    void CloseSettings() {}
    void RefreshSettings() {}

private:
    friend struct HudOrder;
    friend HudLayoutPass;
    friend HudVoices;
    friend HudResourceBar;
    friend HudBottomBar;
    friend HudTimeControl;
    friend HudOverlays;
    friend HudOnlinePages;
    friend HudDisclosure;

    void CreateDocument();
    void StabilizeInitialLayout();
    bool IsSelectedResidentInspectionActive() const;

    Handle<VantrethGame> game;
    Handle<UiDocument> document;
    bool hardRefreshPending = false;
    std::string lastCriticalAlertSignature;

    Handle<SettlerAgent> selectedSettler;
    Handle<PlacedBuilding> selectedBuilding;
    SettlerCommandMode activeCommandMode = SettlerCommandMode::None;

    std::unique_ptr<HudLayoutPass> layout;
    std::unique_ptr<HudVoices> voices;
    std::unique_ptr<HudResourceBar> resourceBar;
    std::unique_ptr<HudBottomBar> bottomBar;
    std::unique_ptr<HudTimeControl> timeControl;
    std::unique_ptr<HudOverlays> overlays;
    std::unique_ptr<HudOnlinePages> onlinePages;
    std::unique_ptr<HudDisclosure> disclosure;
};
}
