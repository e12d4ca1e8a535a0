#pragma once
#include "engine/render/Renderer.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Rendering {

// The renderers of a model, named by its template.
class RendererHolder : public Engine::Component {
  FIELDS(RendererHolder, (std::vector<Ref<Engine::Renderer>>, renderers))

public:
  const std::vector<Ref<Engine::Renderer>>& Renderers() const { return renderers; }
  void SetEnableAll(bool isEnabled) { SetEnable(renderers, isEnabled); }
  void SetLayerAll(int layer) { SetLayer(renderers, layer); }
  bool IsEnable() const;  // one of them is

  static void SetEnable(const std::vector<Ref<Engine::Renderer>>& renderers, bool isEnabled);
  static void SetLayer(const std::vector<Ref<Engine::Renderer>>& renderers, int layer);
};

}  // namespace Radez::QV::Rendering
