#pragma once
#include "engine/ui/Graphic.h"
#include "engine/ui/quads/CanvasMesh.h"

namespace Engine {

// Cuts the quads off where a gauge is not filled.
void KeepFilled(CanvasMesh& mesh, const Rect& area, FillWay way, float amount);

}  // namespace Engine
