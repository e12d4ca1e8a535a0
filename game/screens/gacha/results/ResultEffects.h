#pragma once
// One reward has the whole screen: its model is presented, its name and stars come in, and a button leads on.
#include "engine/animation/Animator.h"
#include "engine/ui/controls/Button.h"
#include "game/screens/gacha/GachaRewardModels.h"
#include "game/screens/growth/show/CountingViews.h"
#include "game/screens/growth/show/ResultViews.h"

namespace Radez::QV::UI {

class GachaResultSpecView;

// Of three objects for the rarities 3, 4 and 5. Any other rarity hides them all.
void ShowOnlyRarity(const std::vector<Ref<SceneObject>>& objects, int rarity);

class ResultEffectBase : public Engine::Component {
public:
  struct RarityParameter {
    // An ordinary skip is ignored for the second of the two times.
    FIELDS(RarityParameter, (int, Rarity), (Seconds, TotalDuration), (Seconds, SkipEnableDuration), (Ref<SceneObject>, EffectObject),
           (Ref<Engine::Animator>, TextEffectAnimator))
  };

  // Shows itself, and ends hidden when the player has gone on. The model stays until Close.
  Routine Play(GachaRewardPtr reward);
  void Close() const;

protected:
  FIELDS(ResultEffectBase, (Ref<Engine::Button>, nextButton), (std::vector<RarityParameter>, rarityParameters), (Ref<SceneObject>, caption),
         (Ref<GachaResultSpecView>, specView))

  virtual Routine Perform() = 0;
  virtual void OnSkipAppeal();
  // Until its time is over or it is skipped, and then until the button is pressed.
  Routine PlayTimed();

  GachaRewardPtr model;
  const RarityParameter* selectedParameter = nullptr;

private:
  void SetTextEffectActive(bool isActive) const;
};

// A second copy awakens the first before the player's eyes, or turns into points.
class HeroResultEffect : public ResultEffectBase {
  FIELDS(HeroResultEffect, (Ref<SceneObject>, awakeRoot), (Seconds, heroBadgeDelay, 0.6), (Seconds, heroBadgeDuration, 5),
         (Ref<Engine::Animator>, heroBadgeAnimator), (Ref<Engine::Button>, badgeSkipButton), (Seconds, animationResultDuration, 2),
         (Ref<GrowupAnimationResultView>, animationResultView), (Seconds, awakeLevelUpDuration, 2),
         (Ref<GrowupAnimationAwakenLevelUpView>, awakeLevelUpView), (Ref<GrowupAnimationParametersUpView>, parameterView),
         (Seconds, reapingRewardsPopupDelay, 0.3))

private:
  Routine Perform() override;
  void OnSkipAppeal() override;
  std::shared_ptr<const HeroRewardModel> Hero() const { return std::static_pointer_cast<const HeroRewardModel>(model); }

  Routine PresentAwakening();
  void SetAwakeViews() const;
  Routine ShowBadge();
  Routine WaitForPage(Seconds timedPart);
  Routine PresentAwakePoints();

  SubscriptionSlot pageTimer;
};

class EquipEffectResult : public ResultEffectBase {
  FIELDS(EquipEffectResult)

private:
  Routine Perform() override;
};

}  // namespace Radez::QV::UI
