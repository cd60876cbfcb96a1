#include "game/society/story/BeginnerTutorialSystem.h"

#include "engine/core/Time.h"
#include "game/buildings/BuildingSystem.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"
#include "game/save/VantrethSaveData.h"
#include "game/sound/VantrethAudio.h"

#include <algorithm>
#include <iterator>

namespace Vantreth
{
namespace
{
using enum Lesson;

constexpr int EstablishedColonyBuildings = 3;
// Colonies of earlier versions were never taught.
constexpr int FirstTaughtVersion = 146;
constexpr double FirstPollSeconds = 0.25;
constexpr double PollSeconds = 0.45;

struct LessonText
{
    const char* Title;
    const char* Instruction;
    const char* ActionLabel;
};

constexpr LessonText Texts[] = {
    {"Welcome to Vantreth",
     "Learn the essentials in a few guided steps. The colony stays paused only when you choose Pause.",
     "BEGIN\nTUTORIAL"},
    {"Meet Your Residents",
     "Tap either resident. Their compact card shows health, current work, and only the actions needed right now.",
     "SELECT\nRESIDENT"},
    {"Build Basic Storage",
     "Place a Stockpile on dry land. Residents need storage before natural resources can be gathered.",
     "PLACE\nSTOCKPILE"},
    {"Give a Direct Work Order",
     "Select a resident, then tap the marked tree. They walk to it, use an axe, and keep working after needs breaks.",
     "SELECT &\nFIND TREE"},
    {"Build a Place to Sleep",
     "Wood lesson complete; the guided duty stopped to keep storage clear. Place a Shelter for two protected indoor "
     "beds.",
     "PLACE\nSHELTER"},
    {"Build Trust",
     "Select either settler and use Talk or Give Food once. Direct care builds personal trust and shared memories.",
     "SELECT &\nCARE"},
    {"Control Colony Time",
     "Tap the highlighted Time control on the right. It cycles between normal speed, faster play, and pause.",
     "USE\nTIME BUTTON"},
    {"Choose Your Next Goal",
     "Tap the highlighted Tasks button on the left. Close and reopen it whenever you want a goal.", "OPEN\nTASKS"},
    {"Tutorial Complete", "You know the essentials. Build, survive, explore, and follow whichever tasks interest you.",
     "DONE"},
};
static_assert(std::size(Texts) == BeginnerTutorialSystem::CompleteStage + 1);

// The introduction once somebody was selected.
constexpr LessonText Introduced{
    Texts[static_cast<std::size_t>(Introduction)].Title,
    "Resident selected. Read the compact health and work card, then continue when it makes sense.", "CONTINUE"};

const LessonText& TextOf(Lesson lesson) { return Texts[static_cast<std::size_t>(lesson)]; }
Lesson After(Lesson lesson) { return static_cast<Lesson>(static_cast<int>(lesson) + 1); }
}

void BeginnerTutorialSystem::Configure(VantrethGame& owner, const VantrethSaveData& loaded)
{
    game = &owner;
    const bool isEstablished =
        game->Buildings && game->Buildings->CompletedBuildingCount() >= EstablishedColonyBuildings;
    const int saved = loaded.Version >= FirstTaughtVersion ? loaded.TutorialStage : 0;
    lesson = isEstablished ? Over : static_cast<Lesson>(std::clamp(saved, 0, CompleteStage));
    isAcknowledged = loaded.TutorialResidentIntroductionAcknowledged && lesson == Introduction;
    directCareObserved = loaded.TutorialDirectCareObserved;
    timeControlObserved = loaded.TutorialTimeControlObserved;
    tasksOpenedObserved = loaded.TutorialTasksOpenedObserved;
    nextReconcileTime = Time::Unscaled() + FirstPollSeconds;
}

void BeginnerTutorialSystem::Capture(VantrethSaveData& record) const
{
    record.TutorialStage = Stage();
    record.TutorialResidentIntroductionAcknowledged = ResidentIntroductionAcknowledged();
    record.TutorialDirectCareObserved = directCareObserved;
    record.TutorialTimeControlObserved = timeControlObserved;
    record.TutorialTasksOpenedObserved = tasksOpenedObserved;
}

void BeginnerTutorialSystem::OnUpdate()
{
    if (!game || IsComplete() || Time::Unscaled() < nextReconcileTime) return;
    nextReconcileTime = Time::Unscaled() + PollSeconds;
    ReconcileProgress();
}

// ---- Going on

bool BeginnerTutorialSystem::CanContinueResidentIntroduction(Lesson lesson, bool acknowledged)
{
    return lesson == Introduction && acknowledged;
}

bool BeginnerTutorialSystem::IsLessonDone() const
{
    return lesson >= Storage && !IsComplete() && Progress() >= Target();
}

void BeginnerTutorialSystem::ReconcileProgress()
{
    if (!game || !game->BootstrapComplete() || IsComplete()) return;

    const Lesson previous = lesson;
    while (IsLessonDone()) lesson = After(lesson);
    if (lesson != previous) OnStageChanged(previous);
}

void BeginnerTutorialSystem::AdvanceFrom(Lesson expected)
{
    if (!game || lesson != expected) return;

    lesson = After(expected);
    ReconcileProgress();
    if (lesson == After(expected)) OnStageChanged(expected);
}

bool BeginnerTutorialSystem::ContinueResidentIntroduction()
{
    if (!ResidentIntroductionAcknowledged()) return false;
    AdvanceFrom(Introduction);
    return lesson > Introduction;
}

void BeginnerTutorialSystem::NotifyResidentSelected(SettlerAgent* resident)
{
    if (resident && lesson == Introduction) Remember(isAcknowledged);
}

void BeginnerTutorialSystem::NotifyDirectCareAction(SettlerAgent* resident)
{
    if (resident) Remember(directCareObserved);
}

void BeginnerTutorialSystem::Remember(bool& milestone)
{
    const bool isNew = !milestone;
    milestone = true;
    const Lesson previous = lesson;
    ReconcileProgress();
    // A new lesson has asked for both already.
    if (!isNew || lesson != previous || !game) return;
    game->RequestSave();
    if (game->Hud) game->Hud->QueueTutorialRefresh();
}

void BeginnerTutorialSystem::OnStageChanged(Lesson previous)
{
    // The wood lesson is over: whoever went on cutting would fill the starter storage.
    if (previous <= Wood && lesson > Wood)
        for (SettlerAgent* resident : game->Settlers())
            if (resident && resident->WorkFocus() == SettlerWorkFocus::Wood)
                resident->SetWorkFocus(SettlerWorkFocus::None);

    game->RequestSave();
    if (game->Hud) game->Hud->QueueTutorialRefresh();
    if (!IsComplete()) return;
    if (game->Audio) game->Audio->PlayReward();
    game->Say(CompletionMessage);
}

// ---- For the coach

int BeginnerTutorialSystem::CurrentNumber() const { return std::min(Stage() + 1, CompleteStage); }
int BeginnerTutorialSystem::Target() const { return lesson == Wood ? GatherWoodTarget : 1; }

int BeginnerTutorialSystem::Progress() const
{
    if (!game) return 0;
    const auto isBuilt = [&](BuildingKind kind) { return game->Buildings && game->Buildings->HasBuilding(kind); };
    switch (lesson)
    {
    case Introduction: return isAcknowledged;
    case Storage: return isBuilt(BuildingKind::Stockpile);
    case Wood: return std::min(game->WoodGatheredLifetime, GatherWoodTarget);
    case Shelter: return isBuilt(BuildingKind::Shelter);
    case Trust: return directCareObserved;
    case TimeControl: return timeControlObserved;
    case Tasks: return tasksOpenedObserved;
    default: return 0;
    }
}

std::string BeginnerTutorialSystem::Title() const { return TextOf(lesson).Title; }
std::string BeginnerTutorialSystem::Instruction() const
{
    return (ResidentIntroductionAcknowledged() ? Introduced : TextOf(lesson)).Instruction;
}
std::string BeginnerTutorialSystem::ActionLabel() const
{
    return (ResidentIntroductionAcknowledged() ? Introduced : TextOf(lesson)).ActionLabel;
}
}
