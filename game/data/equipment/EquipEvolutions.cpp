/*
 * Ties a stage of a weapon or an accessory to its piece, skin, experience row, evolution costs,
 * skills and owned copies, and tells which stage ids are default weapons. Links are found by id
 * when asked. The skill count is taken from the last stage and the icon from the default skin, so
 * both go through another row first.
 */
#include "game/data/equipment/EquipEvolutions.h"

#include "game/data/equipment/EquipGrowth.h"
#include "game/data/equipment/Equips.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/shops/Gachas.h"

namespace Radez::QV::Models {

REGISTER_TABLE(EquipEvolution)

bool EquipEvolutions::IsDefaultWeapon(std::uint32_t equipEvolutionId, std::uint8_t equipType) {
  // Type 0 and accessories have no default, whatever the id.
  if (equipType == 0 || equipType == static_cast<std::uint8_t>(Equips::EquipType::Accessory)) return false;
  // The id is built from the type: type 3 gives 3 * 10,000 + 10 = 30,010. Default weapons must
  // keep to this numbering in the table to be known as such.
  return equipEvolutionId == equipType * 10'000u + 10;
}

std::int32_t EquipEvolution::GetMaxSkillCount(Protocol::SkillType type) const {
  return static_cast<std::int32_t>(MaxEquipEvolution()->GetSkills(type).size());
}
std::string EquipEvolution::IconAssetBundleName() const { return EquipSkin()->IconAssetBundleName(); }

RowPtr<Equip> EquipEvolution::Equip() const { return Equips::First<&Equip::Id>(EquipId); }
// The skin that belongs to the stage, not one that a player has chosen.
RowPtr<EquipSkin> EquipEvolution::EquipSkin() const { return EquipSkins::First<&EquipSkin::Id>(DefaultEquipSkinId); }
RowPtr<EquipLevelupExp> EquipEvolution::EquipLevelupExp() const { return EquipLevelupExps::First<&EquipLevelupExp::Id>(EquipLevelupExpId); }
RowList<EquipEvolutionItem> EquipEvolution::EquipEvolutionItems() const {
  return EquipEvolutionItems::Every<&EquipEvolutionItem::EquipEvolutionId>(Id);
}
RowList<EquipEvolutionEquip> EquipEvolution::EquipEvolutionEquips() const {
  return EquipEvolutionEquips::Every<&EquipEvolutionEquip::EquipEvolutionId>(Id);
}
RowList<EquipEvolutionSkill> EquipEvolution::EquipEvolutionSkills() const {
  return EquipEvolutionSkills::Every<&EquipEvolutionSkill::EquipEvolutionId>(Id);
}
RowList<GachaRewardPreviewEquip> EquipEvolution::GachaRewardPreviewEquips() const {
  return GachaRewardPreviewEquips::Every<&GachaRewardPreviewEquip::EquipEvolutionId>(Id);
}
RowList<UserEquip> EquipEvolution::UserEquips() const { return UserEquips::Every<&UserEquip::EquipEvolutionId>(Id); }

}  // namespace Radez::QV::Models
