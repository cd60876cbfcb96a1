#pragma once

#include <cstdint>
#include <string>

// What somebody does next. Each step looks at how the colony stands and does one thing at most.
namespace Vantreth
{
class ColonyPlayer;

// What there is to wait for afterwards; nothing if it is worth looking again at once.
struct Wait
{
    Wait() = default;
    Wait(std::string reason, std::int64_t away = 0) : For(std::move(reason)), Away(away) {}
    static Wait ForChance(std::string reason)
    {
        Wait wait(std::move(reason));
        wait.IsChance = true;
        return wait;
    }
    Wait(const char* reason) : For(reason) {}

    explicit operator bool() const { return !For.empty(); }

    std::string For;
    // Nobody sits and looks on for so many seconds: the player comes back another time.
    std::int64_t Away = 0;
    // Nobody can do anything about it, and nobody knows how long it takes.
    bool IsChance = false;
};

// The lesson of the tutorial that is being taught.
Wait TakeLesson(ColonyPlayer& me);
// The task that the quest has come to.
Wait DoTask(ColonyPlayer& me);
// Whatever comes up meanwhile; one thing at most.
void LookAfterColony(ColonyPlayer& me);
}
