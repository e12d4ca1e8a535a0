#include "game/ui/AdditiveExp.h"

#include "engine/ui/UiTweens.h"
#include "game/foundation/events/App.h"

namespace Radez::QV::UI {

std::uint32_t AdditiveExp::NeedOf(std::uint16_t level) const {
  const std::uint32_t* need = gain.requiredExpToNextLevels.Find(level);
  return need ? *need : 0;
}

float AdditiveExp::FillFor(std::uint16_t level, std::uint32_t exp) const {
  if (level >= gain.maxLevel) return 1;
  const std::uint32_t need = NeedOf(level);
  return need == 0 ? 0 : std::min(static_cast<float>(exp) / static_cast<float>(need), 1.0f);
}

void AdditiveExp::Initialize(Gain newGain) {
  gain = std::move(newGain);
  isAdditived.Set(false);
  RefreshGauge(gain.beforeLevel, gain.beforeExp);

  additiveSequence = Engine::NewSequence();
  additiveSequence.Pause().OnStep([this] { RefreshNowExp(); }).OnComplete([this] { OnComplete(); }).BoundTo(expGauge).BoundTo(running);
  if (gain.beforeLevel == gain.maxLevel) return OnComplete();
  if (gain.afterLevel < gain.beforeLevel) return;
  for (int level = gain.beforeLevel; level < gain.afterLevel; ++level)
    additiveSequence.Append(FillTo(expGauge, 1, gaugeAdditiveDuration).Ease(Engine::Ease::Linear).OnComplete([this] { OnLevelUp(); }));
  additiveSequence.Append(FillTo(expGauge, FillFor(gain.afterLevel, gain.afterExp), gaugeAdditiveDuration));
}

void AdditiveExp::RefreshGauge(std::uint16_t level, std::uint32_t exp) const {
  nowDisplayLevel.Set(level);
  expGauge->SetFillAmount(FillFor(level, exp));
  isMax.Set(level >= gain.maxLevel);
  if (isMax.Value()) return;
  nowDisplayExp.Set(exp);
  nowDisplayNeedExp.Set(NeedOf(level));
}

// The highest level needs none: the table may end before it.
void AdditiveExp::RefreshNowExp() const {
  const std::uint32_t* need = gain.requiredExpToNextLevels.Find(nowDisplayLevel.Value());
  if (need) nowDisplayExp.Set(static_cast<std::uint32_t>(static_cast<double>(*need) * expGauge->FillAmount()));
}

void AdditiveExp::OnLevelUp() const {
  Events::LevelUpEvent::Get(gain.key).PublishGlobal();
  RefreshGauge(static_cast<std::uint16_t>(nowDisplayLevel.Value() + 1), 0);
  expGauge->SetFillAmount(0);
}

void AdditiveExp::OnComplete() const {
  RefreshGauge(gain.afterLevel, gain.afterExp);
  isAdditived.Set(true);
}

}  // namespace Radez::QV::UI
