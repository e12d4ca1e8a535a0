#pragma once
// What changes from day to day about the player: stamina, followers, presents, the size of his bag.
#include "game/data/Fwd.h"
#include "game/data/Table.h"
#include "protocol/records/Account.h"
#include "protocol/tables/Account.h"

namespace Radez::QV::Models {

struct UserParam : Protocol::UserParam {
  static void AfterClear();

  RowPtr<Models::RankParam> RankParam() const;  // of the player's rank
  // "Not set" when it is full already.
  Engine::DateTime StaminaRecoveryCompletedAt() const;

  RowPtr<Models::Carpenter> Carpenter() const;
  RowPtr<Models::Inventory> Inventory() const;
  RowPtr<Models::Inventory> NextInventory() const;
  std::optional<std::string> PickupMissionTextureAssetBundleName() const;
  bool CallsToPresents() const;  // some wait, and the player has not been shown yet what to do with them
};
struct UserParams : Table<UserParam> {
  using UserParam = Models::UserParam;
  static constexpr std::uint32_t StaminaRecoveryTimePerStamina = Protocol::SecondsPerStamina;
  static RowPtr<UserParam> My() { return All().First(); }
};

struct StaminaGainItem : Protocol::StaminaGainItem {
  RowPtr<Models::Item> Item() const;
};
struct StaminaGainItems : Table<StaminaGainItem> {
  using StaminaGainItem = Models::StaminaGainItem;
};

}  // namespace Radez::QV::Models
