/*
 * Looks up the town's rows and turns them into answers for its screens. The lookups follow ids
 * from table to table: a built placement leads to its level, and the level to its placement, skin,
 * buffs and successor. Nothing is kept between calls, so the answers follow whatever the tables
 * hold at that moment. A lookup without a match gives none, and the amounts turn that into 0.
 */
#include "game/data/town/Town.h"

#include "engine/data/Localization.h"
#include "game/app/bundles/AssetBundleDescriptor.h"
#include "game/data/account/UserParams.h"
#include "game/foundation/time/Times.h"
#include "protocol/tables/TownBonus.h"

namespace Radez::QV::Models {

REGISTER_TABLE(Placement)
REGISTER_TABLE(PlacementLevel)
REGISTER_TABLE(PlacementLevelBuff)
REGISTER_TABLE(PlacementSkin)
REGISTER_TABLE(UserPlacement)
REGISTER_TABLE(UserPlacementSkin)
REGISTER_TABLE(Carpenter)
REGISTER_TABLE(UserTownBuff)

namespace {

std::int32_t ItemsOfAllRarities(UserTownBuffs::Target target) {
  using enum UserTownBuffs::Parameter;
  std::int32_t sum = 0;
  for (const auto rarity : {RarityItem1, RarityItem2, RarityItem3})
    sum += Engine::Truncate<std::int32_t>(UserTownBuffs::GetAmount(rarity, target));
  return sum;
}

// Steps are found by id, counted from the player's own, so the ids must follow each other without
// gaps: from step 3, one ahead is id 4. None before the player's parameters are there, or past the
// last id.
RowPtr<Carpenter> CarpenterAhead(std::uint32_t steps) {
  const auto parameters = UserParams::My();
  return parameters ? Carpenters::First<&Carpenter::Id>(parameters->CarpenterId + steps) : nullptr;
}

std::uint8_t AmountOf(const RowPtr<Carpenter>& step) { return step ? step->Amount : 0; }

}  // namespace

// --- What can be built ---

std::string Placement::IconAssetBundleName() const {
  const auto skin = PlacementSkins::First<&PlacementSkin::PlacementId>(Id);
  return skin ? AssetManagements::TownIconAssetBundleDescriptor(PlacementType, skin->SkinCode).Path() : std::string();
}

std::string PlacementLevelBuffs::GetBuffName(const PlacementLevelBuff& buff) {
  using Engine::Localize;
  // Parameters are tested before targets, so a buff that matches in both ways is named after its
  // parameter. The order decides the name.
  if (buff.IsMatchParameter(Parameter::Mana)) return Localize("Words/Mana");
  if (buff.IsMatchParameter(Parameter::Gold)) return Localize("Words/Gold");
  if (buff.IsMatchParameter(Parameter::PartyCost)) return Localize("Words/PartyCost");
  if (buff.IsMatchParameter(Parameter::MaxPlacements)) return Localize("Words/MaxEstablishCount");
  if (buff.IsMatchTarget(Target::WeaponExp)) return Localize("Words/WeaponEnhanceExp");
  if (buff.IsMatchTarget(Target::HeroExp)) return Localize("Words/HeroEnhanceExp");
  return buff.IsMatchTarget(Target::UserExp) ? Localize("Words/UserExp") : std::string();
}

RowPtr<Placement> PlacementLevel::Placement() const { return Placements::First<&Placement::Id>(PlacementId); }
RowPtr<PlacementSkin> PlacementLevel::PlacementSkin() const { return PlacementSkins::First<&PlacementSkin::Id>(DefaultPlacementSkinId); }
RowList<PlacementLevelBuff> PlacementLevel::PlacementLevelBuffs() const {
  return PlacementLevelBuffs::Every<&PlacementLevelBuff::PlacementLevelId>(Id);
}
RowPtr<PlacementLevel> PlacementLevel::NextPlacementLevel() const {
  // The link points backwards: the next level names the one it is reached from. The numbers of the
  // ids play no part.
  return PlacementLevels::First<&PlacementLevel::FromPlacementLevelId>(Id);
}

// --- What the player has built ---

bool UserPlacement::IsConstruction() const {
  return IsMatchStatus(Protocol::PlacementStatus::Build) || IsMatchStatus(Protocol::PlacementStatus::Enhance);
}
RowPtr<PlacementLevel> UserPlacement::PlacementLevel() const { return PlacementLevels::First<&PlacementLevel::Id>(PlacementLevelId); }
RowPtr<PlacementSkin> UserPlacement::PlacementSkin() const { return PlacementSkins::First<&PlacementSkin::Id>(PlacementSkinId); }

RowList<UserPlacement> UserPlacements::NowConstructionPlacements() { return All().Where(std::mem_fn(&UserPlacement::IsConstruction)); }

int UserPlacements::FinishedConstructionCount() {
  // The status still says build or enhance after the time has run out, so the end time has to be
  // compared as well. An end that falls on this very moment counts as finished.
  const auto hasEnded = [](const UserPlacement& each) { return TimeManagements::Times::Future(each.EndedAt) <= Engine::TimeSpan(0); };
  return static_cast<int>(NowConstructionPlacements().Where(hasEnded).size());
}

RowPtr<Carpenter> Carpenters::NowCarpenter() { return CarpenterAhead(0); }
RowPtr<Carpenter> Carpenters::NextCarpenter() { return CarpenterAhead(1); }
RowPtr<Carpenter> Carpenters::LimitCarpenter() {
  RowPtr<Carpenter> last;
  // The last step is the one with the highest id, whatever its amount. All rows are compared, so
  // their order in the table doesn't matter.
  for (const auto step : All())
    if (!last || step->Id > last->Id) last = step;
  return last;
}
std::uint8_t Carpenters::NowCarpenterAmount() { return AmountOf(NowCarpenter()); }
std::uint8_t Carpenters::LimitCarpenterAmount() { return AmountOf(LimitCarpenter()); }

// --- What it gives him ---

RowPtr<UserTownBuff> UserTownBuffs::Get(Parameter parameter, Target target) {
  // Parameter and target must both fit; of several such rows the first is taken.
  return All().First([&](const UserTownBuff& buff) { return buff.IsMatchParameter(parameter) && buff.IsMatchTarget(target); });
}
float UserTownBuffs::GetAmount(Parameter parameter, Target target) {
  const auto buff = Get(parameter, target);
  return buff ? buff->Amount : 0;
}
RowPtr<UserTownBuff> UserTownBuffs::Get(Parameter parameter, Protocol::ElementType element) {
  // Elements and jobs are turned into targets, so these two overloads search the same rows as the
  // one above.
  return Get(parameter, Protocol::TownBonus::TargetOf(element));
}
RowPtr<UserTownBuff> UserTownBuffs::Get(Parameter parameter, Protocol::JobType job) {
  return Get(parameter, Protocol::TownBonus::TargetOf(job));
}

// Experience for the player has a single item buff, not one for each rarity as heroes and weapons
// have.
std::int32_t UserTownBuffs::UserExpItemAmount() { return Engine::Truncate<std::int32_t>(GetAmount(Parameter::Item, Target::UserExp)); }
std::int32_t UserTownBuffs::HeroEnhanceItemAmount() { return ItemsOfAllRarities(Target::HeroExp); }
std::int32_t UserTownBuffs::WeaponEnhanceItemAmount() { return ItemsOfAllRarities(Target::WeaponExp); }

}  // namespace Radez::QV::Models
