#pragma once
#include "game/screens/gacha/lobby/Previews.h"
#include "game/screens/gacha/lobby/TopWidgets.h"
#include "game/screens/gacha/widgets/PreviewSpecView.h"

namespace Radez::QV::UI {

// Who poses in the lobby, and what is told of him. The heroes or weapons of the gacha in front follow one another by themselves; a tap
// brings the next, and another tells a hero's story.
class GachaPreviewStage {
  using ButtonRef = Ref<Engine::Button>;
  FIELDS(GachaPreviewStage, (Ref<GachaSceneModel>, model), (Ref<GachaHeroListAlignController>, heroListAlignController),
         (Ref<GachaEquipListAlignController>, equipAlignController), (Ref<GachaTopCamera>, gachaTopCamera),
         (Ref<PreviewSpecView>, specView), (ButtonRef, scenarioButton), (ButtonRef, changeButton), (Ref<Engine::Image>, changeButtonBG),
         (Ref<SceneObject>, changeButtonEvolve), (Ref<SceneObject>, changeButtonNext), (Ref<SceneObject>, rarityLotCaution),
         (Ref<SceneObject>, pop), (Seconds, modelPreviewDuration, 5))

public:
  void Open();
  void Close();  // nobody follows any more

  void ShowKind() const;                                          // the row of the selected one
  void MoveToGacha(const GachaPtr& gacha);                        // none: nothing is on offer
  bool FocusToIndex(const Models::Gacha& gacha, int focusIndex);  // false for one that has no place
  void DoSpawnCurrentHero() const;

private:
  // With the row of the selected kind, unless that is empty.
  template <class Action>
  void WithRow(Action action) const;
  Routine Move(GachaPtr gacha);

  void NextModel();
  void RestartPreviewClock();
  Seconds PreviewDuration() const;

  void RefreshSpecView() const;
  void ShowSpec(const GachaHeroListAlignData& data) const;
  void ShowSpec(const GachaEquipListAlignData& data) const;
  Routine OfferScenario();

  SubscriptionSlot previewClock;
  Subscriptions visit;
};

}  // namespace Radez::QV::UI
