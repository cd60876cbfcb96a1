#pragma once

#include "engine/core/SceneObject.h"
#include "game/appearance/SettlerVisualRig.h"
#include "game/residents/SettlerAgent.h"

#include <string>
#include <vector>

// The inside of a figure: what body/ builds and motion/ moves. Whatever a figure does not have reads as none and is
// skipped; a visitor has no tools, for example.
//
// Lengths under modelRoot are in model units, AdultWorldScale of a unit of the world each. The figure looks to +z, its
// right side is +x.
namespace Engine
{
class Renderer;
}

namespace Vantreth
{
class ImportedBody;

struct SettlerVisualRig::Fields
{
    using Pivot = Handle<SceneObject>;
    using Prop = Handle<SceneObject>;

    static constexpr float AdultWorldScale = 0.66f;
    // The ground under the soles, in the figure's own space.
    static constexpr float GroundHeight = -0.067f;

    // ---- Who it is
    Handle<SettlerAgent> agent;
    FamilyLifeStage visualStage = FamilyLifeStage::Adult;
    int inspectionStanceSign = 1;
    // Seconds that this figure is ahead of all others in its breath and steps.
    float animationOffset = 0;
    std::string faceDetailName = "natural features";
    std::string appearanceSummary = "A distinct frontier look";
    std::string portraitIdentitySummary = "Unique frontier resident";
    float worldHeight = 1.2f;

    // ---- The body. Every pivot is turned about its own place and rests without a turn
    Pivot modelRoot;
    // From the soles to the hips, and the height of the torso above them.
    float hipHeight = 0;
    float torsoHeight = 0;
    float limbWidth = 0;
    float headRadius = 0;
    Pivot torso;
    Vector3 torsoBaseScale{1};
    // At the middle of the head; face and hair hang on it.
    Pivot head;
    Pivot leftArm, rightArm;
    Pivot leftElbow, rightElbow;
    Pivot leftLeg, rightLeg;
    Pivot leftKnee, rightKnee;
    // Boots; they turn about their ankles.
    Pivot leftFoot, rightFoot;
    // What the hands hold hangs here.
    Pivot leftHandGrip, rightHandGrip;
    // Where a hand closes, from its elbow.
    Vector3 handPlace{0};
    // Is seen instead of the body that is built here; nearly always none.
    Handle<ImportedBody> importedBody;

    // ---- The face
    // All of it. Left out where it is too small to be seen.
    Pivot face;
    Pivot leftEye, rightEye;
    Vector3 leftEyeScale{1}, rightEyeScale{1};
    Pivot leftIris, rightIris;
    Vector3 leftIrisBasePosition{0}, rightIrisBasePosition{0};
    Pivot leftBrow, rightBrow;
    // How each brow grows, in degrees about z; the mood adds to it.
    float leftBrowTilt = 0, rightBrowTilt = 0;
    // Each half of the mouth turns about the middle, and its corner turns further.
    Pivot leftMouth, rightMouth;
    Pivot leftMouthCorner, rightMouthCorner;

    // ---- On the ground
    Pivot contactShadow;
    Vector3 contactShadowRestScale{1};
    Pivot selectionRing;
    Vector3 selectionRingBaseScale{1};

    // ---- What it carries and holds; all of it hidden until it is shown. Load and bowl belong midway between the
    // hands, the bucket into the right one; tools/CarriedProps.h shows the load
    Prop hauledMaterials, hauledWood, hauledStone;
    Pivot hauledLeftHandGrip, hauledRightHandGrip;
    Prop carriedGame, carriedCrop, carriedBucket, bucketWater;
    Prop constructionTool;
    Pivot constructionSecondHandGrip;
    Prop axeTool;
    Pivot axeSecondHandGrip;
    Quaternion axeToolRestRotation{1, 0, 0, 0};
    Prop pickaxeTool;
    Pivot pickaxeSecondHandGrip;
    Quaternion pickaxeToolRestRotation{1, 0, 0, 0};
    Prop fieldDressingKnife;
    Prop huntingTool, swordTool, spearTool, shieldTool;
    Prop mealProp, mealSteam;
    Prop mealDelightMarker, socialMarker;
    // What stands in the bubble beside its head: one of them at a time.
    Prop chatSign, helpSign, celebrationSign, amendsSign, quarrelSign;

    // ---- From frame to frame
    // Axe or pickaxe are still in its hands until they have recoiled, whatever it does by then.
    bool wasHarvesting = false;
    bool wasMining = false;
    bool lastSleepingPose = false;
    // How long its pose has not moved, in game time and in real time.
    float missedSeconds = 0, missedRealSeconds = 0;
    // Where its object was and looked in the last frame.
    Vector3 previousWorldPosition{0};
    Quaternion previousWorldRotation{1, 0, 0, 0};
    bool hasWorldSample = false;
    // Unscaled seconds.
    double locomotionPresentationUntil = 0;
    // Game time of its last blow.
    double strikeBegan = -100;
    bool wasStriking = false;

    // ---- How far it has come on its way from pose to pose
    // Where it looks, without its lean; lying down turns it, too.
    Quaternion facing{1, 0, 0, 0};
    // The upper body forward from the hips, in degrees.
    float lean = 0;
    // What it covers in a second, in lengths of its legs, and how far it has come in its two steps, 0..1.
    float pace = 0;
    float steps = 0;
    // 0 stands, 1 is in the middle of its way: its feet are where its steps want them, without any delay.
    float inStep = 0;
    // How far it is off the ground, and how steeply its heels are raised.
    float air = 0;
    float leftSole = 0, rightSole = 0;
    // 0 upright, 1 in bed.
    float lying = 0;
    // The weight on one leg, in the figure's own space.
    Vector3 sway{0};
    // How firmly the left hand holds what the right one swings, 0..1.
    float secondHandHold = 0;
    // The same for both hands in the soil.
    float soilHold = 0;
    // None sleeps on the ground.
    Handle<SceneObject> bed;
    bool isBedInShelter = false;

    // ---- What an animated model is to play
    bool importedResidentMoving = false;
    int importedResidentAction = 0;

    // ---- The player's attention
    bool inspectionSelected = false;
    // It has time for the player.
    bool isCalm = true;
    // Unscaled seconds.
    double focusedInspectionUntil = 0;
    bool focusedPortraitSurfaceActive = false;
    bool selectedResidentSurfaceActive = false;
    // All below modelRoot, hidden ones included.
    std::vector<Handle<Renderer>> portraitSurfaceRenderers;

    // ---- Told from outside, for figures without a resident
    bool externalPresentation = false;
    bool externalCombatant = false;
    bool externalMoving = false;
    int externalWeaponStyle = 0;
    // Game time.
    double externalAttackUntil = 0;
};
}
