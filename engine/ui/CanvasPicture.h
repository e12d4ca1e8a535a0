#pragma once
#include "engine/render/Picture.h"

namespace Engine {

// Writes what all canvases show into the frame's picture, from back to front.
void WriteCanvases(Picture& picture);

}  // namespace Engine
