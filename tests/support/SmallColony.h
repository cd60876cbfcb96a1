#pragma once

#include "engine/core/SceneObject.h"
#include "game/Engine.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/society/story/BeginnerTutorialSystem.h"
#include "tests/support/Lessons.h"
#include "tests/support/PlayedGame.h"

#include <string>
#include <vector>

namespace Engine
{
class Camera;
}

// A colony without its boot: the root, a real map, the interface and the camera. Residents, buildings and whatever else
// a test needs are simple ones that write down what is asked of them.
namespace Vantreth
{
struct SmallColony : PlayedGame
{
    SmallColony();

    // The root alone, without its online client: a colony without an account stands still. Its own boot never starts.
    static VantrethGame& CreateRoot();
    // The whole colony from the private folder, with all that its boot sets up, as if the account gate had just opened.
    static void Boot(VantrethGame& game);

    // Gives the root a system below its own object.
    template <class System, class Reference>
    System& Add(Handle<Reference>& reference)
    {
        System& system = SceneObject::Create("System", &Game.Object()).Add<System>();
        reference = &system;
        return system;
    }
    // Takes no step by itself, also after the boot: what it does is up to the test. All like the same topic and meal.
    SettlerAgent& AddResident(const std::string& name, const Vector3& position);
    // The real system of all buildings, made when it is first needed.
    BuildingSystem& Town();
    // A blueprint has all its materials yet to come.
    PlacedBuilding& AddBuilding(BuildingKind kind, const Vector3& position, bool isComplete = true);
    // The beginner's lessons, from this one on.
    BeginnerTutorialSystem& Teach(Lesson lesson) { return Vantreth::Teach(Game, lesson); }
    // Quests and lessons measure nothing before, and residents stand still.
    void CompleteBoot() { Game.bootstrapComplete = true; }

    // Whether a save was asked for, and the last toast, since the last call.
    bool WantsSave() { return std::exchange(Game.saveRequested, false); }
    std::string Toast() { return std::exchange(toast, ""); }
    float& FounderBond() { return Game.founderBond; }

    // Where to tap it, as for all hands in pixels from the top left corner.
    Point ScreenOf(const Vector3& point) const;
    // Without the frames around it.
    void TapNow(Point position);

    VantrethGame& Game;
    Engine::Camera* View = nullptr;

private:
    std::string toast;
};
}
