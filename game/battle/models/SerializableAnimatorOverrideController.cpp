#include "game/battle/models/SerializableAnimatorOverrideController.h"

namespace Radez::QV::Animations {

REGISTER(SerializableAnimatorOverrideController)

Ref<Engine::AnimatorOverrideController> SerializableAnimatorOverrideController::ToRuntimeAnimatorController() const {
  const Ref<Engine::AnimatorOverrideController> controller = made.Add(std::make_unique<Engine::AnimatorOverrideController>());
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
