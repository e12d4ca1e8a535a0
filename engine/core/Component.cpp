/*
 * Passes most requests on to the scene object that the component sits on. The name and the enabled
 * flag also work without a host; the transform and the streams need one.
 */
#include "engine/core/Component.h"

#include "engine/core/Transform.h"
#include "engine/core/World.h"
#include "engine/reactive/Scheduler.h"

namespace Engine {

Engine::Transform* Component::Transform() const { return host->Transform(); }

const std::string& Component::Name() const { return host ? host->Name() : Object::Name(); }

void Component::SetName(std::string name) {
  if (host)
    host->SetName(std::move(name));
  else
    Object::SetName(std::move(name));
}

void Component::SetEnabled(bool value) {
  // Setting the same value again tells the world nothing.
  if (isEnabled == value) return;
  // The flag changes first, so the world already sees the new value when it is told. Without a
  // host, only the flag is kept.
  isEnabled = value;
  if (host) World::Get().EnabledChanged(*this);
}

Observable<Unit> Component::EveryFrame() { return host->EveryFrame(); }
Observable<Unit> Component::EveryLateFrame(int order) { return host->EveryLateFrame(order); }
Observable<Unit> Component::EveryPhysicsStep() { return host->EveryPhysicsStep(); }
Observable<Unit> Component::WhenEnabled() { return host->WhenEnabled(); }
Observable<Unit> Component::WhenDisabled() { return host->WhenDisabled(); }
Observable<Ref<Collider>> Component::WhenTriggerEnter() { return host->WhenTriggerEnter(); }
Observable<Ref<Collider>> Component::WhenTriggerStay() { return host->WhenTriggerStay(); }
Observable<Ref<Collider>> Component::WhenTriggerExit() { return host->WhenTriggerExit(); }

}  // namespace Engine
