#pragma once

#include "engine/core/Handle.h"
#include "engine/math/Vector.h"
#include "tests/drive/GameRun.h"
#include "tests/support/Player.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// Somebody at home in the game. Knows everything that the colony's systems know, but acts with fingers alone, and does
// what people do without thinking: closes what hides the land, moves the map until a place can be touched, and looks
// whether an act has had its effect.
namespace Vantreth
{
class PlacedBuilding;
class SettlerAgent;
class VantrethGame;
class WorldTile;
enum class BuildingKind : int;
enum class ResourceKind : int;

class ColonyPlayer final : public Engine::Player
{
public:
    explicit ColonyPlayer(GameRun& run) : Player(run), run(run) {}

    // Of the open colony.
    static VantrethGame& Colony();

    // ---- Looking around
    // Where a place can be touched; none outside the screen or behind the interface.
    static std::optional<Point> SightOf(const Engine::Vector3& place);
    // Where a touch meets it, and nothing that stands before it.
    static std::optional<Point> SightOf(const Engine::SceneObject& target);
    // Ends a placement and closes pages and cards.
    void ClearView();
    // The camera eases from close-ups and to whoever was selected.
    void AwaitStillView();
    // Moves the map until the place can be touched. False when it does not come into sight.
    bool LookAt(const Engine::Vector3& place);

    // ---- Acting. Each tells whether the colony has followed; what it has said otherwise is kept as a refusal
    using Condition = std::function<bool()>;
    bool Try(std::string_view caption, const Condition& isDone);
    // The button that belongs to this title.
    bool TryBelow(std::string_view title, std::string_view caption, const Condition& isDone);
    using Player::Touch;
    // It may be gone before the view has come to it.
    bool Touch(const std::string& act, const Engine::Handle<const Engine::SceneObject>& target,
               const Condition& isDone);
    // The resident's card is open.
    bool Select(SettlerAgent& resident);
    // Sends a resident to a tree, an animal or a building site.
    bool Send(SettlerAgent& resident, const std::string& act, const Engine::Handle<const Engine::SceneObject>& target,
              const Condition& isDone);
    bool StopDuty(SettlerAgent& resident);
    // The second page of the resident's card, with duties, family and routine.
    bool OpenJobs(SettlerAgent& resident);
    // The building menu has a card for it.
    static bool IsOffered(BuildingKind kind);
    // Leaves a plan for one more building, where people can still walk around it.
    bool Build(BuildingKind kind);

    std::vector<std::string> TakeRefusals() { return std::exchange(refusals, {}); }
    GameRun& Run() { return run; }

private:
    bool Check(const std::string& act, const Condition& isDone);
    bool BeginPlacement(BuildingKind kind);
    static const WorldTile* FindSite(BuildingKind kind);

    GameRun& run;
    std::vector<std::string> refusals;
};
}
