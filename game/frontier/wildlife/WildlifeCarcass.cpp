#include "game/frontier/wildlife/WildlifeCarcass.h"

#include "engine/core/SceneObject.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "engine/text/Text.h"
#include "game/frontier/wildlife/WildlifeSystem.h"
#include "game/residents/SettlerAgent.h"
#include "game/world/WorldGrid.h"

namespace Vantreth
{
namespace
{
constexpr float WorkForEachFood = 0.16f;
constexpr float WorkBesides = 2.8f;
}

void WildlifeCarcass::Configure(WildlifeSystem& owner, const WorldGrid* land, const WildlifeCarcassSaveData& carcass)
{
    system = &owner;
    world = land;
    Id = carcass.Id;
    Kind = carcass.Kind;
    AppearanceSeed = carcass.AppearanceSeed;
    FoodYield = std::max(carcass.FoodYield, 1);
    KilledUnix = carcass.KilledUnix > 0 ? carcass.KilledUnix : Time::Utc();
    harvestRequired = static_cast<float>(FoodYield) * WorkForEachFood + WorkBesides;
    Object().SetPosition({carcass.X, carcass.Y, carcass.Z});
    Object().SetName(Fill("Carcass_{0}_{1}", WildlifeNames.Name(Kind), Id));
    CreateVisual();
}

WildlifeCarcassSaveData WildlifeCarcass::Capture() const
{
    const Vector3 position = Object().Position();
    return {Id, Kind, AppearanceSeed, position.x, position.y, position.z, FoodYield, KilledUnix};
}

void WildlifeCarcass::OnUpdate()
{
    // Where the clock was set back, it must not stay fresh until that time comes again.
    KilledUnix = std::min(KilledUnix, Time::Utc());
    if (system && !claimant && FreshnessSeconds() <= 0) system->RemoveCarcass(*this, true);
    else AnimateVisual();
}

std::string WildlifeCarcass::DisplayName() const { return WildlifeNames.Name(Kind) + " carcass"; }

int WildlifeCarcass::FreshnessSeconds() const
{
    const std::int64_t left = CappedTimeSum(CappedTimeDifference(KilledUnix, Time::Utc()), SpoilSeconds);
    return std::max(CappedSum(std::min<std::int64_t>(left, std::numeric_limits<int>::max()), 0), 0);
}

float WildlifeCarcass::HarvestProgress() const
{
    return harvestRequired > 0 ? Clamp01(harvestWork / harvestRequired) : 0;
}

// ---- Field dressing

bool WildlifeCarcass::TryClaim(SettlerAgent* resident, std::string& message)
{
    if (!resident) return Refuse(message, "Select a resident first.");
    if (FreshnessSeconds() <= 0) return Refuse(message, "That carcass has spoiled.");
    if (claimant && claimant != resident)
        return Refuse(message, "{0} is already field dressing it.", claimant->DisplayName());

    claimant = resident;
    message = Fill("{0} will field dress the {1} and return {2} food.", resident->DisplayName(),
                   ToLower(WildlifeNames.Name(Kind)), FoodYield);
    return true;
}

void WildlifeCarcass::Release(SettlerAgent* resident)
{
    if (!resident || claimant != resident) return;
    claimant = nullptr;
    harvestWork = 0;
}

bool WildlifeCarcass::ContributeHarvest(SettlerAgent* resident, float work, int& food, std::string& animalName)
{
    food = 0;
    animalName = WildlifeNames.Name(Kind);
    if (!resident || claimant != resident || !(work > 0) || FreshnessSeconds() <= 0) return false;
    harvestWork += work;
    if (harvestWork < harvestRequired) return false;

    food = FoodYield;
    claimant = nullptr;
    if (system) system->CompleteCarcass(*this);
    return true;
}
}
