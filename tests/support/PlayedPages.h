#pragma once

#include "tests/support/SettledColony.h"

#include <string>
#include <string_view>

// A settled colony past its lessons, whose pages are opened and used by touch:
//
//     OpenHud().Open(HudOverlay::Welfare);
//     Touch("SET RATION POLICY", 2);
//     EXPECT_EQ(said, "Strict Rations are now in effect for every resident.");
namespace Vantreth
{
class VantrethHud;

struct PlayedPages : SettledColony
{
    PlayedPages();

    // Settles unless a test has done so, and waits until the interface has come to rest.
    VantrethHud& OpenHud();
    // The N-th control that says so; then the interface has settled again.
    void Touch(std::string_view caption, int number = 1);
    // How many texts say so.
    static int Count(std::string_view part);

    // The last toast or ambient line.
    std::string said;
};
}
