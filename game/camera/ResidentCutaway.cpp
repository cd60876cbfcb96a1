#include "game/camera/ResidentCutaway.h"

#include "engine/core/Time.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Renderer.h"
#include "game/appearance/SettlerVisualRig.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/camera/CutawayRules.h"
#include "game/camera/Hiding.h"
#include "game/camera/VantrethCameraController.h"
#include "game/frontier/guild/TradeCaravanSystem.h"
#include "game/frontier/raiders/RaiderAgent.h"
#include "game/frontier/raiders/RaiderIncursionSystem.h"
#include "game/frontier/wildlife/WildlifeAgent.h"
#include "game/frontier/wildlife/WildlifeCarcass.h"
#include "game/frontier/wildlife/WildlifeSystem.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/save/BuildingSaveData.h"
#include "game/society/family/FamilySystem.h"
#include "game/society/family/YoungResidentAgent.h"
#include "game/society/visitors/VisitorAgent.h"
#include "game/society/visitors/VisitorSystem.h"
#include "game/surface/WeatherSystem.h"
#include "game/world/GroundDistance.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"

#include <algorithm>
#include <optional>

namespace Vantreth
{
namespace
{
// From the middle of a standing body to its feet and its head.
constexpr float BodySize = 0.55f;

Vector3 RevealPoint(const SettlerAgent& resident)
{
    return resident.SelectionPresentationWorldPosition() + Vector3(0, resident.SelectionRevealHeight(), 0);
}

// Above the feet.
float FaceHeightOf(const SettlerAgent* resident)
{
    constexpr float Upright = 0.56f, Kneeling = 0.28f;
    return resident && ResidentCutaway::IsKneeling(*resident) ? Kneeling : Upright;
}

struct Body
{
    Vector3 Face;
    Vector3 Chest;
};
Body BodyOf(const SettlerAgent& resident)
{
    constexpr float ChestByFace = 0.6f;
    if (resident.IsSleeping()) return {RevealPoint(resident), RevealPoint(resident)};
    const Vector3 feet = resident.Object().Position();
    const float face = FaceHeightOf(&resident);
    return {feet + Vector3(0, face, 0), feet + Vector3(0, face * ChestByFace, 0)};
}

std::optional<View> ViewOf(const VantrethGame& game)
{
    const Camera* camera = game.CameraController ? game.CameraController->Object().Get<Camera>() : nullptr;
    if (!camera) camera = Camera::Main();
    return camera ? std::optional(camera->View()) : std::nullopt;
}

// While a close-up begins, the camera still sees the whole town, which shall not vanish before it has moved in.
std::optional<View> CloseUpViewOf(const VantrethGame& game)
{
    return game.CameraController ? game.CameraController->ViewAtGoal() : ViewOf(game);
}
}

// The subject as the camera sees it, and what lies before it. Without a camera nothing does.
struct ResidentCutaway::Gaze
{
    using ScreenRule = bool (*)(bool isInFront, float dx, float dy, float projectedRadius);

    Gaze(const std::optional<View>& from, const Vector3& point)
        : view(from), subject(point), depth(from ? from->Depth(point) : 0)
    {}

    bool SeesSubject() const { return depth > 0; }
    bool Meets(const Renderer& renderer) const { return view && view->Meets(renderer.Bounds()); }

    // Rules a whole model out at once: no part of it can lie in any window around the subject.
    bool IsFarAside(const Vector3& foot) const
    {
        // Further than any tree or stone reaches from its foot, and wider than the widest window.
        constexpr float reach = 4;
        constexpr float window = 0.45f;
        const Vector3 way = foot - subject;
        return !SeesSubject() || glm::dot(way, view->Forward) > reach ||
               std::abs(glm::dot(way, view->Right)) > reach + window * 2 * view->HalfWidth ||
               std::abs(glm::dot(way, view->Up)) > reach + window * 2 * view->HalfHeight;
    }

    bool IsCoveredBy(const Renderer& renderer, ScreenRule rule) const
    {
        if (!SeesSubject()) return false;
        const Bounds box = renderer.Bounds();
        const Vector3 center = box.Center();
        const float centerDepth = view->Depth(center);
        const Vector3 way = center - subject;
        return rule(centerDepth > 0 && centerDepth < depth - 0.05f, glm::dot(way, view->Right) / (2 * view->HalfWidth),
                    glm::dot(way, view->Up) / (2 * view->HalfHeight),
                    glm::length(box.Extents()) / std::max(0.1f, 2 * view->HalfHeight));
    }

    bool IsInFront(const Bounds& box) const { return SeesSubject() && view->Depth(box.Center()) < depth - 0.05f; }
    // Whether it lies before the subject itself, or so close to it on the screen, not only near it.
    bool IsBehind(const Renderer& renderer, float closeness = 0) const
    {
        const Bounds box = renderer.Bounds();
        const Vector3 way = box.Center() - subject, extents = box.Extents() + Vector3(closeness);
        const auto meets = [&](const Vector3& axis) {
            return std::abs(glm::dot(way, axis)) < glm::dot(extents, glm::abs(axis));
        };
        return IsInFront(box) && meets(view->Right) && meets(view->Up);
    }

    // Whether one cannot see the very point. The boxes rule most of them out.
    bool IsHiddenByAny(const std::vector<Renderer*>& renderers) const
    {
        return SeesSubject() && std::ranges::any_of(renderers, [&](const Renderer* renderer) {
                   const Bounds box = renderer->Bounds();
                   const Vector3 way = box.Center() - subject;
                   const auto reach = [&](const Vector3& axis) { return glm::dot(box.Extents(), glm::abs(axis)); };
                   return std::abs(glm::dot(way, view->Right)) <= reach(view->Right) &&
                          std::abs(glm::dot(way, view->Up)) <= reach(view->Up) &&
                          glm::dot(way, view->Forward) < reach(view->Forward) &&
                          Hides(*renderer, subject, -view->Forward);
               });
    }

    bool IsCoveredByAny(const std::vector<Renderer*>& renderers, ScreenRule rule) const
    {
        return SeesSubject() && std::any_of(renderers.begin(), renderers.end(), [&](const Renderer* renderer) {
                   return renderer->IsActive() && IsCoveredBy(*renderer, rule);
               });
    }

    bool IsBehindAny(const std::vector<Renderer*>& renderers, float closeness) const
    {
        return std::ranges::any_of(renderers, [&](const Renderer* renderer) {
            return renderer->IsActive() && IsBehind(*renderer, closeness);
        });
    }

private:
    std::optional<View> view;
    Vector3 subject;
    float depth;
};

// ---- Hiding and giving back

void ResidentCutaway::Hide(Renderer& renderer)
{
    if (renderer.IsSuppressed()) return;
    renderer.SetSuppressed(true);
    hidden.push_back(&renderer);
}

void ResidentCutaway::HideAllOf(const SceneObject* object, bool includeInactive)
{
    if (!object) return;
    for (Renderer* renderer : RenderersOf(*object, includeInactive))
        if (renderer->IsEnabled()) Hide(*renderer);
}

void ResidentCutaway::Restore()
{
    for (Renderer* renderer : hidden)
        if (renderer) renderer->SetSuppressed(false);
    hidden.clear();
    cleared.clear();
}

void ResidentCutaway::NoteCleared(const SceneObject& object, std::size_t hiddenBefore)
{
    if (hidden.size() > hiddenBefore) cleared.push_back(object.InstanceId());
}

bool ResidentCutaway::ClearsAway(const SceneObject& object) const
{
    if (cleared.empty()) return false;
    for (const SceneObject* part = &object; part; part = part->Parent())
        if (std::find(cleared.begin(), cleared.end(), part->InstanceId()) != cleared.end()) return true;
    return false;
}

const std::vector<Renderer*>& ResidentCutaway::RenderersOf(const SceneObject& object, bool includeInactive)
{
    found.clear();
    object.Collect(found, includeInactive);
    return found;
}

const std::vector<const SceneObject*>& ResidentCutaway::RoofsOf(const VantrethGame& game)
{
    roofs.clear();
    game.World->CollectRoofModels(roofs);
    return roofs;
}

bool ResidentCutaway::EntersFrame(const SceneObject& object, const Gaze& gaze)
{
    const std::vector<Renderer*>& renderers = RenderersOf(object, false);
    return std::any_of(renderers.begin(), renderers.end(),
                       [&](const Renderer* renderer) { return renderer->IsActive() && gaze.Meets(*renderer); });
}

// ---- A selected resident

void ResidentCutaway::RevealSelected(const VantrethGame& game, const SettlerAgent& resident)
{
    Restore();
    const std::optional<View> view = ViewOf(game);
    const Gaze gaze(view, RevealPoint(resident));
    const Vector3 position = resident.Object().Position();

    for (const auto& [id, node] : game.World->ActiveResourceNodes())
    {
        const float distance = GroundDistance(node->Object().Position(), position);
        if (node->Kind() != ResourceKind::Wood || distance > CutawayRules::SelectionOccluderSearchRadius) continue;

        const std::vector<Renderer*>& renderers = RenderersOf(node->Object(), false);
        // From afar the window holds half a wood. Only what stands before the body loses its crown, or bare trunks
        // would stand below everybody who is selected.
        const bool occludes = gaze.IsCoveredByAny(renderers, CutawayRules::ShouldHideSelectionScreenOccluder) &&
                              gaze.IsBehindAny(renderers, BodySize);
        for (Renderer* renderer : renderers)
            if (renderer->IsActive() &&
                CutawayRules::ShouldHideSelectionCanopyRenderer(distance, occludes, renderer->Object().Name()))
                Hide(*renderer);
    }

    if (!gaze.SeesSubject()) return;
    const Body body = BodyOf(resident);
    const Gaze face(view, body.Face), chest(view, body.Chest);
    // Of what was found before.
    const auto open = [&](const SceneObject& house) {
        const bool isHidden = face.IsHiddenByAny(found) || chest.IsHiddenByAny(found);
        const Vector3* const place = LastHiddenPlace(house.InstanceId(), resident, isHidden);
        if (!place) return;
        const Gaze last(view, *place);
        for (Renderer* part : found)
            if (last.IsCoveredBy(*part, CutawayRules::ShouldHideSelectionBuildingScreenOccluder)) Hide(*part);
    };

    // Beams and planks go, posts stay. Whoever stands right below has opened the planks already.
    for (const SceneObject* roof : RoofsOf(game))
    {
        if (GroundDistance(roof->Position(), position) > CutawayRules::SelectionBuildingOccluderSearchRadius) continue;
        RenderersOf(*roof, false);
        std::erase_if(found, [&](const Renderer* part) {
            return !part->IsActive() || part->Bounds().Center().y <= position.y + resident.SelectionRevealHeight();
        });
        open(*roof);
    }

    if (!game.Buildings) return;
    for (const PlacedBuilding* building : game.Buildings->PlacedBuildings())
    {
        if (!building || !building->Object().IsActive()) continue;
        const float distance = GroundDistance(building->Object().Position(), position);
        if (distance > CutawayRules::SelectionBuildingOccluderSearchRadius) continue;

        RenderersOf(building->Object(), false);
        std::erase_if(found, [&](const Renderer* part) {
            return !part->IsActive() ||
                   !CutawayRules::ShouldHideSelectionBuildingRenderer(distance, true, part->Object().LowerName());
        });
        open(building->Object());
    }
}

const Vector3* ResidentCutaway::LastHiddenPlace(int houseId, const SettlerAgent& resident, bool isHidden)
{
    constexpr double SecondsBeforeClosing = 1;
    const int residentId = resident.Object().InstanceId();
    const double now = Time::Unscaled();
    std::erase_if(openings, [=](const Opening& each) {
        return each.ResidentId != residentId || now - each.Last >= SecondsBeforeClosing;
    });
    auto opening = std::ranges::find(openings, houseId, &Opening::HouseId);
    if (isHidden)
    {
        if (opening == openings.end()) opening = openings.insert(opening, Opening());
        *opening = {houseId, residentId, RevealPoint(resident), now};
    }
    return opening == openings.end() ? nullptr : &opening->Place;
}

// ---- Shelters, while nobody is selected

void ResidentCutaway::RevealShelters(const VantrethGame& game)
{
    Restore();
    if (!game.Buildings) return;

    const std::optional<View> view = ViewOf(game);
    for (const PlacedBuilding* shelter : game.Buildings->PlacedBuildings())
    {
        if (!shelter || !shelter->Object().IsActive() || shelter->Kind() != BuildingKind::Shelter) continue;
        if (!shelter->IsComplete())
        {
            AdmireFirst(shelter->Object().InstanceId());
            continue;
        }

        // The parts that would open: only they can stand in the way.
        RenderersOf(shelter->Object(), false);
        std::erase_if(found, [](const Renderer* renderer) {
            return !renderer->IsActive() ||
                   !CutawayRules::ShouldHideShelterResidentCutawayRenderer(renderer->Object().LowerName());
        });

        int sleepers = 0;
        bool isOccluded = false;
        for (const SettlerAgent* resident : game.Settlers())
        {
            if (!resident || !resident->Object().IsActive()) continue;
            if (resident->IsSleepingInAssignedShelter() && resident->HomeBuildingId() == shelter->Data->BuildingId)
                ++sleepers;
            // Whoever is on its way comes out again by itself.
            if (!isOccluded && !resident->IsTraversingPath() &&
                GroundDistance(resident->Object().Position(), shelter->Object().Position()) <=
                    CutawayRules::ShelterResidentCutawayRadius)
            {
                const Body body = BodyOf(*resident);
                isOccluded = Gaze(view, body.Face).IsHiddenByAny(found) && Gaze(view, body.Chest).IsHiddenByAny(found);
            }
        }
        const bool opens = OpensFor(shelter->Object().InstanceId(), isOccluded);
        if (!CutawayRules::ShouldRevealShelterInterior(true, sleepers, opens)) continue;
        for (Renderer* renderer : found) Hide(*renderer);
    }
}

ResidentCutaway::Cover& ResidentCutaway::CoverOf(int shelterId)
{
    const auto cover = std::ranges::find(covers, shelterId, &Cover::ShelterId);
    return cover != covers.end() ? *cover : covers.emplace_back(Cover{shelterId, {}});
}

void ResidentCutaway::AdmireFirst(int siteId)
{
    constexpr double SecondsToAdmire = 8;
    CoverOf(siteId).Since = Time::Unscaled() + SecondsToAdmire;
}

bool ResidentCutaway::OpensFor(int shelterId, bool isSomebodyCovered)
{
    constexpr double SecondsBeforeOpening = 3, SecondsBeforeClosing = 4;
    if (!isSomebodyCovered && std::ranges::find(covers, shelterId, &Cover::ShelterId) == covers.end()) return false;
    Cover* const cover = &CoverOf(shelterId);
    const double now = Time::Unscaled();
    if (isSomebodyCovered)
    {
        // In a pause nobody is on its way, but some have merely been stopped: the wait begins when time goes on.
        if (!cover->Since || (Time::Scale() <= 0 && !cover->IsOpen)) cover->Since = now;
        cover->Last = now;
        cover->IsOpen |= now - *cover->Since >= SecondsBeforeOpening;
        return cover->IsOpen;
    }
    cover->Since.reset();
    if (cover->IsOpen && now - cover->Last < SecondsBeforeClosing) return true;
    std::erase_if(covers, [=](const Cover& each) { return each.ShelterId == shelterId; });
    return false;
}

// ---- A close-up

bool ResidentCutaway::IsKneeling(const SettlerAgent& resident)
{
    constexpr float LowestStanding = 0.6f;
    const SettlerVisualRig* const rig = resident.VisualRig();
    return rig && rig->Head() && !resident.IsSleeping() &&
           rig->Head()->Position().y < resident.Object().Position().y + LowestStanding;
}

void ResidentCutaway::RevealCloseUp(const VantrethGame& game, const Vector3& position, const SettlerAgent* resident,
                                    const SceneObject* inspected, const SceneObject* work)
{
    Restore();
    HideAllOf(game.World->Object().Child("Ground Details"), false);

    const Gaze gaze(CloseUpViewOf(game), position + Vector3(0, FaceHeightOf(resident), 0));
    // A tap on the body must not hit what stands before it.
    if (work) cleared.push_back(work->InstanceId());
    // The mark above fresh game would hang before the face.
    if (const SceneObject* game = work ? work->Child("Field Carcass") : nullptr)
        HideAllOf(game->Child("Fresh Game Marker"), false);
    ClearTrees(game, position, gaze, work);
    ClearBuildings(game, position, gaze, resident, inspected, work);
    ClearRoofs(game, position, gaze, work);
    if (inspected) HideAllOf(inspected->Child("Family Label"), true);
    ClearPassersBy(game, position, resident, inspected);
}

void ResidentCutaway::RevealFight(const VantrethGame& game, const SettlerAgent& resident, const SceneObject* opponent)
{
    Restore();
    const std::optional<View> view = CloseUpViewOf(game);
    std::vector<Gaze> gazes;
    for (const SceneObject* fighter : {static_cast<const SceneObject*>(&resident.Object()), opponent})
        for (const float height : {0.1f, 0.34f, 0.56f})
            if (fighter) gazes.emplace_back(view, fighter->Position() + Vector3(0, height, 0));
    const auto clear = [&](const SceneObject* thing) {
        if (!thing || thing == &resident.Object() || thing == opponent || !thing->IsActive() ||
            std::ranges::all_of(gazes, [&](const Gaze& gaze) { return gaze.IsFarAside(thing->Position()); }))
            return;
        RenderersOf(*thing, false);
        std::erase_if(found, [](const Renderer* part) { return !part->IsActive(); });
        if (std::ranges::none_of(gazes, [&](const Gaze& gaze) { return gaze.IsHiddenByAny(found); })) return;
        const std::size_t before = hidden.size();
        HideAllOf(thing, true);
        NoteCleared(*thing, before);
    };
    const auto clearAll = [&](const auto& things) {
        for (const auto& thing : things)
            if (thing) clear(&thing->Object());
    };
    for (const auto& [id, node] : game.World->ActiveResourceNodes()) clear(&node->Object());
    for (const SceneObject* roof : RoofsOf(game)) clear(roof);
    if (game.Buildings) clearAll(game.Buildings->PlacedBuildings());
    if (game.Wildlife) clearAll(game.Wildlife->Animals());
    if (game.Raiders) clearAll(game.Raiders->Raiders());
    clearAll(game.Settlers());
}

void ResidentCutaway::ClearPassersBy(const VantrethGame& game, const Vector3& position, const SettlerAgent* resident,
                                     const SceneObject* inspected)
{
    // It may have begun to rain.
    if (game.Weather) HideAllOf(&game.Weather->Object(), false);
    const Gaze gaze(CloseUpViewOf(game), position + Vector3(0, FaceHeightOf(resident), 0));
    const SceneObject* const work = resident ? resident->WorkObject() : nullptr;
    const auto clear = [&](const Component* mover, auto rule) {
        if (!mover || &mover->Object() == work || ClearsAway(mover->Object()) ||
            !rule(GroundDistance(mover->Object().Position(), position), EntersFrame(mover->Object(), gaze)))
            return;
        const std::size_t before = hidden.size();
        HideAllOf(&mover->Object(), true);
        NoteCleared(mover->Object(), before);
    };
    if (game.Wildlife)
    {
        for (const WildlifeAgent* animal : game.Wildlife->Animals())
            clear(animal, CutawayRules::ShouldHideInspectionWildlife);
        for (const WildlifeCarcass* carcass : game.Wildlife->Carcasses())
            clear(carcass, CutawayRules::ShouldHideInspectionWildlife);
    }
    if (game.Raiders)
        for (const RaiderAgent* raider : game.Raiders->Raiders())
            clear(raider, CutawayRules::ShouldHideInspectionWildlife);
    const auto clearPerson = [&](const Component* person) {
        const bool isSubject = person && (person == resident || &person->Object() == inspected);
        clear(person, [=](float distance, bool entersFrame) {
            return CutawayRules::ShouldHideInspectionNeighborResident(distance, isSubject, entersFrame);
        });
    };
    for (const SettlerAgent* neighbor : game.Settlers()) clearPerson(neighbor);
    if (const SceneObject* child = game.Family ? game.Family->YoungResidentTransform() : nullptr)
        clearPerson(child->Get<YoungResidentAgent>());
    if (game.Visitors) clearPerson(game.Visitors->ActiveAgent());
    if (game.Trade) clearPerson(game.Trade->Trader());
}

void ResidentCutaway::ClearTrees(const VantrethGame& game, const Vector3& position, const Gaze& gaze,
                                 const SceneObject* work)
{
    for (const auto& [id, node] : game.World->ActiveResourceNodes())
    {
        const Vector3 foot = node->Object().Position();
        const float distance = GroundDistance(foot, position);
        if (distance > CutawayRules::InspectionFoliageRadius && gaze.IsFarAside(foot)) continue;
        const std::vector<Renderer*>& renderers = RenderersOf(node->Object(), false);
        if (&node->Object() == work)
        {
            for (Renderer* renderer : renderers)
                if (renderer->IsActive() && CutawayRules::IsLeafCluster(renderer->Object().Name()) &&
                    gaze.IsCoveredBy(*renderer, CutawayRules::ShouldHideInspectionScreenOccluder))
                    Hide(*renderer);
            continue;
        }
        const bool occludes = gaze.IsCoveredByAny(renderers, CutawayRules::ShouldHideInspectionScreenOccluder);
        if (!occludes && distance > CutawayRules::InspectionFoliageRadius) continue;

        const std::size_t before = hidden.size();
        for (Renderer* renderer : renderers)
            if (renderer->IsActive() &&
                (occludes || CutawayRules::ShouldHideInspectionResourceRenderer(distance, renderer->Object().Name()) ||
                 gaze.Meets(*renderer)))
                Hide(*renderer);
        NoteCleared(node->Object(), before);
    }
}

void ResidentCutaway::ClearBuildings(const VantrethGame& game, const Vector3& position, const Gaze& gaze,
                                     const SettlerAgent* resident, const SceneObject* inspected,
                                     const SceneObject* work)
{
    if (!game.Buildings) return;
    for (const PlacedBuilding* building : game.Buildings->PlacedBuildings())
    {
        if (!building || &building->Object() == inspected) continue;
        const float distance = GroundDistance(building->Object().Position(), position);
        const bool entersFrame = EntersFrame(building->Object(), gaze);
        if (!entersFrame && distance > CutawayRules::InspectionFoliageRadius) continue;

        const bool hidesAll = CutawayRules::ShouldHideFullInspectionBuilding(distance, entersFrame);
        const bool isShelter = building->Kind() == BuildingKind::Shelter;
        // Nobody sleeps in the air: of its home only what stands higher than its bed makes way.
        const bool isBed =
            resident && resident->IsSleeping() && building->Data->BuildingId == resident->HomeBuildingId();
        if (&building->Object() == work)
        {
            ClearWorkplace(*building, position.y + FaceHeightOf(resident), gaze);
            continue;
        }
        const auto makesWay = [&](const Renderer& renderer) {
            const bool isInTheWay = isBed ? renderer.Bounds().Greatest.y > position.y : hidesAll;
            return isInTheWay ||
                   CutawayRules::ShouldHideInspectionBuildingRenderer(isShelter, renderer.Object().LowerName());
        };
        const std::size_t before = hidden.size();
        for (Renderer* renderer : RenderersOf(building->Object(), true))
            if (renderer->IsEnabled() && makesWay(*renderer)) Hide(*renderer);
        NoteCleared(building->Object(), before);
    }
}

// A house that stands before whoever works at it opens down to its benches: no window hangs in the air, and the work
// stays in sight from every side. Of a mere frame single beams go.
void ResidentCutaway::ClearWorkplace(const PlacedBuilding& building, float faceHeight, const Gaze& gaze)
{
    constexpr float Body = 0.16f;
    const auto isHigh = [&](const Renderer& part) { return part.Bounds().Greatest.y > faceHeight; };
    const auto isShell = [](const Renderer& part) { return CutawayRules::IsPartOfShell(part.Object().LowerName()); };
    // How far it has come stands on its plate, larger than the builder.
    if (const SceneObject* site = building.Object().Child("Construction Blueprint"))
        HideAllOf(site->Child("Blueprint Status"), false);
    RenderersOf(building.Object(), false);
    const bool opens = std::ranges::any_of(found, [&](const Renderer* part) {
        return part->IsActive() && isHigh(*part) && isShell(*part) && gaze.IsBehind(*part, Body);
    });
    for (Renderer* part : found)
        if (part->IsActive() && gaze.IsInFront(part->Bounds()) &&
            (opens ? isHigh(*part) || isShell(*part) : isHigh(*part) && gaze.IsBehind(*part, Body)))
            Hide(*part);
}

void ResidentCutaway::ClearRoofs(const VantrethGame& game, const Vector3& position, const Gaze& gaze,
                                 const SceneObject* work)
{
    for (const SceneObject* roof : RoofsOf(game))
    {
        if (!CutawayRules::ShouldHideFullInspectionBuilding(GroundDistance(roof->Position(), position),
                                                            EntersFrame(*roof, gaze)))
            continue;
        // Also planks that stand open just now: they may close again meanwhile.
        for (Renderer* renderer : RenderersOf(*roof, true))
            if (roof != work || gaze.IsCoveredBy(*renderer, CutawayRules::ShouldHideSelectionBuildingScreenOccluder))
                Hide(*renderer);
    }
}
}
