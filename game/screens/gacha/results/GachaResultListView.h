#pragma once
// Several rewards: they come in closed, and open one after the other. One that is new or rare is taken out and given the whole screen
// first. A skip opens the ordinary ones up to the next of those.
#include "engine/animation/Animator.h"
#include "engine/tween/Sequence.h"
#include "engine/ui/Canvas.h"
#include "game/screens/gacha/results/ResultViews.h"

namespace Radez::QV::UI {

class GachaResultThumbnailButton : public Engine::Component {
  using Root = Ref<SceneObject>;
  // `rarityRoot` is its closed face, `iconRoot` the open one.
  FIELDS(GachaResultThumbnailButton, (Ref<GachaResultSpecView>, specView), (Ref<Engine::Image>, rarity), (Root, iconRoot),
         (Root, rarityRoot), (Root, rarityEffectRoot), (std::vector<Root>, rarityEffects), (Ref<Engine::Button>, button),
         (Ref<Engine::Animator>, openAnimator))

public:
  void SetData(GachaRewardPtr model);
  const GachaRewardPtr& Reward() const { return reward; }
  const Root& RarityRoot() const { return rarityRoot; }
  const Ref<Engine::Button>& Button() const { return button; }

  void SetRarityEffectEnabled(bool isActive) const { rarityEffectRoot->SetActive(isActive); }
  void Flash() const;
  void StartOpening(bool isAnimated) const;
  void EndOpening(bool isAnimated) const;

  int SkipId = 0;            // the run of ordinary rewards that it belongs to; -1 for the others
  bool IsCompleted = false;  // its turn has come
  bool IsSkipped = false;

private:
  GachaRewardPtr reward;
};

class GachaResultListView : public Engine::Component {
  using Thumbnail = Ref<GachaResultThumbnailButton>;
  FIELDS(GachaResultListView, (Thumbnail, thumbnailButton), (Ref<Engine::Image>, whiteSheet), (Ref<Engine::Transform>, listRoot),
         (Ref<Engine::Transform>, addonRoot),  // for the first of an odd number
         (Ref<Engine::Transform>, focusTransform), (Ref<Engine::CanvasGroup>, canvasGroup), (Seconds, moveDuration, 0.7),
         (Engine::Ease, moveEase), (float, expandScale, 2.5f), (Seconds, flashDuration, 0.9), (Seconds, whiteOutDuration, 0.2),
         (Engine::Ease, whiteOutEase), (Seconds, whiteInDelay, 0.2), (Seconds, whiteInDuraiton, 0.2), (Engine::Ease, whiteInEase),
         (Seconds, fadeInDuration, 0.2), (Seconds, openToAwakeNumberStartDuration, 0.5), (Seconds, awakeNumberStartToOpenEndDuration, 0.5))

public:
  void SetData(const std::vector<GachaRewardPtr>& rewards);
  Routine Play();  // ends when all are open and can be tapped
  Observable<GachaRewardPtr> OnSelectThumbnail() const { return onSelectThumbnail; }

private:
  Routine SlideIn();
  Routine Appeal(Thumbnail thumbnail);
  Routine Open(Thumbnail thumbnail);
  void SkipRun();
  void SetActiveParticles(bool isActive) const;

  std::vector<Thumbnail> thumbnails;
  Subject<GachaRewardPtr> onSelectThumbnail;
  bool isEffectPlaying = false;
};

}  // namespace Radez::QV::UI
