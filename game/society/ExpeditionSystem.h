#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

#include <cstdint>
#include <span>
#include <string>

// One resident at a time scouts the land beyond the map. The way is measured in real time and goes on while the game is
// closed; the report waits until the player takes it, and with it the scout comes home.
namespace Vantreth
{
class SettlerAgent;
class VantrethGame;
struct VantrethSaveData;

struct ExpeditionDefinition
{
    const char* Name;
    const char* Description;
    const char* Risk;
    const char* RewardPreview;
    int DurationSeconds;
};

class ExpeditionSystem final : public Component
{
public:
    // After the residents: whoever was away is sent away again.
    void Configure(VantrethGame& owner, const VantrethSaveData& loaded);
    void Capture(VantrethSaveData& record) const;
    void OnUpdate() override;

    static std::span<const ExpeditionDefinition> Definitions();
    bool HasActiveExpedition() const { return destination >= 0; }
    bool IsReady() const;
    const ExpeditionDefinition* ActiveDestination() const;
    SettlerAgent* AssignedSettler() const;
    // "00:18", or where else things stand.
    std::string Countdown() const;
    int CompletedCount() const { return completedCount; }

    bool CanStart(int destinationIndex, const SettlerAgent* settler, std::string& reason) const;
    bool TryStart(int destinationIndex, SettlerAgent* settler, std::string& message);
    bool TryClaim(std::string& message);

private:
    void Clear();
    std::string ScoutName(const char* otherwise) const;

    Handle<VantrethGame> game;
    int destination = -1;
    std::string scoutId;
    std::int64_t startedUnix = 0;
    std::int64_t endsUnix = 0;
    int completedCount = 0;
    bool isReturnTold = false;
    double nextCheck = 0;
};
}
