/*
 * Wraps each drawn reward from the server in a model that the presentation can show without
 * knowing its kind. MakeRewardModel picks the class by reward type and looks up the evolution row;
 * the models then answer from that row and from the hero or equipment it belongs to.
 */
#include "game/screens/gacha/GachaRewardModels.h"

#include "engine/data/Log.h"
#include "game/data/equipment/Equips.h"
#include "game/data/heroes/Heroes.h"
#include "game/screens/heroes/details/SkillDetailPopup.h"
#include "protocol/tables/Kinds.h"

namespace Radez::QV::UI {

int HeroRewardModel::JobType() const { return Evolution()->Hero()->JobType; }
Popup::SkillDetailPopupInitializeData HeroRewardModel::SkillPopupData() const {
  return Popup::SkillDetailPopupInitializeData::Of(*Evolution());
}

std::string EquipRewardModel::IconAssetBundleName() const { return Evolution()->Equip()->IconAssetBundleName(); }
int EquipRewardModel::JobType() const { return Evolution()->Equip()->EquipType; }
Popup::SkillDetailPopupInitializeData EquipRewardModel::SkillPopupData() const {
  return Popup::SkillDetailPopupInitializeData::Of(*Evolution());
}

GachaRewardPtr MakeRewardModel(const Protocol::GachaRewardViewModelData& data) {
  if (Models::IsMember(data.RewardType, Protocol::PresentType::Hero)) {
    // The row is checked here because the models read their evolution without asking whether it
    // exists. An unknown id falls through to the warning below.
    if (const auto stage = Models::HeroEvolutions::First<&Models::HeroEvolution::Id>(data.RewardId)) {
      const auto hero = std::make_shared<HeroRewardModel>(stage, data.FirstGained);
      hero->AutoAwakeData = data.HeroAutoAwake;
      hero->AutoSellData = data.HeroAutoSell;
      return hero;
    }
  } else if (Models::IsMember(data.RewardType, Protocol::PresentType::Equip)) {
    if (const auto stage = Models::EquipEvolutions::First<&Models::EquipEvolution::Id>(data.RewardId))
      return std::make_shared<EquipRewardModel>(stage, data.FirstGained);
  } else {
    // Other kinds of present are expected here, so they give null without a warning.
    return nullptr;
  }
  Engine::Log::Warn("No table knows {}, which was drawn", data.RewardId);
  return nullptr;
}

}  // namespace Radez::QV::UI
