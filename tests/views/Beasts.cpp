/*
 * Takes pictures of the animals and their carcasses: from all sides, in the midst of their deeds,
 * step by step, and in a crowd as in play. Each sheet builds an Enclosure, which owns the world
 * shown, and goes through the same round: place, play until the pose is reached, take the picture,
 * clear. Play moves the animals itself and tells their visuals what they do before each frame. The
 * camera and the places given to animals share one yaw, so an offset is meant as seen in the
 * picture.
 */
#include "engine/core/Time.h"
#include "engine/draw/Display.h"
#include "engine/math/Rotation.h"
#include "engine/math/SeededRandom.h"
#include "game/frontier/wildlife/CarcassLook.h"
#include "game/frontier/wildlife/WildlifeVisual.h"
#include "game/world/WorldGrid.h"
#include "tests/support/ShownWorld.h"
#include "tests/views/Land.h"
#include "tests/views/Sheet.h"

#include <cmath>
#include <vector>

using namespace Vantreth;

namespace
{
constexpr WildlifeKind Kinds[] = {WildlifeKind::Chicken, WildlifeKind::Rabbit, WildlifeKind::Deer, WildlifeKind::Tiger,
                                  WildlifeKind::Boar};
// An offset's x runs across the picture and its z away from the viewer, as both the camera and the
// offsets are turned by this.
constexpr float Yaw = 45;

// What an animal does, for so long that the picture shows it in the midst of it.
struct Deed
{
    const char* Name;
    // In units of the world per second; anything above 0 also counts as moving.
    float Speed = 0;
    bool HasTarget = false;
    // Stays at -1 unless a blow is being prepared; Strike sets it back to -1 to let the blow go.
    float WindUp = -1;
    // Of the time of game, so that a gesture is seen at its height; any time below 0.
    float At = -1, Every = 1;
};

// Animals on a place of the land, looked at from nearby.
class Enclosure
{
public:
    explicit Enclosure(int seed) : shown(seed), middle(shown.World().GetStandingPosition({30, 30}))
    {
        shown.SetWeather(WeatherKind::Clear);
    }

    // For whoever comes from now on.
    void MoveTo(GridPosition tile) { middle = shown.World().GetStandingPosition(tile); }

    // With a turn of 0 the animal faces the camera, for 180 is added to the camera's yaw. The
    // place is where its walk ends, not where it begins.
    void Place(WildlifeKind kind, int seed, const Vector3& offset, float turn, const Deed& deed)
    {
        SceneObject& object = SceneObject::Create("Animal");
        const Vector3 place = middle + FromEuler(0, Yaw, 0) * offset;
        MakeRoomAt(shown.World(), place);
        object.SetLocal(place, FromEuler(0, Yaw + 180 + turn, 0), Vector3(1));
        WildlifeVisual& visual = object.Add<WildlifeVisual>();
        SeededRandom random(seed);
        visual.Configure(&shown.World(), kind, seed, random);
        animals.push_back({&visual, place, deed});
    }
    void PlaceCarcass(WildlifeKind kind, const Vector3& offset, float turn)
    {
        SceneObject& object = SceneObject::Create("Carcass");
        Vector3 place = middle + FromEuler(0, Yaw, 0) * offset;
        MakeRoomAt(shown.World(), place);
        // The offset keeps the height of the middle, so the carcass is set on the ground of its
        // own spot.
        place.y = shown.World().GetTerrainSurfaceHeight(place);
        object.SetLocal(place, FromEuler(0, Yaw + 180 + turn, 0), Vector3(1));
        BuildCarcass(kind, object);
        carcasses.push_back(&object);
    }
    // Only what was placed goes; season, weather and clock stay, so the next animal is seen in the
    // same setting.
    void Clear()
    {
        for (const Handle<SceneObject>& carcass : carcasses) carcass->Destroy();
        carcasses.clear();
        for (const Animal& animal : animals) animal.Visual->Object().Destroy();
        animals.clear();
    }

    // They walk up to their places, or on from where they are.
    void Play(double seconds, bool goesOn = false)
    {
        // About 30 frames a second, but at least one, and stretched to fill the time exactly: 0.17
        // seconds give 5 steps of 0.034.
        const int steps = std::max(static_cast<int>(seconds * 30), 1);
        const double step = seconds / steps;
        for (const Animal& animal : animals)
            if (!goesOn)
            {
                SceneObject& object = animal.Visual->Object();
                // Set back by the whole way, so that the walk ends at its place: at speed 1.5 for
                // 1.2 seconds it begins 1.8 behind. When it goes on, this is left out and the
                // animal walks past its place.
                object.SetPosition(animal.Place - object.Forward() * (animal.Act.Speed * static_cast<float>(seconds)));
            }
        for (int i = 0; i < steps; ++i)
        {
            for (const Animal& animal : animals)
            {
                SceneObject& object = animal.Visual->Object();
                object.SetPosition(object.Position() +
                                   object.Forward() * (animal.Act.Speed * static_cast<float>(step)));
                animal.Visual->Show({animal.Act.Speed > 0, animal.Act.HasTarget, animal.Act.WindUp, animal.Health});
            }
            shown.RunFrame(step);
        }
    }
    // Until the clock shows the time of a gesture.
    void PlayUntil(const Deed& deed)
    {
        // Where the clock stands within the period of the gesture.
        const double now = std::fmod(Time::Scaled(), deed.Every);
        // Plays at least a second, then waits for the next time the gesture is due. The three
        // added periods keep the remainder from being negative. With At 0.23, Every 3.8 and the
        // clock at 2, it plays 1 + 1.03 seconds and ends at 4.03, which is 0.23 into the next
        // period.
        Play(1 + (deed.At < 0 ? 0 : std::fmod(deed.At - now - 1 + 3 * deed.Every, deed.Every)));
    }

    Picture Take(int width, int height, float zoom, float pitch, float above)
    {
        Display::Resize(width, height);
        const Vector3 forward = FromEuler(pitch, Yaw, 0) * Vector3(0, 0, 1);
        const Vector3 focus = middle + Vector3(0, above, 0);
        // LookAt wants a point at height 0, so the line of sight through the focus is followed
        // down to there. At a pitch of 45 and a focus 0.5 high, that point lies 0.5 farther on.
        // The pitch must not be 0, or this divides by zero.
        const Vector3 ground = focus - forward * (focus.y / forward.y);
        shown.LookAt(ground.x, ground.z, zoom, Yaw, pitch);
        // The frames for the picture last only a thousandth of a second, so that the pose reached
        // by Play hardly changes.
        shown.RunFrame(0.001);
        return shown.Take(0.001);
    }

    // The blow of the last one has just landed.
    void Strike()
    {
        // Only the animal placed last strikes. Its wind-up must have been played before, and the
        // short time after it catches the blow rather than the stance that follows.
        animals.back().Act.WindUp = -1;
        Play(0.17);
    }
    // Seen from the next Play on, since that is what hands the health to the visual.
    void Hurt() { animals.back().Health = 0.45f; }
    ShownWorld& Shown() { return shown; }

private:
    struct Animal
    {
        Handle<WildlifeVisual> Visual;
        Vector3 Place;
        Deed Act;
        float Health = 1;
    };
    // Must stay above middle, which is worked out from this world while the enclosure is being
    // built.
    ShownWorld shown;
    Vector3 middle;
    std::vector<Animal> animals;
    std::vector<Handle<SceneObject>> carcasses;
};

// Scales both the zoom and the height looked at, so that small and large kinds fill their pictures
// alike. The table goes by the value of the kind, so a new kind needs its entry here.
float SizeOf(WildlifeKind kind)
{
    constexpr float Sizes[] = {0.2f, 0.25f, 0.5f, 0.5f, 0.4f};
    return Sizes[static_cast<int>(kind)];
}

void TakeSides(int seed, const std::filesystem::path& folder)
{
    constexpr Deed Standing{"standing"};
    Enclosure enclosure(seed);
    Show(enclosure.Shown(), {"", SeasonKind::Spring, Noon});
    // Five kinds by five turns; each picture is taken at twice the width and height of its cell.
    ContactSheet sheet(25, 480, 400, 5);
    for (const WildlifeKind kind : Kinds)
    {
        const float size = SizeOf(kind);
        for (const float turn : {0.0f, 45.0f, 90.0f, 180.0f, -50.0f})
        {
            enclosure.Place(kind, 3, Vector3(0), turn, Standing);
            enclosure.Play(0.4);
            // The last one from the game's own angle.
            const bool isFromAbove = turn < 0;
            sheet.Add(
                enclosure.Take(960, 800, size * (isFromAbove ? 1.15f : 1), isFromAbove ? 52.0f : 16.0f, size * 0.75f));
            enclosure.Clear();
        }
    }
    Save(sheet.All(), folder / "sheet-beasts.png");
}

void TakeDeeds(int seed, const std::filesystem::path& folder)
{
    // The first index is the value of the kind, so the kinds that are not hostile must have the
    // values 0 to 2. Standing and the gesture share a period and differ in the time at which they
    // are caught. The two who flee differ in speed alone: after the same second one has come 1.8
    // and the other 1.85.
    constexpr Deed Prey[3][5] = {{{"standing", 0, false, -1, 2, 3.8f},
                                  {"pecking", 0, false, -1, 0.23f, 3.8f},
                                  {"walking", 1.45f},
                                  {"fleeing", 1.8f, true},
                                  {"fleeing", 1.85f, true}},
                                 {{"standing", 0, false, -1, 5, 6.4f},
                                  {"nibbling", 0, false, -1, 1.6f, 6.4f},
                                  {"leaping", 2.15f},
                                  {"fleeing", 2.6f, true},
                                  {"fleeing", 2.75f, true}},
                                 {{"standing", 0, false, -1, 10, 13},
                                  {"grazing", 0, false, -1, 4, 13},
                                  {"walking", 1.85f},
                                  {"fleeing", 2.3f, true},
                                  {"fleeing", 2.42f, true}}};
    // The last two are the same until Strike lets the fifth one's blow land.
    constexpr Deed Predator[] = {{"standing", 0, false, -1, 7, 9},
                                 {"walking", 1.8f},
                                 {"hunting", 2.25f, true},
                                 {"winding up", 0, true, 0.95f},
                                 {"striking", 0, true, 0.95f}};
    Enclosure enclosure(seed);
    Show(enclosure.Shown(), {"", SeasonKind::Spring, Noon});
    // Five deeds and a carcass for each of the five kinds.
    ContactSheet sheet(30, 480, 400, 6);
    for (const WildlifeKind kind : Kinds)
    {
        for (int i = 0; i < 5; ++i)
        {
            const Deed& deed = IsHostile(kind) ? Predator[i] : Prey[static_cast<int>(kind)][i];
            const float size = SizeOf(kind);
            enclosure.Place(kind, 0, Vector3(0), 62, deed);
            enclosure.PlayUntil(deed);
            if (IsHostile(kind) && i == 4) enclosure.Strike();
            sheet.Add(enclosure.Take(960, 800, size * 1.2f, 24, size * 0.75f));
            enclosure.Clear();
        }
        enclosure.PlaceCarcass(kind, Vector3(0), 20);
        sheet.Add(enclosure.Take(960, 800, SizeOf(kind) * 1.3f, 40, 0.2f));
        enclosure.Clear();
    }
    Save(sheet.All(), folder / "sheet-beast-deeds.png");
}

// One step after another, in eighths of the way that it takes.
void TakeSteps(int seed, const std::filesystem::path& folder)
{
    // Both tables go by the value of the kind, like the sizes.
    constexpr float Speeds[] = {1.45f, 2.15f, 1.85f, 2.25f, 1.8f};
    constexpr float Ways[] = {0.22f, 0.6f, 0.8f, 0.72f, 0.52f};
    Enclosure enclosure(seed);
    Show(enclosure.Shown(), {"", SeasonKind::Spring, Noon});
    ContactSheet sheet(40, 300, 250, 8);
    for (const WildlifeKind kind : Kinds)
    {
        const auto i = static_cast<std::size_t>(kind);
        // Turned by 90 it walks across the picture. It arrives half a way to one side of the
        // middle, so that the eight steps carry it equally far to the other side and it stays in
        // view.
        enclosure.Place(kind, 0, {Ways[i] / 2, 0, 0}, 90, {"walking", Speeds[i]});
        enclosure.Play(1);
        for (int step = 0; step < 8; ++step)
        {
            // An eighth of the time that the way takes: 0.22 at a speed of 1.45 lasts 0.152
            // seconds, a step 0.019. Going on keeps Play from setting the animal back.
            enclosure.Play(Ways[i] / Speeds[i] / 8, true);
            sheet.Add(enclosure.Take(600, 500, SizeOf(kind) * 1.25f, 20, SizeOf(kind) * 0.6f));
        }
        enclosure.Clear();
    }
    Save(sheet.All(), folder / "sheet-beast-steps.png");
}

// All kinds and coats, some hurt and some hunting.
void Gather(Enclosure& enclosure)
{
    constexpr Deed Standing{"standing"}, Walking{"walking", 1.5f}, Hunting{"hunting", 2, true};
    // Those from the place before must go first, as TakeAfar gathers them anew after each move.
    enclosure.Clear();
    for (int i = 0; i < 5; ++i)
    {
        const WildlifeKind kind = Kinds[i];
        for (int j = 0; j < 5; ++j)
        {
            // A row for each kind, 1.9 apart, with five animals 2.6 apart, both centred on the
            // middle.
            const Vector3 place((static_cast<float>(j) - 2) * 2.6f, 0, (2 - static_cast<float>(i)) * 1.9f);
            // The third is hurt, the fourth walks, and the fifth hunts if its kind is hostile; the
            // others stand.
            const Deed& deed = j == 3 ? Walking : j == 4 && IsHostile(kind) ? Hunting : Standing;
            // Steps of 37 are wider than the five kinds, so no two animals share a seed.
            enclosure.Place(kind, j * 37 + i, place, static_cast<float>(j * 75 + i * 40), deed);
            if (j == 2) enclosure.Hurt();
        }
        // Halfway between the fourth column at 2.6 and the fifth at 5.2.
        enclosure.PlaceCarcass(kind, {3.9f, 0, (2 - static_cast<float>(i)) * 1.9f}, 30.0f * static_cast<float>(i));
    }
}

// As they are met in play.
void TakeAfar(int seed, const std::filesystem::path& folder)
{
    Enclosure enclosure(seed);
    const auto take = [&](const Moment& moment) {
        Show(enclosure.Shown(), moment);
        // Comes after Show, so that the walkers set out anew for each moment and are back at their
        // places in its pictures.
        enclosure.Play(1.2);
        Save(enclosure.Take(1280, 720, DefaultZoom, 52, 0), folder / ("beasts-" + std::string(moment.Name) + ".png"));
        Save(enclosure.Take(2400, 1080, DefaultZoom, 52, 0),
             folder / ("beasts-phone-" + std::string(moment.Name) + ".png"));
    };
    Gather(enclosure);
    for (const Moment& moment : {Moment{"meadow", SeasonKind::Spring, Noon}, Moment{"dusk", SeasonKind::Summer, Dusk},
                                 Moment{"night", SeasonKind::Summer, Night}, Moment{"snow", SeasonKind::Winter, Noon}})
        take(moment);
    // MoveTo leaves those already placed where they are, so Gather has to follow it.
    enclosure.MoveTo(FindRock(enclosure.Shown().World()));
    Gather(enclosure);
    take({"rock", SeasonKind::Summer, Noon});
    enclosure.MoveTo(FindEdgeOfWood(enclosure.Shown().World()));
    Gather(enclosure);
    take({"wood", SeasonKind::Autumn, Noon});
}

constexpr Sheet Rows[] = {
    {"beasts", "each kind of animal from all sides, nearby", TakeSides},
    {"beast-deeds", "animals that graze, walk, flee and attack", TakeDeeds},
    {"beast-steps", "how they walk, step by step", TakeSteps},
    {"beasts-afar", "all animals as they are met in play, on meadow, rock and snow, and at night", TakeAfar},
};
const TablePart<Sheet> beasts("Beasts", Rows);
}
