/*
 * Works out what follows from the player's daily values by joining them with the rank, carpenter,
 * inventory and item tables. The answers are computed at each call and not kept.
 */
#include "game/data/account/UserParams.h"

#include "game/data/account/GlobalLimits.h"
#include "game/data/account/Items.h"
#include "game/data/account/Users.h"
#include "game/data/town/Town.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/foundation/PrefsKeys.h"
#include "game/foundation/events/App.h"
#include "protocol/AssetNamingConventions.h"

namespace Radez::QV::Models {

REGISTER_TABLE(UserParam)
REGISTER_TABLE(StaminaGainItem)

void UserParam::AfterClear() { Events::UserParamsReloaded::Get().PublishGlobal(); }

// Dereferences the user's row, so it needs a player who is logged in.
RowPtr<RankParam> UserParam::RankParam() const { return RankParams::First<&RankParam::Rank>(Users::My()->Rank); }

// With 97 of 100 stamina and 300 seconds for each point, it is 3 * 300 = 900 seconds after
// StaminaRecoveredAt.
Engine::DateTime UserParam::StaminaRecoveryCompletedAt() const {
  const std::uint16_t most = RankParam()->MaxStamina;
  // Stamina above the maximum counts as full too, which keeps the difference below from turning
  // negative.
  if (Stamina >= most) return {};
  const std::chrono::seconds wait(std::int64_t{most - Stamina} * UserParams::StaminaRecoveryTimePerStamina);
  return (StaminaRecoveredAt.ToUniversal() + wait).ToLocal();  // summer time may begin before
}

RowPtr<Carpenter> UserParam::Carpenter() const { return Carpenters::First<&Carpenter::Id>(CarpenterId); }
RowPtr<Inventory> UserParam::Inventory() const { return Inventories::First<&Inventory::Id>(InventoryId); }
// Relies on ids that follow each other by size: after inventory 3 comes 4. Empty when no row has
// the next id.
RowPtr<Inventory> UserParam::NextInventory() const { return Inventories::First<&Inventory::Id>(Inventory()->Id + 1u); }

std::optional<std::string> UserParam::PickupMissionTextureAssetBundleName() const {
  // An id of 0 means that no mission is picked up.
  if (MissionPickupId == 0) return std::nullopt;
  return AssetManagements::AssetNamingConventions::PickupMissionTexture(MissionPickupId);
}

bool UserParam::CallsToPresents() const {
  using namespace Serialization;
  // The hint is due until the setting is stored as false, so deleting the settings brings it back.
  return Users::IsTutorialCompleted() && PresentCount != 0 && PlayerPrefsSerializer::GetBoolOrDefault(PrefsKeys::PresentGuidance, true);
}

RowPtr<Item> StaminaGainItem::Item() const { return Items::First<&Item::Id>(ItemId); }

}  // namespace Radez::QV::Models
