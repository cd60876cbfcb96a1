#pragma once

#include "engine/core/Component.h"

// Turns its object as the main camera is turned, after every frame, so that a label always faces the viewer. Without a
// main camera the object stays as it is.
namespace Engine
{
class BillboardLabel final : public Component
{
public:
    void OnAfterFrame() override;
    int AfterFrameOrder() const override { return 200; }
};
}
