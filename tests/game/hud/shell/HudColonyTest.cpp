#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/draw/Display.h"
#include "engine/draw/Picture.h"
#include "engine/text/Font.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiDocument.h"
#include "engine/ui/VisibleText.h"
#include "game/camera/VantrethCameraController.h"
#include "game/economy/ResourceInventory.h"
#include "game/economy/ResourceKind.h"
#include "game/hud/shell/HudDisclosure.h"
#include "game/hud/shell/HudOverlay.h"
#include "game/hud/shell/HudVoices.h"
#include "game/save/VantrethSaveData.h"
#include "game/society/story/QuestSystem.h"
#include "tests/game/hud/shell/HudFixture.h"

namespace Vantreth
{
namespace
{
class HudColonyTest : public HudFixture
{
protected:
    static Element& Root() { return VantrethGame::Instance()->Hud->Object().Get<UiDocument>()->Root(); }
    static Label* Find(const std::string& text)
    {
        for (Label* label : Root().Labels())
            if (label->Text() == text) return label;
        return nullptr;
    }

    // Place and text of everything that can be read, but for the clock and for what people are about.
    static std::vector<std::string> Layout()
    {
        std::vector<std::string> lines;
        for (const VisibleText& text : VisibleTexts())
            if (text.Text.find("m ") == std::string::npos)
                lines.push_back(text.Text.substr(0, text.Text.find("  -  ")) + " " + std::to_string(text.Box.X) + " " +
                                std::to_string(text.Box.Y) + " " + std::to_string(text.Box.Width) + " " +
                                std::to_string(text.Box.Height));
        return lines;
    }
};

TEST_F(HudColonyTest, GoodsThatArriveLightUpTheirCounterAndAddUp)
{
    OpenHud();
    game->Inventory->Restore(10, 8, 12, 0, 0, 0, 18, 5);
    game->ReceiveGatheredResource(ResourceKind::Wood, 3, true);
    Play(1);
    const Label* wood = Find("WOOD  13  +3");
    ASSERT_TRUE(wood);
    EXPECT_GT(wood->OwnPaint().Background.A, 0.1f);

    game->ReceiveGatheredResource(ResourceKind::Wood, 2, true);
    Play(1.5);
    EXPECT_EQ(wood->Text(), "WOOD  15  +5");
    Play(0.5);
    EXPECT_EQ(wood->Text(), "WOOD  15");
    EXPECT_EQ(wood->OwnPaint().Background.A, 0);
}

TEST_F(HudColonyTest, HoweverMuchArrivesACounterKeepsItsEdgesFree)
{
    OpenHud();
    game->Inventory->Restore(987654, 123456, 98765, 12345, 45678, 9876, 654321, 234567);
    game->TryExpandTerritory();
    Display::Open(DisplayMode::Offscreen, 1280, 720);
    for (int kind = 0; kind < ResourceKindCount; ++kind)
        game->Hud->ShowResourceGain(static_cast<ResourceKind>(kind), 1125);
    Frames(3);
    const Picture picture = Display::Read();
    Display::Close();
    ASSERT_FALSE(picture.IsEmpty());

    int counters = 0;
    for (const Label* label : Root().Labels())
    {
        if (!label->IsVisible() || label->Text().find("+1125") == std::string::npos) continue;
        ++counters;
        const Rect box = label->DocumentBox();
        const auto isLight = [&](float x, int y) { return picture.At(static_cast<int>(x), y).B > 150; };
        int light = 0;
        for (int y = static_cast<int>(box.Y) + 4; y < box.Bottom() - 6; ++y)
            for (int i = 0; i < 4; ++i)
                light +=
                    isLight(box.X + static_cast<float>(i), y) + isLight(box.Right() - static_cast<float>(1 + i), y);
        EXPECT_EQ(light, 0) << label->Text();
    }
    EXPECT_EQ(counters, 6);
}

TEST_F(HudColonyTest, NewsOfTheSameMomentFollowEachOther)
{
    VantrethHud& hud = OpenHud();
    Teach(*game, Lesson::Over);
    hud.ShowAmbientUpdate("It rains.");
    hud.ShowAmbientUpdate("Ada is happy.");
    Frames();
    EXPECT_TRUE(Sees("It rains."));
    Play(3);
    EXPECT_TRUE(Sees("Ada is happy."));
}

TEST_F(HudColonyTest, EveryToastIsReadInFullAboveAnyPageAndTakesNoTaps)
{
    VantrethHud& hud = OpenHud();
    Tap("ACCOUNT");
    const std::string longest(400, 'm');
    std::string message;
    for (std::size_t i = 0; i < longest.size(); i += 8) message += longest.substr(i, 7) + " ";
    hud.ShowToast("Done.");
    Frames();
    const Rect low = Find("Done.")->Parent()->DocumentBox();
    EXPECT_EQ(low.Height, 42);

    hud.ShowToast(message);
    Frames();
    const Element& panel = *Find(message)->Parent();
    const Rect box = panel.DocumentBox(), text = Find(message)->DocumentBox();
    EXPECT_EQ(box.Bottom(), low.Bottom()) << "it grows upwards";
    EXPECT_GE(text.Y, box.Y + 10);
    EXPECT_LE(text.Bottom(), box.Bottom() - 10);
    EXPECT_EQ(Root().Children().back().get(), &panel);
    const Element* below = panel.Document()->Pick({box.X + 20, box.Y + 20});
    EXPECT_TRUE(below && below != &panel);
    EXPECT_EQ(panel.OwnPaint().Background.A, 1) << "nothing shines through";

    hud.ShowToast("  ");
    Play(7.8);
    EXPECT_TRUE(panel.IsVisible()) << "there is much to read";
    Play(0.4);
    EXPECT_FALSE(panel.IsVisible());
    EXPECT_EQ(Said(), (std::vector<std::string>{"Done.", message}));
}

TEST_F(HudColonyTest, NobodyTalksOverAWarning)
{
    VantrethHud& hud = OpenHud();
    hud.Find<HudVoices>()->ShowWarning("Your colony is not being saved.");
    hud.ShowToast("Ada planted grain.");
    Play(6);
    EXPECT_TRUE(Sees("Your colony is not being saved.\nAda planted grain."));
    hud.ShowToast("Ada planted roots.");
    Play(3);
    EXPECT_TRUE(Sees("Your colony is not being saved.\nAda planted roots."));
    hud.ShowToast("Ada planted herbs.");
    Frames();
    EXPECT_FALSE(Sees("Your colony is not being saved."));
}

TEST_F(HudColonyTest, WhatGoesOnEveryDayNeverCoversAnAnswer)
{
    VantrethHud& hud = OpenHud();
    hud.ShowToast("Needs 8 wood.");
    hud.ShowReport("Ada gathered 3 food.");
    Play(3.3);
    hud.ShowReport("Ada planted a field.");
    EXPECT_FALSE(hud.IsToastShown()) << "it gives way to whoever waits";
    hud.ShowToast("Done.");
    Play(3.3);
    hud.ShowReport("Ada drew water.");
    Play(7);
    hud.ShowReport("Ada cut wood.");
    EXPECT_EQ(Said(), (std::vector<std::string>{"Needs 8 wood.", "Ada planted a field.", "Done.", "Ada cut wood."}));

    Play(20);
    hud.ShowReport("Ada found a feather.");
    Play(0.5);
    EXPECT_TRUE(Sees("Ada found a feather."));
    hud.Open(HudOverlay::ResidentRoster);
    Play(0.5);
    EXPECT_FALSE(Sees("Ada found a feather."));
    Said();
    hud.ShowReport("Ada found a nest.");
    hud.ShowToast("Ada goes there.");
    EXPECT_EQ(Said(), std::vector<std::string>{"Ada goes there."}) << "a page is read in peace";
}

TEST_F(HudColonyTest, NamesFromAnywhereCanBeRead)
{
    OpenHud();
    EXPECT_EQ((FontAsset{"", &Root().ResolvedFont()}.AddCharacters("Zoë → Łucja’s · Иван 你好")), "");
}

TEST_F(HudColonyTest, TheColonyIsWarnedOfNightsInTheOpenOnceInAWhile)
{
    VantrethHud& hud = OpenHud();
    // Residents warn by themselves, too.
    game->Object().Child("Settlers")->SetActive(false);
    Play(76);
    const SettlerAgent* ada = game->Settlers().front();
    Said();
    EXPECT_TRUE(hud.TryShowUnhousedSleepToast(ada));
    EXPECT_EQ(Said(), std::vector<std::string>{"Ada needs a Shelter or protected bed before sleeping."});
    Play(74);
    EXPECT_FALSE(hud.TryShowUnhousedSleepToast(ada));
    Play(1.1);
    EXPECT_TRUE(hud.TryShowUnhousedSleepToast(ada));
}

TEST_F(HudColonyTest, TheInterfaceArrivesPieceByPiece)
{
    VantrethHud& hud = OpenHud();
    Teach(*game, Lesson::Welcome);
    SettlerAgent* ada = game->Settlers().front();
    Said();

    Frames();
    EXPECT_FALSE(Sees("STORAGE"));
    EXPECT_EQ(Find("WOOD  8")->Parent()->DocumentBox().Width, 414);
    hud.ShowAmbientUpdate("It rains.");
    EXPECT_TRUE(Said().empty()) << "news wait for the end of the lessons";
    hud.SelectSettler(ada);
    EXPECT_FALSE(hud.SelectedSettler()) << "nobody is selected before the welcome";

    Teach(*game, Lesson::Introduction);
    hud.SelectSettler(ada);
    EXPECT_EQ(hud.SelectedSettler(), ada);
    Frames();
    Teach(*game, Lesson::Storage);
    Frames();
    EXPECT_FALSE(hud.SelectedSettler()) << "the next lesson is about building";
    EXPECT_TRUE(Until([] { return Sees("STORAGE NEEDED"); }, 1));

    Teach(*game, Lesson::Over);
    hud.ShowAmbientUpdate("It rains.");
    Frames();
    EXPECT_TRUE(Sees("It rains."));
    EXPECT_FALSE(Sees("GOLD"));
}

TEST_F(HudColonyTest, WithTheWidestBarTheAccountButtonMovesOutOfItsWay)
{
    VantrethHud& hud = OpenHud();
    game->Inventory->Restore(900, 900, 900, 0, 0, 0, 18, 5);
    game->TryExpandTerritory();
    for (const int width : {1280, 1500})
    {
        SetScreen(width, 720);
        Frames();
        hud.ShowAmbientUpdate("It rains.");
        Frames();
        const Rect bar =
            Find("WOOD  " + std::to_string(game->Inventory->Get(ResourceKind::Wood)))->Parent()->DocumentBox();
        EXPECT_EQ(bar.Width, 937);
        const Rect account = Find("ACCOUNT\nONLINE")->Parent()->DocumentBox(),
                   news = Find("It rains.")->Parent()->DocumentBox();
        EXPECT_EQ(Intersection(bar, account).Width * Intersection(bar, account).Height, 0) << width;
        EXPECT_EQ(Intersection(news, account).Width * Intersection(news, account).Height, 0) << width;
        EXPECT_EQ(account.Y, width < 1405 ? 88 : 18);
    }
}

TEST_F(HudColonyTest, ATurnedScreenLooksAsIfThePlayHadBegunOnIt)
{
    OpenHud();
    SetScreen(2340, 1080, 96);
    Frames();
    const auto turned = Layout();
    SetScreen(720, 1280);
    Frames();
    const auto upright = Layout();
    EXPECT_NE(turned, upright);

    OpenHud();
    EXPECT_EQ(Layout(), upright);
    SetScreen(2340, 1080, 96);
    OpenHud();
    EXPECT_EQ(Layout(), turned);
}

TEST_F(HudColonyTest, AnOpenPageKeepsAllTouchesAndEndsOnlyByItsButton)
{
    VantrethHud& hud = OpenHud();
    EXPECT_TRUE(hud.IsPointerOverUi(100, 675)) << "the stock";
    EXPECT_FALSE(hud.IsPointerOverUi(640, 360)) << "the land";
    EXPECT_FALSE(hud.IsPointerOverUi(60, 560)) << "the place of a control that is not shown";

    Tap("ACCOUNT");
    EXPECT_TRUE(hud.IsPointerOverUi(640, 360));
    Tap({10, 400});
    EXPECT_TRUE(Sees("VANTRETH NETWORK"));
    const float yaw = game->CameraController->CaptureWorldFrame()->Yaw;
    HoldKey(Key::E, 0.5);
    EXPECT_EQ(game->CameraController->CaptureWorldFrame()->Yaw, yaw) << "the world behind it stands still";
    Tap("CLOSE");
    HoldKey(Key::E, 0.5);
    EXPECT_NE(game->CameraController->CaptureWorldFrame()->Yaw, yaw);
    EXPECT_FALSE(hud.IsPointerOverUi(640, 360));
}

TEST_F(HudColonyTest, TheLandBelowTheJournalIsTheWorlds)
{
    const VantrethHud& hud = OpenHud();
    VantrethSaveData record;
    // Late tasks have no guide.
    record.QuestStage = 20;
    game->Quests->Configure(*game, record);
    Tap("TASKS");
    Play(0.3);
    const Rect journal = hud.Find<HudDisclosure>()->Find(HudControl::QuestPanel)->DocumentBox();
    ASSERT_LT(journal.Height, 200);
    const float middle = journal.X + journal.Width / 2, foot = 720 - journal.Bottom();
    EXPECT_TRUE(hud.IsPointerOverUi(middle, foot + 3));
    EXPECT_FALSE(hud.IsPointerOverUi(middle, foot - 3));
}

TEST_F(HudColonyTest, TheInterfaceNeverBlinks)
{
    // Neither after a page was closed, nor in the colony's first seconds.
    OpenHud();
    Tap("ACCOUNT");
    Tap("CLOSE");
    for (int frame = 0; frame < 300; ++frame)
    {
        Frames(1);
        ASSERT_TRUE(Root().IsDisplayed()) << frame;
    }
}

TEST_F(HudColonyTest, NothingIsPaintedInEveryFrame)
{
    Display::Open(DisplayMode::Counting, 1280, 720);
    OpenHud();
    Teach(*game, Lesson::Over);
    VantrethSaveData record;
    record.QuestStage = QuestSystem::TotalCount();
    game->Quests->Configure(*game, record);
    Tap("TASKS");
    ASSERT_TRUE(Sees("All optional tasks complete"));
    Time::SetScale(0);
    const UiDocument& document = *game->Hud->Object().Get<UiDocument>();
    const auto expectRest = [&](const std::string& where) {
        Frames(30);
        const int paintings = document.PaintCount();
        Frames(30);
        // Clocks tick now and then.
        EXPECT_LT(document.PaintCount() - paintings, 15) << where;
    };
    for (const bool isUpright : {false, true})
    {
        SetScreen(isUpright ? 1080 : 2340, isUpright ? 2400 : 1080);
        expectRest(isUpright ? "upright" : "wide");
    }
    VantrethHud& hud = *game->Hud;
    hud.SelectSettler(game->Settlers().front());
    expectRest("a resident's card");
    for (int page = 0; page < static_cast<int>(HudOverlay::Count); ++page)
    {
        // Its cursor blinks.
        if (page == static_cast<int>(HudOverlay::NameEditor)) continue;
        hud.Open(static_cast<HudOverlay>(page));
        expectRest("page " + std::to_string(page));
        hud.Close(static_cast<HudOverlay>(page));
    }
    EXPECT_GT(document.PaintCount(), 0);
    Display::Close();
}
}
}
