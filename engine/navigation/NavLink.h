#pragma once
#include "engine/core/Transform.h"

namespace Engine {

// Lets agents plan over a gap that the mesh leaves open, such as a plank too narrow for it: from this object to `end` and back, at most
// 12 units. It counts where both stand when it is enabled.
class NavLink : public Component {
  FIELDS(NavLink, (Ref<Engine::Transform>, end), (float, width, 1))

public:
  void OnEnabled() override;
  void OnDisabled() override;

  void SetEnd(const Ref<Engine::Transform>& value);
};

}  // namespace Engine
