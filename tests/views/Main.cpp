#include "engine/draw/Display.h"
#include "engine/draw/Quality.h"
#include "engine/text/EnumNames.h"
#include "game/world/ResourceNode.h"
#include "game/world/WorldGrid.h"
#include "game/world/WorldTile.h"
#include "tests/support/ShownWorld.h"

#include <charconv>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>

// Pictures of the land to look at. See Usage.
using namespace Vantreth;

namespace
{
constexpr const char* Usage = R"(vantreth-views FOLDER [--seed N]
    The whole set: every season at dawn, noon, dusk and night, rain and heavy fog, near and far, for phone and desktop,
    each kind on a contact sheet; and single pictures of places and things.
vantreth-views FILE.png [--seed N] [--season Spring|Summer|Autumn|Winter] [--time 0..1]
        [--weather Clear|LightRain|ColdSnap|Heatwave|HeavyFog] [--focus X,Z] [--zoom HALF-HEIGHT] [--yaw DEGREES]
        [--pitch DEGREES] [--size WxH] [--shadows on]
    One picture. Without a focus it shows a place with meadow, wood, rock and water.
)";

constexpr auto SeasonNames = NamesOf<SeasonKind>({"Spring", "Summer", "Autumn", "Winter"});
constexpr auto WeatherNames = NamesOf<WeatherKind>({"Clear", "LightRain", "ColdSnap", "Heatwave", "HeavyFog"});

constexpr float DefaultZoom = 7.15f, WidestZoom = 17;

struct Moment
{
    const char* Name;
    SeasonKind Season;
    float Time;
    WeatherKind Weather = WeatherKind::Clear;
};

constexpr float Dawn = 0.2f, Noon = 0.42f, Dusk = 0.64f, Night = 0.85f;
constexpr Moment Moments[] = {
    {"spring-dawn", SeasonKind::Spring, Dawn},
    {"spring-noon", SeasonKind::Spring, Noon},
    {"spring-dusk", SeasonKind::Spring, Dusk},
    {"spring-night", SeasonKind::Spring, Night},
    {"summer-dawn", SeasonKind::Summer, Dawn},
    {"summer-noon", SeasonKind::Summer, Noon},
    {"summer-dusk", SeasonKind::Summer, Dusk},
    {"summer-night", SeasonKind::Summer, Night},
    {"autumn-dawn", SeasonKind::Autumn, Dawn},
    {"autumn-noon", SeasonKind::Autumn, Noon},
    {"autumn-dusk", SeasonKind::Autumn, Dusk},
    {"autumn-night", SeasonKind::Autumn, Night},
    {"winter-dawn", SeasonKind::Winter, Dawn},
    {"winter-noon", SeasonKind::Winter, Noon},
    {"winter-dusk", SeasonKind::Winter, Dusk},
    {"winter-night", SeasonKind::Winter, Night},
    {"rain", SeasonKind::Spring, Noon, WeatherKind::LightRain},
    {"heavy-fog", SeasonKind::Summer, Noon, WeatherKind::HeavyFog},
};

// Small copies of many pictures side by side.
class ContactSheet
{
public:
    static constexpr int Columns = 6;

    ContactSheet(int count, int width, int height) : width(width), height(height)
    {
        sheet.Width = Columns * width;
        sheet.Height = (count + Columns - 1) / Columns * height;
        sheet.Pixels.resize(static_cast<std::size_t>(sheet.Width) * static_cast<std::size_t>(sheet.Height) * 4);
    }

    void Add(const Picture& picture)
    {
        const int left = number % Columns * width, top = number / Columns * height;
        ++number;
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x) Write(left + x, top + y, picture, x, y);
    }

    const Picture& All() const { return sheet; }

private:
    // The mean of all pixels that fall together.
    void Write(int sheetX, int sheetY, const Picture& picture, int x, int y)
    {
        const int fromX = x * picture.Width / width, toX = (x + 1) * picture.Width / width;
        const int fromY = y * picture.Height / height, toY = (y + 1) * picture.Height / height;
        int sums[4]{};
        for (int row = fromY; row < toY; ++row)
            for (int column = fromX; column < toX; ++column)
                for (int i = 0; i < 4; ++i)
                    sums[i] += picture.Pixels[static_cast<std::size_t>((row * picture.Width + column) * 4 + i)];
        const int count = std::max(1, (toX - fromX) * (toY - fromY));
        for (int i = 0; i < 4; ++i)
            sheet.Pixels[static_cast<std::size_t>((sheetY * sheet.Width + sheetX) * 4 + i)] =
                static_cast<std::uint8_t>(sums[i] / count);
    }

    Picture sheet;
    int width, height;
    int number = 0;
};

void Show(ShownWorld& shown, const Moment& moment)
{
    shown.SetSeason(moment.Season);
    shown.SetWeather(moment.Weather);
    shown.SetTimeOfDay(moment.Time);
    // Rain and petals spread over the new view.
    for (int i = 0; i < 2; ++i) shown.RunFrame(0.05);
}

void Save(const Picture& picture, const std::filesystem::path& file)
{
    if (!picture.Save(file.string())) throw std::runtime_error("Cannot write " + file.string());
    std::puts(file.c_str());
}

void TakeSingles(ShownWorld& shown, const std::filesystem::path& folder)
{
    Display::Resize(1920, 1080);
    Show(shown, Moments[1]);
    const auto take = [&](const char* name, float x, float z, float zoom, float pitch = 52) {
        shown.LookAt(x, z, zoom, 45, pitch);
        shown.RunFrame(0.05);
        Save(shown.Take(), folder / name);
    };
    take("opening.png", 0.5f, 0.5f, 6.25f);
    const Vector2 varied = shown.FindVariedPlace();
    take("shore.png", varied.x, varied.y, 4);
    take("corner.png", -26, -26, 9);
    take("tree.png", 3.5f, 0.5f, 1.7f, 35);
    take("stone-fresh.png", -2.5f, 0.5f, 1.4f, 35);
    ResourceNode& stone = *shown.World().GetTile({27, 30})->Resource();
    stone.Harvest(stone.Remaining() * 2 / 3);
    take("stone-worn.png", -2.5f, 0.5f, 1.4f, 35);
    stone.SetQueued(true);
    take("stone-marked.png", -2.5f, 0.5f, 1.4f, 35);
}

void TakeSet(int seed, const std::filesystem::path& folder)
{
    std::filesystem::create_directories(folder);
    ShownWorld shown(seed);
    const Vector2 focus = shown.FindVariedPlace();
    struct Screen
    {
        const char* Name;
        int Width, Height, SmallWidth, SmallHeight;
    };
    for (const Screen& screen : {Screen{"phone", 2400, 1080, 600, 270}, {"desktop", 1920, 1080, 480, 270}})
        for (const float zoom : {DefaultZoom, WidestZoom})
        {
            const std::string kind = std::string(screen.Name) + (zoom == DefaultZoom ? "-near" : "-far");
            Display::Resize(screen.Width, screen.Height);
            shown.LookAt(focus.x, focus.y, zoom);
            ContactSheet sheet(static_cast<int>(std::size(Moments)), screen.SmallWidth, screen.SmallHeight);
            for (const Moment& moment : Moments)
            {
                Show(shown, moment);
                const Picture picture = shown.Take();
                Save(picture, folder / (kind + "-" + moment.Name + ".png"));
                sheet.Add(picture);
            }
            Save(sheet.All(), folder / ("sheet-" + kind + ".png"));
        }
    TakeSingles(shown, folder);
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
}
}

int main(int count, char** values)
{
    if (count < 2 || values[1][0] == '-')
    {
        std::fputs(Usage, stderr);
        return 2;
    }
    try
    {
        const std::string target = values[1];
        const Options options = ReadOptions(count - 2, values + 2);
        const int seed = std::atoi(Find(options, "--seed").value_or("12345").c_str());
        if (!Display::Open(DisplayMode::Offscreen, 64, 64)) return 1;
        if (target.ends_with(".png")) TakeOne(seed, target, options);
        else TakeSet(seed, target);
        Display::Close();
    }
    catch (const std::exception& error)
    {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
}
