/*
 * Answers how much the player owns of each currency, straight from the jewel and wallet tables.
 * Private helpers find the amount by type; only the total of jewels sums rows itself. No amount is
 * kept here, so a call sees the tables as they stand.
 */
#include "game/data/account/Currencies.h"

#include "game/data/Words.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/foundation/PrefsKeys.h"
#include "game/foundation/events/App.h"
#include "protocol/AssetNamingConventions.h"

namespace Radez::QV::Models {

REGISTER_TABLE(UserJewel)
REGISTER_TABLE(UserWallet)

namespace {

// Goes through all rows without stopping, so of several with the type the last one counts; with
// none the amount is 0.
std::uint32_t LastAmountOf(UserJewels::JewelType type) {
  std::uint32_t amount = 0;
  for (const auto jewel : UserJewels::All())
    if (jewel->IsMatchJewelType(type)) amount = jewel->Amount;
  return amount;
}

// A player has none of what he never had.
std::uint32_t AmountIn(UserWallets::WalletType type) {
  const RowPtr<UserWallet> wallet = UserWallets::First<&UserWallet::WalletType>(static_cast<std::uint8_t>(type));
  return wallet ? wallet->Amount : 0;
}

}  // namespace

void UserJewel::AfterClear() { Events::UserJewelsReloaded::Get().PublishGlobal(); }
void UserWallet::AfterClear() { Events::UserWalletsReloaded::Get().PublishGlobal(); }

std::uint32_t UserJewels::TotalJewels() {
  const RowList<UserJewel> jewels = All();
  // An empty table yields 250 until the key is stored and 0 afterwards, while FreeJewels gives 0
  // in both cases.
  if (jewels.empty())
    return Serialization::PlayerPrefsSerializer::HasKey(Serialization::PrefsKeys::TutorialGachaToken) ? 0 : TutorialPresentJewel;
  // Rows of other types are left out: 100 of the one and 50 of the other give 150, whatever else
  // is there.
  std::uint32_t total = 0;
  for (const auto jewel : jewels)
    if (jewel->IsMatchJewelType(JewelType::Free) || jewel->IsMatchJewelType(JewelType::Android)) total += jewel->Amount;
  return total;
}
std::uint32_t UserJewels::FreeJewels() { return LastAmountOf(JewelType::Free); }
std::uint32_t UserJewels::CompensationJewels() { return LastAmountOf(JewelType::Android); }

std::uint32_t UserWallets::GoldCount() { return AmountIn(WalletType::Gold); }
std::uint32_t UserWallets::ManaCount() { return AmountIn(WalletType::Mana); }
std::uint32_t UserWallets::FrindPointCount() { return AmountIn(WalletType::FriendPoint); }
std::uint32_t UserWallets::AwakeSellPoint() { return AmountIn(WalletType::AwakeSellPoint); }

std::string UserWallets::WalletName(std::uint8_t walletType) {
  // The terms stand in the order of the type's numbers, counted from 1, so a new one must go to
  // its own place.
  return WordOf(walletType, {"Gold", "Mana", "FriendPoint", "AwakeSellPoint"});
}
std::string UserWallets::WalletIconAssetBundleName(std::uint32_t walletType) {
  return AssetManagements::AssetNamingConventions::WalletIconTexture(walletType);
}
std::string UserWallet::Name() const { return UserWallets::WalletName(WalletType); }
std::string UserWallet::IconAssetBundleName() const { return UserWallets::WalletIconAssetBundleName(WalletType); }

}  // namespace Radez::QV::Models
