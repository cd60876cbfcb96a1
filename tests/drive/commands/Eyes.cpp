/*
 * Lets a script read what the screen shows, check it, and collect what the run has noted. Texts
 * come from Player, which looks at the screen as it is now: none of these commands plays a frame
 * or waits, so a text that is still to come must be waited for beforehand. Voices and stats are
 * taken from the run and not just looked at, so a second call tells only what is new.
 */
#include "engine/draw/Display.h"
#include "tests/drive/Commands.h"

#include <cmath>

using namespace Engine;

namespace
{
Answer ListTexts(Play&)
{
    Answer answer;
    for (const VisibleText& text : Player::Texts())
    {
        // Controls without a caption have an empty text and would give a row that ends in nothing.
        if (text.Text.empty()) continue;
        std::string row;
        // Rounded to whole pixels: a left edge of 10.4 and a top of 20.6 begin the row with "10 21
        // ".
        for (const float number : {text.Box.X, text.Box.Y, text.Box.Width, text.Box.Height})
            row += std::to_string(std::lround(number)) + " ";
        answer.Rows.push_back(row + (text.IsEnabled ? "yes " : "no ") + AsRow(text.Text));
    }
    return answer;
}

Answer Expect(Play& play)
{
    if (!Player::Sees(play.Words.Text())) Fail("no visible text says so");
    return {};
}

Answer Absent(Play& play)
{
    if (Player::Sees(play.Words.Text())) Fail("a visible text says so");
    return {};
}

Answer Toasts(Play& play)
{
    Answer answer;
    for (const Voice& voice : play.Run.TakeVoices()) answer.Rows.push_back(AsRow(voice.Text));
    return answer;
}

Answer Shot(Play& play)
{
    const std::string file = play.Words.Text();
    // Without graphics there is no picture to read back, so this must fail before Display is
    // asked.
    if (!play.Run.Chosen().HasGraphics) Fail("nothing is drawn in this run");
    if (!Display::Read().Save(file)) Fail("the file cannot be written");
    return {};
}

Answer Allow(Play& play)
{
    play.Run.AllowError(play.Words.Text());
    return {};
}

Answer Stats(Play& play) { return {play.Run.TakeStats(), {}}; }

constexpr Command Rows[] = {
    {"texts", "", "lists every visible text: left, top, width, height, enabled, text", ListTexts},
    {"expect", "\"TEXT\"", "fails unless a visible text contains TEXT", Expect},
    {"absent", "\"TEXT\"", "fails if one does", Absent},
    {"toasts", "", "lists what the game has told since the last call", Toasts},
    {"shot", "FILE.png", "saves the picture", Shot},
    {"allow", "\"TEXT\"", "an error in the log that contains TEXT is no failure", Allow},
    {"stats", "", "what the frames since the last call have cost, but for the pixels", Stats},
};
const TablePart<Command> eyes("Eyes", Rows);
}
