#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

#include <cstdint>
#include <span>
#include <string>

// Decisions that an established colony puts before its player. Each waits for an answer as long as it takes; the next
// one comes some minutes after. The world's seed and what was answered so far decide which.
namespace Vantreth
{
class VantrethGame;
struct VantrethSaveData;

struct ColonyEventChoice
{
    const char* Name;
    const char* Description;
    const char* OutcomePreview;
};

struct ColonyEventDefinition
{
    const char* Title;
    const char* Source;
    const char* Story;
    ColonyEventChoice Choices[2];
};

class ColonyEventSystem final : public Component
{
public:
    // After the residents: their number counts for the colony's stage.
    void Configure(VantrethGame& owner, const VantrethSaveData& loaded);
    void Capture(VantrethSaveData& record) const;
    void OnUpdate() override;

    static std::span<const ColonyEventDefinition> Definitions();
    bool HasActiveEvent() const { return activeEvent >= 0; }
    // The decision that waits, or none.
    const ColonyEventDefinition* ActiveEvent() const;
    int ResolvedCount() const { return resolvedCount; }

    // Why not, if it needs something. What is possible needs no words.
    bool CanChoose(int choice, std::string& requirement) const;
    bool TryChoose(int choice, std::string& message);

private:
    std::int64_t NextDelaySeconds() const;

    Handle<VantrethGame> game;
    int seed = 0;
    int activeEvent = -1;
    int sequence = 0;
    int resolvedCount = 0;
    std::int64_t nextEventUnix = 0;
    double nextCheck = 0;
};
}
