/*
 * Holds the tag names and a list that gives each its number. Both directions rest on the order of
 * that list, so a new tag in the middle shifts the numbers of those after it.
 */
#pragma once
#include "game/foundation/EngineNames.h"

namespace Radez::QV {

// What scene objects are marked with.
struct Tags {
  static constexpr std::string_view Untagged = "Untagged";
  static constexpr std::string_view Respawn = "Respawn";
  static constexpr std::string_view Finish = "Finish";
  static constexpr std::string_view EditorOnly = "EditorOnly";
  static constexpr std::string_view MainCamera = "MainCamera";
  static constexpr std::string_view Player = "Player";
  static constexpr std::string_view GameController = "GameController";
  static constexpr std::string_view ActorAlly = "Actor/Ally";
  static constexpr std::string_view ActorEnemyBoss = "Actor/Enemy/Boss";
  static constexpr std::string_view ActorEnemyMinion = "Actor/Enemy/Minion";
  // Longer than the plain minion's tag, so a comparison for equality with that one does not find
  // it.
  static constexpr std::string_view ActorEnemyMinionBroken = "Actor/Enemy/Minion/Broken";
  static constexpr std::string_view ActorEnemyKey = "Actor/Enemy/Key";
  // This and the next three share the prefix that IsZadezede looks for.
  static constexpr std::string_view GimmickZadezedeSmall = "Gimmick/Zadezede/Small";
  static constexpr std::string_view GimmickZadezedeMedium = "Gimmick/Zadezede/Medium";
  static constexpr std::string_view GimmickZadezedeLarge = "Gimmick/Zadezede/Large";
  static constexpr std::string_view GimmickZadezedeItem = "Gimmick/Zadezede/Item";

  // A tag's number is its place here.
  static constexpr std::string_view Values[] = {
      Untagged,
      Respawn,
      Finish,
      EditorOnly,
      MainCamera,
      Player,
      GameController,
      ActorAlly,
      ActorEnemyBoss,
      ActorEnemyMinion,
      ActorEnemyMinionBroken,
      ActorEnemyKey,
      GimmickZadezedeSmall,
      GimmickZadezedeMedium,
      GimmickZadezedeLarge,
      GimmickZadezedeItem,
  };
  static int ValueToId(std::string_view tag);  // -1 for a tag that is not the game's
  // The id has to be from 0 to 15. The -1 that ValueToId gives for an unknown tag must be sorted
  // out before.
  static std::string_view IdToValue(int id) { return Values[id]; }

  static bool IsZadezede(const Ref<SceneObject>& object);
};

}  // namespace Radez::QV
