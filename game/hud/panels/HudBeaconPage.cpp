#include "game/hud/panels/HudBeaconPage.h"

#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/frontier/guild/BeaconNetworkSystem.h"
#include "game/frontier/guild/TradeCaravanSystem.h"
#include "game/frontier/raiders/RaiderIncursionSystem.h"
#include "game/hud/panels/HudBuildMenu.h"
#include "game/hud/panels/HudCards.h"
#include "game/hud/shell/HudAlarm.h"
#include "game/hud/shell/HudDisclosure.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/root/VantrethGame.h"

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
constexpr float ColumnHeight = 407;
constexpr Color FactionColor{0.055f, 0.105f, 0.085f, 1};
}

// ---- Building

void HudBeaconPage::Build(Element& root)
{
    Element& card = CreateFrame(root);
    card.SetPaddings({25, 22, 25, 22});
    card.Add(CreateLabel("BEACON NETWORK", 25, VantrethPalette::Cream, true));
    card.Add(CreateLabel("Guild cooperation, travelling trade, and AI faction intelligence.", 14, HudColors::MutedText,
                         false))
        .SetMargin(Side::Top, 5);
    Element& row = card.Add<Element>();
    row.SetRow().SetHeight(ColumnHeight).SetMargin(Side::Top, 17).SetShrink(0);
    BuildGuild(row);
    BuildRaiders(row);
    StackUpright(row);
    AddCloseButton(card, "CLOSE", 120, 25, 20);
}

void HudBeaconPage::BuildGuild(Element& row)
{
    Element& column = ApplyCardStyle(row.Add<Element>());
    column.SetSize(420, ColumnHeight).SetMargin(Side::Right, 18).SetPaddings({20, 16, 20, 16}).SetShrink(0);
    column.Add(CreateLabel("BEACON GUILD", 14, VantrethPalette::Gold, true));
    guildName = &HudCards::AddText(column, "Unclaimed Beacon", 22, VantrethPalette::Cream, true, 28, 9);
    guildDetails = &HudCards::AddText(column, "", 14, HudColors::MutedText, false, 78, 8);
    column.Add<Element>().SetGrow(1);
    project = &column.Add(CreateLabel("Shared project 0 / 100", 14, VantrethPalette::Cream, true));
    project->SetMargin(Side::Top, 8);
    projectBar = &AddBar(column, 12, 8, VantrethPalette::Gold);
    guildButton = &column.Add(CreateButton("FOUND GUILD", 380, 50));
    guildButton->SetWidth(Automatic).SetMargin(Side::Top, 18);
    guildButton->Clicked.Subscribe(hud, [this] { SupportGuild(); });

    Element& buttons = column.Add<Element>();
    buttons.SetRow().SetMargin(Side::Top, 15).SetShrink(0);
    const auto addButton = [&buttons](const char* caption, float width, float gap) -> StableButton* {
        StableButton& button = buttons.Add(CreateButton(caption, width, 62));
        button.Caption().SetShrinksToFit();
        button.SetMargin(Side::Right, gap).SetGrow(1);
        return &button;
    };
    aidButton = addButton("GUILD AID\nCalls", 114, 7);
    aidButton->Clicked.Subscribe(hud, [this] { OpenAid(); });
    rallyButton = addButton("RALLY HUNT\nJoin strike", 116, 7);
    rallyButton->Clicked.Subscribe(hud, [this] { JoinRally(); });
    caravanButton = addButton("CARAVAN\nBarter", 136, 0);
    caravanButton->Clicked.Subscribe(hud, [this] { OpenCaravan(); });
}

void HudBeaconPage::BuildRaiders(Element& row)
{
    Element& column = ApplyCardStyle(row.Add<Element>());
    column.SetSize(552, ColumnHeight).SetPaddings({18, 16, 18, 12}).SetShrink(0);
    column.Add(CreateLabel("ENEMY FACTIONS - PVE THREATS", 14, VantrethPalette::Gold, true));
    raidStatus = &HudCards::AddText(column, "PERIMETER CALM", 19, VantrethPalette::Cream, true, 24, 3);
    raidRecord = &HudCards::AddText(column, "", 14, HudColors::MutedText, false, 68, 3);
    defenseButton = &column.Add(CreateButton("BUILD DEFENSES\nPerimeter planning", 516, 48));
    defenseButton->SetWidth(Automatic).SetMargin(Side::Top, 9);
    defenseButton->Clicked.Subscribe(hud, [this] { Defend(); });
    HudCards::AddText(column,
                      "Enemy factions are controlled by the game, never by other players. Stronger groups can steal "
                      "supplies or capture a wounded resident, but every captive can be rescued.",
                      14, HudColors::MutedText, false, 36, 5);
    for (int i = 0; i < static_cast<int>(factions.size()); ++i) BuildFaction(column, i);
}

void HudBeaconPage::BuildFaction(Element& column, int index)
{
    Element& row = column.Add<Element>();
    row.SetRow().SetAlignItems(Align::Center).SetHeight(38).SetMargin(Side::Top, index == 0 ? 5 : 2).SetShrink(0);
    row.SetPadding(Side::Left, 12).SetPadding(Side::Right, 8).SetBackground(FactionColor).SetCornerRadius(7);

    Faction& faction = factions[index];
    faction.Text = &HudCards::AddText(row, "Reviewing faction intelligence...", 14, VantrethPalette::Cream, false, 36);
    faction.Text->SetTextAlignment(TextAlignment::MiddleLeft).SetWidth(375).SetGrow(1);
    faction.Level = &row.Add(CreateLabel("", 14, VantrethPalette::Gold, true));
    faction.Level->SetWidth(112).SetTextAlignment(TextAlignment::MiddleRight);
}

// ---- Showing

void HudBeaconPage::Open()
{
    if (hud.Game()->Beacon) Show(HudClears::Everything);
}

void HudBeaconPage::Watch()
{
    BeaconNetworkSystem* guild = hud.Game()->Beacon;
    const RaiderIncursionSystem* raiders = hud.Game()->Raiders;
    auto* button = static_cast<StableButton*>(hud.Find<HudDisclosure>()->Find(HudControl::BeaconButton));
    if (!guild || !hud.IsTimeForTexts()) return;
    guild->RefreshGuildRallyIfDue();

    const int active = raiders ? raiders->ActiveCount() : 0;
    const int captives = raiders ? raiders->CaptiveCount() : 0;
    const std::string countdown = raiders && raiders->HasWarning() ? raiders->Countdown() : "";
    if (!button || !shownDanger.Changes(active, captives, countdown)) return;
    if (active > 0) SetTextIfChanged(button, Fill("BEACON\nRaiders {0}", active));
    else if (captives > 0) SetTextIfChanged(button, Fill("BEACON\n{0} captive{0:|s}", captives));
    else SetTextIfChanged(button, countdown.empty() ? "BEACON\nGuild & threats" : "BEACON\nThreat " + countdown);
}

void HudBeaconPage::Refresh()
{
    const VantrethGame& game = *hud.Game();
    if (!game.Beacon || !hud.IsTimeForTexts()) return;
    RefreshGuild(*game.Beacon);
    RefreshRally(*game.Beacon);
    RefreshCaravan();
    if (game.Raiders) RefreshRaiders(*game.Raiders);
}

void HudBeaconPage::RefreshGuild(const BeaconNetworkSystem& guild)
{
    const bool hasGuild = guild.HasGuild();
    const int target = BeaconNetworkSystem::BeaconTarget;
    SetTextIfChanged(guildName, hasGuild ? guild.GuildName() : "UNCLAIMED BEACON");
    SetTextIfChanged(guildDetails,
                     hasGuild ? Fill("Beacon level {0} - 1 local member\nContribute materials to the shared guild "
                                     "project.",
                                     guild.BeaconLevel())
                              : "Found a Beacon Guild for shared projects, guild aid, and rally hunts.");
    SetTextIfChanged(project, hasGuild ? Fill("Shared project  {0} / {1}", guild.BeaconProgress(), target)
                                       : "Shared project locked");
    SetPercentWidthIfChanged(
        projectBar, hasGuild ? static_cast<float>(guild.BeaconProgress()) / static_cast<float>(target) * 100 : 0);
    SetTextIfChanged(guildButton, hasGuild ? "CONTRIBUTE\n10 wood + 4 stone" : "FOUND GUILD\n20 wood + 5 stone");
    SetTextIfChanged(aidButton, hasGuild ? Fill("GUILD AID\n{0} sent", guild.GuildAidContributions())
                                         : "GUILD AID\nGuild required");
    SetButtonOpen(aidButton, hasGuild);
}

void HudBeaconPage::RefreshRally(const BeaconNetworkSystem& guild)
{
    const bool isComplete = guild.GuildRallyComplete();
    const bool isClaimed = guild.GuildRallyRewardClaimed();
    const std::string damage = Fill("{0}/{1}", guild.GuildRallyDamage(), guild.GuildRallyTarget());
    if (!guild.HasGuild()) SetTextIfChanged(rallyButton, "RALLY HUNT\nGuild required");
    else if (isComplete && !isClaimed) SetTextIfChanged(rallyButton, "CLAIM RALLY\nReward ready");
    else if (isComplete) SetTextIfChanged(rallyButton, "RALLY WON\n" + guild.GuildRallyCountdown());
    else if (guild.GuildRallyStrikeCooldown() <= 0)
        SetTextIfChanged(rallyButton, ToUpper(guild.GuildRallyName()) + "\n" + damage);
    else SetTextIfChanged(rallyButton, Fill("WAIT {0}s\n{1}", guild.GuildRallyStrikeCooldown(), damage));

    SetButtonOpen(rallyButton, guild.HasGuild() && !(isComplete && isClaimed), isComplete);
}

void HudBeaconPage::RefreshCaravan()
{
    const TradeCaravanSystem* caravan = hud.Game()->Trade;
    if (!caravan) return;
    const bool isUnlocked = caravan->TradersUnlocked();
    SetTextIfChanged(caravanButton,
                     isUnlocked ? "CARAVAN\nNew in " + caravan->RefreshCountdown() : "CARAVAN LOCKED\nGrow colony");
    SetButtonOpen(caravanButton, isUnlocked);
}

void HudBeaconPage::RefreshRaiders(const RaiderIncursionSystem& raiders)
{
    SetTextIfChanged(raidStatus, raiders.StatusName());
    SetTextIfChanged(raidRecord, Fill("Raid defense {0}  -  faced {1}  -  repelled {2}\n", raiders.DefenseScore(),
                                      raiders.EventsStarted(), raiders.EventsRepelled()) +
                                     Fill("Breaches {0}  -  captures {1}  -  rescues {2}\n", raiders.EventsLost(),
                                          raiders.Captures(), raiders.Rescues()) +
                                     (raiders.HasActiveThreat() ? "" : "Next threat: ") +
                                     Fill("{0}. {1}", raiders.Countdown(), raiders.LastOutcome()));

    if (raiders.HasActiveThreat()) SetTextIfChanged(defenseButton, "RALLY DEFENDERS\n" + raiders.Countdown());
    else if (raiders.CaptiveCount() > 0)
        SetTextIfChanged(defenseButton, Fill("ORGANIZE RESCUE\n{0} food + {1} wood", RaiderIncursionSystem::RescueFood,
                                             RaiderIncursionSystem::RescueWood));
    else if (raiders.HasWarning()) SetTextIfChanged(defenseButton, "PREPARE DEFENSES\n" + raiders.Countdown());
    else SetTextIfChanged(defenseButton, "BUILD DEFENSES\nReview perimeter");
    SetButtonOpen(defenseButton, true, raiders.HasPriorityAlert());

    for (std::size_t i = 0; i < factions.size(); ++i)
    {
        const auto kind = static_cast<RaiderFactionKind>(i);
        const int strength = RaiderIncursionSystem::FactionStrength(kind);
        SetTextIfChanged(factions[i].Text, Fill("{0}  -  threat {1}/4\n{2}", RaiderIncursionSystem::FactionName(kind),
                                                strength, RaiderIncursionSystem::FactionTactics(kind)));
        SetTextIfChanged(factions[i].Level, Fill("LEVEL {0}", strength));
    }
}

// ---- The guild

void HudBeaconPage::SupportGuild()
{
    BeaconNetworkSystem* guild = hud.Game()->Beacon;
    if (!guild) return;
    std::string message;
    guild->TryGuildAction(message);
    hud.ShowToast(message);
    Close();
}

void HudBeaconPage::OpenAid()
{
    Hide();
    hud.Open(HudOverlay::GuildAid);
}

void HudBeaconPage::JoinRally()
{
    BeaconNetworkSystem* guild = hud.Game()->Beacon;
    if (!guild) return;
    std::string message;
    guild->TryGuildRally(message);
    hud.ShowToast(message);
    hud.AskForTexts();
    Refresh();
}

void HudBeaconPage::OpenCaravan()
{
    const TradeCaravanSystem* caravan = hud.Game()->Trade;
    if (caravan && caravan->TradersUnlocked()) Hide();
    hud.OpenTradeCaravan();
}

// ---- Raiders

void HudBeaconPage::Defend()
{
    RaiderIncursionSystem* raiders = hud.Game()->Raiders;
    Close();
    if (raiders && raiders->HasActiveThreat()) return HudAlarm::RallyAgainstRaiders(hud);
    if (raiders && raiders->CaptiveCount() > 0)
    {
        std::string message;
        raiders->TryRescueCaptive(message);
        return hud.ShowToast(message);
    }
    if (!HudBuildMenu::IsUnlocked(BuildingCategory::Defenses, hud.StoryStage()))
        return hud.ShowToast("Arm residents before the next faction arrives.");
    hud.Find<HudBuildMenu>()->OpenOn(BuildingCategory::Defenses);
    hud.ShowToast("Build walls and gates, and arm residents before the next faction arrives.");
}
}
