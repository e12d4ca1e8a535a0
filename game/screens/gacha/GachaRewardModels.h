#pragma once
// One thing that was drawn, as the presentation and the results show it.
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "protocol/api/Gachas.h"

namespace Radez::QV::UI {

namespace Popup {
struct SkillDetailPopupInitializeData;
}

class IGachaRewardModel {
public:
  static constexpr int AppealRarity = 5;

  virtual ~IGachaRewardModel() = default;
  virtual std::string IconAssetBundleName() const = 0;
  virtual int JobType() const = 0;  // or the type of equipment
  virtual bool IsNew() const = 0;
  bool IsAppeal() const { return IsNew() || Rarity() >= AppealRarity; }  // among ten, it gets the whole screen
  virtual std::string Name() const = 0;
  virtual int Rarity() const = 0;
  virtual int StatOf(Models::Stat stat) const = 0;  // at level 1
  virtual Popup::SkillDetailPopupInitializeData SkillPopupData() const = 0;
};
using GachaRewardPtr = std::shared_ptr<const IGachaRewardModel>;

template <class Stage>
class StageRewardModel : public IGachaRewardModel {
public:
  explicit StageRewardModel(Models::RowPtr<Stage> stage, bool isNew = false) : evolution(std::move(stage)), isNew(isNew) {}

  const Models::RowPtr<Stage>& Evolution() const { return evolution; }
  bool IsNew() const override { return isNew; }
  int Rarity() const override { return evolution->Rarity(); }
  int StatOf(Models::Stat stat) const override { return evolution->StatOnLevel(stat, 1); }

private:
  Models::RowPtr<Stage> evolution;
  bool isNew;
};

class HeroRewardModel : public StageRewardModel<Models::HeroEvolution> {
public:
  using StageRewardModel::StageRewardModel;
  std::string IconAssetBundleName() const override { return Evolution()->IconAssetBundleName(); }
  int JobType() const override;
  std::string Name() const override { return Evolution()->DisplayName(); }
  Popup::SkillDetailPopupInitializeData SkillPopupData() const override;

  // A second copy has awakened the first, or has become points.
  std::optional<Protocol::GachaHeroAutoAwakeViewModelData> AutoAwakeData;
  std::optional<Protocol::GachaHeroAutoSellViewModelData> AutoSellData;
};

class EquipRewardModel : public StageRewardModel<Models::EquipEvolution> {
public:
  using StageRewardModel::StageRewardModel;
  std::string IconAssetBundleName() const override;  // of its first stage
  int JobType() const override;
  std::string Name() const override { return Evolution()->Name; }
  Popup::SkillDetailPopupInitializeData SkillPopupData() const override;
};

// None for what is neither hero nor equipment, and for what no table knows.
GachaRewardPtr MakeRewardModel(const Protocol::GachaRewardViewModelData& data);

// Each is null for a reward of the other kind.
inline const HeroRewardModel* AsHero(const IGachaRewardModel& reward) { return dynamic_cast<const HeroRewardModel*>(&reward); }
inline const EquipRewardModel* AsEquip(const IGachaRewardModel& reward) { return dynamic_cast<const EquipRewardModel*>(&reward); }

}  // namespace Radez::QV::UI
