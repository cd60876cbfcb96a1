#include "engine/core/Scene.h"
#include "engine/draw/Camera.h"
#include "engine/draw/LineRenderer.h"
#include "engine/draw/WorldText.h"
#include "engine/input/Input.h"
#include "engine/input/Screen.h"
#include "engine/pick/Collider.h"
#include "game/buildings/BuildingPlacementPreview.h"
#include "game/camera/ResidentInspection.h"
#include "game/camera/VantrethCameraController.h"
#include "game/frontier/raiders/RaiderAgent.h"
#include "game/frontier/raiders/RaiderIncursionSystem.h"
#include "game/frontier/wildlife/WildlifeAgent.h"
#include "game/frontier/wildlife/WildlifeSystem.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/input/WorldInputController.h"
#include "game/residents/GatherJobBoard.h"
#include "game/residents/SettlerState.h"
#include "game/society/story/Lesson.h"
#include "game/society/visitors/VisitorAgent.h"
#include "game/society/visitors/VisitorSystem.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/SmallColony.h"
#include "tests/support/StillAnimals.h"

#include <gtest/gtest.h>

#include <functional>

using namespace Vantreth;
using World = WorldInputController;

namespace
{
// The one tree and the one stone of the starter meadow stand at the same places in every world.
struct WorldInputTest : testing::Test, SmallColony
{
    ResourceNode& tree = *Game.World->GetTile({33, 30})->Resource();
    ResourceNode& stone = *Game.World->GetTile({27, 30})->Resource();

    Vector2 OnScreen(const Vector3& point, float height = 0) const { return ScreenOf(point + Vector3(0, height, 0)); }
    Vector2 OnScreen(const Component& thing, float height = 0) const
    {
        return OnScreen(thing.Object().Position(), height);
    }
    // He stands still.
    RaiderAgent& SendRaider(const Vector3& place)
    {
        Add<RaiderIncursionSystem>(Game.Raiders).Configure(Game, {});
        RaiderSaveData record;
        record.X = place.x;
        record.Z = place.z;
        RaiderAgent& raider = Game.Raiders->Spawn(record);
        raider.SetUpdating(false);
        return raider;
    }
    // The caption of the marker on screen, which then goes.
    static std::string Label()
    {
        const auto* marker = Scene::First<ContextualOrderPulse>();
        const auto texts = marker ? marker->Object().GetAll<WorldText>() : std::vector<WorldText*>();
        const std::string label = texts.empty() ? "" : texts[0]->Text;
        ContextualOrderPulse::ClearGuide();
        return label;
    }
    // What the resident was told to do since the last call.
    static std::string Told(SettlerAgent& resident)
    {
        return std::exchange(SettlerState::Of(resident).CurrentActivity, {}).Text;
    }
    SettlerAgent* Selected() const { return Game.Hud->SelectedSettler(); }
    CameraFrame WorldFrame() const { return *Game.CameraController->CaptureWorldFrame(); }
};
}

TEST_F(WorldInputTest, InTownTheSelectedGoToTheGroundBetweenHouses)
{
    SettlerAgent& ada = AddResident("Ada", {-4.5f, 0, -4.5f});
    for (const float x : {-2.5f, -0.5f, 1.5f})
        for (const float z : {-2.5f, -0.5f, 1.5f}) AddBuilding(BuildingKind::Shelter, {x, 0, z});
    SettlerAgent& sleeper = AddResident("Rowan", {-2.5f, 0, -0.5f});
    SettlerState::Of(sleeper).Begin(ResidentPause::Kind::Sleep, 1e9, {Doing::Sleeping, "Sleeping"});
    for (int x = 24; x < 36; ++x)
        for (int z = 24; z < 36; ++z)
            if (ResourceNode* node = Game.World->GetTile({x, z})->Resource()) Game.World->MarkResourceDepleted(node);
    Game.CameraController->SetWorldFrame({0, 0, 0}, VantrethCameraController::MaximumZoom, 45);
    Frames();
    int tiles = 0;
    for (float x = -3.5f; x < 3; ++x)
        for (float z = -3.5f; z < 3; ++z)
        {
            const Vector3 middle = Game.World->GetStandingPosition(WorldGrid::WorldToGrid({x, 0, z}));
            const Vector2 place = OnScreen(middle);
            const std::optional<RayHit> hit = CastRay(View->ScreenRay({place.x, 720 - place.y}), 100);
            const WorldTile* tile = hit->Collider->Object().Get<WorldTile>();
            // A house hides it, or stands there.
            if (!tile || !tile->IsWalkable()) continue;
            ++tiles;
            Game.Hud->SelectSettler(&ada);
            Tap(place);
            EXPECT_EQ(Told(ada), "Moving by command") << x << ' ' << z;
            // With nobody selected it still finds a house, or who sleeps there.
            Game.Hud->SelectSettler(nullptr);
            Tap(place);
            EXPECT_TRUE(Game.Hud->SelectedBuilding() || Selected() == &sleeper) << x << ' ' << z;
        }
    EXPECT_GT(tiles, 10);

    Game.Hud->SelectSettler(&ada);
    Tap(OnScreen(Vector3(2.2f, 0, -2.5f)));
    EXPECT_EQ(Told(ada), "Waiting") << "whoever just misses a house means it";
    EXPECT_TRUE(Game.Hud->SelectedBuilding());
}

TEST_F(WorldInputTest, WhoeverIsSelectedIsSentAtRaiders)
{
    SettlerAgent& ada = AddResident("Ada", {-2.5f, 0, -4.5f});
    RaiderAgent& raider = SendRaider({0.5f, 0, 0.5f});
    const Vector2 body = OnScreen(raider, 0.4f), beside = OnScreen(raider) + Vector2(40, 0);

    for (const Vector2& place : {body, beside})
    {
        Game.Hud->SelectSettler(nullptr);
        Toast();
        Tap(place);
        EXPECT_EQ(Toast() + Label(), "") << "nobody is there to be sent";

        Game.Hud->SelectSettler(&ada);
        Tap(place);
        EXPECT_EQ(Toast(), "Ada is defending the colony.");
        EXPECT_EQ(Label(), "ORDER SET");
        EXPECT_EQ(Told(ada), "Defending against " + raider.DisplayName);
    }
    ada.Record.Health = 36;
    Tap(body);
    EXPECT_EQ(Toast(), "Ada is defending the colony.") << "less would do for a hunt";
    ada.Record.Health = 10;
    Tap(body);
    EXPECT_EQ(Toast(), "Ada is too badly hurt for work and needs Rest in Bed or medical care.");
    ada.Record.Health = 100;
    Told(ada);

    // Whoever stands right behind him is seen above his head.
    const Vector3 away = View->ScreenRay({640, 360}).Direction;
    SettlerAgent& rowan =
        AddResident("Rowan", raider.Object().Position() + glm::normalize(Vector3(away.x, 0, away.z)) * 0.7f);
    Tap(OnScreen(rowan.InteractionPresentationWorldPosition()));
    EXPECT_EQ(Selected(), &rowan);
    rowan.Object().SetPosition({-5.5f, 0, 3.5f});
    Game.Hud->SelectSettler(&ada);
    Told(ada);

    // Whoever runs away is left alone, unless the finger meets him.
    raider.IsRetreating = true;
    Tap(beside);
    EXPECT_EQ(Told(ada), "Moving by command");
    Tap(body);
    EXPECT_EQ(Toast(), "That attacker is no longer a threat.");
    EXPECT_EQ(Told(ada), "Waiting");
}

TEST_F(WorldInputTest, WithoutAStockpileATreeIsNotMarked)
{
    Tap(OnScreen(tree, 0.6f));
    EXPECT_EQ(Toast(), "Build a Stockpile first. Then select a resident and tap a tree or rock.");
    EXPECT_EQ(Label(), "STORAGE NEEDED");
    AddBuilding(BuildingKind::Stockpile, {-0.5f, 0, -3.5f}, false);
    Tap(OnScreen(stone, 0.3f));
    EXPECT_EQ(Label(), "STORAGE NEEDED");
    EXPECT_TRUE(Game.JobBoard->Jobs().empty());

    AddBuilding(BuildingKind::Stockpile, {2.5f, 0, -3.5f});
    AddResident("Ada", {-2.5f, 0, -4.5f});
    Tap(OnScreen(tree, 0.6f));
    EXPECT_EQ(Toast(), "Tree marked. A settler is on the way.");
    EXPECT_TRUE(tree.IsQueued());
}

TEST_F(WorldInputTest, TheSelectedResidentKeepsItsTreeOrderBesideAnother)
{
    SettlerAgent& ada = AddResident("Ada", {-2.5f, 0, -4.5f});
    SettlerAgent& rowan = AddResident("Rowan", tree.Object().Position() + Vector3(0.4f, 0, 0.4f));
    // The crown reaches over the resident.
    tree.Object().Add<BoxCollider>().Set({0, 0.5f, 0}, {1.6f, 1, 1.6f});

    Tap(OnScreen(rowan, 0.02f));
    EXPECT_EQ(Selected(), &rowan);
    Game.Hud->SelectSettler(&ada);
    Tap(OnScreen(rowan, 0.02f));
    EXPECT_EQ(Selected(), &ada);
    EXPECT_EQ(Told(ada), "Walking to tree");
    EXPECT_TRUE(Toast().starts_with("Ada will keep gathering wood until given another order."));
    EXPECT_EQ(Label(), "WOOD DUTY");
    EXPECT_TRUE(WantsSave());

    ada.Record.Health = 10;
    Tap(OnScreen(tree, 0.9f));
    EXPECT_EQ(Toast(), "Ada is too badly hurt for work and needs Rest in Bed or medical care.");
    EXPECT_EQ(Label(), "NEEDS REST");
    EXPECT_FALSE(WantsSave());
}

TEST_F(WorldInputTest, WhoeverStandsBehindAHighTreeIsFound)
{
    tree.Object().Add<BoxCollider>().Set({0, 1.5f, 0}, {1.6f, 3, 1.6f});
    const Vector3 away = Game.CameraController->Object().Get<Camera>()->ScreenRay({640, 360}).Direction;
    SettlerAgent& rowan =
        AddResident("Rowan", tree.Object().Position() + glm::normalize(Vector3(away.x, 0, away.z)) * 1.6f);
    Tap(OnScreen(rowan.InteractionPresentationWorldPosition()));
    EXPECT_EQ(Selected(), &rowan);
}

TEST_F(WorldInputTest, WhoeverStandsBehindAStoneIsFoundAndSoIsTheStone)
{
    AddBuilding(BuildingKind::Stockpile, {2.5f, 0, -3.5f});
    const Vector3 away = Game.CameraController->Object().Get<Camera>()->ScreenRay({640, 360}).Direction;
    SettlerAgent& rowan =
        AddResident("Rowan", stone.Object().Position() + glm::normalize(Vector3(away.x, 0, away.z)) * 0.8f);
    Tap(OnScreen(rowan.InteractionPresentationWorldPosition()));
    EXPECT_EQ(Selected(), &rowan);
    EXPECT_FALSE(stone.IsQueued());

    Game.Hud->SelectSettler(nullptr);
    Play(1);
    Tap(OnScreen(stone, 0.3f));
    EXPECT_FALSE(Selected());
    EXPECT_TRUE(stone.IsQueued());
}

TEST_F(WorldInputTest, ABuildingCanBeTappedWhileSomebodyWorksBeforeIt)
{
    PlacedBuilding& workshop = AddBuilding(BuildingKind::Workshop, {0.5f, 0, 0.5f});
    const Vector3 away = Game.CameraController->Object().Get<Camera>()->ScreenRay({640, 360}).Direction;
    const Vector3 before = workshop.Object().Position() - glm::normalize(Vector3(away.x, 0, away.z)) * 0.9f;
    SettlerAgent& rowan = AddResident("Rowan", before);
    Tap(OnScreen(workshop, 0.5f));
    EXPECT_EQ(Game.Hud->SelectedBuilding(), &workshop);
    Tap(OnScreen(rowan.InteractionPresentationWorldPosition()));
    EXPECT_EQ(Selected(), &rowan);
}

TEST_F(WorldInputTest, WhoeverStandsBehindABuildingIsFoundAlsoWithAnotherSelected)
{
    PlacedBuilding& hearth = AddBuilding(BuildingKind::Hearth, {0.5f, 0, 0.5f});
    const Vector3 away = Game.CameraController->Object().Get<Camera>()->ScreenRay({640, 360}).Direction;
    SettlerAgent& rowan =
        AddResident("Rowan", hearth.Object().Position() + glm::normalize(Vector3(away.x, 0, away.z)) * 1.2f);
    SettlerAgent& ada = AddResident("Ada", {-4.5f, 0, -4.5f});
    Game.Hud->SelectSettler(&ada);
    Tap(OnScreen(rowan.InteractionPresentationWorldPosition()));
    EXPECT_EQ(Selected(), &rowan);

    Game.Hud->SelectSettler(&ada);
    Tap(OnScreen(hearth));
    EXPECT_EQ(Game.Hud->SelectedBuilding(), &hearth);

    Game.Hud->SelectSettler(&ada);
    ASSERT_TRUE(Game.World->TryPlanRoof(*hearth.Tile));
    Tap(OnScreen(rowan.InteractionPresentationWorldPosition()));
    EXPECT_EQ(Selected(), &ada) << "she is to build the roof";
}

TEST_F(WorldInputTest, ASurvivorWhoWaitsBesideABuildingKeepsNobodyFromIt)
{
    PlacedBuilding& hearth = AddBuilding(BuildingKind::Hearth, {0.5f, 0, 0.5f});
    const Vector3 away = Game.CameraController->Object().Get<Camera>()->ScreenRay({640, 360}).Direction;
    for (const char* name : {"Ada", "Rowan", "Lyra"}) AddResident(name, {-4.5f, 0, -4.5f});
    Teach(Lesson::Over);
    Add<VisitorSystem>(Game.Visitors).Configure(Game, {});
    SceneObject& survivor = Game.Visitors->ActiveAgent()->Object();
    survivor.SetPosition(hearth.Object().Position() + glm::normalize(Vector3(away.x, 0, away.z)) * 1.2f);
    Game.Hud->SelectSettler(Game.Settlers().front());
    Tap(OnScreen(survivor.Position(), 0.5f));
    EXPECT_EQ(Game.Hud->SelectedBuilding(), &hearth);
}

TEST_F(WorldInputTest, AnAnimalHidesNobodyUnlessSomebodyMayHuntIt)
{
    SettlerAgent& ada = AddResident("Ada", {0.5f, 0, 0.5f});
    SettlerAgent& rowan = AddResident("Rowan", {-2.5f, 0, -4.5f});
    const Vector3 away = Game.CameraController->Object().Get<Camera>()->ScreenRay({640, 360}).Direction;
    const Vector3 before = ada.Object().Position() - glm::normalize(Vector3(away.x, 0, away.z)) * 0.3f;
    for (const auto& [kind, order] :
         {std::pair(WildlifeKind::Rabbit, "Hunting Rabbit"), {WildlifeKind::Deer, "Hunting Deer"}})
    {
        WildlifeAgent& animal = PutAnimal(Game, kind, before);
        const Vector2 place = OnScreen(ada, 0.1f);
        Game.Hud->SelectSettler(&rowan);
        Tap(place);
        EXPECT_EQ(Told(rowan), order);
        Game.Hud->SelectSettler(nullptr);
        Tap(place);
        EXPECT_EQ(Selected(), &ada) << order;
        animal.Object().SetPosition({20, 0, 20});
        Play(2);
    }
}

TEST_F(WorldInputTest, WhoeverCannotReachATreeSaysSo)
{
    SettlerAgent& ada = AddResident("Ada", {-2.5f, 0, -4.5f});
    Game.Hud->SelectSettler(&ada);
    const GridPosition tile = tree.Tile()->Grid();
    for (const GridPosition offset : WorldGrid::ResourceWorkOffsets)
        Game.World->GetTile({tile.X + offset.X, tile.Z + offset.Z})->SetOccupied(true);
    Tap(OnScreen(tree, 0.9f));
    EXPECT_EQ(Toast(), "Ada cannot reach that resource. Ada is now on wood duty and looks for the next tree.");
    EXPECT_EQ(Label(), "NO ROUTE");
    EXPECT_TRUE(WantsSave());
}

TEST_F(WorldInputTest, ANameIsNoReasonForARefusal)
{
    SettlerAgent& forrest = AddResident("Forrest", {-2.5f, 0, -4.5f});
    forrest.Record.Health = 40;
    Game.Hud->SelectSettler(&forrest);
    Tap(OnScreen(PutAnimal(Game, WildlifeKind::Deer, {0.5f, 0, -3.5f}), 0.2f));
    EXPECT_EQ(Toast(), "Forrest needs care and at least 45% health before hunting.");
    EXPECT_EQ(Label(), "ORDER BLOCKED");
}

TEST_F(WorldInputTest, NoLineLeadsFromWhereSomebodyStoodWhoIsAway)
{
    SettlerAgent& ada = AddResident("Ada", {-4.5f, 0, -4.5f});
    for (const bool isAway : {false, true})
    {
        ada.SetOnExpedition(isAway);
        Game.Hud->SelectSettler(&ada);
        Tap(OnScreen(Vector3(2.5f, 0, -2.5f)));
        const auto* marker = Scene::First<ContextualOrderPulse>();
        ASSERT_TRUE(marker);
        EXPECT_EQ(marker->Object().GetAll<LineRenderer>().size(), isAway ? 0u : 1u);
        ContextualOrderPulse::ClearGuide();
    }
}

TEST_F(WorldInputTest, ATapGivesTheOrderThatFitsItsTarget)
{
    SettlerAgent& ada = AddResident("Ada", {-2.5f, 0, -4.5f});
    WildlifeAgent& deer = PutAnimal(Game, WildlifeKind::Deer, {0.5f, 0, -3.5f});
    PlacedBuilding& site = AddBuilding(BuildingKind::Shelter, {0.5f, 0, 3.5f}, false);
    PlacedBuilding& home = AddBuilding(BuildingKind::Shelter, {3.5f, 0, 3.5f});
    Game.Hud->SelectSettler(&ada);

    struct Case
    {
        Vector2 Position;
        const char *Order, *Label;
    };
    const Case cases[] = {{OnScreen(stone, 0.3f), "Walking to stone", "STONE DUTY"},
                          {OnScreen(deer, 0.2f), "Hunting Deer", "HUNT ORDER"},
                          {OnScreen(site, 0.5f), "Hauling supplies to Shelter", "BUILD ORDER"},
                          {OnScreen(Vector3(0.5f, 0, 0.5f)), "Moving by command", "MOVE HERE"}};
    for (const Case& c : cases)
    {
        Tap(c.Position);
        EXPECT_EQ(Told(ada), c.Order);
        EXPECT_EQ(Label(), c.Label);
    }
    ada.Record.WorkFocus = SettlerWorkFocus::Cooking;
    Toast();
    Tap(OnScreen(Vector3(-0.5f, 0, 0.5f)));
    EXPECT_EQ(Toast(), "Ada is moving there. The cooking duty is over.");
    Told(ada);
    // A finished building has nothing to order: it is selected instead.
    Tap(OnScreen(home, 0.5f));
    EXPECT_EQ(Told(ada), "Waiting");
    EXPECT_EQ(Game.Hud->SelectedBuilding(), &home);

    Game.Hud->SelectSettler(nullptr);
    Toast();
    Tap(OnScreen(deer, 0.2f));
    EXPECT_EQ(Toast(), "Deer: Forest fringe. Yields 10 food after field dressing.");
}

TEST_F(WorldInputTest, AtTheGatheringLessonTheMarkerSpeaksAlone)
{
    SettlerAgent& ada = AddResident("Ada", {-2.5f, 0, -4.5f});
    Teach(Lesson::Wood);
    Game.Hud->SelectSettler(&ada);
    Toast();
    Tap(OnScreen(tree, 0.6f));
    EXPECT_EQ(Toast(), "");
    EXPECT_EQ(Label(), "WOOD DUTY");
    ada.Record.Health = 10;
    Tap(OnScreen(tree, 0.6f));
    EXPECT_EQ(Toast(), "Ada is too badly hurt for work and needs Rest in Bed or medical care.");
}

TEST_F(WorldInputTest, ASleeperIsFoundThroughItsRoofFromFurtherAway)
{
    const PlacedBuilding& home = AddBuilding(BuildingKind::Shelter, {0.5f, 0, 0.5f});
    SettlerAgent& ada = AddResident("Ada", {0.5f, 0, 0.5f});
    ada.Record.HomeBuildingId = home.Data->BuildingId;
    const Vector2 wall = OnScreen(ada.InteractionPresentationWorldPosition()) - Vector2(0, 50);
    Tap(wall);
    EXPECT_EQ(Selected(), nullptr);
    EXPECT_NE(Game.Hud->SelectedBuilding(), nullptr);
    SettlerState::Of(ada).Begin(ResidentPause::Kind::Sleep, 1e9, {Doing::Sleeping, "Sleeping"});
    Tap(wall);
    EXPECT_EQ(Selected(), &ada);

    // At night nobody could open a home otherwise.
    Game.Hud->SelectSettler(&AddResident("Rowan", {-4.5f, 0, -4.5f}));
    Tap(wall);
    EXPECT_EQ(Game.Hud->SelectedBuilding(), &home);
}

TEST_F(WorldInputTest, ATapBesideAHouseMeansNoneOfItsSleepers)
{
    const PlacedBuilding& home = AddBuilding(BuildingKind::Shelter, {0.5f, 0, 0.5f});
    // It has gone to bed from the tile beside the house, on which it stands for its record.
    SettlerAgent& ada = AddResident("Ada", {0.5f, 0, -0.5f});
    ada.Record.HomeBuildingId = home.Data->BuildingId;
    SettlerState::Of(ada).Begin(ResidentPause::Kind::Sleep, 1e9, {Doing::Sleeping, "Sleeping"});
    SettlerState::Of(ada).Bed.BodyOffset = {0, 0, 1};
    const PlacedBuilding* const others[] = {&AddBuilding(BuildingKind::Stockpile, {2.5f, 0, 0.5f}),
                                            &AddBuilding(BuildingKind::Farm, {-1.5f, 0, 0.5f}),
                                            &AddBuilding(BuildingKind::GuardTower, {0.5f, 0, 2.5f}),
                                            &AddBuilding(BuildingKind::Well, {1.5f, 0, -1.5f}, false)};
    for (const float zoom : {6.25f, VantrethCameraController::MaximumZoom})
    {
        Game.CameraController->SetWorldFrame({0.5f, 0, 0.5f}, zoom, 45);
        Frames();
        for (const PlacedBuilding* other : others)
        {
            Tap(OnScreen(*other, 0.2f));
            EXPECT_EQ(Game.Hud->SelectedBuilding(), other) << other->Object().Name() << ' ' << zoom;
        }
        Tap(OnScreen(home, 0.2f));
        EXPECT_EQ(Selected(), &ada) << zoom;
        Game.Hud->SelectSettler(nullptr);
    }
}

TEST_F(WorldInputTest, TwoQuickTapsOnOneResidentOpenItsCloseUp)
{
    SettlerAgent& ada = AddResident("Ada", {0.5f, 0, 0.5f});
    const Vector2 position = OnScreen(ada, 0.4f);
    Tap(position);
    Play(0.55);
    Tap(position);
    EXPECT_FALSE(Game.Inspection->IsResidentInspectionActive());
    Play(0.2);
    Tap(position);
    EXPECT_TRUE(Game.Inspection->IsResidentInspectionActive());
    EXPECT_TRUE(ada.IsFocusedInspectionActive());
}

TEST_F(WorldInputTest, TheSecondTapMeansWhomTheFirstOneSelected)
{
    SettlerAgent& ada = AddResident("Ada", {0.5f, 0, 0.5f});
    SettlerAgent& rowan = AddResident("Rowan", {-6.5f, 0, 0.5f});
    struct Case
    {
        const char* What;
        Vector2 Screen;
        float Aside;
        double Wait;
        bool IsSecond;
    };
    const Case cases[] = {{"the same spot", {1280, 720}, 0, 0.2, true},
                          {"a finger's width aside", {1280, 720}, 55, 0.2, true},
                          {"further away", {1280, 720}, 65, 0.2, false},
                          {"much later", {1280, 720}, 0, 0.5, false},
                          {"as far on a phone", {2340, 1080}, 85, 0.2, true}};
    for (const Case& c : cases)
    {
        SetScreen(static_cast<int>(c.Screen.x), static_cast<int>(c.Screen.y));
        Frames();
        ada.Object().SetPosition({0.5f, 0, 0.5f});
        const Vector2 place = OnScreen(ada, 0.4f);
        Tap(place);
        ASSERT_EQ(Selected(), &ada);
        // She has run on, and somebody else comes by.
        ada.Object().SetPosition({6.5f, 0, 6.5f});
        rowan.Object().SetPosition({0.5f, 0, 0.5f});
        Told(ada);
        Play(c.Wait);
        Tap(place + Vector2(c.Aside, 0));
        EXPECT_EQ(Game.Inspection->InspectedResident() == &ada, c.IsSecond) << c.What;
        EXPECT_EQ(Told(ada) == "Waiting", c.IsSecond || Selected() != &ada) << c.What;
        Game.Inspection->ExitFocusedInspectionToWorld();
        Game.Hud->SelectSettler(nullptr);
        rowan.Object().SetPosition({-6.5f, 0, 0.5f});
        Play(2);
    }
}

TEST_F(WorldInputTest, WhoeverWasJustSelectedCanBeSentToWorkRightBesideIt)
{
    SettlerAgent& ada = AddResident("Ada", {0.5f, 0, 0.5f});
    RaiderAgent& raider = SendRaider({3.5f, 0, -3.5f});
    struct Case
    {
        Component& Work;
        float Height;
        std::string Order;
    };
    const Case cases[] = {
        {tree, 0.6f, "Walking to tree"},
        {stone, 0.3f, "Walking to stone"},
        {PutAnimal(Game, WildlifeKind::Deer, {0.5f, 0, -3.5f}), 0.2f, "Hunting Deer"},
        {AddBuilding(BuildingKind::Well, {0.5f, 0, 3.5f}, false), 0.2f, "Hauling supplies to Water Well"},
        {raider, 0.4f, "Defending against " + raider.DisplayName}};
    for (const Case& c : cases)
        for (const Vector3& beside : {Vector3(0.8f, 0, 0), Vector3(0, 0, 0.8f)})
        {
            ada.Object().SetPosition(c.Work.Object().Position() + beside);
            const Vector2 place = OnScreen(ada, 0.4f), work = OnScreen(c.Work, c.Height);
            ASSERT_LT(glm::length(work - place), 60) << "or it would be no second tap";
            Tap(place);
            ASSERT_EQ(Selected(), &ada) << c.Order;
            Told(ada);
            Tap(work);
            EXPECT_EQ(Told(ada), c.Order);
            EXPECT_FALSE(Game.Inspection->IsResidentInspectionActive()) << c.Order;
            Game.Inspection->ExitFocusedInspectionToWorld();
            Game.Hud->SelectSettler(nullptr);
            Play(2);
        }
}

TEST_F(WorldInputTest, OnlyAPointerThatStaysIsATap)
{
    SettlerAgent& ada = AddResident("Ada", {-2.5f, 0, -4.5f});
    Game.Hud->SelectSettler(&ada);
    const Vector2 ground = OnScreen(Vector3(0.5f, 0, 0.5f));
    const float before = WorldFrame().FocusX;
    Touch(ground);
    Move(ground + Vector2(18, 0));
    Lift(ground + Vector2(18, 0));
    EXPECT_EQ(Told(ada), "Moving by command");
    EXPECT_EQ(WorldFrame().FocusX, before);

    Touch(ground);
    Move(ground + Vector2(18.1f, 0));
    Move(ground);
    Move(ground + Vector2(40, 0));
    Lift(ground + Vector2(40, 0));
    EXPECT_EQ(Told(ada), "Waiting");
    EXPECT_NE(WorldFrame().FocusX, before);
}

TEST_F(WorldInputTest, APinchZoomsAndTurnsAndNoTapFollows)
{
    SettlerAgent& ada = AddResident("Ada", {-2.5f, 0, -4.5f});
    Game.Hud->SelectSettler(&ada);
    const Vector2 middle(640, 360);
    Touch(middle, 1);
    Touch(middle + Vector2(100, 0), 2);
    EXPECT_EQ(WorldFrame().Zoom, 6.25f);
    Move(middle + Vector2(200, 0), 2);
    EXPECT_NEAR(WorldFrame().Zoom, 6.25f - 1.8f, 0.001);
    Move(middle - Vector2(0, 200), 2);
    EXPECT_NEAR(WorldFrame().Yaw, 45 + 90 * 0.55f, 0.01);
    Lift(middle - Vector2(0, 200), 2);
    Lift(middle, 1);
    EXPECT_EQ(Told(ada), "Waiting");
}

TEST_F(WorldInputTest, ABuildingIsPlacedWhereTheFingerLetsGo)
{
    Game.Inventory->Add(ResourceKind::Wood, 100, true);
    BuildingSystem& town = Town();
    const Vector2 start = OnScreen(Vector3(0.5f, 0, 0.5f));
    const auto newest = [&] { return town.PlacedBuildings().back()->Object().Name(); };

    town.Select(BuildingKind::Farm);
    const CameraFrame before = WorldFrame();
    Touch(start);
    EXPECT_TRUE(Game.WorldInput->IsPlacementContactActive());
    Move(OnScreen(Vector3(-1.5f, 0, 0.5f)));
    EXPECT_EQ(town.ActivePlacementPreviewState(), PlacementPreviewState::Clear);
    Lift(OnScreen(Vector3(-1.5f, 0, 0.5f)));
    EXPECT_EQ(newest(), "Farm_28_30");
    EXPECT_TRUE(Toast().starts_with("Farm Plot blueprint placed."));
    EXPECT_EQ(WorldFrame().FocusX, before.FocusX);

    const Vector2 end = OnScreen(Vector3(0.5f, 0, 2.5f));
    town.Select(BuildingKind::WoodenWall);
    Touch(start);
    Move(end);
    Lift(end);
    EXPECT_EQ(town.Buildings().size(), 4u);
    EXPECT_EQ(newest(), "WoodenWall_30_32");
    // A touch does not move the mouse: the preview stays where the finger left it, and there stands the wall.
    Frame();
    EXPECT_EQ(town.ActivePlacementPreviewState(), PlacementPreviewState::Nearby);
    Tap(OnScreen(Vector3(0.5f, 0, -1.5f)));
    EXPECT_EQ(newest(), "WoodenWall_30_28");
    // Whoever walks there hides no ground.
    WildlifeAgent& deer = PutAnimal(Game, WildlifeKind::Deer, {0.5f, 0, -3.5f});
    Tap(OnScreen(deer, 0.3f));
    EXPECT_EQ(town.Buildings().size(), 6u);
    deer.Object().Destroy();

    PlacedBuilding& farm = AddBuilding(BuildingKind::Farm, {-3.5f, 0, -3.5f});
    town.BeginMove(&farm);
    Tap(OnScreen(Vector3(-1.5f, 0, -3.5f)));
    EXPECT_EQ(farm.Tile->Grid(), (GridPosition{28, 26}));
    EXPECT_EQ(town.MovingBuilding(), nullptr);
}

TEST_F(WorldInputTest, AnEndedDragOfABuildingGivesNobodyAnOrder)
{
    SettlerAgent& ada = AddResident("Ada", {-2.5f, 0, -4.5f});
    const Vector2 start = OnScreen(Vector3(0.5f, 0, 0.5f)), end = OnScreen(Vector3(2.5f, 0, 0.5f));
    const auto escape = [this] { PressKey(Key::Escape); };
    const auto leaveWindow = [this] {
        Input::ReleaseAll();
        Frame();
    };
    struct Case
    {
        int Finger;
        std::function<void()> End;
    };
    for (const Case& c : {Case{0, escape}, Case{InputEvent::Mouse, escape}, Case{InputEvent::Mouse, leaveWindow}})
    {
        Game.Hud->SelectSettler(&ada);
        Town().Cancel();
        Town().Select(BuildingKind::Farm);
        Touch(start, c.Finger);
        Move(end, c.Finger);
        EXPECT_TRUE(Game.WorldInput->IsPlacementContactActive());
        c.End();
        EXPECT_FALSE(Game.WorldInput->IsPlacementContactActive());
        Lift(end, c.Finger);
        EXPECT_TRUE(Town().Buildings().empty());
        EXPECT_EQ(Told(ada), "Waiting");
    }
}

TEST_F(WorldInputTest, NothingIsBuiltWhereTheMouseHasLeftTheWindow)
{
    Game.Inventory->Add(ResourceKind::Wood, 100, true);
    const Vector2 start = OnScreen(Vector3(0.5f, 0, 0.5f));
    const Vector2 below(start.x, static_cast<float>(Screen::Height()) + 20);
    for (const BuildingKind kind : {BuildingKind::Farm, BuildingKind::WoodenWall})
    {
        Town().Select(kind);
        Touch(start, InputEvent::Mouse);
        Move(below, InputEvent::Mouse);
        Lift(below, InputEvent::Mouse);
        EXPECT_TRUE(Town().Buildings().empty());
        EXPECT_EQ(Town().SelectedBuilding(), kind) << "it can still be placed";
    }
}

TEST_F(WorldInputTest, ALineOfWallsBeginsWhereItWasBegunThoughTheViewMovesOn)
{
    Game.Inventory->Add(ResourceKind::Wood, 100, true);
    const WorldTile &begin = *Game.World->GetTile({27, 27}), &end = *Game.World->GetTile({30, 27});
    Town().Select(BuildingKind::WoodenWall);
    Touch(OnScreen(begin), InputEvent::Mouse);
    Move(OnScreen(end), InputEvent::Mouse);
    Wheel(-8, OnScreen(end));
    for (int i = 0; i < 60; ++i) Frame();
    Move(OnScreen(end), InputEvent::Mouse);
    Lift(OnScreen(end), InputEvent::Mouse);
    ASSERT_EQ(Town().Buildings().size(), 4u);
    EXPECT_EQ(Town().PlacedBuildings().front()->Tile->Grid(), begin.Grid());
    EXPECT_EQ(Town().PlacedBuildings().back()->Tile->Grid(), end.Grid());
}

TEST_F(WorldInputTest, AGateTakesThePlaceOfTheWallBehindATree)
{
    Game.Inventory->Add(ResourceKind::Wood, 100, true);
    Game.Inventory->Add(ResourceKind::Stone, 100, true);
    const WorldTile* place = Game.World->GetTile({34, 31});
    AddBuilding(BuildingKind::WoodenWall, place->Object().Position());
    const Vector2 foot = OnScreen(*place, 0.1f);
    const std::optional<RayHit> hit = CastRay(View->ScreenRay({foot.x, 720 - foot.y}), 100);
    ASSERT_EQ(hit->Collider->Object().GetFromParents<ResourceNode>(), &tree);
    Town().Select(BuildingKind::WoodenGate);
    Tap(foot);
    ASSERT_EQ(Town().PlacedBuildings().size(), 1u) << "the wall is gone";
    EXPECT_EQ(Town().PlacedBuildings().front()->Kind(), BuildingKind::WoodenGate);
    EXPECT_EQ(Town().PlacedBuildings().front()->Tile, place);
    EXPECT_FALSE(tree.IsDepleted());
}

TEST_F(WorldInputTest, WhatAPanelHasChosenWaitsInTheMiddleOfATurnedScreen)
{
    Town().Select(BuildingKind::Shelter);
    Game.WorldInput->PrimeGuidedPlacementPreview();
    Frame();
    const SceneObject& preview = Scene::First<BuildingPlacementPreview>()->Object();
    const Vector3 place = preview.Position();
    const int width = Screen::Width(), height = Screen::Height();
    Screen::SetSize(height, width);
    Frame();
    EXPECT_LT(glm::distance(preview.Position(), place), 1) << "the view looks at the same place";
    Screen::SetSize(width, height);
}

TEST_F(WorldInputTest, WhatAPanelHasChosenFollowsTheMouseAsSoonAsItMoves)
{
    const WorldTile &first = *Game.World->GetTile({26, 27}), &next = *Game.World->GetTile({32, 26});
    Move(OnScreen(first), InputEvent::Mouse);
    Town().Select(BuildingKind::Shelter);
    Game.WorldInput->PrimeGuidedPlacementPreview();
    Frame();
    const SceneObject& preview = Scene::First<BuildingPlacementPreview>()->Object();
    EXPECT_GT(glm::distance(preview.Position(), first.Object().Position()), 1) << "it waits in the middle";
    Move(OnScreen(next), InputEvent::Mouse);
    EXPECT_LT(glm::distance(preview.Position(), next.Object().Position()), 1);
}

TEST_F(WorldInputTest, ANameMeansWhoeverStandsBelowItOnEveryScreen)
{
    SettlerAgent& ada = AddResident("Ada", {-2.5f, 0, -4.5f});
    const int width = Screen::Width(), height = Screen::Height();
    for (const int fineness : {1, 2})
    {
        Screen::SetSize(1920 * fineness, 1080 * fineness);
        Game.Hud->SelectSettler(nullptr);
        Play(1);
        Tap(OnScreen(ada.InteractionPresentationWorldPosition()) - Vector2(0, 50.0f * static_cast<float>(fineness)));
        EXPECT_EQ(Selected(), &ada) << fineness;
    }
    Screen::SetSize(width, height);
}

TEST_F(WorldInputTest, AGuidesLabelCountsAsItsTarget)
{
    SettlerAgent& ada = AddResident("Ada", {-2.5f, 0, -4.5f});
    Game.Hud->SelectSettler(&ada);
    const Vector2 beside = OnScreen(stone, 1.3f) + Vector2(90, 0);
    ContextualOrderPulse::ShowGuide(&stone.Object(), ContextualOrderKind::Work, nullptr, "tap rock", 1.2f);
    Tap(beside);
    EXPECT_EQ(Told(ada), "Walking to stone");
    Label();
    Tap(beside);
    EXPECT_EQ(Told(ada), "Moving by command");
}

TEST_F(WorldInputTest, TheMarkedTreeCanBeTappedThoughItsWoodcutterStandsBesideIt)
{
    SettlerAgent& ada = AddResident("Ada", tree.Object().Position() + Vector3(0.4f, 0, 0.4f));
    // The crown reaches over the resident.
    tree.Object().Add<BoxCollider>().Set({0, 0.5f, 0}, {1.6f, 1, 1.6f});
    Game.Hud->SelectSettler(&ada);
    ContextualOrderPulse::ShowGuide(&tree.Object(), ContextualOrderKind::Work, nullptr, "TAP TREE", 2.25f);
    Tap(OnScreen(tree, 0.6f));
    EXPECT_NE(Told(ada), "Waiting");
    EXPECT_EQ(Label(), "WOOD DUTY");
    Tap(OnScreen(ada.InteractionPresentationWorldPosition()));
    EXPECT_EQ(Told(ada), "Waiting");
}

TEST_F(WorldInputTest, MouseAndKeysMoveTheViewToo)
{
    Wheel(1, {640, 360});
    EXPECT_NEAR(WorldFrame().Zoom, 6.25f - 0.9f, 0.001);

    HoldKey(Key::E, 1);
    EXPECT_NEAR(WorldFrame().Yaw, 95, 1);
}

TEST_F(WorldInputTest, WhoeverIsGoneCannotBeTapped)
{
    SettlerAgent& ada = AddResident("Ada", {0.5f, 0, 0.5f});
    WildlifeAgent& deer = PutAnimal(Game, WildlifeKind::Deer, {0.5f, 0, -3.5f});
    const Vector2 wasAda = OnScreen(ada, 0.4f), wasDeer = OnScreen(deer, 0.2f);
    Game.Hud->SelectSettler(&ada);
    ada.Object().Destroy();
    deer.Object().Destroy();
    Tap(wasAda);
    Tap(wasDeer);
    EXPECT_EQ(Selected(), nullptr);
    EXPECT_EQ(Toast(), "");
}

// ---- Pure rules

TEST(WorldInputRulesTest, ARefusalIsLabelledByItsReason)
{
    const std::pair<const char*, const char*> cases[] = {
        {"Build a Stockpile before gathering supplies.", "STORAGE NEEDED"},
        {"Ada holds 4 wood, and storage is full. Tap STORAGE to make room.", "STORAGE NEEDED"},
        {"There is no safe route.", "NO ROUTE"},
        {"That deposit is UNREACHABLE.", "NO ROUTE"},
        {"No safe path reaches that tile.", "NO ROUTE"},
        {"Ada cannot find a safe route to that animal.", "NO ROUTE"},
        {"Ada cannot reach that construction site.", "NO ROUTE"},
        {"Select a resident first.", "SELECT RESIDENT"},
        {"Select a building.", "ORDER BLOCKED"},
        {"Ada is too tired.", "NEEDS REST"},
        {"Ada is asleep.", "NEEDS REST"},
        {"That tile cannot be reached.", "ORDER BLOCKED"},
        {"  ", "ORDER BLOCKED"},
    };
    for (const auto& [sentence, label] : cases)
        EXPECT_STREQ(World::RejectedContextualOrderLabel(sentence), label) << sentence;
}

TEST(WorldInputRulesTest, NearnessHasItsLimits)
{
    EXPECT_TRUE(World::IsWithinTouchAssist(58, 1.2f, 1.2f));
    EXPECT_FALSE(World::IsWithinTouchAssist(58.1f, 0, 1.2f));
    EXPECT_FALSE(World::IsWithinTouchAssist(0, 1.3f, 1.2f));
    EXPECT_FALSE(World::IsWithinTouchAssist(0, 0, 1.2f, 0));
    EXPECT_TRUE(World::IsWithinGuidedTargetTouchAssist(112));
    EXPECT_FALSE(World::IsWithinGuidedTargetTouchAssist(112.1f));
    EXPECT_EQ(World::DistanceToScreenSegment({5, 3}, {0, 0}, {10, 0}), 3);
    EXPECT_EQ(World::DistanceToScreenSegment({13, 4}, {0, 0}, {10, 0}), 5);
    EXPECT_EQ(World::DistanceToScreenSegment({3, 4}, {0, 0}, {0, 0}), 5);

    EXPECT_EQ(World::ResidentOccluderThreshold(true, true), 110);
    EXPECT_EQ(World::ResidentOccluderThreshold(true, false), 46);
    EXPECT_EQ(World::ResidentOccluderThreshold(false, true), 58);
    EXPECT_TRUE(World::ShouldPreferResidentSelectionAssist(46, 46, false, false, false));
    EXPECT_TRUE(World::ShouldPreferResidentSelectionAssist(46, 46, false, true, true));
    EXPECT_FALSE(World::ShouldPreferResidentSelectionAssist(1, 46, false, true, false));
    EXPECT_FALSE(World::ShouldPreferResidentSelectionAssist(1, 46, true, false, false));
}

TEST(WorldInputRulesTest, APromptNamesTheResident)
{
    EXPECT_EQ(World::ResidentSelectionPrompt(" Ada "),
              "Ada selected. Tap ground to move, a tree or rock to gather, or an animal to hunt.");
    EXPECT_EQ(World::ResidentSelectionPrompt(" ").substr(0, 17), "Resident selected");
}
