#include "engine/ui/UiSteps.h"

#include "engine/core/Application.h"
#include "engine/core/Guarded.h"
#include "engine/core/Time.h"
#include "engine/gui/GuiLoop.h"
#include "engine/ui/UiDocument.h"
#include "engine/ui/UiPointer.h"

#include <algorithm>

namespace Engine
{
namespace
{
struct Step
{
    double Due;
    Handle<Element> Owner;
    std::function<void()> Work;
};

// Never destroyed: elements may still come here when the program ends.
std::vector<Step>& Steps()
{
    static auto& steps = *new std::vector<Step>;
    return steps;
}

std::vector<std::unique_ptr<Element>>& Removed()
{
    static auto& removed = *new std::vector<std::unique_ptr<Element>>;
    return removed;
}
}

void UiSteps::Register()
{
    static bool isRegistered = false;
    if (isRegistered) return;
    isRegistered = true;
    Application::AddStep(FrameStep::UiEvents, GuiLoop::HandleEvents);
    Application::AddStep(FrameStep::UiEvents, UiPointer::HandleEvents);
    Application::AddStep(FrameStep::ScheduledUi, RunScheduled);
    Application::AddStep(FrameStep::ScheduledUi, UiPointer::Glide);
    Application::AddStep(FrameStep::UiLayout, UiDocument::LayOutAll);
    Application::AddStep(FrameStep::UiLayout, [] {
        // Their own destructors may remove more.
        const auto removed = std::move(Removed());
        Removed().clear();
    });
    Application::AddStep(FrameStep::Drawing, UiDocument::DrawAll);
    Application::AddStep(FrameStep::Drawing, GuiLoop::DrawAll);
}

void UiSteps::Schedule(Element& element, double milliseconds, std::function<void()> step)
{
    Steps().push_back({Time::Unscaled() + milliseconds / 1000, &element, std::move(step)});
}

void UiSteps::KeepUntilLayout(std::unique_ptr<Element> removed) { Removed().push_back(std::move(removed)); }

void UiSteps::RunScheduled()
{
    if (Steps().empty()) return;
    // What a step schedules waits for the next frame.
    std::vector<Step> due;
    std::erase_if(Steps(), [&](Step& step) {
        if (!step.Owner) return true;
        if (step.Due > Time::Unscaled() + 1e-9) return false;
        due.push_back(std::move(step));
        return true;
    });
    std::stable_sort(due.begin(), due.end(), [](const Step& a, const Step& b) { return a.Due < b.Due; });
    for (const Step& step : due)
        if (step.Owner) Guarded("A scheduled step", step.Work);
}
}
