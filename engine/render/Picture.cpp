/*
 * Gathers a frame's quads into batches of equal look and empties the frame's lists for the next
 * filling.
 */
#include "engine/render/Picture.h"

namespace Engine {

bool Picture::Batch::LooksLike(const Batch& other) const {
  return texture == other.texture && blend == other.blend && layer == other.layer && view == other.view && order == other.order &&
         clip == other.clip;
}

std::span<Picture::Vertex> Picture::Quads::Add(const Batch& look, std::size_t count) {
  const std::size_t begin = vertices.size();
  // Only the last batch can grow, which keeps the order of drawing: looks A, B, A make three
  // batches. After 8 vertices, a new batch begins at quad 2.
  if (batches.empty() || !batches.back().LooksLike(look)) {
    batches.push_back(look);
    batches.back().first = begin / 4;
    batches.back().count = 0;
  }
  batches.back().count += count;
  vertices.resize(begin + count * 4);
  return {vertices.data() + begin, count * 4};
}

void Picture::Quads::Clear() {
  vertices.clear();
  batches.clear();
}

void Picture::Clear() {
  views.clear();
  items.clear();
  bones.clear();
  shadows.clear();
  canvas.Clear();
  world.Clear();
  lights.clear();
}

}  // namespace Engine
