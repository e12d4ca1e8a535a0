#pragma once
// Draws pictures, camera by camera.
#include "engine/render/window/CanvasRuns.h"
#include "engine/render/window/Card.h"

namespace Engine {

class Painter {
public:
  explicit Painter(Card& card) : card(card) {}
  void Paint(const Picture& picture);

private:
  TextureId FindDetour(const Picture& picture) const;
  void DrawView(const Picture& picture, std::uint16_t number);
  void DrawRuns(std::span<const DrawList::Run> runs);
  void DrawCanvas(const Picture& picture, std::uint16_t number);
  void MakeQuads(const Picture& picture);
  void MakeSky(const Picture::View& view);
  void DrawShadows(std::uint32_t layers);

  Card& card;
  TextureId detour = 0;
  DrawList list;
  CanvasRuns canvas;
  std::vector<Picture::Vertex> quads;      // one that fills the viewport, then the shadows, then the skies
  std::vector<std::uint8_t> shadowLayers;  // of each
  std::vector<std::uint32_t> skies;        // the first quad of each view's
};

}  // namespace Engine
