#include "game/hud/shell/HudTypedTexts.h"

namespace Vantreth
{
namespace
{
template <class Action>
void ForEachField(const Element& element, const Action& action)
{
    for (const auto& child : element.Children())
    {
        if (auto* field = dynamic_cast<TextField*>(child.get())) action(*field);
        ForEachField(*child, action);
    }
}
}

void HudTypedTexts::Remember(const TextField& field)
{
    if (!field.IsMasked())
        texts.push_back({field.Tooltip(), field.Text(), field.Anchor(), field.Caret(), field.IsFocused()});
}

HudTypedTexts HudTypedTexts::Take(const Element& page)
{
    HudTypedTexts taken;
    ForEachField(page, [&](const TextField& field) { taken.Remember(field); });
    return taken;
}

HudTypedTexts HudTypedTexts::Sent(std::initializer_list<const TextField*> fields)
{
    HudTypedTexts sent;
    for (const TextField* field : fields) sent.Remember(*field);
    return sent;
}

void HudTypedTexts::GiveBack(Element& page) const
{
    ForEachField(page, [&](TextField& field) {
        if (field.IsMasked()) return;
        for (const Typed& typed : texts)
        {
            if (typed.Role != field.Tooltip()) continue;
            field.SetTextSilently(typed.Text);
            field.Select(typed.Anchor, typed.Caret);
            if (typed.HasFocus) field.Focus();
        }
    });
}

void HudTypedTexts::Empty(Element& page) const
{
    ForEachField(page, [&](TextField& field) {
        for (const Typed& typed : texts)
            if (typed.Role == field.Tooltip() && typed.Text == field.Text()) field.SetTextSilently("");
    });
}
}
