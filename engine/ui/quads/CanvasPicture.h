#pragma once
#include <optional>

#include "engine/render/Picture.h"

namespace Engine {

// Writes what all canvases show into the frame's picture, from back to front.
void WriteCanvases(Picture& picture);

// While there is such a sorting layer, only changes from there upwards are worth a new picture.
void RestBehind(std::optional<int> layer);
bool IsWorthDrawing();  // the picture that was written last

}  // namespace Engine
