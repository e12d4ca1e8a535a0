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
  // So many quads, or one colour that the view is wiped with: a camera that looks down sees nothing else of most skies.
  struct Sky {
    std::uint32_t first = 0, count = 0;
    std::optional<Colour> onlyColour;
  };

  TextureId FindDetour(const Picture& picture) const;
  void DrawView(const Picture& picture, std::uint16_t number);
  void DrawRuns(std::span<const DrawList::Run> runs);
  void DrawCanvas(const Picture& picture, std::uint16_t number);
  void MakeQuads(const Picture& picture);
  Sky MakeSky(const Picture::View& view);
  void DrawShadows(std::uint32_t layers);

  Card& card;
  TextureId detour = 0;
  DrawList list;
  CanvasRuns canvas;
  std::vector<Picture::Vertex> quads;      // one that fills the viewport, then the shadows, then the skies
  std::vector<std::uint8_t> shadowLayers;  // of each
  std::vector<Sky> skies;                  // of each view
};

}  // namespace Engine
