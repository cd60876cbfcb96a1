/*
 * Sets the lifetime counts, the clock and camera, the tasks and the chronicle. SetTasks must come
 * after CountDeeds, because its requests are measured against the lifetime counts. TellStory needs
 * the residents to have joined, as it writes their names into its entries. SetClocks depends on
 * neither.
 */
#include "engine/math/Numbers.h"
#include "engine/text/Format.h"
#include "game/society/story/QuestSystem.h"
#include "tests/support/FullColonyMaker.h"

#include <algorithm>

// What has been counted, asked and written down, and where the player looks.
namespace Vantreth
{
namespace
{
// Five rounds through the eight Stories.
constexpr int EntriesKept = 40;

// By two residents and a number.
struct Story
{
    Pattern Title;
    Pattern Detail;
    ChronicleCategory Category;
};
constexpr Story Stories[] = {
    {"{0} and {1}: Trusted", "A growing history of conversations, meals, and shared hardship made {0} and {1} trusted.",
     ChronicleCategory::Community},
    {"Farm Plot Raised", "{0} completed a farm plot at ({2}, 27).", ChronicleCategory::Building},
    {"{0} Protected {1}", "{0} defeated boar after it attacked {1}.", ChronicleCategory::Frontier},
    {"Stonebreak Ridge Mapped", "{0} crossed Stonebreak Ridge: +18 stone, +3 ore, +7 insight, minor wounds.",
     ChronicleCategory::Discovery},
    {"A Daily Rhythm", "{0} received an individual routine and work priorities.", ChronicleCategory::Community},
    {"Wooden Wall Raised", "{1} completed a wooden wall at ({2}, 17).", ChronicleCategory::Building},
    {"A Roofline Extended", "{1} completed weather cover for {2} colony tiles.", ChronicleCategory::Building},
    {"Sunken Orchard Mapped", "{1} mapped the Sunken Orchard: +14 food, +10 wood, +4 insight.",
     ChronicleCategory::Discovery},
};
}

void FullColonyMaker::CountDeeds()
{
    Record.WoodGatheredLifetime = 9240;
    Record.StoneGatheredLifetime = 5130;
    Record.ChickensHuntedLifetime = 148;
    Record.RabbitsHuntedLifetime = 96;
    Record.DeerHuntedLifetime = 71;
    Record.TigersDefeatedLifetime = 54;
    Record.BoarsDefeatedLifetime = 39;
    // Tigers and boars from above; the next line adds chickens, rabbits and deer. A change to one
    // animal must be repeated in these sums.
    Record.HostileWildlifeDefeatedLifetime = 54 + 39;
    Record.WildlifeDefeatedLifetime = 148 + 96 + 71 + 54 + 39;
    Record.HappinessBreaksLifetime = 1310;
}

void FullColonyMaker::SetClocks()
{
    Record.WorldTimeOfDay = 0.4f;
    Record.ColonyDay = 212;
    Record.Season = SeasonKind::Summer;
    Record.SeasonStartedUnix = Utc - 200;
    Record.HasCameraFrame = true;
    Record.CameraFocusX = Record.CameraFocusZ = 0.5f;
    Record.CameraZoom = 12;
}

void FullColonyMaker::SetTasks()
{
    constexpr int finishedTutorial = 8;
    // Asked of QuestSystem, so that it keeps up when quests are added.
    Record.QuestStage = QuestSystem::TotalCount();
    Record.TutorialStage = finishedTutorial;
    Record.TutorialDirectCareObserved = true;
    Record.TutorialTimeControlObserved = true;
    Record.TutorialTasksOpenedObserved = true;

    Record.RequestCycleNumber = 96;
    Record.RequestCycleStartedUnix = Utc - 30'000;
    // The third value is the lifetime count less what was done since the request began: 16 wood of
    // 16, 4 breaks of 2, and no hostile animal of 1.
    Record.ColonyRequests = {
        {ColonyRequestKind::GatherWood, 16, Record.WoodGatheredLifetime - 16, false},
        {ColonyRequestKind::TakeHappinessBreaks, 2, Record.HappinessBreaksLifetime - 4, true},
        {ColonyRequestKind::DefeatHostileWildlife, 1, Record.HostileWildlifeDefeatedLifetime, false},
    };

    // A decision is open; which one follows from all before it.
    Record.ColonyEventsResolved = 140;
    Record.ColonyEventSequence = 141;
    // The 140 repeats the number of resolved events above. Seed 1 gives 1 + 700 + 280 = 981, and
    // 981 % 6 = 3; the result lies between 0 and 5.
    Record.ActiveColonyEvent = static_cast<int>(Absolute(Record.Seed + 5 * 140 + 2 * 140) % 6);
    Record.NextColonyEventUnix = Utc - 40;
    Record.ExpeditionsCompleted = 77;
}

void FullColonyMaker::TellStory()
{
    SeededRandom random = Numbers(10);
    // Forty steps of at most 10,000 seconds make 400,000, less than these 432,000, so the last
    // entry still lies before Utc.
    std::int64_t when = Utc - 5 * 86'400;
    for (int i = 0; i < EntriesKept; ++i)
    {
        const Story& story = Stories[i % std::size(Stories)];
        const int first = random.Next(static_cast<int>(Record.Settlers.size()));
        const std::string& one = Record.Settlers[first]->DisplayName;
        // The housemate, which needs an even number of residents.
        const std::string& other = Record.Settlers[first ^ 1]->DisplayName;
        when += random.Next(300, 10'000);
        // Title and detail get the same number, from 12 for the first entry to 51 for the last.
        Record.ChronicleEntries.push_back(
            {when, Fill(story.Title, one, other, i + 12), Fill(story.Detail, one, other, i + 12), story.Category});
    }
}
}
