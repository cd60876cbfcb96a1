#pragma once

#include <cstdio>
#include <cstdlib>
#include <string>
#include <string_view>

// Reads start options one after the other. Whatever is wrong with one ends the program with a sentence.
//
//     for (Options options(count, texts); options.Next();)
//     {
//         if (options.Is("--data")) folder = options.Value();
//         else options.Refuse();
//     }
class Options
{
public:
    Options(int count, char** texts) : count(count), texts(texts) {}

    bool Next() { return ++at < count; }
    bool Is(std::string_view name) const { return name == texts[at]; }
    bool IsPlain() const { return texts[at][0] != '-' || texts[at][1] == '\0'; }
    const char* Text() const { return texts[at]; }

    std::string Value()
    {
        if (at + 1 >= count) End("needs a value");
        return texts[++at];
    }

    // At least so many units.
    double Number(double least)
    {
        const std::string name = texts[at];
        const std::string text = Value();
        char* end = nullptr;
        const double number = std::strtod(text.c_str(), &end);
        if (text.empty() || *end || !(number >= least && number < 1e15))
            End(("needs a number from " + std::to_string(static_cast<int>(least)) + " on").c_str(), name);
        return number;
    }

    // WIDTHxHEIGHT in pixels.
    void Size(int& width, int& height)
    {
        const std::string name = texts[at];
        const std::string text = Value();
        char rest = 0;
        const bool isSize = std::sscanf(text.c_str(), "%5dx%5d%c", &width, &height, &rest) == 2;
        if (!isSize || width < 1 || height < 1 || width > 16384 || height > 16384)
            End("needs a size such as 1280x720", name);
    }

    // LEFT,TOP,RIGHT,BOTTOM in pixels.
    void Insets(float (&insets)[4])
    {
        const std::string name = texts[at];
        const std::string text = Value();
        char rest = 0;
        const int found =
            std::sscanf(text.c_str(), "%f,%f,%f,%f%c", &insets[0], &insets[1], &insets[2], &insets[3], &rest);
        for (const float inset : insets)
            if (found != 4 || !(inset >= 0 && inset < 16384)) End("needs four widths such as 44,0,44,21", name);
    }

    [[noreturn]] void Refuse() { End("is no option. --help names them all"); }

private:
    [[noreturn]] void End(const char* complaint) { End(complaint, texts[at]); }
    [[noreturn]] static void End(const char* complaint, const std::string& name)
    {
        std::fprintf(stderr, "%s %s.\n", name.c_str(), complaint);
        std::exit(2);
    }

    const int count;
    char** const texts;
    int at = 0;
};
