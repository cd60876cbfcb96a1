#include "game/hud/panels/HudNameEditor.h"

#include "engine/core/Time.h"
#include "engine/input/Input.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "engine/ui/TextField.h"
#include "game/hud/shell/HudPageStack.h"
#include "game/hud/shell/HudTimeControl.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/ColonyResidents.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/society/family/FamilySystem.h"

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
constexpr Color FieldColor{0.025f, 0.045f, 0.04f, 1};
constexpr Color ValidColor = Hex("77B3A0");
constexpr int LongestName = 18;
constexpr double QuietSeconds = 1;
constexpr int SuggestionsToTry = 12;
// By then the page has been laid out.
constexpr double FocusAfterMilliseconds = 90;

// Also with the last frame of a touch.
bool IsLandTouched()
{
    return Input::IsHeld(MouseButton::Left) || Input::IsReleased(MouseButton::Left) ||
           !std::ranges::all_of(Input::Touches(), &Touch::BeganOverUi);
}
}

// ---- Building

void HudNameEditor::Build(Element& root)
{
    Element& card = CreateFrame(root);
    card.SetPaddings({30, 15, 30, 13}).SetBorder(Side::Top, 9).SetBorderColor(Side::Top, VantrethPalette::Gold);
    title = &card.Add(CreateLabel("CHOOSE A NAME", 24, VantrethPalette::Cream, true));
    description =
        &card.Add(CreateLabel("Names become part of the colony's permanent history.", 14, HudColors::MutedText, false));
    description->SetShrinksToFit();
    description->SetHeight(42).SetMargin(Side::Top, 6);
    identity = &card.Add(CreateLabel("IDENTITY RECORD", 15, VantrethPalette::Gold, true));
    ApplyCardStyle(*identity);
    identity->SetShrinksToFit();
    identity->SetHeight(36).SetMargin(Side::Top, 10).SetPaddings({14, 8, 14, 0}).SetSingleLine();

    field = &card.Add<TextField>();
    field->SetMaximumLength(LongestName);
    field->SetName("ResidentNameField").SetHeight(48).SetMargin(Side::Top, 12).SetShrink(0);
    field->SetPaddings({15, 0, 15, 0}).SetBackground(FieldColor);
    field->SetBorders(2).SetBorderColors(VantrethPalette::Gold).SetCornerRadius(7);
    field->SetFontSize(21).SetTextColor(VantrethPalette::Cream).SetTextAlignment(TextAlignment::MiddleLeft);
    field->OnTextChanged([this](const std::string&) { RefreshVerdict(); });
    field->OnEntered([this] { Confirm(); });

    status = &card.Add(CreateLabel("Use 2-18 letters. Spaces, hyphens, and apostrophes are allowed.", 14,
                                   HudColors::MutedText, false));
    status->SetShrinksToFit();
    status->SetHeight(30).SetMargin(Side::Top, 8);

    Element& row = card.Add<Element>();
    row.SetRow().SetHeight(46).SetMargin(Side::Top, 14).SetShrink(0);
    suggestion = &row.Add(CreateButton("NEW SUGGESTION", 200, 46));
    suggestion->SetMargin(Side::Right, 12);
    suggestion->Clicked.Subscribe(hud, [this] { Suggest(); });
    confirm = &row.Add(CreateButton("CONFIRM NAME", 244, 46));
    confirm->SetMargin(Side::Right, 12);
    confirm->Clicked.Subscribe(hud, [this] { Confirm(); });
    cancel = &row.Add(CreateButton("CANCEL", 172, 46));
    cancel->Clicked.Subscribe(hud, [this] { Leave(); });
}

// ---- Opening and closing

void HudNameEditor::Open()
{
    SettlerAgent* selected = hud.SelectedSettler();
    if (IsOpen() || !selected || !selected->CanChangeName()) return;
    resident = selected;
    hud.Find<HudPageStack>()->Find(HudOverlay::ResidentProfile)->Hide();
    ShowWith(selected->DisplayName());
}

void HudNameEditor::OpenForNewborn()
{
    const std::string& suggested = hud.Game()->Family->ChildName();
    isForNewborn = true;
    suggestionOffset = 0;
    ShowWith(Judge(suggested).IsValid ? suggested : NextSuggestion(suggested));
}

void HudNameEditor::ShowWith(const std::string& name)
{
    field->SetTextSilently(name);
    Show(HudClears::Nothing);
    field->Schedule(FocusAfterMilliseconds, [this] {
        if (IsOpen()) FocusField();
    });
}

// The next word replaces what stands there.
void HudNameEditor::FocusField()
{
    field->Focus();
    field->Select(0, LongestName);
}

void HudNameEditor::Watch()
{
    if (IsLandTouched()) landTouchedAt = Time::Unscaled();
    const FamilySystem* family = hud.Game()->Family;
    if (!family) return;
    if (!family->NeedsChildName())
    {
        if (isForNewborn) Close();
        return;
    }
    // Whoever is writing or signing in finishes that first: the next words would run into the name. So does whoever
    // ends the writing with a tap on SEND or CLOSE, which would meet this page instead.
    if (IsOpen() || Input::IsTyping() || VantrethHud::IsFingerDown()) return;
    if (hud.Find<HudTimeControl>()->IsAccountGateActive()) return;
    // Whoever sets one wall after the other would confirm a name unread.
    if (Time::Unscaled() - landTouchedAt < QuietSeconds) return;
    OpenForNewborn();
}

bool HudNameEditor::MayClose()
{
    const FamilySystem* family = hud.Game()->Family;
    if (!isForNewborn || !family || !family->NeedsChildName()) return true;
    hud.ShowToast("Choose a name before continuing the family story.");
    return false;
}

void HudNameEditor::OnClosed()
{
    isForNewborn = false;
    resident = nullptr;
    // A hidden field would keep the keys of the camera.
    field->Blur();
}

void HudNameEditor::Leave(HudOverlay next)
{
    if (next == HudOverlay::ResidentProfile && !hud.SelectedSettler()) return Close();
    Hide();
    if (!IsOpen()) hud.Open(next);
}

// ---- Showing

void HudNameEditor::Refresh()
{
    if (!hud.IsTimeForTexts()) return;
    if (isForNewborn)
    {
        const FamilySystem& family = *hud.Game()->Family;
        SetTextIfChanged(title, "A NEW GENERATION");
        SetTextIfChanged(description, "A child has been born. Choose the name that will follow them through childhood, "
                                      "adulthood, and the colony Chronicle.");
        SetTextIfChanged(identity, Fill("NEWBORN  -  GENERATION 1  -  {0} & {1}", ToUpper(family.FounderName(0)),
                                        ToUpper(family.FounderName(1))));
    }
    else
    {
        SetTextIfChanged(title, "ONE-TIME NAME CHANGE");
        SetTextIfChanged(description, "This choice can be made once. Work history, bonds, memories, and lineage stay "
                                      "attached to the same resident.");
        SetTextIfChanged(identity, Fill("{0}  -  STABLE IDENTITY  -  ONE CHANGE AVAILABLE",
                                        resident ? ToUpper(resident->DisplayName()) : "RESIDENT"));
    }
    SetTextIfChanged(suggestion, isForNewborn ? "NEW SUGGESTION\nKeep cycling" : "CLEAR FIELD\nType a new name");
    SetTextIfChanged(cancel, isForNewborn ? "NAME REQUIRED\nCannot skip" : "CANCEL");
    SetButtonOpen(cancel, !isForNewborn);
    RefreshVerdict();
}

HudNameEditor::Verdict HudNameEditor::Judge(const std::string& typed) const
{
    std::string name, message;
    if (!SettlerAgent::TryNormalizeResidentName(typed, name, message)) return {message};
    if (resident && EqualIgnoringCase(name, resident->DisplayName()))
        return {"Choose a different name before confirming."};
    if (!hud.Game()->Residents->IsNameFree(name, resident, message)) return {message};
    return {name + " is available. This will become the permanent record.", true};
}

void HudNameEditor::RefreshVerdict()
{
    if (!IsOpen()) return;
    const Verdict verdict = Judge(field->Text());
    SetTextIfChanged(status, verdict.Sentence);
    status->SetTextColor(verdict.IsValid ? ValidColor : HudColors::MutedText);
    SetButtonOpen(confirm, verdict.IsValid, true);
}

// ---- What the player does

void HudNameEditor::Suggest()
{
    field->SetText(isForNewborn ? NextSuggestion(field->Text()) : "");
    FocusField();
}

std::string HudNameEditor::NextSuggestion(const std::string& otherwise)
{
    for (int i = 0; i < SuggestionsToTry; ++i)
        if (const std::string name = hud.Game()->Family->SuggestedChildName(++suggestionOffset); Judge(name).IsValid)
            return name;
    return otherwise;
}

void HudNameEditor::Confirm()
{
    if (!IsOpen()) return;
    const bool wasForNewborn = isForNewborn;
    std::string message = "That resident is no longer available.";
    const bool isRecorded = wasForNewborn ? hud.Game()->Family->TryConfirmChildName(field->Text(), message)
                                          : resident && resident->TryRename(field->Text(), message);
    hud.ShowToast(message);
    if (!isRecorded) return RefreshVerdict();
    Leave(wasForNewborn ? HudOverlay::Family : HudOverlay::ResidentProfile);
}
}
