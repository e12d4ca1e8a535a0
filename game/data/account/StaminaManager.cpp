/*
 * Works out the player's stamina between server answers. Refresh copies the stamina, the maximum
 * and the time of full recovery from the tables; Calculate then derives the present value from the
 * time still to go, again at each tick of the counter. As it does not add up ticks, missed ones
 * lose nothing.
 */
#include "game/data/account/StaminaManager.h"

#include "engine/core/Single.h"
#include "engine/device/App.h"
#include "game/app/links/NotificationManager.h"
#include "game/data/account/GlobalLimits.h"
#include "game/data/account/UserParams.h"
#include "game/data/account/Users.h"
#include "game/foundation/time/TimeCounter.h"
#include "game/foundation/time/Times.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::Stamina {

using Models::UserParams;
using TimeManagements::Times;

StaminaManager& StaminaManager::Instance() { return Engine::Single<StaminaManager>(); }

StaminaManager::StaminaManager() {
  TimeManagements::TimeCounter::Instance().TimeCountAsObservable().Subscribe([this](Unit) { Calculate(); }).AddTo(subscriptions);
  // Only the end of a pause passes the filter, and the values are then taken from the tables
  // again.
  Engine::App::Paused().Where([](bool isPaused) { return !isPaused; }).Subscribe([this](bool) { Refresh(); }).AddTo(subscriptions);
}

void StaminaManager::Refresh() {
  if (!Models::Users::IsLogin()) return;
  const auto parameters = UserParams::My();
  const auto rank = parameters ? parameters->RankParam() : nullptr;
  // Without parameters or a rank the earlier values stay as they are.
  if (!rank) return;
  nowStamina.Set(parameters->Stamina);
  maxStamina.Set(rank->MaxStamina);
  recoveryCompletedAt = parameters->StaminaRecoveryCompletedAt();
  restTimePerStamina.Set(0);
  Calculate();
  Notification::NotificationManager::RefreshLocalNotification(Notification::NotificationType::LOCAL_STAMINA_CHARGED);
}

void StaminaManager::Calculate() {
  constexpr std::int64_t secondsPerPoint = UserParams::StaminaRecoveryTimePerStamina;
  const std::uint16_t most = maxStamina.Value();
  // A surplus must return here, or the sum below would cut it down to the maximum.
  if (nowStamina.Value() >= most) {
    restTimePerStamina.Set(0);
    isMax.Set(true);
    return;
  }
  // Rounded up to whole seconds; a time already past counts as 0, which leaves no point missing.
  const std::int64_t remaining =
      std::max<std::int64_t>(std::chrono::ceil<std::chrono::seconds>(Times::Future(recoveryCompletedAt)).count(), 0);
  // Rounded up, as a point still under way is missing too: at 300 seconds a point, 601 remaining
  // give 3 missing, so 17 of 20, and 1 second to the next.
  const std::int64_t missing = (remaining + secondsPerPoint - 1) / secondsPerPoint;
  // A clock that was put back may ask for more points than there are.
  nowStamina.Set(static_cast<std::uint16_t>(std::max<std::int64_t>(most - missing, 0)));
  isMax.Set(nowStamina.Value() >= most);
  restTimePerStamina.Set(static_cast<std::uint32_t>(remaining % secondsPerPoint));
}

void StaminaManager::OpenStaminaRecoveryItemPopup() const {
  // A popup that fails to open is passed over in silence.
  UI::Popup::PopupManager::Instance().OpenPopup<UI::Popup::PopupBase>({"Stamina", "RecoveryItem"}).Subscribe([] {}, Engine::IgnoreErrors);
}

}  // namespace Radez::QV::Stamina
