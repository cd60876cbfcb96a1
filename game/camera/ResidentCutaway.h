#pragma once

#include "engine/core/Component.h"
#include "engine/math/Vector.h"
#include "game/Engine.h"

#include <optional>
#include <vector>

// Keeps residents visible behind crowns and roofs. Nothing is moved or destroyed: single renderers are suppressed and
// remembered. Of the three ways to clear the view only one is in force at a time; each begins by giving everything
// back. ResidentInspection decides when which of them runs.
namespace Engine
{
class Renderer;
class SceneObject;
}

namespace Vantreth
{
class PlacedBuilding;
class SettlerAgent;
class VantrethGame;

class ResidentCutaway final : public Component
{
public:
    // Whatever covers this resident on the screen.
    void RevealSelected(const VantrethGame& game, const SettlerAgent& resident);
    // Shelters in which somebody sleeps or stands unseen.
    void RevealShelters(const VantrethGame& game);
    // Everything around the subject of a close-up: a resident, or something else as inspected. What it works on stays.
    void RevealCloseUp(const VantrethGame& game, const Vector3& position, const SettlerAgent* resident,
                       const SceneObject* inspected, const SceneObject* work);
    // In the wider picture of a fight only what hides one of the two. For a moment after it there is no opponent.
    void RevealFight(const VantrethGame& game, const SettlerAgent& resident, const SceneObject* opponent);
    // Besides, people and animals that have come near since. It gives nothing back.
    void ClearPassersBy(const VantrethGame& game, const Vector3& position, const SettlerAgent* resident,
                        const SceneObject* inspected);

    // Then its face is low, and lower things cover it.
    static bool IsKneeling(const SettlerAgent& resident);

    void Restore();
    bool HidesAnything() const { return !hidden.empty(); }
    // Whether a close-up hides any part of the tree, building, animal or person that this belongs to, or its subject
    // works on it. Nobody can touch it meanwhile. What the other two ways hide can be touched as ever.
    bool ClearsAway(const SceneObject& object) const;

private:
    struct Gaze;

    void Hide(Renderer& renderer);
    void HideAllOf(const SceneObject* object, bool includeInactive);
    // Remembers it as cleared away, if any part of it has been hidden since there were so many.
    void NoteCleared(const SceneObject& object, std::size_t hiddenBefore);
    // All renderers of the object and below it, until the next call.
    const std::vector<Renderer*>& RenderersOf(const SceneObject& object, bool includeInactive);
    // Over tiles, until the next call.
    const std::vector<const SceneObject*>& RoofsOf(const VantrethGame& game);
    bool EntersFrame(const SceneObject& object, const Gaze& gaze);

    // What the subject works on stays, but for the parts that cover the subject itself.
    void ClearTrees(const VantrethGame& game, const Vector3& position, const Gaze& gaze, const SceneObject* work);
    // A building that is itself the subject stays.
    void ClearBuildings(const VantrethGame& game, const Vector3& position, const Gaze& gaze,
                        const SettlerAgent* resident, const SceneObject* inspected, const SceneObject* work);
    void ClearWorkplace(const PlacedBuilding& building, float faceHeight, const Gaze& gaze);
    void ClearRoofs(const VantrethGame& game, const Vector3& position, const Gaze& gaze, const SceneObject* work);

    // A house opens for the selected one as soon as it hides face or chest. Behind its chimney, gaps and corners a
    // runner is hidden and seen in turn: so it stays as it opened last for a moment.
    struct Opening
    {
        int HouseId = 0;
        int ResidentId = 0;
        Vector3 Place{0, 0, 0};
        double Last = 0;
    };
    // None when the house shall be closed.
    const Vector3* LastHiddenPlace(int houseId, const SettlerAgent& resident, bool isHidden);

    // People walk past houses all day. One opens only for somebody who stays behind its parts, and closes late.
    struct Cover
    {
        int ShelterId;
        // In seconds of real time; the first is none while nobody is covered.
        std::optional<double> Since;
        double Last = 0;
        bool IsOpen = false;
    };
    Cover& CoverOf(int shelterId);
    // Its builder often waits behind the new home, which shall be seen whole at first.
    void AdmireFirst(int siteId);
    bool OpensFor(int shelterId, bool isSomebodyCovered);

    std::vector<Handle<Renderer>> hidden;
    // By their ids, which no later object can take over.
    std::vector<int> cleared;
    std::vector<Renderer*> found;
    std::vector<const SceneObject*> roofs;
    std::vector<Opening> openings;
    std::vector<Cover> covers;
};
}
