#pragma once
#include <unordered_map>

#include "engine/core/NameId.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Battle {

// The bones and locators that every figure has; those of the hands and the face, every hero.
struct Bones {
  static constexpr std::int32_t RightWeapon = Engine::NameId("RightWeapon"), LeftWeapon = Engine::NameId("LeftWeapon");
  static constexpr std::int32_t Spine = Engine::NameId("Spine"), Top = Engine::NameId("Efl_Top"), Shadow = Engine::NameId("Efl_Shadow");
  static constexpr std::int32_t Center = Engine::NameId("Efl_Center"), Mouth = Engine::NameId("Efl_Mouth");
};

// On the root of a model: finds its bones and locators by the id of their name.
class CharacterSkeleton : public Engine::Component {
  FIELDS(CharacterSkeleton)

public:
  void OnCreated() override;

  // None when the model has no such bone. Of two with one name, the one nearer to the root.
  Ref<Engine::Transform> GetBoneTransform(std::int32_t id);

private:
  // Once, before anything is put into the hands.
  void GatherBones();

  std::unordered_map<std::int32_t, Ref<Engine::Transform>> referencedBones;
};

}  // namespace Radez::QV::Battle
