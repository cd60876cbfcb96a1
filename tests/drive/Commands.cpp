#include "tests/drive/Commands.h"

#include "engine/text/Text.h"
#include "game/residents/SettlerAgent.h"
#include "game/root/VantrethGame.h"

#include <cmath>
#include <cstdlib>
#include <stdexcept>

using namespace Engine;
using namespace Vantreth;

void Fail(const std::string& why) { throw std::runtime_error(why); }

// ---- Words

const std::string& Arguments::Text()
{
    if (!HasMore()) Fail("a value is missing");
    return words[next++];
}

double Arguments::Number()
{
    const std::string& text = Text();
    char* end = nullptr;
    const double number = std::strtod(text.c_str(), &end);
    if (text.empty() || *end || !std::isfinite(number)) Fail("\"" + text + "\" is no number");
    return number;
}

double Arguments::Seconds()
{
    const double seconds = Number();
    if (seconds < 0) Fail("time does not run backwards");
    return seconds;
}

Player::Point Arguments::Point()
{
    const double x = Number(), y = Number();
    return {static_cast<float>(x), static_cast<float>(y)};
}

// ---- What several commands need

VantrethGame& OpenColony()
{
    VantrethGame* game = VantrethGame::Instance();
    if (!game || !game->BootstrapComplete()) Fail("no colony is open");
    return *game;
}

SettlerAgent& ResidentNamed(const std::string& name)
{
    for (const Handle<SettlerAgent>& resident : OpenColony().Settlers())
        if (resident && resident->DisplayName() == name) return *resident;
    Fail("nobody of that name lives here");
}

std::string AsRow(const std::string& text) { return Replace(text, "\n", "\\n"); }

// ---- The table

namespace
{
Answer ListCommands(Play&)
{
    Answer answer;
    for (const auto& [subject, rows] : TablePart<Command>::All())
    {
        answer.Rows.push_back("# " + std::string(subject));
        for (const Command& row : rows)
        {
            std::string usage = std::string(row.Name) + " " + row.Values;
            usage.resize(std::max<std::size_t>(usage.size() + 1, 42), ' ');
            answer.Rows.push_back(usage + row.Does);
        }
    }
    return answer;
}

constexpr Command Rows[] = {{"help", "", "lists the commands", ListCommands}};
const TablePart<Command> help("Help", Rows);
}

Answer CarryOut(GameRun& run, const std::vector<std::string>& words)
{
    const Command* command = TablePart<Command>::Find(words.at(0));
    if (!command) Fail("there is no command \"" + words.at(0) + "\"");
    Play play{run, Player(run), Arguments(words)};
    play.Hands.HasMouse = run.Chosen().HasMouse;
    return command->Act(play);
}
