/*
 * Builds panels of rows with labels and buttons, and keeps pointers to them for the benchmarks to
 * change. The constructor opens the display, creates every panel, shows three of them and runs one
 * frame, so that the interface is in use before anything is measured. ComposeAsBefore then plays a
 * game that sets its texts and colours in every frame, and ShowPanels chooses how many panels are
 * open.
 */
#pragma once

#include "engine/core/Application.h"
#include "engine/core/Scene.h"
#include "engine/draw/Display.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/UiDocument.h"

#include <string>
#include <vector>

// An interface as large as the game's: 1,200 elements, 220 of them buttons with captions, most of them in panels that
// are closed.
namespace Engine
{
struct SyntheticInterface
{
    UiDocument& Document = SceneObject::Create("Interface").Add<UiDocument>();
    std::vector<Label*> Labels;
    std::vector<Element*> Buttons;
    std::vector<Element*> Panels;
    int Elements = 0;

    SyntheticInterface()
    {
        // This always opens a counting display, so a caller who needs another mode has to open it
        // after construction.
        Display::Open(DisplayMode::Counting, 1280, 720);
        Document.Root().SetPickable(false);
        for (int panel = 0; panel < 20; ++panel)
        {
            Element& overlay = Document.Root().Add<Element>();
            overlay.Fill().SetAlignItems(Align::Center).SetJustifyCenter().SetBackground({0, 0, 0, 0.7f});
            Element& card = overlay.Add<Element>();
            card.SetSize(1000, 600).SetClips().SetPaddings(24).SetBorders(1).SetCornerRadius(9);
            AddLabel(card, "A title of the panel", 25);
            ScrollView& list = card.Add<ScrollView>();
            list.SetGrow(1);
            list.Content().SetRow().SetWrap();
            for (int row = 0; row < 11; ++row) AddRow(list.Content());
            Panels.push_back(&overlay);
            // Labels and rows count themselves, so a panel comes to 5 + 1 for the title + 11 rows
            // of 5, which is 61, and all twenty to 1,220.
            Elements += 5;
        }
        ShowPanels(3);
        Application::RunFrame();
    }
    // Clears the whole current scene and not just the interface, so other objects in it go as
    // well.
    ~SyntheticInterface() { Scene::Current().Clear(); }

    void ShowPanels(int count)
    {
        // The panels open from the first one on: 0 closes them all, and 20 or more opens all.
        for (std::size_t i = 0; i < Panels.size(); ++i) Panels[i]->SetDisplayed(static_cast<int>(i) < count);
    }

    // 300 texts are composed and 85 buttons coloured in every frame, nearly always as they were.
    void ComposeAsBefore()
    {
        // The texts are copied in the first call only, which allocates. Later calls write these
        // copies back, even over a label that was changed in between.
        if (texts.empty())
            for (std::size_t i = 0; i < 300; ++i) texts.push_back(Labels[i]->Text());
        for (std::size_t i = 0; i < texts.size(); ++i) Labels[i]->SetText(texts[i]);
        for (std::size_t i = 0; i < 85; ++i)
        {
            Element& button = *Buttons[i];
            // The volatile variable forces the colour to be really read, though nothing uses it.
            const volatile float tone = button.ResolvedTextColor().R;
            static_cast<void>(tone);
            button.SetBackground(button.OwnPaint().Background)
                .SetTextColor(Color::White())
                .SetBorderColors({0, 1, 0, 1});
        }
    }

private:
    std::vector<std::string> texts;

    Label& AddLabel(Element& parent, std::string_view text, float size)
    {
        Label& label = parent.Add<Label>(text);
        // A label cannot be picked itself, so that a caption does not stand between the pointer
        // and its button.
        label.SetFontSize(size).SetShrink(0).SetPickable(false);
        Labels.push_back(&label);
        ++Elements;
        return label;
    }

    void AddRow(Element& parent)
    {
        Element& row = parent.Add<Element>();
        row.SetWidth(460).SetMargins({0, 0, 10, 8}).SetPaddings(8).SetBorder(Side::Left, 3).SetShrink(0);
        AddLabel(row, "Wooden Gate", 15);
        AddLabel(row, "Snaps into walls; opens only for residents and friendly visitors, and closes behind them.", 12);
        Element& button = row.Add<Element>();
        button.SetSize(118, 33).SetClips().SetCornerRadius(7).SetBorders(1).OnClick([] {});
        Label& caption = AddLabel(button, "UPGRADE", 14);
        // Placed absolutely at full size, the caption covers the button and takes no part in its
        // flow.
        caption.SetAbsolute().SetLeft(0).SetTop(0).SetSize(Percent(100), Percent(100)).SetClips();
        caption.SetTextAlignment(TextAlignment::MiddleCenter);
        Buttons.push_back(&button);
        Elements += 2;
    }
};
}
