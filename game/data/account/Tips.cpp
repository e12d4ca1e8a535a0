/*
 * Picks a random tip out of those that fit a category and are within their term.
 */
#include "game/data/account/Tips.h"

#include "engine/maths/Random.h"
#include "game/foundation/time/Times.h"
#include "protocol/AssetNamingConventions.h"

namespace Radez::QV::Models {

REGISTER_TABLE(Tip)
REGISTER_TABLE(ApologyReason)

bool Tip::IsValid() const { return TimeManagements::Session::IsIn(StartedAt, EndedAt); }
std::string Tip::TextureAssetBundleName() const { return AssetManagements::AssetNamingConventions::TipsTexture(Id); }

RowPtr<Tip> Tips::GetRandomTip(Category category) {
  // Tips of the category Every fit whatever category is asked for.
  const RowList<Tip> tips = All().Where(
      [category](const Tip& tip) { return (tip.IsMatchCategory(Category::Every) || tip.IsMatchCategory(category)) && tip.IsValid(); });
  // Without this the draw would be made from an empty range.
  if (tips.empty()) return nullptr;
  return tips[static_cast<std::size_t>(Engine::Random::Range(0, static_cast<int>(tips.size())))];
}

}  // namespace Radez::QV::Models
