#include "engine/core/Time.h"
#include "engine/draw/Camera.h"
#include "engine/math/Numbers.h"
#include "engine/math/Rotation.h"
#include "game/appearance/DoingLooks.h"
#include "game/appearance/motion/AnimationChoice.h"
#include "game/appearance/motion/Beds.h"
#include "game/appearance/motion/Figures.h"
#include "game/appearance/motion/HarvestSwing.h"
#include "game/appearance/motion/HeldThings.h"
#include "game/appearance/motion/LivingFace.h"
#include "game/appearance/motion/Portrait.h"
#include "game/economy/ResourceKind.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <optional>

// A resident shows what it does: its activity chooses pose, tools and face.
namespace Vantreth
{
using Fields = SettlerVisualRig::Fields;

namespace
{
float Wave(double angle) { return static_cast<float>(std::sin(angle)); }

class ResidentFrame
{
public:
    ResidentFrame(Fields& fields, SettlerAgent& resident)
        : fields(fields), resident(resident), clock(fields), acts(FigureOf(resident.WhatItDoes()))
    {}

    void Run()
    {
        Look();
        resident.SetWeaponReadiedPresentation(acts.Fights || acts.Chops || acts.Mines || acts.DressesGame ||
                                              acts.Builds);
        if (WaitsOutOfSight()) return;
        const HeldThings things = Things();
        Show(fields, things);

        if (acts.Farms && works && !travels && !sleeps && !things.HasLoad()) soil = SoilAhead();
        LieDownOrRise();
        Settle(fields, clock, {PoseWith(things), HeadTurn(), isCalm, inPortrait, StepAhead()});
        UseTool(things);
        PlaceInHands(fields, things, clock);
        PlaceOnGround(fields);
        ShowMarkers();
        ChooseAnimation(fields,
                        {travels || acts.Walks, acts.IsBusy(), IsInCompany(), strikes, sleeps, acts.Chops, acts.Mines});

        Breathe(fields, clock.Phase, 0.008f, 2);
        UpdateContactShadow(fields, clock, travels, acts.Rests);
        MoveFace(fields, clock, FeltMood());
        SizeSelectionBrackets(fields, clock);
    }

private:
    // In a large town most people are out of the picture. There each moves only now and then, but as far as it would
    // have come: roofs open for whoever sits behind them, and the view may move on.
    bool WaitsOutOfSight()
    {
        // As far as its shadow reaches, and the bubble beside its head.
        constexpr float Reach = 2;
        constexpr int FramesBetweenPoses = 8;
        const Camera* const camera = Camera::Main();
        const std::uint64_t turn = Time::Frame() + ChosenPlace(resident.AppearanceSeed(), FramesBetweenPoses);
        const bool waits =
            turn % FramesBetweenPoses != 0 && camera && !camera->View().Meets(resident.Object().Position(), Reach);
        clock.Seconds += fields.missedSeconds;
        clock.RealSeconds += fields.missedRealSeconds;
        fields.missedSeconds = waits ? clock.Seconds : 0;
        fields.missedRealSeconds = waits ? clock.RealSeconds : 0;
        return waits;
    }

    void Look()
    {
        sleeps = resident.IsSleeping();
        travels = FollowObject(fields) && !sleeps;
        // Somebody squeezes past: nobody gets up for that.
        constexpr float Nudged = 2.2f;
        const bool isDown = !acts.Walks && (acts.Rests || acts.Farms || acts.DressesGame);
        if (isDown && !resident.IsTraversingPath() && fields.pace < Nudged) travels = false;
        FinishSwing();
        harvests = acts.Chops || acts.Mines;
        hauls = !harvests && (acts.Hauls || resident.CarriedResourceAmount() >= 1);
        const bool walks = acts.Walks || travels || resident.IsTraversingPath();
        works = acts.IsBusy() && !acts.Walks;
        // Whoever is in company looks at the other one. From a close-up that one is cleared away.
        const bool isFocused = Time::Unscaled() < fields.focusedInspectionUntil;
        const bool isInCompany = IsInCompany(), isLoaded = hauls || resident.CarriedGameFood() >= 1;
        isCalm = !sleeps && !walks && !acts.IsBusy() && (isInCompany ? isFocused : !isLoaded);
        // Whoever sits, eats or talks goes on with it, and only shows its face.
        inPortrait = isCalm && isFocused && !isInCompany && !acts.Rests && !acts.Eats;
    }

    bool IsInCompany() const { return acts.Talks || acts.Argues; }

    // Wood and stone are carried away one frame after the hit, and whoever has slain something turns to it at once; but
    // axe, pickaxe and sword still have to come back.
    void FinishSwing()
    {
        strikes = resident.IsAttackPresentationActive() && !sleeps;
        if (strikes) acts.Fights = true;
        if (strikes && !fields.wasStriking) fields.strikeBegan = Time::Scaled();
        fields.wasStriking = strikes;
        if (!acts.Chops && !acts.Mines && fields.wasHarvesting &&
            resident.NaturalHarvestImpactAge() < HarvestRecoilSeconds)
        {
            acts = {};
            acts.Chops = !fields.wasMining;
            acts.Mines = fields.wasMining;
        }
        fields.wasHarvesting = acts.Chops || acts.Mines;
        fields.wasMining = acts.Mines;
    }

    HeldThings Things() const
    {
        HeldThings things;
        // Nobody talks to the player's face with planks in its arms.
        if (sleeps || inPortrait || (isCalm && IsInCompany())) return things;
        things.Game = resident.CarriedGameFood() >= 1 && !resident.IsReturningCrop();
        things.Crops = resident.IsReturningCrop();

        if (acts.Fights && resident.HasIronSword()) things.Weapon = HeldWeapon::Sword;
        else if (acts.Fights && resident.HasHuntingBow()) things.Weapon = HeldWeapon::Bow;
        else if (acts.Chops) things.Axe = true;
        else if (acts.Mines) things.Pickaxe = true;
        else if (acts.Builds) things.Hammer = true;
        else if (acts.DressesGame) things.Knife = true;
        if (things.HasTool()) return things;

        things.Bowl = acts.Cooks || acts.Eats;
        if (things.Bowl) return things;

        const bool carries = resident.CarriedResourceAmount() >= 1;
        const ResourceKind kind = resident.CarriedResourceKind();
        const bool carriesWater = carries && kind == ResourceKind::Water;
        things.Bucket = acts.DrawsWater || carriesWater;
        things.Water = carriesWater;
        things.Wood = hauls && !things.Bucket && (!carries || kind == ResourceKind::Wood);
        things.Stone = hauls && !things.Bucket && (!carries || kind != ResourceKind::Wood);
        return things;
    }

    // A heart for the favorite meal, and a bubble while people talk.
    void ShowMarkers() const
    {
        const bool isSeen = !sleeps && !inPortrait;
        const Vector3 head = HeadPlace(fields);
        const auto show = [&](SceneObject* marker, bool isShown) {
            if (!marker) return;
            marker->SetActive(isShown && isSeen);
            if (isShown) marker->SetLocalPosition(head);
        };
        const bool isInCompany = IsInCompany();
        show(fields.socialMarker, isInCompany);
        // Grows on the way from a close-up to the whole town, so that it can be read in both.
        if (const Camera* camera = isInCompany && fields.socialMarker ? Camera::Main() : nullptr)
            fields.socialMarker->SetLocalScale(Vector3(std::clamp(camera->Size / 4, 1.0f, 2.5f)));
        ChooseSign();
        show(fields.mealDelightMarker, acts.Delights);
        if (acts.Delights && fields.mealDelightMarker)
            fields.mealDelightMarker->SetLocalScale(Vector3(0.92f + 0.08f * Wave(3.1 * clock.Phase)));
    }

    // Whoever sees two people from afar shall know whether they are friends.
    void ChooseSign() const
    {
        const SceneObject* const chosen = acts.Argues        ? fields.quarrelSign
                                          : acts.MakesAmends ? fields.amendsSign
                                          : acts.Celebrates  ? fields.celebrationSign
                                          : acts.Helps       ? fields.helpSign
                                                             : fields.chatSign;
        for (SceneObject* sign :
             {fields.chatSign, fields.helpSign, fields.celebrationSign, fields.amendsSign, fields.quarrelSign})
            if (sign) sign->SetActive(sign == chosen);
    }

    // ---- The pose

    BodyPose PoseWith(const HeldThings& things) const
    {
        if (sleeps) return Poses::Sleeping();
        if (inPortrait) return PortraitStance(fields, clock.RealPhase);

        const bool talks = IsInCompany();
        BodyPose pose = travels      ? StepPose(fields)
                        : acts.Rests ? Poses::Sitting(clock.Phase, LegsOf(fields))
                        : talks      ? Poses::Talking(clock.Phase, acts.Argues)
                        : works      ? Work(things)
                                     : Poses::Idle(clock.Phase);
        // Legs go on, whatever the arms have to do.
        if (travels && (harvests || strikes)) pose.Arms = Work(things).Arms;
        else if (travels && talks) pose.Arms = Poses::Talking(clock.Phase, acts.Argues).Arms;
        if (things.HasLoad()) pose.Arms = Poses::HoldingLoad();
        if (things.Bowl) pose.Arms = Poses::HoldingBowl(acts.Eats ? std::max(0.0f, Wave(3.4 * clock.Phase)) : 0);
        if (travels && things.HasTool() && !harvests && !strikes)
            pose.Arms.Right = {-12, 0, 12}, pose.Arms.RightElbow = {-76, 0, 0};
        if (things.Bucket) pose.Arms.Right = {pose.Arms.Right.x / 4, 0, 11}, pose.Arms.RightElbow = {-8, 0, 0};
        return pose;
    }

    BodyPose Work(const HeldThings& things) const
    {
        if (acts.Fights) return Poses::Fighting(things.Weapon, StrikeProgress());
        if (harvests) return Poses::Harvesting(Swing(), acts.Mines);
        if (acts.Builds) return Poses::Building(clock.Phase);
        if (acts.DressesGame) return Poses::DressingGame(clock.Phase, LegsOf(fields));
        if (acts.Farms) return Poses::Farming(clock.Phase, LegsOf(fields));
        if (acts.Crafts) return Poses::Crafting(clock.Phase);
        return Poses::Idle(clock.Phase);
    }

    float StrikeProgress() const
    {
        constexpr double StrikeSeconds = 0.68;
        return Clamp01(static_cast<float>((Time::Scaled() - fields.strikeBegan) / StrikeSeconds));
    }

    // Trees and stones tell how far the swing is. Those who work at a camp or a quarry keep a time of their own.
    float Swing() const
    {
        constexpr double OwnSeconds = 2.2;
        const float age = resident.NaturalHarvestImpactAge();
        const float progress = resident.NaturalHarvestCycleProgress();
        if (progress > 0 || age < HarvestRecoilSeconds) return HarvestSwingValue(progress, acts.Mines, age);
        if (resident.GatherTarget()) return HarvestSwingValue(0, acts.Mines, age);
        const double time = clock.Phase - std::floor(clock.Phase / OwnSeconds) * OwnSeconds;
        return HarvestSwingValue(static_cast<float>(time / OwnSeconds), acts.Mines, static_cast<float>(time));
    }

    // The arms make most of the arc; at its top the tool stands clear of the head. The left hand holds on at the
    // handle's end, or draws the bow.
    void UseTool(const HeldThings& things) const
    {
        const auto swing = [&](SceneObject* tool, const Quaternion& rest, bool isUsed, float atTop, float atHit) {
            if (!isUsed) return;
            const float degrees = Blend(atTop, atHit, (Swing() + 1) / 2);
            Ease(tool, rest * FromEuler(degrees, 0, 0), 1 - std::exp(-26 * clock.Seconds));
        };
        swing(fields.axeTool, fields.axeToolRestRotation, things.Axe, 42, 14);
        swing(fields.pickaxeTool, fields.pickaxeToolRestRotation, things.Pickaxe, 58, 36);

        constexpr Vector3 HandleEnd(0, -0.13f, 0);
        const bool aims = things.Weapon == HeldWeapon::Bow && works && !travels;
        const SceneObject* const tool = things.Axe       ? fields.axeTool
                                        : things.Pickaxe ? fields.pickaxeTool
                                        : aims           ? fields.huntingTool
                                                         : nullptr;
        HoldWithBothHands(fields, tool, aims ? Poses::StringHand(StrikeProgress()) : HandleEnd, clock.Seconds);
        DigWithBothHands(fields, soil, clock.Phase, clock.Seconds);
    }

    // The nearest soil of its field. Without one it digs where it kneels.
    Vector3 SoilAhead() const
    {
        constexpr float HalfField = 0.38f, SoilHeight = 0.06f, Nearest = 0.3f;
        const SceneObject* const field = resident.WorkObject();
        const SceneObject* const model = field ? field->Child("Completed Model") : nullptr;
        if (!model) return fields.facing * Vector3(0, 0, Nearest) + Vector3(0, Fields::GroundHeight, 0);
        const Vector3 middle = resident.Object().PointToLocal(model->Position());
        const float distance = std::hypot(middle.x, middle.z);
        const float share = std::max(distance - HalfField, Nearest) / std::max(distance, Nearest);
        return {middle.x * share, middle.y + SoilHeight, middle.z * share};
    }

    // It kneels down where its hands can reach the soil, and before the game that it dresses, not in it.
    float StepAhead() const
    {
        constexpr float Reach = 0.37f, Farthest = 0.26f;
        if (soil) return std::clamp(std::hypot(soil->x, soil->z) - Reach, 0.0f, Farthest);
        return acts.DressesGame && works && !travels ? -Reach : 0;
    }

    Vector3 HeadTurn() const
    {
        const float tilt = sleeps ? 12 : acts.Rests && !travels ? 4 : acts.Fights ? -4 : 0;
        // It keeps its eyes on the work, but does not hang from the back.
        return {tilt - 0.5f * fields.lean + 1.2f * Wave(1.15 * clock.Phase), 2 * Wave(0.7 * clock.Phase), 0};
    }

    // ---- Sleep

    void LieDownOrRise()
    {
        const bool changes = sleeps != fields.lastSleepingPose;
        if (changes && sleeps) FindBed(fields);
        fields.lastSleepingPose = sleeps;
        // Between the door of a Shelter and its beds stand walls. Nobody is seen on the way: this frame is so long that
        // everything arrives.
        constexpr float LongFrame = 1;
        if (changes && fields.isBedInShelter) clock.Seconds = clock.RealSeconds = LongFrame;
        fields.lying = MoveTowards(fields.lying, sleeps ? 1.0f : 0.0f, 2.2f * clock.Seconds);
        if (sleeps) TurnTo(fields, BerthOf(fields).Turn, ShareOfWay(8 * fields.lying, clock.Seconds));
    }

    Mood FeltMood() const
    {
        Mood mood;
        mood.IsWorried = acts.Argues || resident.IsIll() || resident.Health() < 45 || resident.Happiness() < 35 ||
                         resident.Warmth() < 24;
        mood.IsCheerful = acts.Eats || (acts.Talks && !acts.Argues) || resident.Happiness() >= 82;
        mood.IsAsleep = sleeps;
        mood.InPortrait = inPortrait;
        const bool isTired = resident.Energy() < 30;
        mood.BlinkPeriod = isTired ? 2.7 : 4.6;
        mood.BlinkSeconds = isTired ? 0.2 : 0.11;
        return mood;
    }

    Fields& fields;
    SettlerAgent& resident;
    FigureClock clock;
    FigureActs acts;

    bool sleeps = false;
    bool travels = false;
    bool harvests = false;
    bool strikes = false;
    bool hauls = false;
    bool works = false;
    bool isCalm = false;
    bool inPortrait = false;
    // Where its hands work in the ground, in its own space.
    std::optional<Vector3> soil;
};
}

void UpdateResident(Fields& fields) { ResidentFrame(fields, *fields.agent).Run(); }
}
