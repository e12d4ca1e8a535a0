#pragma once
// Draws pictures, camera by camera.
#include "engine/render/CanvasRuns.h"
#include "engine/render/Card.h"

namespace Engine {

class Painter {
public:
  explicit Painter(Card& card) : card(card) {}
  void Paint(const Picture& picture);

private:
  void DrawView(const Picture& picture, std::uint16_t number);
  void DrawRuns(std::span<const DrawList::Run> runs);
  void DrawCanvas(const Picture& picture, std::uint16_t number);
  void MakeQuads(const Picture& picture);
  void DrawShadows(std::uint32_t layers);

  Card& card;
  DrawList list;
  CanvasRuns canvas;
  std::vector<Picture::Vertex> quads;      // one that fills the viewport, then the shadows
  std::vector<std::uint8_t> shadowLayers;  // of each
};

}  // namespace Engine
