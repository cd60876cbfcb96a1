#include "game/appearance/DoingLooks.h"

#include "game/residents/Activity.h"

#include <gtest/gtest.h>

using namespace Vantreth;

// A sentence may name whatever it likes. Plate and figure once followed its words: whoever made a Hunting Bow fought
// with a sword, and whoever chatted with somebody called Hunter was HUNTING.
TEST(DoingLooksTest, FollowWhatSomebodyDoesAndNotHowItIsSaid)
{
    const struct
    {
        Activity Does;
        const char* Plate;
        FigureActs Figure;
    } cases[] = {
        {{Doing::Crafting, "Crafting Hunting Bow 40%"}, "CRAFTING", {.Crafts = true}},
        {{Doing::Crafting, "Walking to craft Hunting Bow", true}, "CRAFTING", {.Walks = true}},
        {{Doing::Eating, "Enjoying fresh bread"}, "EATING", {.Eats = true}},
        {{Doing::Relishing, "Enjoying favorite fresh bread"}, "EATING", {.Eats = true, .Delights = true}},
        {{Doing::Resting, "Dreaming of hunting"}, "DREAMING OF HUNTING", {.Rests = true}},
        // Without words of its own the plate shows the sentence, cut short.
        {{Doing::Chatting, "Discussing craft and invention with Ada"},
         "DISCUSSING CRAFT AND INVENTION",
         {.Talks = true}},
        {{Doing::Chatting, "Chatting with Hunter about food and recipes"}, "CHATTING WITH HUNTER", {.Talks = true}},
        {{Doing::DrawingWater, "Walking to the Water Well", true},
         "FETCHING WATER",
         {.Walks = true, .DrawsWater = true}},
        {{Doing::Farming, "Walking to mature crops", true}, "MOVING", {.Walks = true}},
        {{OnDuty(SettlerWorkFocus::Stone), "Starting stone duty"}, "STONE DUTY", {}},
        {{}, "READY", {}},
    };
    for (const auto& [does, plate, figure] : cases)
    {
        EXPECT_EQ(PlateOf(does), plate) << does.Text;
        EXPECT_EQ(FigureOf(does), figure) << does.Text;
    }
}

TEST(DoingLooksTest, ASentenceOnAPlateEndsWhereNothingIsLeftOpen)
{
    const std::pair<const char*, const char*> sentences[] = {
        {"Checking the colony's defenses", "CHECKING THE COLONY'S DEFENSES"},
        {"No way to the Stockpile: open a gate or path", "NO WAY TO THE STOCKPILE"},
        {"No Stockpile accepts this resource", "NO STOCKPILE ACCEPTS THIS"},
        {"Waiting — Kitchen cooking is paused", "WAITING"},
        {"Waiting for the active Research Table worker", "WAITING"},
        {"Checking fences and palisades before the storm", "CHECKING FENCES AND PALISADES"},
        {"Checking seventeen extraordinarily long palisades", "CHECKING SEVENTEEN"},
    };
    for (const auto& [sentence, plate] : sentences) EXPECT_EQ(PlateOf({Doing::Other, sentence}), plate);
}
