#include "engine/draw/WorldText.h"

#include "engine/draw/ActiveList.h"

namespace Engine
{
void WorldText::OnEnabled() { ActiveList<WorldText>::Add(*this); }
void WorldText::OnDisabled() { ActiveList<WorldText>::Remove(*this); }

Bounds WorldText::Bounds() const
{
    return Engine::Bounds::Around(Vector3(0), Vector3(LargestWidth / 2, EmSize() / 2, 0)).In(Object().World());
}
}
