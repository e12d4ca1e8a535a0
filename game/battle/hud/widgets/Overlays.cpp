/*
 * Drives three effects that answer to the player: a warning at few hit points, the fever effect,
 * and lines that flash on hits. They share no state, but work alike: they wait for the player to
 * spawn and flatten the events he receives into one stream. The fever effect alone also listens
 * for the end of the battle, which stops it for good.
 */
#include "game/battle/hud/widgets/Overlays.h"

#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/actors/HitMessages.h"
#include "game/battle/hits/HitData.h"
#include "game/battle/hud/HudTuning.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/status/ActorStatus.h"
#include "game/foundation/events/Battle.h"
#include "game/ui/media/SystemCueSheets.h"
#include "game/ui/media/UiSounds.h"
#include "game/ui/toast/Toaster.h"

namespace Radez::QV::Battle::UI {

REGISTER(DangerUIController)
REGISTER(FeverEffectUIController)
REGISTER(BattleFocusLine)

// --- Danger ---

void DangerUIController::OnCreated() {
  warning->SetActive(false);
  Moments::PlayerSpawned()
      .SelectMany([](const Ref<Actor>& player) {
        // StartWith sends one event at once, so the first hero is watched without a change of
        // heroes. The status is read when an event comes, and so belongs to the hero who is out by
        // then.
        return player->Receive<Events::Battle::MemberChanged>().AsUnit().StartWith({}).Select([player] { return player->Status(); });
      })
      .Subscribe([this](const ActorStatusPtr& status) { RegisterHitPoint(status); })
      .AddTo(this);
}

void DangerUIController::RegisterHitPoint(const ActorStatusPtr& status) {
  Moments::HitPoints(*status)
      .Subscribe([this, status] {
        // A fallen hero is not in danger, so the warning goes off at the last hit.
        const bool isInDanger = status->IsAlive() && status->HPRate() <= BattleAdjusters::Instance()->DangerUIAdjuster->HPRate;
        // Hit points change often while they are low. The sound plays only when the warning was
        // off before.
        if (isInDanger && !warning->ActiveSelf()) Media::Play(Media::SystemCueSheets::BattleSheetName, "Danger");
        warning->SetActive(isInDanger);
      })
      .AddTo(hitPoints);
}

// --- Fever ---

void FeverEffectUIController::OnCreated() {
  Broker& scene = Postman::SceneBroker();
  const Observable<Unit> finish = Engine::Merge(scene.Receive<Events::Battle::StartBattleFinishPhaseA>().AsUnit(),
                                                scene.Receive<Events::Battle::CompleteBattleFinishPhaseA>().AsUnit());
  finish.First().Subscribe([this] { ReturnToPoolImmediateLoopEffect(); }).AddTo(this);
  Moments::PlayerSpawned()
      .SelectMany([](const Ref<Actor>& player) { return player->Receive<Events::Battle::FeverNotifier>(); })
      .TakeUntil(finish)
      .Subscribe([this](const auto& fever) {
        if (fever.IsStarted())
          InvokeStartEffect();
        else if (!fever.OnFeverAny())
          InvokeEndEffect();
      })
      .AddTo(this);
}

void FeverEffectUIController::InvokeStartEffect() {
  // Takes away the loop, the waiting timer and the fade of the fever before. A fade still running
  // would pull the alpha set next back to 0.
  ReturnToPoolImmediateLoopEffect();
  GetComponent<Engine::CanvasGroup>()->SetAlpha(1);
  if (const EffectRef start = EffectSpawner::InstantiateEffect(EffectType::FeverStartUI)) {
    start->Transform()->SetParent(wordPlace, false);
    start->ReturnByTimer(3s);
    Toast::Toaster::KeepSilent(1300ms);
  }

  // The loop follows the start effect after a delay that runs in the battle's time. Holding the
  // timer in loopDelay lets a reset stop it before the loop is made.
  Engine::Timer(BattleAdjusters::Instance()->FeverEffectUIAdjuster->CreateLoopEffectDelay,
                &TimeManagements::VirtualTimeScaleSchedulers::Root())
      .Subscribe([this] {
        loopEffect = EffectSpawner::InstantiateEffect(EffectType::FeverLoopUI);
        if (!loopEffect) return;
        constexpr vec2 drawnFor(720, 1280);  // it lines the edges of any screen
        loopEffect->Transform()->SetParent(Transform(), false);
        // Each axis is stretched by itself: 1080 by 2400 gives 1.5 and 1.875.
        loopEffect->Transform()->SetLocalScale(vec3(Engine::RectTransform::Of(Transform())->Size() / drawnFor, 1));
      })
      .AddTo(loopDelay);
}

void FeverEffectUIController::InvokeEndEffect() {
  const FeverEffectUIAdjuster& tuning = *BattleAdjusters::Instance()->FeverEffectUIAdjuster;
  fadeOutTweener.Kill();
  fadeOutTweener =
      Engine::FadeTo(GetComponent<Engine::CanvasGroup>(), 0, tuning.FadeOutDuration).Ease(tuning.FadeOutEase).OnComplete([this] {
        // The loop is given back after the fade, not before, or it would vanish at once.
        ReturnToPoolImmediateLoopEffect();
      });
}

void FeverEffectUIController::ReturnToPoolImmediateLoopEffect() {
  // Ended first, so that no loop comes up after the old one was given back.
  loopDelay.Clear();
  EffectSpawner::Return(loopEffect);
  fadeOutTweener.Kill();
}

// --- Focus lines ---

void BattleFocusLine::OnCreated() {
  // Puts the flashes at their end, where they rest until a hit restarts them.
  for (const Ref<Engine::AuthoredTween>& flash : {firstAttack, completeAttack, smashAttack}) flash->Tween().Complete();
  Moments::PlayerSpawned()
      .SelectMany([](const Ref<Actor>& player) { return player->Receive<Events::ActorControllers::ValidHit>(); })
      .Subscribe([this](const Events::ActorControllers::ValidHit& landed) {
        const ActorControllers::Hit& hit = landed.HitResult().Hit;
        if (hit.HitData()->HitType != HitType::Attack) return;
        // Before the test for a complete combination, which sets isFirstAttack again. The other
        // way round, the hit that completes one would use up the flag meant for the next.
        ReceiveOnHit(hit);
        if (hit.History.CombinationState >= hit.Attacker()->Status()->MaxCombinationState()) StartCompleteAttackTween();
      })
      .AddTo(this);
}

void BattleFocusLine::ReceiveOnHit(const ActorControllers::Hit& hit) {
  if (hit.HitData()->IsSmashAttack())
    smashAttack->Tween().Restart();
  else if (std::exchange(isFirstAttack, false))
    firstAttack->Tween().Restart();
}

void BattleFocusLine::StartCompleteAttackTween() {
  completeAttack->Tween().Restart();
  isFirstAttack = true;
}

}  // namespace Radez::QV::Battle::UI
