/*
 * Plays the game in rounds until enough tasks are done, and keeps a diary of it on disk. Each
 * round of PlayOn takes a step in the current lesson or task, lets the run go on, books what
 * happened in the open chapter, then compares a fresh Look with the last one. A new lesson or task
 * closes the chapter into the report. LeaveFor ends the run instead, so the chapter is handed to
 * the next one through a file, and the goal through a command.
 */
#include "tests/drive/play/LongPlay.h"

#include "engine/draw/Display.h"
#include "engine/text/Format.h"
#include "game/hud/shell/VantrethHud.h"
#include "game/root/VantrethGame.h"
#include "game/society/story/BeginnerTutorialSystem.h"
#include "game/society/story/QuestSystem.h"
#include "tests/drive/Commands.h"
#include "tests/drive/play/Steps.h"
#include "tests/support/SignIn.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>

using namespace Engine;

namespace Vantreth
{
namespace
{
constexpr double LookEverySeconds = 3;
// Without any progress.
constexpr double LongestPatience = 3600;
// Whoever comes back looks after the colony first.
constexpr double ShortestVisit = 180;
// Counted by whole fives: going from 4 to 5 tasks changes 4 / 5 = 0 into 5 / 5 = 1 and brings a
// break, unless 5 is the goal.
constexpr int TasksBetweenBreaks = 5;
constexpr std::int64_t BreakSeconds = 600;

std::string Numbered(int number) { return (number < 10 ? "0" : "") + std::to_string(number); }
}

LongPlay::LongPlay(GameRun& run, std::string folder)
    : run(run), me(run), folder(std::move(folder)), chapterFile(this->folder + "/open-chapter.json")
{
    std::filesystem::create_directories(this->folder);
    SignIn(run, me, "");
    chapter = Chapter::Load(chapterFile);
    // A chapter left by LeaveFor is continued once; left in place, the file would be taken up
    // again by a later start.
    std::filesystem::remove(chapterFile);
    // What was said during the sign-in is dropped, so the first round books its own voices.
    run.TakeVoices();
}

void LongPlay::PlayUntil(int count)
{
    try
    {
        PlayOn(count);
    }
    catch (const std::exception& failure)
    {
        TakePicture("end");
        Fail(failure.what() + Describe());
    }
}

void LongPlay::PlayOn(int count)
{
    Progress seen = Look();
    const double opened = run.Clock.RealSeconds();
    double since = opened;
    while (seen.Tasks < count)
    {
        if (chapter.Title.empty()) chapter.Title = Title();
        const double start = run.Clock.RealSeconds();
        // Taken before LookAfterColony, so that its acts count towards the chapter too.
        const int acts = me.Acts();
        const bool isLesson = seen.Lesson < BeginnerTutorialSystem::CompleteStage;
        if (!isLesson) LookAfterColony(me);
        const Wait wait = isLesson ? TakeLesson(me) : DoTask(me);
        run.Play(wait ? LookEverySeconds : 0.5);
        if (!run.Fault().empty()) return;

        chapter.Acts += me.Acts() - acts;
        chapter.Hear(run.TakeVoices(), start - chapter.Seconds);
        chapter.Pass(run.Clock.RealSeconds() - start, wait.For);
        for (const std::string& refusal : me.TakeRefusals()) ++chapter.Refusals[refusal];

        const Progress now = Look();
        if (now == seen)
        {
            // Waiting for chance does not use up the patience.
            if (wait.IsChance) since = run.Clock.RealSeconds();
            if (wait.Away > 0 && run.Clock.RealSeconds() - opened > ShortestVisit) LeaveFor(wait.Away, count);
            if (run.Clock.RealSeconds() - since > LongestPatience) Fail("nothing has gone on for an hour of play");
            continue;
        }
        // A changed Step is progress and renews the patience, but the chapter stays open.
        const bool isNewChapter = now.Tasks != seen.Tasks || now.Lesson != seen.Lesson;
        const bool isTimeForBreak =
            now.Tasks / TasksBetweenBreaks != seen.Tasks / TasksBetweenBreaks && now.Tasks < count;
        seen = now;
        since = run.Clock.RealSeconds();
        // Before the break, as LeaveFor does not return and the chapter would go unreported.
        if (isNewChapter) CloseChapter(now.Tasks);
        if (isTimeForBreak) LeaveFor(BreakSeconds, count);
    }
}

LongPlay::Progress LongPlay::Look()
{
    const VantrethGame& colony = ColonyPlayer::Colony();
    return {colony.Tutorial->Stage(), colony.Quests->Stage(), colony.Quests->Progress()};
}

std::string LongPlay::Title()
{
    const VantrethGame& colony = ColonyPlayer::Colony();
    return colony.Tutorial->IsComplete()
               ? Fill("Task {0}, {1}", colony.Quests->CurrentNumber(), colony.Quests->Title())
               : Fill("Lesson {0}, {1}", colony.Tutorial->CurrentNumber(), colony.Tutorial->Title());
}

void LongPlay::CloseChapter(int tasks)
{
    std::ofstream report(folder + "/report.txt", std::ios::app);
    for (const std::string& row : chapter.Report()) report << row << '\n';
    std::printf("%s\n", chapter.Report().front().c_str());
    std::fflush(stdout);
    me.ClearView();
    me.AwaitStillView();
    if (tasks > 0) TakePicture(Numbered(tasks));
    chapter = {};
}

void LongPlay::TakePicture(const std::string& name)
{
    // A run without graphics goes on without pictures; that is no failure.
    if (!run.Chosen().HasGraphics) return;
    if (!Display::Read().Save(folder + "/" + name + ".png")) Fail("the picture cannot be written");
}

void LongPlay::LeaveFor(std::int64_t seconds, int count)
{
    // Asks the colony, so it comes before run.End. Five tasks done give after-05.
    const std::string copy = folder + "/after-" + Numbered(Look().Tasks);
    chapter.SecondsAway += seconds;
    chapter.Save(chapterFile);
    run.End();
    // Play can begin here again.
    std::filesystem::remove_all(copy);
    std::filesystem::copy(run.Chosen().Data, copy, std::filesystem::copy_options::recursive);
    // The same goal and folder go along, so the next run finds the chapter and plays on to the
    // same count.
    run.Restart(seconds, Fill("play {0} \"{1}\"", count, folder));
}

std::string LongPlay::Describe()
{
    std::string text = "\n" + chapter.Title + " waits until " + chapter.WaitsFor;
    for (const std::string& row : chapter.Report()) text += "\n" + row;
    for (const VisibleText& seen : Player::Texts())
        if (!seen.Text.empty()) text += "\n  seen  " + AsRow(seen.Text);
    return text;
}
}
