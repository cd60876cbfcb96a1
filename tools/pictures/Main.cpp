/*
 * Paints the scenes and icons chosen on the command line and saves them below the given folder.
 * Two tables tie a file name to the function that makes its picture, and main walks through them
 * in order, stopping with exit code 1 at the first file that can't be written. Without a word both
 * tables are worked through in full.
 */
#include "tools/pictures/Icons.h"
#include "tools/pictures/Scenes.h"

#include <cstdlib>
#include <filesystem>
#include <iostream>

// Paints the pictures that are shipped: vantreth-pictures assets [night|dawn|camp|icons] [WIDTH]. The width is that of
// the opening's pictures.
namespace
{
using namespace Pictures;

// One row for a scene: the word that selects it, its file below the folder, its painter and the
// exposure used on saving.
struct Work
{
    const char* Word;
    const char* File;
    Canvas (*Paint)(int width, int height);
    float Exposure;
};
constexpr Work Works[] = {{"night", "Art/VantrethCinematicNight-v180.jpg", PaintNight, 1},
                          {"dawn", "Art/VantrethCinematicFirstDawn-v180.jpg", PaintFirstDawn, 1},
                          {"camp", "Art/VantrethLoadingBackdrop-v172.jpg", PaintFirstCamp, 1}};

struct Icon
{
    const char* File;
    Engine::Picture (*Draw)();
};
constexpr Icon Icons[] = {{"UI/BoostIcons/harvest-surge.png", DrawHarvestSurge},
                          {"UI/BoostIcons/workshop-momentum.png", DrawWorkshopMomentum},
                          {"UI/BoostIcons/frontier-ward.png", DrawFrontierWard}};

// Hands the result back, so that the caller can report and test in one expression.
bool HasSaved(bool result, const std::string& file)
{
    if (!result) std::cerr << "Cannot write " << file << "\n";
    return result;
}
}

int main(int count, char** arguments)
{
    if (count < 2)
    {
        std::cerr << "Usage: vantreth-pictures FOLDER [night|dawn|camp|icons] [WIDTH]\n";
        return 2;
    }
    const std::string word = count > 2 ? arguments[2] : "";
    const int width = count > 3 ? std::atoi(arguments[3]) : 2560;
    // A failure to create the folder is ignored here because the save that follows then fails and
    // is reported.
    const auto place = [&](const char* file) {
        const std::filesystem::path path = std::filesystem::path(arguments[1]) / file;
        std::error_code ignored;
        std::filesystem::create_directories(path.parent_path(), ignored);
        return path.string();
    };
    for (const Work& work : Works)
    {
        // Tested before painting, which is the costly part. A width of 2560 is painted as 5120 x
        // 2880 and saved as 2560 x 1440.
        if (!word.empty() && word != work.Word) continue;
        // Painted at twice the size, so that every edge is smooth.
        const Canvas canvas = work.Paint(width * 2, width * 2 * 9 / 16).Smaller(2);
        const std::string file = place(work.File);
        if (!HasSaved(canvas.Save(file, work.Exposure), file)) return 1;
    }
    for (const Icon& icon : Icons)
    {
        // The icons share one word and take no width.
        if (!word.empty() && word != "icons") continue;
        const std::string file = place(icon.File);
        if (!HasSaved(icon.Draw().Save(file), file)) return 1;
    }
    return 0;
}
