#include "engine/input/InputEvent.h"

#include "engine/text/Text.h"

namespace Engine
{
Key KeyByName(std::string_view name)
{
    struct Named
    {
        const char* Name;
        Engine::Key Key;
    };
    static constexpr Named names[] = {
        {"backspace", Key::Backspace},
        {"tab", Key::Tab},
        {"return", Key::Return},
        {"escape", Key::Escape},
        {"delete", Key::Delete},
        {"enter", Key::KeypadEnter},
        {"left", Key::Left},
        {"right", Key::Right},
        {"up", Key::Up},
        {"down", Key::Down},
        {"home", Key::Home},
        {"end", Key::End},
        {"a", Key::A},
        {"c", Key::C},
        {"e", Key::E},
        {"q", Key::Q},
        {"v", Key::V},
        {"x", Key::X},
        {"y", Key::Y},
        {"z", Key::Z},
    };
    for (const Named& named : names)
        if (EqualIgnoringCase(named.Name, name)) return named.Key;
    return Key::None;
}
}
