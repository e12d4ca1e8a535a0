/*
 * Looks up a text style by name and remembers the answer.
 */
#include "game/ui/MaterialPresetAccessor.h"

namespace Radez::QV::UI {

REGISTER(MaterialPresetReferenceData)
REGISTER(MaterialPresetAccessor)

Ref<Engine::TextStyle> MaterialPresetAccessor::FindPreset(std::string_view name) {
  if (const auto cached = cachedPresets.find(name); cached != cachedPresets.end()) return cached->second;
  const auto& presets = referenceData->Presets();
  const auto found = std::ranges::find(presets, name, &MaterialPresetReferenceData::Preset::name);
  // A miss is stored too, as an empty reference, so that name is not searched for again.
  return cachedPresets[std::string(name)] = found == presets.end() ? Ref<Engine::TextStyle>() : found->style;
}

}  // namespace Radez::QV::UI
