#pragma once

#include "tests/drive/play/ColonyPlayer.h"
#include "tests/drive/play/Diary.h"

#include <cstdint>
#include <string>

// Somebody who plays on, lesson after lesson and task after task, and writes down what it was like: in a folder with a
// report and a picture of each task.
namespace Vantreth
{
class LongPlay
{
public:
    LongPlay(GameRun& run, std::string folder);

    // Ends when so many tasks are done. An hour of play without any progress is a failure.
    void PlayUntil(int count);

private:
    void PlayOn(int count);

    struct Progress
    {
        int Lesson;
        int Tasks;
        int Step;
        bool operator==(const Progress&) const = default;
    };
    static Progress Look();
    static std::string Title();
    void CloseChapter(int tasks);
    void TakePicture(const std::string& name);
    // Quits, keeps a copy of the data folder, and plays on another time.
    [[noreturn]] void LeaveFor(std::int64_t seconds, int count);
    // How it stands, for whoever has to find out what went wrong.
    std::string Describe();

    GameRun& run;
    ColonyPlayer me;
    std::string folder;
    std::string chapterFile;
    Chapter chapter;
};
}
