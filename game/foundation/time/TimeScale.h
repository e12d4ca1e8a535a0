#pragma once
#include <memory>

namespace Radez::QV::TimeManagements {

// How fast time goes for something, and for all that hangs below it: a hit stop freezes one actor, the pause menu the quest. Every actor
// and gimmick has a node of its own in the tree.
class TimeScale {
public:
  explicit TimeScale(std::shared_ptr<const TimeScale> parent = {}, float rawValue = 1) : parent(std::move(parent)), rawValue(rawValue) {}

  const std::shared_ptr<const TimeScale>& Parent() const { return parent; }
  void SetParent(std::shared_ptr<const TimeScale> value) { parent = std::move(value); }
  float RawValue() const { return rawValue; }
  void SetRawValue(float value) { rawValue = value; }
  float Value() const { return parent ? parent->Value() * rawValue : rawValue; }  // with all above it

private:
  std::shared_ptr<const TimeScale> parent;
  float rawValue;
};

// The fixed part of the tree.
struct TimeScales {
  using Node = std::shared_ptr<TimeScale>;

  static const Node& Root();
  static const Node& Actors();
  static const Node& AllyGameSpeed();
  static const Node& Ally();
  static const Node& EnemyGameSpeed();
  static const Node& Enemy();
  static const Node& Gimmicks();
  static const Node& Quest();
  static const Node& IgnoreRoot();  // outside the tree: nothing stops it

  static void Reset();  // between battles; parents stay
};

}  // namespace Radez::QV::TimeManagements
