#pragma once
// Small texts and pictures for waits and apologies.
#include "game/data/Table.h"
#include "protocol/tables/Account.h"

namespace Radez::QV::Models {

struct Tip : Protocol::Tip {
  bool IsMatchCategory(Protocol::TipCategory category) const { return IsMember(Category, category); }
  bool IsValid() const;  // today
  std::string TextureAssetBundleName() const;
};
struct Tips : Table<Tip> {
  using Tip = Models::Tip;
  using Category = Protocol::TipCategory;
  static RowPtr<Tip> GetRandomTip(Category category);
};

// Why the player got a present that he did not earn.
struct ApologyReason : Protocol::ApologyReason {};
struct ApologyReasons : Table<ApologyReason> {
  using ApologyReason = Models::ApologyReason;
};

}  // namespace Radez::QV::Models
