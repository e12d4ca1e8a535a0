#pragma once
#include <span>

#include "engine/physics/Collider.h"

namespace Engine {

// What a ray or a moved shape meets.
struct Hit {
  vec3 Point, Normal;  // the normal faces the caster, also on the back of a mesh
  float Distance = 0;  // how far the shape travels until then
  Ref<Engine::Collider> Collider;
  int Triangle = -1;  // of the collider's mesh

  Ref<Transform> Owner() const;  // the body that the collider belongs to, else the collider's own object
};

enum class Triggers : bool { Ignore, Include };

// Questions about the colliders as they stand at this moment.
//
// A mask has the bit 1 << layer for each layer that counts. A direction has length 1; with none nothing is hit. The reach may be
// infinite. What is only touched while moving along it or away from it is no hit. A ray does not hit what it begins in. A shape that
// begins more than a centimetre deep in a collider passes through that; the forms that give all hits report it at distance 0.
struct Physics {
  static constexpr vec3 Gravity{0, -9.81f, 0};  // for the game, which does the falling itself

  static bool Raycast(vec3 origin, vec3 direction, float reach, std::uint32_t mask, Hit& hit, Triggers triggers = Triggers::Include);
  static bool SphereCast(vec3 centre, float radius, vec3 direction, float reach, std::uint32_t mask, Hit& hit,
                         Triggers triggers = Triggers::Include);
  // Between the middles of the capsule's two ends.
  static bool CapsuleCast(vec3 end1, vec3 end2, float radius, vec3 direction, float reach, std::uint32_t mask, Hit& hit,
                          Triggers triggers = Triggers::Include);
  // The box's edges count as rounded by some millimetres.
  static bool BoxCast(vec3 centre, vec3 halfSize, quat rotation, vec3 direction, float reach, std::uint32_t mask, Hit& hit,
                      Triggers triggers = Triggers::Include);

  // The nearest hit on each collider, the caster's own included; as many as there is room for, the nearest first. Returns their number.
  static int RaycastAll(vec3 origin, vec3 direction, float reach, std::uint32_t mask, std::span<Hit> hits,
                        Triggers triggers = Triggers::Include);
  static int SphereCastAll(vec3 centre, float radius, vec3 direction, float reach, std::uint32_t mask, std::span<Hit> hits,
                           Triggers triggers = Triggers::Include);
  static int CapsuleCastAll(vec3 end1, vec3 end2, float radius, vec3 direction, float reach, std::uint32_t mask, std::span<Hit> hits,
                            Triggers triggers = Triggers::Include);
  static int BoxCastAll(vec3 centre, vec3 halfSize, quat rotation, vec3 direction, float reach, std::uint32_t mask, std::span<Hit> hits,
                        Triggers triggers = Triggers::Include);

  static bool IsBlocked(vec3 from, vec3 to, std::uint32_t mask, Triggers triggers = Triggers::Include);

  // Which layers tell one another of touches; queries go by their masks alone. All do at first, but for layer 30: its colliders are
  // there for queries only.
  static void IgnoreLayers(int a, int b, bool ignored = true);
  static bool IsIgnored(int a, int b);

  // Tells an object of an enter as if the two had touched: for what a fast move jumped over. No exit follows.
  static void DeliverTriggerEnter(Ref<SceneObject> object, Engine::Collider& other);
};

}  // namespace Engine
