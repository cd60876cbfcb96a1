#include "game/frontier/raiders/RaiderIncursionSystem.h"
#include "game/frontier/wildlife/FrontierThreatSystem.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/society/ColonyEventSystem.h"
#include "game/society/ExpeditionSystem.h"
#include "game/society/family/FamilySystem.h"
#include "game/society/story/ColonyRequestSystem.h"
#include "game/society/story/QuestSystem.h"
#include "game/society/story/Quests.h"
#include "game/society/visitors/VisitorSystem.h"
#include "tests/game/hud/panels/PagePictures.h"
#include "tests/support/StillAnimals.h"

#include <algorithm>

// The pages of what the colony's story brings, and the button that leads to them.
namespace Vantreth
{
namespace
{
// Nothing happens on the trail.
void Quieten(VantrethSaveData& record, std::int64_t now)
{
    record.ActiveColonyEvent = -1;
    record.HasActiveVisitor = false;
    record.NextColonyEventUnix = record.NextVisitorUnix = now + 20'000;
    for (const auto& building : record.Buildings) building->Condition = 100;
}

TEST_F(PagePictures, Requests)
{
    OpenHud();
    LookAtPage(HudOverlay::Requests, "requests");
    Change(*Game->Requests, [](VantrethSaveData& record) {
        for (ColonyRequestSaveData& request : record.ColonyRequests) request.Claimed = true;
    });
    LookAtPage(HudOverlay::Requests, "requests-done");
}

TEST_F(PagePictures, Visitor)
{
    OpenHud();
    LookAtPage(HudOverlay::Visitor, "visitor-waiting");
    Change(*Game->Visitors, [](VantrethSaveData& record) {
        record.VisitorName = "Maximiliana Kowalk";
        record.VisitorTrust = 83;
    });
    LookAtPage(HudOverlay::Visitor, "visitor-ready");
    Change(*Game->Visitors, [this](VantrethSaveData& record) {
        record.HasActiveVisitor = false;
        record.NextVisitorUnix = Clock.UtcSeconds() + 20'000;
    });
    LookAtPage(HudOverlay::Visitor, "visitor-nobody");
}

TEST_F(PagePictures, Decision)
{
    OpenHud();
    const int count = static_cast<int>(ColonyEventSystem::Definitions().size());
    for (int i = 0; i < count; ++i)
    {
        Change(*Game->ColonyEvents, [i](VantrethSaveData& record) { record.ActiveColonyEvent = i; });
        LookAtPage(HudOverlay::ColonyEvent, "decision-" + std::to_string(i + 1));
    }
    for (int kind = 0; kind < ResourceKindCount; ++kind) SetStock(static_cast<ResourceKind>(kind), 0);
    LookAtPage(HudOverlay::ColonyEvent, "decision-refused");
}

TEST_F(PagePictures, Expedition)
{
    VantrethHud& hud = OpenHud();
    LookAtPage(HudOverlay::Expedition, "expedition-send");
    Resident(4).Record.Health = 30;
    hud.SelectSettler(&Resident(4), false);
    LookAtPage(HudOverlay::Expedition, "expedition-refused");
    Resident(4).Record.Health = 90;
    std::string message;
    ASSERT_TRUE(Game->Expeditions->TryStart(1, &Resident(4), message)) << message;
    LookAtPage(HudOverlay::Expedition, "expedition-underway");
    Clock.SkipUtc(40);
    Play(1);
    LookAtPage(HudOverlay::Expedition, "expedition-returned");
}

TEST_F(PagePictures, TasksThatWaitForTheChild)
{
    OpenHud();
    if (!Sees("OPTIONAL TASK")) Press("TASKS\n");
    for (int task = 0; task < std::ssize(Quests()); ++task)
    {
        if (Quests()[task].FamilyStage <= FamilyLifeStage::Expecting) continue;
        Change(*Game->Family, [&](VantrethSaveData& record) {
            record.FamilyStage = static_cast<FamilyLifeStage>(static_cast<int>(Quests()[task].FamilyStage) - 1);
            record.FamilyStageStartedUnix = Clock.UtcSeconds();
            record.FamilyNextStageUnix = Clock.UtcSeconds() + FamilySystem::DurationFor(record.FamilyStage) - 600;
        });
        Change(*Game->Quests, [&](VantrethSaveData& record) { record.QuestStage = task; });
        Play(1);
        EXPECT_TRUE(Sees("Next stage in")) << task;
        Look("task-" + std::to_string(task + 1));
    }
}

TEST_F(PagePictures, TasksForFoundersWithOtherCompany)
{
    // The longest names stand in it.
    for (const std::size_t founder : {0, 1})
        std::swap(Record.Settlers[founder]->DisplayName, Record.Settlers[4 + founder]->DisplayName);
    Record.Settlers[0]->SocialPartnerId = Record.Settlers[6]->Id;
    Record.FounderBond = 0;
    Record.FamilyStage = FamilyLifeStage::Bonding;
    OpenHud();
    if (!Sees("OPTIONAL TASK")) Press("TASKS\n");
    // With its guide, and without.
    for (const int task : {3, 20})
    {
        Change(*Game->Quests, [task](VantrethSaveData& record) { record.QuestStage = task; });
        EXPECT_TRUE(Sees("company, which doesn't count here.")) << task;
        Look("task-other-company-" + std::to_string(task + 1));
    }
}

// From the quietest news to the most urgent.
TEST_F(PagePictures, TrailWatch)
{
    Quieten(Record, Clock.UtcSeconds());
    VantrethHud& hud = OpenHud();
    const auto look = [&](const char* caption, const std::string& name) {
        Play(1);
        EXPECT_TRUE(Sees(caption)) << caption;
        Look("trail-" + name);
    };
    look("TRAIL WATCH\n", "quiet");
    std::string message;
    ASSERT_TRUE(Game->Expeditions->TryStart(2, &Resident(4), message)) << message;
    look("SCOUT EXPEDITION\n", "scouting");
    const auto& town = Game->Buildings->PlacedBuildings();
    (*std::ranges::find(town, BuildingKind::WoodenWall, &PlacedBuilding::Kind))->SetCondition(40);
    look("PERIMETER DAMAGED\n", "damaged");
    // Whoever has read of it finds the way to scouts again, until there is more.
    hud.Open(HudOverlay::Frontier);
    Play(0.5);
    hud.Close(HudOverlay::Frontier);
    look("SCOUT EXPEDITION\n", "damage-known");
    (*std::ranges::find_if(town, [](const PlacedBuilding* piece) {
        return piece->Kind() == BuildingKind::WoodenWall && piece->Condition() > 99;
    }))->SetCondition(40);
    look("PERIMETER DAMAGED\n", "damaged-again");
    const auto expectPredators = [this](int seconds) {
        Change(*Game->Threats,
               [&](VantrethSaveData& record) { record.FrontierNextIncursionUnix = Clock.UtcSeconds() + seconds; });
    };
    expectPredators(50);
    look("FRESH TRACKS\n", "tracks");
    expectPredators(9000);
    Change(*Game->Visitors, [this](VantrethSaveData& record) {
        record.HasActiveVisitor = true;
        record.VisitorName = "Maximiliana Kowalk";
        record.VisitorExpiresUnix = Clock.UtcSeconds() + 80'000;
    });
    look("SURVIVOR AT GATE\n", "visitor");
    Clock.SkipUtc(60);
    look("EXPEDITION RETURNED\n", "returned");
    Change(*Game->ColonyEvents, [](VantrethSaveData& record) { record.ActiveColonyEvent = 1; });
    look("COLONY DECISION\n", "decision");
    // During an attack the report would come first.
    ASSERT_TRUE(Game->Expeditions->TryClaim(message)) << message;
    PutAnimal(*Game, WildlifeKind::Tiger, Game->World->GetStandingPosition({36, 33}));
    look("FRONTIER ATTACK\n", "attack");
    RaiderSaveData raider;
    raider.Faction = RaiderFactionKind::IronDominion;
    raider.Health = 100;
    const Vector3 place = Game->World->GetStandingPosition({36, 34});
    raider.X = place.x;
    raider.Z = place.z;
    Game->Raiders->Spawn(raider);
    look(" ATTACK\n1 attacker remains", "raid");
    EXPECT_FALSE(hud.IsAnyPageOpen());
}
}
}
