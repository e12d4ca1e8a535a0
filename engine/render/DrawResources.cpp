/*
 * Keeps meshes and textures in two maps, under numbers that count up and are not given out again
 * after a removal. Adding goes through the Change methods, and one version counter serves both
 * maps, so a single comparison tells whether anything changed. Each entry also remembers the count
 * at its own last change.
 */
#include "engine/render/DrawResources.h"

#include <cassert>

namespace Engine {

Bounds BoundsOf(std::span<const MeshVertex> vertices) {
  if (vertices.empty()) return {};
  vec3 min = vertices.front().position, max = min;
  for (const MeshVertex& vertex : vertices) min = glm::min(min, vertex.position), max = glm::max(max, vertex.position);
  return Bounds::FromCorners(min, max);
}

PackedColour Pack(const Colour& colour) {
  // Adding a half before the cut rounds to the nearest step: 0.5 becomes 127.5 + 0.5 = 128.
  // Clamping first keeps a channel from spilling into its neighbour's bits.
  const auto channel = [](float value) { return static_cast<std::uint32_t>(std::clamp(value, 0.0f, 1.0f) * 255.0f + 0.5f); };
  return channel(colour.r) | channel(colour.g) << 8 | channel(colour.b) << 16 | channel(colour.a) << 24;
}

Colour Unpacked(PackedColour colour) {
  const auto channel = [colour](int shift) { return static_cast<float>(colour >> shift & 255) / 255; };
  return {channel(0), channel(8), channel(16), channel(24)};
}

TextureSource TextureSource::Image(int width, int height, std::vector<std::uint8_t> pixels) {
  assert(pixels.size() == std::size_t(width) * height * 4 && "An image has four bytes a pixel.");
  // The function owns the pixels, so the rows need no keeper while the source lives. It gives the
  // whole image even when only changes are wanted.
  return {.width = width, .height = height, .read = [kept = std::move(pixels)](bool) { return Rows{.pixels = kept}; }};
}

// An empty shape still uses up a number, which ChangeMesh can fill later.
MeshId DrawResources::AddMesh(std::shared_ptr<const MeshShape> shape) {
  ChangeMesh(++lastMesh, std::move(shape));
  return lastMesh;
}

void DrawResources::ChangeMesh(MeshId id, std::shared_ptr<const MeshShape> shape) {
  if (id == 0 || !shape) return RemoveMesh(id);
  // The bounds have to be taken before the next line moves the shape away.
  const Bounds bounds = BoundsOf(shape->vertices);
  meshes[id] = {std::move(shape), ++version, bounds};
}

// The erase returns 1 or 0, so removing an unknown number leaves the version as it was.
void DrawResources::RemoveMesh(MeshId id) { version += meshes.erase(id); }

const DrawResources::MeshEntry* DrawResources::FindMesh(MeshId id) const {
  const auto found = meshes.find(id);
  return found == meshes.end() ? nullptr : &found->second;
}

const MeshShape* DrawResources::Mesh(MeshId id) const {
  const MeshEntry* entry = FindMesh(id);
  return entry ? entry->shape.get() : nullptr;
}

Bounds DrawResources::MeshBounds(MeshId id) const {
  const MeshEntry* entry = FindMesh(id);
  return entry ? entry->bounds : Bounds{};
}

TextureId DrawResources::AddTexture(TextureSource source) {
  ChangeTexture(++lastTexture, std::move(source));
  return lastTexture;
}

void DrawResources::ChangeTexture(TextureId id, TextureSource source) {
  if (id == 0) return;
  ++version;
  // A new source counts as new pixels too. Changed at version 7 both are 7; a touch afterwards
  // leaves the source at 7 and sets the pixels to 8.
  textures[id] = {std::move(source), version, version};
}

void DrawResources::TouchTexture(TextureId id) {
  if (const auto found = textures.find(id); found != textures.end()) found->second.pixelsVersion = ++version;
}

void DrawResources::RemoveTexture(TextureId id) { version += textures.erase(id); }

const DrawResources::TextureEntry* DrawResources::FindTexture(TextureId id) const {
  const auto found = textures.find(id);
  return found == textures.end() ? nullptr : &found->second;
}

const TextureSource* DrawResources::Texture(TextureId id) const {
  const TextureEntry* entry = FindTexture(id);
  return entry ? &entry->source : nullptr;
}

}  // namespace Engine
