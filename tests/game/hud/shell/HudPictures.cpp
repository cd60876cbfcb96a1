#include "tests/game/hud/shell/HudPictures.h"

#include "engine/draw/Display.h"
#include "engine/draw/Picture.h"
#include "engine/text/TextLines.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiDocument.h"
#include "engine/ui/VisibleText.h"
#include "game/hud/shell/HudPage.h"
#include "game/hud/shell/HudPageStack.h"
#include "tests/support/SmallColony.h"

#include <algorithm>
#include <sstream>
#include <vector>

namespace Vantreth
{
namespace
{
float WidestLine(const Label& label)
{
    float widest = 0;
    std::istringstream lines(label.Text());
    for (std::string line; std::getline(lines, line);)
        widest =
            std::max(widest, WidthOf(line, label.ResolvedFont().Face(label.ResolvedBold()), label.ResolvedFontSize()));
    return widest;
}
}

struct HudPictures::ScreenSize
{
    const char* Name;
    int Width;
    int Height;
    float Notch;
};

void HudPictures::OpenUnready(const std::function<void()>& prepare)
{
    PlayOn("phone");
    if (prepare) prepare();
    SmallColony::Boot(*game);
    Until([&] { return game->BootstrapComplete(); });
    Play(5);
}

void HudPictures::Look(const std::string& name, const std::function<void()>& before)
{
    constexpr ScreenSize Sizes[] = {
        {"small", 1280, 720, 0}, {"phone", 2340, 1080, 96}, {"tablet", 2048, 1536, 0}, {"desktop", 1920, 1080, 0}};
    // Only here, since drawing takes its time.
    if (folder) Display::Open(DisplayMode::Offscreen, 1280, 720);
    for (const ScreenSize& size : Sizes)
    {
        SetScreen(size.Width, size.Height, size.Notch);
        Frames();
        if (before) before();
        Frames(12);
        CheckPlaces(size);
        if (folder) Display::Read().Save(std::string(folder) + "/" + name + "-" + size.Name + ".png");
    }
    if (folder) Display::Close();
}

// Nothing lies under the notch or leaves its panel, and every control fits a thumb.
void HudPictures::CheckPlaces(const ScreenSize& size) const
{
    const UiDocument& document = *game->Hud->Document();
    for (const VisibleText& text : VisibleTexts()) EXPECT_GE(text.Box.X, size.Notch) << text.Text;
    CheckTouches(document, document.Root());
    CheckTexts();
    for (const Label* label : document.Root().Labels())
    {
        if (!label->IsVisible()) continue;
        const Rect box = label->DocumentBox();
        const Rect inside = Intersection(box, label->Parent()->DocumentBox());
        EXPECT_GE(std::min(inside.Width - box.Width, inside.Height - box.Height), -0.01f) << label->Text();
    }
}

// No text lies above another one, but for a toast and whatever a page covers.
void HudPictures::CheckTexts() const
{
    const HudPage* front = nullptr;
    for (int i = 0; i < static_cast<int>(HudOverlay::Count); ++i)
        if (const HudPage* page = game->Hud->Find<HudPageStack>()->Find(static_cast<HudOverlay>(i)))
            if (page->IsOpen()) front = page;

    struct Text
    {
        const Label* Words;
        Rect Box;
    };
    std::vector<Text> texts;
    for (const Label* label : front ? front->Layer().Labels() : game->Hud->Document()->Root().Labels())
    {
        if (!label->IsVisible() || label->Text().empty() || label->Parent()->Name() == "Toast") continue;
        Rect box = label->DocumentBox();
        // Most begin at the left and leave room behind them.
        const TextAlignment alignment = label->ResolvedTextAlignment();
        if (alignment == TextAlignment::UpperLeft || alignment == TextAlignment::MiddleLeft)
            box.Width = std::min(box.Width, WidestLine(*label));
        for (const Element* around = label->Parent(); around; around = around->Parent())
            if (around->OwnBox().Clips) box = Intersection(box, around->DocumentBox());
        for (const Text& other : texts)
        {
            const Rect both = Intersection(box, other.Box);
            EXPECT_LE(std::min(both.Width, both.Height), 0.5f) << label->Text() << "\nlies above\n"
                                                               << other.Words->Text();
        }
        texts.push_back({label, box});
    }
}

// Each control answers to a touch as wide and high as a thumb, however small it is drawn.
void HudPictures::CheckTouches(const UiDocument& document, const Element& element)
{
    if (!element.IsVisible()) return;
    for (const auto& child : element.Children()) CheckTouches(document, *child);

    const Rect box = element.DocumentBox();
    const Vector2 middle(box.X + box.Width / 2, box.Y + box.Height / 2);
    // One that lies behind a page answers to nothing.
    if (!element.IsControl() || ControlAt(document, middle) != &element) return;
    const auto reach = [&](const Vector2& way) {
        int steps = 0;
        while (steps < 44 && ControlAt(document, middle + way * (steps + 0.9f)) == &element) ++steps;
        return steps;
    };
    for (const Vector2& way : {Vector2(1, 0), Vector2(0, 1)})
        EXPECT_GE(reach(way) + reach(way * -1.0f), 40) << element.Name() << element.Tooltip() << " at " << middle.x
                                                       << ", " << middle.y << " along " << way.x << ", " << way.y;
}

const Element* HudPictures::ControlAt(const UiDocument& document, const Vector2& point)
{
    const Element* element = document.Pick(point);
    while (element && !element->IsControl()) element = element->Parent();
    return element;
}
}
