#include "engine/ui/VisibleText.h"

#include "engine/gui/GuiLoop.h"
#include "engine/ui/UiDocument.h"

namespace Engine
{
void Element::CollectTexts(std::vector<VisibleText>& texts, const Rect& clip, float scale)
{
    if (!isDisplayed || paint.Opacity <= 0 || size.x != size.x) return;
    const Rect seen = Intersection(clip, DocumentBox());

    const std::string text = ShownText();
    if ((!text.empty() || IsControl()) && seen.Width > 0 && seen.Height > 0 && HasContent())
    {
        const Element* control = this;
        while (control && !control->IsControl()) control = control->parent;
        const Rect touched = control ? Intersection(clip, control->DocumentBox()) : Rect{};
        texts.push_back({Scaled(seen, scale), text, IsEnabledInHierarchy(), Scaled(touched, scale)});
    }
    const Rect inside = box.Clips ? seen : clip;
    for (const auto& child : children) child->CollectTexts(texts, inside, scale);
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
