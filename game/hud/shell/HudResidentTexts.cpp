#include "game/hud/shell/HudResidentTexts.h"

#include "engine/text/Text.h"

namespace Vantreth
{
std::string HudResidentTexts::ActivityCaption(const std::string& activity)
{
    const std::string trimmed(Engine::Trim(activity));
    const bool isIdle = trimmed.empty() || Engine::EqualIgnoringCase(trimmed, "Waiting") ||
                        Engine::EqualIgnoringCase(trimmed, "No priority work available");
    return isIdle ? "Ready" : trimmed;
}
}
