/*
 * Registers the shop and shop product tables, follows links between their rows by id, and builds
 * asset paths from a shop's digest and id.
 */
#include "game/data/shops/Shops.h"

#include "game/foundation/time/Times.h"
#include "protocol/AssetNamingConventions.h"

namespace Radez::QV::Models {

REGISTER_TABLE(Shop)
REGISTER_TABLE(ShopProduct)

bool Shop::InSession() const { return TimeManagements::Session::IsIn(PublishedAt, ExpiredAt); }
RowList<ShopProduct> Shop::ShopProducts() const { return ShopProducts::Every<&ShopProduct::ShopId>(Id); }
// Digest "ab", id 7 and file name "x" give "/shops/ab-7/x".
std::string Shop::ShopAssetPath(std::string_view fileName) const { return Engine::Format("/shops/{0}-{1}/{2}", Digest, Id, fileName); }
std::string Shop::BannerPath() const { return ShopAssetPath(AssetManagements::AssetNamingConventions::ShopBanner()); }

RowPtr<ShopProduct> ShopProduct::FromShopProduct() const { return ShopProducts::First<&ShopProduct::Id>(FromShopProductId); }

}  // namespace Radez::QV::Models
