#pragma once

#include "engine/draw/Picture.h"
#include "tests/support/Table.h"

#include <filesystem>

// One kind of pictures to look at. Each subject has a file beside this one with its own table, which is all that a new
// sheet needs.
struct Sheet
{
    const char* Name;
    const char* Shows;
    // The same pictures whether it is made alone or with all others.
    void (*Take)(int seed, const std::filesystem::path& folder);
};

void Save(const Engine::Picture& picture, const std::filesystem::path& file);

// Small copies of many pictures side by side.
class ContactSheet
{
public:
    // The size is that of one copy.
    ContactSheet(int count, int width, int height, int columns = 6);

    void Add(const Engine::Picture& picture);
    const Engine::Picture& All() const { return sheet; }

private:
    void Write(int sheetX, int sheetY, const Engine::Picture& picture, int x, int y);

    Engine::Picture sheet;
    int width, height, columns;
    int number = 0;
};
