/*
 * Sets up raiders and residents in a shown world and takes pictures of them for three sheets. Camp
 * owns the world and two lists: each figure is entered in actors by Add, and raiders are listed a
 * second time with their health. A scene runs from Place or PlaceResident through Play or Strike,
 * which advance the frames, to Take, with Clear before the next one. TakeRaiders and TakeDeeds
 * gather their pictures in one ContactSheet each, while TakeRaid saves each picture by itself.
 */
#include "engine/core/SceneObject.h"
#include "engine/draw/Display.h"
#include "engine/math/Rotation.h"
#include "game/appearance/SettlerVisualRig.h"
#include "game/frontier/raiders/RaiderVisual.h"
#include "game/residents/SettlerAgent.h"
#include "game/world/WorldGrid.h"
#include "tests/support/ShownWorld.h"
#include "tests/views/Land.h"
#include "tests/views/Sheet.h"

#include <vector>

using namespace Vantreth;

namespace
{
constexpr float Yaw = 45;

// Raiders and those whom they meet, looked at from nearby.
class Camp
{
public:
    explicit Camp(int seed) : shown(seed), middle(shown.World().GetStandingPosition({30, 30}))
    {
        shown.SetWeather(WeatherKind::Clear);
    }

    // For whoever comes from now on.
    void MoveTo(GridPosition tile) { middle = shown.World().GetStandingPosition(tile); }

    // Whoever has a speed walks until the picture is taken, and is in its place then.
    void Place(RaiderFactionKind faction, int seed, const Vector3& offset, float turn, float health = 1,
               float speed = 0)
    {
        RaiderVisual& visual = Add(offset, turn, speed).Add<RaiderVisual>();
        visual.Configure(&shown.World(), faction, seed);
        raiders.push_back({&visual, health});
    }
    void PlaceResident(int seed, const Vector3& offset, float turn)
    {
        SceneObject& object = Add(offset, turn, 0);
        const Vector3 place = object.Position();
        // Replaces the height that Add gave with that of the terrain plus a small lift. The speed
        // of 0 above matters here: Play would put a walking figure back at the height kept in its
        // Actor.
        object.SetPosition({place.x, shown.World().GetTerrainSurfaceHeight(place) + 0.067f, place.z});
        object.Add<SettlerVisualRig>().Configure(&object.Add<SettlerAgent>(), seed);
    }
    void Clear()
    {
        // Both lists hold handles to the same figures, so both are emptied; otherwise the next
        // Play would go on showing destroyed raiders.
        for (const Actor& actor : actors) actor.Figure->Destroy();
        actors.clear();
        raiders.clear();
    }
    void Strike()
    {
        for (const Raider& raider : raiders) raider.Visual->Strike();
        // The spear is out, the sword comes down.
        Play(0.4);
    }
    void Play(double seconds)
    {
        constexpr double Step = 1.0 / 30;
        // Counts down the time that is left, so that the last frame has 0 left and walkers end
        // exactly in their place. For 0.4 seconds that is 12 frames, from 0.367 to 0. The bound of
        // half a step keeps the last frame when rounding leaves it slightly below 0.
        for (double left = seconds - Step; left > -Step / 2; left -= Step)
        {
            for (const Actor& actor : actors)
                if (actor.Speed > 0)
                    actor.Figure->SetPosition(actor.Place -
                                              actor.Figure->Forward() * (actor.Speed * static_cast<float>(left)));
            for (const Raider& raider : raiders) raider.Visual->Show({.Health = raider.Health});
            shown.RunFrame(Step);
        }
    }
    Picture Take(int width, int height, float zoom, float pitch, float above)
    {
        Display::Resize(width, height);
        const Vector3 forward = FromEuler(pitch, Yaw, 0) * Vector3(0, 0, 1), focus = middle + Vector3(0, above, 0);
        // LookAt takes only x and z, so the view line through the focus is followed to height 0.
        // With the focus at height 1 and forward.y at -0.5, this goes 2 lengths of forward
        // onwards. A level view would divide by zero, so pitch must not be 0.
        const Vector3 ground = focus - forward * (focus.y / forward.y);
        shown.LookAt(ground.x, ground.z, zoom, Yaw, pitch);
        shown.RunFrame(0.001);
        return shown.Take(0.001);
    }
    ShownWorld& Shown() { return shown; }

private:
    struct Actor
    {
        Handle<SceneObject> Figure;
        // Where the walk ends, not where it begins.
        Vector3 Place;
        float Speed = 0;
    };
    struct Raider
    {
        Handle<RaiderVisual> Visual;
        float Health = 1;
    };

    SceneObject& Add(const Vector3& offset, float turn, float speed)
    {
        SceneObject& object = SceneObject::Create("Figure");
        // Turns the offset with the camera, so that its x runs along the picture. The extra 180
        // degrees below make a turn of 0 face the viewer.
        const Vector3 place = middle + FromEuler(0, Yaw, 0) * offset;
        MakeRoomAt(shown.World(), place);
        object.SetLocal(place, FromEuler(0, Yaw + 180 + turn, 0), Vector3(1));
        actors.push_back({&object, place, speed});
        return object;
    }

    // Must stay declared before middle, which the constructor computes from this world.
    ShownWorld shown;
    Vector3 middle;
    std::vector<Actor> actors;
    std::vector<Raider> raiders;
};

constexpr RaiderFactionKind Factions[] = {RaiderFactionKind::DustJackals, RaiderFactionKind::EmberWolves,
                                          RaiderFactionKind::AshVeil, RaiderFactionKind::IronDominion};

// From all sides, from the game's own angle, and striking.
void TakeRaiders(int seed, const std::filesystem::path& folder)
{
    Camp camp(seed);
    Show(camp.Shown(), {"", SeasonKind::Spring, Noon});
    // Four factions in six turns make 24 pictures, a row for each faction. Pictures of 800 by 960
    // shrink to half in both directions.
    ContactSheet sheet(24, 400, 480, 6);
    int person = 3;
    for (const RaiderFactionKind faction : Factions)
        for (const float turn : {0.0f, 90.0f, 180.0f, -40.0f, 140.0f, 50.0f})
        {
            camp.Place(faction, person++, Vector3(0), turn, 0.7f);
            camp.Play(0.4);
            if (turn == 50) camp.Strike();
            const bool isFromAbove = turn == -40 || turn == 140;
            sheet.Add(camp.Take(800, 960, 0.85f, isFromAbove ? 52.0f : 14.0f, 0.62f));
            camp.Clear();
        }
    Save(sheet.All(), folder / "sheet-raiders.png");
}

// Each faction walks past a resident and strikes at one, on grass and on rock: whoever stands beside somebody shows how
// tall it is, and whether its feet are on the ground.
void TakeDeeds(int seed, const std::filesystem::path& folder)
{
    Camp camp(seed);
    Show(camp.Shown(), {"", SeasonKind::Summer, Noon});
    // Each faction fills one row of six: two blows and a walk on grass, then the same on rock.
    ContactSheet sheet(24, 600, 480, 6);
    const GridPosition rock = FindRock(camp.Shown().World());
    int person = 3;
    for (const RaiderFactionKind faction : Factions)
    {
        for (const GridPosition place : {GridPosition{30, 30}, rock})
        {
            camp.MoveTo(place);
            // Two weapons, and each of them in both pictures of a blow.
            for (const bool isSpear : {false, true})
            {
                // Ten times person is even, so the last digit alone decides whether the seed is
                // odd, and it changes between the two rounds. For a faction of value 0 and person
                // 3 the seeds are 30 and then 41, because the resident raises person in between.
                camp.Place(faction, 10 * person + (static_cast<int>(faction) + isSpear) % 2, {-0.45f, 0, 0}, -90);
                camp.PlaceResident(++person, {0.45f, 0, 0}, 90);
                camp.Play(0.4);
                camp.Strike();
                sheet.Add(camp.Take(1200, 960, 0.95f, 20, 0.62f));
                camp.Clear();
            }
            // At speed 1.7 over 1.1 seconds the raider is first shown about 1.8 units behind its
            // place and arrives there in the last frame.
            camp.Place(faction, person, {-0.35f, 0, 0}, 60, 0.7f, 1.7f);
            camp.PlaceResident(++person, {0.4f, 0, 0}, 0);
            camp.Play(1.1);
            sheet.Add(camp.Take(1200, 960, 0.95f, 20, 0.62f));
            camp.Clear();
        }
    }
    Save(sheet.All(), folder / "sheet-raider-deeds.png");
}

// As they are met in play, with a resident in each row.
void TakeRaid(int seed, const std::filesystem::path& folder)
{
    Camp camp(seed);
    const auto gather = [&](GridPosition place) {
        camp.Clear();
        camp.MoveTo(place);
        for (int i = 0; i < 20; ++i)
        {
            // Four rows of five, centred on the middle. The division i / 5 stays in whole numbers
            // to give the row. For i = 7 that is column 2 of row 1: offset 0 and 1.1, the second
            // faction, health 0.6 and speed 1.7.
            const Vector3 offset((static_cast<float>(i % 5) - 2) * 2.3f, 0, (1.5f - static_cast<float>(i / 5)) * 2.2f);
            const auto turn = static_cast<float>(i * 70);
            if (i % 5 == 4) camp.PlaceResident(i, offset, turn);
            else camp.Place(Factions[i / 5], 40 + i, offset, turn, 1 - 0.2f * static_cast<float>(i % 5), i % 2 * 1.7f);
        }
    };
    const auto take = [&](const Moment& moment) {
        Show(camp.Shown(), moment);
        // Play sets walkers back by a second's walk each time, so one gathering serves several
        // moments and everybody ends in the same place.
        camp.Play(1);
        Save(camp.Take(1280, 720, DefaultZoom, 52, 0), folder / ("raiders-" + std::string(moment.Name) + ".png"));
    };
    gather({30, 30});
    for (const Moment& moment : {Moment{"meadow", SeasonKind::Spring, Noon}, Moment{"night", SeasonKind::Summer, Night},
                                 Moment{"snow", SeasonKind::Winter, Noon}})
        take(moment);
    gather(FindRock(camp.Shown().World()));
    take({"rock", SeasonKind::Summer, Noon});
    gather(FindEdgeOfWood(camp.Shown().World()));
    take({"wood", SeasonKind::Autumn, Noon});
}

constexpr Sheet Rows[] = {
    {"raiders", "raiders of each faction from all sides, nearby", TakeRaiders},
    {"raider-deeds", "how they walk and strike, beside a resident, on grass and on rock", TakeDeeds},
    {"raid", "raiders as they are met in play, on meadow, rock and snow, and at night", TakeRaid},
};
const TablePart<Sheet> raiders("Raiders", Rows);
}
