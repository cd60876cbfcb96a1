#pragma once

#include <optional>
#include <string>
#include <vector>

// One line of a script in its words. Words in quotation marks may hold blanks; \" \\ and \n stand for themselves and a
// line feed.
std::vector<std::string> SplitWords(const std::string& line);

// The next line that is a command; none at the end. Reads not one byte more, so that a new start of the program can go
// on from there, and a person can wait for each answer.
std::optional<std::string> NextCommand(int descriptor);
