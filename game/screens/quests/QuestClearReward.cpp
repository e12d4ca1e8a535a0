/*
 * Shows what a clear gives: a frame and title by kind of reward, then one icon for each present as
 * far as the icons reach.
 */
#include "game/screens/quests/QuestClearReward.h"

#include "engine/data/Localization.h"
#include "game/data/quests/UserQuests.h"
#include "game/ui/icons/SpritePackages.h"

namespace Radez::QV::UI {

void QuestClearReward::Initialize(Models::UserQuests::RewardType rewardType, const Present::PresentInfos& presents) const {
  uiRoot->SetActive(!presents.empty());
  if (presents.empty()) return;
  frame->SetSprite(SpritePackageManager::Instance().FindSprite(SpritePackageHash::QuestClearRewardFrames, static_cast<int>(rewardType)));
  const bool isFirst = rewardType == Models::UserQuests::RewardType::FirstClear;
  title->SetText(Engine::Localize(isFirst ? "Words/QuestFirstClear" : "Words/QuestLapsClear"));

  // True includes the inactive icons, which matters because an earlier call with fewer presents
  // may have switched some off.
  const auto slots = uiRoot->GetComponentsInChildren<Icons::IconView>(true);
  // Six presents on four icons give "+2"; the unsigned subtraction runs only when presents
  // outnumber the icons.
  more->SetText(presents.size() > slots.size() ? Engine::Format("+{0}", presents.size() - slots.size()) : "");
  for (std::size_t i = 0; i < slots.size(); ++i) {
    slots[i]->Host()->SetActive(i < presents.size());
    if (i < presents.size()) slots[i]->Icon().SetupBasicParts(presents[i].IconInfo);
  }
}

}  // namespace Radez::QV::UI
