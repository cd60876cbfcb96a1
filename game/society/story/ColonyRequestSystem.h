#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"
#include "game/save/ColonyRequestSaveData.h"

#include <cstdint>
#include <string>
#include <vector>

// Three small wishes of the colony, new ones every day. The world's seed and the number of the day decide them. Each
// measures a counter of the colony from where it stood when the wish came up, and pays a small reward.
namespace Vantreth
{
class VantrethGame;
struct VantrethSaveData;

class ColonyRequestSystem final : public Component
{
public:
    static constexpr std::int64_t RotationSeconds = 86'400;

    void Configure(VantrethGame& owner, const VantrethSaveData& loaded);
    void Capture(VantrethSaveData& record) const;
    void OnUpdate() override;

    const std::vector<ColonyRequestSaveData>& Requests() const { return requests; }
    // The first is 1.
    int CycleNumber() const { return cycleNumber; }
    std::string RotationCountdown() const;

    // ---- By their place on the board. A place that it does not have answers with nothing
    int Progress(int index) const;
    std::string Title(int index) const;
    std::string Description(int index) const;
    bool Claim(int index, std::string& message);

    int ReadyToClaimCount() const;
    int RemainingCount() const;
    static std::string RewardText(ColonyRequestKind kind);

private:
    const ColonyRequestSaveData* At(int index) const;
    int Counter(ColonyRequestKind kind) const;
    bool IsDue() const;
    void Rotate();

    Handle<VantrethGame> game;
    int cycleNumber = 0;
    std::int64_t cycleStartedUnix = 0;
    std::vector<ColonyRequestSaveData> requests;
    double nextCheck = 0;
};
}
