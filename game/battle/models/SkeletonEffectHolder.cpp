/*
 * Switches effects on a model's bones on and off by their index in the settings, with
 * `spawnedEffects` as the record of which are on.
 */
#include "game/battle/models/SkeletonEffectHolder.h"

#include "game/battle/actors/Actor.h"
#include "game/battle/effects/EffectSpawner.h"
#include "game/battle/models/CharacterSkeleton.h"

namespace Radez::QV::Battle {

REGISTER(SkeletonEffectHolder)

void SkeletonEffectHolder::SetEffectActive(const Ref<Actor>& actor, int index, bool isActive) {
  // Asking for the state that an index is already in does nothing. So Show never spawns a second
  // effect over the first, and Hide can count on an entry.
  if (index < 0 || index >= static_cast<int>(settings.size()) || isActive == spawnedEffects.contains(index)) return;
  if (isActive)
    Show(actor, index);
  else
    Hide(index);
}

void SkeletonEffectHolder::Show(const Ref<Actor>& actor, int index) {
  const Setting& setting = settings[static_cast<std::size_t>(index)];
  const Ref<Engine::Transform> bone = GetComponent<CharacterSkeleton>()->GetBoneTransform(Engine::NameId(setting.bone));
  // No entry is made, so the index still counts as off and a later call tries again.
  if (!bone || !setting.effect) return;
  const EffectRef effect = EffectSpawner::InstantiateEffect(setting.effect, bone->Position(), quat(1, 0, 0, 0), 1, actor->TimeScale());
  effect->Transform()->SetParent(bone);
  spawnedEffects[index] = effect;
}

void SkeletonEffectHolder::Hide(int index) {
  // The entry goes before the effect is tested: an effect that has vanished meanwhile does not
  // keep its index switched on.
  EffectRef effect = spawnedEffects.extract(index).mapped();
  if (!effect) return;
  effect->Transform()->SetParent(nullptr);
  EffectSpawner::Return(effect);
}

}  // namespace Radez::QV::Battle
