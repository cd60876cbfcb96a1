#include "game/hud/shell/HudResources.h"

#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/Engine.h"

#include <algorithm>

namespace Vantreth::HudResources
{
namespace
{
std::string CounterName(std::string_view resourceName)
{
    return IsBlank(resourceName) ? "RESOURCE" : ToUpper(Trim(resourceName));
}
}

std::string CompactNumber(int value)
{
    value = std::max(0, value);
    if (value < 1000) return Fill("{0}", value);
    const bool millions = value >= 1000000;
    const float unit = millions ? 1000000.0f : 1000.0f;
    const int decimals = static_cast<float>(value) < unit * 10 ? 1 : 0;
    return Decimals(static_cast<float>(value) / unit, decimals) + (millions ? "M" : "K");
}

std::string ResourceCounterText(std::string_view resourceName, int total, int recentGain)
{
    std::string text = CounterName(resourceName) + "  " + CompactNumber(total);
    if (recentGain > 0) text += Fill("  +{0}", recentGain);
    return text;
}

std::string VerticalResourceCounterText(std::string_view resourceName, int total, int recentGain)
{
    std::string text = CounterName(resourceName) + "\n" + CompactNumber(total);
    if (recentGain > 0) text += Fill("  +{0}", recentGain);
    return text;
}

std::string StorageCapacityText(int stockpileCount, int stored, int capacity)
{
    if (stockpileCount <= 0 || capacity <= 0) return "STORAGE NEEDED\nTAP TO BUILD";
    // "1.2K / 1.2K" would look full with room for fifty. A whole number is no longer.
    const auto number = [](int value) {
        return value < 10000 ? Fill("{0}", std::max(0, value)) : CompactNumber(value);
    };
    return (stored < capacity ? "STORAGE\n" : "STORAGE FULL\n") + number(stored) + " / " + number(capacity) + "  USED";
}

float StorageCapacityFill01(int stored, int capacity)
{
    if (capacity <= 0) return 0;
    return Clamp01(static_cast<float>(std::max(0, stored)) / static_cast<float>(capacity));
}

bool IsStorageNearFull(int stored, int capacity)
{
    return capacity > 0 && StorageCapacityFill01(stored, capacity) >= StorageNearFullRatio;
}

float VisibleTopResourceBarWidth(int storyStage)
{
    if (storyStage < 2) return FirstHourResourceBarWidth;
    if (storyStage <= 12) return 532;
    if (storyStage <= 14) return 622;
    if (storyStage <= 15) return 767;
    if (storyStage <= 17) return 862;
    return 937;
}
}
