#pragma once

#include "engine/draw/BlendedQuads.h"

#include <vector>

// The letters of all world texts in sight, gathered anew for each picture. Text that faces the viewer is laid on whole
// pixels, which keeps it as crisp as an interface.
//
// For the folder engine/draw only.
namespace Engine
{
class WorldText;

struct TextRun
{
    TextureId Page;
    int First;
    int Count;
};

class TextQuads
{
public:
    void Gather(const View& view);

    // Sorted by texture; their shape is the place in it.
    const std::vector<BlendedQuad>& Quads() const { return quads; }
    const std::vector<TextRun>& Runs() const { return runs; }

private:
    struct Letter
    {
        TextureId Page;
        BlendedQuad Quad;
    };

    void Add(const WorldText& text, const View& view);

    std::vector<Letter> letters;
    std::vector<BlendedQuad> quads;
    std::vector<TextRun> runs;
};
}
