/*
 * Leads a battle from loading into play and handles the ways in which play breaks off. The loading
 * screen starts the battle from the data that the scene was given; the map's start then brings up
 * the playing screen and fades the HUD in. A destroyed party is passed on as a lost map, with or
 * without the chance to continue. Loading and playing both watch the room connection: its loss
 * claims the player's share, stops time, and leads to the arena.
 */
#include "game/battle/screens/BattleScreens.h"

#include "engine/data/Localization.h"
#include "engine/maths/Rounding.h"
#include "engine/ui/UiTweens.h"
#include "game/app/scenes/SceneRoot.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/battle/actors/ActorMessages.h"
#include "game/battle/hud/BattlePlayingUIHolder.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/CompletionRequests.h"
#include "game/battle/runtime/PauseController.h"
#include "game/battle/screens/SequenceTuning.h"
#include "game/battle/setup/BattleSetupController.h"
#include "game/coop/LateShare.h"
#include "game/coop/RoomLine.h"
#include "game/foundation/time/TimeScale.h"
#include "game/ui/WaitingUI.h"
#include "game/ui/popup/CommonPopupUtility.h"
#include "game/ui/popup/PopupManager.h"
#include "game/world/maps/MapMessages.h"
#include "game/world/maps/MapStatus.h"

namespace Radez::QV::Battle {

using SceneManagements::SceneRootManager;

REGISTER(BattleStartPresenter)
REGISTER(BattleStartEffectPresenter)
REGISTER(BattlePlayingPresenter)
REGISTER(BattleFinishPhaseBPresenter)
REGISTER(Adjusters::BattleStartEffectAdjuster)
REGISTER(Adjusters::BattleFinishPhaseAAdjuster)
REGISTER(Adjusters::BattleFinishPhaseBAdjuster)

namespace {

// Does nothing outside coop or before the clock runs. The time is cut to whole seconds: 83.9 is
// reported as 83, and 0.5 passes the test but is reported as 0.
void ClaimShare() {
  if (BattleManager::Mode() != BattleMode::Coop || BattleManager::BattleTime() <= 0) return;
  Protocol::PveCompleteRequest report = GetPvEQuestCompleteParameter();
  report.ClearTime = Engine::Floor<std::uint16_t>(BattleManager::BattleTime());
  Coop::LateShare::Claim(std::move(report));
}

}  // namespace

void BattleScreenPresenter::Show(std::string_view screenName) {
  SceneRootManager::Instance().NowSceneRoot()->ScreenChanger().ChangeScreen(screenName, false);
}

// Takes only the first loss, so the handler runs at most once for each call. The subscription
// belongs to the current screen, which is why loading and playing each have to call this.
void BattleScreenPresenter::WatchTheLine() {
  BattleManager::Instance()
      ->IsDisconnectedFromRoomService()
      .First([](bool isDisconnected) { return isDisconnected; })
      .Subscribe([this] { OnDisconnectedRoomService(); })
      .AddTo(Disposable());
}

// The others fight on. If they win, and the player was there for most of it, he has his share.
Routine BattleScreenPresenter::OnDisconnectedRoomService() {
  ClaimShare();
  // During loading the waiting display from SetupScreen may still be on.
  QV::UI::WaitingUI::Disable();
  TimeManagements::TimeScales::Root()->SetRawValue(0);
  if (!Coop::RoomLine::IsGivenUp())
    co_await QV::UI::Popup::CommonPopupUtility::OpenSingleButtonPopup("", Engine::Localize("Messages/Battle_LostConnection"),
                                                                      Engine::Localize("Words/OK"));
  QV::UI::Popup::PopupManager::Instance().CloseAll();
  // Has to come before the next scene loads, or the 0 set above would still hold there.
  TimeManagements::TimeScales::Root()->SetRawValue(1);
  SceneRootManager::Instance().LoadNextSceneAndWaitOtherLoading(SceneManagements::SceneNames::Arena, {}, false);
}

// --- Loading ---

void BattleStartPresenter::SetupScreen(bool, const ScreenArgument&) {
  // Both clean-ups come before StartBattle, so that they cannot remove what the new battle sets
  // up. The waiting display enabled here is switched off in OnStartMoveOut.
  QVEvent<>::CleanUpAll();
  Coop::LateShare::Forget();
  QV::UI::WaitingUI::Enable(QV::UI::WaitingUI::Category::Ingame, true);
  BattleManager::Instance()->StartBattle(SceneRootManager::Instance().NowSceneRoot()->TransferredDataAs<BattleSetupController>());
  WatchTheLine();
}

Routine BattleStartPresenter::OnStartMoveOut(bool) {
  QV::UI::WaitingUI::Disable();
  co_return;
}

// --- Playing ---

void BattlePlayingPresenter::OnCreated() {
  // Bound to the component and not to the screen's Disposable: this event is what brings the
  // playing screen up, so it must be heard before that screen starts.
  Postman::SceneBroker().Receive<Events::Maps::MapStart>().Subscribe([] { BeginPlay(); }).AddTo(this);
}

void BattlePlayingPresenter::BeginPlay() {
  Show(PlayingScreen);
  const Ref<Engine::CanvasGroup> hud = BattlePlayingUIHolder::Instance()->PlayingCanvasGroup();
  const Adjusters::Timing& fade = BattleAdjusters::Instance()->BattleStartEffectAdjuster->PlayingUI;
  // Set to 0 first so that the fade has somewhere to start from. Touches are taken from the first
  // frame of the fade on.
  hud->SetAlpha(0);
  hud->SetBlocksTouches(true);
  fade.Shape(Engine::FadeTo(hud, 1, fade.Duration));
}

// What is subscribed here ends with the screen. The first reconnecting value is skipped, so the
// state found on entering leaves the time scale alone; later ones set it to 0 or 1, but only while
// the client is in a room.
void BattlePlayingPresenter::OnStartScreen() {
  Broker& scene = Postman::SceneBroker();
  WatchTheLine();
  scene.Receive<Events::Battle::PauseStatusChanged>()
      .Where([](const auto& change) { return change.Status() == PauseStatus::QuestPausing; })
      .Subscribe([] { BattleManager::Instance()->Pause(); })
      .AddTo(Disposable());
  // Of what happens meanwhile the player will hear when he is back.
  Coop::RoomLine::Reconnecting()
      .Skip(1)
      .Where([](bool) { return Engine::RoomService::Get().InRoom(); })
      .Subscribe([](bool isDown) { TimeManagements::TimeScales::Root()->SetRawValue(isDown ? 0 : 1); })
      .AddTo(Disposable());
  scene.Receive<Events::Battle::PartyDestroyed>().Subscribe([] { OnPartyDestroyed(); }).AddTo(Disposable());
  // The game may end at any moment.
  constexpr Seconds pauseBetweenClaims{3};
  // Claims again every three seconds with the time reached so far, and stops once the battle is
  // over.
  Engine::Interval(pauseBetweenClaims).TakeUntil(BattleManager::WhenBattleIsOver()).Subscribe([] { ClaimShare(); }).AddTo(Disposable());
}

Routine BattlePlayingPresenter::OnEndMoveOut(bool) {
  BattlePlayingUIHolder::Instance()->Host()->SetActive(false);
  co_return;
}

void BattlePlayingPresenter::OnPartyDestroyed() {
  // Without a current map there is no continuing.
  const bool canContinue = Maps::MapStatus::Current() && Maps::MapStatus::Current()->CanContinue();
  const char* reason = canContinue ? "Messages/PartyAnnihilated_CheckRespawn" : "Messages/PartyAnnihilated_CantContinue";
  Events::Maps::MapFinish::Get(Maps::MapResult::Lose, canContinue, BattleManager::MyAccountBytes(), Engine::Localize(reason))
      .PublishScene();
}

// --- The victory ---

Routine BattleFinishPhaseBPresenter::OnEndMoveIn(bool) {
  OnEndMoveInEvent::Get().PublishScene();
  co_return;
}

}  // namespace Radez::QV::Battle
