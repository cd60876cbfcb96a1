#pragma once

#include "engine/core/SceneObject.h"
#include "game/Engine.h"

#include <string>

// One adult resident: who it is, how it feels and what it does. The root creates all of them and keeps the list; they
// live as long as the colony. It answers here for a resident that never acts on its own.
namespace Vantreth
{
class PlacedBuilding;
class ResourceNode;
class VantrethGame;
class WildlifeAgent;
class WildlifeCarcass;
class WorldTile;
enum class SettlerWorkFocus : int;
struct SettlerSaveData;

class SettlerAgent : public Component
{
public:
    // Once, right after it was added. The record may come from a save or describe a newcomer.
    virtual void Configure(VantrethGame& owner, const SettlerSaveData& record);

    // ---- Who it is
    std::string SettlerId;
    std::string DisplayName;
    int AppearanceSeed = 0;
    std::string HomeBuildingId;
    // 0 for founders and for all who joined the colony, 1 for the founders' grown child.
    int Generation = 0;

    // ---- Needs, each 0..100. Hunger is fullness: higher is better fed
    virtual float Health() const { return 100; }
    virtual bool IsIll() const { return false; }
    virtual float Warmth() const { return 100; }
    virtual void AddTrust(float) {}
    virtual void AddHappiness(float) {}
    virtual void AddHunger(float) {}
    virtual void AddEnergy(float) {}
    virtual void RecordMemory(const std::string&, const std::string&, int) {}

    // ---- Company
    virtual float SocialBondMultiplier() const { return 1; }
    virtual bool CanSocialize() const { return true; }
    virtual int SocialCooldownSeconds() const { return 0; }
    virtual int TopicPreferenceIndex() const { return 0; }
    virtual std::string FavoriteTopic() const { return {}; }
    virtual std::string ComfortMeal() const { return {}; }
    virtual float ConversationCompatibility(const SettlerAgent*) const { return 1; }
    virtual float MealCompatibility(const SettlerAgent*) const { return 1; }
    virtual void BeginSocial(const std::string&, const Vector3&, float, float) {}

    // ---- The duty that it keeps to until told otherwise
    virtual SettlerWorkFocus WorkFocus() const { return SettlerWorkFocus{}; }

    // ---- Direct orders. Each answers with a sentence for the player; a refused one has changed nothing
    virtual bool TryAssignContinuousResource(ResourceNode*, std::string&) { return false; }
    virtual bool TryAssignConstruction(PlacedBuilding*, std::string&) { return false; }
    virtual bool TryAssignRoofPlan(WorldTile*, std::string&) { return false; }
    virtual bool TryHunt(WildlifeAgent*, std::string&) { return false; }
    virtual bool TryHarvestCarcass(WildlifeCarcass*, std::string&) { return false; }
    virtual bool TryMoveByPlayer(WorldTile*, std::string&) { return false; }

    // ---- How it is seen: a sleeper lies in its bed, not where its object stands
    virtual bool IsSleeping() const { return false; }
    virtual bool IsSleepingInAssignedShelter() const { return false; }
    virtual Vector3 InteractionPresentationWorldPosition() const { return Object().Position(); }
    virtual Vector3 SelectionPresentationWorldPosition() const { return Object().Position(); }
    float SelectionRevealHeight() const { return IsSleeping() ? 0.24f : 0.56f; }
    // The portrait pose: faces the camera, without its status label.
    virtual void BeginVisualInspection(double) {}
    virtual void EndVisualInspection() {}
};
}
