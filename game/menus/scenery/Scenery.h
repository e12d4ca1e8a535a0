#pragma once
// Painted land and sky for the places where the player rests. Everything follows from a seed, so a scene looks the same on each visit.
#include "engine/ui/Graphic.h"
#include "engine/ui/Texture.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

// A ridge of hills in the colour of the graphic, which fades into another one towards the foot, with firs and lit houses on it.
class Hills : public Engine::Graphic {
  FIELDS(Hills, (int, seed, 1), (float, waveHeight, 60), (float, waveLength, 420), (Colour, footColor, Colour::Black), (int, firs),
         (float, firHeight, 46), (int, houses), (float, houseSize, 40), (Colour, lightColor, 1.0f, 0.82f, 0.48f))

protected:
  void BuildMesh(Engine::CanvasMesh& mesh) override;

private:
  float HeightAt(float x) const;
};

// Stars, more of them towards the top.
class Stars : public Engine::Graphic {
  FIELDS(Stars, (int, seed, 1), (int, count, 120), (float, smallest, 1.5f), (float, largest, 4))

protected:
  void BuildMesh(Engine::CanvasMesh& mesh) override;
};

}  // namespace Radez::QV::UI
