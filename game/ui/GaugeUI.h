#pragma once
// Bars that show a number from 0 to 1 and move to a new one:
//
//   lifeGauge->Set(hp / maxHp);
#include "engine/tween/Tween.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/RectTransform.h"
#include "engine/ui/controls/Slider.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::UI {

// All but what the bar is made of.
class GaugeBase : public Engine::Component {
  // With speedBased the duration is a speed: units a second.
  FIELDS(GaugeBase, (Seconds, duration, 0.2), (Seconds, delay), (Engine::Ease, ease, Engine::Ease::Linear), (bool, speedBased))

public:
  // A running change jumps to its end first; at a given speed it goes on from where it is.
  Engine::Tween Set(float value);
  void SetImmediate(float value);
  bool IsTweening() const { return tweener.IsPlaying(); }

protected:
  virtual float GetValue() const = 0;
  virtual void SetValue(float value) = 0;

private:
  Engine::Tween tweener;
};

template <class T>
class GaugeUI : public GaugeBase {
  FIELDS(GaugeUI, (Ref<T>, target))  // none: on the same object

public:
  void OnCreated() override {
    GaugeBase::OnCreated();
    if (!target) target = GetComponent<T>();
  }
  const Ref<T>& Target() const { return target; }
};

class ImageToGaugeUI : public GaugeUI<Engine::Image> {
  FIELDS(ImageToGaugeUI)

protected:
  float GetValue() const override { return Target()->FillAmount(); }
  void SetValue(float value) override { Target()->SetFillAmount(value); }
};

class SliderToGaugeUI : public GaugeUI<Engine::Slider> {
  FIELDS(SliderToGaugeUI)

protected:
  float GetValue() const override { return Target()->Value(); }
  void SetValue(float value) override { Target()->SetValue(value); }
};

// A rectangle that is as large as it was made when the gauge is full.
class RectTransformToGaugeUI : public GaugeUI<Engine::RectTransform> {
public:
  enum class Direction : std::int32_t { Horizontal, Vertical };

private:
  FIELDS(RectTransformToGaugeUI, (RectTransformToGaugeUI::Direction, direction))

public:
  void OnCreated() override;

protected:
  float GetValue() const override;
  void SetValue(float value) override;

private:
  int Axis() const { return direction == Direction::Horizontal ? 0 : 1; }
  vec2 initialSize{0};
};
ENUM_NAMES(RectTransformToGaugeUI::Direction, Horizontal, Vertical)

struct GaugeUIUtility {
  // Into the upper left corner of its parent, with that size.
  static void ResizeRectTransform(const Ref<Engine::RectTransform>& rectTransform, vec2 size);
  static void ResizeRectTransform(const Ref<Engine::RectTransform>& rectTransform, const Engine::Rect& rect) {
    ResizeRectTransform(rectTransform, rect.Size());
  }
};

}  // namespace Radez::QV::UI
