#pragma once
// A window on the map's picture. That moves and turns so that the player's hero stays in the middle and the camera looks upwards.
#include "engine/ui/Graphic.h"
#include "engine/ui/RectTransform.h"
#include "game/battle/hud/HudParts.h"

namespace Radez::QV::Battle::UI::Minimap {

class MinimapController;

// Follows its subject over the picture, and goes when that is destroyed.
class PoolableMinimapIcon : public PoolableHudPart {
public:
  void OnLateFrame() override;

protected:
  enum class Facing { Upright, AsItsSubject };
  void Follow(const Ref<MinimapController>& map, const Ref<Engine::Transform>& followed, Facing wanted);

private:
  Ref<MinimapController> controller;
  Ref<Engine::Transform> subject;
  Facing facing = Facing::Upright;
};

class EnemyIconController : public PoolableMinimapIcon {
  FIELDS(EnemyIconController, (Ref<Engine::Image>, elementIcon), (Ref<Engine::Image>, rankIcon), (float, keyScale, 1),
         (float, bossScale, 1))

public:
  void Initialize(const Ref<MinimapController>& map, const Ref<Actor>& enemy);
};

// Of the player's own hero, or of another player's.
class PlayerIconController : public PoolableMinimapIcon {
  FIELDS(PlayerIconController, (Ref<Engine::Image>, elementIcon))

public:
  void Initialize(const Ref<MinimapController>& map, const Ref<Actor>& ally);
};

// Of a box or whatever else a gimmick wants shown.
class OtherIconController : public PoolableMinimapIcon {
  FIELDS(OtherIconController, (Ref<Engine::Image>, image))

public:
  void Initialize(const Ref<MinimapController>& map, const Ref<Engine::Transform>& target, const Ref<Engine::Sprite>& sprite,
                  const Observable<Unit>& removeAsObservable);
};

class MinimapController : public Engine::Component {
  // The layers of the icons cover the field, and so move with it.
  FIELDS(MinimapController, (Ref<Engine::RectTransform>, viewport), (Ref<Engine::RectTransform>, field),
         (Ref<Engine::RawImage>, fieldImage), (Ref<Engine::Transform>, minionIconParent), (Ref<Engine::Transform>, keyIconParent),
         (Ref<Engine::Transform>, bossIconParent), (Ref<Engine::Transform>, remotePlayerIconParent),
         (Ref<Engine::Transform>, playerIconParent), (Ref<Engine::Transform>, otherIconParent), (Ref<EnemyIconController>, enemyIcon),
         (Ref<PlayerIconController>, remotePlayerIcon), (Ref<PlayerIconController>, playerIcon),
         (Ref<OtherIconController>, otherIconController))

public:
  void OnCreated() override;
  void OnLateFrame() override;

  vec2 GetFieldPosition(vec3 position) const;  // from the picture's top left corner
  static quat GetRotation(quat rotation);      // on the screen, of one who faces that way

private:
  void CreateIcon(const Ref<Actor>& actor);
  vec2 ShareOfField(vec3 position) const;  // from (0, 0) at the bottom left to (1, 1)

  Ref<Actor> player;
  Engine::mat4 worldToViewMatrix{1};
  HudPools pools;
};

}  // namespace Radez::QV::Battle::UI::Minimap
