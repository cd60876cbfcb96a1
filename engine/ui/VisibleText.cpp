#include "engine/ui/VisibleText.h"

#include "engine/gui/GuiLoop.h"
#include "engine/ui/UiDocument.h"

namespace Engine
{
void Element::CollectTexts(std::vector<VisibleText>& texts, const Vector2& origin, const Rect& clip, float scale)
{
    if (!isDisplayed || paint.Opacity <= 0 || size.x != size.x) return;
    const Vector2 corner = origin + Offset();
    const auto pixels = [&](const Rect& units) {
        return Rect{units.X * scale, units.Y * scale, units.Width * scale, units.Height * scale};
    };
    const Rect seen = Intersection(clip, {corner.x, corner.y, size.x, size.y});

    const std::string text = ShownText();
    if ((!text.empty() || IsControl()) && seen.Width > 0 && seen.Height > 0 && HasContent())
    {
        const Element* control = this;
        while (control && !control->IsControl()) control = control->parent;
        const Rect touched = control ? Intersection(clip, control->DocumentBox()) : Rect{};
        texts.push_back({pixels(seen), text, IsEnabledInHierarchy(), pixels(touched)});
    }
    const Rect inside = box.Clips ? seen : clip;
    for (const auto& child : children) child->CollectTexts(texts, corner, inside, scale);
}

std::vector<VisibleText> VisibleTexts()
{
    std::vector<VisibleText> texts;
    const auto& documents = UiDocument::FrontToBack();
    for (std::size_t i = documents.size(); i-- > 0;)
        if (documents[i]->IsActive()) documents[i]->CollectTexts(texts);
    const std::vector<VisibleText> above = GuiLoop::Texts();
    texts.insert(texts.end(), above.begin(), above.end());
    return texts;
}
}
