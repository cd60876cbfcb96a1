#pragma once

#include "engine/core/Component.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"
#include "game/frontier/wildlife/WildlifeBody.h"

#include <memory>

// What is seen of a living animal: its body and how it moves, the shadow, the bar of its health, and what warns of a
// predator. It stands on the animal's own object, which keeps its height for its whole life; whatever is drawn follows
// the ground. It also makes the collider for taps.
namespace Engine
{
class SeededRandom;
}

namespace Vantreth
{
class ImportedAnimal;
class WorldGrid;

// What an animal does in this frame.
struct WildlifeMotion
{
    bool IsWalking = false;
    // It flees from somebody or hunts somebody.
    bool HasTarget = false;
    // A blow is coming: 0 at the beginning of the wind-up, 1 when it lands. Below 0 without one.
    float WindUp = -1;
    // 0..1.
    float Health = 1;
};

class WildlifeVisual final : public Component
{
public:
    WildlifeVisual();
    ~WildlifeVisual() override;

    // Once. Size and coat are drawn from the animal's own generator, whose sequence decides about its behaviour
    // afterwards: the number of draws must never change.
    void Configure(const WorldGrid* world, WildlifeKind kind, int appearanceSeed, SeededRandom& random);
    // It is seen beside its object, by so much.
    void StandAside(const Vector3& offset) { aside = offset; }
    // In every frame of the animal.
    void Show(const WildlifeMotion& motion);

private:
    struct Pose;

    // ---- Status
    void CreateStatus();
    void PlaceStatus() const;
    void ShowStatus(const WildlifeMotion& motion);
    void LayRing();

    // ---- Motion
    void FollowGround();
    Pose Rest() const;
    void Walk(Pose& pose) const;
    void Leap(Pose& pose) const;
    void Attack(Pose& pose, const WildlifeMotion& motion) const;
    void Hold(const Pose& pose);
    void ShowShadow(const WildlifeMotion& motion, const Vector3& trunk);

    Handle<const WorldGrid> world;
    WildlifeKind kind = WildlifeKind::Chicken;
    // Seconds, so that no two are in step.
    float offset = 0;
    WildlifeBody body;
    // Seen in place of the body, if there is one for its kind.
    std::unique_ptr<ImportedAnimal> imported;

    // On the ground and with its slope; holds all others.
    Handle<SceneObject> ground;
    Handle<SceneObject> model;
    Handle<SceneObject> shadow;
    Handle<SceneObject> healthBar;
    Handle<SceneObject> healthFill;
    // Of predators only.
    Handle<SceneObject> threatRing;
    Handle<SceneObject> alertMarker;
    // Where the animal is now.
    bool isRingLaid = false;

    Vector3 aside{0, 0, 0};
    bool isPlaced = false;
    Vector3 lastPosition{0, 0, 0};
    Vector3 lastForward{0, 0, 1};
    // Where the legs are in their cycle, in radians. It follows the ground that is covered, so that no foot slides.
    float stride = 0;
    // 0 standing, 1 walking.
    float pace = 0;
    // 0 calm, 1 fleeing or hunting.
    float alarm = 0;
    float lastWindUp = -1;
    // Seconds since a blow landed.
    float sinceStrike = 10;
    float shownHealth = -1;
};
}
