#pragma once
#include "engine/core/OrderedMap.h"
#include "engine/tween/Sequence.h"
#include "engine/ui/Graphic.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

// A bar of experience that fills up over any number of levels. A plain member of a component:
//
//   exp.Initialize({.key = "hero", .beforeLevel = 3, .beforeExp = 20, .afterLevel = 5, .afterExp = 70, .maxLevel = 80, ...});
//   exp.NowDisplayLevel().Subscribe([this](int level) { levelText->SetText(std::to_string(level)); }).AddTo(this);
//   exp.PlayAdditive();
class AdditiveExp {
  FIELDS(AdditiveExp, (Ref<Engine::Image>, expGauge), (Seconds, gaugeAdditiveDuration, 1))  // of one level

public:
  struct Gain {
    std::string key;  // names the bar in each LevelUpEvent
    std::uint16_t beforeLevel = 0;
    std::uint32_t beforeExp = 0;  // within its level
    std::uint16_t afterLevel = 0;
    std::uint32_t afterExp = 0;
    std::uint16_t maxLevel = 0;
    Engine::OrderedMap<std::uint16_t, std::uint32_t> requiredExpToNextLevels;  // by level
  };
  void Initialize(Gain newGain);
  void PlayAdditive() const { additiveSequence.Play(); }
  // To the end at once; every level that is still to come is told.
  void ForceAdditiveComplete() const { additiveSequence.Complete(); }

  const ReadOnlyProperty<bool>& IsAdditived() const { return isAdditived; }  // it has come to its end
  const ReadOnlyProperty<std::uint16_t>& NowDisplayLevel() const { return nowDisplayLevel; }
  const ReadOnlyProperty<std::uint32_t>& NowDisplayExp() const { return nowDisplayExp; }
  const ReadOnlyProperty<std::uint32_t>& NowDisplayNeedExp() const { return nowDisplayNeedExp; }
  const ReadOnlyProperty<bool>& IsMax() const { return isMax; }

private:
  float FillFor(std::uint16_t level, std::uint32_t exp) const;
  std::uint32_t NeedOf(std::uint16_t level) const;
  void RefreshGauge(std::uint16_t level, std::uint32_t exp) const;
  void RefreshNowExp() const;
  void OnLevelUp() const;
  void OnComplete() const;

  Gain gain;
  ReactiveProperty<bool> isAdditived{false}, isMax{false};
  ReactiveProperty<std::uint16_t> nowDisplayLevel{0};
  ReactiveProperty<std::uint32_t> nowDisplayExp{0}, nowDisplayNeedExp{0};
  Engine::Sequence additiveSequence;
  SubscriptionSlot running;
};

}  // namespace Radez::QV::UI
