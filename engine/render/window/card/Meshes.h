#pragma once
// What the card holds of meshes, and of vertices that are new in every frame.
#include <Ogre.h>

#include "engine/render/window/DrawList.h"

namespace Engine::OnCard {

// Of what the card may let go, since it can be made again.
struct Stay {
  std::size_t bytes = 0;
  std::uint64_t lastFrame = 0;  // that showed it
};

// Data that is new in every frame, each with the layout in which programs read it. The card may still be reading that of the last two.
// A layout keeps its buffer: after a few changes, a driver without a graphics card would compile its programs anew.
class FrameData {
public:
  // Gives a layout like that one, in which the buffer of that number is new.
  template <class T>
  Ogre::VertexData& Write(std::span<const T> data, std::uint64_t frame, const Ogre::VertexData& like, unsigned short number) {
    auto part = std::ranges::find_if(parts, [frame](const Part& each) { return each.lastFrame + 3 <= frame; });
    if (part == parts.end()) part = parts.emplace(part);
    if (part->room < data.size()) {
      part->room = std::bit_ceil(std::max<std::size_t>(data.size(), 16));
      part->buffer = Ogre::HardwareBufferManager::getSingleton().createVertexBuffer(sizeof(T), part->room, Ogre::HBU_CPU_TO_GPU);
      part->layout.reset(like.clone(false));
      part->layout->vertexBufferBinding->setBinding(number, part->buffer);
      if (number == Instances) {
        part->buffer->setIsInstanceData(true);
        part->buffer->setInstanceDataStepRate(1);
      }
    }
    std::memcpy(part->buffer->lock(0, data.size_bytes(), Ogre::HardwareBuffer::HBL_NO_OVERWRITE), data.data(), data.size_bytes());
    part->buffer->unlock();
    part->lastFrame = frame;
    return *part->layout;
  }

  static constexpr unsigned short Vertices = 0, Instances = 1;

private:
  struct Part {
    std::unique_ptr<Ogre::VertexData> layout;
    Ogre::HardwareVertexBufferSharedPtr buffer;
    std::size_t room = 0;
    std::uint64_t lastFrame = 0;  // that showed it
  };
  std::vector<Part> parts;
};

struct Mesh {
  std::unique_ptr<Ogre::VertexData> vertices;
  std::unique_ptr<Ogre::IndexData> triangles;
  FrameData instances;
};

std::unique_ptr<Ogre::IndexData> MakeIndices(std::span<const std::uint32_t> indices);

class Meshes {
public:
  // The place among a mesh's levels of what draws its outline.
  static constexpr int HullLevel = 4;

  // Made when it is first drawn. None when it is gone, or has nothing to draw.
  Mesh* Find(const DrawResources& resources, MeshId id, int level, std::uint64_t frame);

  // A mesh with its stand-ins and its hull.
  struct Levels {
    std::uint32_t version = 0;
    std::array<std::optional<Mesh>, HullLevel + 1> levels;
    Stay stay;
  };
  std::unordered_map<MeshId, Levels> held;
  bool hasGrown = false;  // since somebody asked
};

// The quads of one kind in a frame: four vertices each.
class Quads {
public:
  void Fill(std::span<const Picture::Vertex> vertices, std::uint64_t frame);
  Ogre::VertexData* Vertices() const { return vertices; }

private:
  std::unique_ptr<Ogre::VertexData> layout;
  FrameData data;
  Ogre::VertexData* vertices = nullptr;  // of the frame
};

// The corners of so many quads, as triangles.
class QuadCorners {
public:
  void Reserve(std::size_t quads);
  Ogre::IndexData& Of(std::uint32_t first, std::uint32_t count);

private:
  std::unique_ptr<Ogre::IndexData> corners;
  std::size_t room = 0;
};

}  // namespace Engine::OnCard
