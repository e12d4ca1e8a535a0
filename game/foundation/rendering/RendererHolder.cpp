/*
 * Switches a model's renderers on and off, moves them to a layer, and tells whether one is
 * enabled.
 */
#include "game/foundation/rendering/RendererHolder.h"

namespace Radez::QV::Rendering {

REGISTER(RendererHolder)

bool RendererHolder::IsEnable() const {
  // Entries that are gone are passed over, and an empty list counts as not enabled.
  return std::ranges::any_of(renderers, [](const Ref<Engine::Renderer>& renderer) { return renderer && renderer->Enabled(); });
}

void RendererHolder::SetEnable(const std::vector<Ref<Engine::Renderer>>& renderers, bool isEnabled) {
  for (const Ref<Engine::Renderer>& renderer : renderers) renderer->SetEnabled(isEnabled);
}

void RendererHolder::SetLayer(const std::vector<Ref<Engine::Renderer>>& renderers, int layer) {
  for (const Ref<Engine::Renderer>& renderer : renderers) renderer->Host()->SetLayer(layer);
}

}  // namespace Radez::QV::Rendering
