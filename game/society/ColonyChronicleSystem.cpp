#include "game/society/ColonyChronicleSystem.h"

#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/buildings/BuildingSystem.h"
#include "game/frontier/guild/BeaconNetworkSystem.h"
#include "game/frontier/guild/TradeCaravanSystem.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/surface/SeasonSystem.h"

#include <algorithm>

namespace Vantreth
{
namespace
{
constexpr std::int64_t RepetitionSeconds = 5;
constexpr int VersionWithChronicle = 23;
}

void ColonyChronicleSystem::Configure(VantrethGame& owner, const VantrethSaveData& loaded)
{
    game = &owner;
    entries.clear();
    const auto& saved = loaded.ChronicleEntries;
    for (std::size_t i = saved.size() - std::min(saved.size(), MaximumEntries); i < saved.size(); ++i)
    {
        if (IsBlank(saved[i].Title)) continue;
        entries.push_back(saved[i]);
        entries.back().Unix = std::clamp<std::int64_t>(saved[i].Unix, 0, Time::Utc());
    }
    if (!entries.empty()) return;

    Record("First Light", "Ada and Rowan marked the first safe ground and began a colony together.",
           ChronicleCategory::Family, false);
    if (loaded.Version < VersionWithChronicle) ReconstructMilestones();
}

void ColonyChronicleSystem::Capture(VantrethSaveData& record) const { record.ChronicleEntries = entries; }

void ColonyChronicleSystem::Record(const std::string& title, const std::string& detail, ChronicleCategory category,
                                   bool requestSave)
{
    if (IsBlank(title)) return;
    const std::int64_t now = Time::Utc();
    if (!entries.empty() && entries.back().Title == title && entries.back().Detail == detail &&
        CappedTimeDifference(now, entries.back().Unix) < RepetitionSeconds)
        return;

    entries.push_back({now, title, detail, category});
    if (entries.size() > MaximumEntries) entries.erase(entries.begin());
    if (requestSave && game) game->RequestSave();
}

void ColonyChronicleSystem::ReconstructMilestones()
{
    using enum ChronicleCategory;
    const auto tell = [this](const std::string& title, const std::string& detail, ChronicleCategory category) {
        Record(title, detail, category, false);
    };
    if (const int count = game->Buildings ? game->Buildings->CompletedBuildingCount() : 0; count > 0)
        tell("The Settlement Took Shape", Fill("{0} structure{0:|s} now stand{0:s|} inside the colony.", count),
             Building);
    if (const std::size_t count = game->Settlers().size(); count >= 3)
        tell("A Growing Community", Fill("{0} residents now call the colony home.", count), Community);
    if (const BeaconNetworkSystem* beacon = game->Beacon; beacon && beacon->HasGuild())
        tell(beacon->GuildName() + " Founded",
             Fill("The Beacon reached level {0} and linked the colony to other survivors.", beacon->BeaconLevel()),
             Community);
    if (const int trades = game->Trade ? game->Trade->TradesCompleted() : 0; trades > 0)
        tell("The Trailbound Caravan", Fill("{0} trade{0: was|s were} completed before the Chronicle began.", trades),
             Community);
    if (const SeasonSystem* seasons = game->Seasons)
        tell(seasons->DisplayName() + " at the Colony", seasons->EffectSummary() + ".", Discovery);
}

std::string ColonyChronicleSystem::CategoryName(ChronicleCategory category)
{
    switch (category)
    {
    case ChronicleCategory::Family: return "LIFE";
    case ChronicleCategory::Building: return "COLONY";
    case ChronicleCategory::Frontier: return "FRONTIER";
    case ChronicleCategory::Discovery: return "DISCOVERY";
    case ChronicleCategory::Community: return "COMMUNITY";
    }
    return "MEMORY";
}

std::string ColonyChronicleSystem::DateLabel(std::int64_t unixSeconds)
{
    return unixSeconds <= 0 ? "FOUNDING DAY" : ToUpper(DateText(unixSeconds));
}
}
