#pragma once
#include "game/foundation/EngineNames.h"

namespace Radez::QV {

// The layers of the game's world, by which physics and cameras tell things apart. Content knows them by the names in Layers.cpp.
struct Layers {
  enum Id : int {
    Default = 0,
    TransparentFX = 1,
    IgnoreRaycast = 2,
    Water = 4,
    UI = 5,
    Ally = 13,
    Enemy = 14,
    MapGround = 15,
    MapCliff = 16,
    MapBorder = 17,
    MapFence = 18,
    Gimmick = 19,
    GimmickWalkable = 20,
    MapThreshold = 21,
    ScreenEffect = 22,
    Attack = 23,
    UIModel = 24,
    WorldEffect = 25,
    UISceneEffect = 27,
    UIPopupEffect = 28,
    UIForegroundEffect = 29,
    EnemyMove = 30,
  };
  // For physics and cameras: Layers::Mask(Layers::Ally, Layers::Enemy).
  static constexpr std::uint32_t Mask(std::same_as<Id> auto... layers) { return ((1u << layers) | ... | 0u); }

  static std::span<const Engine::EnumName> Values();

  static bool IsAlly(const Ref<SceneObject>& object) { return object->Layer() == Ally; }
  static bool IsEnemy(const Ref<SceneObject>& object) { return object->Layer() == Enemy; }
  static bool IsGimmick(const Ref<SceneObject>& object) { return object->Layer() == Gimmick; }
};

}  // namespace Radez::QV
