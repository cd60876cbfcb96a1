#include "game/hud/shell/VantrethHud.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/text/Font.h"
#include "engine/ui/UiDocument.h"
#include "game/hud/shell/HudBottomBar.h"
#include "game/hud/shell/HudDisclosure.h"
#include "game/hud/shell/HudLayoutPass.h"
#include "game/hud/shell/HudOnlinePages.h"
#include "game/hud/shell/HudOrder.h"
#include "game/hud/shell/HudOverlays.h"
#include "game/hud/shell/HudResourceBar.h"
#include "game/hud/shell/HudTimeControl.h"
#include "game/hud/shell/HudVoices.h"
#include "game/online/VantrethOnlineSystem.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/society/BeginnerTutorialSystem.h"
#include "game/society/ColonyAlertSystem.h"

namespace Vantreth
{
namespace
{
// Sure to be shown; everything else comes on demand.
constexpr const char* InterfaceCharacters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789 "
                                            ".,:;!?%$&'\"+-=/()[]{}#@_*|\\•×–—…";

// How long the interface stays hidden so that everything is laid out and drawn anew.
constexpr double HiddenMilliseconds = 34;

void Repaint(Element& root)
{
    for (Label* label : root.Labels()) label->MarkForRepaint();
    root.MarkForRepaint();
}

// The steps belong to the root element and run whatever happens to the rest.
void HideAndShow(Element& root, std::function<void()> after = {})
{
    root.SetDisplayed(false);
    root.Schedule(HiddenMilliseconds, [&root, after = std::move(after)] {
        root.SetDisplayed(true);
        Repaint(root);
        if (after) after();
    });
}
}

VantrethHud::VantrethHud()
    : layout(std::make_unique<HudLayoutPass>(*this)), voices(std::make_unique<HudVoices>(*this)),
      resourceBar(std::make_unique<HudResourceBar>(*this)), bottomBar(std::make_unique<HudBottomBar>(*this)),
      timeControl(std::make_unique<HudTimeControl>(*this)), overlays(std::make_unique<HudOverlays>(*this)),
      onlinePages(std::make_unique<HudOnlinePages>(*this)), disclosure(std::make_unique<HudDisclosure>(*this))
{}

VantrethHud::~VantrethHud() = default;

void VantrethHud::Configure(VantrethGame& owner)
{
    game = &owner;
    // What already stands when the colony opens never pauses it.
    if (owner.Alerts) lastCriticalAlertSignature = owner.Alerts->CriticalSignature();
    CreateDocument();
    HudOrder::CreateInterface(*this, document->Root());
    layout->RefreshResponsiveLayout(true);
    if (owner.Online) owner.Online->Changed.Subscribe(*this, [this] { onlinePages->HandleOnlineChanged(); });
    UpdateRequiredAccountGate();
    // A gate that is closed from the start shows its page at once, not only with the next change.
    onlinePages->RefreshOnlinePanel();
    StabilizeInitialLayout();

    // Whoever left in the middle of the introduction finds its card again.
    const bool acknowledged = owner.Tutorial && owner.Tutorial->ResidentIntroductionAcknowledged();
    if (HudStages::ShouldRestoreResidentIntroductionCard(acknowledged, static_cast<int>(owner.Settlers().size())))
        SelectSettler(owner.Settlers().front());
}

void VantrethHud::CreateDocument()
{
    const Font* font = Font::Find("Fonts/Inter-Regular");
    if (!font) font = &Font::Default();
    const std::string missing = FontAsset{"Vantreth Preloaded UI Font", font}.AddCharacters(InterfaceCharacters);
    if (!missing.empty()) LogWarning("Vantreth interface font is missing characters: " + missing);

    document = &Object().Add<UiDocument>();
    document->SetSortingOrder(100);
    document->Root().SetName("VantrethHUD").SetPickable(false).SetFont(font);
}

void VantrethHud::StabilizeInitialLayout()
{
    Element& root = document->Root();
    root.SetOpacity(0);
    root.Schedule(120, [&root] { root.SetOpacity(1); });
    for (const double milliseconds : {700, 1800, 3600}) root.Schedule(milliseconds, [&root] { Repaint(root); });
    root.Schedule(4200, [&root] { HideAndShow(root); });
}

void VantrethHud::QueueHardInterfaceRefresh()
{
    if (!document || hardRefreshPending) return;
    hardRefreshPending = true;
    Element& root = document->Root();
    root.Schedule(50, [this, &root] { HideAndShow(root, [this] { hardRefreshPending = false; }); });
}

void VantrethHud::OnUpdate()
{
    layout->RefreshResponsiveLayout(false);
    if (!game || !document) return;
    HudOrder::Refresh(*this);
}

void VantrethHud::OnDestroyed() { Time::SetScale(1); }
}
