/*
 * Puts residents, buildings, trees, animals and raiders at measured places in a small colony, lets
 * simulated time run and checks which renderers are suppressed so that a resident can be seen. Two
 * behaviours are covered: the plain cutaway, which opens a crown or a house that covers somebody,
 * and the close-up started by FocusCameraOn, which also clears neighbours and whole buildings.
 * Most checks compare the set of suppressed part names with an empty set, before and after an
 * event. Selection, sleep, work, combat and paths are written straight into the HUD or the
 * settler's state, and Play or Frame then lets the systems react. The waits are chosen on either
 * side of a delay, so a changed delay shows up here.
 */
#include "engine/core/Scene.h"
#include "engine/core/Time.h"
#include "engine/draw/Camera.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/pick/Collider.h"
#include "game/appearance/SettlerVisualRig.h"
#include "game/camera/ResidentInspection.h"
#include "game/camera/VantrethCameraController.h"
#include "game/frontier/raiders/RaiderAgent.h"
#include "game/frontier/raiders/RaiderIncursionSystem.h"
#include "game/frontier/wildlife/WildlifeAgent.h"
#include "game/frontier/wildlife/WildlifeSystem.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/look/VantrethPalette.h"
#include "game/residents/GatherJobBoard.h"
#include "game/residents/SettlerState.h"
#include "game/society/visitors/VisitorAgent.h"
#include "game/society/visitors/VisitorSystem.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/DensestWood.h"
#include "tests/support/SmallColony.h"
#include "tests/support/StillAnimals.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <set>

using namespace Vantreth;

namespace
{
struct ResidentCutawayTest : testing::Test, SmallColony
{
    static MeshRenderer& AddPart(SceneObject& object, const char* name, const Vector3& position)
    {
        MeshRenderer& part =
            MeshRenderer::Create(name, &object, Mesh::Cube(), VantrethPalette::Material("Part", VantrethPalette::Ada));
        part.Object().SetLocalPosition(position);
        return part;
    }
    PlacedBuilding& AddShelter(const Vector3& position, bool isComplete = true)
    {
        return AddBuilding(BuildingKind::Shelter, position, isComplete);
    }
    // The names of all parts that are cut away.
    static std::set<std::string> Hidden(const SceneObject* below = nullptr)
    {
        std::set<std::string> names;
        for (const Renderer* renderer : below ? below->GetAll<Renderer>(true) : Scene::All<Renderer>(true))
            if (renderer->IsSuppressed()) names.insert(renderer->Object().Name());
        return names;
    }
    // One sees the beds, and where the house stands.
    static void ExpectOpen(const PlacedBuilding& shelter)
    {
        const std::set<std::string> hidden = Hidden(&shelter.Object());
        for (const char* part : {"Roof Left", "Continuous Timber Walls", "Chimney", "Door"})
            EXPECT_TRUE(hidden.contains(part)) << part;
        for (const char* part : {"Stone Foundation", "Shelter Bed", "Front Corner Post"})
            EXPECT_FALSE(hidden.contains(part)) << part;
    }
    // A resident behind the lonely tree of the meadow, as the camera sees it.
    Vector3 BehindTheTree() const
    {
        return Game.World->GetTile({33, 30})->Resource()->Object().Position() + Vector3(0.5f, -0.1f, 0.5f);
    }
};
using Names = std::set<std::string>;
}

TEST_F(ResidentCutawayTest, ATreeOpensItsCrownForTheSelectedResidentOnly)
{
    SettlerAgent& ada = AddResident("Ada", BehindTheTree());
    Play(0.3);
    EXPECT_EQ(Hidden(), Names());
    Game.Hud->SelectSettler(&ada);
    // Called directly and checked without a frame in between, so the crown has to open within this
    // call.
    Game.Inspection->RevealSelectedResident(&ada);
    const Names hidden = Hidden(&Game.World->GetTile({33, 30})->Resource()->Object());
    EXPECT_TRUE(hidden.contains("Leaf Cluster"));
    for (const std::string& name : hidden)
        EXPECT_TRUE(name == "Leaf Cluster" || name == "Connected Branch" || name == "Fine Branch Crown") << name;

    // It keeps its crown above somebody who stands clear of it, however close that is on the screen.
    Camera& camera = *Game.CameraController->Object().Get<Camera>();
    // The larger view size brings resident and tree closer together on the screen while their
    // distance in the world is unchanged. The old size is kept and put back below, because the
    // later steps need the usual view.
    const float size = std::exchange(camera.Size, 12.0f);
    // Together with the offset in BehindTheTree she now stands 2 units from the tree along both x
    // and z, instead of 0.5.
    ada.Object().SetPosition(BehindTheTree() + Vector3(1.5f, 0, 1.5f));
    Play(0.3);
    EXPECT_EQ(Hidden(&Game.World->GetTile({33, 30})->Resource()->Object()), Names());
    camera.Size = size;

    // It follows a walking resident, and everything is back in the frame after the selection ends.
    ada.Object().SetPosition({0.5f, 0, 0.5f});
    Play(0.3);
    EXPECT_EQ(Hidden(&Game.World->GetTile({33, 30})->Resource()->Object()), Names());
    ada.Object().SetPosition(BehindTheTree());
    Play(0.3);
    EXPECT_NE(Hidden(), Names());
    Game.Hud->SelectSettler(nullptr);
    // A single frame has to be enough here; there is no delay for closing once the selection is
    // gone.
    Frame();
    EXPECT_EQ(Hidden(), Names());
}

TEST_F(ResidentCutawayTest, AShelterStandsOpenForItsSleeperWhileNobodyIsSelected)
{
    PlacedBuilding& home = AddShelter({0.5f, 0, 0.5f});
    PlacedBuilding& site = AddShelter({-3.5f, 0, -3.5f}, false);
    SettlerAgent& ada = AddResident("Ada", {3.5f, 0, -3.5f});
    SettlerAgent& rowan = AddResident("Rowan", {-3.5f, 0, -2.5f});
    Play(0.3);
    EXPECT_EQ(Hidden(), Names());
    ada.Record.HomeBuildingId = home.Data->BuildingId;
    // The end time of 1e9 lies far beyond anything played here, so the sleep lasts until EndPause
    // is called. The home id is set first, because it ties the sleeper to this house.
    SettlerState::Of(ada).Begin(ResidentPause::Kind::Sleep, 1e9, {Doing::Sleeping, "Sleeping"});
    Play(0.3);
    ExpectOpen(home);

    // Selecting somebody else closes the sleeper's house, since it opens by itself only while
    // nobody is selected.
    Game.Hud->SelectSettler(&rowan);
    Play(0.3);
    EXPECT_EQ(Hidden(&home.Object()), Names());
    Game.Hud->SelectSettler(nullptr);

    // Somebody who stays hidden inside opens it as well, but never a building site, and nobody who only walks past.
    SettlerState::Of(ada).EndPause();
    ada.Object().SetPosition({3.5f, 0, -3.5f});
    Play(0.3);
    const Vector3 inside(0.7f, 0, 0.7f);
    // Puts her back inside before every half second, so that walking off on her own cannot spoil
    // the wait. stay(2.5) makes five such steps.
    const auto stay = [&](double seconds) {
        for (; seconds > 0; seconds -= 0.5)
        {
            ada.Object().SetPosition(inside);
            Play(0.5);
        }
    };
    rowan.Object().SetPosition({-3.3f, 0, -3.3f});
    // The house is still closed after 2.5 seconds and open after one more, so the delay lies
    // between 2.5 and 3.5 seconds. Rowan stands in the unfinished shelter during the same time,
    // which must stay whole.
    stay(2.5);
    EXPECT_EQ(Hidden(), Names());
    stay(1);
    ExpectOpen(home);
    EXPECT_EQ(Hidden(&site.Object()), Names());
    ada.Object().SetPosition({3.5f, 0, -3.5f});
    // Closing is delayed too: 3.5 seconds after she has left the house is still open, and after
    // 4.3 seconds it is closed.
    Play(3.5);
    ExpectOpen(home);
    Play(0.8);
    EXPECT_EQ(Hidden(), Names());
    // Sixteen steps of 0.25 seconds make 4 seconds inside, longer than the 3.5 that opened the
    // house before. The difference is the unfinished path, which is renewed in each step so that
    // she never arrives and keeps counting as a passer-by.
    for (int i = 0; i < 16; ++i)
    {
        ada.Object().SetPosition(inside);
        SettlerState::Of(ada).Way.Points = {inside, inside + Vector3(0.5f, 0, 0)};
        SettlerState::Of(ada).Way.Next = 0;
        Play(0.25);
        EXPECT_EQ(Hidden(), Names()) << "walks past";
    }
    // Nor for somebody who was on its way when time was stopped.
    Time::SetScale(0);
    Play(5);
    EXPECT_EQ(Hidden(), Names());
    Time::SetScale(1);
    // A path left over would still mark her as walking, and the wait that follows would then never
    // open the house.
    SettlerState::Of(ada).Way.End();

    // A new home is seen whole before it opens for the builder who waits behind it.
    home.Data->ConstructionStartedUnix = 1;
    home.Data->ConstructionComplete = false;
    Play(0.3);
    home.Data->ConstructionComplete = true;
    stay(8);
    EXPECT_EQ(Hidden(), Names());
    stay(5);
    ExpectOpen(home);
}

TEST_F(ResidentCutawayTest, AHouseOpensOnlyForWhomItHides)
{
    const PlacedBuilding& house = AddShelter({0.5f, 0, 0.5f});
    SettlerAgent& ada = AddResident("Ada", {0.5f, 0, 0.5f});
    struct Case
    {
        const char* Where;
        float Behind, Aside;
        bool IsHidden;
    };
    // Behind counts units away from the camera and Aside units to its right, both from the middle
    // of the house. The values 0.8 and 1.15 enclose the limit: at 1.15 the house covers only the
    // feet, and that is no reason to open it.
    const Case cases[] = {{"inside", 0, 0, true},
                          {"behind it", 0.8f, 0, true},
                          {"only the feet are covered", 1.15f, 0, false},
                          {"beside it, near on the screen", 0, 0.9f, false},
                          {"before it", -0.9f, 0, false}};
    for (int side = 0; side < 4; ++side, Game.CameraController->Rotate(90))
        for (const Case& c : cases)
        {
            // Turning right by a quarter on the ground gives the direction away from the camera:
            // (1, 0, 0) becomes (0, 0, 1). Both are worked out anew for each case because the
            // camera turns by 90 degrees after each round.
            const Vector3 right = View->Object().Right(), ahead(-right.z, 0, right.x);
            ada.Object().SetPosition(Vector3(0.5f, 0, 0.5f) + ahead * c.Behind + right * c.Aside);
            Game.Hud->SelectSettler(&ada);
            Game.Inspection->RevealSelectedResident(&ada);
            EXPECT_EQ(Hidden(&house.Object()) != Names(), c.IsHidden) << c.Where << ", selected, side " << side;
            Game.Hud->SelectSettler(nullptr);
            // The selected case is judged at once, the unselected one only after 3.5 seconds,
            // because a house opens for an unselected resident with a delay.
            Play(3.5);
            EXPECT_EQ(Hidden(&house.Object()) != Names(), c.IsHidden) << c.Where << ", side " << side;
            ada.Object().SetPosition({12.5f, 0, 12.5f});
            // The closing delay has to pass as well, or a house left open would falsify the next
            // case. The assertion therefore ends the test when something is still hidden.
            Play(4.5);
            ASSERT_EQ(Hidden(), Names());
        }
}

TEST_F(ResidentCutawayTest, EachHouseOpensOnceForARunnerWhoPassesBehindIt)
{
    const Vector3 right = View->Object().Right(), ahead(-right.z, 0, right.x);
    std::vector<const PlacedBuilding*> row;
    // Five houses stand side by side across the view, at -4, -2, 0, 2 and 4 units.
    for (int i = -2; i <= 2; ++i) row.push_back(&AddShelter(right * (2.0f * static_cast<float>(i))));
    SettlerAgent& ada = AddResident("Ada", {0, 0, 0});
    Game.Hud->SelectSettler(&ada);
    std::map<const Renderer*, int> changes;
    std::map<const Renderer*, bool> wasHidden;
    // Steps of 0.04 give about 350 frames, enough to catch a part that flickers between two
    // houses. The run begins and ends 3 units beyond the outer houses, so each of them is seen
    // closed, open and closed again.
    for (float way = -7; way <= 7; way += 0.04f)
    {
        ada.Object().SetPosition(right * way + ahead * 0.85f);
        Frame();
        // The exchange stores the new state and returns the old one, so each switch adds one to
        // the count. A part seen for the first time starts as not hidden.
        for (const PlacedBuilding* house : row)
            for (const Renderer* part : house->Object().GetAll<Renderer>())
                changes[part] += std::exchange(wasHidden[part], part->IsSuppressed()) != part->IsSuppressed();
    }
    Play(1.5);
    EXPECT_EQ(Hidden(), Names());
    for (const PlacedBuilding* house : row)
    {
        const std::vector<Renderer*> parts = house->Object().GetAll<Renderer>();
        // Without this check a house that never opens would pass the limit below. Two changes are
        // one opening and one closing; a third would mean flicker.
        EXPECT_TRUE(std::ranges::any_of(parts, [&](const Renderer* part) { return changes[part] > 0; }));
        for (const Renderer* part : parts) EXPECT_LE(changes[part], 2) << part->Object().Name();
    }
}

TEST_F(ResidentCutawayTest, ACloseUpStaysClearUntilTheCameraLeavesAndThenAllIsBack)
{
    SettlerAgent& ada = AddResident("Ada", BehindTheTree());
    // The two stand on either side of the clearing distance: at 6 units a resident is cleared
    // away, at 7 it stays.
    SettlerAgent& near = AddResident("Near", ada.Object().Position() + Vector3(-6, 0, 0));
    SettlerAgent& far = AddResident("Far", ada.Object().Position() + Vector3(-7, 0, 0));
    AddShelter(ada.Object().Position() + Vector3(0, 0, -4));
    MeshRenderer& plate = AddPart(near.Object(), "Name Plate", {0, 1, 0});
    Add<VisitorSystem>(Game.Visitors).Configure(Game, {});
    SceneObject& visitor = Game.Visitors->ActiveAgent()->Object();
    visitor.SetPosition(ada.Object().Position() + Vector3(-3, 0, 0));
    Play(0.1);

    Game.Inspection->FocusCameraOn(&ada);
    Play(2);
    EXPECT_TRUE(ada.IsFocusedInspectionActive());
    EXPECT_EQ(Hidden(&ada.Object()), Names());
    EXPECT_TRUE(Hidden(&near.Object()).contains("Name Plate"));
    // The name plate is one entry, so more than one means that the body is gone as well.
    EXPECT_GT(Hidden(&near.Object()).size(), 1u);
    EXPECT_NE(Hidden(&visitor), Names());
    EXPECT_EQ(Hidden(&far.Object()), Names());
    EXPECT_TRUE(Hidden(&Game.Buildings->Object()).contains("Stone Foundation"));
    EXPECT_TRUE(Hidden(&Game.World->GetTile({33, 30})->Resource()->Object()).contains("Leaf Cluster"));

    // Its label is switched off meanwhile, another thing that was hidden is destroyed.
    plate.SetEnabled(false);
    Game.Buildings->PlacedBuildings().front()->Object().Destroy();
    Play(12);
    EXPECT_NE(Hidden(), Names());
    // Panning ends the close-up, and everything is checked before another frame runs, so the parts
    // have to come back within this call. The second after it shows that nothing is hidden again
    // later.
    Game.CameraController->Pan(1, 0);
    EXPECT_EQ(Hidden(), Names());
    EXPECT_FALSE(plate.IsDrawn());
    EXPECT_FALSE(Game.Inspection->IsResidentInspectionActive());
    EXPECT_FALSE(ada.IsFocusedInspectionActive());
    Play(1);
    EXPECT_EQ(Hidden(), Names());
}

TEST_F(ResidentCutawayTest, ASleeperKeepsItsBedInTheCloseUp)
{
    PlacedBuilding& home = AddShelter({0.5f, 0, 0.5f});
    PlacedBuilding& neighbor = AddShelter({1.6f, 0, 0.5f});
    // Both houses get the same two parts, one low and one high. Only the sleeper's own house may
    // keep the low one, which the neighbour 1.1 units away loses.
    for (const PlacedBuilding* house : {&home, &neighbor})
    {
        AddPart(house->Object(), "Low Bed", {0, -0.5f, 0});
        AddPart(house->Object(), "High Beam", {0, 0.9f, 0});
    }
    SettlerAgent& ada = AddResident("Ada", {0.5f, 0, -0.5f});
    ada.Record.HomeBuildingId = home.Data->BuildingId;
    SettlerState::Of(ada).Begin(ResidentPause::Kind::Sleep, 1e9, {Doing::Sleeping, "Sleeping"});
    Play(2);
    Game.Inspection->FocusCameraOn(&ada);
    Play(2);
    EXPECT_TRUE(Hidden(&home.Object()).contains("High Beam"));
    EXPECT_FALSE(Hidden(&home.Object()).contains("Low Bed"));
    EXPECT_TRUE(Hidden(&neighbor.Object()).contains("Low Bed"));
    // She is in the middle of the picture, not the place beside her bed.
    const Vector3 body = View->ToViewport(ada.InteractionPresentationWorldPosition());
    EXPECT_NEAR(body.x, 0.5f, 0.05f);

    // It is there in the very frame in which she lies down, and gone when she gets up.
    SettlerState::Of(ada).EndPause();
    Frame();
    EXPECT_TRUE(Hidden(&home.Object()).contains("Low Bed"));
    // Starts the sleep from within the frame's update and not before it. The bed can show in that
    // same frame only if the close-up decides what to hide after this component has run.
    struct Tired final : Component
    {
        void OnUpdate() override
        {
            SettlerState& state = SettlerState::Of(*Object().Get<SettlerAgent>());
            state.Begin(ResidentPause::Kind::Sleep, 1e9, {Doing::Sleeping, "Sleeping"});
        }
    };
    ada.Object().Add<Tired>();
    Frame();
    EXPECT_FALSE(Hidden(&home.Object()).contains("Low Bed"));
}

// Whatever a close-up has cleared away cannot be hit, so every tap on the body means the resident.
TEST_F(ResidentCutawayTest, InACloseUpEveryTapOnTheBodyMeansTheResident)
{
    struct Case
    {
        const char* Name;
        Vector3 Position;
    };
    const Case cases[] = {{"in the wood", DensestWood(*Game.World).Object().Position() + Vector3(0.45f, 0, 0.45f)},
                          {"behind a tree", BehindTheTree()},
                          {"at the coast", FarthestShore(*Game.World).Object().Position()},
                          {"in a house", {0.5f, 0.1f, 0.5f}}};
    RaiderIncursionSystem& raids = Add<RaiderIncursionSystem>(Game.Raiders);
    raids.Configure(Game, {});
    // Each case crowds the spot with a second resident, a deer, a raider and a house, all within
    // half a unit, so that a tap has several other things it could hit.
    for (const Case& c : cases)
    {
        SettlerAgent& ada = AddResident("Ada", c.Position);
        SettlerAgent& rowan = AddResident("Rowan", c.Position + Vector3(-0.3f, 0, -0.3f));
        AddPart(PutAnimal(Game, WildlifeKind::Deer, c.Position + Vector3(0.3f, 0, -0.3f)).Object(), "Body",
                {0, 0.3f, 0});
        RaiderSaveData attacker;
        attacker.X = c.Position.x - 0.4f;
        attacker.Y = c.Position.y;
        attacker.Z = c.Position.z - 0.4f;
        RaiderAgent& raider = raids.Spawn(attacker);
        // With its updates off the raider neither walks away nor fights during the taps.
        raider.SetUpdating(false);
        PlacedBuilding& house = AddShelter(c.Position);
        Game.Hud->SelectSettler(&ada);
        Game.Inspection->FocusCameraOn(&ada);
        // The taps are made 0.1 seconds after the start, while the view is still flying in, and
        // again at 1.6 seconds, when it has arrived. With four heights and three offsets that
        // makes 24 taps for each case.
        for (const double wait : {0.1, 1.5})
        {
            Play(wait);
            // The result is dropped on purpose, so that the check after the taps concerns only
            // what they caused. A tap that reached a tree or a house could give an order, and that
            // would ask for a save.
            WantsSave();
            for (const float height : {0.05f, 0.3f, 0.55f, 0.7f})
                for (const float aside : {-0.12f, 0.0f, 0.12f})
                {
                    const Names hidden = Hidden(&house.Object());
                    TapNow(ScreenOf(c.Position + Vector3(0, height, 0) + View->Object().Right() * aside));
                    EXPECT_EQ(Game.Hud->SelectedSettler(), &ada) << c.Name << " at " << height << ", " << aside;
                    EXPECT_EQ(Hidden(&house.Object()), hidden) << "nothing comes back";
                    EXPECT_TRUE(hidden.contains("Roof Left"));
                }
            EXPECT_FALSE(WantsSave()) << c.Name << ": no order";
        }

        // Once the camera has left, everything can be hit again.
        Game.Inspection->ExitFocusedInspectionToWorld();
        EXPECT_FALSE(Game.Inspection->IsClearedAway(house.Object()));
        for (Component* gone : std::initializer_list<Component*>{&ada, &rowan, &raider, &house})
            gone->Object().Destroy();
        Frame();
    }
}

TEST_F(ResidentCutawayTest, WhatSomebodyWorksOnStaysAndCannotBeTapped)
{
    const SceneObject& tree = Game.World->GetTile({33, 30})->Resource()->Object();
    SettlerAgent& ada = AddResident("Ada", BehindTheTree());
    Game.Hud->SelectSettler(&ada);
    Game.Inspection->FocusCameraOn(&ada);
    Play(2);
    EXPECT_TRUE(Hidden(&tree).contains("Trunk"));

    GatherJob job;
    job.Target = Game.World->GetTile({33, 30})->Resource();
    // The state holds a plain pointer to this local job, so it has to be cleared before the job
    // goes out of scope. With the tree as its target the trunk returns, while the leaves stay cut
    // away because they still cover her.
    SettlerState::Of(ada).CurrentJob = &job;
    Play(0.5);
    EXPECT_FALSE(Hidden(&tree).contains("Trunk"));
    EXPECT_TRUE(Hidden(&tree).contains("Leaf Cluster"));
    WantsSave();
    for (const float height : {0.05f, 0.3f, 0.55f}) TapNow(ScreenOf(ada.Object().Position() + Vector3(0, height, 0)));
    EXPECT_FALSE(WantsSave()) << "no order";
    // It stays between two pieces of work, whatever happens elsewhere, but not for long.
    SettlerState::Of(ada).CurrentJob = nullptr;
    std::string message;
    // Queuing another job changes the board while she has none herself. That must not shorten the
    // time for which her tree stays: the trunk is there after 0.5 seconds and gone after 2.
    ASSERT_TRUE(Game.JobBoard->Queue(Game.World->ActiveResourceNodes().begin()->second, message)) << message;
    Play(0.5);
    EXPECT_FALSE(Hidden(&tree).contains("Trunk"));
    Play(1.5);
    EXPECT_TRUE(Hidden(&tree).contains("Trunk"));
}

// For a third of a second it lay alone in the grass.
TEST_F(ResidentCutawayTest, WhatIsMarkedInACloseUpShowsNoLonelyRing)
{
    ResourceNode& tree = *Game.World->GetTile({33, 30})->Resource();
    Game.Inspection->FocusCameraOn(&AddResident("Ada", BehindTheTree()));
    Play(2);
    std::string message;
    for (int i = 0; i < 3; ++i)
    {
        // The marker appears on a tree that is already cleared away, so it has to be hidden by the
        // first frame after the order. Three rounds show that marking the same tree again behaves
        // like the first time.
        ASSERT_TRUE(Game.JobBoard->Queue(&tree, message)) << message;
        Frame();
        EXPECT_FALSE(tree.Object().Child("GatherMarker")->Get<Renderer>()->IsDrawn()) << i;
        Game.JobBoard->Complete(Game.JobBoard->Jobs().back().get());
        Play(0.5);
    }
}

// Where the toolbar begins, more than the lowest seventh of the picture is covered.
TEST_F(ResidentCutawayTest, WhoeverKneelsBehindAFieldIsSeenWithAllOfIt)
{
    const Vector3 right = View->Object().Right(), ahead(-right.z, 0, right.x);
    PlacedBuilding& field = AddBuilding(BuildingKind::Farm, {0.5f, 0, 0.5f});
    SettlerAgent& ada = AddResident("Ada", {0.5f, 0, 0.5f});
    SettlerState::Of(ada).Workplace.Building = &field;
    SettlerState::Of(ada).Does({Doing::Farming, "Harvesting crops"});
    // One round puts her a unit behind the field, the other a unit before it, so the picture has
    // to fit both orders of field and figure.
    for (const float side : {1.0f, -1.0f})
    {
        ada.Object().SetPosition(field.Object().Position() + ahead * side);
        Game.Inspection->FocusCameraOn(&ada);
        Play(2);
        ASSERT_LT(ada.VisualRig()->Head()->Position().y, 0.6f) << "she kneels";
        // The point 0.7 units from the middle towards the camera stands for the near edge of the
        // field. The limit of 0.16 is a little more than a seventh, about 0.143, and keeps that
        // edge above the toolbar.
        const float nearEdge = View->ToViewport(field.Object().Position() - ahead * 0.7f).y;
        EXPECT_GT(nearEdge, 0.16f) << side;
        EXPECT_LT(View->ToViewport(ada.VisualRig()->Head()->Position()).y, 0.78f) << side;
    }
}

TEST_F(ResidentCutawayTest, InAFightOnlyWhatHidesOneOfTheTwoMakesWay)
{
    const Vector3 right = View->Object().Right(), ahead(-right.z, 0, right.x);
    SettlerAgent& ada = AddResident("Ada", {0.5f, 0, 0.5f});
    SettlerAgent& near = AddResident("Near", ada.Object().Position() - right);
    RaiderIncursionSystem& raids = Add<RaiderIncursionSystem>(Game.Raiders);
    raids.Configure(Game, {});
    RaiderAgent& raider = raids.Spawn({});
    raider.SetUpdating(false);
    raider.Object().SetPosition(ada.Object().Position() + right * 4.0f);
    // One house stands 1.2 units before the raider and covers it, the other stands 2 units behind
    // the line between the fighters and covers nobody. Only the first may open.
    const PlacedBuilding& before = AddShelter(raider.Object().Position() - ahead * 1.2f);
    const PlacedBuilding& behind = AddShelter(ada.Object().Position() + right * 2.0f + ahead * 2.0f);
    Game.Inspection->FocusCameraOn(&ada);
    Play(2);
    EXPECT_NE(Hidden(&near.Object()), Names());

    // Target and strike time together make it a fight. The view then widens beyond 1.25 to hold
    // both fighters, and the neighbour who was cleared away before comes back.
    SettlerState::Of(ada).RaiderTarget = &raider;
    SettlerState::Of(ada).CombatAttackPresentationUntil = 1e9;
    Play(2);
    EXPECT_GT(View->Size, 1.25f);
    EXPECT_NE(Hidden(&before.Object()), Names());
    for (const SceneObject* seen : {&behind.Object(), &near.Object(), &raider.Object(), &ada.Object()})
        EXPECT_EQ(Hidden(seen), Names()) << seen->Name();

    // A moment after the last strike the close-up is as before.
    SettlerState::Of(ada).CombatAttackPresentationUntil = 0;
    // The wide view is held after the last strike: still there after 1.5 seconds, back at about
    // 1.13 after 3.5. This keeps it from jumping in and out between strikes.
    Play(1.5);
    EXPECT_GT(View->Size, 1.25f);
    Play(2);
    EXPECT_NEAR(View->Size, 1.13f, 0.02f);
    EXPECT_NE(Hidden(&near.Object()), Names());

    // Also while it runs on from a fallen opponent.
    SettlerState::Of(ada).CombatAttackPresentationUntil = 1e9;
    Play(2);
    raider.Object().Destroy();
    // With the opponent gone she runs behind the house that covered nobody before. It has to open
    // for her now although the view is still the wide one of the fight.
    ada.Object().SetPosition(behind.Object().Position() + ahead * 1.2f);
    Play(0.5);
    EXPECT_GT(View->Size, 1.25f);
    EXPECT_NE(Hidden(&behind.Object()), Names());
}

TEST_F(ResidentCutawayTest, AWorkshopOpensDownToItsBenchAndOnlyForWhomItCovers)
{
    PlacedBuilding& workshop = AddBuilding(BuildingKind::Workshop, {0.5f, 0, 0.5f}, true);
    for (const bool isCovered : {true, false})
    {
        // A positive offset along both x and z puts her behind the workshop as the camera sees it,
        // a negative one before it. She works there in both rounds, so bench, anvil and footing
        // stay, and only the walls, window and door depend on whether they cover her.
        const float side = isCovered ? 0.75f : -0.75f;
        SettlerAgent& ada = AddResident("Ada", Vector3(0.5f + side, 0, 0.5f + side));
        SettlerState::Of(ada).Workplace.Building = &workshop;
        Game.Inspection->FocusCameraOn(&ada);
        Play(2);
        const Names hidden = Hidden(&workshop.Object());
        for (const char* part : {"Workshop Walls", "Workshop Window", "Workshop Door"})
            EXPECT_EQ(hidden.contains(part), isCovered) << part;
        for (const char* part : {"Workbench", "Anvil", "Workshop Footing"}) EXPECT_FALSE(hidden.contains(part)) << part;
        Game.Inspection->ExitFocusedInspectionToWorld();
        ada.Object().Destroy();
    }
}

TEST_F(ResidentCutawayTest, ACloseUpGoesToBedWithItsSubjectAndLeavesOthersTheirPlates)
{
    PlacedBuilding& home = AddShelter({0.5f, 0, 0.5f});
    SettlerAgent& ada = AddResident("Ada", {0.5f, 0, -0.5f});
    SettlerAgent& rowan = AddResident("Rowan", {12.5f, 0, 0.5f});
    ada.Record.HomeBuildingId = home.Data->BuildingId;
    Game.Inspection->FocusCameraOn(&ada);
    Play(20);
    EXPECT_TRUE(ada.IsFocusedInspectionActive()) << "it lasts until the player leaves it";

    // The offset puts the body a unit away from her object, so the view is centred only if it
    // follows the body. It is set before the sleep begins.
    SettlerState::Of(ada).Bed.BodyOffset = {0, 0.1f, 1};
    SettlerState::Of(ada).Begin(ResidentPause::Kind::Sleep, 1e9, {Doing::Sleeping, "Sleeping"});
    Play(2.5);
    EXPECT_FALSE(Hidden(&home.Object()).contains("Shelter Bed"));
    const Vector3 body = View->ToViewport(ada.InteractionPresentationWorldPosition());
    EXPECT_NEAR(body.x, 0.5f, 0.05f);

    // A new close-up replaces the old one within the call, so there is never more than one
    // resident in focus.
    Game.Inspection->FocusCameraOn(&rowan);
    EXPECT_FALSE(ada.IsFocusedInspectionActive());
    EXPECT_TRUE(rowan.IsFocusedInspectionActive());
}

TEST_F(ResidentCutawayTest, TheTownStaysWhileTheViewFliesInAndNobodyIsHiddenWhenItArrives)
{
    constexpr double Arrival = 0.45;
    const SceneObject& tree = Game.World->GetTile({33, 30})->Resource()->Object();
    const PlacedBuilding& house = AddShelter({-5.5f, 0, 5.5f});
    SettlerAgent& ada = AddResident("Ada", {-0.5f, 0, 0.5f});
    SettlerAgent& rowan = AddResident("Rowan", house.Object().Position() + Vector3(0.7f, 0, 0.7f));
    Game.Inspection->FocusCameraOn(&ada);
    // One frame after the start the house is still whole, because clearing waits until the view is
    // about to arrive.
    Frame();
    EXPECT_EQ(Hidden(&house.Object()), Names());
    // She runs behind it meanwhile.
    ada.Object().SetPosition(BehindTheTree());
    Play(Arrival);
    EXPECT_TRUE(Hidden(&tree).contains("Trunk"));

    // The next one stands behind the house.
    Game.Inspection->FocusCameraOn(&rowan);
    Play(Arrival);
    EXPECT_TRUE(Hidden(&house.Object()).contains("Continuous Timber Walls"));
    EXPECT_FALSE(Hidden(&tree).contains("Trunk"));
}

TEST_F(ResidentCutawayTest, AWiderCloseUpIsClearedAnew)
{
    // The lonely tree stands beside the picture, near enough to lose its leaves.
    const SceneObject& tree = Game.World->GetTile({33, 30})->Resource()->Object();
    const Vector3 right = View->Object().Right();
    // This puts her 2.7 units to the left of the tree and 2.4 units nearer to the camera, so the
    // tree does not cover her and keeps its trunk at first.
    SettlerAgent& ada = AddResident("Ada", tree.Position() - right * 2.7f - Vector3(-right.z, 0, right.x) * 2.4f);
    Game.Inspection->FocusCameraOn(&ada);
    Play(2);
    EXPECT_FALSE(Hidden(&tree).contains("Trunk"));
    // The negative step widens the picture until the tree would stand in it. The renderers are
    // then checked one by one, as the whole tree has to go and not just its leaves.
    Game.CameraController->Zoom(-0.5f);
    Play(0.6);
    for (const Renderer* renderer : tree.GetAll<Renderer>()) EXPECT_FALSE(renderer->IsDrawn());
}

TEST_F(ResidentCutawayTest, ACloseUpFollowsItsSubjectAndSurvivesItsEnd)
{
    SettlerAgent& ada = AddResident("Ada", {0.5f, 0, 0.5f});
    SettlerAgent& near = AddResident("Near", {8.5f, 0, 0.5f});
    Game.Inspection->FocusCameraOn(&ada);
    Play(1.5);
    EXPECT_EQ(Hidden(&near.Object()), Names());
    // The distance to the neighbour falls from 8 units to 5, so the area to clear has to move
    // along with the subject.
    ada.Object().SetPosition({3.5f, 0, 0.5f});
    Play(0.5);
    EXPECT_NE(Hidden(&near.Object()), Names());

    // Whoever comes near later makes way as well.
    SettlerAgent& passer = AddResident("Passer", {15.5f, 0, 0.5f});
    Play(0.5);
    EXPECT_EQ(Hidden(&passer.Object()), Names());
    passer.Object().SetPosition({5.5f, 0, 0.5f});
    Play(0.5);
    EXPECT_NE(Hidden(&passer.Object()), Names());

    ada.Object().Destroy();
    Play(0.5);
    EXPECT_FALSE(Game.Inspection->IsResidentInspectionActive());
    EXPECT_EQ(Hidden(), Names());
    // Losing the subject ends the resident's inspection and brings everything back, but there is
    // still a close-up to leave, so this returns true.
    EXPECT_TRUE(Game.Inspection->ExitFocusedInspectionToWorld());
}

TEST_F(ResidentCutawayTest, ABuildingsCloseUpNamesItAndShowsIt)
{
    PlacedBuilding& shelter = AddShelter({0.5f, 0, 0.5f});
    PlacedBuilding& neighbor = AddShelter({1.6f, 0, 0.5f});
    Game.Inspection->FocusCameraOn(&shelter.Object(), "Shelter");
    EXPECT_EQ(Toast(), "Close-up on Shelter. Nearby shelter and natural cover clear briefly.");
    EXPECT_FALSE(Game.Inspection->IsResidentInspectionActive());
    Play(1);
    // The building in focus stays whole, with its roof, while the neighbour 1.1 units away is
    // cleared down to its foundation.
    EXPECT_EQ(Hidden(&shelter.Object()), Names());
    EXPECT_TRUE(Hidden(&neighbor.Object()).contains("Stone Foundation"));
    EXPECT_TRUE(Hidden(&neighbor.Object()).contains("Roof Left"));
}
