#pragma once
// What the player can pay with. The server alone changes it; views read it again when a table tells that it was reloaded.
#include "game/data/Table.h"
#include "protocol/records/Items.h"
#include "protocol/tables/Kinds.h"

namespace Radez::QV::Models {

struct UserJewel : Protocol::UserJewel {
  static void AfterClear();
  bool IsMatchJewelType(Protocol::JewelType type) const { return IsMember(JewelType, type); }
};
struct UserJewels : Table<UserJewel> {
  using UserJewel = Models::UserJewel;
  using JewelType = Protocol::JewelType;
  // What a new player sees until he has used his first draw.
  static constexpr std::uint32_t TutorialPresentJewel = 250;

  static std::uint32_t TotalJewels();
  static std::uint32_t FreeJewels();
  static std::uint32_t CompensationJewels();  // those that were bought
};

struct UserWallet : Protocol::UserWallet {
  static void AfterClear();
  bool IsMatchWalletType(Protocol::WalletType type) const { return IsMember(WalletType, type); }
  std::string Name() const;
  std::string IconAssetBundleName() const;
};
struct UserWallets : Table<UserWallet> {
  using UserWallet = Models::UserWallet;
  using WalletType = Protocol::WalletType;

  // Every player has the first two and the last from the beginning, but friend points only once he got some.
  static std::uint32_t GoldCount();
  static std::uint32_t ManaCount();
  static std::uint32_t FrindPointCount();
  static std::uint32_t AwakeSellPoint();
  static bool IsGoldShortage(std::uint32_t value) { return GoldCount() < value; }
  static bool IsManaShortage(std::uint32_t value) { return ManaCount() < value; }

  static std::string WalletName(std::uint8_t walletType);
  static std::string WalletIconAssetBundleName(std::uint32_t walletType);
};

}  // namespace Radez::QV::Models
