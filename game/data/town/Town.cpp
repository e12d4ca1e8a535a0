#include "game/data/town/Town.h"

#include "game/foundation/time/Times.h"
#include "protocol/AssetNamingConventions.h"

namespace Radez::QV::Models {

REGISTER_TABLE(Placement)
REGISTER_TABLE(PlacementLevel)
REGISTER_TABLE(UserPlacement)
REGISTER_TABLE(PlacementSkin)
REGISTER_TABLE(Carpenter)
REGISTER_TABLE(UserTownBuff)

namespace {

// The member's place counts from the first target of its kind; heroes of no element and of no playable job have no target.
UserTownBuffs::Target TargetOf(std::size_t member, UserTownBuffs::Target first, std::size_t count) {
  if (member == 0 || member > count) return UserTownBuffs::Target::None;
  return static_cast<UserTownBuffs::Target>(static_cast<std::size_t>(first) + member - 1);
}

}  // namespace

std::string Placement::IconAssetBundleName() const {
  using Names = AssetManagements::AssetNamingConventions;
  const std::uint32_t skinCode = PlacementSkins::First<&PlacementSkin::PlacementId>(Id)->SkinCode;
  switch (static_cast<Placements::PlacementType>(PlacementType)) {
    case Placements::PlacementType::Building: return Names::BuildingIconTexture(skinCode);
    case Placements::PlacementType::Decoration: return Names::DecorationIconTexture(skinCode);
    case Placements::PlacementType::Infra: return Names::InfrastructureIconTexture(skinCode);
  }
  return {};
}

RowPtr<Placement> PlacementLevel::Placement() const { return Placements::First<&Placement::Id>(PlacementId); }
RowPtr<PlacementLevel> UserPlacement::PlacementLevel() const { return PlacementLevels::First<&PlacementLevel::Id>(PlacementLevelId); }

RowList<UserPlacement> UserPlacements::NowConstructionPlacements() {
  return All().Where([](const UserPlacement& each) { return each.IsMatchStatus(Status::Build) || each.IsMatchStatus(Status::Enhance); });
}

int UserPlacements::FinishedConstructionCount() {
  const auto hasEnded = [](const UserPlacement& each) { return TimeManagements::Times::Future(each.EndedAt) <= Engine::TimeSpan(0); };
  return static_cast<int>(NowConstructionPlacements().Where(hasEnded).size());
}

RowPtr<UserTownBuff> UserTownBuffs::Get(Parameter parameter, Target target) {
  return All().First([&](const UserTownBuff& buff) { return IsMember(buff.Parameter, parameter) && IsMember(buff.Target, target); });
}
RowPtr<UserTownBuff> UserTownBuffs::Get(Parameter parameter, Protocol::ElementType element) {
  return Get(parameter, TargetOf(static_cast<std::size_t>(element), Target::ElementRed, 5));
}
RowPtr<UserTownBuff> UserTownBuffs::Get(Parameter parameter, Protocol::JobType job) {
  return Get(parameter, TargetOf(static_cast<std::size_t>(job), Target::JobSaber, 9));
}

}  // namespace Radez::QV::Models
