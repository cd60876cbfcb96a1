/*
 * Copies the main camera's rotation, not its position, onto the object.
 */
#include "engine/draw/BillboardLabel.h"

#include "engine/draw/Camera.h"

namespace Engine
{
void BillboardLabel::OnAfterFrame()
{
    if (const Camera* camera = Camera::Main()) Object().SetRotation(camera->Object().Rotation());
}
}
