#include "engine/render/window/card/Meshes.h"

#include "engine/render/Shapes.h"

namespace Engine::OnCard {

// Most meshes have so few vertices that half of each number is enough.
std::unique_ptr<Ogre::IndexData> MakeIndices(std::span<const std::uint32_t> indices) {
  auto data = std::make_unique<Ogre::IndexData>();
  data->indexCount = indices.size();
  const auto write = [&](Ogre::HardwareIndexBuffer::IndexType type, const auto& numbers) {
    const std::span all(numbers);
    data->indexBuffer = Ogre::HardwareBufferManager::getSingleton().createIndexBuffer(type, all.size(), Ogre::HBU_GPU_ONLY);
    data->indexBuffer->writeData(0, all.size_bytes(), all.data());
  };
  if (indices.empty() || std::ranges::max(indices) > std::numeric_limits<std::uint16_t>::max())
    write(Ogre::HardwareIndexBuffer::IT_32BIT, indices);
  else
    write(Ogre::HardwareIndexBuffer::IT_16BIT, std::vector<std::uint16_t>(indices.begin(), indices.end()));
  return data;
}

namespace {

Mesh MakeMesh(const MeshShape& shape) {
  Mesh mesh;
  if (shape.vertices.empty() || shape.triangles.empty()) return mesh;
  mesh.vertices = std::make_unique<Ogre::VertexData>();
  Ogre::VertexDeclaration& layout = *mesh.vertices->vertexDeclaration;
  layout.addElement(0, offsetof(MeshVertex, position), Ogre::VET_FLOAT3, Ogre::VES_POSITION);
  layout.addElement(0, offsetof(MeshVertex, normal), Ogre::VET_FLOAT3, Ogre::VES_NORMAL);
  layout.addElement(0, offsetof(MeshVertex, uv), Ogre::VET_FLOAT2, Ogre::VES_TEXTURE_COORDINATES, 0);
  layout.addElement(0, offsetof(MeshVertex, colour), Ogre::VET_UBYTE4_NORM, Ogre::VES_DIFFUSE);
  layout.addElement(0, offsetof(MeshVertex, bone), Ogre::VET_UBYTE4_NORM, Ogre::VES_BLEND_WEIGHTS);
  for (int i = 0; i < 7; ++i) layout.addElement(1, i * sizeof(vec4), Ogre::VET_FLOAT4, Ogre::VES_TEXTURE_COORDINATES, i + 1);
  static_assert(sizeof(DrawList::Instance) == 7 * sizeof(vec4));

  const Ogre::HardwareVertexBufferSharedPtr buffer =
      Ogre::HardwareBufferManager::getSingleton().createVertexBuffer(sizeof(MeshVertex), shape.vertices.size(), Ogre::HBU_GPU_ONLY);
  buffer->writeData(0, shape.vertices.size() * sizeof(MeshVertex), shape.vertices.data());
  mesh.vertices->vertexBufferBinding->setBinding(0, buffer);
  mesh.vertices->vertexCount = shape.vertices.size();
  mesh.triangles = MakeIndices(shape.triangles);
  return mesh;
}

std::size_t BytesOf(const Mesh& mesh) {
  return mesh.vertices ? mesh.vertices->vertexCount * sizeof(MeshVertex) + mesh.triangles->indexBuffer->getSizeInBytes() : 0;
}

}  // namespace

Mesh* Meshes::Find(const DrawResources& resources, MeshId id, int level, std::uint64_t frame) {
  const DrawResources::MeshEntry* entry = resources.FindMesh(id);
  if (!entry) return nullptr;
  Levels& mine = held[id];
  if (mine.version != entry->version) mine = {.version = entry->version};
  mine.stay.lastFrame = frame;
  std::optional<Mesh>& mesh = mine.levels[level];
  if (!mesh) {
    const MeshShape* shape = entry->shape.get();
    for (int i = 0; i < level && level != HullLevel; ++i) shape = shape->small.get();
    mesh = level == HullLevel ? MakeMesh(Shapes::HullOf(*shape)) : MakeMesh(*shape);
    mine.stay.bytes += BytesOf(*mesh);
    hasGrown = true;
  }
  return mesh->vertices ? &*mesh : nullptr;
}

void Quads::Fill(std::span<const Picture::Vertex> all, std::uint64_t frame) {
  if (all.empty()) return;
  if (!layout) {
    layout = std::make_unique<Ogre::VertexData>();
    Ogre::VertexDeclaration& elements = *layout->vertexDeclaration;
    elements.addElement(0, offsetof(Picture::Vertex, position), Ogre::VET_FLOAT3, Ogre::VES_POSITION);
    elements.addElement(0, offsetof(Picture::Vertex, uv), Ogre::VET_FLOAT2, Ogre::VES_TEXTURE_COORDINATES, 0);
    elements.addElement(0, offsetof(Picture::Vertex, grow), Ogre::VET_FLOAT2, Ogre::VES_TEXTURE_COORDINATES, 1);
    elements.addElement(0, offsetof(Picture::Vertex, colour), Ogre::VET_UBYTE4_NORM, Ogre::VES_DIFFUSE);
  }
  vertices = &data.Write(all, frame, *layout, FrameData::Vertices);
  vertices->vertexCount = all.size();
}

void QuadCorners::Reserve(std::size_t quads) {
  if (room >= quads) return;
  room = std::bit_ceil(quads);
  std::vector<std::uint32_t> indices;
  for (std::uint32_t i = 0; i < room; ++i)
    for (const std::uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(i * 4 + corner);
  corners = MakeIndices(indices);
}

Ogre::IndexData& QuadCorners::Of(std::uint32_t first, std::uint32_t count) {
  corners->indexStart = first * 6;
  corners->indexCount = count * 6;
  return *corners;
}

}  // namespace Engine::OnCard
