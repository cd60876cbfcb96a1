/*
 * Shows one of five views of the colony's past and present in a single set of entry slots. Refresh
 * picks the view, and each view writes the head and its entries from the game's systems, then
 * hides the slots it did not need, except for the legacy, which has a fixed set of entries. As the
 * slots are shared, a view must overwrite or hide whatever the one before it left there. OpenAt
 * chooses the view from outside, while the mode button moves between the colony's history and the
 * memories of the selected resident. Most systems may be absent and then count as zero; without a
 * chronicle nothing is refreshed.
 */
#include "game/hud/panels/HudChroniclePage.h"

#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingSystem.h"
#include "game/economy/ResourceInventory.h"
#include "game/economy/ResourceKind.h"
#include "game/frontier/WildlifeKind.h"
#include "game/frontier/guild/BeaconNetworkSystem.h"
#include "game/frontier/raiders/RaiderIncursionSystem.h"
#include "game/frontier/wildlife/WildlifeSystem.h"
#include "game/hud/panels/HudCards.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/ColonyResidents.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/society/ColonyChronicleSystem.h"
#include "game/society/ResidentRelationshipSystem.h"
#include "game/society/family/FamilySystem.h"
#include "game/society/story/QuestSystem.h"
#include "game/world/RoofRoomSystem.h"
#include "game/world/WorldGrid.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
constexpr double SecondsBetweenBonds = 1;
// Beyond it tigers are no rumour any more.
constexpr int TigerCountryRadius = 9;

// Hunted points to a member of VantrethGame rather than holding a number, so this constant table
// can name the counter that belongs to each animal. It is read with the running game as
// "game.*species.Hunted".
struct Species
{
    WildlifeKind Kind;
    const char* Name;
    const char* Title;
    const char* Description;
    int VantrethGame::*Hunted;
};
constexpr Species FieldGuide[] = {
    {WildlifeKind::Chicken, "CHICKEN", "COMMON FORAGER",
     "4 food after field dressing  -  low danger  -  an accessible early hunt", &VantrethGame::ChickensHuntedLifetime},
    {WildlifeKind::Rabbit, "RABBIT", "SWIFT FORAGER",
     "3 food after field dressing  -  low danger  -  fast and likely to flee", &VantrethGame::RabbitsHuntedLifetime},
    {WildlifeKind::Deer, "DEER", "LARGE GAME", "10 food after field dressing  -  low danger  -  valuable large game",
     &VantrethGame::DeerHuntedLifetime},
    {WildlifeKind::Boar, "BOAR", "TERRITORIAL THREAT",
     "11 food after field dressing  -  high danger  -  charges nearby residents", &VantrethGame::BoarsDefeatedLifetime},
    {WildlifeKind::Tiger, "TIGER", "APEX PREDATOR",
     "14 food after field dressing  -  extreme danger  -  send an armed team", &VantrethGame::TigersDefeatedLifetime},
};

// An impact of 3 gives "GOOD MEMORY +3" and one of -2 gives "HARD MEMORY -2"; the minus comes with
// the number, the plus has to be written. Zero adds nothing, not even the dash.
std::string MemoryKind(int impact)
{
    return impact > 0 ? Fill("  -  GOOD MEMORY +{0}", impact) : impact < 0 ? Fill("  -  HARD MEMORY {0}", impact) : "";
}

std::string LastContact(const ResidentRelationshipOverview& pair)
{
    // The moment itself says more than its date, so the date is used only when the text is blank.
    // "Shared supper" with an impact of 2 reads "Shared supper (+2)", and an impact of 0 leaves
    // the brackets out. A pair with neither text nor time reads "Last contact no shared moment
    // yet".
    if (!Trim(pair.LastMoment).empty())
        return pair.LastMoment +
               (pair.LastImpact == 0 ? "" : Fill(" ({0}{1})", pair.LastImpact > 0 ? "+" : "", pair.LastImpact));
    return "Last contact " + (pair.LastInteractionUnix > 0 ? ColonyChronicleSystem::DateLabel(pair.LastInteractionUnix)
                                                           : "no shared moment yet");
}

std::string BondHeadline(const ResidentRelationshipOverview& pair)
{
    using Relationships = ResidentRelationshipSystem;
    // Tension takes away from teamwork: a bond of 80 with a tension of 20 is rated like 80 - 14 =
    // 66. The part about teamwork is left out when the bonus is not above zero.
    const int teamwork = Relationships::TeamworkBonusPercent(pair.Bond - 0.7f * pair.Tension);
    return ToUpper(pair.FirstName) + " + " + ToUpper(pair.SecondName) +
           Fill("  -  {0} {1}%  -  TENSION {2}%  -  {3} {4}%",
                ToUpper(Relationships::StateName(pair.Bond, pair.Tension, pair.UnresolvedConflict)),
                static_cast<int>(std::floor(pair.Bond)), RoundToInt(pair.Tension), ToUpper(pair.CompatibilityLabel),
                pair.Compatibility) +
           (teamwork > 0 ? Fill("  -  TEAMWORK +{0}%", teamwork) : "");
}
}

// ---- The page

void HudChroniclePage::Build(Element& root)
{
    Element& card = CreateFrame(root);
    card.SetPaddings({26, 22, 26, 22});
    titleLabel = &HudCards::AddText(card, "COLONY CHRONICLE", 25, VantrethPalette::Cream, true, 31);
    titleLabel->SetSingleLine();
    // Leaves room for the mode button, which is placed absolutely and so does not push the title
    // aside. It reaches 156 + 190 = 346 in from the card's edge, or 320 past the padding of 26,
    // and 333 leaves a little air.
    titleLabel->SetMargin(Side::Right, 333);
    summary =
        &HudCards::AddText(card, "The memories that make this colony unique.", 14, HudColors::MutedText, false, 18, 13);
    AddCloseButton(card, "CLOSE", 120, 26, 20);
    modeButton = &card.Add(CreateButton("PERSONAL MEMORIES", 190, 44));
    modeButton->Caption().SetShrinksToFit();
    modeButton->SetAbsolute().SetRight(156).SetTop(20);
    modeButton->Clicked.Subscribe(hud, [this] { SwitchView(); });

    Element& entries = card.Add<Element>();
    // A slot takes 66 + 7 = 73, so six of them need 438 of this height. Nothing here scrolls, so
    // more slots need a taller box or lower entries.
    entries.SetHeight(447).SetMargin(Side::Top, 17).SetShrink(0);
    for (Entry& slot : slots)
    {
        slot.Box = &ApplyCardStyle(entries.Add<Element>());
        slot.Box->SetHeight(66).SetMargin(Side::Bottom, 7).SetPaddings({15, 10, 12, 7}).SetShrink(0);
        // The top slot stands out by its background; in the chronicle and the memories it holds
        // the newest entry.
        if (&slot == &slots.front()) slot.Box->SetBackground({0.09f, 0.17f, 0.135f, 1});
        slot.Headline = &HudCards::AddText(*slot.Box, "", 14, VantrethPalette::Cream, true, 21);
        slot.Detail = &HudCards::AddText(*slot.Box, "", 14, HudColors::MutedText, false, 24, 2);
    }
}

void HudChroniclePage::Open() { Show(HudClears::Nothing); }

void HudChroniclePage::OpenAt(HudChronicleView wanted)
{
    view = wanted;
    // Lets the bonds be written on the next refresh. Otherwise their wait of a second could still
    // be running, and the texts of the previous view would stay under the new one.
    nextBondsAt = 0;
    Open();
}

HudChronicleView HudChroniclePage::ShownView() const
{
    // Memories need a selected resident, and without one the colony's history stands in. The wish
    // itself stays in view, so the memories return as soon as someone is selected. Refresh relies
    // on this when it dereferences the selected settler.
    return view == HudChronicleView::Memories && !hud.SelectedSettler() ? HudChronicleView::Colony : view;
}

void HudChroniclePage::SwitchView()
{
    // Starts from what is on the screen, not from the stored wish. The wildlife, bonds and legacy
    // views all lead back to the colony's history first.
    OpenAt(ShownView() == HudChronicleView::Colony ? HudChronicleView::Memories : HudChronicleView::Colony);
}

void HudChroniclePage::Refresh()
{
    // The colony and legacy views use the chronicle without asking again, so this check has to
    // stay ahead of them.
    if (!hud.Game()->Chronicle || !hud.IsTimeForTexts()) return;

    const HudChronicleView shown = ShownView();
    const bool isColony = shown == HudChronicleView::Colony;
    SetTextIfChanged(modeButton, isColony ? "PERSONAL MEMORIES" : "COLONY HISTORY");
    // From the colony's history the button leads to the memories, which takes a selected resident;
    // from any other view the way back is open.
    SetButtonOpen(modeButton, !isColony || hud.SelectedSettler());

    switch (shown)
    {
    case HudChronicleView::Colony: return RefreshColonyChronicle();
    case HudChronicleView::Memories: return RefreshPersonalMemories(*hud.SelectedSettler());
    case HudChronicleView::Wildlife: return RefreshWildlifeFieldGuide();
    case HudChronicleView::Bonds: return RefreshSocialBonds();
    case HudChronicleView::Legacy: return RefreshColonyLegacy();
    }
}

void HudChroniclePage::SetHead(const std::string& title, const std::string& text)
{
    SetTextIfChanged(titleLabel, title);
    SetTextIfChanged(summary, text);
}

// The place is not checked, so callers must keep it below the number of slots. The box is switched
// on each time because a shorter view may have hidden it.
void HudChroniclePage::SetEntry(std::size_t place, const std::string& headline, const std::string& detail)
{
    SetDisplay(slots[place].Box, true);
    SetTextIfChanged(slots[place].Headline, headline);
    SetTextIfChanged(slots[place].Detail, detail);
}

// Called with the number of entries written, which is also the first unused place. With all slots
// in use the loop does nothing.
void HudChroniclePage::HideEntriesFrom(std::size_t place)
{
    for (; place < slots.size(); ++place) SetDisplay(slots[place].Box, false);
}

// ---- The views

void HudChroniclePage::RefreshColonyChronicle()
{
    const auto& entries = hud.Game()->Chronicle->Entries();
    // The head counts all entries, not only those that fit below. The form in the braces follows
    // the number: 1 gives "memory", 3 gives "memories".
    SetHead("COLONY CHRONICLE",
            Fill("{0} recorded memor{0:y|ies}  -  newest first  -  family, building, exploration, trade, "
                 "and frontier moments",
                 entries.size()));
    const std::size_t count = std::min(entries.size(), slots.size());
    for (std::size_t i = 0; i < count; ++i)
    {
        // New entries stand at the end of the list, so it is read backwards: of 10 entries, place
        // 0 shows index 9 and place 2 shows index 7. As i stays below the size, the unsigned
        // subtraction cannot wrap round.
        const ChronicleEntrySaveData& entry = entries[entries.size() - 1 - i];
        SetEntry(i,
                 ColonyChronicleSystem::CategoryName(entry.Category) + "  -  " +
                     ColonyChronicleSystem::DateLabel(entry.Unix) + "  -  " + entry.Title,
                 entry.Detail);
    }
    HideEntriesFrom(count);
}

void HudChroniclePage::RefreshPersonalMemories(const SettlerAgent& resident)
{
    const auto& memories = resident.Memories();
    SetHead(ToUpper(resident.DisplayName()) + "'S MEMORIES",
            Fill("{0} remembered moment{0:|s}  -  newest first  -  mood {1} {2}%  -  {3}", memories.size(),
                 ToLower(resident.MoodName()), RoundToInt(resident.MoodScore()), resident.MoodReasonSummary()));
    // An explanation takes the first slot, since an empty list would leave the page blank. The
    // remaining slots must still be hidden, as another resident may have filled them.
    if (memories.empty())
    {
        SetEntry(0, "A BLANK PAGE",
                 "Talk, share meals, give favorite food, recover, explore, and grow together to create personal "
                 "memories.");
        return HideEntriesFrom(1);
    }
    const std::size_t count = std::min(memories.size(), slots.size());
    for (std::size_t i = 0; i < count; ++i)
    {
        // Newest first, by the same backward count as in the colony's chronicle.
        const ResidentMemorySaveData& memory = memories[memories.size() - 1 - i];
        SetEntry(i,
                 ColonyChronicleSystem::DateLabel(memory.Unix) + MemoryKind(memory.MoodImpact) + "  -  " +
                     ToUpper(memory.Title),
                 memory.Detail);
    }
    HideEntriesFrom(count);
}

void HudChroniclePage::RefreshWildlifeFieldGuide()
{
    const VantrethGame& game = *hud.Game();
    const WildlifeSystem* wildlife = game.Wildlife;
    SetHead("WILDLIFE FIELD GUIDE", Fill("{0} animal{0:|s} hunted  -  {1} predator{1:|s} defeated  -  {2} fresh "
                                         "carcass{2:|es}  -  kills must be field "
                                         "dressed and carried home",
                                         game.WildlifeDefeatedLifetime, game.HostileWildlifeDefeatedLifetime,
                                         wildlife ? wildlife->FreshCarcassCount() : 0));
    std::size_t place = 0;
    for (const Species& species : FieldGuide)
    {
        const int nearby = wildlife ? wildlife->Count(species.Kind) : 0;
        // Every animal but the tiger is known from the start. One defeated, one nearby or a land
        // radius of 10 and more reveals the tiger. This is decided anew each time, so with none
        // defeated and a small radius it becomes a rumour again when the last one nearby is gone.
        const bool isKnown = species.Kind != WildlifeKind::Tiger || game.TigersDefeatedLifetime > 0 || nearby > 0 ||
                             (game.World && game.World->UnlockRadius() > TigerCountryRadius);
        if (isKnown)
            SetEntry(place++,
                     Fill("{0}  -  {1}  -  NEARBY {2}  -  HUNTED {3}", species.Name, species.Title, nearby,
                          game.*species.Hunted),
                     species.Description);
        else
            SetEntry(place++, "UNKNOWN PREDATOR  -  TRACKS BEYOND THE BORDER",
                     "Secure the frontier carefully. Armed hunters and defenses are advised.");
    }
    HideEntriesFrom(place);
}

void HudChroniclePage::RefreshSocialBonds()
{
    // Gathers the overview of all pairs at most once a second, by the unscaled clock. Until then
    // the slots keep what was written last, which is why OpenAt has to reset the time.
    if (Time::Unscaled() < nextBondsAt) return;
    nextBondsAt = Time::Unscaled() + SecondsBetweenBonds;

    const ResidentRelationshipSystem* relationships = hud.Game()->Relationships;
    // A list of its own, so the sorting below leaves the relationship system's order alone.
    // Without that system it is empty and the page shows the hint for new faces.
    auto pairs = relationships ? relationships->GetOverview() : std::vector<ResidentRelationshipOverview>();
    // Whoever wants to mend a quarrel must learn whose it is.
    std::ranges::stable_partition(pairs, &ResidentRelationshipOverview::UnresolvedConflict);
    // Written after the partition, which puts open quarrels first and otherwise keeps the given
    // order: A, B, C, D with quarrels in B and D become B, D, A, C. Pairs beyond the last slot are
    // counted here but not shown.
    SetHead("COLONY SOCIAL BONDS",
            Fill("{0} resident{0:|s}  -  {1} active bond{1:|s}  -  {2} unresolved conflict{2:|s}  -  {3} favors, "
                 "disagreements, amends, rescues, and celebrations",
                 hud.Game()->Settlers().size(), pairs.size(), relationships ? relationships->ActiveConflictCount() : 0,
                 relationships ? relationships->StoryMomentCount() : 0));
    if (pairs.empty())
    {
        SetEntry(0, "NEW FACES",
                 "Ask residents to talk or share meals. Their strongest bonds and shared history will appear here.");
        return HideEntriesFrom(1);
    }
    const std::size_t count = std::min(pairs.size(), slots.size());
    for (std::size_t i = 0; i < count; ++i)
    {
        const ResidentRelationshipOverview& pair = pairs[i];
        SetEntry(i, BondHeadline(pair),
                 "LAST: " + LastContact(pair) +
                     Fill("  -  talks {0}, meals {1}, favors {2}, amends {3}, rescues {4}", pair.Conversations,
                          pair.SharedMeals, pair.Favors, pair.Apologies, pair.Rescues));
    }
    HideEntriesFrom(count);
}

// Fills the fixed places 0 to 5, so there must be at least six slots.
void HudChroniclePage::RefreshColonyLegacy()
{
    const VantrethGame& game = *hud.Game();
    const BuildingSystem* buildings = game.Buildings;
    const BeaconNetworkSystem* beacon = game.Beacon;
    const RaiderIncursionSystem* raiders = game.Raiders;
    const WorldGrid* world = game.World;
    RoofRoomSystem* rooms = game.RoofRooms;

    const int built = buildings ? buildings->CompletedBuildingCount() : 0;
    // The stage can be larger than the number of quests, so it is capped; the head would otherwise
    // claim more quests completed than there are, and the score would grow with it.
    const int quests = game.Quests ? std::min(game.Quests->Stage(), QuestSystem::TotalCount()) : 0;
    const int radius = world ? world->UnlockRadius() : 0;
    const std::size_t residents = game.Settlers().size();
    const std::size_t moments = game.Chronicle->Entries().size();
    // A colony of many years has large numbers.
    const std::int64_t score = std::int64_t{60} * (beacon ? beacon->BeaconLevel() : 0) + std::int64_t{18} * built +
                               6 * static_cast<std::int64_t>(moments) + std::int64_t{30} * quests +
                               100 * static_cast<std::int64_t>(residents) + std::int64_t{20} * radius +
                               std::int64_t{8} * game.HostileWildlifeDefeatedLifetime;

    // Beacon level 2, 10 buildings, 50 moments, 5 quests, 4 residents, a radius of 8 and 3
    // defeated predators give 120 + 180 + 300 + 150 + 400 + 160 + 24 = 1334. Each product is
    // widened before it is multiplied, not just the sum.
    SetHead("COLONY LEGACY", Fill("Legacy {0}  -  {1}/{2} story quests completed  -  a living record that updates from "
                                  "everything already achieved",
                                  score, quests, QuestSystem::TotalCount()));
    // Without a family system the stage reads as Bonding, the same as for a family at that stage.
    SetEntry(0, "PEOPLE & GENERATIONS",
             Fill("{0} resident{0:|s}  -  settler bond {1}%  -  family stage {2}  -  {3}", residents,
                  static_cast<int>(std::floor(game.FounderBond())),
                  FamilySystem::StageName(game.Family ? game.Family->Stage() : FamilyLifeStage::Bonding),
                  game.Residents->HousingSummary()));
    // In the last part noun and verb turn opposite ways: "1 defense needs repair", but "2 defenses
    // need repair".
    SetEntry(1, "SETTLEMENT",
             Fill("{0} placed structure{0:|s}  -  land radius {1}  -  {2} roof{2:|s} built / {3} planned  -  ", built,
                  radius, world ? world->RoofZoneIds().Count() : 0, world ? world->PendingRoofCount() : 0) +
                 Fill("{0} enclosed room{0:|s}  -  {1} defense{1:|s} need{1:s|} repair",
                      rooms ? rooms->EnclosedRoomCount() : 0, buildings ? buildings->DamagedDefenseCount() : 0));
    SetEntry(2, "WORK & PROVISIONING",
             Fill("{0} wood gathered  -  {1} stone gathered  -  {2} iron stored  -  {3} restorative break{3:|s}",
                  game.WoodGatheredLifetime, game.StoneGatheredLifetime,
                  game.Inventory ? game.Inventory->Get(ResourceKind::Iron) : 0, game.HappinessBreaksLifetime));
    SetEntry(3, "WILDLIFE & THE FRONTIER",
             Fill("{0} animal{0:|s} hunted  -  {1} threat{1:|s} defeated  -  predator defense {2}  -  condition {3}%",
                  game.WildlifeDefeatedLifetime, game.HostileWildlifeDefeatedLifetime,
                  buildings ? buildings->DefenseEffectivenessScore() : 0,
                  buildings ? RoundToInt(buildings->AverageDefenseCondition()) : 0));
    // A missing beacon system and a colony without a guild read the same. The order of the test
    // matters, as the guild can only be asked for once the beacon is known to exist.
    SetEntry(4, "BEACON SERVICE",
             beacon && beacon->HasGuild()
                 ? Fill("{0}  -  beacon level {1}  -  {2} aid call{2:|s} answered  -  {3} endeavour{3:|s} claimed",
                        beacon->GuildName(), beacon->BeaconLevel(), beacon->GuildAidContributions(),
                        beacon->GuildMobilizationsClaimed())
                 : "No guild founded yet  -  peaceful colony play remains fully available");
    // Without raiders the entry begins directly with the moments, so the first part brings its own
    // closing dash.
    SetEntry(5, "CONFLICT & MEMORY",
             (raiders ? Fill("Faction attacks {0}  -  repelled {1}  -  rescues {2}  -  ", raiders->EventsStarted(),
                             raiders->EventsRepelled(), raiders->Rescues())
                      : "") +
                 Fill("{0} moment{0:|s} preserved in the colony chronicle", moments));
}
}
