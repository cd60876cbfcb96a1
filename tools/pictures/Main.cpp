#include "tools/pictures/Scenes.h"

#include <cstdlib>
#include <cstring>
#include <iostream>

// Paints the pictures of the opening into a folder: vantreth-pictures assets/Art [night|dawn|camp] [WIDTH].
int main(int count, char** arguments)
{
    using namespace Pictures;
    struct Work
    {
        const char* Word;
        const char* File;
        Canvas (*Paint)(int width, int height);
        float Exposure;
    };
    constexpr Work Works[] = {{"night", "VantrethCinematicNight-v180.jpg", PaintNight, 1},
                              {"dawn", "VantrethCinematicFirstDawn-v180.jpg", PaintFirstDawn, 1},
                              {"camp", "VantrethLoadingBackdrop-v172.jpg", PaintFirstCamp, 1}};
    if (count < 2)
    {
        std::cerr << "Usage: vantreth-pictures FOLDER [night|dawn|camp] [WIDTH]\n";
        return 2;
    }
    const int width = count > 3 ? std::atoi(arguments[3]) : 2560;
    for (const Work& work : Works)
    {
        if (count > 2 && std::strcmp(arguments[2], work.Word) != 0) continue;
        // Painted at twice the size, so that every edge is smooth.
        const Canvas canvas = work.Paint(width * 2, width * 2 * 9 / 16).Smaller(2);
        if (canvas.Save(std::string(arguments[1]) + "/" + work.File, work.Exposure)) continue;
        std::cerr << "Cannot write " << work.File << "\n";
        return 1;
    }
    return 0;
}
