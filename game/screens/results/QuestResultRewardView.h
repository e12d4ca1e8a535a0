#pragma once
#include "engine/ui/Canvas.h"
#include "game/menus/inbox/RewardEffect.h"
#include "game/screens/results/QuestResultView.h"
#include "game/ui/SwingableNumberText.h"
#include "game/ui/icons/Icon.h"
#include "game/ui/icons/PresentInfo.h"

namespace Radez::QV::UI {

// One thing that was found. Most lie hidden under the mark of their rarity until they are opened.
class DropRewardView : public Engine::Component {
  FIELDS(DropRewardView, (Ref<Icons::IconView>, rewardIconView), (Ref<Engine::CanvasGroup>, iconRoot), (Ref<Engine::Image>, dropRarityIcon),
         (Ref<SceneObject>, rewardTypeRoot), (Ref<Engine::Label>, rewardType),  // names a bonus
         (RewardEffect, openEffect))

public:
  void Initialize(int slotIndex, const std::optional<Present::PresentInfo>& present, std::uint8_t displayType);  // without one it hides
  void OpenReward(bool isSkip);                                                                                  // each in its turn
  ReadOnlyProperty<bool> IsOpened() const { return isOpened; }

private:
  Routine Uncover();
  void ShowOpened();

  int index = 0;
  ReactiveProperty<bool> isOpened{false};
  Subscriptions uncovering;
};

// What the battle has brought in: its gold and mana are counted, and its drops come open one after the other.
class QuestResultRewardView : public QuestResultView {
public:
  class DropResourceGroup : public QuestResultSubView {
    FIELDS(DropResourceGroup, (SwingableNumberText, gold), (SwingableNumberText, mana))

  public:
    void Setup(std::uint32_t earnedGold, std::uint32_t earnedMana);

  protected:
    Routine WaitForPlaying() override;

  private:
    std::uint32_t goldValue = 0, manaValue = 0;
  };

  class DropRewardGroup : public QuestResultSubView {
    FIELDS(DropRewardGroup, (Ref<SceneObject>, root), (Ref<SceneObject>, emptyCaution))  // the slots are below the root

  public:
    void Setup(std::vector<Protocol::RoundQuestRewardViewModelData> roundRewards);  // as many as there are slots

  protected:
    Routine WaitForPlaying() override;

  private:
    std::vector<Ref<DropRewardView>> rewards;
  };

private:
  FIELDS(QuestResultRewardView, (DropResourceGroup, dropResourceGroup), (DropRewardGroup, dropRewardGroup))

public:
  bool Setup(const ResultPopupInitializeData& data) override;
};

}  // namespace Radez::QV::UI
