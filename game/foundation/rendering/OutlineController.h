#pragma once
#include "engine/render/Renderer.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Rendering {

struct OutlineParameter {
  FIELDS(OutlineParameter, (Engine::Colour, Color), (float, Slider))  // the slider is the width
};

// The line around whatever the player aims at.
class OutlineController {
public:
  // The block is that of whoever else changes the looks of these renderers: each of them sets the whole of it.
  void Setup(const std::vector<Ref<Engine::Renderer>>& renderers, std::shared_ptr<Engine::PropertyBlock> block);
  void Apply(const OutlineParameter& outline);
  void ToDefault();  // each as it was when it was set up

private:
  struct Parameter {
    Ref<Engine::Renderer> renderer;
    OutlineParameter defaultParameter;
  };
  void Apply(const Parameter& parameter, const OutlineParameter& outline);

  std::vector<Parameter> parameters;
  std::shared_ptr<Engine::PropertyBlock> block;
};

}  // namespace Radez::QV::Rendering
