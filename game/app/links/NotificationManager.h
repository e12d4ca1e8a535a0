#pragma once
// What the player is reminded of: his stamina is full, a house is built, the creatures of his town are back. While he plays, a toast tells
// him; while he is away, the phone does, if he wants it to.
#include <map>

#include "engine/data/DateTime.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Notification {

enum class NotificationType : std::uint8_t {
  LOCAL_MANA_CHARGED,  // the Zadezede are back
  LOCAL_STAMINA_CHARGED,
  LOCAL_PLACEMENT_CONSTRUCTION,
  REMOTE_ANNOUNCE = 100,
};

struct NotificationPayload {
  // For a time by the server's clock.
  NotificationPayload(NotificationType type, std::string message, Engine::DateTime serverTime);

  NotificationType Type;
  std::string Message;
  Engine::DateTime ServerTime;
  Engine::DateTime FireDateTime;  // what the device's own clock will show then, be it right or wrong

  std::int64_t FireDelayEpochTime() const { return static_cast<std::int64_t>(FireDateTime.ToUnixSeconds()); }
};

struct NotificationManager {
  // In the order of their times.
  using Queue = std::map<Engine::DateTime, NotificationPayload>;

  // Asks the game anew when the notifications of a kind are due.
  static void RefreshLocalNotification(NotificationType type);
  // The town says when the last of its Zadezede is back.
  static void RefreshLocalZadezedeChargedNotification(Engine::DateTime completedAt);
  // False for a time that has passed, or at which another one is due.
  static bool RegisterLocalNotification(NotificationPayload payload);
  static void CancelLocalNotifications(NotificationType type);
  static void CancelAllLocalNotification();
  static const Queue& FutureNotifications();
  static bool IsEnablePushNotification(const NotificationPayload& payload);

  // --- The phone's side ---
  static void ClearLocalNotifications();
  static bool IsPermitted();
  static void OpenSettings();
  static void RequestNotificationPermission();  // and hears from then on by which token the device can be reached
};

}  // namespace Radez::QV::Notification
