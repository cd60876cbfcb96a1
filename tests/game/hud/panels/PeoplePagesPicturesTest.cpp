#include "engine/text/Text.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/society/family/FamilySystem.h"
#include "tests/game/hud/panels/PagePictures.h"

// The pages about single residents and the founders' child.
namespace Vantreth
{
namespace
{
constexpr const char* LongestName = "Maximiliana Kowalk";

TEST_F(PagePictures, Roster)
{
    OpenHud();
    Resident(1).SetOnExpedition(true);
    LookAtPage(HudOverlay::ResidentRoster, "roster");
    Look("roster-end", [this] {
        Game->Hud->Open(HudOverlay::ResidentRoster);
        ScrollToEnd();
    });
    EXPECT_TRUE(Sees(ToUpper(Game->Settlers().back()->DisplayName())));
    BeginAnew();
    OpenHud();
    LookAtPage(HudOverlay::ResidentRoster, "roster-new");
}

TEST_F(PagePictures, ProfileAndRoutine)
{
    VantrethHud& hud = OpenHud();
    SettlerAgent& veteran = Resident(5);
    veteran.Record.SkillPoints = 3;
    veteran.Record.GuardianRank = 5;
    hud.SelectSettler(&veteran, false);
    LookAtPage(HudOverlay::ResidentProfile, "profile-veteran");
    // All four modes and priorities.
    for (int i = 0; i < 4; ++i)
        for (int taps = 0; taps < i; ++taps)
            veteran.CycleJobPriority(static_cast<ResidentJobKind>(i)), veteran.CycleScheduleBlock(i);
    hud.SelectSettler(&veteran, false);
    LookAtPage(HudOverlay::ResidentPlanner, "planner-veteran");

    BeginAnew();
    OpenHud().SelectSettler(&Resident(0), false);
    LookAtPage(HudOverlay::ResidentProfile, "profile-new");
    Game->Hud->SelectSettler(&Resident(0), false);
    LookAtPage(HudOverlay::ResidentPlanner, "planner-new");
}

TEST_F(PagePictures, NameEditor)
{
    VantrethHud& hud = OpenHud();
    hud.SelectSettler(&Resident(5), false);
    hud.Open(HudOverlay::NameEditor);
    Look("name-refused");
    Touch("CLEAR FIELD");
    Type(LongestName);
    Look("name-valid");
    hud.Close(HudOverlay::NameEditor);
}

TEST_F(PagePictures, Family)
{
    OpenHud().OpenFamily();
    const auto live = [this](FamilyLifeStage stage, bool isNamed, int pause = 0, int left = 3000) {
        Change(*Game->Family, [&](VantrethSaveData& record) {
            const std::int64_t now = Clock.UtcSeconds();
            record.FamilyStage = stage;
            record.FamilyStageStartedUnix = record.ChildLastNeedsUnix = now - 2000;
            record.FamilyNextStageUnix = now + left;
            record.ChildNextCareUnix = now + pause;
            record.ChildName = LongestName;
            record.ChildNameConfirmed = isNamed;
        });
    };
    live(FamilyLifeStage::Expecting, false);
    Look("family-before");
    live(FamilyLifeStage::Child, true);
    Look("family-care");
    live(FamilyLifeStage::Teen, true, 100);
    Look("family-pause");
    // Comes of age in this moment.
    live(FamilyLifeStage::Teen, true, 0, 0);
    EXPECT_EQ(Game->Family->Stage(), FamilyLifeStage::Adult);
    Look("family-grown");
    live(FamilyLifeStage::Baby, false);
    Look("name-newborn");
}
}
}
