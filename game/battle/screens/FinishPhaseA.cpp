/*
 * Plays the close of a won battle, up to the event that completes phase A. After the win it waits
 * for the strongest smash on an enemy, and a timer runs beside it. The client that owns the
 * smashed enemy calls the others by RPC, and the answer starts slow motion, fades and camera moves
 * together. If the timer runs out first, the phase completes without them. Both ways share
 * canInvoke: whichever comes first clears it, so that the phase is completed only once.
 */
#include "game/battle/screens/FinishPhaseA.h"

#include "engine/core/Clock.h"
#include "engine/maths/Vectors.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/tween/TransformTweens.h"
#include "engine/ui/UiTweens.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/ActorCalls.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/camera/BattleCameraController.h"
#include "game/battle/effects/BattleCameraEffects.h"
#include "game/battle/effects/EffectSpawner.h"
#include "game/battle/hits/HitData.h"
#include "game/battle/hud/BattlePlayingUIHolder.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/screens/SequenceTuning.h"
#include "game/foundation/objects/SceneSingle.h"
#include "game/ui/toast/Toaster.h"

namespace Radez::QV::Battle {
namespace {

const Adjusters::BattleFinishPhaseAAdjuster& FinishTuning() { return *BattleAdjusters::Instance()->BattleFinishPhaseAAdjuster; }

// Input is cut at once, not at the end of the fade. The caller may wait for the tween or let it
// run.
Engine::Tween FadeAway(const Ref<Engine::CanvasGroup>& group, const Adjusters::Timing& fade) {
  group->SetInteractable(false);
  return fade.Shape(Engine::FadeTo(group, 0, fade.Duration));
}

void PlayBattleFinishEffectRPC(Actor& smashed) {
  if (const auto finish = BattleFinishPhaseAController::Instance()) finish->Invoke(&smashed);
}

}  // namespace

// PlayBattleFinishEffect calls this function by its name in a string, so the two must be renamed
// together.
ACTOR_ANSWERS(Owner, PlayBattleFinishEffectRPC)
REGISTER(BattleFinishPhaseAController)

Ref<BattleFinishPhaseAController> BattleFinishPhaseAController::Instance() { return SceneSingle<BattleFinishPhaseAController>(); }

void BattleFinishPhaseAController::OnCreated() {
  SceneSingle<BattleFinishPhaseAController>() = this;
  // The first end counts: who has given up does not see the others' victory.
  BattleManager::WhenBattleIsOver().Where([](bool isWin) { return isWin; }).Subscribe([this] { OnWin(); }).AddTo(this);
}

// The map tells of the win at the knock-out; that the enemy flies is known a moment later.
void BattleFinishPhaseAController::OnWin() {
  // Only the first matching smash is taken; later ones start nothing.
  Postman::SceneBroker()
      .Receive<Events::Battle::Smashed>()
      .First([](const auto& smash) { return smash.Actor()->IsEnemy() && smash.SmashScale() == SmashScale::Smash3; })
      .Subscribe([](const auto& smash) { PlayBattleFinishEffect(smash.Actor()); })
      .AddTo(this);
  FadeAway(BattlePlayingUIHolder::Instance()->PlayingCanvasGroup(), FinishTuning().PlayingUI);
  // The owner's call can arrive before this client hears of the win. Then canInvoke is already
  // false, and a timer would complete the phase a second time.
  if (canInvoke) notSmashCompletePhase.Set(CompleteWithoutSmash().AsSubscription());
}

void BattleFinishPhaseAController::PlayBattleFinishEffect(const Ref<Actor>& smashed) {
  // Several clients may see the same smash; only the enemy's owner sends the call, so it goes out
  // once.
  if (smashed->IsMine()) smashed->View()->Call("PlayBattleFinishEffectRPC", Engine::RpcTarget::All);
}

Routine BattleFinishPhaseAController::CompleteWithoutSmash() {
  co_await BattleWait(FinishTuning().NotSmashCompletePhaseDelay);
  // From now on a late smash finds the phase closed and Invoke returns at once.
  canInvoke = false;
  Events::Battle::CompleteBattleFinishPhaseA::Get().PublishScene();
}

void BattleFinishPhaseAController::Invoke(const Ref<Actor>& smashed) {
  // Reads and clears the flag in one step, so a second call does nothing. The timer is dropped
  // next, or it would publish the completion too.
  if (!std::exchange(canInvoke, false)) return;
  notSmashCompletePhase.Clear();
  InvokeEffects(smashed);
}

Routine BattleFinishPhaseAController::InvokeEffects(Ref<Actor> smashed) {
  Events::Battle::StartBattleFinishPhaseA::Get(smashed).PublishScene();
  InvokeSmashUIEffect();
  const std::array parts{SlowTween(), FadeAway(BattlePlayingUIHolder::Instance()->FinishCanvasGroup(), FinishTuning().FinishUI),
                         CameraTween(smashed)};
  // All three tweens exist before the first wait and run side by side, so the loop lasts as long
  // as the longest: 2, 1 and 3 seconds take 3, not 6.
  for (const Engine::Tween& part : parts) co_await part;
  co_await BattleWait(FinishTuning().SmashCompleteDelay);
  Events::Battle::CompleteBattleFinishPhaseA::Get().PublishScene();
}

void BattleFinishPhaseAController::InvokeSmashUIEffect() {
  if (BattleManager::IsTutorial()) return;
  constexpr Seconds longestFinish(4);
  Toast::Toaster::KeepSilent(longestFinish);
  const Ref<Engine::CanvasGroup> group = BattlePlayingUIHolder::Instance()->SmashCanvasGroup();
  group->SetAlpha(1);
  if (const auto message = EffectSpawner::InstantiateEffect(EffectType::BattleFinishMessage))
    message->Transform()->SetParent(group->Transform(), false);
}

// Starts from whatever the root scale is at that moment, goes to the slow value and ends at 1, so
// time runs normally once the sequence is through.
Engine::Tween BattleFinishPhaseAController::SlowTween() {
  const auto speedTo = [](float speed, const Adjusters::Timing& timing) {
    const auto& root = TimeManagements::TimeScales::Root();
    return timing.Shape(
        Engine::Animate([root] { return root->RawValue(); }, [root](float value) { root->SetRawValue(value); }, speed, timing.Duration));
  };
  const auto& slow = FinishTuning().Slow;
  return Engine::NewSequence().Append(speedTo(slow.TimeScale, slow.ToSlow)).Append(speedTo(1, slow.ToDefault)).BoundTo(this);
}

// From here on the camera follows the hero no more.
Engine::Tween BattleFinishPhaseAController::CameraTween(const Ref<Actor>& smashed) {
  if (!smashed) return {};
  const auto& move = FinishTuning().Camera;
  // The rig looks at a hero's chest; a boss's is higher.
  constexpr float chestHeight = 1;
  // A collider 5 high raises the focus by 5 / 2 - 1 = 1.5. One 1.6 high would give -0.2, which is
  // cut to 0, so the focus never sinks.
  const vec3 focus = smashed->Focus()->Position() + Engine::Axis::Up * std::max(smashed->ColliderSize().y / 2 - chestHeight, 0.0f);
  const Engine::Sequence dollies = Engine::NewSequence();
  dollies.Append(move.ToDolly.Shape(cameraController->DollyTo(DollyInDistance(focus, smashed), move.ToDolly.Duration)))
      .Join(move.ToDolly.Shape(TurnBehindHero(focus, move.ToDolly.Duration)))
      .Append(move.ToDefault.Shape(cameraController->DollyTo(cameraController->InitialCameramanDistance(), move.ToDefault.Duration)));
  const Engine::Sequence sequence = Engine::NewSequence();
  // The move to the focus must end before FollowFlight starts, since both write the rig's
  // position. FollowFlight then runs beside the whole dolly, in and out: with 0.3 for the move,
  // 0.5 in and 1 out, it starts at 0.3 and lasts 1.5.
  sequence.Append(move.LookAt.Shape(Engine::MoveTo(cameraController->Cameraman()->Transform(), focus, move.LookAt.Duration)))
      .Append(dollies)
      .Join(FollowFlight(focus, smashed, dollies.Duration()));
  const Engine::Tween playing = cameraController->InvokeSequence(sequence, false);
  cameraController->Effects()->InvokeBattleFinishPhaseAEffect();
  return playing;
}

// The camera comes round to the hero's side as far as the map lets it. Who still stands behind a boss is seen over his shoulder.
Engine::Tween BattleFinishPhaseAController::TurnBehindHero(vec3 focus, Seconds duration) const {
  constexpr float overTheShoulder = 16;  // degrees more, of one who stands straight behind
  const Ref<InputSystems::Cameraman>& rig = cameraController->Cameraman();
  const Ref<Actor>& hero = Environment::Instance().Player().Value();
  const float pitch = rig->Adjusters()->PivotPitch(), yaw = rig->Adjusters()->PivotYaw();
  // Height is left out, as only the direction on the ground matters. It stays zero without a hero
  // or when he stands exactly at the focus, and the camera then keeps its present angles.
  const vec3 way = hero ? Engine::Normalized((focus - hero->Transform()->Position()) * vec3(1, 0, 1)) : vec3(0);
  if (way == vec3(0)) return cameraController->TurnTo(pitch, yaw, duration);
  const float side = cameraController->YawWithinMap(Engine::ToEuler(Engine::LookRotation(way)).y);
  // Compares the wanted view with the one that the map allows. If they agree this is -1 and no
  // pitch is added; at 120 degrees apart it is 0.5 and adds 8 degrees; at 180 it is 1 and adds the
  // full 16.
  const float behind = -glm::dot(way, Engine::FromEuler(0, side, 0) * Engine::Axis::Forward);
  return cameraController->TurnTo(pitch + overTheShoulder * std::max(behind, 0.0f), side, duration);
}

// The smashed enemy is thrown far, and must not leave the picture before he has burst. Then it is the hero's.
Engine::Tween BattleFinishPhaseAController::FollowFlight(vec3 focus, const Ref<Actor>& smashed, Seconds duration) const {
  const Ref<Engine::Transform> rig = cameraController->Cameraman()->Transform();
  // The lambda is mutable because start, wanted, velocity and goneFor carry over from frame to
  // frame.
  const auto follow = [rig, smashed, focus, start = smashed->Transform()->Position(), wanted = focus, velocity = vec3(0),
                       goneFor = 0.0f](float) mutable {
    constexpr float share = 0.85f;                                           // of his way
    constexpr float flightLag = 0.1f, burstIsSeen = 0.25f, homeLag = 0.26f;  // seconds
    // Real time, so that the slow motion running meanwhile does not slow the camera down.
    const float frame = Engine::Clock::RealFrameTime();
    // An enemy 10 metres from his start moves the target 8.5 from the focus. Once he is gone the
    // last target holds for a quarter of a second, then the hero's place takes over, with the
    // longer lag. Without a hero the last target stays.
    if (smashed)
      wanted = focus + (smashed->Transform()->Position() - start) * share;
    else if (const Ref<Actor>& hero = Environment::Instance().Player().Value(); hero && (goneFor += frame) > burstIsSeen)
      wanted = hero->Transform()->Position();
    rig->SetPosition(Engine::SmoothDamp(rig->Position(), wanted, velocity, goneFor > burstIsSeen ? homeLag : flightLag,
                                        std::numeric_limits<float>::infinity(), frame));
  };
  // The animated value is ignored; the tween only serves to call follow each frame for the given
  // duration.
  return Engine::Animate([] { return 0.0f; }, follow, 1.0f, duration).BoundTo(rig);
}

// Measured to the enemy's surface, so that a boss fills the picture no more than a slime does.
float BattleFinishPhaseAController::DollyInDistance(vec3 focus, const Ref<Actor>& smashed) const {
  const auto& move = FinishTuning().Camera;
  const float distance = cameraController->Cameraman()->Adjusters()->Distance();
  const vec3 forward = cameraController->MainCamera()->Transform()->Forward();
  const Ref<Engine::Collider> body = smashed->GetComponent<Engine::Collider>();
  Engine::Hit hit;
  // The ray starts where the camera would be and ends at the focus, so the result is the distance
  // from focus to surface: with 10 in all and a hit at 7 it is 3. Without a collider or a hit it
  // is 0, the focus itself.
  const float surface = body && body->Raycast(focus - forward * distance, forward, distance, hit) ? distance - hit.Distance : 0;
  // With 10, 3 and a rate of 0.5 this gives 6.5. DollyLimit is the nearest the camera may come.
  return std::max(move.DollyLimit, Engine::Lerp(distance, surface, move.ToDollyRate));
}

}  // namespace Radez::QV::Battle
