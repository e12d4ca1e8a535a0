#pragma once
// What the parts of the HUD share: the moments that they wait for, their pools, and how they find their place over the world.
#include "game/battle/effects/EffectSpawner.h"
#include "game/battle/runtime/Fwd.h"
#include "game/battle/status/Fwd.h"
#include "game/foundation/objects/ObjectPools.h"

namespace Radez::QV::UI::Icons {
class Icon;
}

namespace Radez::QV::Battle::UI {

struct Moments {
  static Observable<Ref<Actor>> PlayerSpawned();
  static Observable<Ref<Actor>> CharacterSpawned();
  static Observable<Unit> PartyWiped();  // the player's own
  static Observable<Unit> Continued();
  static Observable<Unit> Finish();                         // once: the finishing smash, or the map's end for good
  static Observable<Unit> Defeat(const Ref<Actor>& actor);  // once: the actor is knocked out, or leaves the field
  // Both tell at once, and then whenever the maximum or what remains of it changes.
  static Observable<Unit> HitPoints(const ActorStatus& status);
  static Observable<Unit> BlastDurability(const ActorStatus& status);
};

// A plate, number, button or icon that is rented for one subject.
class PoolableHudPart : public ObjectPooling::Poolable<PoolableHudPart> {
  FIELDS(PoolableHudPart)

public:
  void Remove();  // back to its pool, unless it rests there already

protected:
  void OnEnableByObjectPool() override { use.Clear(); }
  void OnDisableByObjectPool() override { use.Clear(); }

  // Where that point of the world is seen, in the space of its layer; none behind the camera, or without one.
  std::optional<vec2> PointOver(vec3 worldPoint) const;
  // Stands there, or else out of sight.
  void PlaceOver(vec3 worldPoint, vec2 offset = {}) const;
  // The same, but what would hide behind the panels along the top stays at the edge of its layer, which begins below them.
  void FloatOver(vec3 worldPoint) const;

  Subscriptions use;  // what belongs to this subject and must not reach the next
};

// Belongs to the spawner of its parts, and goes with it.
class HudPools {
public:
  // A copy of the template, as the last child of that layer.
  template <class Part>
  Ref<Part> Rent(const Ref<Part>& original, const Ref<Engine::Transform>& layer) {
    return RentCopy(original->Host(), layer).template As<Part>();
  }

private:
  Ref<PoolableHudPart> RentCopy(const Ref<SceneObject>& original, const Ref<Engine::Transform>& layer);

  ObjectPooling::ObjectPools<PoolableHudPart> pools;
};

// Circles the face of a hero who shares his element with others of the party.
class ElementMatchEffect {
public:
  void Show(const ActorStatus& status, const Ref<Engine::Transform>& parent, float scale = 1);  // for a loner it only takes the last away
  void Hide() { EffectSpawner::Return(effect); }

private:
  EffectRef effect;
};

// What lies on the world is written in heavy letters. Markup in the text shows as it is: names come from other players.
void Write(Engine::Label& label, std::string_view text);

void ShowFace(QV::UI::Icons::Icon& icon, const PartyMember& member);
void ShowElement(Engine::Image& image, std::int32_t packageHash, const ActorStatus& status);
// Keeps the label at the time that the helper has left.
[[nodiscard]] Subscription FollowHelperTime(const Ref<Engine::Label>& label);
// After a continue: counts from 0 to 1.
Engine::Tween Refill(std::function<void(float)> show);

}  // namespace Radez::QV::Battle::UI
