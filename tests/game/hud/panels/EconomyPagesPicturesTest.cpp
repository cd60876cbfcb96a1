#include "game/economy/AgricultureSystem.h"
#include "game/economy/ColonyWelfareSystem.h"
#include "game/economy/CookingSystem.h"
#include "game/economy/ProductionSystem.h"
#include "game/economy/ResearchSystem.h"
#include "game/hud/shell/VantrethHud.h"
#include "tests/game/hud/panels/PagePictures.h"

// The pages from which the player runs the economy.
namespace Vantreth
{
namespace
{
using enum BuildingKind;

TEST_F(PagePictures, Store)
{
    OpenHud().Open(HudOverlay::Store);
    Look("store-settlers");
    Touch("RECRUIT");
    Touch("DAILY BEACON DROP");
    Look("store-owned");
    Touch("BOOSTS");
    Look("store-boosts");
    Touch("RESOURCES");
    Look("store-resources");
}

TEST_F(PagePictures, Research)
{
    const auto discover = [this](int completed, int active) {
        Record.ResearchCompletedMask = completed;
        Record.ActiveResearchProject = active;
    };
    discover(0b000111, -1);
    OpenHud();
    LookAtPage(HudOverlay::Research, "research-ready");
    End();

    discover(0b011111, 5);
    OpenHud();
    LookAtPage(HudOverlay::Research, "research-underway");
    End();

    discover(0b111111, -1);
    OpenHud();
    LookAtPage(HudOverlay::Research, "research-all");
    End();

    discover(0, -1);
    Remove(ResearchTable);
    OpenHud();
    LookAtPage(HudOverlay::Research, "research-no-table");
}

TEST_F(PagePictures, Workshop)
{
    OpenHud();
    LookAtPage(HudOverlay::Production, "workshop-full");
    End();
    Record.ActiveCraftRecipe = -1;
    Record.CraftQueue.clear();
    OpenHud();
    LookAtPage(HudOverlay::Production, "workshop-rich");

    BeginAnew();
    Build(Workshop, {30, 26});
    OpenHud();
    LookAtPage(HudOverlay::Production, "workshop-new");
}

TEST_F(PagePictures, Farm)
{
    OpenHud();
    LookAtPage(HudOverlay::Agriculture, "farm-many");
    BeginAnew();
    Build(BuildingKind::Farm, {30, 26});
    OpenHud();
    LookAtPage(HudOverlay::Agriculture, "farm-fallow");
}

TEST_F(PagePictures, Welfare)
{
    OpenHud();
    std::string message;
    const std::pair<float, const char*> moods[] = {{100, "inspired"}, {60, "steady"}, {10, "critical"}};
    for (int policy = 0; const auto& [need, name] : moods)
    {
        for (SettlerAgent* resident : Game->Settlers())
        {
            SettlerSaveData& r = resident->Record;
            r.Happiness = r.Health = r.Hunger = r.Thirst = r.Warmth = r.Trust = r.Comfort = r.SocialNeed = r.Safety =
                need;
        }
        Game->Welfare->TrySetPolicy(policy++, message);
        LookAtPage(HudOverlay::Welfare, std::string("welfare-") + name);
    }
}

TEST_F(PagePictures, Services)
{
    OpenHud();
    LookAtPage(HudOverlay::Services, "services-cooking");
    Change(*Game->Cooking, [](VantrethSaveData& record) {
        record.KitchenPreparedServings.assign(ColonyWelfareSystem::Menus().size(), 12);
        record.CookingPaused = true;
    });
    // Until the kitchen has recovered from the last supper.
    Clock.SkipUtc(200);
    Play(0.3);
    LookAtPage(HudOverlay::Services, "services-paused");

    BeginAnew();
    OpenHud();
    LookAtPage(HudOverlay::Services, "services-none");
}
}
}
