#include "game/hud/shell/HudTypedTexts.h"

#include <algorithm>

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

const std::string& RoleOf(const TextField& field) { return field.Name().empty() ? field.Tooltip() : field.Name(); }
}

void HudTypedTexts::Remember(const TextField& field)
{
    if (field.IsMasked()) return;
    std::erase_if(texts, [&](const Typed& typed) { return typed.Role == RoleOf(field); });
    if (!field.Text().empty() || field.IsFocused())
        texts.push_back({RoleOf(field), field.Text(), field.Anchor(), field.Caret(), field.IsFocused()});
}

void HudTypedTexts::Note(const Element& page)
{
    // A field that comes back later takes the keyboard from nobody.
    for (Typed& typed : texts) typed.HasFocus = false;
    ForEachField(page, [&](const TextField& field) { Remember(field); });
}

HudTypedTexts HudTypedTexts::Sent(const std::vector<TextField*>& fields)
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
            if (typed.Role != RoleOf(field)) continue;
            field.SetTextSilently(typed.Text);
            field.Select(typed.Anchor, typed.Caret);
            if (typed.HasFocus && field.IsVisible()) field.Focus();
        }
    });
}

void HudTypedTexts::Forget(const HudTypedTexts& sent, Element& page)
{
    const auto wasSent = [&](const std::string& role, const std::string& text) {
        return std::ranges::any_of(sent.texts,
                                   [&](const Typed& typed) { return typed.Role == role && typed.Text == text; });
    };
    std::erase_if(texts, [&](const Typed& typed) { return wasSent(typed.Role, typed.Text); });
    ForEachField(page, [&](TextField& field) {
        if (wasSent(RoleOf(field), field.Text())) field.SetTextSilently("");
    });
}

TextField* HudTypedTexts::FindFocused(const Element& page)
{
    TextField* focused = nullptr;
    ForEachField(page, [&](TextField& field) {
        if (field.IsFocused()) focused = &field;
    });
    return focused;
}
}
