#pragma once

#include "engine/ui/TextField.h"
#include "game/Engine.h"

#include <string>
#include <vector>

// Carries what the player is typing over a rebuild of the page around it. The field of the same role, which is its
// name, or its tooltip without one, gets text, selection and focus back, and nobody hears of a change. What belongs to
// a field that is missing for a while waits for it. Masked fields are never carried over.
namespace Vantreth
{
class HudTypedTexts
{
public:
    // Everything below this element, before it goes.
    void Note(const Element& page);
    // A hidden field stays without the focus.
    void GiveBack(Element& page) const;

    // What an operation has sent. Once it has succeeded, Forget clears those fields, unless they hold another text by
    // then.
    static HudTypedTexts Sent(const std::vector<TextField*>& fields);
    void Forget(const HudTypedTexts& sent, Element& page);

    // The field in which the player types; none if it is not on this page.
    static TextField* FindFocused(const Element& page);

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
