/*
 * Each OnUpdate here does its work at once and returns Success, so Gambit::Update also ends the
 * task in the same tick. IsValid is asked before the filter and the condition run; a task that
 * refuses there leaves the shared target set as it was, and the next gambit may try.
 */
#include "game/world/ai/ActionTasks.h"

#include "engine/data/Log.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorActions.h"
#include "game/battle/skills/ActorSkill.h"
#include "game/battle/status/ActorExtentions.h"
#include "game/battle/status/ActorStatusController.h"
#include "game/world/ai/AIController.h"
#include "game/world/targeting/Targeter.h"

namespace Radez::QV::AI::GambitTasks {

REGISTER(Attack)
REGISTER(SetEffect)
REGISTER(SetSuperArmor)
REGISTER(SwitchGambits)
REGISTER(Log)
REGISTER(DoNothing)

bool Attack::IsValid() {
  if (!Battle::ActorExtentions::CanAttack(Actor())) return false;
  // The enum value doubles as the slot number: ActiveSkill3 asks for the skill in slot 3.
  const Battle::ActorSkill& skills = *Actor()->Skill();
  return ignoreCoolTime || skills.CanCastActiveSkill(skills.GetSkillId(static_cast<std::int32_t>(motion)));
}

GambitTask::Status Attack::OnUpdate() {
  // The targeter gets the target before the skill starts. GetTarget may return null, which is
  // passed on too.
  if (const auto& targeter = Actor()->Targeter()) targeter->Targeting(TargetHolder().GetTarget(allowDeadTargets));
  Battle::ActorActions::OnActiveSkill(Actor(), static_cast<std::int32_t>(motion));
  return Status::Success;
}

GambitTask::Status SetEffect::OnUpdate() {
  Actor()->StatusController()->SetSkeletonEffect(effectIndex, isActive);
  return Status::Success;
}

GambitTask::Status SetSuperArmor::OnUpdate() {
  Actor()->StatusController()->SetRageSuperArmor(isSuperArmor);
  return Status::Success;
}

bool SwitchGambits::IsValid() {
  if (!canSwitchAnytime && Actor() && !Battle::ActorExtentions::CanAttack(Actor())) return false;
  // The active index is refused, or a gambit whose condition stays true would switch to its own
  // archive again and again.
  return index >= 0 && index < std::ssize(AIController().Archives()) && index != AIController().ActiveArchiveIndex();
}

GambitTask::Status SwitchGambits::OnUpdate() {
  AIController().SwitchGambits(index);
  return Status::Success;
}

GambitTask::Status Log::OnUpdate() {
#ifndef NDEBUG
  Engine::Log::Info("[AI][{}][{}] {}", AIController().Name(), AIController().ActiveArchive()->Name(), text);
#endif
  return Status::Success;
}

}  // namespace Radez::QV::AI::GambitTasks
