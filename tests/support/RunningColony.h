#pragma once

#include "engine/draw/Display.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/surface/SeasonKind.h"
#include "game/surface/WeatherKind.h"
#include "tests/support/BusyNetwork.h"
#include "tests/support/PlayedGame.h"
#include "tests/support/TinyHttpServer.h"

#include <vector>

// A colony in play as its player has it: with an account, the interface and all that lives, drawn by whatever display
// is open. Benchmarks measure it, and sheets show it.
namespace Vantreth
{
class RunningColony : public PlayedGame
{
public:
    enum class Calendar
    {
        Running,
        // Time runs, but dates and all that counts down to them stand still.
        Still
    };

    // Its times count from the clock's start.
    // The service knows nobody but the player unless it is told what else to answer.
    explicit RunningColony(VantrethSaveData colony, Calendar calendar = Calendar::Running,
                           std::vector<NetworkAnswer> network = {});
    ~RunningColony() override;

    // Until no answer of the service is on its way.
    void Rest();

    // ---- Where to look, and when
    void HideInterface() const;
    // The zoom is half the visible height in units.
    void LookAt(float x, float z, float zoom) const;
    void SetTimeOfDay(float timeOfDay) const;
    void Show(SeasonKind season, float timeOfDay, WeatherKind weather = WeatherKind::Clear) const;

    Handle<VantrethGame> Game;
    // What opening the colony took of the processor, in seconds: all of it, and its longest frame.
    double OpeningSeconds = 0;
    double LongestOpeningFrame = 0;

private:
    void Open();

    // Measuring needs none that draws.
    const bool opensDisplay = Display::Mode() == DisplayMode::None;

    struct StillCalendar final : ClockSource
    {
        explicit StillCalendar(const ManualClock& clock) : clock(clock) {}
        double RealSeconds() const override { return clock.RealSeconds(); }
        std::int64_t UtcSeconds() const override { return 1'700'000'000; }

    private:
        const ManualClock& clock;
    };

    TinyHttpServer server;
    StillCalendar calendar{Clock};
};
}
