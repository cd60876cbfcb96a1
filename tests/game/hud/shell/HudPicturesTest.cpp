#include "engine/draw/Display.h"
#include "engine/draw/Picture.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiDocument.h"
#include "engine/ui/VisibleText.h"
#include "game/economy/ColonyLogisticsSystem.h"
#include "game/economy/ResourceInventory.h"
#include "game/economy/ResourceKind.h"
#include "game/hud/panels/HudBuildMenu.h"
#include "game/hud/shell/HudTimeControl.h"
#include "game/online/VantrethOnlineSystem.h"
#include "game/surface/VantrethAtmosphere.h"
#include "tests/game/hud/shell/HudFixture.h"
#include "tests/support/SmallTown.h"

#include <csignal>
#include <cstdlib>

// Every face of the interface at four sizes. Set VANTRETH_PICTURES to a folder to look at them.
namespace Vantreth
{
namespace
{
struct ScreenSize
{
    const char* Name;
    int Width;
    int Height;
    float Notch;
};
constexpr ScreenSize Sizes[] = {
    {"small", 1280, 720, 0}, {"phone", 2340, 1080, 96}, {"tablet", 2048, 1536, 0}, {"desktop", 1920, 1080, 0}};

constexpr const char* LongToast =
    "Tap anywhere on dry land to move it. The structure can clear a tree or stone at the exact spot, finds nearby "
    "ground for other blockers, never overlaps another build, and faces the settlement automatically.";

class HudPictures : public HudFixture
{
protected:
    // The colony opens although the account is not in order.
    void OpenUnready(const std::function<void()>& prepare = {})
    {
        PlayOn("phone");
        if (prepare) prepare();
        SmallColony::Boot(*game);
        Until([&] { return game->BootstrapComplete(); });
        Play(5);
    }

    void Look(const std::string& name, const std::function<void()>& before = {})
    {
        // Only here, since drawing takes its time.
        if (folder) Display::Open(DisplayMode::Offscreen, 1280, 720);
        for (const ScreenSize& size : Sizes)
        {
            SetScreen(size.Width, size.Height, size.Notch);
            Frames();
            if (before) before();
            Frames(12);
            CheckPlaces(size);
            if (folder) Display::Read().Save(std::string(folder) + "/" + name + "-" + size.Name + ".png");
        }
        if (folder) Display::Close();
    }

    // Nothing lies under the notch or leaves its panel, and every control fits a thumb.
    void CheckPlaces(const ScreenSize& size) const
    {
        const UiDocument& document = *game->Hud->Document();
        for (const VisibleText& text : VisibleTexts()) EXPECT_GE(text.Box.X, size.Notch) << text.Text;
        CheckTouches(document, document.Root());
        for (const Label* label : document.Root().Labels())
        {
            if (!label->IsVisible()) continue;
            const Rect box = label->DocumentBox();
            const Rect inside = Intersection(box, label->Parent()->DocumentBox());
            EXPECT_GE(std::min(inside.Width - box.Width, inside.Height - box.Height), -0.01f) << label->Text();
        }
    }

    // Each control answers to a touch as wide and high as a thumb, however small it is drawn.
    static void CheckTouches(const UiDocument& document, const Element& element)
    {
        if (!element.IsVisible()) return;
        for (const auto& child : element.Children()) CheckTouches(document, *child);

        const Rect box = element.DocumentBox();
        const Vector2 middle(box.X + box.Width / 2, box.Y + box.Height / 2);
        // One that lies behind a page answers to nothing.
        if (!element.IsControl() || ControlAt(document, middle) != &element) return;
        const auto reach = [&](const Vector2& way) {
            int steps = 0;
            while (steps < 44 && ControlAt(document, middle + way * (steps + 0.9f)) == &element) ++steps;
            return steps;
        };
        for (const Vector2& way : {Vector2(1, 0), Vector2(0, 1)})
            EXPECT_GE(reach(way) + reach(way * -1.0f), 40) << element.Name() << element.Tooltip() << " at " << middle.x
                                                           << ", " << middle.y << " along " << way.x << ", " << way.y;
    }

    static const Element* ControlAt(const UiDocument& document, const Vector2& point)
    {
        const Element* element = document.Pick(point);
        while (element && !element->IsControl()) element = element->Parent();
        return element;
    }

    const char* folder = std::getenv("VANTRETH_PICTURES");
};

TEST_F(HudPictures, Colony)
{
    VantrethHud& hud = OpenHud();
    const auto speak = [&] {
        for (int kind = 0; kind < ResourceKindCount; ++kind)
            hud.ShowResourceGain(static_cast<ResourceKind>(kind), 3 + kind);
        hud.ShowToast(LongToast);
    };
    Look("colony-young", speak);
    Until([&] { return game->Atmosphere->IsNight(); });
    Look("colony-night", [&] { hud.ShowToast("Łucja’s camp → 你好, Zoë · Иван"); });

    game->Inventory->Restore(12345, 4321, 987, 120, 64, 38, 250, 1450);
    game->TryExpandTerritory();
    Play(5);
    Look("colony-wide", [&] {
        speak();
        hud.ShowAmbientUpdate("Ada is happy about the first trees of the season, and so is Rowan, who planted them.");
    });
    game->Inventory->Restore(987654, 123456, 98765, 12345, 45678, 9876, 654321, 234567);
    Look("colony-rich", [&] {
        for (int kind = 0; kind < ResourceKindCount; ++kind) hud.ShowResourceGain(static_cast<ResourceKind>(kind), 125);
    });
}

TEST_F(HudPictures, SignedIn)
{
    const auto notice = [&](const char* severity, const char* title, const char* body) {
        tester.Post("/test/notice", {{"severity", severity}, {"title", title}, {"body", body}});
    };
    notice("maintenance", "Maintenance on Sunday", "The network rests from 02:00 to 03:00 UTC. Your colony waits.");
    notice("important", "Winter market", "New settlers arrive on every day of the festival.");
    notice("info", "Thank you", "Ten thousand colonies have seen their first spring.");
    OpenHud();
    Tap("ACCOUNT");
    Until([&] { return !client->IsBusy(); });
    Look("account-signed-in", [&] { game->Hud->ShowToast("Online account and cloud save are synchronized."); });

    service.End(SIGTERM);
    Until([&] { return client->RequiresAccountGate(); });
    Look("account-gate", [&] { game->Hud->Find<HudTimeControl>()->CycleSimulationSpeed(); });
}

// In play the colony never opens before the player has signed in; the page has a face for it all the same.
TEST_F(HudPictures, SignedOut)
{
    for (const bool hasProviders : {false, true})
    {
        tester.Post("/test/config", {{"google", hasProviders}, {"apple", hasProviders}});
        OpenUnready();
        EXPECT_TRUE(Sees("SIGN IN")) << "a gate that is closed from the start shows its page at once";
        Look(hasProviders ? "account-signed-out-providers" : "account-signed-out");
    }
}

TEST_F(HudPictures, Unverified)
{
    tester.Post("/test/config", {{"verifyEmail", true}});
    OpenUnready([&] { CreateAccount("ada"); });
    Look("account-unverified");
}

TEST_F(HudPictures, ColonyPages)
{
    VantrethHud& hud = OpenHud();
    Teach(*game, BeginnerTutorialSystem::CompleteStage);
    const auto build = [&](BuildingKind kind, int x, int z) -> PlacedBuilding& {
        return Build(*game->Buildings, kind, {x, z});
    };
    PlacedBuilding& stockpile = build(BuildingKind::Stockpile, 30, 26);
    for (int i = 0; i < 13; ++i) build(BuildingKind::Shelter, 26 + 2 * (i % 4), 30 + 2 * (i / 4));
    game->Logistics->OnBuildingLayoutChanged();
    Play(2);

    for (const auto& [category, name] : {std::pair(BuildingCategory::Resources, "resources"),
                                         {BuildingCategory::Buildings, "buildings"},
                                         {BuildingCategory::Defenses, "defenses"}})
    {
        hud.Find<HudBuildMenu>()->OpenOn(category);
        Look(std::string("build-") + name);
        hud.Close(HudOverlay::BuildingMenu);
    }
    game->Buildings->Select(BuildingKind::WoodenGate);
    hud.Find<HudBuildMenu>()->OpenOn(BuildingCategory::Defenses);
    Look("build-chosen");
    hud.Close(HudOverlay::BuildingMenu);

    hud.SelectSettler(game->Settlers().front());
    hud.Open(HudOverlay::Housing);
    Look("homes");
    hud.Close(HudOverlay::Housing);

    hud.SelectBuilding(&stockpile);
    hud.OpenStockpileManagement();
    Look("stockpile");
    game->Logistics->ToggleFilter(*stockpile.Data, ResourceKind::Stone);
    stockpile.Data->StockpileLevel = 3;
    Look("stockpile-locked");
}
}
}
