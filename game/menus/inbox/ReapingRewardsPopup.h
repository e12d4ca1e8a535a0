#pragma once
#include <deque>

#include "engine/ui/Label.h"
#include "game/menus/inbox/RewardEffect.h"
#include "game/ui/icons/Icon.h"
#include "game/ui/icons/PresentInfo.h"
#include "game/ui/popup/PopupBase.h"

namespace Radez::QV::UI::Popup {

struct ReapingRewardsPopupInitializeData;

// Presents what the player has earned: all in a list, and one after the other with a burst of light. A tap leads to the next.
class ReapingRewardsPopup : public PopupOf<ReapingRewardsPopupInitializeData> {
public:
  // What they were earned for.
  enum class RewardType : std::uint8_t {
    QuestFirstClear,
    LocationFirstClear,
    AreaFirstClear,
    MissionComplete,
    Mvp,
    NewbiePresent,
    TutorialComplete,
    ScenarioComplete,
    AwakePointGet,
  };
  // One of them is shown.
  struct CategoryText {
    FIELDS(CategoryText, (Ref<Engine::Label>, quest), (Ref<Engine::Label>, scenario), (Ref<Engine::Label>, mission),
           (Ref<Engine::Label>, awake), (Ref<Engine::Label>, mvp))
  };
  struct Reward {
    FIELDS(Reward, (Ref<SceneObject>, root), (Ref<Engine::Label>, name), (Ref<Engine::Label>, amount))
  };

private:
  FIELDS(ReapingRewardsPopup, (Ref<Engine::Button>, button), (Ref<SceneObject>, title), (CategoryText, categoryText),
         (Ref<Icons::IconView>, rewardIconView), (Ref<TweenGroup>, iconTweenGroup), (Ref<Engine::Label>, getRewardName),
         (Ref<Engine::Label>, getRewardAmount), (Ref<Engine::Label>, description), (Ref<Engine::Label>, caution), (Ref<SceneObject>, rows),
         (std::vector<Reward>, rewards), (RewardEffect, acquisitionEffect), (RewardEffect, loopEffect))

protected:
  void Initialize(const ReapingRewardsPopupInitializeData& data) override;
  void OnOpened() override;
  void OnClickedBackButton() override;  // a tap anywhere

private:
  struct Words;
  void RefreshText(RewardType type, bool hasOverflow);
  void RefreshRewardNames(const Present::PresentInfos& infos);
  void RefreshGetReward(Present::PresentInfo info);
  Routine OnNext();

  enum class IconState : std::uint8_t { None, Moving, Shown };
  std::deque<Present::PresentInfo> presentInfos;  // still to come
  IconState icon = IconState::None;
  bool hasBegun = false;
};

// The popup has a sound of its own for each reward: open it with IgnoreOpenSE.
struct ReapingRewardsPopupInitializeData : PopupInitializeBaseData {
  ReapingRewardsPopupInitializeData(ReapingRewardsPopup::RewardType rewardType, Present::PresentInfos presentInfos)
      : PopupInitializeBaseData("Reward", "ReapingRewards"), RewardType(rewardType), PresentInfos(std::move(presentInfos)) {}
  ReapingRewardsPopupInitializeData(Protocol::RewardReason reason, Present::PresentInfos presentInfos);

  ReapingRewardsPopup::RewardType RewardType;
  Present::PresentInfos PresentInfos;
  bool HasOverflow = false;  // some of it did not fit into the bag, and lies in the present box
};

}  // namespace Radez::QV::UI::Popup
