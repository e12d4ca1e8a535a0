#pragma once
#include "engine/render/Picture.h"

namespace Engine {

// The quads of one graphic, in the space of its rectangle and in its colours. They are kept until the graphic changes.
class CanvasMesh {
public:
  struct Run {
    TextureId Texture;
    Picture::Blend Blend;
    std::uint32_t Quads;
  };

  // Room for more quads, four corners around each: bottom left, top left, top right, bottom right. Write them before the next call.
  std::span<Picture::Vertex> Add(TextureId texture, std::size_t quads, Picture::Blend blend = Picture::Blend::Mix);
  std::span<Picture::Vertex> AddQuad(TextureId texture, const Rect& place, const Rect& uv, PackedColour colour);
  void Clear();

  const std::vector<Picture::Vertex>& Vertices() const { return vertices; }
  const std::vector<Run>& Runs() const { return runs; }
  Rect Bounds() const;

private:
  std::vector<Picture::Vertex> vertices;
  std::vector<Run> runs;
};

}  // namespace Engine
