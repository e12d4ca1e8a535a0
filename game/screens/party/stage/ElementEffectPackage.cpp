/*
 * Looks up the objects and text colour set up for each element, and hands them to models and
 * icons. On creation it makes itself the scene's single instance and gives the icons a finder, so
 * they reach it without holding a reference. Every lookup goes through EntryOf, and an element
 * that is not in the list yields an empty object, no icon effects or white text.
 */
#include "game/screens/party/stage/ElementEffectPackage.h"

#include "game/battle/display/Mannequin.h"
#include "game/foundation/objects/SceneSingle.h"

namespace Radez::QV::UI {

using Icons::IconElementEffect;

REGISTER(ElementEffectPackage)

Ref<ElementEffectPackage> ElementEffectPackage::Instance() { return SceneSingle<ElementEffectPackage>(); }

void ElementEffectPackage::OnCreated() {
  SceneSingle<ElementEffectPackage>() = this;
  // The finder captures nothing and asks for the instance at each call, so an icon gets no effects
  // when there is none.
  IconElementEffect::SetFinder(
      [](std::uint8_t elementType) { return Instance() ? Instance()->FindIconEffects(elementType) : std::nullopt; });
}

void ElementEffectPackage::Attach(Mannequin::Mannequin& model, std::uint8_t elementType, bool isBonusActive) const {
  for (const EffectType type : {EffectType::Ground, EffectType::Bonus})
    if (const Ref<SceneObject> effect = Find(elementType, type)) model.CreateAddonObject(GetEffectKey(type), effect);
  model.SetAddonObjectEnable(GetEffectKey(EffectType::Bonus), isBonusActive);
}

// The first entry wins if an element is listed twice. The pointer leads into the list, so it must
// not be kept across a change of it.
const ElementEffectPackage::ElementEffects* ElementEffectPackage::EntryOf(std::uint8_t elementType) const {
  const auto found = std::ranges::find(elements, elementType, &ElementEffects::ElementType);
  return found == elements.end() ? nullptr : &*found;
}

Colour ElementEffectPackage::TextColourOf(std::uint8_t elementType) const {
  const ElementEffects* entry = EntryOf(elementType);
  return entry ? entry->TextColour : Colour::White;
}

Ref<SceneObject> ElementEffectPackage::Find(std::uint8_t elementType, EffectType type) const {
  const ElementEffects* entry = EntryOf(elementType);
  if (!entry) return {};
  return type == EffectType::Ground ? entry->GroundObject : entry->BonusObject;
}

std::optional<IconElementEffect::Effects> ElementEffectPackage::FindIconEffects(std::uint8_t elementType) const {
  const ElementEffects* entry = EntryOf(elementType);
  if (!entry) return {};
  return IconElementEffect::Effects{entry->IconEffects.StartObject, entry->IconEffects.LoopObject, entry->IconEffects.BackObject};
}

}  // namespace Radez::QV::UI
