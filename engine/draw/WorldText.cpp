/*
 * Measures a text around its object's centre, shrinking the em where the text would be too wide,
 * and keeps the list of active texts up to date.
 */
#include "engine/draw/WorldText.h"

#include "engine/draw/ActiveList.h"
#include "engine/text/TextLines.h"

#include <algorithm>

namespace Engine
{
void WorldText::OnEnabled() { ActiveList<WorldText>::Add(*this); }
void WorldText::OnDisabled() { ActiveList<WorldText>::Remove(*this); }

Vector2 WorldText::Measure(float& em) const
{
    const FontFace& face = Font::Default().Face(IsBold);
    static std::vector<TextLine> lines;
    BreakLines(Text, face, 1, NoWrap, lines);
    float width = 0;
    for (const TextLine& line : lines) width = std::max(width, line.Width);
    em = EmSize();
    // Lines were broken at size 1, so width counts in ems: 8 ems at 1.3 with a limit of 5.2 give
    // 0.65.
    if (LargestWidth > 0 && width * em > LargestWidth) em = LargestWidth / width;
    return Vector2(width, face.LineHeight() * static_cast<float>(lines.size())) * em;
}

Bounds WorldText::Bounds() const
{
    float em = 0;
    return Engine::Bounds::Around(Vector3(0), Vector3(Measure(em) * 0.5f, 0)).In(Object().World());
}
}
