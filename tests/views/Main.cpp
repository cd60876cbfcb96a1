#include "engine/draw/Display.h"
#include "engine/draw/Quality.h"
#include "tests/support/LandNames.h"
#include "tests/views/Land.h"
#include "tests/views/Sheet.h"

#include <cstdio>
#include <cstdlib>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <sys/wait.h>
#include <unistd.h>

// Pictures of the game to look at. See Usage.
using namespace Vantreth;

namespace
{
constexpr const char* Usage = R"(vantreth-views FOLDER [SHEET] [--seed N]
    All contact sheets and the pictures on them, or one of these:
)";
constexpr const char* UsageOfOne =
    R"(vantreth-views FILE.png [--seed N] [--season Spring|Summer|Autumn|Winter] [--time 0..1]
        [--weather Clear|LightRain|ColdSnap|Heatwave|HeavyFog] [--focus X,Z] [--zoom HALF-HEIGHT] [--yaw DEGREES]
        [--pitch DEGREES] [--size WxH] [--shadows on]
    One picture. Without a focus it shows a place with meadow, wood, rock and water.
)";

void Explain()
{
    std::fputs(Usage, stderr);
    for (const auto& [subject, sheets] : TablePart<Sheet>::All())
        for (const Sheet& sheet : sheets) std::fprintf(stderr, "        %-14s %s\n", sheet.Name, sheet.Shows);
    std::fputs(UsageOfOne, stderr);
}

// Only what is kept is really drawn.
void OpenDisplay()
{
    if (!Display::Open(DisplayMode::Offscreen, 64, 64)) throw std::runtime_error("Nothing can be drawn here.");
    Display::DrawOnlyWhenRead(true);
}

void TakeSheet(const std::string& name, int seed, const std::filesystem::path& folder)
{
    const Sheet* const sheet = TablePart<Sheet>::Find(name);
    if (!sheet) throw std::runtime_error("There is no sheet " + name + ".");
    std::filesystem::create_directories(folder);
    OpenDisplay();
    sheet->Take(seed, folder);
    Display::Close();
}

// Each in a new process, so that no pixel depends on what was drawn before.
void TakeAllSheets(int seed, const std::filesystem::path& folder)
{
    for (const auto& [subject, sheets] : TablePart<Sheet>::All())
        for (const Sheet& sheet : sheets)
        {
            std::fflush(stdout);
            const pid_t process = fork();
            if (process == 0)
            {
                TakeSheet(sheet.Name, seed, folder);
                std::exit(0);
            }
            int outcome = 1;
            waitpid(process, &outcome, 0);
            if (outcome != 0) throw std::runtime_error(std::string("This sheet has failed: ") + sheet.Name);
        }
}

// ---- The command line

using Options = std::map<std::string, std::string>;

Options ReadOptions(int count, char** values)
{
    Options options;
    for (int i = 0; i + 1 < count; i += 2) options[values[i]] = values[i + 1];
    if (count % 2 != 0) throw std::runtime_error(std::string(values[count - 1]) + " needs a value.");
    return options;
}

std::optional<std::string> Find(const Options& options, const char* name)
{
    const auto found = options.find(name);
    return found == options.end() ? std::nullopt : std::optional(found->second);
}

float NumberOf(const Options& options, const char* name, float otherwise)
{
    const auto text = Find(options, name);
    return text ? std::strtof(text->c_str(), nullptr) : otherwise;
}

template <class Kind, class Names>
Kind KindOf(const Options& options, const char* name, const Names& names, Kind otherwise)
{
    const auto text = Find(options, name);
    if (!text) return otherwise;
    const auto kind = names.Find(*text);
    if (!kind) throw std::runtime_error("Unknown: " + *text);
    return *kind;
}

std::pair<float, float> PairOf(const std::string& text, char separator)
{
    const std::size_t middle = text.find(separator);
    if (middle == std::string::npos) throw std::runtime_error("Not a pair: " + text);
    return {std::strtof(text.c_str(), nullptr), std::strtof(text.c_str() + middle + 1, nullptr)};
}

void TakeOne(int seed, const std::string& file, const Options& options)
{
    OpenDisplay();
    const auto [width, height] = PairOf(Find(options, "--size").value_or("1280x720"), 'x');
    Display::Resize(static_cast<int>(width), static_cast<int>(height));
    ShownWorld shown(seed);
    Vector2 focus = shown.FindVariedPlace();
    if (const auto text = Find(options, "--focus"))
    {
        const auto [x, z] = PairOf(*text, ',');
        focus = {x, z};
    }
    shown.LookAt(focus.x, focus.y, NumberOf(options, "--zoom", DefaultZoom), NumberOf(options, "--yaw", 45),
                 NumberOf(options, "--pitch", 52));
    Show(shown, {"", KindOf(options, "--season", SeasonNames, SeasonKind::Spring), NumberOf(options, "--time", Noon),
                 KindOf(options, "--weather", WeatherNames, WeatherKind::Clear)});
    Quality::HasShadows = Find(options, "--shadows") == "on";
    Quality::ShadowDistance = 36;
    Save(shown.Take(), file);
    Display::Close();
}
}

int main(int count, char** values)
{
    if (count < 2 || values[1][0] == '-')
    {
        Explain();
        return 2;
    }
    try
    {
        const std::string target = values[1];
        const bool isNamed = count > 2 && values[2][0] != '-';
        const Options options = ReadOptions(count - 2 - isNamed, values + 2 + isNamed);
        const int seed = std::atoi(Find(options, "--seed").value_or("12345").c_str());
        if (target.ends_with(".png")) TakeOne(seed, target, options);
        else if (isNamed) TakeSheet(values[2], seed, target);
        else TakeAllSheets(seed, target);
    }
    catch (const std::exception& error)
    {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
