#pragma once

#include "engine/draw/BlendedQuads.h"
#include "engine/text/TextLines.h"

#include <string>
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

    // Sorted by texture; their shape is the place in it. The second colour's alpha is how far an edge reaches, as a
    // share of the widest one.
    const std::vector<BlendedQuad>& Quads() const { return quads; }
    const std::vector<TextRun>& Runs() const { return runs; }

private:
    struct Letter
    {
        TextureId Page;
        BlendedQuad Quad;
    };

    // Where the letters lie: a corner of the text and the ways along and up the lines, a pixel of the font long.
    struct Sheet
    {
        Vector3 Corner;
        Vector3 Along;
        Vector3 Upward;
    };

    void Add(const WorldText& text, const View& view);
    // With an edge, in pixels, it is not the letters that are drawn but what surrounds them.
    void AddLetters(const std::string& text, const std::vector<TextLine>& lines, const FontFace& face, float fontPixels,
                    const Sheet& sheet, const Color& color, float edge);

    std::vector<Letter> letters;
    std::vector<BlendedQuad> quads;
    std::vector<TextRun> runs;
};
}
