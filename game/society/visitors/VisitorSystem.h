#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"
#include "game/society/visitors/VisitorSpecialty.h"
#include "game/world/GridPosition.h"

#include <cstdint>
#include <string>

// Survivors who come to the gate of a growing colony, one at a time. Each waits for a day of real time, also while the
// game is closed; whoever is won over by then becomes a resident. The world's seed and the number of the visitor decide
// who it is.
namespace Vantreth
{
class VantrethGame;
class VisitorAgent;
struct VantrethSaveData;

class VisitorSystem final : public Component
{
public:
    static constexpr int VisitorStaySeconds = 86'400;
    // After somebody has joined, and after somebody has left.
    static constexpr int ArrivalIntervalSeconds = 28'800;
    static constexpr int EarlyReturnSeconds = 7'200;
    static constexpr int FirstHourArrivalGraceSeconds = 600;
    // What it takes to win somebody.
    static constexpr int TalkTrust = 20;
    static constexpr int MealFood = 1;
    static constexpr int MealTrust = 28;
    static constexpr int TrustToInvite = 60;
    static constexpr int WelcomeFood = 2;

    // After buildings, research and residents, which say how far the colony has come.
    void Configure(VantrethGame& owner, const VantrethSaveData& loaded);
    void Capture(VantrethSaveData& record) const;
    void OnUpdate() override;

    // The waiting survivor's figure, or none.
    VisitorAgent* ActiveAgent() const { return figure; }

    bool VisitorsUnlocked() const;
    bool HasActiveVisitor() const { return hasActiveVisitor; }
    const std::string& VisitorName() const { return visitorName; }
    int AppearanceSeed() const { return appearanceSeed; }
    std::string TraitName() const;
    std::string TraitBonus() const;
    // 0..100.
    float Trust() const { return trust; }
    // A kindhearted one opens up faster.
    int TalkGain() const;
    bool CanInvite() const { return hasActiveVisitor && trust >= TrustToInvite; }
    // How long the survivor still waits, and how long it takes until the next one comes.
    std::string TimeRemaining() const;
    std::string ArrivalCountdown() const;

    bool TryTalk(std::string& message);
    bool TryOfferFood(std::string& message);
    bool TryInvite(std::string& message);
    bool SendAway(std::string& message);

private:
    void GenerateVisitor();
    std::string FreeName(int drawn) const;
    void ClearVisitor(int returnDelaySeconds);
    void AddTrust(float gain);

    void SpawnFigure();
    void DestroyFigure();
    GridPosition FindGateTile() const;
    GridPosition FindVisibleArrivalTile() const;

    Handle<VantrethGame> game;
    int sequence = 0;
    bool hasActiveVisitor = false;
    std::string visitorName;
    int appearanceSeed = 0;
    VisitorSpecialty specialty = VisitorSpecialty::Forester;
    float trust = 0;
    std::int64_t arrivedUnix = 0;
    std::int64_t expiresUnix = 0;
    // 0 while somebody waits.
    std::int64_t nextVisitorUnix = 0;
    Handle<VisitorAgent> figure;
    // Real time.
    double nextCheck = 0;
    // Game time.
    double nextTalk = 0;
};
}
