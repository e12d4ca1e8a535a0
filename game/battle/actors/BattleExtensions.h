#pragma once
// Small answers and services around battle characters. Those about motions stand in animation/AnimationName.h.
#include "engine/animation/AnimatorController.h"
#include "game/battle/actors/Fwd.h"
#include "game/battle/skills/Fwd.h"
#include "game/battle/status/Fwd.h"
#include "game/foundation/objects/Tags.h"
#include "game/world/targeting/Targeter.h"
#include "protocol/tables/Kinds.h"

namespace Radez::QV::ExtensionMethods {

// Who shoots on the move. The heavy gunner does not.
constexpr bool IsRangeJob(Protocol::JobType job) { return job == Protocol::JobType::Gunner || job == Protocol::JobType::Archer; }

std::string_view ToTag(Battle::EnemyRank rank);  // empty for one without a rank

// The level distance to the rim of a target.
float GapTo(const Engine::Transform& from, const Targeting::ITargetable& target);

// Puts the motions of a character's skills into his controller, slot by slot. A skill whose motion is missing keeps the controller's own.
void ApplyActiveSkillAnimation(Engine::AnimatorOverrideController& controller, const Battle::ActorSkill& skill,
                               const std::vector<Ref<ActorControllers::ActiveSkillAnimationPackage>>& packages);

// The actor turns to each new target, as long as he lives.
Subscription LookAt(const Observable<Events::Battle::Targeted>& targets, const Ref<Actor>& actor);
// The target gets an outline and the marker, until the finish begins or the owner goes.
Subscription ApplyHighlight(const Observable<Events::Battle::Targeted>& targets, const Ref<SceneObject>& owner,
                            const Rendering::OutlineParameter& outline, const Ref<Targeting::TargetChaseEffectController>& marker);

}  // namespace Radez::QV::ExtensionMethods
