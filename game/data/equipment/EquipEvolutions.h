#pragma once
#include "game/data/heroes/Growth.h"
#include "protocol/tables/Equips.h"

namespace Radez::QV::Models {

// A stage of a weapon or an accessory.
struct EquipEvolution : Protocol::EquipEvolution, Evolution<EquipEvolution> {
  RowPtr<EquipEvolution> MaxEquipEvolution() const { return LastStage(); }
  RowPtr<EquipEvolution> NextEquipEvolution() const { return NextStage(); }
  std::int32_t GetMaxSkillCount(Protocol::SkillType type) const;  // in the last stage
  std::string IconAssetBundleName() const;
  bool IsMatchEnhanceType(Protocol::EnhanceType type) const { return IsMember(EnhanceType, type); }
  bool IsMatchAwakeningType(Protocol::AwakeningType type) const { return IsMember(AwakeningType, type); }

  RowPtr<Models::Equip> Equip() const;
  RowPtr<Models::EquipSkin> EquipSkin() const;
  RowPtr<Models::EquipLevelupExp> EquipLevelupExp() const;
  // What it takes to get here.
  RowList<EquipEvolutionItem> EquipEvolutionItems() const;
  RowList<EquipEvolutionEquip> EquipEvolutionEquips() const;
  RowList<EquipEvolutionSkill> EquipEvolutionSkills() const;
  RowList<GachaRewardPreviewEquip> GachaRewardPreviewEquips() const;
  RowList<UserEquip> UserEquips() const;
};
struct EquipEvolutions : Table<EquipEvolution> {
  using EquipEvolution = Models::EquipEvolution;
  using EnhanceType = Protocol::EnhanceType;
  using AwakeningType = Protocol::AwakeningType;

  // The weapon that every hero of a job has from the beginning: screens show it as none.
  static bool IsDefaultWeapon(std::uint32_t equipEvolutionId, std::uint8_t equipType);
};

}  // namespace Radez::QV::Models
