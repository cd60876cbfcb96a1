#pragma once

#include "engine/draw/QuadList.h"

// Draws the quads of interfaces, one call for each batch.
//
// For the folder engine/draw only.
namespace Engine
{
void DrawQuads(const QuadList& list, int targetWidth, int targetHeight);
}
