#pragma once
// What one finger does, while no button takes it. Global; the first finger and a second one are read side by side.
#include "game/foundation/QVEvent.h"

namespace Radez::QV::InputSystems {
struct InputEventData;
struct InputSettings;
}  // namespace Radez::QV::InputSystems

namespace Radez::QV::Events::InputSystems {

struct IInputSystemEvent {
  virtual ~IInputSystemEvent() = default;
  virtual const QV::InputSystems::InputSettings* Settings() const = 0;
  virtual const QV::InputSystems::InputEventData* EventData() const = 0;  // the reader's record: it changes while the touch goes on
};

template <class TEvent>
struct InputSystemEvent : QVEvent<TEvent, const QV::InputSystems::InputSettings*, const QV::InputSystems::InputEventData*>,
                          IInputSystemEvent {
  const QV::InputSystems::InputSettings* Settings() const override { return this->template ValueAt<0>(); }
  const QV::InputSystems::InputEventData* EventData() const override { return this->template ValueAt<1>(); }
};

struct BeginInput : InputSystemEvent<BeginInput> {};
struct Input : InputSystemEvent<Input> {};
struct EndInput : InputSystemEvent<EndInput> {};
struct Tap : InputSystemEvent<Tap> {};
struct Flick : InputSystemEvent<Flick> {};
struct BeginPointerMove : InputSystemEvent<BeginPointerMove> {};
struct PointerMove : InputSystemEvent<PointerMove> {};
struct EndPointerMove : InputSystemEvent<EndPointerMove> {};
struct BeginJoystickMove : InputSystemEvent<BeginJoystickMove> {};
struct JoystickMove : InputSystemEvent<JoystickMove> {};
struct EndJoystickMove : InputSystemEvent<EndJoystickMove> {};
struct BeginLongPress : InputSystemEvent<BeginLongPress> {};
struct LongPress : InputSystemEvent<LongPress> {};
struct EndLongPress : InputSystemEvent<EndLongPress> {};
struct Aborted : InputSystemEvent<Aborted> {};

}  // namespace Radez::QV::Events::InputSystems
