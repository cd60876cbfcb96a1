/*
 * Plays the colony through the screen: it reads the game's state to choose where to touch and to
 * see whether a touch has worked, but acts only by taps, presses and drags. World places are
 * turned into screen points, and these are checked against the interface and, for objects, by a
 * ray. An act first brings its button or target into reach, then touches it, then waits in Check
 * for the effect. What fails there is kept as a refusal. Build joins all of this: it finds a site,
 * moves the map, picks the card and taps.
 */
#include "tests/drive/play/ColonyPlayer.h"

#include "engine/core/SceneObject.h"
#include "engine/draw/Camera.h"
#include "engine/input/Screen.h"
#include "engine/pick/Collider.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "engine/ui/UiDocument.h"
#include "game/buildings/BuildingSystem.h"
#include "game/buildings/PlacedBuilding.h"
#include "game/camera/ResidentInspection.h"
#include "game/hud/panels/HudBuildMenu.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/save/BuildingSaveData.h"
#include "game/society/story/QuestSystem.h"
#include "game/society/story/Quests.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/drive/Commands.h"

#include <algorithm>
#include <cmath>
#include <limits>

using namespace Engine;

namespace Vantreth
{
namespace
{
using Point = Player::Point;

// The colony answers an act at once. Texts follow ten times a second.
constexpr double PatienceSeconds = 1;
// Bounds LookAt. A drag towards the place covers at most 0.3 of the screen's height, so 16 of them
// move the map by no more than about 4.8 heights.
constexpr int MostDrags = 16;

Vector2 ScreenSize() { return {static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())}; }

// Nothing of the interface answers there.
bool IsLand(Point point)
{
    // Points and the engine's pixels count y from opposite edges: on a screen 1000 high, y 200 is
    // pixel 800. Both interface tests below want the pixel.
    const Vector2 pixel(point.x, ScreenSize().y - point.y);
    for (const UiDocument* document : UiDocument::FrontToBack())
        if (document->IsActive() && document->Pick(document->PointAt(pixel))) return false;
    // The game's interface also keeps the space around its buttons.
    const VantrethGame* game = VantrethGame::Instance();
    return !game || !game->Hud || !game->Hud->IsPointerOverUi(pixel.x, pixel.y);
}

// The middle of the land that can be seen, roughly.
Point MiddleOfLand()
{
    const Vector2 size = ScreenSize();
    std::vector<Point> points;
    // Samples a grid over the inner part of the screen and keeps only the points where a finger
    // would meet land.
    for (float x = 0.2f; x < 0.85f; x += 0.05f)
        for (float y = 0.2f; y < 0.85f; y += 0.05f)
            if (const Point point(x * size.x, y * size.y); IsLand(point)) points.push_back(point);
    // With the whole grid covered, the centre of the screen is returned although it is not land.
    if (points.empty()) return size / 2.0f;
    Point sum(0, 0);
    for (const Point& point : points) sum += point;
    const Point middle = sum / static_cast<float>(points.size());
    // The average itself can lie under a card when land is left on both sides of it, so the
    // sampled point nearest to it is taken, which is known to be land.
    return *std::ranges::min_element(points, {}, [&](Point point) { return glm::length(point - middle); });
}

// The journal has a button that leads to it.
bool IsTaskFor(BuildingKind kind)
{
    const QuestSystem& quests = *OpenColony().Quests;
    // Must come before the lookup: only stages up to this last one are used as a place in the
    // table of quests.
    if (quests.Stage() > QuestSystem::FirstHourLastStage) return false;
    const QuestDefinition& task = Quests()[static_cast<std::size_t>(quests.Stage())];
    return task.Objective == QuestObjective::Build && task.Building == kind;
}

// Where the camera sees a place, also beyond the screen's edges.
Point PlaceOnScreen(const Vector3& place)
{
    const Camera* camera = Camera::Main();
    if (!camera) Fail("there is no camera");
    const Vector3 pixel = camera->ToScreen(place);
    return {pixel.x, ScreenSize().y - pixel.y};
}
}

VantrethGame& ColonyPlayer::Colony() { return OpenColony(); }

// ---- Looking around

std::optional<Point> ColonyPlayer::SightOf(const Vector3& place)
{
    const Point point = PlaceOnScreen(place);
    const Vector2 size = ScreenSize();
    // The bounds are tested first, so the interface is only asked about points that are on the
    // screen.
    if (!Rect{0, 0, size.x, size.y}.Contains(point) || !IsLand(point)) return {};
    return point;
}

// Tries points around the target's middle, sends a ray back through each and keeps those where the
// ray meets the target first. A point more than 60 pixels from everybody else is returned at once;
// otherwise the one farthest from people wins.
std::optional<Point> ColonyPlayer::SightOf(const SceneObject& target)
{
    // Null unless the target is a tile; only then may a resource node that belongs to it be hit in
    // its place.
    const WorldTile* tile = target.Get<WorldTile>();
    const auto isTarget = [&](const SceneObject& met) {
        // What grows on a tile stands for it.
        const ResourceNode* node = met.GetFromParents<ResourceNode>();
        if (tile && node && node->Tile() == tile) return true;
        // The collider may sit on a child of the target, so the search climbs through all parents.
        for (const SceneObject* object = &met; object; object = object->Parent())
            if (object == &target) return true;
        return false;
    };
    // Whoever stands by would be meant instead.
    const auto distanceToPeople = [&](Point point) {
        // Stays infinite when nobody else is there, which makes any point clear enough.
        float nearest = std::numeric_limits<float>::infinity();
        for (const SettlerAgent* resident : Colony().Settlers())
            if (resident && &resident->Object() != &target)
                nearest = std::min(
                    nearest, glm::length(PlaceOnScreen(resident->InteractionPresentationWorldPosition()) - point));
        return nearest;
    };
    constexpr float Clear = 60;
    std::optional<Point> best;
    // Below every real distance, so the first point that meets the target is kept even if somebody
    // stands exactly there.
    float widest = -1;
    // From its middle outwards: something in front may hide most of it.
    for (const float reach : {0.0f, 0.2f, 0.4f})
        for (const float height : {0.2f, 0.6f, 1.0f})
            for (const Vector3& way : {Vector3(1, 0, 1), Vector3(-1, 0, 1), Vector3(1, 0, -1), Vector3(-1, 0, -1)})
            {
                // A reach of 0.4 with the way (1, 0, 1) and height 0.6 gives the offset (0.4, 0.6,
                // 0.4). At reach 0 all four ways fall on the same point.
                const std::optional<Point> point = SightOf(target.Position() + way * reach + Vector3(0, height, 0));
                if (!point) continue;
                // The ray wants a pixel again, so y is turned back. It ends after 150 units, and
                // whatever lies farther off counts as not met.
                const auto hit = CastRay(Camera::Main()->ScreenRay({point->x, ScreenSize().y - point->y}), 150);
                if (!hit || !hit->Collider || !isTarget(hit->Collider->Object())) continue;
                const float distance = distanceToPeople(*point);
                if (distance > Clear) return point;
                if (distance <= widest) continue;
                widest = distance;
                best = point;
            }
    // When no ray has met the target, its bare position has to do. Even that is empty off the
    // screen or behind the interface.
    return best ? best : SightOf(target.Position());
}

void ColonyPlayer::ClearView()
{
    // The order is a priority: the first caption that can be pressed is taken, so a close-up or a
    // placement ends before any card or page is closed.
    constexpr const char* Ways[] = {"RETURN TO THE COLONY", "PLACING ", "MOVING ", "CLOSE", "DECIDE LATER", "×"};
    // Closing one thing may uncover another, so the search starts again after each press, eight
    // times at most.
    for (int left = 8; left > 0; --left)
    {
        // The interface goes for a moment while it is laid out anew.
        run.Until([] { return !Texts().empty(); }, PatienceSeconds);
        const auto* way = std::ranges::find_if(Ways, [](const char* caption) { return CanPress(caption); });
        if (way == std::end(Ways)) return;
        Press(*way);
        run.Frames(2);
    }
}

void ColonyPlayer::AwaitStillView()
{
    // A fixed place in the world serves as the mark: as long as it wanders across the screen, the
    // camera is moving.
    const Vector3 middle = WorldGrid::CenterWorld();
    Point last = PlaceOnScreen(middle);
    // A frame has to pass before the first comparison. Otherwise the mark could be compared with
    // itself and a moving view be taken for still.
    run.Frame();
    // Each check stores the new point and measures from the one before; less than 0.2 pixels
    // counts as still. After three seconds play goes on even if the view still moves.
    run.Until(
        [&] {
            const Point now = PlaceOnScreen(middle);
            return glm::length(now - std::exchange(last, now)) < 0.2f;
        },
        3);
}

bool ColonyPlayer::LookAt(const Vector3& place)
{
    // The place must clear the edges by 8 percent of the height, 80 pixels on a screen 1000 high,
    // before the view is good enough.
    const float margin = ScreenSize().y * 0.08f;
    for (int left = MostDrags; left > 0; --left)
    {
        // A close-up hides what stands around, and ends with the first drag.
        if (Colony().Inspection->IsResidentInspectionActive())
            Drag(MiddleOfLand(), MiddleOfLand() + Vector2(40, 0), 0.1);
        // Sight is worked out from the camera's present position, so a point taken while it eases
        // would be wrong by the time of the touch.
        AwaitStillView();
        const std::optional<Point> sight = SightOf(place);
        const Vector2 size = ScreenSize();
        if (sight && Rect{margin, margin, size.x - 2 * margin, size.y - 2 * margin}.Contains(*sight)) return true;

        const Point middle = MiddleOfLand();
        // The land follows the finger, so the drag runs from the place towards the middle. With
        // the place 400 pixels to the right on a screen 1000 high, the way is -400, cut to -300,
        // and the next round covers the rest.
        Vector2 way = middle - PlaceOnScreen(place);
        const float longest = size.y * 0.3f;
        if (glm::length(way) > longest) way *= longest / glm::length(way);
        Drag(middle, middle + way, 0.2);
        run.Frames(2);
    }
    // After the last drag the margin is no longer asked for; a place near the edge will do if it
    // can be touched.
    return SightOf(place).has_value();
}

// ---- Acting

bool ColonyPlayer::Check(const std::string& act, const Condition& isDone)
{
    // Taken before the wait, so that the game's answer to this act can be told from what was said
    // earlier.
    const double start = run.Clock.RealSeconds();
    if (run.Until(isDone, PatienceSeconds)) return true;
    // The last voice in the list since the act, with one step of tolerance, becomes the reason. If
    // the colony stayed silent, the refusal reads like "build: nothing happened".
    std::string answer = "nothing happened";
    for (const Voice& voice : run.Voices())
        if (voice.At >= start - run.Step) answer = voice.Text;
    refusals.push_back(act + ": " + AsRow(answer));
    return false;
}

// Waits up to a second for the caption and scrolls for it only if it has not come by then. A
// missing button and a press without effect are both kept as refusals.
bool ColonyPlayer::Try(std::string_view caption, const Condition& isDone)
{
    const std::string act = AsRow(std::string(caption));
    // A card that has just opened fills itself first.
    if (!run.Until([&] { return CanPress(caption); }, PatienceSeconds) && !ScrollTo(caption))
    {
        refusals.push_back(act + ": there is no such button to press");
        return false;
    }
    Press(caption);
    return Check(act, isDone);
}

bool ColonyPlayer::TryBelow(std::string_view title, std::string_view caption, const Condition& isDone)
{
    const std::string act = AsRow(Fill("{0}: {1}", title, caption));
    std::optional<Point> button;
    // The lookup runs again on each check and leaves its latest result in button, which is why
    // that is read below and not what Until returns.
    run.Until([&] { return (button = FindControlBelow(title, caption)).has_value(); }, PatienceSeconds);
    if (!button)
    {
        refusals.push_back(act + ": there is no such button to press");
        return false;
    }
    // The same caption can stand under several titles, so the place that was found is tapped and
    // not the caption.
    Tap(*button);
    return Check(act, isDone);
}

bool ColonyPlayer::Touch(const std::string& act, const Handle<const SceneObject>& target, const Condition& isDone)
{
    // The result is not needed: moving the map takes time, and only the sight taken afterwards,
    // from where the target is by then, decides.
    if (target) LookAt(target->Position());
    // It may have walked on meanwhile, or be gone.
    const std::optional<Point> sight = target ? SightOf(*target) : std::nullopt;
    if (!sight)
    {
        refusals.push_back(act + ": it does not come into sight");
        return false;
    }
    Tap(*sight);
    return Check(act, isDone);
}

bool ColonyPlayer::Select(SettlerAgent& resident)
{
    // Compares addresses, so a resident with the same name does not pass for this one.
    const auto isSelected = [&] { return Colony().Hud->SelectedSettler() == &resident; };
    if (isSelected()) return true;
    ClearView();
    // A line with the resident's name on the screen spares moving the map.
    if (const std::string line = resident.DisplayName() + "  -  "; CanPress(line)) return Try(line, isSelected);
    LookAt(resident.InteractionPresentationWorldPosition());
    // Whoever sleeps is not where its object stands.
    if (const auto sight = SightOf(resident.InteractionPresentationWorldPosition())) Tap(*sight);
    // Runs even if nothing could be tapped, so that a resident out of sight also leaves a refusal.
    return Check("select " + resident.DisplayName(), isSelected);
}

bool ColonyPlayer::Send(SettlerAgent& resident, const std::string& act, const Handle<const SceneObject>& target,
                        const Condition& isDone)
{
    // The target is touched only once the resident is selected, because the touch is meant as an
    // order to whoever is selected.
    return Select(resident) && Touch(act, target, isDone);
}

bool ColonyPlayer::StopDuty(SettlerAgent& resident)
{
    const auto isFree = [&] { return resident.WorkFocus() == SettlerWorkFocus::None; };
    // Costs no touch when there is no duty to end.
    return isFree() || (Select(resident) && Try("STOP ", isFree));
}

bool ColonyPlayer::OpenJobs(SettlerAgent& resident)
{
    // While it has a duty the same button ends that.
    return StopDuty(resident) && Select(resident) &&
           (CanPress("BACK TO BASIC") || Try("JOBS & MORE", [] { return CanPress("BACK TO BASIC"); }));
}

// ---- Building

namespace
{
// Around the houses, with the gate in the middle of its southern side.
constexpr int WallDistance = 7;

// The larger of the two distances makes the wall a square ring, 15 tiles to a side: (7, -3) is on
// it, (6, 6) is not.
bool IsOnWall(GridPosition way) { return std::max(std::abs(way.X), std::abs(way.Z)) == WallDistance; }

// Works only under a roof, which needs a house at its side.
bool NeedsRoof(BuildingKind kind) { return kind == BuildingKind::Bedroll || kind == BuildingKind::DiningTable; }

// The smaller, the sooner a building goes there: walls grow from the gate on, houses from the middle.
int Remoteness(BuildingKind kind, GridPosition way)
{
    // The squared distance is enough to compare by: (2, 1) gives 5 and goes before (3, 0) with 9.
    if (!BuildingSystem::IsWallLineKind(kind)) return way.X * way.X + way.Z * way.Z;
    // The gate at (0, -7) gives 0, its neighbours 1, the southern corners 7 and the tile north of
    // a corner 10. On the ring, Z is never below -7, so no value is negative.
    return std::abs(way.X) + 3 * (way.Z + WallDistance);
}
}

// Goes through the whole grid and returns the suitable tile with the smallest remoteness, or null
// if there is none. Of equal tiles the first one met stays.
const WorldTile* ColonyPlayer::FindSite(BuildingKind kind)
{
    VantrethGame& colony = Colony();
    const WorldGrid& world = *colony.World;
    const GridPosition center{world.Size() / 2, world.Size() / 2};
    const bool isWall = BuildingSystem::IsWallLineKind(kind);
    // Nobody may be walled in between houses.
    const auto isFree = [&](GridPosition tile) {
        // Distance counts diagonals as one step. A building at (5, 5) keeps houses off (6, 6) but
        // not off (7, 5), while a wall is only kept off (5, 5) itself, since its pieces have to
        // touch.
        return std::ranges::none_of(colony.Buildings->Buildings(), [&](const auto& other) {
            const int distance = std::max(std::abs(other->X - tile.X), std::abs(other->Z - tile.Z));
            return distance < (isWall ? 1 : 2);
        });
    };
    const WorldTile* best = nullptr;
    int shortest = std::numeric_limits<int>::max();
    for (int x = 0; x < world.Size(); ++x)
        for (int z = 0; z < world.Size(); ++z)
        {
            const GridPosition way{x - center.X, z - center.Z};
            const WorldTile* tile = world.GetTile({x, z});
            // Tiles that could not beat the best are dropped first, so the way from the first
            // settler is asked for only where everything before it fits. Walls may stand only on
            // the ring, everything else only off it.
            if (Remoteness(kind, way) >= shortest || IsOnWall(way) != isWall || tile->IsAtShore() ||
                !(isWall ? tile->IsWalkable() : tile->IsBuildable()) || !isFree({x, z}) ||
                !world.HasWay(colony.Settlers().front()->Object().Position(), {x, z}) ||
                (NeedsRoof(kind) && !colony.Buildings->HasRoofSupportNear({x, z}, 2)))
                continue;
            best = tile;
            shortest = Remoteness(kind, way);
        }
    return best;
}

bool ColonyPlayer::IsOffered(BuildingKind kind)
{
    const int stage = Colony().Hud->StoryStage();
    using enum BuildingCategory;
    // Both must hold: a card listed in a category that is still locked does not count.
    return std::ranges::any_of(std::initializer_list{Resources, Buildings, Defenses}, [&](BuildingCategory category) {
        return HudBuildMenu::IsUnlocked(category, stage) &&
               std::ranges::count(HudBuildMenu::Offers(category, stage), kind) > 0;
    });
}

// Takes the nearest way to a placement: the tutorial's button, then the task page if the current
// task asks for this building, then the card in the building menu. It is done when the game holds
// this kind as selected.
bool ColonyPlayer::BeginPlacement(BuildingKind kind)
{
    const auto isPlacing = [&] { return Colony().Buildings->SelectedBuilding() == kind; };
    // The tutorial's own button is the only way during its lessons.
    if (CanPress("PLACE\n")) return Try("PLACE\n", isPlacing);
    if (IsTaskFor(kind))
    {
        if (Try("TASKS\n", [] { return CanPress("×"); }) && CanPress("PLACE ")) return Try("PLACE ", isPlacing);
        // The task page had no button for it and would cover the building menu.
        ClearView();
    }
    const std::string card = ToUpper(BuildingSystem::DisplayName(kind));
    // With its tabs, which come a moment later.
    if (!Try("BUILD\n", [] { return CanPress("BUILDINGS"); })) return false;
    for (const char* tab : {"BUILDINGS", "RESOURCES", "DEFENSES"})
    {
        if (!CanPress(tab)) continue;
        Press(tab);
        // The cards of the new tab need a moment before they can be looked for.
        run.Play(0.2);
        if (ScrollTo(card)) return Try(card, isPlacing);
    }
    // No tab has shown the card. One more try either finds it or leaves a refusal that names it.
    return Try(card, isPlacing);
}

// Leaves one plan and tells whether the number of buildings has grown. Finding no site ends in
// Fail and not in a refusal, since no touch could change that.
bool ColonyPlayer::Build(BuildingKind kind)
{
    const WorldTile* site = FindSite(kind);
    if (!site) Fail("there is no room for another " + BuildingSystem::DisplayName(kind));
    ClearView();
    const Vector3 place = site->Object().Position();
    // The view comes first, because the map stays where it is once a placement has begun.
    if (!LookAt(place) || !BeginPlacement(kind)) return false;
    // The map cannot be moved any more.
    const std::optional<Point> point = SightOf(site->Object());
    // Counted before the tap, as the plan may stand right after it.
    const std::size_t before = Colony().Buildings->Buildings().size();
    Tap(point ? *point : MiddleOfLand());
    const bool isPlaced = Check("place a " + BuildingSystem::DisplayName(kind),
                                [&] { return Colony().Buildings->Buildings().size() > before; });
    // Also ends a placement that the game has not accepted, which would otherwise catch the next
    // touch.
    ClearView();
    return isPlaced;
}
}
