/*
 * A bare target for tests of aiming and choosing, whose tag, life and size are set by the test.
 */
#pragma once
#include "game/world/targeting/Targetable.h"

namespace Radez::QV {

// Something to aim at that is neither an actor nor a gimmick.
class Dummy : public Targeting::Targetable<Engine::Component> {
public:
  static Ref<Dummy> At(std::string name, vec3 position, std::string_view tag) {
    const Ref<SceneObject> object = Engine::NewObject(std::move(name));
    object->Transform()->SetPosition(position);
    object->SetTag(std::string(tag));
    return object->AddComponent<Dummy>();
  }

  // The tag alone decides the kind, and what is not an enemy counts as a gimmick.
  bool IsEnemy() const override { return Host()->Tag().starts_with("Actor/Enemy"); }
  bool IsAlive() const override { return Life > 0; }
  bool IsGimmick() const override { return !IsEnemy(); }
  vec3 ColliderSize() const override { return Size; }
  float HPRate() const override { return Life; }
  std::int32_t TargetID() const override { return -1; }

  // Serves as the share of life as well, so it runs from 0, which is dead, to 1.
  float Life = 1;
  vec3 Size{1};
};

// An empty reference gives a word of its own, so that a lost target can be told from an unnamed
// one.
inline std::string NameOf(const Ref<Targeting::ITargetable>& target) { return target ? target->Transform()->Name() : "nobody"; }

}  // namespace Radez::QV
