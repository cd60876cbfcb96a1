#include "engine/input/Input.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiDocument.h"
#include "game/camera/ResidentInspection.h"
#include "game/hud/shell/HudDisclosure.h"
#include "game/hud/shell/HudOverlay.h"
#include "game/hud/shell/HudPage.h"
#include "game/hud/shell/HudPageStack.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/society/ExpeditionSystem.h"
#include "game/society/story/BeginnerTutorialSystem.h"
#include "tests/support/FullColony.h"
#include "tests/support/SettledColony.h"

#include <cmath>
#include <gtest/gtest.h>

// What holds for all pages: what they clear away as they open, and what their buttons look like.
namespace Vantreth
{
namespace
{
struct AllPagesTest : testing::Test, SettledColony
{
    AllPagesTest()
    {
        Record.TutorialStage = BeginnerTutorialSystem::CompleteStage;
        // A decision waits.
        Record.ActiveColonyEvent = 1;
        Build(BuildingKind::Workshop, {24, 24});
        Build(BuildingKind::Farm, {28, 24});
        Build(BuildingKind::Shelter, {32, 24});
    }
};

TEST_F(AllPagesTest, EachPageClearsAwayOnlyWhatStandsInItsWay)
{
    using enum HudOverlay;
    Settle();
    Play(5);
    VantrethHud& hud = *Game->Hud;
    BuildingSystem& buildings = *Game->Buildings;
    const struct
    {
        HudOverlay Page;
        bool KeepsPlacement;
        bool KeepsBuilding;
        bool KeepsResident;
    } cases[] = {
        {Store, false, true, true},          {Requests, false, false, false},
        {Beacon, false, false, false},       {Trade, false, false, false},
        {GuildAid, true, true, true},        {Visitor, false, false, false},
        {Frontier, false, false, false},     {Research, false, false, false},
        {Production, true, false, true},     {Agriculture, true, false, true},
        {Family, false, true, true},         {Welfare, false, false, false},
        {Services, true, false, true},       {ColonyEvent, false, false, false},
        {Expedition, false, false, false},   {ResidentRoster, false, false, false},
        {ResidentPlanner, true, true, true}, {ResidentProfile, true, true, true},
        {NameEditor, true, true, true},      {Chronicle, true, true, true},
        {Settings, false, false, false},
    };
    for (const auto& now : cases)
    {
        SCOPED_TRACE(static_cast<int>(now.Page));
        buildings.Cancel();
        hud.SelectSettler(&Resident(1), false);
        buildings.Select(BuildingKind::Shelter);
        hud.Open(now.Page);
        EXPECT_TRUE(hud.IsOpen(now.Page));
        EXPECT_EQ(buildings.SelectedBuilding().has_value(), now.KeepsPlacement);
        EXPECT_EQ(hud.SelectedSettler() != nullptr, now.KeepsResident);
        hud.Close(now.Page);

        hud.SelectBuilding(&Building(0), false);
        hud.Open(now.Page);
        EXPECT_EQ(hud.SelectedBuilding() != nullptr, now.KeepsBuilding);
        hud.Close(now.Page);
    }
}

// There they are as high as their content.
TEST_F(AllPagesTest, EachPageFitsTheShortestPhonesHeldUpright)
{
    Record = FullColony(12345, Clock.UtcSeconds());
    Settle();
    Play(5);
    VantrethHud& hud = *Game->Hud;
    SetScreen(480, 800);
    Play(0.3);
    const Rect screen = hud.Document()->Root().DocumentBox();
    ASSERT_GT(screen.Height, screen.Width);
    for (int kind = 0; kind < static_cast<int>(HudOverlay::Count); ++kind)
    {
        const auto page = static_cast<HudOverlay>(kind);
        hud.SelectSettler(&Resident(0), false);
        hud.Open(page);
        Play(0.3);
        if (!hud.IsOpen(page)) continue;
        const Element& layer = hud.Find<HudPageStack>()->Find(page)->Layer();
        const Rect card = layer.Children().front()->DocumentBox();
        EXPECT_LT(screen.Width / layer.ResolvedZoom(), 900) << kind << ": its letters are tiny";
        EXPECT_GE(card.Y, screen.Y) << kind;
        EXPECT_LE(card.Bottom(), screen.Bottom()) << kind;
        EXPECT_GE(card.X, screen.X) << kind;
        EXPECT_LE(card.Right(), screen.Right()) << kind;
        hud.Close(page);
    }
    SetScreen(1280, 720);
}

TEST_F(AllPagesTest, ADoubleTapCountsOnce)
{
    Settle();
    Play(5);
    VantrethHud& hud = *Game->Hud;
    hud.Open(HudOverlay::Welfare);
    Play(0.3);
    // Behind this button lies a founder's name, which would lead away into a close-up.
    const Rect close = Find("CLOSE")->Control;
    const Point middle(close.X + close.Width / 2, close.Y + close.Height / 2);
    // Whoever goes on tapping still means the first tap.
    for (const double pause : {0.0, 0.2, 0.4, 0.4})
    {
        Tap(middle);
        Play(pause);
        EXPECT_FALSE(hud.IsAnyPageOpen());
        EXPECT_FALSE(hud.SelectedSettler());
    }
    Play(0.2);
    Tap(middle);
    EXPECT_TRUE(hud.SelectedSettler()) << "by now it is another tap";
}

// What lies below the first tap, or takes the place of its button, would cost a house, wood, or somebody's day.
TEST_F(AllPagesTest, ASlowDoubleTapStillCountsOnce)
{
    Build(BuildingKind::Stockpile, {28, 30});
    Record.Wood = Record.Stone = 200;
    Settle();
    Play(5);
    VantrethHud& hud = *Game->Hud;
    const BuildingSystem& town = *Game->Buildings;
    const auto tapTwice = [this](std::string_view caption) {
        Play(SecondsBetweenPresses);
        const Point button = FindControl(caption).value();
        for (int i = 0; i < 2; ++i)
        {
            Tap(button);
            Play(0.3);
        }
    };
    hud.SelectBuilding(&Building(2));
    tapTwice("DEMOLISH\n");
    EXPECT_TRUE(Sees("CONFIRM DEMOLISH"));
    tapTwice("MOVE\n");
    EXPECT_EQ(town.MovingBuilding(), &Building(2));
    tapTwice("MOVING SHELTER");
    EXPECT_FALSE(town.MovingBuilding());

    const int land = Game->World->UnlockRadius();
    hud.BeginAlertBuildingPlacement(BuildingKind::Shelter);
    tapTwice("PLACING SHELTER");
    EXPECT_FALSE(town.SelectedBuilding());
    EXPECT_EQ(Game->World->UnlockRadius(), land) << "it lies over SECURE LAND";

    hud.SelectBuilding(&Building(3));
    hud.Open(HudOverlay::Stockpile);
    tapTwice("UPGRADE TO LEVEL 2");
    EXPECT_EQ(Data(3).StockpileLevel, 2);
    hud.Close(HudOverlay::Stockpile);

    hud.OpenVisitor();
    tapTwice("SCOUT EXPEDITIONS");
    EXPECT_TRUE(hud.IsOpen(HudOverlay::Expedition));
    EXPECT_FALSE(Game->Expeditions->HasActiveExpedition());
}

TEST_F(AllPagesTest, EscapeDoesOneThingAtATime)
{
    Settle();
    Play(5);
    VantrethHud& hud = *Game->Hud;
    for (int kind = 0; kind < static_cast<int>(HudOverlay::Count); ++kind)
    {
        SCOPED_TRACE(kind);
        const auto page = static_cast<HudOverlay>(kind);
        hud.SelectSettler(&Resident(0), false);
        hud.Open(page);
        if (!hud.IsOpen(page)) continue;
        Play(0.3);
        Game->Buildings->Select(BuildingKind::Shelter);
        const bool isTyping = Input::IsTyping();
        PressKey(Key::Escape);
        EXPECT_EQ(hud.IsOpen(page), isTyping);
        if (isTyping) PressKey(Key::Escape);
        EXPECT_FALSE(hud.IsOpen(page));
        // From the name back to the profile.
        EXPECT_EQ(hud.IsAnyPageOpen(), isTyping);
        if (isTyping) PressKey(Key::Escape);
        EXPECT_FALSE(hud.IsAnyPageOpen());
        EXPECT_TRUE(Game->Buildings->SelectedBuilding());
        PressKey(Key::Escape);
        EXPECT_FALSE(Game->Buildings->SelectedBuilding());
    }
    hud.SelectSettler(&Resident(0), false);
    Game->Inspection->FocusCameraOn(&Resident(0));
    PressKey(Key::Escape);
    EXPECT_FALSE(hud.IsSelectedResidentInspectionActive());
    EXPECT_TRUE(hud.SelectedSettler());
    Tap(FindControl("TASKS\n").value());
    PressKey(Key::Escape);
    EXPECT_FALSE(hud.SelectedSettler());
    EXPECT_TRUE(Sees("OPTIONAL TASK"));
    PressKey(Key::Escape);
    EXPECT_FALSE(Sees("OPTIONAL TASK"));
}

// How bright a colour is to the eye, from 0 to 1.
float Luminance(const Color& color)
{
    const auto linear = [](float part) { return std::pow(part, 2.2f); };
    return 0.2126f * linear(color.R) + 0.7152f * linear(color.G) + 0.0722f * linear(color.B);
}

void JudgeButtons(const Element& element, const std::string& page)
{
    if (!element.IsDisplayed()) return;
    for (const auto& child : element.Children()) JudgeButtons(*child, page);
    const auto* button = dynamic_cast<const StableButton*>(&element);
    if (!button) return;

    const Color text = button->Caption().ResolvedTextColor();
    const float bright = Luminance(text), dark = Luminance(button->OwnPaint().Background);
    const float contrast = (std::max(bright, dark) + 0.05f) / (std::min(bright, dark) + 0.05f);
    EXPECT_GE(contrast, 4.5f) << page << ": " << button->Caption().Text();
    if (button->IsEnabledInHierarchy()) return;
    const std::string& caption = button->Caption().Text();
    EXPECT_NE(text, VantrethPalette::Cream) << page << ": " << caption << " cannot be pressed";
    // Only what is chosen already.
    const bool isChosen = caption == "ACTIVE POLICY" || caption.starts_with("PREFERRED");
    EXPECT_EQ(button->OwnPaint().Background == VantrethPalette::Gold, isChosen) << page << ": " << caption;
}

TEST_F(AllPagesTest, TheCardOfWhoeverHasNoHomeCanBeRead)
{
    std::erase_if(Record.Buildings, [](const auto& each) { return each->Kind == BuildingKind::Shelter; });
    Settle();
    Play(5);
    VantrethHud& hud = *Game->Hud;
    hud.SelectSettler(&Resident(0), false);
    Play(0.3);
    JudgeButtons(*hud.Find<HudDisclosure>()->Find(HudControl::ResidentPanel), "card");
}

TEST_F(AllPagesTest, EveryButtonCanBeReadAndShowsWhetherItCanBePressed)
{
    for (const bool isFull : {false, true})
    {
        if (isFull) Record = FullColony(12345, Clock.UtcSeconds());
        else
        {
            Record.Wood = Record.Stone = Record.Food = Record.Gold = 0;
            Record.CookingPaused = true;
        }
        Settle();
        Play(5);
        VantrethHud& hud = *Game->Hud;
        for (int kind = 0; kind < static_cast<int>(HudOverlay::Count); ++kind)
        {
            const auto page = static_cast<HudOverlay>(kind);
            hud.SelectSettler(&Resident(0), false);
            hud.Open(page);
            Play(0.3);
            if (hud.IsOpen(page))
                JudgeButtons(hud.Find<HudPageStack>()->Find(page)->Layer(),
                             (isFull ? "full colony, page " : "poor colony, page ") + std::to_string(kind));
            hud.Close(page);
        }
        End();
    }
}
}
}
