#include "game/app/links/NotificationManager.h"

#include "engine/core/Single.h"
#include "engine/data/Localization.h"
#include "engine/data/WallClock.h"
#include "engine/device/App.h"
#include "engine/device/OutsideServices.h"
#include "engine/device/PhoneServices.h"
#include "game/data/account/UserDevice.h"
#include "game/data/account/UserParams.h"
#include "game/data/town/Town.h"
#include "game/data/town/Zadezedes.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/foundation/PrefsKeys.h"
#include "game/foundation/events/App.h"
#include "game/foundation/time/Times.h"
#include "game/net/Trackings.h"
#include "game/ui/toast/Toaster.h"

namespace Radez::QV::Notification {
namespace {

using Engine::Localize;
using Engine::LocalNotifications;
using Engine::WallClock;
using TimeManagements::Times;
using enum NotificationType;

void Show(const NotificationPayload& payload) {
  Toast::Toaster::RegisterSystemToastMessage(payload.Message);
  if (payload.Type == LOCAL_PLACEMENT_CONSTRUCTION) Events::RefreshHomeFooterBadgeEvent::Get().PublishGlobal();
}

class Reminders {
public:
  Reminders() {
    Engine::App::Paused().Subscribe([this](bool isPaused) { isPaused ? HandOver() : TakeBack(); }).AddTo(subscriptions);
  }

  // What is only just due is still told: several may be in one frame.
  const NotificationManager::Queue& Future() {
    queue.erase(queue.begin(), queue.lower_bound(WallClock::Now() - 1s));
    return queue;
  }
  bool Add(NotificationPayload payload) {
    const Engine::DateTime time = payload.FireDateTime;
    if (time < WallClock::Now() || !queue.emplace(time, std::move(payload)).second) return false;
    ResetTimer();
    return true;
  }
  void Remove(const std::function<bool(NotificationType)>& isMeant) {
    std::erase_if(queue, [&](const auto& entry) { return isMeant(entry.second.Type); });
    ResetTimer();
  }

  SubscriptionSlot tokens;
  Engine::DateTime zadezedeCompletedAt;

private:
  // The earliest is waited for. What changes when the player has just left goes to the phone too: the town speaks last.
  void ResetTimer() {
    timer.Clear();
    if (Engine::App::IsPaused()) {
      LocalNotifications::CancelAll();
      return HandOver();
    }
    if (Future().empty()) return;
    const Engine::DateTime time = queue.begin()->first;
    Engine::Timer(time - WallClock::Now())
        .Subscribe([this, time](std::int64_t) {
          if (const auto due = queue.extract(time)) ShowWhenDue(due.mapped());
          ResetTimer();
        })
        .AddTo(timer);
  }
  // The server's clock may still see a second left: it steps by whole ones, and an answer may have set it back. What looks at that clock
  // when the player is told must find the work done.
  void ShowWhenDue(const NotificationPayload& payload) {
    if (Times::Future(payload.ServerTime) <= Engine::TimeSpan(0)) return Show(payload);
    NotificationPayload later(payload.Type, payload.Message, payload.ServerTime);
    queue.emplace(later.FireDateTime, std::move(later));
  }
  void HandOver() {
    for (const auto& [time, payload] : Future())
      if (NotificationManager::IsEnablePushNotification(payload)) LocalNotifications::Set(payload.Message, payload.FireDelayEpochTime());
  }
  void TakeBack() {
    LocalNotifications::CancelAll();
    ResetTimer();
    Events::RefreshHomeFooterBadgeEvent::Get().PublishGlobal();  // what was due meanwhile is not told any more
  }

  NotificationManager::Queue queue;
  SubscriptionSlot timer;
  Subscriptions subscriptions;
};
Reminders& All() { return Engine::Single<Reminders>(); }

void Remind(NotificationType type, std::string message, Engine::DateTime serverTime) {
  if (!Times::IsPast(serverTime)) NotificationManager::RegisterLocalNotification({type, std::move(message), serverTime});
}

}  // namespace

NotificationPayload::NotificationPayload(NotificationType type, std::string message, Engine::DateTime serverTime)
    : Type(type), Message(std::move(message)), ServerTime(serverTime), FireDateTime(WallClock::Now() + Times::Future(serverTime)) {}

void NotificationManager::RefreshLocalNotification(NotificationType type) {
  switch (type) {
    case LOCAL_MANA_CHARGED:
      CancelLocalNotifications(type);
      // When those with items are all there too.
      Remind(type, Localize("Messages/ZadezedeSpawnCompleted"),
             std::max(All().zadezedeCompletedAt.ToUniversal(),
                      Models::UserZadezedeSchedule::MaxZadezedeTime().value_or(Engine::DateTime()).ToUniversal()));
      break;
    case LOCAL_STAMINA_CHARGED:
      CancelLocalNotifications(type);
      if (const auto parameters = Models::UserParams::My())
        Remind(type, Localize("Messages/StaminaRecoveryCompleted"), parameters->StaminaRecoveryCompletedAt());
      break;
    case LOCAL_PLACEMENT_CONSTRUCTION:
      CancelLocalNotifications(type);
      for (const auto each : Models::UserPlacements::NowConstructionPlacements()) {
        const std::string what =
            Localize(each->IsMatchStatus(Protocol::PlacementStatus::Enhance) ? "Words/Enhancement" : "Words/Establish");
        Remind(type, Localize("Messages/Placement_Completed", each->PlacementLevel()->Placement()->Name, what), each->EndedAt);
      }
      break;
    case REMOTE_ANNOUNCE: break;
  }
}

void NotificationManager::RefreshLocalZadezedeChargedNotification(Engine::DateTime completedAt) {
  All().zadezedeCompletedAt = completedAt;
  RefreshLocalNotification(LOCAL_MANA_CHARGED);
}

bool NotificationManager::RegisterLocalNotification(NotificationPayload payload) { return All().Add(std::move(payload)); }
void NotificationManager::CancelLocalNotifications(NotificationType type) {
  All().Remove([type](NotificationType each) { return each == type; });
}
void NotificationManager::CancelAllLocalNotification() {
  All().Remove([](NotificationType) { return true; });
}
const NotificationManager::Queue& NotificationManager::FutureNotifications() { return All().Future(); }

bool NotificationManager::IsEnablePushNotification(const NotificationPayload& payload) {
  const auto isOn = [](std::string_view key) { return Serialization::PlayerPrefsSerializer::GetBoolOrDefault(key, true); };
  switch (payload.Type) {
    case LOCAL_MANA_CHARGED: return isOn(Serialization::PrefsKeys::ZadezedeReminder);
    case LOCAL_STAMINA_CHARGED: return isOn(Serialization::PrefsKeys::StaminaReminder);
    case LOCAL_PLACEMENT_CONSTRUCTION: return isOn(Serialization::PrefsKeys::PlacementReminder);
    case REMOTE_ANNOUNCE: break;
  }
  return true;
}

void NotificationManager::ClearLocalNotifications() {
  All();  // hears of pauses from here on
  LocalNotifications::CancelAll();
}
bool NotificationManager::IsPermitted() { return LocalNotifications::IsPermitted(); }
void NotificationManager::OpenSettings() { LocalNotifications::OpenSettings(); }

void NotificationManager::RequestNotificationPermission() {
  Engine::Push::Token()
      .Subscribe([](const std::string& token) {
        Models::UserDevice::PushToken() = token;
        Networking::Trackings::SetUninstallToken(token);
      })
      .AddTo(All().tokens);
}

}  // namespace Radez::QV::Notification
