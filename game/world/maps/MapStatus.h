#pragma once
#include "engine/ui/Fwd.h"
#include "game/world/gimmicks/Fwd.h"
#include "game/world/triggers/Trigger.h"

namespace Radez::QV::Maps {

// An object or a template that content may leave out: nothing is looked for by the field's name.
using OptionalObject = std::optional<Ref<SceneObject>>;

// What belongs to a map as a whole and to none of its gimmicks.
class MapAdjusters : public Engine::Asset {
  FIELDS(MapAdjusters, (Gimmicks::Triggers::TriggerSettings, triggerSettings), (std::uint16_t, woodBoxEnemyID, 1))

public:
  Gimmicks::Triggers::TriggerSettings& TriggerSettingList() { return triggerSettings; }
  // A wooden box holds the gold and mana of this enemy.
  std::uint16_t WoodBoxEnemyID() const { return woodBoxEnemyID; }
  std::int32_t WoodBoxEnemyIDInt() const { return woodBoxEnemyID; }
};

// The piece of ground that the minimap's picture shows from above, north up.
struct MinimapArea {
  FIELDS(MinimapArea, (vec2, centre), (vec2, size, 100, 100))  // x and z of the world
};

// Where the rest of the battle learns about the loaded map. A map's scene has one.
class MapStatus : public Engine::Component {
  FIELDS(MapStatus, (Ref<Gimmicks::GimmickArchive>, gimmickArchive), (std::string, mapName), (bool, canContinue, true),
         (Ref<Engine::Texture>, minimap), (MinimapArea, minimapArea), (OptionalObject, treasureTemplate),
         (Ref<Engine::Sprite>, treasureIcon), (OptionalObject, woodBoxTemplate), (Ref<Engine::Sprite>, woodBoxIcon))

public:
  static constexpr std::int32_t MaxLevel = 65535;

  // --- Of the loaded map; none, or false, when there is none ---
  static Ref<MapStatus> Current();
  static void SetCurrent(const Ref<MapStatus>& status);
  static Observable<Ref<MapStatus>> AsObservable();  // the present one first; none too
  static Ref<Gimmicks::GimmickArchive> Archive();
  static bool IsStarted();  // and not finished
  static bool IsPaused();
  static bool IsPlaying() { return IsStarted() && !IsPaused(); }

  const std::string& MapName() const { return mapName; }
  bool CanContinue() const { return canContinue; }  // after the party is wiped out
  const Ref<Engine::Texture>& Minimap() const { return minimap; }
  Engine::mat4 MinimapMatrix() const;  // from the world to the picture, across which x and y run from -1 to 1
  const Ref<Gimmicks::GimmickArchive>& GimmickArchive() const { return gimmickArchive; }
  Ref<SceneObject> TreasureTemplate() const { return treasureTemplate.value_or(nullptr); }
  const Ref<Engine::Sprite>& TreasureIcon() const { return treasureIcon; }
  Ref<SceneObject> WoodBoxTemplate() const { return woodBoxTemplate.value_or(nullptr); }
  const Ref<Engine::Sprite>& WoodBoxIcon() const { return woodBoxIcon; }

  // For the gimmick builder.
  void SetStarted(bool value) { isStarted = value; }
  void SetPaused(bool value) { isPaused = value; }

  void OnCreated() override;
  void OnDestroyed() override;

private:
  void Leave();

  bool isStarted = false;
  bool isPaused = false;
};

}  // namespace Radez::QV::Maps
