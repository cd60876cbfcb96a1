/*
 * Sets the hour, the season or the weather of the open colony from a script. Hour and season go in
 * through a save record and the Configure call of their system, the weather through its own
 * setter. Each command then plays one frame, so that the next one meets the land already changed.
 */
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/surface/SeasonSystem.h"
#include "game/surface/VantrethAtmosphere.h"
#include "game/surface/WeatherSystem.h"
#include "tests/drive/Commands.h"
#include "tests/support/LandNames.h"

using namespace Engine;
using namespace Vantreth;

namespace
{
// Given as the duration of a weather set by command, so that it does not give way to another
// during a run.
constexpr double Forever = 1e9;

template <class Names>
auto Named(Play& play, const Names& names)
{
    // Works for any table of names whose Find gives something that can be empty; an unknown name
    // fails here, before anything in the game is changed.
    const std::string& name = play.Words.Text();
    const auto kind = names.Find(name);
    if (!kind) Fail("nobody knows \"" + name + "\"");
    return *kind;
}

Answer SetHour(Play& play)
{
    VantrethGame& game = OpenColony();
    const double hour = play.Words.Number();
    if (hour < 0 || hour > 1) Fail("a day goes from 0 to 1");
    // While the tutorial holds the first dawn, an hour set here would not last, so the command
    // refuses it.
    if (VantrethAtmosphere::ShouldHoldFirstDawn(game.CurrentLesson()))
        Fail("the first dawn lasts until the tutorial's lesson about time");
    VantrethSaveData record;
    // The present state is captured first and only the hour replaced; a blank record would reset
    // whatever else the atmosphere keeps in it.
    game.Atmosphere->Capture(record);
    record.WorldTimeOfDay = static_cast<float>(hour);
    game.Atmosphere->Configure(game, record);
    play.Run.Frame();
    return {};
}

Answer SetSeason(Play& play)
{
    VantrethGame& game = OpenColony();
    VantrethSaveData record;
    record.Season = Named(play, SeasonNames);
    game.Seasons->Configure(game, record);
    play.Run.Frame();
    return {};
}

Answer SetWeather(Play& play)
{
    OpenColony().Weather->SetWeather(Named(play, WeatherNames), Forever);
    play.Run.Frame();
    return {};
}

constexpr Command Rows[] = {
    {"hour", "H", "sets the time of day, from 0 to 1", SetHour},
    {"season", "Spring|Summer|Autumn|Winter", "begins this season", SetSeason},
    {"weather", "Clear|LightRain|ColdSnap|Heatwave|HeavyFog", "changes the weather, which then stays", SetWeather},
};
const TablePart<Command> land("Land", Rows);
}
