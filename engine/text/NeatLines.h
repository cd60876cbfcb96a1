#pragma once

#include "engine/text/TextLines.h"

namespace Engine
{
// Lines as BreakLines made them for this width, broken where a reader would rather pause. Their number stays. A line
// ends between two items of a list before it ends inside one, a number stays beside what it counts, and no word is left
// alone on the last line. Centred lines become alike in length. The mark that parts two items is left out at the end of
// a line.
void MakeNeat(std::vector<TextLine>& lines, std::string_view text, const FontFace& face, float size, float width,
              bool isCentred);
}
