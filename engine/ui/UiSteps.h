#pragma once

#include <functional>
#include <memory>

// Puts both interfaces into the frame, in their order, and keeps what has to wait within it: one-shot steps, and
// removed elements whose handlers may still be running.
//
// For the folders engine/ui and engine/gui only.
namespace Engine
{
class Element;

class UiSteps
{
public:
    // At the first use of either interface.
    static void Register();

    static void Schedule(Element& element, double milliseconds, std::function<void()> step);
    static void KeepUntilLayout(std::unique_ptr<Element> removed);

private:
    static void RunScheduled();
};
}
