#include "engine/math/Numbers.h"
#include "game/buildings/BuildingSystem.h"
#include "game/frontier/guild/BeaconNetworkSystem.h"
#include "game/online/OnlineShared.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/ColonyProgression.h"
#include "game/root/VantrethGame.h"
#include "game/surface/SeasonSystem.h"
#include "game/surface/VantrethAtmosphere.h"

#include <algorithm>

// The lease that makes this device the one that plays the colony, the heartbeat that keeps it, and the colony as other
// players see it.
namespace Vantreth
{
Routine VantrethOnlineSystem::AcquirePlaySession()
{
    if (playSessionActive) co_return;
    SetState(OnlineConnectionState::Connecting, "Securing this device's colony session...");
    co_await RenewPlaySession();
    if (playSessionActive) SetState(OnlineConnectionState::Online, "This device now holds the active colony session.");
}

Routine VantrethOnlineSystem::RenewPlaySession()
{
    OnlineHttpResult result;
    co_await Send("POST", "/v1/play-session/acquire", "{}", true, result);
    const auto answer = result.Success ? ReadAnswer<OnlinePlaySessionResponse>(result) : std::nullopt;
    playSessionActive = answer && answer->active;
    if (!result.Success) SetState(OnlineConnectionState::Offline, result.Message, Gates::CloseBoth);
    else if (!playSessionActive)
        SetState(OnlineConnectionState::Offline, "The server did not confirm this device's colony session.");
}

Routine VantrethOnlineSystem::Heartbeat()
{
    OnlineHttpResult result;
    co_await Send("POST", "/v1/presence/heartbeat", "{}", true, result);
    const auto answer = ReadAnswer<OnlineHeartbeatResponse>(result);
    // A lost lease is asked for again before the next cloud check.
    playSessionActive = result.Success && answer && answer->playSessionLeaseUntilUnix > 0;
    if (!result.Success) SetState(OnlineConnectionState::Offline, result.Message, Gates::CloseBoth);
}

Routine VantrethOnlineSystem::PublishPublicProfile(bool force)
{
    if (!IsOnline() || !HasAccount() || !game) co_return;
    const OnlineProfileUpdateRequest profile{account->displayName, account->bio, BuildPublicColonyProfile()};
    const std::string body = WriteJson(profile);
    if (!force && body == lastPublishedProfile) co_return;

    OnlineHttpResult result;
    co_await Send("PUT", "/v1/me/profile", body, true, result);
    if (!result.Success || !account) co_return;
    account->publicColony = profile.publicColony;
    lastPublishedProfile = body;
    Changed.Raise();
}

OnlinePublicColony VantrethOnlineSystem::BuildPublicColonyProfile() const
{
    const OnlinePublicColony published = account->publicColony.value_or(OnlinePublicColony());
    const std::string& owner = IsBlank(account->displayName) ? account->username : account->displayName;
    const int stage = ColonyProgression::CurrentStage(game);

    OnlinePublicColony colony;
    colony.name = IsBlank(published.name) ? owner + "'s Colony" : published.name;
    colony.summary = published.summary;
    // The last stage is the largest integer.
    colony.level = std::clamp(stage, 0, 29) + 1;
    colony.population = static_cast<int>(game->Settlers().size());
    colony.daysSurvived = game->Atmosphere ? std::max(1, game->Atmosphere->DayNumber()) : 1;
    colony.season = game->Seasons ? game->Seasons->DisplayName() : "";
    if (IsBlank(colony.season)) colony.season = "Spring";
    colony.familyGenerations = 1;
    for (const Handle<SettlerAgent>& resident : game->Settlers())
    {
        if (!resident) continue;
        colony.familyGenerations = std::max(colony.familyGenerations, CappedSum(resident->Generation(), 1));
        if (resident->Generation() == 0 && colony.founderNames.size() < 2)
            colony.founderNames.push_back(resident->DisplayName());
    }
    colony.buildingCount = game->Buildings ? game->Buildings->CompletedBuildingCount() : 0;
    colony.beaconLevel = game->Beacon ? game->Beacon->BeaconLevel() : 1;
    return colony;
}
}
