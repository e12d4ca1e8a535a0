#include "engine/render/Picture.h"

namespace Engine {
namespace {

bool LookAlike(const Picture::Batch& a, const Picture::Batch& b) {
  return a.texture == b.texture && a.blend == b.blend && a.layer == b.layer && a.view == b.view && a.order == b.order && a.clip == b.clip;
}

}  // namespace

std::span<Picture::Vertex> Picture::Quads::Add(const Batch& look, std::size_t count) {
  const std::size_t begin = vertices.size();
  if (batches.empty() || !LookAlike(batches.back(), look)) {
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
  shadows.clear();
  canvas.Clear();
  world.Clear();
  lights.clear();
}

}  // namespace Engine
