/*
 * Functions without state of their own, in two kinds. Some answer or act at once from what they
 * are given: a tag, a distance, a controller's clips. The others hang a reaction on a stream of
 * target changes and tie the subscription to an actor or owner, so that it ends with him.
 */
#include "game/battle/actors/BattleExtensions.h"

#include "engine/data/Log.h"
#include "engine/data/Text.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/animation/CharacterAnimation.h"
#include "game/battle/motion/ActorLocomotion.h"
#include "game/battle/skills/ActiveSkill.h"
#include "game/battle/skills/ActorSkill.h"
#include "game/battle/skills/CharacterSpec.h"
#include "game/world/targeting/TargetChaseEffect.h"

namespace Radez::QV::ExtensionMethods {

using Events::Battle::Targeted;

std::string_view ToTag(Battle::EnemyRank rank) {
  switch (rank) {
    case Battle::EnemyRank::MinionBroken: return Tags::ActorEnemyMinionBroken;
    case Battle::EnemyRank::Minion: return Tags::ActorEnemyMinion;
    case Battle::EnemyRank::Key: return Tags::ActorEnemyKey;
    case Battle::EnemyRank::Boss: return Tags::ActorEnemyBoss;
    default: return "";
  }
}

// Height is ignored. A target 3 and 4 away on the plane with radius 1.5 gives 5 - 1.5 = 3.5;
// standing inside the rim gives 0, not a negative gap. Without a Target() the distance runs to its
// centre.
float GapTo(const Engine::Transform& from, const Targeting::ITargetable& target) {
  const vec3 way = target.Transform()->Position() - from.Position();
  return std::max(std::hypot(way.x, way.z) - (target.Target() ? target.Target()->Radius() : 0), 0.0f);
}

void ApplyActiveSkillAnimation(Engine::AnimatorOverrideController& controller, const Battle::ActorSkill& skill,
                               const std::vector<Ref<ActorControllers::ActiveSkillAnimationPackage>>& packages) {
  int slot = 0;
  for (const Battle::ActiveSkillPtr& active : skill.ActiveSkills()) {
    // Counted before the empty check, so that a slot keeps its number: with the second of three
    // skills missing, the clips of slots 1 and 3 are replaced and slot 2 is left as it is.
    ++slot;
    if (!active) continue;
    const auto package = std::ranges::find_if(packages, [&](const auto& each) { return each && each->MotionId == active->MotionId; });
    if (package == packages.end()) {
      Engine::Log::Warn("The skill {0} has the motion {1}, which was not loaded", active->SkillId, active->MotionId);
      continue;
    }
    controller.Replace(Engine::Format(ActiveSkillStartClipFormat, slot), (*package)->Start);
    controller.Replace(Engine::Format(ActiveSkillLoopClipFormat, slot), (*package)->Loop);
    controller.Replace(Engine::Format(ActiveSkillEndClipFormat, slot), (*package)->End);
  }
}

// The actor turns once for each message and does not follow a target that moves afterwards. A
// message without a current target leaves his heading alone.
Subscription LookAt(const Observable<Targeted>& targets, const Ref<Actor>& actor) {
  return targets.Where([actor](const Targeted& targeted) { return actor->IsActiveAndEnabled() && targeted.CurrentTarget(); })
      .Subscribe([actor](const Targeted& targeted) {
        actor->ActorLocomotion()->RotateDirection(targeted.CurrentTarget()->Transform()->Position() - actor->Transform()->Position());
      })
      .AddTo(actor);
}

Subscription ApplyHighlight(const Observable<Targeted>& targets, const Ref<SceneObject>& owner, const Rendering::OutlineParameter& outline,
                            const Ref<Targeting::TargetChaseEffectController>& marker) {
  // Whichever of the two phases is announced first ends the highlighting.
  return targets.TakeUntil(Postman::SceneBroker().Receive<Events::Battle::StartBattleFinishPhaseA>())
      .TakeUntil(Postman::SceneBroker().Receive<Events::Battle::CompleteBattleFinishPhaseA>())
      .Subscribe([outline, marker](const Targeted& targeted) {
        const Ref<Targeting::ITargetable>&last = targeted.LastTarget(), &current = targeted.CurrentTarget();
        // The old outline is taken off before the new one is put on; the other way round, a target
        // that is both last and current would end up without one.
        if (last && last->Target()) last->Target()->OutlineController().ToDefault();
        if (current && current->Target()) current->Target()->OutlineController().Apply(outline);
        // The marker is optional, and the outlines above work without it. It hangs on the target's
        // owner, not on the target point.
        if (!marker) return;
        if (current)
          marker->Attach(targeted.CurrentOwner());
        else
          marker->Detach();
      })
      .AddTo(owner);
}

}  // namespace Radez::QV::ExtensionMethods
