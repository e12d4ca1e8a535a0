/*
 * Indexes a model's objects by the id of their name, once, and answers bone lookups from that map.
 */
#include "game/battle/models/CharacterSkeleton.h"

#include "engine/data/content/Wiring.h"

namespace Radez::QV::Battle {

REGISTER(CharacterSkeleton)

void CharacterSkeleton::OnCreated() { GatherBones(); }

Ref<Engine::Transform> CharacterSkeleton::GetBoneTransform(std::int32_t id) {
  GatherBones();  // a model that has never been active has not been created
  const auto found = referencedBones.find(id);
  return found == referencedBones.end() ? nullptr : found->second;
}

void CharacterSkeleton::GatherBones() {
  if (!referencedBones.empty()) return;
  // Returning false accepts no object, so the search goes on through the model. It goes from near
  // to far, and try_emplace keeps the first of two equal names.
  Engine::FindNearest(*Host(), [this](SceneObject& object) {
    referencedBones.try_emplace(Engine::NameId(object.Name()), object.Transform());
    return false;
  });
}

}  // namespace Radez::QV::Battle
