#include "game/hud/shell/HudPage.h"
#include "engine/core/SceneObject.h"
#include "engine/input/Input.h"
#include "engine/ui/UiDocument.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/hud/shell/HudPageStack.h"
#include "game/online/VantrethOnlineSystem.h"
#include "game/residents/ColonyResidents.h"
#include "tests/game/hud/shell/HudFixture.h"

#include <csignal>

namespace Vantreth
{
namespace
{
// The smallest page: it counts what happens to it.
class FerryPage final : public HudPage
{
public:
    using HudPage::HudPage;

    void Build(Element& root) override
    {
        Element& card = CreateFrame(root);
        card.Add(HudWidgets::CreateLabel("FERRY", 25, VantrethPalette::Cream, true));
        AddCloseButton(card, "LEAVE", 120, 22, 18);
    }
    void Open() override
    {
        if (!IsMoored) return hud.ShowToast("The ferry is on the water.");
        Show(Clears);
    }
    void Refresh() override { ++Refreshes; }
    void Watch() override { ++Watches; }

    HudClears Clears = HudClears::Nothing;
    bool IsMoored = true;
    bool IsLocked = false;
    int Refreshes = 0;
    int Watches = 0;
    int Closings = 0;

private:
    bool MayClose() override { return !IsLocked; }
    void OnClosed() override { ++Closings; }
};

class HudPageTest : public HudFixture
{
protected:
    // It lives as long as the interface, which keeps it in mind.
    FerryPage& AddPage(HudOverlay kind)
    {
        VantrethHud& hud = *game->Hud;
        const auto page = std::make_shared<FerryPage>(hud, kind);
        page->Build(hud.Document()->Root());
        hud.Said.Subscribe(hud, [page](const std::string&) {});
        return *page;
    }
};

TEST_F(HudPageTest, APageClearsAwayWhatItSays)
{
    VantrethHud& hud = OpenHud();
    FerryPage& page = AddPage(HudOverlay::Trade);
    auto& buildings = SceneObject::Create("Buildings", &game->Object()).Add<BuildingSystem>();
    game->Buildings = &buildings;
    auto& building = SceneObject::Create("Farm", &game->Object()).Add<PlacedBuilding>();
    std::string message;
    ASSERT_TRUE(game->Residents->RecruitVisitor(1, "Mira", 5, 50, {0, 0, 0}, message)) << message;
    SettlerAgent* mira = game->Settlers().back();

    const struct
    {
        HudClears Clears;
        bool KeepsPlacement;
        bool KeepsBuilding;
        bool KeepsResident;
    } cases[] = {{HudClears::Nothing, true, true, true},
                 {HudClears::Placement, false, true, true},
                 {HudClears::Building, true, false, true},
                 {HudClears::PlacementAndBuilding, false, false, true},
                 {HudClears::Everything, false, false, false}};
    for (const auto& now : cases)
    {
        page.Clears = now.Clears;
        buildings.Cancel();
        hud.SelectSettler(mira);
        buildings.Select(BuildingKind::Farm);
        hud.Open(HudOverlay::Trade);
        EXPECT_EQ(buildings.SelectedBuilding().has_value(), now.KeepsPlacement);
        EXPECT_EQ(hud.SelectedSettler() != nullptr, now.KeepsResident);
        page.Hide();

        hud.SelectBuilding(&building);
        hud.Open(HudOverlay::Trade);
        EXPECT_EQ(hud.SelectedBuilding() != nullptr, now.KeepsBuilding);
        page.Hide();
    }
}

TEST_F(HudPageTest, APageOpensRefreshesAndCloses)
{
    VantrethHud& hud = OpenHud();
    FerryPage& page = AddPage(HudOverlay::Trade);
    page.IsMoored = false;
    hud.OpenTradeCaravan();
    EXPECT_FALSE(hud.IsOpen(HudOverlay::Trade));
    Frames();
    EXPECT_TRUE(Sees("The ferry is on the water."));
    page.Update();
    EXPECT_EQ(page.Watches, 1);
    EXPECT_EQ(page.Refreshes, 0) << "nobody sees it";
    hud.Close(HudOverlay::Trade);

    page.IsMoored = true;
    hud.OpenTradeCaravan();
    EXPECT_EQ(page.Refreshes, 1) << "its first frame shows what holds now";
    Frames();
    Tap("LEAVE");
    EXPECT_FALSE(hud.IsAnyPageOpen());
    EXPECT_EQ(page.Closings, 1);

    hud.OpenTradeCaravan();
    page.Hide();
    EXPECT_EQ(page.Closings, 2);

    hud.OpenTradeCaravan();
    page.IsLocked = true;
    page.Close();
    page.Hide();
    EXPECT_TRUE(page.IsOpen());
}

TEST_F(HudPageTest, TheGateLiesInFrontOfEveryPageAndTheToastAboveAll)
{
    VantrethHud& hud = OpenHud();
    FerryPage& early = AddPage(HudOverlay::Trade);
    FerryPage& late = AddPage(HudOverlay::Stockpile);
    const auto front = [&] { return hud.Document()->Root().Children().back().get(); };
    late.Open();
    early.Open();
    EXPECT_EQ(front(), &early.Layer()) << "the last one opened";

    service.End(SIGTERM);
    Until([&] { return client->RequiresAccountGate(); });
    const Element* gate = &hud.Find<HudPageStack>()->Find(HudOverlay::Online)->Layer();
    EXPECT_EQ(front(), gate);
    late.Open();
    EXPECT_EQ(front(), gate);
    hud.Close(HudOverlay::Online);
    EXPECT_TRUE(hud.IsOpen(HudOverlay::Online));

    EXPECT_TRUE(hud.IsToastShown());
    early.Open();
    EXPECT_NE(front(), gate);
    Frames();
    EXPECT_TRUE(Sees("A Vantreth account is required before entering the colony."));
    EXPECT_EQ(hud.Document()->Root().Children().end()[-2].get(), gate);
    Play(4);
    EXPECT_FALSE(hud.IsToastShown());
}

TEST_F(HudPageTest, TextsOfOthersAreAskedForNowAndThenAndAtOnceAfterATap)
{
    VantrethHud& hud = OpenHud();
    int asked = 0;
    for (int frame = 0; frame < 60; ++frame)
    {
        Frames(1);
        asked += hud.IsTimeForTexts();
    }
    EXPECT_GE(asked, 8);
    EXPECT_LE(asked, 11);

    const auto rest = [&] {
        while (!hud.IsTimeForTexts()) Frames(1);
        Frames(1);
        EXPECT_FALSE(hud.IsTimeForTexts());
    };
    rest();
    InputEvent tap;
    tap.Finger = 1;
    tap.Position = {640, 360};
    tap.Kind = InputKind::Press;
    Input::Feed(tap);
    tap.Kind = InputKind::Release;
    Input::Feed(tap);
    Frames();
    EXPECT_TRUE(hud.IsTimeForTexts()) << "what a button has done";
    Frames(1);
    EXPECT_TRUE(hud.IsTimeForTexts()) << "what the colony has done";
    rest();
    hud.SelectSettler(nullptr);
    EXPECT_TRUE(hud.IsTimeForTexts());
}
}
}
