/*
 * Checks that the badge over an unfinished building neither hides a resident standing around it
 * nor has letters of another size than the resident's name. Both tests move the camera or the
 * resident by hand, let the game play on so that the badge can adjust, and then measure it in
 * world units.
 */
#include "game/buildings/ConstructionBadge.h"

#include "engine/draw/Camera.h"
#include "engine/draw/WorldText.h"
#include "engine/input/Screen.h"
#include "engine/math/Rotation.h"
#include "game/appearance/SettlerVisualRig.h"
#include "game/appearance/plates/StandingName.h"
#include "game/camera/VantrethCameraController.h"
#include "tests/game/residents/ResidentFixture.h"

using namespace Vantreth;

namespace
{
struct ConstructionBadgeTest : ResidentTest
{
    // Ada and the camera stop updating, so that they stay where a test puts them while Play runs.
    // The members below are already initialised here, in the order of their declaration, and the
    // site needs the middle before it.
    ConstructionBadgeTest()
    {
        ada.SetUpdating(false);
        Game.CameraController->SetUpdating(false);
        StateOf(ada).Workplace.Building = &site;
        badge = site.Object().Find("Blueprint Status");
    }

    const Vector3 middle = Game.World->GetStandingPosition({30, 30});
    SettlerAgent& ada = Settle("Ada");
    PlacedBuilding& site = AddBuilding(BuildingKind::Shelter, middle, false);
    const SceneObject* badge = nullptr;
};
}

TEST_F(ConstructionBadgeTest, CoversNobodyWhoBuildsBehindIt)
{
    for (const float yaw : {45.0f, 135.0f, 225.0f, 315.0f})
        for (const Vector3& aside : {Vector3(1, 0, 0), Vector3(1, 0, 1), Vector3(0, 0, 1), Vector3(-1, 0, 1),
                                     Vector3(-1, 0, 0), Vector3(-1, 0, -1), Vector3(0, 0, -1), Vector3(1, 0, -1)})
        {
            SceneObject& eye = View->Object();
            eye.SetRotation(FromEuler(VantrethCameraController::WorldPitch, yaw, 0));
            ada.Object().SetPosition(middle + aside);
            Play(0.5);
            const Vector2 half = badge->Get<StandingName>()->HalfSize();
            for (const float share : {0.2f, 0.6f, 1.0f})
            {
                const Vector3 way =
                    middle + aside + Vector3(0, share * ada.VisualRig()->WorldHeight(), 0) - badge->Position();
                // Projects the way from the badge to a point on Ada onto the right and up axes of
                // the camera. The point is covered when both distances are inside the half size;
                // depth plays no part. The small margin lets a point touch the upper or lower
                // edge.
                EXPECT_FALSE(std::abs(glm::dot(way, eye.Right())) < half.x &&
                             std::abs(glm::dot(way, eye.Up())) < half.y - 0.001f)
                    << "from " << yaw << " with Ada at " << aside.x << ", " << aside.z << ", up to " << share;
            }
        }
}

// Once its letters were half as high as those of names where a grown colony opens.
TEST_F(ConstructionBadgeTest, HasTheLettersOfNames)
{
    const int width = Screen::Width(), height = Screen::Height();
    const auto letters = [](const SceneObject& text) {
        // The length is that of one local unit in the world, so the scale counts: an em of 2 at
        // scale 0.5 gives 1.
        return text.Get<WorldText>()->EmSize() * glm::length(text.PointToWorld({0, 1, 0}) - text.Position());
    };
    for (const auto& [wide, high] : {std::pair{1280, 720}, std::pair{2340, 1080}, std::pair{1080, 2400}})
        for (const float zoom : {VantrethCameraController::MinimumZoom, VantrethCameraController::EstablishedWorldZoom,
                                 VantrethCameraController::MaximumZoom})
        {
            Screen::SetSize(wide, high);
            View->Size = zoom;
            Play(1);
            const float name = letters(*ada.Object().Find("Name"));
            EXPECT_NEAR(letters(*badge), name, 0.02f * name) << wide << " at " << zoom;
        }
    // The screen size is shared by the whole program and would otherwise leak into later tests.
    Screen::SetSize(width, height);
}
