#pragma once
#include "engine/ui/CanvasMesh.h"
#include "engine/ui/Graphic.h"

namespace Engine {

// Cuts the quads off where a gauge is not filled.
void KeepFilled(CanvasMesh& mesh, const Rect& area, FillWay way, float amount);

}  // namespace Engine
