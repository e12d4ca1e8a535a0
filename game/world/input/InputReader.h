#pragma once
#include "game/world/input/InputSettings.h"

namespace Radez::QV::InputSystems {

// Follows one finger from its press to its release, and tells what it does. It looks once a frame: a tap stayed near its place and was
// short, a long press stayed near and was long, a flick left the screen while it was still fast, and all else pushes the joystick.
class InputReader {
public:
  explicit InputReader(const InputSettings& settings) : settings(settings) {}

  bool IsReading() const { return isReading; }
  bool CanRead(int id) const { return isReading && touch.Id == id; }
  int Order() const { return touch.Order; }
  void SetOrder(int value) { touch.Order = value; }

  void OnPointerDown(int id, vec2 position, int order);
  void OnDrag(vec2 position) { pointerPosition = position; }
  void UpdateJoystick();
  void OnPointerUp();  // decides by the last frame: what the finger did since then does not count
  void Abort();        // without EndInput

private:
  // What the finger did in one frame.
  struct Doing {
    bool IsPointerMoving = false, IsJoystickMoving = false, IsLongPress = false, IsInsideDeadZone = false;
  };

  template <class Message>
  void PublishIf(bool condition) const {
    if (condition) settings.Publish<Message>(touch);
  }
  bool IsLongPress() const;
  void UpdateDirection(bool isInsideDeadZone);
  void DetectFlick(float velocity);

  const InputSettings& settings;
  InputEventData touch;
  bool isReading = false;
  Doing was;
  double startTime = 0;
  std::optional<double> lastUpdateTime;
  vec2 pointerPosition{}, directionWhenEnterDeadZone{};
  float totalDistance = 0;                  // the length of its path
  std::optional<float> startFlickDistance;  // that length when it became fast, while it is
};

}  // namespace Radez::QV::InputSystems
