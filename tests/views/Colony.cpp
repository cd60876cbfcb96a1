/*
 * Takes pictures of a full colony, at peace or in a raid, from near and far at every one of the
 * Moments. Each picture opens a colony of its own from a fresh record, lets the weather settle,
 * brings on the raiders if the record has some, and reads the display. The pictures are saved
 * singly and gathered on one sheet for each look.
 */
#include "engine/draw/Display.h"
#include "game/frontier/raiders/RaiderIncursionSystem.h"
#include "game/surface/WeatherSystem.h"
#include "tests/support/FullColony.h"
#include "tests/support/RunningColony.h"
#include "tests/views/Land.h"
#include "tests/views/Sheet.h"

#include <stdexcept>

using namespace Vantreth;

namespace
{
struct Look
{
    const char* Name;
    // Makes the record that a moment starts from; whether it holds raiders decides if Raid does
    // anything.
    VantrethSaveData (*Colony)(int seed, std::int64_t utc);
    float X;
    float Zoom;
};
constexpr Look Looks[] = {
    {"colony-near", FullColony, 0.5f, DefaultZoom},
    {"colony-far", FullColony, 0.5f, WidestZoom},
    {"raid-near", FullColonyInRaid, -6, DefaultZoom},
    {"raid-far", FullColonyInRaid, 0.5f, WidestZoom},
};

// A colony needs longer to open than to repel a raid, so those who were saved with it come once more.
void Raid(RunningColony& colony, const std::vector<RaiderSaveData>& raiders)
{
    if (raiders.empty()) return;
    constexpr double UntilBlowsFall = 1.2;
    for (const RaiderSaveData& raider : raiders) colony.Game->Raiders->Spawn(raider);
    std::string answer;
    colony.Game->Raiders->RallyResidents(answer);
    colony.Play(UntilBlowsFall);
    // Without this check a raid that ended too soon would pass unnoticed as a picture of a
    // peaceful colony.
    if (!colony.Game->Raiders->HasActiveThreat()) throw std::runtime_error("The raid is over before its picture.");
}

// Each moment finds the colony as it was saved.
template <int Number>
void TakeColony(int seed, const std::filesystem::path& folder)
{
    const Look& look = Looks[Number];
    ContactSheet sheet(static_cast<int>(std::size(Moments)), 480, 270);
    for (const Moment& moment : Moments)
    {
        // Always the same time, so that the record does not depend on when the pictures are taken.
        VantrethSaveData record = look.Colony(seed, 1'700'000'000);
        record.Season = moment.Season;
        record.WorldTimeOfDay = moment.Time;
        RunningColony colony(record);
        Display::Resize(1920, 1080);
        colony.HideInterface();
        colony.LookAt(look.X, 0.5f, look.Zoom);
        colony.Show(moment.Season, moment.Time, moment.Weather);
        colony.Step = 0.1;
        // Long enough for the weather to fade in fully.
        colony.Play(WeatherSystem::FadeSeconds);
        Raid(colony, record.Raiders);
        // Set once more, so that the time played since does not shift the hour of the picture.
        colony.Show(moment.Season, moment.Time, moment.Weather);
        colony.Frames();
        const Picture picture = Display::Read();
        Save(picture, folder / (std::string(look.Name) + "-" + moment.Name + ".png"));
        sheet.Add(picture);
    }
    Save(sheet.All(), folder / ("sheet-" + std::string(look.Name) + ".png"));
}

// The numbers are places in Looks, so both tables must keep the same order.
constexpr Sheet Rows[] = {
    {"colony-near", "the full colony in all seasons by day and night, in rain and fog", TakeColony<0>},
    {"colony-far", "the same from farthest away", TakeColony<1>},
    {"raid-near", "the same with raiders at its wall", TakeColony<2>},
    {"raid-far", "the same from farthest away", TakeColony<3>},
};
const TablePart<Sheet> colony("Colony", Rows);
}
