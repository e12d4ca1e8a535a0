#pragma once
// What a reward is, in words and numbers; and the view of a draw that brought only one.
#include "game/screens/gacha/widgets/PreviewSpecView.h"
#include "game/ui/SwingableNumberText.h"
#include "game/ui/icons/Icon.h"

namespace Radez::QV::UI {

// New, awakened, or turned into points.
class GachaResultStatusView : public Engine::Component {
  FIELDS(GachaResultStatusView, (Ref<SceneObject>, newLabel), (Ref<SceneObject>, existRoot), (Ref<SceneObject>, sellRoot),
         (Ref<Icons::IconView>, sellPointIcon), (Ref<Engine::Label>, sellPointText), (SwingableNumberText, awakeText))

public:
  void SetSpec(const IGachaRewardModel& model);  // with the awakening as it was before the draw
  void StartAwakeCountTweenIfNeeded(bool isTween);

private:
  std::optional<Protocol::GachaHeroAutoAwakeViewModelData> awakeCount;  // none, too, when it has reached the end
  std::string awakeCountFormatText;
};

// It fills those of its parts that its template has.
class GachaResultSpecView : public Engine::Component {
  using Number = Ref<Engine::Label>;
  FIELDS(GachaResultSpecView, (Ref<PreviewSpecView>, specView), (Ref<GachaResultStatusView>, statusView), (Ref<Icons::IconView>, icon),
         (bool, isIconOnlyWithoutModel),  // it stands in for an accessory, which has none
         (Number, attack), (Number, defense), (Number, blast), (Number, smash), (Number, hp))

public:
  void SetSpec(const GachaRewardPtr& model) const;
  void StartAwakeCountTweenIfNeeded(bool isTween) const { statusView->StartAwakeCountTweenIfNeeded(isTween); }
};

class GachaResultSingleView : public Engine::Component {
  FIELDS(GachaResultSingleView, (Ref<GachaResultSpecView>, specView))

public:
  void SetData(GachaRewardPtr model);  // or none
  Routine Play();                      // ends with the reward's card before its model

private:
  GachaRewardPtr target;
};

}  // namespace Radez::QV::UI
