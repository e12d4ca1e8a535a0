/*
 * Holds a small set of values by id, to be laid over what a material says. The typed setters pass
 * through one Set, which keeps a single entry for each id, and the typed getters through one Get,
 * which returns the caller's fallback where nothing matches. Renderer::MakeItem asks for the ids
 * in ShaderProperty when it fills an item.
 */
#pragma once
#include <variant>

#include "engine/core/NameId.h"
#include "engine/core/Object.h"
#include "engine/maths/Colour.h"

namespace Engine {

class Texture;

// Values that one renderer puts over those of its material. What nobody has set reads as 0, black or none.
class PropertyBlock {
public:
  void SetFloat(std::int32_t id, float value) { Set(id, value); }
  void SetColor(std::int32_t id, Colour value) { Set(id, value); }
  void SetVector(std::int32_t id, vec4 value) { Set(id, value); }
  void SetTexture(std::int32_t id, const Ref<Texture>& value) { Set(id, value); }
  float GetFloat(std::int32_t id, float fallback = 0) const { return Get(id, fallback); }
  Colour GetColor(std::int32_t id, Colour fallback = Colour::Clear) const { return Get(id, fallback); }
  vec4 GetVector(std::int32_t id, vec4 fallback = vec4(0)) const { return Get(id, fallback); }
  Ref<Texture> GetTexture(std::int32_t id) const { return Get(id, Ref<Texture>()); }
  void Clear() { values.clear(); }
  bool IsEmpty() const { return values.empty(); }

private:
  using Value = std::variant<float, Colour, vec4, Ref<Texture>>;
  // A second value for an id takes the place of the first even if its type differs: after SetFloat
  // and then SetColor on one id, only the colour remains.
  void Set(std::int32_t id, Value value) {
    for (auto& [each, old] : values)
      if (each == id) {
        old = std::move(value);
        return;
      }
    values.emplace_back(id, std::move(value));
  }
  // Types must match exactly and nothing is converted: GetFloat on an id that holds a colour
  // returns the fallback.
  template <class T>
  T Get(std::int32_t id, T fallback) const {
    for (const auto& [each, value] : values)
      if (const T* found = each == id ? std::get_if<T>(&value) : nullptr) return *found;
    return fallback;
  }
  std::vector<std::pair<std::int32_t, Value>> values;  // a handful
};

// The properties that are drawn; others are kept and ignored.
namespace ShaderProperty {
// Worked out from the names when compiling, so lookups compare numbers, not text.
inline constexpr std::int32_t Flash = NameId("_Flash"), OutlineColor = NameId("_Outline_Color"), OutlineSlider = NameId("_Outline_Slider"),
                              OutlineSwitch = NameId("_Outline_Switch"), Visibility = NameId("_Visibility"), Bend = NameId("_Y"),
                              MainTexture = NameId("_MainTex"), MainTextureArea = NameId("_MainTex_ST"), Color = NameId("_Color"),
                              BlendWeight = NameId("_BlendWeight"), PanOffset = NameId("_PanOffset"), PanSpeed = NameId("_PanSpeed");
}

}  // namespace Engine
