/*
 * Builds an override controller from a stored base and a list of clip replacements, and keeps the
 * owner of each one it has built.
 */
#include "game/battle/models/SerializableAnimatorOverrideController.h"

namespace Radez::QV::Animations {

REGISTER(SerializableAnimatorOverrideController)

Ref<Engine::AnimatorOverrideController> SerializableAnimatorOverrideController::ToRuntimeAnimatorController() const {
  // A controller that its user has destroyed leaves an empty reference. Its keeper is dropped
  // here, so the list does not grow with every call.
  std::erase_if(made, [](const Made& each) { return !each.Controller; });
  auto keeper = std::make_unique<Engine::AssetSet>();
  const Ref<Engine::AnimatorOverrideController> controller = keeper->Add(std::make_unique<Engine::AnimatorOverrideController>());
  made.push_back({controller, std::move(keeper)});
  // The base comes first, since the pairs name the clips to be replaced in it.
  controller->SetBase(originalAnimator);
  for (const ClipPair& pair : clipPairs) controller->Replace(pair.OriginalClip, pair.OverrideClip);
  return controller;
}

Ref<Engine::AnimatorOverrideController> SerializableAnimatorOverrideController::Get(const AssetManagements::AssetReferenceData& bundle) {
  const auto stored = bundle.GetObjects<SerializableAnimatorOverrideController>();
  if (stored.empty()) throw std::invalid_argument("the bundle holds no override controller");
  return stored.front()->ToRuntimeAnimatorController();
}

}  // namespace Radez::QV::Animations
