#include "tests/game/hud/shell/HudLook.h"

#include "engine/ui/UiDocument.h"
#include "game/hud/shell/HudWidgets.h"
#include "tests/support/PlayedPages.h"

#include <gtest/gtest.h>

namespace Vantreth
{
namespace
{
struct HudLookTest : testing::Test, PlayedPages
{};

// All pictures of the interface rely on it.
TEST_F(HudLookTest, EveryFaultIsFound)
{
    using namespace HudWidgets;
    VantrethHud& hud = OpenHud();
    EXPECT_EQ(FaultsOf(hud), "");
    Element& card = CreateAbsolutePanel(hud.Document()->Root(), 500, 300, 300, 200, HudColors::CardColor);
    const auto add = [&](std::unique_ptr<Element> part, float left, float top, float width, float height) {
        card.Add(std::move(part)).SetAbsolute().SetLeft(left).SetTop(top).SetSize(width, height);
    };
    const auto faultsWith = [&] {
        Play(0.2);
        const std::string faults = FaultsOf(hud);
        card.Clear();
        return faults;
    };
    EXPECT_EQ(faultsWith(), "");

    add(CreateButton("ONE", 100, 44), 10, 10, 100, 44);
    add(CreateButton("TWO", 100, 44), 10, 50, 100, 44);
    EXPECT_NE(faultsWith().find("\"TWO\" lies above \"ONE\""), std::string::npos);

    add(CreateLabel("More words than this line can hold", 14, VantrethPalette::Cream, false), 10, 10, 100, 20);
    EXPECT_EQ(faultsWith(), "\"More words than this line can hold\" is too long for its box.\n");

    add(CreateButton("SMALL", 30, 30), 10, 10, 30, 30);
    EXPECT_NE(faultsWith().find("\"SMALL\" is too small for a thumb"), std::string::npos);

    add(CreateButton("OUTSIDE", 100, 44), 250, 10, 100, 44);
    EXPECT_NE(faultsWith().find("\"OUTSIDE\" is cut off"), std::string::npos);
}
}
}
