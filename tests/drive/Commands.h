#pragma once

#include "tests/drive/GameRun.h"
#include "tests/support/Player.h"
#include "tests/support/Table.h"

#include <string>
#include <vector>

// What a script can say. Each subject has a file in commands/ with its own table, which is all that a new command
// needs. Whatever goes wrong is thrown as a sentence.
namespace Vantreth
{
class SettlerAgent;
class VantrethGame;
}

using Engine::Player;

[[noreturn]] void Fail(const std::string& why);

// The words after the command's own, read one after the other.
class Arguments
{
public:
    explicit Arguments(const std::vector<std::string>& words) : words(words) {}

    bool HasMore() const { return next < words.size(); }
    const std::string& Text();
    double Number();
    double Seconds();
    int Whole() { return static_cast<int>(Number()); }
    Player::Point Point();

private:
    const std::vector<std::string>& words;
    std::size_t next = 1;
};

struct Play
{
    GameRun& Run;
    Player Hands;
    Arguments Words;
};

// What an answer tells after its "ok": more of the same line, then rows.
struct Answer
{
    std::string Text;
    std::vector<std::string> Rows;
    bool Ends = false;
};

struct Command
{
    const char* Name;
    const char* Values;
    const char* Does;
    Answer (*Act)(Play& play);
};

Answer CarryOut(GameRun& run, const std::vector<std::string>& words);

// ---- What several commands need

// Fails while none is open.
Vantreth::VantrethGame& OpenColony();
Vantreth::SettlerAgent& ResidentNamed(const std::string& name);
// A text that may hold line feeds, as one row of an answer.
std::string AsRow(const std::string& text);
