#pragma once

#include "tests/drive/Player.h"

#include <string>
#include <vector>

// What an answer tells after its "ok": more of the same line, then rows.
struct Answer
{
    std::string Text;
    std::vector<std::string> Rows;
    bool Ends = false;
};

// Carries one command out. A failure is thrown as a sentence.
Answer CarryOut(GameRun& run, const std::vector<std::string>& words);
