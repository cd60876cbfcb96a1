#include "engine/core/SceneObject.h"
#include "engine/draw/Display.h"
#include "engine/math/Rotation.h"
#include "game/appearance/SettlerVisualRig.h"
#include "game/frontier/raiders/RaiderVisual.h"
#include "game/world/WorldGrid.h"
#include "tests/support/ShownWorld.h"
#include "tests/views/Land.h"
#include "tests/views/Sheet.h"

#include <vector>

using namespace Vantreth;

namespace
{
constexpr float Yaw = 45;

// Raiders on a meadow, looked at from nearby.
class Camp
{
public:
    explicit Camp(int seed) : shown(seed), middle(shown.World().GetStandingPosition({30, 30}))
    {
        shown.SetWeather(WeatherKind::Clear);
    }

    void Place(RaiderFactionKind faction, int seed, const Vector3& offset, float turn, float health = 1)
    {
        SceneObject& object = SceneObject::Create("Raider");
        object.SetLocal(middle + FromEuler(0, Yaw, 0) * offset, FromEuler(0, Yaw + 180 + turn, 0), Vector3(1));
        RaiderVisual& visual = object.Add<RaiderVisual>();
        visual.Configure(&shown.World(), faction, seed);
        visual.Show({.Health = health});
        raiders.emplace_back(&visual);
    }
    void Clear()
    {
        for (const Handle<RaiderVisual>& raider : raiders) raider->Object().Destroy();
        raiders.clear();
    }
    void Strike()
    {
        for (const Handle<RaiderVisual>& raider : raiders) raider->Strike();
        Play(0.4);
    }
    void Play(double seconds)
    {
        for (double played = 0; played < seconds; played += 1.0 / 30) shown.RunFrame(1.0 / 30);
    }
    Picture Take(int width, int height, float zoom, float pitch, float above)
    {
        Display::Resize(width, height);
        const Vector3 forward = FromEuler(pitch, Yaw, 0) * Vector3(0, 0, 1), focus = middle + Vector3(0, above, 0);
        const Vector3 ground = focus - forward * (focus.y / forward.y);
        shown.LookAt(ground.x, ground.z, zoom, Yaw, pitch);
        shown.RunFrame(0.001);
        return shown.Take(0.001);
    }
    ShownWorld& Shown() { return shown; }

private:
    ShownWorld shown;
    Vector3 middle;
    std::vector<Handle<RaiderVisual>> raiders;
};

constexpr RaiderFactionKind Factions[] = {RaiderFactionKind::DustJackals, RaiderFactionKind::EmberWolves,
                                          RaiderFactionKind::AshVeil, RaiderFactionKind::IronDominion};

// From all sides, from the game's own angle, and striking.
void TakeRaiders(int seed, const std::filesystem::path& folder)
{
    Camp camp(seed);
    Show(camp.Shown(), {"", SeasonKind::Spring, Noon});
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

    for (int i = 0; i < 16; ++i)
        camp.Place(Factions[i / 4], 40 + i,
                   {(static_cast<float>(i % 4) - 1.5f) * 2.6f, 0, (1.5f - static_cast<float>(i / 4)) * 2.2f},
                   static_cast<float>(i * 70), 1 - 0.2f * static_cast<float>(i % 4));
    for (const Moment& moment : {Moment{"meadow", SeasonKind::Spring, Noon}, Moment{"night", SeasonKind::Summer, 0.85f},
                                 Moment{"snow", SeasonKind::Winter, Noon}})
    {
        Show(camp.Shown(), moment);
        camp.Play(1);
        Save(camp.Take(1280, 720, DefaultZoom, 52, 0), folder / ("raiders-" + std::string(moment.Name) + ".png"));
    }
}

constexpr Sheet Rows[] = {{"raiders", "raiders of each faction, nearby and as they are met in play", TakeRaiders}};
const TablePart<Sheet> raiders("Raiders", Rows);
}
