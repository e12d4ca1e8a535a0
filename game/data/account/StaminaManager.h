#pragma once
#include "engine/data/DateTime.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Stamina {

// Counts the player's stamina up between two answers of the server: a point each five minutes, up to the maximum of his rank. More than
// that, from items or a new rank, stays until it is used.
class StaminaManager {
public:
  static StaminaManager& Instance();
  StaminaManager();

  ReadOnlyProperty<std::uint16_t> NowStamina() const { return nowStamina; }
  ReadOnlyProperty<std::uint16_t> MaxStamina() const { return maxStamina; }
  ReadOnlyProperty<std::uint32_t> RestTimePerStamina() const { return restTimePerStamina; }  // seconds to the next point
  ReadOnlyProperty<bool> IsMax() const { return isMax; }
  Engine::DateTime RecoveryCompletedAt() const { return recoveryCompletedAt; }

  void Refresh();  // from the player's parameters
  void Calculate();
  void OpenStaminaRecoveryItemPopup() const;

private:
  ReactiveProperty<std::uint16_t> nowStamina{0}, maxStamina{0};
  ReactiveProperty<std::uint32_t> restTimePerStamina{0};
  ReactiveProperty<bool> isMax{false};
  Engine::DateTime recoveryCompletedAt;
  Subscriptions subscriptions;
};

}  // namespace Radez::QV::Stamina
