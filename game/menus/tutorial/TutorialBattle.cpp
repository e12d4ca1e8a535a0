#include "game/menus/tutorial/TutorialBattle.h"

#include "engine/data/Localization.h"
#include "engine/device/App.h"
#include "engine/render/Camera.h"
#include "engine/tween/TransformTweens.h"
#include "engine/ui/Screen.h"
#include "game/app/boot/BackButton.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/animation/CharacterAnimation.h"
#include "game/battle/hud/BattlePlayingUIHolder.h"
#include "game/battle/hud/widgets/Widgets.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/Environment.h"
#include "game/foundation/events/Battle.h"
#include "game/foundation/events/InputSystems.h"
#include "game/foundation/time/VirtualTimeScaleScheduler.h"
#include "game/menus/tutorial/OpeningUtility.h"
#include "game/net/Trackings.h"
#include "game/ui/media/UiSounds.h"
#include "game/ui/popup/PopupManager.h"
#include "game/ui/toast/Toaster.h"
#include "game/world/input/InputEffects.h"
#include "game/world/maps/MapMessages.h"
#include "game/world/triggers/ShowTasks.h"

namespace Radez::QV::Tutorial {

REGISTER(TutorialBattle)

namespace {

// What is hidden goes on following the battle, so that it is right when it appears.
void Reveal(SceneObject& part, bool isShown) {
  Ref<Engine::CanvasGroup> group = part.GetComponent<Engine::CanvasGroup>();
  if (!group) group = part.AddComponent<Engine::CanvasGroup>();
  group->SetAlpha(isShown ? 1 : 0);
  group->SetBlocksTouches(isShown);
  group->SetInteractable(isShown);
}

}  // namespace

void TutorialBattle::OnCreated() {
  Postman::SceneBroker()
      .Receive<Events::Battle::StartLoad>()
      .Where([] { return Battle::BattleManager::IsTutorial(); })
      .Subscribe([this] { StartTutorial(); })
      .AddTo(this);
}

void TutorialBattle::StartTutorial() {
  Networking::Trackings::LogTutorialEvent("tutorial_op_battle");
  for (const auto& part : playScreen->Children()) Reveal(*part->Host(), false);
  BattlePlayingUIHolder::Instance()->PauseButtonController()->SetEnabled(false);
  const Ref<Engine::Transform> overlay = Engine::Instantiate(overlayTemplate, playScreen)->Transform();
  guideMessage = overlay->FindChild("guideMessage")->Host();
  skipGroup = overlay->FindChild("skipButton")->GetComponent<Engine::CanvasGroup>();
  Reveal(*skipGroup->Host(), false);

  Broker& broker = Postman::SceneBroker();
  Engine::Merge(skipGroup->GetComponent<Engine::Button>()->OnClick(), Android::BackButton::OnClickAsObservable())
      .Subscribe([this] { AskToSkip(true); })
      .AddTo(this);
  Engine::App::Left().Where([](bool isLeft) { return isLeft; }).Subscribe([this] { AskToSkip(false); }).AddTo(this);
  broker.Receive<Events::Maps::MapFinish>().Subscribe([this] { Reveal(*skipGroup->Host(), false); }).AddTo(this);
  broker.Receive<Maps::Gimmicks::Triggers::TutorialEventType>().Subscribe([this](auto event) { Follow(event); }).AddTo(this);
  Battle::BattleManager::WhenBattleIsOver().Subscribe([](bool) { Celebrate(); }).AddTo(this);
  broker.Receive<Events::Battle::CompleteBattleFinishPhaseA>().First().Subscribe([] { OnTutorialFinish(); }).AddTo(this);
}

void TutorialBattle::Follow(Maps::Gimmicks::Triggers::TutorialEventType event) {
  using enum Maps::Gimmicks::Triggers::TutorialEventType;
  switch (event) {
    case ShowSkipButton: return Reveal(*skipGroup->Host(), true);
    case EnableActiveSkillButton: return Reveal(*skillButtons, true);
    case ShowTapGuide: return this->ShowTapGuide();
    case HideTapGuide: guideMessage->SetActive(false); return tapGuide.Set({});
  }
}

Routine TutorialBattle::AskToSkip(bool isWished) {
  const bool isLoading = SceneManagements::SceneRootManager::Instance().IsLoading().Value();
  if (!skipGroup->Interactable() || isLoading || UI::Popup::PopupManager::Instance().IsOpened()) co_return;
  const auto root = TimeManagements::TimeScales::Root();
  const float speed = root->RawValue();
  root->SetRawValue(0);
  skipGroup->SetInteractable(false);
  const bool skips = co_await OpeningUtility::OpenSkipPopup(isWished) == true;
  skipGroup->SetInteractable(!skips);
  root->SetRawValue(speed);
  if (skips) OnTutorialFinish();
}

// An unseen finger taps, until the player does.
void TutorialBattle::ShowTapGuide() {
  guideMessage->SetActive(true);
  tapGuide.Set(Engine::Interval(1s, &TimeManagements::VirtualTimeScaleSchedulers::Root())
                   .TakeUntil(Postman::GlobalBroker().Receive<Events::InputSystems::BeginInput>())
                   .Subscribe([this] { inputEffects->ShowTap(Engine::Screen::WholeArea().Size() * vec2(0.5f, 0.25f)); }));
}

// The first victory has no banner and no result. Milia praises the last blow, and the hero cheers when the enemy has burst.
Routine TutorialBattle::Celebrate() {
  Toast::Toaster::ForgetFight();
  const Ref<Actor> hero = Battle::Environment::Instance().Player().Value();
  const auto isFree = [hero] { return !hero || hero->CharacterAnimation()->CurrentAnimation() == AnimationName::Move; };
  co_await Engine::Until{isFree};
  Toast::Toaster::RegisterInstantTalk(Toast::TalkerType::Heroine01, Toast::IconType::Joy, Engine::Localize("Maps/Milia"),
                                      Engine::Localize("Maps/FirstVictory"));
  co_await Engine::Until{[hero, isFree] { return !hero || (isFree() && Battle::Environment::Instance().Enemies().IsEmpty()); }};
  if (!hero) co_return;
  Media::PlayBuiltin("SE_0037");
  Engine::RotateTo(hero->Transform(), {0, Engine::Camera::Main()->Transform()->Euler().y + 180, 0}, 200ms);
  hero->CharacterAnimation()->CachedAnimator()->CrossFade(Engine::NameId("Cheer"), 0.1f);
}

void TutorialBattle::OnTutorialFinish() {
  SceneManagements::SceneRootManager::Instance().LoadNextScene(SceneManagements::SceneNames::TutorialOpeningB);
}

}  // namespace Radez::QV::Tutorial
