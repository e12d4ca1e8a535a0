#pragma once
// What happens on a map. Gimmicks get their ids from their order, and triggers call them by name.
//
//   goal: 1                                   # a row of WinConditions
//   start: [0, -2]
//   together: true                            # four starts, for co-op
//   lastStand: true                           # a party that has fallen cannot pay to go on
//   hard: {101: 301}                          # who comes on Hard in place of whom
//   extreme: {105: 905}                       # likewise on Extreme, which is otherwise as Hard
//   triggers: [{when: {type: Timer, duration: 1}, do: [say: Maps/Hello]}]
//   gimmicks:
//     - {chest: [4, 12], turn: 30}
//     - {wall: [[-2, 20], [2, 20]], name: gate}
//     - {zone: [0, 8], size: [14, 2], then: [start: first]}
//     - {name: first, wave: [[101, -2, 14], {enemy: 102, at: [3, 15], count: 3, every: 4}], then: [open: gate]}
//
// Kinds of gimmicks and short forms of tasks are listed in content/maps/kit/Gimmicks.yaml. `then` is a trigger with the kind's usual
// condition, `triggers` are any others, and `with` gives fields of the gimmick's component. An enemy of a wave may also say `name`,
// `delay`, `atOnce`, `rank`, `weaker` (by levels), `mind`, and `only: Hard` or `Normal`; a wave that is `waiting` stands there from the
// beginning. A wall must close its way, unless it is `short`.
#include <map>

#include "engine/data/Files.h"
#include "protocol/tables/Enemies.h"
#include "protocol/tables/Worlds.h"
#include "tools/art/Descriptions.h"

namespace Radez::QV::Tools::MapKit {

struct GimmickKit {
  struct Kind {
    std::string templateName, component;
    std::string looks;  // a template that stands beside it, and stays when the gimmick is gone
    ContentNode usualCondition, triggers;
    int treasureChance = 0;  // in percent
    bool isReached = false;  // heroes must be able to walk up to it
  };

  static constexpr const char* File = "maps/kit/Gimmicks.yaml";

  explicit GimmickKit(const Engine::Path& content);

  std::map<std::string, Kind> kinds;
  std::map<std::string, ContentNode> tasks;
  ContentNode everywhere;  // the triggers that all maps have
  ContentNode archive;     // what their gimmick archives have in common
};

struct Gimmick {
  struct Spawning {
    std::uint16_t enemy = 0, hardEnemy = 0, extremeEnemy = 0;  // 0: none at that difficulty
    Protocol::EnemyRank rank{};
    int count = 1, atOnce = 1, levelsBelow = 0;
    float every = 0, delay = 0;
    bool isWaiting = false;
    std::string mind;

    std::uint16_t EnemyAt(Protocol::LevelType level) const {
      return level == Protocol::LevelType::Normal ? enemy : level == Protocol::LevelType::Hard ? hardEnemy : extremeEnemy;
    }
  };

  std::int32_t id;
  std::string name, kind;
  ContentNode node;
  std::vector<vec2> places;
  std::vector<std::int32_t> members;  // of a wave
  std::optional<Spawning> spawning;
  std::string triggers;  // as a scene writes them
};

struct Play {
  using Enemies = std::map<std::uint16_t, Protocol::Enemy>;
  struct Treasure {
    std::int32_t gimmickId, internalId;
    int chance;
  };
  // By id, rank and levels below the quest's, with the wooden boxes as the enemy whose gold they hold.
  using Roster = std::map<std::tuple<std::uint16_t, Protocol::EnemyRank, int>, int>;
  static constexpr std::uint16_t WoodBoxEnemy = 1;

  static Play Read(const Entry& file, const std::string& fileName, const GimmickKit& kit, const Enemies& enemies);

  Roster RosterAt(Protocol::LevelType level) const;

  std::uint16_t goal = 0;
  bool isPlayedTogether = false, isLastStand = false;
  std::vector<Gimmick> gimmicks;  // the start first; their ids count from 1
  std::vector<Treasure> treasures;
  std::string triggers;
};

}  // namespace Radez::QV::Tools::MapKit
