#include "game/hud/panels/HudProfilePage.h"

#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/camera/ResidentInspection.h"
#include "game/economy/CraftRecipeId.h"
#include "game/economy/ProductionSystem.h"
#include "game/hud/panels/HudCards.h"
#include "game/hud/panels/HudChroniclePage.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
constexpr int HighestLevel = 20;
constexpr int HighestRank = 5;

struct Perk
{
    const char* Description;
    const char* Bonus;
    int PercentPerRank;
};
constexpr Perk Perks[] = {
    {"Sharper routines, hauling, tool care, and efficient resource work.", "+3% work speed each rank", 3},
    {"Combat drills and steadier attacks against predators and raiders.", "+5% combat damage each rank", 5},
    {"Listening, empathy, and stronger trust gained through relationships.", "+10% trust and bond each rank", 10},
};

struct Gear
{
    const char* Name;
    const char* Missing;
    CraftRecipeId Recipe;
    bool (SettlerAgent::*Has)() const;
    bool (SettlerAgent::*TryToggle)(std::string& message);
};
constexpr Gear Pieces[] = {
    {"HUNTING BOW", "Craft one in the Workshop", CraftRecipeId::HuntingBow, &SettlerAgent::HasHuntingBow,
     &SettlerAgent::TryToggleHuntingBow},
    {"IRON SWORD", "Forge one in the Workshop", CraftRecipeId::IronSword, &SettlerAgent::HasIronSword,
     &SettlerAgent::TryToggleIronSword},
    {"PADDED ARMOR", "Craft one in the Workshop", CraftRecipeId::PaddedArmor, &SettlerAgent::HasPaddedArmor,
     &SettlerAgent::TryTogglePaddedArmor},
};
}

// ---- Building

void HudProfilePage::Build(Element& root)
{
    Element& card = CreateFrame(root);
    card.SetPaddings({26, 20, 26, 20});
    name = &HudCards::AddText(card, "RESIDENT PROFILE", 21, VantrethPalette::Cream, true, 44);
    progress = &HudCards::AddText(card, "Level 1 - 0 skill points", 14, HudColors::MutedText, false, 92, 7);
    memory =
        &HudCards::AddText(card, "Latest personal memory will appear here.", 14, HudColors::MutedText, false, 70, 8);
    BuildHeader(card);
    BuildPerks(card);
    BuildGear(card);
}

void HudProfilePage::Reshape()
{
    // Below the buttons instead of beside them.
    name->SetWidth(IsNarrow() ? Automatic : Length(230)).SetMargin(Side::Top, IsNarrow() ? 54 : 0);
}

void HudProfilePage::BuildHeader(Element& card)
{
    AddCloseButton(card, "CLOSE", 120, 26, 18);
    const auto add = [&](const char* caption, float right) {
        StableButton& button = card.Add(CreateButton(caption, 145, 44));
        button.SetAbsolute().SetRight(right).SetTop(18);
        return &button;
    };
    add("MEMORIES", 156)->Clicked.Subscribe(hud, [this] {
        Hide();
        hud.Find<HudChroniclePage>()->OpenAt(HudChronicleView::Memories);
    });
    view = add("VIEW CHARACTER", 311);
    view->Clicked.Subscribe(hud, [this] { ViewCharacter(); });
    rename = add("RENAME ONCE", 466);
    rename->Clicked.Subscribe(hud, [this] { hud.Open(HudOverlay::NameEditor); });
}

void HudProfilePage::BuildPerks(Element& card)
{
    Element& row = card.Add<Element>();
    row.SetRow().SetHeight(296).SetMargin(Side::Top, 18).SetShrink(0).SetClips();
    for (std::size_t i = 0; i < std::size(Perks); ++i)
    {
        const auto kind = static_cast<SettlerPerkKind>(i);
        Element& perk = ApplyCardStyle(row.Add<Element>());
        perk.SetSize(268, 296).SetPaddings(15).SetShrink(0).SetClips();
        perk.SetMargin(Side::Right, i + 1 < std::size(Perks) ? 17 : 0);
        HudCards::AddText(perk, ToUpper(SettlerAgent::PerkName(kind)), 18, VantrethPalette::Cream, true, 28);
        HudCards::AddText(perk, Perks[i].Description, 14, HudColors::MutedText, false, 50, 8);
        HudCards::AddText(perk, Perks[i].Bonus, 14, VantrethPalette::Gold, true, 34);
        ranks[i] = &HudCards::AddText(perk, "RANK 0 / 5", 14, VantrethPalette::Cream, true, 38);
        upgrades[i] = &HudCards::AddAction(perk, "UPGRADE\n1 skill point", 44);
        upgrades[i]->Clicked.Subscribe(hud, [this, kind] { Upgrade(kind); });
    }
    StackUpright(row);
}

void HudProfilePage::BuildGear(Element& card)
{
    Element& row = card.Add<Element>();
    row.SetRow().SetHeight(74).SetMargin(Side::Top, 18).SetShrink(0).SetClips();
    for (std::size_t i = 0; i < std::size(Pieces); ++i)
    {
        gear[i] = &row.Add(CreateButton(Pieces[i].Name, 268, 74));
        gear[i]->SetMargin(Side::Right, i + 1 < std::size(Pieces) ? 17 : 0);
        gear[i]->Clicked.Subscribe(hud, [this, i] { ToggleGear(i); });
    }
    StackUpright(row, 3);
}

// ---- Showing

void HudProfilePage::Open()
{
    if (hud.SelectedSettler()) Show(HudClears::Nothing);
}

void HudProfilePage::Refresh()
{
    const SettlerAgent* resident = hud.SelectedSettler();
    if (!resident) return Close();
    if (!hud.IsTimeForTexts()) return;
    RefreshTexts(*resident);
    RefreshPerks(*resident);
    RefreshGear(*resident);
}

void HudProfilePage::RefreshTexts(const SettlerAgent& resident)
{
    SetTextIfChanged(name, ToUpper(resident.DisplayName()) + " - PROFILE");
    const std::string experience = resident.Level() >= HighestLevel
                                       ? "MAX LEVEL"
                                       : Fill("XP {0} / {1}", resident.Experience(), resident.ExperienceToNextLevel());
    const std::string look = resident.AppearanceSummary();
    SetTextIfChanged(progress, Fill("Level {0}  -  {1}  -  {2} unspent skill point{2:|s}  -  {3}\n", resident.Level(),
                                    experience, resident.SkillPoints(), resident.HealthCondition()) +
                                   Fill("{0}: {1}\n{2}\n{3}\n{4}", resident.TraitName(), resident.TraitBonus(),
                                        resident.PreferenceSummary(), ToUpper(look.substr(0, 1)) + look.substr(1),
                                        resident.LifeQualitySummary()));
    SetTextIfChanged(memory,
                     Fill("MOOD {0} {1}%  -  {2}\nLATEST MEMORY  -  {3}\nLAST MEAL  -  {4}",
                          ToUpper(resident.MoodName()), RoundToInt(resident.MoodScore()), resident.MoodReasonSummary(),
                          resident.LatestMemorySummary(), resident.LastMealSummary()));

    SetTextIfChanged(rename, resident.CanChangeName() ? "RENAME\nOne change" : "NAME LOCKED\nChange used");
    HudCards::ShowAsReady(rename, resident.CanChangeName());
    // Whoever is away has left nothing to look at.
    SetButtonOpen(view, !resident.IsOnExpedition());
}

void HudProfilePage::RefreshPerks(const SettlerAgent& resident)
{
    for (std::size_t i = 0; i < std::size(Perks); ++i)
    {
        const int rank = resident.PerkRank(static_cast<SettlerPerkKind>(i));
        const bool hasPoint = resident.SkillPoints() > 0;
        SetTextIfChanged(ranks[i],
                         Fill("RANK {0} / 5   •   +{1}%\nPERMANENT BONUS", rank, rank * Perks[i].PercentPerRank));
        SetTextIfChanged(upgrades[i], rank >= HighestRank ? "MAXIMUM RANK"
                                      : hasPoint          ? "UPGRADE\n1 skill point"
                                                          : "LEVEL UP TO EARN\nA SKILL POINT");
        HudCards::ShowAsReady(upgrades[i], rank < HighestRank && hasPoint);
    }
}

void HudProfilePage::RefreshGear(const SettlerAgent& resident)
{
    const ProductionSystem* workshop = hud.Game()->Production;
    for (std::size_t i = 0; i < std::size(Pieces); ++i)
    {
        const Gear& piece = Pieces[i];
        const bool isEquipped = (resident.*piece.Has)();
        const int stock = workshop ? workshop->CraftedCount(piece.Recipe) : 0;
        SetTextIfChanged(gear[i], isEquipped  ? Fill("{0} EQUIPPED\nTap to return to stock", piece.Name)
                                  : stock > 0 ? Fill("EQUIP {0}\n{1} in Workshop stock", piece.Name, stock)
                                              : Fill("{0}\n{1}", piece.Name, piece.Missing));
        HudCards::ShowAsReady(gear[i], !resident.IsOnExpedition() && (isEquipped || stock > 0));
    }
}

// ---- What the player does

void HudProfilePage::ViewCharacter()
{
    SettlerAgent* resident = hud.SelectedSettler();
    Close();
    if (resident) hud.Game()->Inspection->FocusCameraOn(resident);
}

void HudProfilePage::Upgrade(SettlerPerkKind perk)
{
    SettlerAgent* resident = hud.SelectedSettler();
    if (!resident) return;
    std::string message;
    resident->TryUpgradePerk(perk, message);
    CloseWith(message);
}

void HudProfilePage::ToggleGear(std::size_t piece)
{
    SettlerAgent* resident = hud.SelectedSettler();
    if (!resident) return;
    std::string message;
    const auto toggle = Pieces[piece].TryToggle;
    (resident->*toggle)(message);
    CloseWith(message);
}

void HudProfilePage::CloseWith(const std::string& message)
{
    hud.ShowToast(message);
    hud.AskForTexts();
    Close();
}
}
