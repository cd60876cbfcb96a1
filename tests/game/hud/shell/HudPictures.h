#pragma once

#include "tests/game/hud/shell/HudFixture.h"

#include <cstdlib>
#include <functional>
#include <string>

namespace Engine
{
class Element;
}

namespace Vantreth
{
// Every face of the interface at four sizes. Set VANTRETH_PICTURES to a folder to look at them.
class HudPictures : public HudFixture
{
protected:
    // The colony opens although the account is not in order.
    void OpenUnready(const std::function<void()>& prepare = {});
    // Takes the pictures, and checks that everything stands in its place and fits a thumb.
    void Look(const std::string& name, const std::function<void()>& before = {});

private:
    struct ScreenSize;

    void CheckPlaces(const ScreenSize& size) const;
    void CheckTexts() const;
    static void CheckTouches(const UiDocument& document, const Element& element);
    static const Element* ControlAt(const UiDocument& document, const Vector2& point);

    const char* folder = std::getenv("VANTRETH_PICTURES");
};
}
