#pragma once
#include "game/battle/display/Fwd.h"
#include "game/foundation/EngineNames.h"
#include "game/ui/icons/IconElementEffect.h"

namespace Radez::QV::UI {

// The lights of the elements: below a hero's feet, about him while he shares his element with another member, and on his icon. It stands
// in the scene that is never left, and serves all icons from there.
class ElementEffectPackage : public Engine::Component {
public:
  enum class EffectType : std::int32_t { Ground, Bonus };
  struct IconElementEffects {
    FIELDS(IconElementEffects, (Ref<SceneObject>, StartObject), (Ref<SceneObject>, LoopObject), (Ref<SceneObject>, BackObject))
  };
  struct ElementEffects {
    FIELDS(ElementEffects, (std::uint8_t, ElementType), (Ref<SceneObject>, GroundObject), (Ref<SceneObject>, BonusObject),
           (IconElementEffects, IconEffects), (Colour, TextColour, Colour::White))
  };
  FIELDS(ElementEffectPackage, (std::vector<ElementEffects>, elements))

  static Ref<ElementEffectPackage> Instance();
  void OnCreated() override;

  // Puts both lights on a model, as its add-ons.
  void Attach(Mannequin::Mannequin& model, std::uint8_t elementType, bool isBonusActive) const;
  static std::string GetEffectKey(EffectType type) { return type == EffectType::Ground ? "Ground" : "Bonus"; }  // of the add-on

  Colour TextColourOf(std::uint8_t elementType) const;  // one that is read on the night's violet

  // None for an element without any.
  Ref<SceneObject> Find(std::uint8_t elementType, EffectType type) const;
  std::optional<Icons::IconElementEffect::Effects> FindIconEffects(std::uint8_t elementType) const;

private:
  const ElementEffects* EntryOf(std::uint8_t elementType) const;
};

}  // namespace Radez::QV::UI
