/*
 * Moves the tap effects to the finger and advances them by real frame time. Input messages of a
 * battle switch the following off and on again. Each frame with a finger refills a countdown, and
 * the effects advance while it is above zero.
 */
#include "game/foundation/rendering/TapEffectController.h"

#include "engine/input/Input.h"
#include "game/foundation/events/InputSystems.h"

namespace Radez::QV {

REGISTER(TapEffectController)

void TapEffectController::OnCreated() {
  namespace Messages = Events::InputSystems;
  Broker& broker = Postman::GlobalBroker();
  broker.Receive<Messages::BeginInput>().Subscribe([this] { isIgnoreEffect = true; }).AddTo(this);
  // A finger that is still down when the battle ends is never told to have left.
  Engine::Merge(broker.Receive<Messages::EndInput>().AsUnit(), broker.Receive<Messages::Aborted>().AsUnit())
      .Subscribe([this] { isIgnoreEffect = false; })
      .AddTo(this);
}

void TapEffectController::OnFrame() {
  // Only the following stops: effects already under way run on until the countdown ends.
  if (!isIgnoreEffect) FollowFinger();
  const float frame = Engine::Clock::RealFrameTime();
  if (countDownTimer > 0) {
    tapEffect->Advance(frame);
    tapTrailEffect->Advance(frame);
  }
  countDownTimer -= frame;
}

void TapEffectController::FollowFinger() {
  const Engine::Input::Touch& touch = Engine::Input::Primary();
  if (!touch.IsHeld && !touch.WentDown) return;
  // Refilled while the finger is held, so the 0.7 seconds by default begin when it leaves.
  countDownTimer = simulateTime;
  const vec3 point = targetCamera->ScreenToWorldPoint(vec3(touch.Position, 0));
  tapTrailEffectRoot->SetLocalPosition(point);
  // A held finger moves just the trail. The burst stays where the finger came down.
  if (!touch.WentDown) return;
  tapEffectRoot->SetLocalPosition(point);
  for (const Ref<Engine::ParticleSystem>& effect : {tapEffect, tapTrailEffect}) {
    // Stopped first, so that a quick second tap starts them anew.
    effect->Stop();
    effect->Play();
  }
}

}  // namespace Radez::QV
