/*
 * Hands the way from this object to `end` over to Navigation; SetEnd withdraws the old one first,
 * so clearing `end` leaves nothing behind.
 */
#include "engine/navigation/NavLink.h"

#include "engine/navigation/NavMesh.h"
#include "engine/navigation/Navigation.h"

namespace Engine {

REGISTER(NavLink)

void NavLink::OnEnabled() {
  if (end) Navigation::Join(InstanceId(), {Transform()->Position(), end->Position(), width / 2});
}

void NavLink::OnDisabled() { Navigation::Part(InstanceId()); }

void NavLink::SetEnd(const Ref<Engine::Transform>& value) {
  OnDisabled();
  end = value;
  if (IsActiveAndEnabled()) OnEnabled();
}

}  // namespace Engine
