#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"
#include "game/save/ChronicleEntrySaveData.h"

#include <cstdint>
#include <string>
#include <vector>

// The colony's journal of dated entries, the oldest first. All systems write into it what is worth remembering; it
// decides nothing by itself and speaks to nobody.
namespace Vantreth
{
class VantrethGame;
struct VantrethSaveData;

class ColonyChronicleSystem final : public Component
{
public:
    static constexpr std::size_t MaximumEntries = 40;

    // After guild, trade, seasons and residents: a colony from before there was a journal is told from what they know.
    void Configure(VantrethGame& owner, const VantrethSaveData& loaded);
    void Capture(VantrethSaveData& record) const;

    // Without a title it is nothing. What was told just before is not told again.
    void Record(const std::string& title, const std::string& detail, ChronicleCategory category, bool requestSave);

    const std::vector<ChronicleEntrySaveData>& Entries() const { return entries; }

    static std::string CategoryName(ChronicleCategory category);
    // Local time, as in "MAR 4  09:05".
    static std::string DateLabel(std::int64_t unixSeconds);

private:
    void ReconstructMilestones();

    Handle<VantrethGame> game;
    std::vector<ChronicleEntrySaveData> entries;
};
}
