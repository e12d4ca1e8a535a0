#pragma once
// The object that takes every touch that no button wants: the template battle/Input.
#include "engine/input/Fwd.h"
#include "engine/ui/Canvas.h"
#include "game/world/input/InputReader.h"

namespace Radez::QV::InputSystems {

// Reads two fingers at most, and tells the whole game what they do.
class InputSystem : public Engine::Component {
  FIELDS(InputSystem, (InputSettings, settings))

public:
  static constexpr int MaxTouchCount = 2;

  static ReadOnlyProperty<Ref<InputSystem>> Instance();  // or none
  static Observable<Ref<InputSystem>> WhenThere();       // one value, at once when there is one

  void OnCreated() override;
  void OnFrame() override;
  void OnDestroyed() override;

  const InputSettings& Settings() const { return settings; }
  template <class Message>
  Observable<Message> Receive() const {
    return settings.Receiver->Receive<Message>();
  }

private:
  void OnPointerDown(const Engine::PointerEvent& event);
  void OnPointerUp(const Engine::PointerEvent& event);

  std::array<InputReader, MaxTouchCount> readers{InputReader(settings), InputReader(settings)};
};

// Its object is hit by every touch, behind all else.
class FallthroughDetector : public Engine::Raycaster {
public:
  void AddHits(vec2 screenPoint, std::vector<Engine::TouchHit>& hits) override;
  int SortPriority() const override { return std::numeric_limits<int>::min(); }
  int RenderPriority() const override { return std::numeric_limits<int>::min(); }
};

// A finger that is held still taps again and again.
class LongPressToTap : public Engine::Component {
  FIELDS(LongPressToTap, (Seconds, intervalTime, 0.1))

public:
  void OnEnabled() override;
  void OnDisabled() override { listening.Clear(); }

private:
  SubscriptionSlot listening;
};

}  // namespace Radez::QV::InputSystems
