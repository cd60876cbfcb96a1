#pragma once

#include "engine/core/Component.h"
#include "game/Engine.h"

// Behind the opening picture every kind of thing that a colony shows is drawn once, one in a frame. So its shaders are
// built and its pictures painted before anybody plays. The boot owns it and ends it with the opening.
namespace Vantreth
{
class Rehearsal final : public Component
{
public:
    void OnCreated() override;
    void OnUpdate() override;

private:
    int shown = 0;
};
}
