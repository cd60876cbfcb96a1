/*
 * Turns two tables, one of categories and one of cards, into a page of building choices that grows
 * with the story stage. Build lays out the frame once, with empty places for texts and cards.
 * ShowCategory then fills them, whether the page opens, a tab is tapped, the page changes its
 * shape or the shown category turns out to be locked. The category on show is remembered between
 * openings and is checked against the stage again before use. A tap on a card ends in Choose,
 * which closes the page and hands the kind to the build dock.
 */
#include "game/hud/panels/HudBuildMenu.h"

#include "engine/text/EnumNames.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "engine/ui/ScrollView.h"
#include "game/buildings/BuildingSystem.h"
#include "game/hud/shell/HudBuildDock.h"
#include "game/hud/shell/HudStages.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/input/ContextualOrderPulse.h"
#include "game/root/VantrethGame.h"

#include <algorithm>

namespace Vantreth
{
using namespace HudWidgets;

namespace
{
using enum BuildingCategory;

constexpr const char* PlacingTip = "The colored preview shows the exact footprint. Trees and stone beneath it clear "
                                   "automatically; free residents deliver materials and build.";

// A row's position is its category's enum value: Build casts the index of a tab to
// BuildingCategory, and CountRows takes the category from the row's distance to the start. A new
// category needs its row in the same place as in the enum, and one more tab in the header's array.
struct CategoryRow
{
    const char* Tab;
    const char* Title;
    const char* Subtitle;
    const char* Tip;
    // The edge of its cards.
    Color Accent;
    int FromStage;
};
constexpr CategoryRow Categories[] = {
    {"RESOURCES", "RESOURCE SITES",
     "Gathering and production sites. Residents must deliver the reserved supplies and finish construction.",
     PlacingTip, Hex("75A58A"), HudStages::ResourceBuildingsUnlockStage},
    {"BUILDINGS", "COLONY BUILDINGS",
     "Homes, storage, and industry. Each placement begins as a visible construction plan.", PlacingTip,
     VantrethPalette::Gold, 0},
    {"DEFENSES", "COLONY DEFENSES",
     "Walls, towers, and traps. Defenses only protect the colony after builders finish them.",
     "Place walls, towers, and traps on dry land. The preview uses real footprints, so defenses can sit close without "
     "overlapping.",
     Hex("A95B50"), 11},
};

// Cards appear in the order of these rows within their category. A card waits for its own stage
// and for that of its category, so the wall, with stage 0, is first seen when the defenses open at
// 11.
struct CardRow
{
    BuildingKind Kind;
    BuildingCategory Category;
    int FromStage;
    const char* Description;
};
constexpr CardRow Cards[] = {
    {BuildingKind::Well, Resources, 0, "Water Duty residents draw buckets and carry them to storage."},
    {BuildingKind::Farm, Resources, 8, "Produces food every harvest cycle."},
    {BuildingKind::LumberCamp, Resources, 17, "Wood Duty residents work shifts and carry timber to storage."},
    {BuildingKind::Quarry, Resources, 17, "Stone Duty residents cut and deliver quarry stone."},

    {BuildingKind::Shelter, Buildings, 4, "2 protected beds for residents at night."},
    {BuildingKind::Stockpile, Buildings, 0, "Stores supplies; upgrade it through 5 capacity levels."},
    {BuildingKind::Bedroll, Buildings, HudStages::BasicFurnitureUnlockStage,
     "Needs a roof: place it within two tiles of a Shelter, Stockpile, or wall."},
    {BuildingKind::DiningTable, Buildings, HudStages::BasicFurnitureUnlockStage,
     "Adds comfort to meals. Needs a roof: place it within two tiles of a Shelter, Stockpile, or wall."},
    {BuildingKind::Hearth, Buildings, HudStages::HearthBuildingUnlockStage,
     "Burns firewood so cold residents can recover."},
    {BuildingKind::Workshop, Buildings, 15, "Foundation for crafting and repairs."},
    {BuildingKind::ResearchTable, Buildings, 15, "Residents turn Insight into permanent discoveries here."},
    {BuildingKind::Kitchen, Buildings, 26, "Prepared meals, morale, and communal suppers."},
    {BuildingKind::Clinic, Buildings, 26, "Treats wounds and improves recovery."},
    {BuildingKind::ClanTownHall, Buildings, 26, "Unlocks clan creation, chat, and cooperative goals."},

    {BuildingKind::WoodenWall, Defenses, 0, "Basic barrier against attackers."},
    {BuildingKind::WoodenGate, Defenses, 0, "Snaps into walls; opens only for residents and friendly visitors."},
    {BuildingKind::GuardTower, Defenses, 14, "Strikes predators that come near."},
    {BuildingKind::SpikeTrap, Defenses, 14, "Damages predators crossing the tile."},
};
// Only the counts are compared, so each kind must stand in the table exactly once.
static_assert(std::size(Cards) == BuildingKindCount, "Every kind has a card.");

constexpr float CardWidth = 270;
constexpr float CardHeight = 338;
// With a fourth card its edge looks in, so that the player sees that there are more.
constexpr float CardGap = 12;

// What is open to the colony in place of a locked category.
BuildingCategory OpenCategory(BuildingCategory category, int storyStage)
{
    // Defenses wanted at stage 3 give Buildings, which are open from stage 0; wanted at stage 7
    // they give Resources.
    if (HudBuildMenu::IsUnlocked(category, storyStage)) return category;
    return storyStage < 5 ? Buildings : Resources;
}

std::string CostText(BuildingKind kind)
{
    int wood = 0, stone = 0;
    BuildingSystem::GetCost(kind, wood, stone);
    // A kind without stone gets the short form, so that no card reads "0 STONE".
    return stone > 0 ? Fill("{0} WOOD • {1} STONE", wood, stone) : Fill("{0} WOOD", wood);
}
}

// The stage itself already counts: defenses are locked at 10 and open at 11.
bool HudBuildMenu::IsUnlocked(BuildingCategory category, int storyStage)
{
    return storyStage >= RowOf(Categories, category).FromStage;
}

// Does not ask whether the category is open; ShowCategory sees to that before it calls. At stage
// 14 Defenses gives all four of its kinds, at stage 11 only the wall and the gate.
std::vector<BuildingKind> HudBuildMenu::Offers(BuildingCategory category, int storyStage)
{
    std::vector<BuildingKind> kinds;
    for (const CardRow& row : Cards)
        if (row.Category == category && storyStage >= row.FromStage) kinds.push_back(row.Kind);
    return kinds;
}

// ---- Building

void HudBuildMenu::Build(Element& root)
{
    Element& card = CreateFrame(root);
    card.SetPaddings({30, 24, 30, 20});
    const auto addText = [&](float size, const Color& color, bool isBold, float height, float gap) {
        Label& label = card.Add(CreateLabel("", size, color, isBold));
        label.SetShrinksToFit();
        label.SetHeight(height).SetMargin(Side::Top, gap).SetClips();
        return &label;
    };
    title = addText(26, VantrethPalette::Cream, true, 34, 0);
    // The margin on the right keeps title and subtitle clear of the close button, which is added
    // last.
    title->SetSingleLine().SetMargin(Side::Right, 140);
    subtitle = addText(16, VantrethPalette::Cream, false, 44, 7);
    subtitle->SetMargin(Side::Right, 140);

    Element& row = card.Add<Element>();
    row.SetRow().SetHeight(44).SetMargin(Side::Top, 15).SetShrink(0);
    for (std::size_t i = 0; i < tabs.size(); ++i)
    {
        tabs[i] = &row.Add(CreateButton(Categories[i].Tab, 170, 44));
        tabs[i]->SetMargin(Side::Right, 10);
        // The index is captured by value, since the loop is long over when the tap comes.
        tabs[i]->Clicked.Subscribe(hud, [this, i] { ShowCategory(static_cast<BuildingCategory>(i)); });
    }

    frame = &card.Add<Element>();
    frame->SetName("BuildingOptionsFrame").SetMargin(Side::Top, 14).SetPaddings(8).SetShrink(0);
    frame->SetBackground({0.025f, 0.055f, 0.045f, 0.72f}).SetClips();
    frame->SetBorders(2).SetBorderColors({0.39f, 0.59f, 0.49f, 0.92f}).SetCornerRadius(9);
    cards = &frame->Add<ScrollView>(ScrollView::Axis::Across);
    cards->SetName("BuildingOptionsScroll").SetGrow(1).SetClips();
    cards->Content().SetRow();

    tip = addText(14, HudColors::MutedText, false, 36, 14);
    AddCloseButton(card, "CLOSE", 120, 30, 20);
    // Decides where a colony begins that has not opened the page yet.
    shown = OpenCategory(Resources, hud.StoryStage());
}

// Columns and card widths depend on whether the page is narrow, so they are made anew. A closed
// page can wait, because opening it runs ShowCategory anyway.
void HudBuildMenu::Reshape()
{
    if (IsOpen()) ShowCategory(shown);
}

void HudBuildMenu::AddCard(Element& column, BuildingKind kind, float cardWidth)
{
    // The result is used without a check for the end, so the kind must have a row in Cards. Kinds
    // from Offers do, as they are read from that table.
    const CardRow& row = *std::ranges::find(Cards, kind, &CardRow::Kind);
    StableButton& card = column.Add(CreateButton("", cardWidth, CardHeight));
    card.SetMargin(Side::Bottom, CardGap).SetPaddings({18, 20, 18, 16});
    card.SetAccentEdge(Side::Top, 8, RowOf(Categories, row.Category).Accent);
    card.Clicked.Subscribe(hud, [this, kind] { Choose(kind); });

    // The kind that is being placed while the page is open.
    const bool isChosen = hud.Game()->Buildings && hud.Game()->Buildings->SelectedBuilding() == kind;
    // A gold card needs dark texts, which is why addText below drops the colour it is given for a
    // chosen kind.
    if (isChosen) SetButtonColors(&card, VantrethPalette::Gold, VantrethPalette::Ink);
    const auto addText = [&](std::string_view text, float size, const Color& color, bool isBold, float height,
                             TextAlignment alignment) {
        Label& label = card.Add(CreateLabel(text, size, isChosen ? VantrethPalette::Ink : color, isBold));
        label.SetShrinksToFit();
        label.SetHeight(height).SetTextAlignment(alignment).SetClips();
    };
    using enum TextAlignment;
    // The heights share a fixed card: 54 + 15 for the divider with its margins + 163 + 18 + 32
    // make 282, and the paddings of 36 bring it to 318 of 338. A line that grows must take its
    // room from another.
    addText(ToUpper(BuildingSystem::DisplayName(kind)), 21, VantrethPalette::Cream, true, 54, MiddleCenter);
    Element& divider = card.Add<Element>();
    divider.SetHeight(1).SetMargin(Side::Top, 7).SetMargin(Side::Bottom, 7).SetShrink(0).SetPickable(false);
    divider.SetBackground(HudColors::ButtonEdgeColor);
    addText(row.Description, 18, VantrethPalette::Cream, false, 163, MiddleCenter);
    addText("REQUIRED MATERIALS", 14, HudColors::MutedText, true, 18, MiddleCenter);
    addText(CostText(kind), 18, VantrethPalette::Gold, true, 32, MiddleCenter);
}

// ---- Showing

void HudBuildMenu::Open() { OpenOn(shown); }

void HudBuildMenu::OpenOn(BuildingCategory category)
{
    // Filled before it is shown, so that the page does not appear with the cards of an earlier
    // stage.
    ShowCategory(category);
    Show(HudClears::Nothing);
}

void HudBuildMenu::ShowCategory(BuildingCategory category)
{
    const int stage = hud.StoryStage();
    // From here on use shown, not the parameter: a locked category has been replaced, and the
    // texts, tabs and cards must agree on the same one.
    shown = OpenCategory(category, stage);
    const CategoryRow& row = RowOf(Categories, shown);
    SetTextIfChanged(title, row.Title);
    SetTextIfChanged(subtitle, row.Subtitle);
    SetTextIfChanged(tip, row.Tip);
    for (std::size_t i = 0; i < tabs.size(); ++i) SetTabState(tabs[i], static_cast<BuildingCategory>(i) == shown);

    cards->Content().Clear();
    cards->SetScrollOffset(0);
    const std::size_t rows = CountRows(stage);
    // One row of cards gives 350 + 24 = 374, two give 724.
    frame->SetHeight(static_cast<float>(rows) * (CardHeight + CardGap) + 24);
    const std::vector<BuildingKind> offers = Offers(shown, stage);
    // On a narrow page two columns fill the frame.
    const bool isFilled = IsNarrow() && offers.size() <= 2 * rows;
    // Rounded up, so that the first column takes the odd card: 3 offers fill columns of 2 and 1.
    // Five offers on two rows are too many to fill the page, so they run on in columns of 2, 2 and
    // 1 and are scrolled. Without offers this can be 0, but then the loop that divides by it does
    // not run.
    const std::size_t perColumn = isFilled ? (offers.size() + 1) / 2 : rows;
    Element* column = nullptr;
    for (std::size_t i = 0; i < offers.size(); ++i)
    {
        if (i % perColumn == 0) column = &cards->Content().Add<Element>();
        // Set again for each card, so the last one in a column decides. Only the column with the
        // final offer ends without a gap.
        column->SetMargin(Side::Right, i + 1 < offers.size() ? CardGap : 0);
        AddCard(*column, offers[i], isFilled ? 317 : CardWidth);
    }
}

// The same for all categories, or the tabs would move from under the finger.
std::size_t HudBuildMenu::CountRows(int storyStage) const
{
    // Two cards fit side by side on a narrow page, so a category is long from the third on. One
    // long category gives all of them two rows: at stage 14 the four defenses do so for the
    // resources as well.
    const auto isLong = [&](const CategoryRow& row) {
        return Offers(static_cast<BuildingCategory>(&row - Categories), storyStage).size() > 2;
    };
    return IsNarrow() && std::ranges::any_of(Categories, isLong) ? 2 : 1;
}

// The cards are made anew only if the shown category is no longer open. Doing it on every call
// would throw the player's scrolling back to the start.
void HudBuildMenu::Refresh()
{
    const int stage = hud.StoryStage();
    for (std::size_t i = 0; i < tabs.size(); ++i)
        SetDisplay(tabs[i], IsUnlocked(static_cast<BuildingCategory>(i), stage));
    if (OpenCategory(shown, stage) != shown) ShowCategory(shown);
}

void HudBuildMenu::Choose(BuildingKind kind)
{
    ContextualOrderPulse::ClearGuide();
    // Closes before the placement begins, so that the page no longer covers the world in which the
    // building is placed.
    Close();
    hud.Find<HudBuildDock>()->BeginPlacement(kind);
}
}
