#pragma once
// What a tab promises: the level that would be reached, and the gold that it takes.
#include "engine/ui/Graphic.h"
#include "game/screens/growth/models/GrowupModels.h"
#include "game/ui/SwingableNumberText.h"

namespace Radez::QV::UI {

// It has those of the labels that its tab has use for.
class GrowupPreviewWindow : public Engine::Component {
  FIELDS(GrowupPreviewWindow, (Ref<Engine::Label>, currentLevelText), (Ref<Engine::Label>, nextLevelText), (Ref<SceneObject>, arrow),
         (Ref<SceneObject>, levelRoot), (Ref<Engine::Label>, goldText), (SwingableNumberText, goldCostText))

public:
  void SetNextLevel(std::int32_t nextLevel) const;  // hidden when it is 0, or the level that is shown
  void SetGoldCost(std::int64_t cost);

protected:
  void Initialize(const Grower& base, std::int32_t shownLevel);

private:
  std::int32_t level = 0;
};

class EnhancePreviewWindow : public GrowupPreviewWindow {
  FIELDS(EnhancePreviewWindow, (Ref<Engine::Image>, expGauge), (Ref<Engine::Label>, needExp), (SwingableNumberText, stackExp),
         (Engine::Ease, levelChangeEase, Engine::Ease::Linear), (Seconds, levelChangeDuration, 0.08),
         (Engine::Ease, expChangeEase, Engine::Ease::OutCubic), (Seconds, expChangeDuration, 0.25))

public:
  void Initialize(const Grower& base);
  void RefreshExp(const EnhanceModel::RefreshExpParameter& change);

private:
  SubscriptionSlot sequence;
};

class AwakenPreviewWindow : public GrowupPreviewWindow {
  FIELDS(AwakenPreviewWindow, (SwingableNumberText, stackAwaken), (Ref<Engine::Label>, maxAwaken), (Ref<Engine::Image>, awakenGauge),
         (Engine::Ease, awakenChangeEase, Engine::Ease::OutCubic), (Seconds, awakenChangeDuration, 0.25))

public:
  void Initialize(const Grower& base);
  void RefreshAwaken(std::int64_t awakenLevel);

private:
  std::int32_t maxAwakeningLevel = 0;
  SubscriptionSlot sequence;
};

class EvolvePreviewWindow : public GrowupPreviewWindow {
  FIELDS(EvolvePreviewWindow, (Ref<Engine::Label>, rarity))

public:
  void Initialize(const Grower& base);
};

}  // namespace Radez::QV::UI
