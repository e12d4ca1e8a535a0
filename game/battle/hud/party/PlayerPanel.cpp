/*
 * Shows the face, element and hit points of the hero who is out, and counts the coins and
 * treasures picked up. Spawning and member changes go through ApplyActorStatus, which swaps the
 * status and then redraws everything that hangs on it. Subscriptions to that status live in
 * statusModifiedStream, which is emptied before each new hero, when the party is wiped and before
 * a refill.
 */
#include "game/battle/hud/party/PlayerPanel.h"

#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/hud/HudTuning.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/runtime/Party.h"
#include "game/battle/status/ActorStatus.h"
#include "game/foundation/events/Battle.h"
#include "game/ui/icons/SpritePackages.h"

namespace Radez::QV::Battle::UI {

REGISTER(PlayerHitPointUI)
REGISTER(PlayerUIController)

void PlayerHitPointUI::Set(float value) {
  // Compares with the value last asked for, not with what a running tween shows.
  const bool isRecovery = value > std::exchange(cachedValue, value);
  // On a rise from 0.4 to 0.7 with the red bar at 0.4, red waits until green has arrived and then
  // jumps. If red still lags at 0.9, it runs down to 0.7 at once.
  const Engine::Tween front = green->Set(value);
  // No red must show ahead of a recovery.
  if (isRecovery && red->Target()->Value() < value)
    front.OnComplete([this, value] { red->SetImmediate(value); });
  else
    red->Set(value);
}

void PlayerHitPointUI::SetImmediate(float value) {
  green->SetImmediate(value);
  red->SetImmediate(value);
  // The next Set must judge gain or loss from this level.
  cachedValue = value;
}

void PlayerUIController::OnCreated() {
  for (QV::UI::SwingableNumberText* number : {&coinNumber, &treasureNumber}) number->RegisterValueChangeSE("SE_0018");
  Postman::SceneBroker()
      .Receive<Events::Battle::AcquireItems>()
      .Subscribe([this](const auto& items) { Acquire(items.Gold(), items.TreasureDisplayTypes().size()); })
      .AddTo(this);
  Moments::PlayerSpawned().Subscribe([this](const Ref<Actor>& player) { Setup(player); }).AddTo(this);
}

void PlayerUIController::Setup(const Ref<Actor>& player) {
  ApplyActorStatus(*Environment::Instance().PartyOf(player)->ActiveMember());
  player->Receive<Events::Battle::MemberChanged>()
      .Subscribe([this](const auto& change) { ApplyActorStatus(*change.Party()->ActiveMember()); })
      .AddTo(this);
  Moments::PartyWiped().Subscribe([this] { statusModifiedStream.Clear(); }).AddTo(this);
  Moments::Continued().Subscribe([this] { OnContinued(); }).AddTo(this);
  Moments::Finish().Subscribe([this] { elementMatchEffect.Hide(); }).AddTo(this);
}

void PlayerUIController::ApplyActorStatus(const PartyMember& member) {
  // The status comes first, since the calls below read it.
  status = member.Status();
  ReceiveStatusModfiedEvent();
  // A change of hero is no loss or recovery, so the bars jump.
  hitPointUI->SetImmediate(status->HPRate());
  ShowFace(icon->Icon(), member);
  ShowElement(*elementIcon, QV::UI::SpritePackageHash::MarkElements, *status);
  CreateElementMatchEffect();
}

void PlayerUIController::ReceiveStatusModfiedEvent() {
  // Drops the former hero's reports, which would otherwise write into this panel.
  statusModifiedStream.Clear();
  Moments::HitPoints(*status)
      .Subscribe([this] {
        hitPointUI->Set(status->HPRate());
        Write(*hitPointText, std::to_string(status->RemainHP()));
      })
      .AddTo(statusModifiedStream);
}

void PlayerUIController::CreateElementMatchEffect() {
  elementMatchEffect.Show(*status, elementMatchEffectParent, BattleAdjusters::Instance()->PlayerUIAdjuster->ElementMatchEffectScale);
}

void PlayerUIController::OnContinued() {
  // Reports would compete with the refill for the bar and the text, so they resume only when it
  // completes.
  statusModifiedStream.Clear();
  Refill([this](float rate) {
    // The fraction is cut off: 1001 hit points at a rate of 0.5 read 500.
    Write(*hitPointText, std::to_string(static_cast<std::int32_t>(static_cast<float>(status->HP()) * rate)));
    hitPointUI->SetImmediate(rate);
  })
      .OnComplete([this] {
        ReceiveStatusModfiedEvent();
        CreateElementMatchEffect();
      })
      .BoundTo(statusModifiedStream);
}

void PlayerUIController::Acquire(std::int32_t gold, std::size_t treasures) {
  if (gold > 0) {
    // A shower of coins is heard once.
    constexpr double pause = 1;
    const double now = Engine::Clock::RealTime();
    // The pause counts from the last coins, not from the last sound: coins at 0, 0.8 and 1.6
    // seconds sound once. Pickups without gold leave the time alone.
    const bool isFirst = now - std::exchange(coinsCameAt, now) > pause;
    coinNumber.ExecuteTween(currentCoinAmount += gold, {.isPlaySE = isFirst});
  }
  // The tween is given the new total, not the gain. Unlike coins, every pickup of treasure asks
  // for the sound.
  if (treasures > 0) treasureNumber.ExecuteTween(currentTreasureAmount += static_cast<std::int64_t>(treasures), {.isPlaySE = true});
}

}  // namespace Radez::QV::Battle::UI
