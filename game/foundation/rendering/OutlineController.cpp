/*
 * Changes outline colour and width on a set of renderers and can put back what each had at Setup.
 * Setup has to come first, because it supplies the block that the other calls write into.
 */
#include "game/foundation/rendering/OutlineController.h"

namespace Radez::QV::Rendering {

using Engine::Renderer;
namespace ShaderProperty = Engine::ShaderProperty;

void OutlineController::Setup(const std::vector<Ref<Renderer>>& renderers, std::shared_ptr<Engine::PropertyBlock> newBlock) {
  block = std::move(newBlock);
  parameters.clear();
  for (const Ref<Renderer>& renderer : renderers) {
    renderer->GetPropertyBlock(*block);
    parameters.push_back({renderer, {block->GetColor(ShaderProperty::OutlineColor), block->GetFloat(ShaderProperty::OutlineSlider)}});
  }
}

void OutlineController::Apply(const OutlineParameter& outline) {
  for (const Parameter& parameter : parameters) Apply(parameter, outline);
}

void OutlineController::ToDefault() {
  for (const Parameter& parameter : parameters) Apply(parameter, parameter.defaultParameter);
}

void OutlineController::Apply(const Parameter& parameter, const OutlineParameter& outline) {
  // Just these two values change, so whatever else the shared block holds goes to the renderer
  // with them.
  block->SetColor(ShaderProperty::OutlineColor, outline.Color);
  block->SetFloat(ShaderProperty::OutlineSlider, outline.Slider);
  // The renderer may have gone since Setup.
  if (parameter.renderer) parameter.renderer->SetPropertyBlock(*block);
}

}  // namespace Radez::QV::Rendering
