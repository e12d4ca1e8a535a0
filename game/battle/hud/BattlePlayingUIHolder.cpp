/*
 * Gives other code one way to reach the HUD's root, shakes it on damage and locks its buttons. A
 * single shake tween is built paused once the battle's adjusters are loaded, and each damage
 * message to a spawned player's hero restarts it. The buttons are not stored but searched for
 * among the children at each call, so SetInteractableAll reaches those that it finds at that
 * moment.
 */
#include "game/battle/hud/BattlePlayingUIHolder.h"

#include "engine/tween/TransformTweens.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/hud/HudTuning.h"
#include "game/battle/hud/party/ActiveSkillButtons.h"
#include "game/battle/hud/party/MemberChangeButtons.h"
#include "game/battle/hud/widgets/Widgets.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/foundation/objects/SceneSingle.h"

namespace Radez::QV {

REGISTER(BattlePlayingUIHolder)

Ref<BattlePlayingUIHolder> BattlePlayingUIHolder::Instance() { return SceneSingle<BattlePlayingUIHolder>(); }

void BattlePlayingUIHolder::OnCreated() {
  SceneSingle<BattlePlayingUIHolder>() = this;
  Battle::BattleAdjusters::WhenLoaded().Subscribe([this] { MakeShake(); }).AddTo(this);
  // SelectMany joins the damage messages of each hero who spawns to those of the earlier ones, so
  // a hero who comes later shakes the HUD too.
  Battle::UI::Moments::PlayerSpawned()
      .SelectMany([](const Ref<Actor>& player) { return player->Receive<Events::Battle::DamageNotifier>(); })
      .Subscribe([this] { shakeTweener.Restart(); })
      .AddTo(this);
}

// One for all hits: shakes that overlapped would leave the HUD beside its place.
void BattlePlayingUIHolder::MakeShake() {
  const Battle::Adjusters::BattleUIShakeAdjuster& shake = *Battle::BattleAdjusters::Instance()->BattleUIShakeAdjuster;
  // Keep lets the tween outlive its end so that Restart can play it again, and Pause stops it from
  // shaking the HUD as soon as it is made.
  shakeTweener = Engine::ShakePosition(onDamageShakeRoot, {.Duration = shake.Duration,
                                                           .Strength = {shake.Strength, shake.Strength, 0},
                                                           .Vibrato = shake.Vibrato,
                                                           .Randomness = shake.Randomness,
                                                           .IsSnapping = shake.Snapping})
                     .Keep()
                     .Pause();
}

std::vector<Ref<Battle::UI::ActiveSkillButtonController>> BattlePlayingUIHolder::ActiveSkillButtons() const {
  return GetComponentsInChildren<Battle::UI::ActiveSkillButtonController>();
}

std::vector<Ref<Battle::UI::MemberChangeButtonController>> BattlePlayingUIHolder::MemberChangeButtonControllers() const {
  return GetComponentsInChildren<Battle::UI::MemberChangeButtonController>();
}

Ref<Battle::UI::PauseButtonController> BattlePlayingUIHolder::PauseButtonController() const {
  // Unlike the two searches above, this one asks for inactive objects as well, so the pause button
  // is found while it is switched off.
  return GetComponentInChildren<Battle::UI::PauseButtonController>(Engine::IncludeInactive);
}

void BattlePlayingUIHolder::SetInteractableAll(bool isInteractable) const {
  for (const auto& button : ActiveSkillButtons()) button->SetInteractable(isInteractable);
  for (const auto& button : MemberChangeButtonControllers()) button->SetInteractable(isInteractable);
  // The loops pass over an empty list, but a pause button must exist below this object: its Ref is
  // used unchecked.
  PauseButtonController()->SetInteractable(isInteractable);
}

}  // namespace Radez::QV
