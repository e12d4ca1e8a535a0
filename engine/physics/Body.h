#pragma once
#include "engine/core/Component.h"

namespace Engine {

// Marks an object that moves, with all colliders on it and below it. Only what a body touches is reported. Nothing here moves it: the
// game does, and alone reads whether it is to fall.
class Body : public Component {
  FIELDS(Body, (bool, useGravity, true))

public:
  void OnCreated() override;
  void OnDestroyed() override;

  bool UseGravity() const { return useGravity; }
  void SetUseGravity(bool value) { useGravity = value; }

  // The nearest object with a body, from this one up; none for what stands still.
  static SceneObject* ObjectOf(const SceneObject& part);
};

}  // namespace Engine
