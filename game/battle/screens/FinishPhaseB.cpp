/*
 * Plays the victory once phase A has completed, except in a tutorial. Invoke closes the curtain
 * and shows the victory screen. When that has moved in, StartStage lifts the curtain, sets the
 * winner and a moving camera at one of the finish map's locators and switches the battle camera
 * off. The message lies ready and hidden until the winner's clip asks for it. The end comes from
 * the countdown behind the pose, held in ending, or from a skip request, which cancels that
 * countdown; both publish CompleteBattleFinishPhaseB.
 */
#include "game/battle/screens/FinishPhaseB.h"

#include "engine/core/NameId.h"
#include "engine/data/Log.h"
#include "engine/maths/Random.h"
#include "engine/ui/controls/Button.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/actors/PoolManager.h"
#include "game/battle/animation/AnimatorBehaviours.h"
#include "game/battle/camera/BattleCameraController.h"
#include "game/battle/models/CharacterSkeleton.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/runtime/Party.h"
#include "game/battle/screens/BattleScreens.h"
#include "game/battle/screens/SequenceTuning.h"
#include "game/battle/screens/VictoryPose.h"
#include "game/battle/setup/DataBridge.h"
#include "game/foundation/events/Battle.h"
#include "game/foundation/objects/Layers.h"
#include "game/ui/FadeController.h"
#include "game/ui/media/SoundNames.h"
#include "game/ui/media/UiSounds.h"
#include "game/ui/toast/Toaster.h"
#include "game/world/maps/MapScenes.h"

namespace Radez::QV::Battle {
namespace {

using Events::Battle::CompleteBattleFinishPhaseB;
using Events::Battle::SkipRequestBattleFinishPhaseB;

constexpr std::string_view victoryMusic = "BGM_001";

const Adjusters::BattleFinishPhaseBAdjuster& VictoryTuning() { return *BattleAdjusters::Instance()->BattleFinishPhaseBAdjuster; }

Engine::Tween Fade(QV::UI::FadeController& curtain, const Adjusters::BattleFinishPhaseBAdjuster::FadeRegulation& fade) {
  return curtain.Fade(fade.InitialColor, fade.ToAlpha, fade.Duration).Ease(fade.Ease);
}

// Any of the finish map's, or none.
Ref<Engine::Transform> PickLocator() {
  const auto map = Maps::BattleFinishMapManager::Instance();
  if (!map || map->Locators().empty()) return {};
  // Relies on Range leaving out its upper bound: of three locators the index must be 0, 1 or 2.
  return map->Locators()[static_cast<std::size_t>(Engine::Random::Range(0, static_cast<int>(map->Locators().size())))];
}

// Whose face is higher or lower than most. The result will cover all that is below it, so the camera goes up and down with it.
vec3 LiftFor(const CharacterModel& winner) {
  constexpr float usualHeight = 1.15f;
  const Ref<Engine::Transform> mouth = winner.CharacterSkeleton()->GetBoneTransform(Bones::Mouth);
  // A mouth 1.40 above the model's origin lifts the camera by 0.25, one at 1.00 lowers it by 0.15.
  // A skeleton without that bone leaves it where it is.
  return mouth ? Engine::Axis::Up * (mouth->Position().y - winner.Transform()->Position().y - usualHeight) : vec3(0);
}

}  // namespace

REGISTER(BattleFinishPhaseBStageController)
REGISTER(BattleFinishPhaseBController)

// --- The stage ---

Ref<BattleFinishPhaseBStageController> BattleFinishPhaseBStageController::Setup(
    const Ref<CharacterModel>& model, const Ref<Engine::RuntimeAnimatorController>& cameraController,
    const Ref<Engine::Transform>& locator) {
  // Setup is called on the template, so from here on all is written to the copy and the template
  // stays as it was.
  const auto stage = Engine::Instantiate(Ref<BattleFinishPhaseBStageController>(this), locator);
  stage->characterModel = model;
  model->Transform()->SetParent(stage->Transform());
  // Reset after the change of parent, so that the zero is the stage's own origin and not that of
  // the old parent.
  ExtensionMethods::ResetLocal(model->Transform());
  stage->cameraLift->SetLocalPosition(LiftFor(*model));
  stage->cameraAnimator->SetController(cameraController);
  return stage;
}

void BattleFinishPhaseBStageController::Skip() {
  Engine::Animator& hero = *characterModel->Animator();
  for (const char* layer : {"Base Layer", "Facial"}) hero.Play(Engine::NameId("Loop"), hero.LayerIndex(layer));
  // The last argument is a share of the motion: 1 puts the camera at its end at once.
  cameraAnimator->Play(Engine::NameId("Start"), 0, 1);
}

// --- The sequence ---

void BattleFinishPhaseBController::OnCreated() {
  Broker& scene = Postman::SceneBroker();
  scene.Receive<Events::Battle::CompleteBattleFinishPhaseA>()
      .First([] { return !BattleManager::IsTutorial(); })
      .Subscribe([this] { Invoke(); })
      .AddTo(this);
  // Taps count only until the phase completes; a later one publishes nothing.
  skipButton->OnClick()
      .TakeUntil(scene.Receive<CompleteBattleFinishPhaseB>())
      .Subscribe([] { SkipRequestBattleFinishPhaseB::Get().PublishScene(); })
      .AddTo(this);
}

void BattleFinishPhaseBController::OnAppPaused(bool isPaused) {
  // Coming back from any pause sends this, even in mid-fight. It has an effect here only once
  // StartStage has subscribed to it.
  if (!isPaused) SkipRequestBattleFinishPhaseB::Get().PublishScene();
}

Routine BattleFinishPhaseBController::Invoke() {
  // News of the fight would lie over the victory.
  Toast::Toaster::ForgetFight();
  co_await Fade(*fadeController, VictoryTuning().FadeIn);
  co_await Engine::Wait{VictoryTuning().FadeOutDelay};
  // Subscribed before Show, so that the event is caught even if the screen sends it at once.
  Postman::SceneBroker().Receive<BattleFinishPhaseBPresenter::OnEndMoveInEvent>().First().Subscribe([this] { StartStage(); }).AddTo(this);
  BattleScreenPresenter::Show(BattleScreenPresenter::VictoryScreen);
}

void BattleFinishPhaseBController::StartStage() {
  Events::Battle::StartBattleFinishPhaseB::Get().PublishScene();
  // Not awaited: the stage is built in this same call, while the curtain only begins to lift.
  Fade(*fadeController, VictoryTuning().FadeOut);
  ObjectPooling::PoolManager::Effects().Clear();
  Media::PlayBuiltin(victoryMusic);
  // Has to come before the branches below, as the one without a stage publishes the message's
  // request at once.
  PrepareMessage();

  const CharacterEntity& hero = *Environment::Instance().MyParty()->ActiveMember()->Entity();
  Ref<BattleFinishPhaseBStageController> stage;
  Observable<Unit> pose;
  // The stage needs both a locator and a pose. If either is missing, the battle camera stays on
  // and no winner is made.
  if (const auto locator = PickLocator(); locator && hero.BattleFinishPhaseBCharacterAnimatorController) {
    Maps::BattleFinishMapManager::Instance()->SetRendererEnableAll(true);
    const Ref<CharacterModel> model = CreateWinner(hero);
    pose = Animations::CurrentAnimationEndedObserver::Get(model->Animator());
    battleCameraController->Host()->SetActive(false);
    stage = stageController->Setup(model, hero.BattleFinishPhaseBCameraAnimatorController, locator);
  } else {
    Engine::Log::Warn("The victory has no place or no pose: only its message is shown");
    // No clip will play to send this request, so it is sent from here.
    Events::Battle::ShowRequestVictoryMessage::Get().PublishScene();
  }
  // Kept in the slot so that a skip can cancel the wait, whether it is still at the pose or
  // already at the delay.
  ending.Set(CompleteAfter(pose).AsSubscription());
  Postman::SceneBroker()
      .Receive<SkipRequestBattleFinishPhaseB>()
      .First()
      .Subscribe([this, stage] {
        // Cancelled first, or the countdown would publish the completion a second time.
        ending.Clear();
        if (stage) stage->Skip();
        CompleteBattleFinishPhaseB::Get().PublishScene();
      })
      .AddTo(this);
}

Ref<CharacterModel> BattleFinishPhaseBController::CreateWinner(const CharacterEntity& hero) {
  const auto& controller = hero.BattleFinishPhaseBCharacterAnimatorController;
  // Changes the hero's controller itself, so it has to be done before the model is created with
  // it. Without a package the controller keeps the face clips it has.
  if (hero.BattleFinishPhaseBFacialPackage) hero.BattleFinishPhaseBFacialPackage->Override(*controller);
  const auto model = CharacterModel::Create(Transform(), hero.ModelTemplate, controller, true);
  model->CreateWeapon(hero.WeaponModel);
  model->SetLayerAll(Layers::WorldEffect);
  // The pose clip calls ShowVictoryMessage on this component; without it the message would not
  // appear on the stage.
  ExtensionMethods::RequireComponent<BattleFinishPhaseBAnimationEventBridge>(model->Host());
  return model;
}

// It comes at the hero's cue, and goes when the result takes its place.
void BattleFinishPhaseBController::PrepareMessage() {
  const Ref<SceneObject> message = Engine::Instantiate(messageEffectTemplate, presenter);
  message->SetActive(false);
  Postman::SceneBroker()
      .Receive<Events::Battle::ShowRequestVictoryMessage>()
      .First()
      .Subscribe([message] {
        message->SetActive(true);
        // A step of no length puts the animator into its first pose now, before the message is
        // drawn.
        if (const auto animator = message->GetComponent<Engine::Animator>()) animator->Update(0);
        if (const Ref<Actor>& player = Environment::Instance().Player().Value()) player->PlayCv(Media::CueNames::Battle::BattleFinishCv);
      })
      .AddTo(this);
  // Hides the whole presenter, so it does not matter whether the message was ever shown.
  Postman::SceneBroker()
      .Receive<CompleteBattleFinishPhaseB>()
      .First()
      .Subscribe([this] { presenter->Host()->SetActive(false); })
      .AddTo(this);
}

Routine BattleFinishPhaseBController::CompleteAfter(Observable<Unit> pose) {
  co_await pose;
  // Counted in the battle's time: at half speed a delay of 2 seconds takes 4 real ones.
  co_await BattleWait(VictoryTuning().ToResultDelay);
  CompleteBattleFinishPhaseB::Get().PublishScene();
}

}  // namespace Radez::QV::Battle
