/*
 * Checks the life and the geometry of order markers in a small colony, without reading pixels.
 * Markers are made through static calls, so the tests find them again in the scene, by type or by
 * the names of their parts. Time is moved on by hand: some effects must show at once after the
 * call, others after a few frames or once the marker has run out. The later tests place targets
 * through the camera and check that sign, stem and text fit the screen.
 */
#include "engine/core/Scene.h"
#include "engine/draw/Camera.h"
#include "engine/draw/LineRenderer.h"
#include "engine/draw/WorldText.h"
#include "game/camera/ResidentInspection.h"
#include "game/input/ContextualOrderPulse.h"
#include "tests/support/SmallColony.h"

#include <gtest/gtest.h>

using namespace Vantreth;
using Pulse = ContextualOrderPulse;

namespace
{
struct OrderPulseTest : testing::Test, SmallColony
{
    static std::size_t Count() { return Scene::All<Pulse>().size(); }
    // Gives null when no such part exists, which the last test uses to show that a label was not
    // made.
    static const SceneObject* Part(const char* name) { return Scene::Find(name); }

    // Plain scene objects are enough, since a marker needs no more than something to stand on and
    // somewhere to come from.
    SceneObject& target = SceneObject::Create("Target");
    SceneObject& source = SceneObject::Create("Source");
};
}

TEST_F(OrderPulseTest, ShortAnswersMayOverlapALabelledOneIsAlone)
{
    // Short answers do not replace one another, so two quick taps leave two markers.
    Pulse::Show({1, 0, 0}, ContextualOrderKind::Move);
    Pulse::Show({2, 0, 0}, ContextualOrderKind::Place);
    EXPECT_EQ(Count(), 2u);
    Pulse::ShowLabeledConfirmation(&target, ContextualOrderKind::Work, &source, " wood duty ", 2.25f);
    EXPECT_EQ(Count(), 3u);
    EXPECT_EQ(Scene::First<WorldText>()->Text, "WOOD DUTY");
    Play(0.5);
    // The next short answer takes the labelled one away at once; no frame passes before the check.
    Pulse::Show({2, 0, 0}, ContextualOrderKind::Place);
    EXPECT_EQ(Scene::First<WorldText>(), nullptr);

    // By now the short answers have run out as well.
    Play(1.1);
    EXPECT_EQ(Count(), 0u);
}

TEST_F(OrderPulseTest, AGuideFollowsAndKeepsItsLine)
{
    SceneObject* found = nullptr;
    ContextualOrderKind kind{};
    Pulse::ShowLabeledConfirmation(&target, ContextualOrderKind::Work, &source, "x", 1);
    // A labelled confirmation has a target too but does not count as a guide.
    EXPECT_FALSE(Pulse::TryGetActiveGuideTarget(found, kind));
    Pulse::ShowGuide(&target, ContextualOrderKind::Hunt, &source, "x", 1);
    EXPECT_TRUE(Pulse::TryGetActiveGuideTarget(found, kind));
    EXPECT_EQ(found, &target);
    EXPECT_EQ(kind, ContextualOrderKind::Hunt);

    // Moved after the guide was made, so the numbers below show that it follows both ends: the
    // marker sits 0.08 above the target, the line starts 0.18 above the source and ends 0.12 above
    // the target.
    target.SetPosition({3, 1, 0});
    source.SetPosition({0, 1, 4});
    Play(5);
    const LineRenderer& line = *Scene::First<LineRenderer>();
    EXPECT_EQ(Scene::First<Pulse>()->Object().Position(), Vector3(3, 1.08f, 0));
    EXPECT_LT(glm::distance(line.Start.Position, Vector3(0, 1.18f, 4)), 0.001f);
    EXPECT_LT(glm::distance(line.Finish.Position, Vector3(3, 1.12f, 0)), 0.001f);
    // After five seconds the line is still opaque; two seconds later more than half of it has
    // faded.
    EXPECT_EQ(line.Start.Color.A, 1);
    Play(2);
    EXPECT_LT(line.Start.Color.A, 0.5f);

    // A target that is gone is no target.
    target.Destroy();
    // Asked straight after the target is destroyed, before any frame could tidy the guide away.
    EXPECT_FALSE(Pulse::TryGetActiveGuideTarget(found, kind));
    Play(1.1);
    EXPECT_EQ(Count(), 0u);
}

TEST_F(OrderPulseTest, ACloseUpStaysFreeOfMarkers)
{
    Pulse::ShowGuide(&target, ContextualOrderKind::Work, nullptr, "x", 1);
    SettlerAgent& ada = AddResident("Ada", {0, 0, 0});
    // Entering the close-up removes the guide, and orders given while it lasts make no marker.
    Game.Inspection->FocusCameraOn(&ada);
    EXPECT_EQ(Count(), 0u);
    Pulse::ShowGuide(&target, ContextualOrderKind::Work, nullptr, "x", 1);
    Pulse::Show({0, 0, 0}, ContextualOrderKind::Work);
    EXPECT_EQ(Count(), 0u);
    Game.Inspection->ExitFocusedInspectionToWorld();
    // The count of 1 also shows that the guides refused before do not come back with the world
    // view.
    Pulse::Show({0, 0, 0}, ContextualOrderKind::Work);
    EXPECT_EQ(Count(), 1u);
}

TEST_F(OrderPulseTest, ALabelCanBeReadFromFarAwayAndStaysOnItsPlate)
{
    SetScreen(1920, 1080);
    for (const char* text : {"go", "hunt in progress", "a label that is longer than any other"})
    {
        Pulse::ShowGuide(&target, ContextualOrderKind::Hunt, nullptr, text, 1);
        for (const float zoom : {2.0f, 7.0f, 17.0f})
        {
            // Size is half the height the camera sees, so at zoom 7 a world unit covers 1080 / 14,
            // about 77 pixels. The label has to grow with the zoom to stay readable.
            View->Size = zoom;
            Frames(2);
            const WorldText& words = *Scene::First<WorldText>();
            const Affine place = words.Object().World();
            const float pixelsPerUnit =
                1080 / (2 * zoom) * glm::distance(place.Point({1, 0, 0}), place.Point({0, 0, 0}));
            float em = 0;
            // Measure also fills in em, so it must run before em is used. The limit is 1.5 * 11.9
            // = 17.85 pixels.
            const Vector2 size = words.Measure(em);
            EXPECT_GT(em * pixelsPerUnit, 1.5f * 11.9f) << text << " at zoom " << zoom;
            EXPECT_GT(Part("Guide Target Label Back")->LocalScale().x, size.x + 0.1f) << text;
        }
    }
}

TEST_F(OrderPulseTest, ASignAtTheEdgeSlidesInwardsAndStaysTiedToItsTarget)
{
    for (const Vector2& screen : {Vector2(1280, 720), Vector2(2340, 1080), Vector2(1080, 2400)})
        for (const Vector2& place : {Vector2(0.01f, 0.5f), Vector2(0.99f, 0.5f), Vector2(0.5f, 0.97f)})
        {
            SetScreen(static_cast<int>(screen.x), static_cast<int>(screen.y));
            const Ray ray = View->ScreenRay(place * screen);
            // Follows the ray to the ground at y = 0. From a height of 10 with a direction of -0.5
            // in y, 10 / -0.5 is -20, and subtracting it goes 20 units forward.
            target.SetPosition(ray.Origin - ray.Direction * (ray.Origin.y / ray.Direction.y));
            Pulse::ShowGuide(&target, ContextualOrderKind::Blocked, nullptr, "storage needed", 2.25f);
            Frames(3);
            const Affine sign = Part("Guide Target Label Back")->World();
            // Tests the four corners of the plate; viewport coordinates run from 0 to 1 across the
            // screen.
            for (const float x : {-0.5f, 0.5f})
                for (const float y : {-0.5f, 0.5f})
                {
                    const Vector3 corner = View->ToViewport(sign.Point({x, y, 0}));
                    EXPECT_TRUE(corner.x > 0 && corner.x < 1 && corner.y > 0 && corner.y < 1) << corner.x << corner.y;
                }
            // From the one to the other.
            const Affine stem = Part("Guide Callout Stem")->World();
            EXPECT_LT(glm::distance(stem.Point({0, -0.5f, 0}), target.Position()), 0.5f);
            // Compared in screen pixels, so a difference in depth between stem and plate does not
            // count. The limit is 0.4 world units at the current zoom.
            const Vector2 top(View->ToScreen(stem.Point({0, 0.5f, 0}))), middle(View->ToScreen(sign.Position));
            EXPECT_LT(glm::distance(top, middle), 0.4f * View->View().PixelsPerUnit);
        }
}

// Once it seemed to name the rocks that stand there.
TEST_F(OrderPulseTest, ASignAtTheEdgePointsToATargetOutside)
{
    SetScreen(1280, 720);
    // Places are shares of the screen with y counted from the bottom; values below 0 or above 1
    // lie outside. The side that is passed furthest picks the arrow: (1.3, 1.1) is 0.3 beyond the
    // right and 0.1 beyond the top, so it points right.
    const std::pair<Vector2, const char*> cases[] = {{{0.5f, 0.5f}, "TAP TREE"},    {{0.02f, 0.9f}, "TAP TREE"},
                                                     {{-0.2f, 0.5f}, "← TAP TREE"}, {{1.3f, 1.1f}, "→ TAP TREE"},
                                                     {{0.5f, -0.1f}, "↓ TAP TREE"}, {{-0.1f, 1.5f}, "↑ TAP TREE"}};
    // One guide serves all the cases, so its text has to gain and change its arrow while it is
    // showing.
    Pulse::ShowGuide(&target, ContextualOrderKind::Work, nullptr, "tap tree", 2.25f);
    for (const auto& [place, text] : cases)
    {
        const Ray ray = View->ScreenRay(place * Vector2(1280, 720));
        target.SetPosition(ray.Origin - ray.Direction * (ray.Origin.y / ray.Direction.y));
        Frames(2);
        const WorldText& words = *Scene::First<WorldText>();
        EXPECT_EQ(words.Text, text);
        float em = 0;
        // The arrow makes the text wider, and the plate must be fitted again: text width plus
        // 0.16.
        EXPECT_NEAR(Part("Guide Target Label Back")->LocalScale().x, words.Measure(em).x + 0.16f, 0.001f) << text;
    }
}

TEST_F(OrderPulseTest, TheHeightOfALabelStaysInReach)
{
    // Heights are held between 0.9 and 2.6, and the label sits 0.08 above that: 3.0 becomes 2.68,
    // 0.5 becomes 0.98, 1.25 becomes 1.33. The marker's width does not depend on it.
    for (const auto& [asked, given] : {std::pair{3.0f, 2.6f}, {0.5f, 0.9f}, {1.25f, 1.25f}})
    {
        Pulse::ShowGuide(&target, ContextualOrderKind::Blocked, nullptr, "storage needed", asked);
        EXPECT_FLOAT_EQ(Part("Guide Target Label")->LocalPosition().y, given + 0.08f);
        EXPECT_FLOAT_EQ(Part("Elevated Order Marker")->LocalScale().x, 0.075f);
        Frame();
    }
    // A text of blanks is trimmed to nothing, and the guide then comes without a label.
    Pulse::ShowGuide(&target, ContextualOrderKind::Work, nullptr, "  ", 1);
    Frame();
    EXPECT_EQ(Part("Guide Target Label"), nullptr);
}
