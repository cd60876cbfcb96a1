/*
 * Lists a line while it is enabled and works out the box around it.
 */
#include "engine/draw/LineRenderer.h"

#include "engine/draw/ActiveList.h"

#include <algorithm>

namespace Engine
{
void LineRenderer::OnEnabled() { ActiveList<LineRenderer>::Add(*this); }
void LineRenderer::OnDisabled() { ActiveList<LineRenderer>::Remove(*this); }

Bounds LineRenderer::Bounds() const
{
    // Half the greater width serves both ends: widths 0.1 and 0.4 give 0.2.
    const Vector3 reach(std::max(Start.Width, Finish.Width) / 2);
    Engine::Bounds bounds = Engine::Bounds::Around(Start.Position, reach);
    bounds.Include(Engine::Bounds::Around(Finish.Position, reach));
    return bounds;
}
}
