/*
 * Holds what plates over heroes and enemies share: whom they follow, the transform they float at,
 * and a countdown that a hit restarts. Follow has to run before FindHead, because a model without
 * a head bone makes FindHead fall back on the followed actor's own transform.
 */
#include "game/battle/hud/plates/CharacterPlate.h"

#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/models/CharacterModel.h"
#include "game/battle/models/CharacterSkeleton.h"
#include "game/foundation/time/VirtualTimeScaleScheduler.h"

namespace Radez::QV::Battle::UI {

void CharacterPlate::Countdown::Tick() { left -= TimeManagements::VirtualTimeScaleSchedulers::Root().DeltaTime(); }

void CharacterPlate::Follow(const Ref<Actor>& subject, float visibleOnDamageDuration) {
  actor = subject;
  // A plate from the pool may still have time left over from its last use.
  afterDamage = {};
  actor->Receive<Events::Battle::DamageNotifier>()
      .Subscribe([this, visibleOnDamageDuration] { afterDamage.Start(visibleOnDamageDuration); })
      .AddTo(use);
}

void CharacterPlate::FindHead(const Ref<CharacterModel>& model) {
  head = model && model->CharacterSkeleton() ? model->CharacterSkeleton()->GetBoneTransform(Bones::Top) : nullptr;
  if (!head) head = actor->Transform();
}

float CharacterPlate::SqrDistanceTo(const Ref<Actor>& other) const {
  const vec3 between = other->Transform()->Position() - actor->Transform()->Position();
  return glm::dot(between, between);
}

}  // namespace Radez::QV::Battle::UI
