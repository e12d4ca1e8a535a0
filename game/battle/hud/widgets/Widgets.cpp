/*
 * Three separate HUD components that connect themselves to streams in OnCreated and from then on
 * only react. The pause button merges clicks, the back key and the player's absence into one
 * stream that toggles the pause. The timer shows a number that somebody else counts down and
 * starts its own fade at zero. The finish screen takes chosen parts over at a win.
 */
#include "game/battle/hud/widgets/Widgets.h"

#include "game/app/boot/BackButton.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/battle/hud/BattlePlayingUIHolder.h"
#include "game/battle/hud/HudParts.h"
#include "game/battle/hud/HudTuning.h"
#include "game/battle/runtime/BattleAdjusters.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/PauseController.h"
#include "game/foundation/events/Battle.h"
#include "game/ui/popup/PopupManager.h"
#include "game/world/maps/MapMessages.h"

namespace Radez::QV::Battle::UI {

REGISTER(PauseButtonController)
REGISTER(TimerUIController)
REGISTER(PlayingFinishScreenController)

// --- Pause ---

void PauseButtonController::OnCreated() {
  // At once, since a game that is minimised has no next frame; or else when the battle can be paused.
  const Observable<Unit> leaving = Engine::App::Left().Select([this](bool isLeft) {
    // Set while the event passes through, so the filter of `absence` already reads the new value
    // for this same event.
    hasLeft = isLeft;
    return Unit();
  });
  // Not before the battle has begun to sound: he would come back to silence.
  const Observable<Unit> absence = Engine::Merge(leaving, Engine::EveryFrame()).Where([this] {
    // Alpha must be exactly 1 here, while CanPause takes anything above 0: a click counts during
    // the fade-in, an absence waits for its end. The flag stays set meanwhile, and the per-frame
    // stream asks again.
    return hasLeft && IsActiveAndEnabled() && BattleManager::IsSoloOrUnknown() &&
           BattlePlayingUIHolder::Instance()->PlayingCanvasGroup()->Alpha() == 1;
  });
  // Toggle would resume a paused battle, so these two sources pass only while it is playing. A
  // click lacks this check and can do both.
  const Observable<Unit> byItself = Engine::Merge(Android::BackButton::OnClickAsObservable(), absence).Where([] {
    return !SceneManagements::SceneRootManager::Instance().IsLoading().Value() &&
           PauseController::Instance()->CurrentStatus() == PauseStatus::Playing &&
           !BattleManager::Instance()->IsDisconnectedFromRoomService().Value();
  });
  Engine::Merge(GetComponent<Engine::Button>()->OnClick(), byItself)
      .TakeUntil(BattleManager::WhenBattleIsOver())
      .Where([this] { return CanPause(); })
      .Subscribe([this] {
        // Without this the per-frame stream would pause again as soon as the player resumes.
        hasLeft = false;
        PauseController::Instance()->Toggle();
      })
      .AddTo(this);
}

// Before the HUD shows, no screen would answer with the popup that ends the pause.
bool PauseButtonController::CanPause() const {
  return IsActiveAndEnabled() && BattlePlayingUIHolder::Instance()->PlayingCanvasGroup()->Alpha() > 0 &&
         !QV::UI::Popup::PopupManager::Instance().IsOpened();
}

void PauseButtonController::SetInteractable(bool interactable) const { GetComponent<Engine::Button>()->SetInteractable(interactable); }

// --- Timer ---

void TimerUIController::OnCreated() {
  canvasGroup->SetAlpha(0);
  Postman::SceneBroker()
      .Receive<Events::Battle::ShowRequestTimerUI>()
      .Subscribe([this](const auto& request) { ReceiveTime(request.Time()); })
      .AddTo(this);
}

void TimerUIController::ReceiveTime(const ReadOnlyProperty<float>& time) {
  // A request may come during the last one's fade, whose tween would go on pulling the alpha down
  // to 0.
  fadeOutTweener.Kill();
  canvasGroup->SetAlpha(1);
  // Do writes before First tests, so the last value is shown as well: -0.02 is written as 0 and
  // then starts the fade.
  time.Do([this](float left) {
        Write(*timer, Engine::FormatNumber(Engine::Localize("Words/BattleFriendAvailableTime"), std::max(left, 0.0f)));
      })
      .First([](float left) { return left <= 0; })
      .Subscribe([this] { InvokeFadeOut(); })
      .AddTo(timeStream);
}

void TimerUIController::InvokeFadeOut() {
  const Adjusters::TimerUIAdjuster& tuning = *BattleAdjusters::Instance()->TimerUIAdjuster;
  fadeOutTweener = Engine::FadeTo(canvasGroup, 0, tuning.FadeOutDuration).Delay(tuning.FadeOutDelay).Ease(tuning.FadeOutEase);
}

// --- The win ---

void PlayingFinishScreenController::OnCreated() {
  Postman::SceneBroker()
      .Receive<Events::Maps::MapFinish>()
      .First([](const auto& finish) { return finish.Result() == Maps::MapResult::Win; })
      .Subscribe([this] {
        for (const Ref<Engine::Transform>& part : migrateUIs) part->SetParent(canvasGroup->Transform(), false);
      })
      .AddTo(this);
}

}  // namespace Radez::QV::Battle::UI
