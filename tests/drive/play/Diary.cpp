/*
 * Keeps what playing one task was like and turns it into rows for a reader or JSON for a later
 * run. Pass adds up time and waits, Hear adds what was told, and Save and Load carry all of it
 * over a restart.
 */
#include "tests/drive/play/Diary.h"

#include "engine/text/Format.h"
#include "tests/drive/Commands.h"

#include <algorithm>
#include <fstream>
#include <nlohmann/json.hpp>

using namespace Engine;

// A field left out here would be lost on saving. Loading throws if the file lacks one of these
// names.
NLOHMANN_DEFINE_TYPE_NON_INTRUSIVE(Chapter, Title, Seconds, SecondsAway, Acts, WaitsFor, Waited, LongestWaitFor,
                                   LongestWait, Refusals, Told)

namespace
{
std::string Duration(double seconds)
{
    // Shows two units at most and cuts the rest: 3725 seconds become "1h 2m".
    const auto whole = static_cast<int>(seconds);
    return whole >= 3600 ? Fill("{0}h {1}m", whole / 3600, whole % 3600 / 60)
           : whole >= 60 ? Fill("{0}m {1}s", whole / 60, whole % 60)
                         : Fill("{0}s", whole);
}

}

void Chapter::Pass(double seconds, const std::string& waitsFor)
{
    Seconds += seconds;
    // Only an unbroken wait for the same thing adds up: 40 and 30 seconds for wood make 70, but
    // any other reason in between starts again from 0.
    if (waitsFor != WaitsFor) Waited = 0;
    WaitsFor = waitsFor;
    Waited += seconds;
    if (WaitsFor.empty() || Waited <= LongestWait) return;
    LongestWait = Waited;
    LongestWaitFor = WaitsFor;
}

void Chapter::Hear(const std::vector<Voice>& voices, double start)
{
    for (const Voice& voice : voices)
        Told.push_back(
            Fill("{0}  {1}{2}", Duration(voice.At - start), voice.CouldBeRead ? "" : "[not read] ", AsRow(voice.Text)));
}

std::vector<std::string> Chapter::Report() const
{
    std::vector<std::string> rows = {
        Fill("{0}: {1} of play, {2} away, {3} touches", Title, Duration(Seconds),
             Duration(static_cast<double>(SecondsAway)), Acts),
        LongestWaitFor.empty() ? "  nothing to wait for"
                               : Fill("  longest wait {0}: until {1}", Duration(LongestWait), LongestWaitFor)};
    for (const auto& [refusal, count] : Refusals)
        rows.push_back("  refused  " + refusal + (count > 1 ? Fill("  ({0} times)", count) : ""));
    for (const std::string& line : Told) rows.push_back("  told  " + line);
    return rows;
}

void Chapter::Save(const std::string& file) const { std::ofstream(file) << nlohmann::json(*this).dump(1); }

Chapter Chapter::Load(const std::string& file)
{
    std::ifstream stream(file);
    return stream ? nlohmann::json::parse(stream).get<Chapter>() : Chapter();
}
