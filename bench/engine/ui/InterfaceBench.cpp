/*
 * Measures the synthetic interface in four situations: a frame in which nothing changes, a frame
 * with one changing colour, a complete layout, and the search for the element under a point.
 */
#include "bench/Limits.h"
#include "bench/engine/ui/SyntheticInterface.h"

namespace Engine
{
namespace
{
void Frame()
{
    Application::RunFrame();
    Display::Present();
}

void InterfaceFrameWithoutChange(benchmark::State& state)
{
    AtMost(state, 0.3ms);
    SyntheticInterface hud;
    hud.ComposeAsBefore();
    // Read after the first composing, so that a layout in any of the measured rounds shows up in
    // the difference, which must be 0.
    const int layouts = hud.Document.LayoutCount();
    for (auto _ : state)
    {
        hud.ComposeAsBefore();
        Frame();
    }
    state.counters["elements"] = hud.Elements;
    AtMost(state, "layouts", hud.Document.LayoutCount() - layouts, 0);
    AtMost(state, "calls", Display::Counts().Calls, 60);
}
BENCHMARK(InterfaceFrameWithoutChange)->Unit(benchmark::kMicrosecond);

// One counter glows: nothing is laid out, but everything that can be seen is drawn anew.
void InterfaceFrameWithAGlow(benchmark::State& state)
{
    AtMost(state, 0.3ms);
    SyntheticInterface hud;
    float alpha = 0;
    for (auto _ : state)
    {
        // The alpha climbs by 0.01 until it has passed 0.9 and then drops to 0, so no frame gets
        // the colour of the one before.
        hud.Labels[0]->SetBackground({1, 1, 0, alpha = alpha > 0.9f ? 0 : alpha + 0.01f});
        Frame();
    }
    state.counters["calls"] = Display::Counts().Calls;
    state.counters["quads"] = Display::Counts().Instances;
}
BENCHMARK(InterfaceFrameWithAGlow)->Unit(benchmark::kMicrosecond);

// Another font size throws every measure away.
void InterfaceCompleteLayout(benchmark::State& state)
{
    AtMost(state, 4ms);
    SyntheticInterface hud;
    // All panels are opened, or most labels would sit in closed ones.
    hud.ShowPanels(20);
    float size = 0;
    for (auto _ : state)
    {
        // The labels alternate between size 13 and 12, so each round is a real change.
        size = size == 1 ? 0 : 1;
        for (Label* label : hud.Labels) label->SetFontSize(12 + size);
        UiDocument::LayOutAll();
    }
}
BENCHMARK(InterfaceCompleteLayout)->Unit(benchmark::kMicrosecond);

void InterfacePick(benchmark::State& state)
{
    AtMost(state, 1us);
    SyntheticInterface hud;
    int x = 0, y = 0;
    for (auto _ : state)
    {
        // The steps lead over the whole screen, and the same point comes back only after 11,520
        // rounds.
        x = (x + 37) % 1280;
        y = (y + 23) % 720;
        benchmark::DoNotOptimize(hud.Document.Pick({static_cast<float>(x), static_cast<float>(y)}));
    }
}
BENCHMARK(InterfacePick)->Unit(benchmark::kMicrosecond);
}
}
