#include "tests/game/hud/shell/HudLook.h"

#include "engine/draw/Display.h"
#include "engine/draw/Picture.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/UiDocument.h"
#include "engine/ui/VisibleText.h"
#include "game/hud/shell/HudPage.h"
#include "game/hud/shell/HudPageStack.h"
#include "game/hud/shell/HudWidgets.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <vector>

namespace Vantreth
{
namespace
{
struct ScreenSize
{
    const char* Name;
    int Width;
    int Height;
    float LeftNotch = 0;
    float TopNotch = 0;
};
constexpr ScreenSize Sizes[] = {{"small", 1280, 720},
                                {"phone", 2340, 1080, 96},
                                {"tablet", 2048, 1536},
                                {"wide", 3440, 1440},
                                {"upright", 1080, 2400, 0, 96}};

// Rounding, and the room that every line has above and below its letters.
constexpr float Tolerance = 0.5f;

bool Overlap(const Rect& one, const Rect& other)
{
    const Rect both = Intersection(one, other);
    return std::min(both.Width, both.Height) > Tolerance;
}

struct Shown
{
    Element* Part;
    Label* Words;
    // As far as it can be seen.
    Rect Box;
    std::string Says;

    // A button and its own caption belong together.
    bool BelongsTo(const Shown& other) const
    {
        for (const Element* around = Part; around; around = around->Parent())
            if (around == other.Part) return true;
        return false;
    }
};

// All texts and controls that are seen now. Whatever lies behind a page counts as covered, and the toast may cover
// anything.
class ShownParts
{
public:
    explicit ShownParts(const VantrethHud& hud) : document(*hud.Document())
    {
        const HudPage* front = nullptr;
        for (int i = 0; i < static_cast<int>(HudOverlay::Count); ++i)
            if (const HudPage* page = hud.Find<HudPageStack>()->Find(static_cast<HudOverlay>(i)))
                if (page->IsOpen()) front = page;
        Element& root = front ? front->Layer() : document.Root();
        Collect(root, root.DocumentBox(), false);
    }

    std::string Faults()
    {
        for (std::size_t i = 0; i < parts.size(); ++i)
        {
            const Shown& part = parts[i];
            // What the founders do just now may be any sentence; its line ends in three dots.
            const bool mayBeCut = part.Part->Name().starts_with("FounderStatus");
            if (part.Words && !mayBeCut && !part.Words->FitsItsBox()) Blame(part, "is too long for its box");
            if (part.Part->IsControl() && part.Part->IsPickable()) CheckTouch(part);
            for (std::size_t j = 0; j < i; ++j)
                if (!part.BelongsTo(parts[j]) && Overlap(part.Box, parts[j].Box))
                    Blame(part, "lies above \"" + parts[j].Says + "\"");
        }
        return faults;
    }

private:
    void Blame(const Shown& part, const std::string& fault) { faults += "\"" + part.Says + "\" " + fault + ".\n"; }

    void Collect(Element& element, const Rect& seen, bool isScrolled)
    {
        if (!element.IsVisible() || element.OwnPaint().Opacity <= 0 || element.Name() == "Toast") return;
        Label* const label = dynamic_cast<Label*>(&element);
        const bool isText = label && !label->Text().empty();
        if (isText || element.IsControl())
        {
            const Rect whole = element.DocumentBox(), inside = Intersection(whole, seen);
            const Shown part{&element, isText ? label : nullptr,
                             isText ? Intersection(BoxOfWords(*label), seen) : inside, SaysOf(element)};
            if (part.Box.Width > 0 && part.Box.Height > 0) parts.push_back(part);
            // What lies outside a list is not lost: the player can scroll to it.
            if (!isScrolled && std::max(whole.Width - inside.Width, whole.Height - inside.Height) > Tolerance)
                Blame(part, "is cut off by what is around it");
        }
        const Rect inside = element.OwnBox().Clips ? Intersection(seen, element.DocumentBox()) : seen;
        for (const auto& child : element.Children())
            Collect(*child, inside, isScrolled || dynamic_cast<ScrollView*>(&element));
    }

    // Most texts begin at the left and leave room behind them and below.
    static Rect BoxOfWords(Label& label)
    {
        Rect box = label.DocumentBox();
        const Vector2 size = label.DrawnSize() * label.ResolvedZoom();
        const Vector2 share = ShareOf(label.ResolvedTextAlignment());
        box.X += std::max(0.0f, box.Width - size.x) * share.x;
        box.Y += std::max(0.0f, box.Height - size.y) * share.y;
        box.Width = std::min(box.Width, size.x);
        box.Height = std::min(box.Height, size.y);
        return box;
    }

    static std::string SaysOf(Element& element)
    {
        std::string says = element.Name() + element.Tooltip();
        for (const Label* label : element.Labels()) says += (says.empty() ? "" : " ") + label->Text();
        return says;
    }

    // Each control answers to a touch as wide and high as a thumb, however small it is drawn.
    void CheckTouch(const Shown& part)
    {
        const Vector2 middle(part.Box.X + part.Box.Width / 2, part.Box.Y + part.Box.Height / 2);
        // Of its own: what shrinks as a whole on an upright screen is larger there than it was without that.
        const float unit = part.Part->ResolvedZoom();
        const auto reach = [&](const Vector2& way) {
            int steps = 0;
            while (steps < 44 && ControlAt(middle + way * unit * (static_cast<float>(steps) + 0.9f)) == part.Part)
                ++steps;
            return steps;
        };
        if (ControlAt(middle) != part.Part) return Blame(part, "can't be touched");
        const Rect whole = part.Part->DocumentBox();
        const bool isHalfInList = std::max(whole.Width - part.Box.Width, whole.Height - part.Box.Height) > Tolerance;
        for (const Vector2& way : {Vector2(1, 0), Vector2(0, 1)})
            if (!isHalfInList && reach(way) + reach(way * -1.0f) < 40) Blame(part, "is too small for a thumb");
    }

    const Element* ControlAt(const Vector2& point) const
    {
        const Element* element = document.Pick(point);
        while (element && !element->IsControl()) element = element->Parent();
        return element;
    }

    const UiDocument& document;
    std::vector<Shown> parts;
    std::string faults;
};
}

std::vector<std::string> GoldenTexts(const Element& element)
{
    std::vector<std::string> texts;
    if (!element.IsDisplayed()) return texts;
    const Color ground = element.OwnPaint().Background;
    if (ground.A > 0 && ground.R == VantrethPalette::Gold.R && ground.G == VantrethPalette::Gold.G)
    {
        const auto* label = dynamic_cast<const Label*>(&element);
        const auto* button = dynamic_cast<const StableButton*>(&element);
        if (label || button) texts.push_back(label ? label->Text() : button->Caption().Text());
    }
    for (const auto& child : element.Children())
        for (std::string& text : GoldenTexts(*child)) texts.push_back(std::move(text));
    return texts;
}

std::string FaultsOf(const VantrethHud& hud) { return ShownParts(hud).Faults(); }

void LookAt(const VantrethHud& hud, PlayedProgram& program, const std::string& name,
            const std::function<void()>& before)
{
    const char* const folder = std::getenv("VANTRETH_PICTURES");
    // Only here, since drawing takes its time.
    if (folder) Display::Open(DisplayMode::Offscreen, 1280, 720);
    Display::DrawOnlyWhenRead(true);
    for (const ScreenSize& size : Sizes)
    {
        PlayedProgram::SetScreen(size.Width, size.Height, {size.LeftNotch, size.TopNotch, 0, 0});
        program.Frames();
        if (before) before();
        program.Frames(12);
        for (const VisibleText& text : VisibleTexts())
            EXPECT_TRUE(text.Box.X >= size.LeftNotch && text.Box.Y >= size.TopNotch)
                << text.Text << "\nlies under the notch of the " << size.Name << " screen";
        EXPECT_EQ(FaultsOf(hud), "") << name << " on the " << size.Name << " screen";
        if (folder) Display::Read().Save(std::string(folder) + "/" + name + "-" + size.Name + ".png");
    }
    Display::DrawOnlyWhenRead(false);
    if (folder) Display::Close();
}
}
