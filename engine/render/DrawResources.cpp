#include "engine/render/DrawResources.h"

#include <cassert>

namespace Engine {
namespace {

Bounds BoundsOf(const MeshShape& shape) {
  if (shape.vertices.empty()) return {};
  vec3 min = shape.vertices.front().position, max = min;
  for (const MeshVertex& vertex : shape.vertices) min = glm::min(min, vertex.position), max = glm::max(max, vertex.position);
  return Bounds::FromCorners(min, max);
}

}  // namespace

PackedColour Pack(const Colour& colour) {
  const auto channel = [](float value) { return static_cast<std::uint32_t>(std::clamp(value, 0.0f, 1.0f) * 255.0f + 0.5f); };
  return channel(colour.r) | channel(colour.g) << 8 | channel(colour.b) << 16 | channel(colour.a) << 24;
}

Colour Unpacked(PackedColour colour) {
  const auto channel = [colour](int shift) { return static_cast<float>(colour >> shift & 255) / 255; };
  return {channel(0), channel(8), channel(16), channel(24)};
}

TextureSource TextureSource::Image(int width, int height, std::vector<std::uint8_t> pixels) {
  assert(pixels.size() == std::size_t(width) * height * 4 && "An image has four bytes a pixel.");
  return {.width = width, .height = height, .read = [kept = std::move(pixels)](bool) { return Rows{.pixels = kept}; }};
}

MeshId DrawResources::AddMesh(std::shared_ptr<const MeshShape> shape) {
  meshes.emplace_back();
  ChangeMesh(meshes.size(), std::move(shape));
  return meshes.size();
}

void DrawResources::ChangeMesh(MeshId id, std::shared_ptr<const MeshShape> shape) {
  if (id == 0) return;
  const Bounds bounds = shape ? BoundsOf(*shape) : Bounds{};
  meshes.at(id - 1) = {std::move(shape), ++version, bounds};
}

void DrawResources::RemoveMesh(MeshId id) { ChangeMesh(id, nullptr); }

const MeshShape* DrawResources::Mesh(MeshId id) const { return id != 0 && id <= meshes.size() ? meshes[id - 1].shape.get() : nullptr; }

Bounds DrawResources::MeshBounds(MeshId id) const { return id != 0 && id <= meshes.size() ? meshes[id - 1].bounds : Bounds{}; }

TextureId DrawResources::AddTexture(TextureSource source) {
  textures.emplace_back();
  ChangeTexture(textures.size(), std::move(source));
  return textures.size();
}

void DrawResources::ChangeTexture(TextureId id, TextureSource source) {
  if (id == 0) return;
  ++version;
  textures.at(id - 1) = {std::make_unique<TextureSource>(std::move(source)), version, version};
}

void DrawResources::TouchTexture(TextureId id) {
  if (id != 0) textures.at(id - 1).pixelsVersion = ++version;
}

void DrawResources::RemoveTexture(TextureId id) {
  if (id == 0) return;
  ++version;
  textures.at(id - 1) = {nullptr, version, version};
}

const TextureSource* DrawResources::Texture(TextureId id) const {
  return id != 0 && id <= textures.size() ? textures[id - 1].source.get() : nullptr;
}

}  // namespace Engine
