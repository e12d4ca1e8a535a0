/*
 * Runs the opening of a battle when BattleStart arrives. Invoke shows the start screen, sets the
 * camera in place and starts the hero's entrance, the banner with the win condition, the starting
 * text and the camera's retreat together. It then awaits them all and publishes MapStart, so a
 * part that does not end holds the map back. Delays and durations come from
 * BattleStartEffectAdjuster.
 */
#include "game/battle/screens/StartSequence.h"

#include "engine/core/NameId.h"
#include "engine/data/Localization.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiTweens.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/animation/AnimatorBehaviours.h"
#include "game/battle/camera/BattleCameraController.h"
#include "game/battle/models/CharacterModel.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/runtime/Party.h"
#include "game/battle/screens/BattleScreens.h"
#include "game/battle/screens/SequenceTuning.h"
#include "game/data/battle/BattleRecords.h"
#include "game/data/quests/Quests.h"
#include "game/foundation/events/Battle.h"
#include "game/foundation/events/Maps.h"
#include "game/ui/media/SoundNames.h"

namespace Radez::QV::Battle {
namespace {

const Adjusters::BattleStartEffectAdjuster& StartTuning() { return *BattleAdjusters::Instance()->BattleStartEffectAdjuster; }

}  // namespace

REGISTER(UI::WinConditionUIController)
REGISTER(BattleStartEffectTextController)
REGISTER(BattleStartEffectController)

Routine UI::WinConditionUIController::InvokeTween(std::string text, Engine::Tween sequence) {
  message->SetText(std::move(text));
  canvasGroup->Host()->SetActive(true);
  co_await sequence;
  canvasGroup->Host()->SetActive(false);
}

Routine BattleStartEffectTextController::Invoke() {
  // Invoke is called in the same expression that instantiates the text, so this moves the rest to
  // a later frame.
  co_await Engine::NextFrame{};
  co_await BattleWait(StartTuning().TextEffect.InDelay);
  animator->Host()->SetActive(true);
  co_await Play("In");
  co_await BattleWait(StartTuning().TextEffect.OutDelay);
  co_await Play("Out");
}

Observable<Unit> BattleStartEffectTextController::Play(std::string_view state) {
  animator->Play(Engine::NameId(state));
  // Makes the new state current at once. Otherwise the observer below could still see the previous
  // one, such as "In", which has already ended when "Out" is asked for.
  animator->Update(0);
  return Animations::CurrentAnimationEndedObserver::Get(animator);
}

void BattleStartEffectController::OnCreated() {
  Postman::SceneBroker().Receive<Events::Battle::BattleStart>().Subscribe([this] { Invoke(); }).AddTo(this);
}

Routine BattleStartEffectController::Invoke() {
  BattleScreenPresenter::Show(BattleScreenPresenter::StartEffectScreen);
  // Done before the parts start, because InvokeCameraEffect then sets its own distance on top of
  // this position.
  cameraController->Cameraman()->UpdateImmediate(InputSystems::Cameraman::All);
  // The calls in the braces run from left to right and each part starts when it is called, so the
  // hero is already hidden when the camera jumps close.
  const std::array parts{InvokeCharacterEffect(), InvokeWinConditionUIEffect(),
                         Engine::Instantiate(textController, textEffectParent)->Invoke(), InvokeCameraEffect()};
  // Awaiting a part that has ended goes on at once: parts of 1, 3, 2 and 2 seconds take 3
  // together, not 8.
  for (const Routine& part : parts) co_await part;
  Events::Maps::MapStart::Get().PublishScene();
}

// The hero is heard before he is seen, and seen only in his first pose.
Routine BattleStartEffectController::InvokeCharacterEffect() {
  const Ref<Actor> player = Environment::Instance().Player().Value();
  const Ref<CharacterModel> model = Environment::Instance().MyParty()->ActiveMember()->CharacterModel();
  model->SetEnableAll(false);
  player->PlayCv(Media::CueNames::Battle::BattleStartCv);
  co_await BattleWait(StartTuning().Character.Delay);
  player->ForceTransition(Actor::TransitionEventType::BattleStartEffect);
  // Gives the forced transition a frame to reach the model before it is shown.
  co_await Engine::NextFrame{};
  model->SetEnableAll(true);
}

Routine BattleStartEffectController::InvokeWinConditionUIEffect() {
  std::string message = WinConditionMessage();
  // This is a plain function, not a coroutine, so without a text it can hand back an empty Routine
  // and the banner stays off.
  if (message.empty()) return {};
  // Bound by position: FadeIn and FadeOut have to stay in this order in WinConditionUIRegulation.
  const auto& [in, out] = StartTuning().WinConditionUI;
  const Ref<Engine::CanvasGroup>& banner = winConditionUI->CanvasGroup();
  const Engine::Sequence sequence = Engine::NewSequence();
  // The delay of the fade-out is the time to read. With delays of 0.5 and 2 seconds and fades of
  // 0.5, the banner is full at 1, starts to go at 3 and is gone at 3.5.
  sequence.Append(in.Shape(Engine::FadeTo(banner, 1, in.Duration))).Append(out.Shape(Engine::FadeTo(banner, 0, out.Duration)));
  return winConditionUI->InvokeTween(std::move(message), sequence);
}

std::string BattleStartEffectController::WinConditionMessage() {
  // Asked first, as a battle that stands alone takes a fixed text and does not touch the quest
  // data.
  if (BattleManager::IsStandAlone()) return Engine::Localize("Messages/Battle_DevelopmentWinCondition");
  return BattleManager::QuestData()->TargetQuest()->WinConditionText();
}

Routine BattleStartEffectController::InvokeCameraEffect() {
  const auto& move = StartTuning().Camera;
  // The jump comes before the tween: with a MinDolly of 2 and an initial distance of 6 the camera
  // backs away from 2 to 6.
  cameraController->Cameraman()->UpdateOffsetDistanceImmediate(move.MinDolly);
  const Engine::Tween away = cameraController->DollyTo(cameraController->InitialCameramanDistance(), move.Duration).Ease(move.Ease);
  co_await cameraController->InvokeSequence(away, true);
}

}  // namespace Radez::QV::Battle
