/*
 * Owns the parts of the interface and stands between them and the game. The constructor makes the
 * panels, Configure creates the document and lets each panel build into its root, and from then on
 * OnUpdate updates them in the same order. Calls about pages and voices are handed on to the panel
 * in charge, which is looked up by its type. Before the panels update, one decision is made for
 * the frame on whether texts are due, so that they need not be composed in every frame.
 */
#include "game/hud/shell/VantrethHud.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/text/Font.h"
#include "engine/ui/UiDocument.h"
#include "game/hud/shell/HudLayoutPass.h"
#include "game/hud/shell/HudOrder.h"
#include "game/hud/shell/HudPage.h"
#include "game/hud/shell/HudPageStack.h"
#include "game/hud/shell/HudStages.h"
#include "game/hud/shell/HudTimeControl.h"
#include "game/hud/shell/HudVoices.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/ColonyProgression.h"
#include "game/root/VantrethGame.h"
#include "game/society/story/BeginnerTutorialSystem.h"
#include "game/society/story/Lesson.h"

namespace Vantreth
{
namespace
{
// Sure to be shown; everything else comes on demand.
constexpr const char* InterfaceCharacters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789 "
                                            ".,:;!?%$&'\"+-=/()[]{}#@_*|\\•×–—…";

// About ten times a second, unless a tap or a request brings the texts forward.
constexpr double SecondsBetweenTexts = 0.1;

void Repaint(Element& root)
{
    for (Label* label : root.Labels()) label->MarkForRepaint();
    root.MarkForRepaint();
}
}

// A panel made here cannot yet count on finding the others, for the list is still growing, and
// there is no document before Configure.
VantrethHud::VantrethHud()
{
    for (const HudOrder::Maker make : HudOrder::Makers()) panels.push_back(make(*this));
}

VantrethHud::~VantrethHud() = default;

void VantrethHud::Configure(VantrethGame& owner)
{
    game = &owner;
    CreateDocument();
    for (const auto& panel : panels) panel->Build(document->Root());
    // Comes after the loop, so that the first layout pass meets the elements of all panels.
    Find<HudLayoutPass>()->Refresh();
    Find<HudTimeControl>()->UpdateRequiredAccountGate();
    StabilizeInitialLayout();

    // Whoever left in the middle of the introduction finds its card again.
    const bool acknowledged = owner.Tutorial && owner.Tutorial->ResidentIntroductionAcknowledged();
    // Without a tutorial the introduction counts as not acknowledged. Taking the front settler
    // relies on this rule answering no for a count of 0.
    if (HudStages::ShouldRestoreResidentIntroductionCard(acknowledged, static_cast<int>(owner.Settlers().size())))
        SelectSettler(owner.Settlers().front());
}

void VantrethHud::CreateDocument()
{
    const Font* font = Font::Find("Fonts/Inter-Regular");
    if (!font) font = &Font::Default();
    // A character the font lacks costs only a warning; the interface is built all the same.
    const std::string missing = FontAsset{"Vantreth Preloaded UI Font", font}.AddCharacters(InterfaceCharacters);
    if (!missing.empty()) LogWarning("Vantreth interface font is missing characters: " + missing);

    // The root itself cannot be picked, so only what the panels put on it answers a touch.
    document = &Object().Add<UiDocument>();
    document->SetSortingOrder(100);
    document->Root().SetName("VantrethHUD").SetPickable(false).SetFont(font);
}

// Keeps the interface invisible for the first 120 milliseconds, while the layout settles, then
// repaints it four times during the first seconds.
void VantrethHud::StabilizeInitialLayout()
{
    Element& root = document->Root();
    root.SetOpacity(0);
    root.Schedule(120, [&root] { root.SetOpacity(1); });
    for (const double milliseconds : {700, 1800, 3600, 4200}) root.Schedule(milliseconds, [&root] { Repaint(root); });
}

// Requests that come while one is waiting are merged: asked at 0, 30 and 80 milliseconds, it
// repaints once at 84, and a request at 90 starts a new wait.
void VantrethHud::QueueHardInterfaceRefresh()
{
    if (!document || hardRefreshPending) return;
    hardRefreshPending = true;
    Element& root = document->Root();
    // It never goes out of sight for that, or it would blink whenever a page closes.
    root.Schedule(84, [this, &root] {
        Repaint(root);
        hardRefreshPending = false;
    });
}

// The decision on texts comes first, since the panels updated after it go by it.
void VantrethHud::OnUpdate()
{
    if (!game || !document) return;
    RefreshTimeForTexts();
    for (const auto& panel : panels) panel->Update();
}

// The time scale outlives this object, so a paused or hastened game would otherwise pass its speed
// on to whatever comes next.
void VantrethHud::OnDestroyed() { Time::SetScale(1); }

// ---- For the parts

HudPanel* VantrethHud::FindPanel(const std::type_info& type) const
{
    // By address, for several parts ask several times a frame: within one program a class has one description only.
    for (const auto& panel : panels)
        if (&typeid(*panel) == &type) return panel.get();
    // Only the exact class matches, not a base. The calls in this file use what they find without
    // a check, so each panel they name must be among the makers of HudOrder.
    return nullptr;
}

bool VantrethHud::IsFingerDown() { return UiDocument::IsPressing(); }

// Sets both flags: the panels still to be updated in this frame see the first, and the second
// carries the request into the next frame for those already past.
void VantrethHud::AskForTexts() { isTimeForTexts = asksForTexts = true; }

// With texts refreshed at 5.00 the next are due at 5.10. A release at 5.05 refreshes at once,
// moves the due time to 5.15 and makes the following frame refresh too. The request is read before
// it is overwritten, so it serves one frame.
void VantrethHud::RefreshTimeForTexts()
{
    const double now = Time::Unscaled();
    bool hasTapped = false;
    for (const InputEvent& event : Input::Events()) hasTapped |= event.Kind == InputKind::Release;
    isTimeForTexts = hasTapped || asksForTexts || now >= nextTextsAt;
    // The colony may act on a tap only after the interface has been refreshed.
    asksForTexts = hasTapped;
    if (isTimeForTexts) nextTextsAt = now + SecondsBetweenTexts;
}

// ---- Stages

int VantrethHud::StoryStage() const { return ColonyProgression::CurrentStage(game); }

// Without a game there is nothing left to teach, so this is true.
bool VantrethHud::IsTutorialComplete() const { return !game || game->CurrentLesson() == Lesson::Over; }

// ---- Pages

void VantrethHud::Open(HudOverlay page)
{
    // Asked before Configure, this does nothing, for the pages are not built yet.
    if (document) Find<HudPageStack>()->Find(page)->Open();
}

void VantrethHud::Close(HudOverlay page) { Find<HudPageStack>()->Find(page)->Close(); }
bool VantrethHud::IsOpen(HudOverlay page) const { return Find<HudPageStack>()->Find(page)->IsOpen(); }

bool VantrethHud::IsAnyPageOpen() const { return Find<HudPageStack>()->IsAnyOpen(); }

void VantrethHud::OpenTradeCaravan() { Open(HudOverlay::Trade); }
void VantrethHud::OpenVisitor() { Open(HudOverlay::Visitor); }
void VantrethHud::OpenFamily() { Open(HudOverlay::Family); }
void VantrethHud::OpenBeacon() { Open(HudOverlay::Beacon); }
void VantrethHud::OpenFrontier() { Open(HudOverlay::Frontier); }
void VantrethHud::OpenServices() { Open(HudOverlay::Services); }
void VantrethHud::OpenStockpileManagement() { Open(HudOverlay::Stockpile); }
void VantrethHud::OpenAlerts() { Open(HudOverlay::Alerts); }
// False before there is a document, without asking the page stack.
bool VantrethHud::LeaveFrontPage() { return document && Find<HudPageStack>()->LeaveFront(); }

// ---- Voices

void VantrethHud::ShowToast(std::string_view message) { Find<HudVoices>()->ShowToast(message); }
void VantrethHud::ShowReport(std::string_view message) { Find<HudVoices>()->ShowReport(message); }
bool VantrethHud::IsToastShown() const { return Find<HudVoices>()->IsToastShown(); }
const std::string& VantrethHud::ToastText() const { return Find<HudVoices>()->ToastText(); }
void VantrethHud::ShowAmbientUpdate(std::string_view message) { Find<HudVoices>()->ShowAmbientUpdate(message); }
void VantrethHud::ShowResourceGain(ResourceKind kind, int amount) { Find<HudVoices>()->ShowResourceGain(kind, amount); }
// The waiting time between two such toasts is kept in HudVoices, so the caller needs no clock of
// its own.
bool VantrethHud::TryShowUnhousedSleepToast(const SettlerAgent* resident)
{
    return Find<HudVoices>()->TryShowUnhousedSleepToast(resident);
}
}
