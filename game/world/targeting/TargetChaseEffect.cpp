/*
 * Shows a marker at the current target and moves it along each late frame. Attach sizes, places
 * and shows it; Detach forgets the target and hides it, when the target is null or dead or when
 * the battle's finish begins. After that finish it stays hidden for good.
 */
#include "game/world/targeting/TargetChaseEffect.h"

#include "engine/physics/Collider.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/status/ActorStatus.h"
#include "game/foundation/events/Battle.h"

namespace Radez::QV::Targeting {
namespace {

const Battle::Adjusters::TargetChaseEffectAdjuster& CircleTuning() {
  return *Battle::BattleAdjusters::Instance()->TargetChaseEffectAdjuster;
}

}  // namespace

REGISTER(Battle::Adjusters::TargetChaseEffectAdjuster)
REGISTER(TargetChaseEffectController)

void TargetChaseEffectController::OnCreated() {
  Broker& scene = Postman::SceneBroker();
  Engine::Merge(scene.Receive<Events::Battle::StartBattleFinishPhaseA>().AsUnit(),
                scene.Receive<Events::Battle::CompleteBattleFinishPhaseA>().AsUnit())
      .First()
      .Subscribe([this] {
        // Set so that a later Attach cannot show the marker again.
        isFinished = true;
        Detach();
      })
      .AddTo(this);
  // A target may have been attached before this runs, and its marker must then stay visible.
  if (!target) Detach();
}

void TargetChaseEffectController::OnLateFrame() {
  if (ITargetableExtensions::IsNullOrDead(target)) return Detach();
  Transform()->SetPosition(target->Transform()->Position() + Offset());
}

void TargetChaseEffectController::Attach(const Ref<ITargetable>& value) {
  if (isFinished || !value || value == target) return;
  target = value;
  const Ref<Engine::Collider> collider = target->Transform()->GetComponent<Engine::Collider>();
  const vec3 extents = collider ? collider->Bounds().extents : vec3(0);
  // The wider horizontal side decides: extents of 1 and 2 with a ScaleOffset of 1.5 give 3.
  // Without a collider the size is 1.
  const float size = collider ? std::max(extents.x, extents.z) * CircleTuning().ScaleOffset : 1;
  Transform()->SetLocalScale({size, 1, size});
  Transform()->SetPosition(target->Transform()->Position() + Offset());
  Host()->SetActive(true);
}

void TargetChaseEffectController::Detach() {
  target = {};
  Host()->SetActive(false);
}

vec3 TargetChaseEffectController::Offset() const {
  // A target that is no Actor gets the default offset.
  const Ref<Actor> actor = target.As<Actor>();
  const bool flies = actor && actor->Status()->MoveType() == Battle::MoveType::Flying;
  return Engine::Axis::Up * (flies ? CircleTuning().FlyingEnemyOffset : CircleTuning().DefaultOffset);
}

}  // namespace Radez::QV::Targeting
