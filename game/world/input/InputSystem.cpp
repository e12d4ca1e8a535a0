/*
 * Takes the touches on its host object and shares them out among a fixed set of readers, one
 * reader for each finger. A press goes to an idle reader, drags and lifts go to the reader that
 * knows the pointer's id, and each frame updates the readers at work. The live system stands in
 * one shared property, through which LongPressToTap and others find it.
 */
#include "game/world/input/InputSystem.h"

#include "engine/input/Pointer.h"
#include "engine/ui/Hits.h"
#include "game/foundation/events/InputSystems.h"

namespace Radez::QV::InputSystems {
namespace {

struct LiveInputSystem {
  ReactiveProperty<Ref<InputSystem>> instance{Ref<InputSystem>()};
};

}  // namespace

REGISTER(InputSystem)
REGISTER(FallthroughDetector)
REGISTER(LongPressToTap)

ReadOnlyProperty<Ref<InputSystem>> InputSystem::Instance() { return Engine::Single<LiveInputSystem>().instance; }
Observable<Ref<InputSystem>> InputSystem::WhenThere() { return Instance().NotNull().First(); }

void InputSystem::OnCreated() {
  // Both ends are the same broker, so Receive() hears what is published through these settings.
  settings.Publisher = settings.Receiver = &Postman::GlobalBroker();
  const Ref<Engine::PointerTrigger> trigger = Engine::PointerTrigger::Of(Ref<SceneObject>(Host()));
  trigger->SetDragThreshold(0);  // what is a drag is the readers' to say
  trigger->OnPointerDown().Subscribe([this](const Engine::PointerEventRef& event) { OnPointerDown(*event); }).AddTo(this);
  trigger->OnPointerUp().Subscribe([this](const Engine::PointerEventRef& event) { OnPointerUp(*event); }).AddTo(this);
  trigger->OnDrag()
      .Subscribe([this](const Engine::PointerEventRef& event) {
        for (InputReader& reader : readers)
          if (reader.CanRead(event->Id)) reader.OnDrag(event->Position);
      })
      .AddTo(this);
  // Comes last, so that whoever waits in WhenThere() gets a system whose broker and pointer
  // subscriptions are in place.
  Engine::Single<LiveInputSystem>().instance.Set(this);
}

void InputSystem::OnDestroyed() {
  for (InputReader& reader : readers)
    if (reader.IsReading()) reader.Abort();
  // A newer system may have put itself in the property already; clearing it unasked would lose
  // that one.
  if (Instance().Value() == this) Engine::Single<LiveInputSystem>().instance.Set({});
}

void InputSystem::OnFrame() {
  for (InputReader& reader : readers)
    if (reader.IsReading()) reader.UpdateJoystick();
}

void InputSystem::OnPointerDown(const Engine::PointerEvent& event) {
  const auto idle = std::ranges::find(readers, false, &InputReader::IsReading);
  // Counted before the idle reader starts, hence the + 1 below: the first finger is given 1, the
  // second 2. When both readers are busy, idle is the end and the new finger is ignored.
  const auto fingers = static_cast<int>(std::ranges::count_if(readers, &InputReader::IsReading));
  if (idle != readers.end()) idle->OnPointerDown(event.Id, event.Position, fingers + 1);
}

void InputSystem::OnPointerUp(const Engine::PointerEvent& event) {
  for (InputReader& reader : readers) {
    if (!reader.CanRead(event.Id)) continue;
    // Order() is still asked of this reader after either call, so ending a reading must leave it
    // as it was. When order 1 ends, order 2 becomes 1; when order 2 ends, order 1 keeps its place.
    if (event.IsCancelled)
      reader.Abort();
    else
      reader.OnPointerUp();
    // The finger that stays takes over the joystick.
    for (InputReader& other : readers)
      if (other.IsReading() && other.Order() > reader.Order()) other.SetOrder(other.Order() - 1);
  }
}

void FallthroughDetector::AddHits(vec2 screenPoint, std::vector<Engine::TouchHit>& hits) {
  constexpr float farthest = std::numeric_limits<float>::max();
  constexpr int backmost = std::numeric_limits<int>::min();
  hits.push_back({.Object = Host(),
                  .Module = this,
                  .Distance = farthest,
                  .Index = farthest,
                  .Depth = backmost,
                  .SortingLayer = backmost,
                  .SortingOrder = backmost,
                  .ScreenPoint = screenPoint,
                  .WorldPoint = Transform()->Position(),
                  .Normal = Transform()->Up()});
}

void LongPressToTap::OnEnabled() {
  using Events::InputSystems::LongPress, Events::InputSystems::Tap;
  // The throttle lets one press through and drops the rest until the interval is over: at 0.1
  // seconds, ten taps a second at most.
  InputSystem::WhenThere()
      .SelectMany([](const Ref<InputSystem>& system) { return system->Receive<LongPress>(); })
      .ThrottleFirst(intervalTime)
      .Subscribe([](const LongPress& press) { press.Settings()->Publish<Tap>(*press.EventData()); })
      .AddTo(listening);
}

}  // namespace Radez::QV::InputSystems
