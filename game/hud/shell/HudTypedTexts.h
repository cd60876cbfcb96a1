#pragma once

#include "engine/ui/TextField.h"
#include "game/Engine.h"

#include <string>
#include <vector>

// Carries what the player is typing over a rebuild of the page around it. The field of the same role, which is its
// tooltip, gets text, selection and focus back, and nobody hears of a change. Masked fields are never carried over.
namespace Vantreth
{
class HudTypedTexts
{
public:
    // Everything below this element.
    static HudTypedTexts Take(const Element& page);
    void GiveBack(Element& page) const;

    // What an operation has sent. Once it has succeeded, Empty clears those fields, unless they hold another text by
    // then.
    static HudTypedTexts Sent(std::initializer_list<const TextField*> fields);
    void Empty(Element& page) const;

private:
    struct Typed
    {
        std::string Role;
        std::string Text;
        int Anchor = 0;
        int Caret = 0;
        bool HasFocus = false;
    };

    void Remember(const TextField& field);

    std::vector<Typed> texts;
};
}
