#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"
#include "game/society/story/Lesson.h"

#include <string>

// Teaches a new player the basics in eight lessons. Most of them end by themselves as soon as the colony shows that the
// lesson is done; the first two wait for the player. It is independent of the tasks. Without this system every rule
// takes the lessons as over.
namespace Vantreth
{
class SettlerAgent;
class VantrethGame;
struct VantrethSaveData;

class BeginnerTutorialSystem final : public Component
{
public:
    // How many lessons there are.
    static constexpr int CompleteStage = StageOf(Lesson::Over);
    static constexpr int GatherWoodTarget = 2;
    static constexpr const char* CompletionMessage =
        "Basics complete. Tasks stay optional; new systems unlock as your colony grows.";

    // After the saved buildings are back: an established colony needs no lessons.
    void Configure(VantrethGame& owner, const VantrethSaveData& loaded);
    void Capture(VantrethSaveData& record) const;
    void OnUpdate() override;

    // The number of the current lesson; whoever wants to know which one it is asks VantrethGame::CurrentLesson.
    int Stage() const { return StageOf(lesson); }
    bool IsComplete() const { return lesson == Lesson::Over; }
    // The player has met the residents but not gone on yet.
    bool ResidentIntroductionAcknowledged() const { return CanContinueResidentIntroduction(lesson, isAcknowledged); }
    static bool CanContinueResidentIntroduction(Lesson lesson, bool acknowledged);

    // Catches up with what the colony shows. Nothing happens before the boot is complete.
    void ReconcileProgress();

    // ---- What the player does. Whoever is ahead of the lessons finds them done when they come
    void AcceptWelcome() { AdvanceFrom(Lesson::Welcome); }
    void NotifyResidentSelected(SettlerAgent* resident);
    // Whether the next lesson has begun.
    bool ContinueResidentIntroduction();
    void NotifyDirectCareAction(SettlerAgent* resident);
    void NotifyTimeControlUsed() { Remember(timeControlObserved); }
    void NotifyTasksOpened() { Remember(tasksOpenedObserved); }

    // ---- For the coach
    int CurrentNumber() const;
    int Target() const;
    int Progress() const;
    std::string Title() const;
    std::string Instruction() const;
    std::string ActionLabel() const;

private:
    bool IsLessonDone() const;
    void AdvanceFrom(Lesson expected);
    void Remember(bool& milestone);
    void OnStageChanged(Lesson previous);

    Handle<VantrethGame> game;
    Lesson lesson = Lesson::Welcome;
    bool isAcknowledged = false;
    bool directCareObserved = false;
    bool timeControlObserved = false;
    bool tasksOpenedObserved = false;
    double nextReconcileTime = 0;
};
}
