/*
 * Makes the icon of a material from its item's bundle name and rarity, either plain or with an
 * amount written on it.
 */
#include "game/screens/growth/models/MaterialIcons.h"

#include "game/data/account/Items.h"

namespace Radez::QV::UI {

using Icons::IconInfo;

IconInfo MaterialIcons::Of(const Models::Item& item) { return IconInfo::ItemIconInfo(item.IconAssetBundleName(), {}, "", item.Rarity); }

IconInfo MaterialIcons::Of(const Models::Item& item, std::int64_t amount) {
  return IconInfo::ItemIconInfo(item.IconAssetBundleName(), Icons::IconTypes::ValueType::Amount, std::to_string(amount), item.Rarity);
}

}  // namespace Radez::QV::UI
