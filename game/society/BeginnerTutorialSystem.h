#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

#include <string>

// Guides a new colony through its first hour. Without it every rule takes the tutorial as complete.
namespace Vantreth
{
class SettlerAgent;

class BeginnerTutorialSystem : public Component
{
public:
    static constexpr int CompleteStage = 8;

    // 0..8.
    virtual int Stage() const { return CompleteStage; }
    bool IsComplete() const { return Stage() >= CompleteStage; }

    // The player has met the residents but not gone on yet.
    virtual bool ResidentIntroductionAcknowledged() const { return false; }

    virtual void ReconcileProgress() {}
    virtual void NotifyResidentSelected(SettlerAgent*) {}
    virtual void NotifyTimeControlUsed() {}
    virtual void NotifyDirectCareAction(SettlerAgent*) {}
    void NotifyTasksOpened();

    // ---- For the coach: the lesson's texts, and what its button does
    int CurrentNumber() const;
    int Target() const;
    int Progress() const;
    std::string Title() const;
    std::string Instruction() const;
    std::string ActionLabel() const;
    void AcceptWelcome();
    // Whether the lesson after the introduction has begun.
    bool ContinueResidentIntroduction();
};
}
