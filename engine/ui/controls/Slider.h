#pragma once
#include "engine/reactive/Property.h"
#include "engine/ui/controls/Button.h"

namespace Engine {

enum class SliderDirection : std::uint8_t { Right, Left, Up, Down };
ENUM_NAMES(SliderDirection, Right, Left, Up, Down)

// A value on a bar. One that is only a gauge has graphics that take no touches.
class Slider : public Control {
  // Either may be none. The fill is a filled image, or a rectangle that is stretched; the bar is what the handle stands in.
  FIELDS(Slider, (float, min, 0), (float, max, 1), (float, value, 0), (bool, wholeNumbers), (SliderDirection, direction),
         (Ref<RectTransform>, fill), (Ref<RectTransform>, handle))

public:
  Slider() { SetDragThreshold(0); }
  void OnCreated() override;

  float Value() const { return value; }
  void SetValue(float wanted);  // kept between the ends
  float Min() const { return min; }
  void SetMin(float end);
  float Max() const { return max; }
  void SetMax(float end);
  bool WholeNumbers() const { return wholeNumbers; }
  void SetWholeNumbers(bool isWhole);
  SliderDirection Direction() const { return direction; }
  void SetDirection(SliderDirection value) { direction = value; }
  void SetFill(const Ref<RectTransform>& value) { fill = value; }
  // Changes only, by finger or by code, before the setter returns.
  Observable<float> OnValueChanged() const { return changes.SkipCurrent(); }

protected:
  bool Takes(PointerKind kind) const override;
  void React(PointerKind kind, const PointerEventRef& event) override;

private:
  bool IsUpright() const { return direction == SliderDirection::Up || direction == SliderDirection::Down; }
  bool IsReversed() const { return direction == SliderDirection::Left || direction == SliderDirection::Down; }
  void MoveTo(vec2 screenPoint);
  void Show() const;

  ReactiveProperty<float> changes;
};

}  // namespace Engine
