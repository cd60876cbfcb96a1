#pragma once

#include <string>
#include <string_view>

// What somebody does, in two or three words in capitals: "CHOPPING WOOD".
namespace Vantreth
{
// By the first words that fit; a sentence without any of them is cut short.
std::string SelectedActivityText(std::string_view activity);
// At most 30 letters. What is longer ends where a phrase does.
std::string CompactSelectedActivity(std::string_view activity);
}
