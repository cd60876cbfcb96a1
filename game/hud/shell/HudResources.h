#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// The texts and rules of the resource bar and its storage readout.
namespace Vantreth::HudResources
{
constexpr float FirstHourResourceBarWidth = 414;
constexpr float WoodResourceLabelWidth = 126;
constexpr float StoneResourceLabelWidth = 126;
constexpr float FoodResourceLabelWidth = 108;
constexpr float ResourceLabelGap = 8;
constexpr float StorageCapacityReadoutWidth = 110;
constexpr float StorageNearFullRatio = 0.85f;

// 999, 1.2K, 12K, 3.4M.
std::string CompactNumber(int value);
// "WOOD  1.2K  +3"
std::string ResourceCounterText(std::string_view resourceName, int total, int recentGain);
// The number below the name.
std::string VerticalResourceCounterText(std::string_view resourceName, int total, int recentGain);

std::string StorageCapacityText(int stockpileCount, int stored, int capacity);
float StorageCapacityFill01(int stored, int capacity);
bool IsStorageNearFull(int stored, int capacity);

// The bar grows with the story: each stage has its counters.
float VisibleTopResourceBarWidth(int storyStage);
}
