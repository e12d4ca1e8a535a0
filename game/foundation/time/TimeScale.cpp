/*
 * Builds the fixed nodes of the time-scale tree once and hands them out by name. The speed of a
 * node is its raw value times those of all its ancestors, so a change high up reaches everything
 * below without being copied down. Reset puts the raw values back and leaves the links alone.
 */
#include "game/foundation/time/TimeScale.h"

#include "engine/core/Single.h"

namespace Radez::QV::TimeManagements {
namespace {

// The player's side is quicker than the enemies.
constexpr float allyGameSpeed = 1.35f;

struct Tree {
  using Node = TimeScales::Node;
  // Without a parent the node is the top of a tree of its own.
  static Node Below(const Node& parent, float rawValue = 1) { return std::make_shared<TimeScale>(parent, rawValue); }

  // Members are initialized in the order they are declared, so a parent must stand above its
  // children; otherwise they would copy an empty pointer.
  const Node root = Below({});
  const Node actors = Below(root);
  // The qualifier is needed because the member hides the constant of the same name. With actors at
  // 0.5, ally runs at 0.5 * 1.35 = 0.675.
  const Node allyGameSpeed = Below(actors, TimeManagements::allyGameSpeed);
  const Node ally = Below(allyGameSpeed);
  const Node enemyGameSpeed = Below(actors);
  const Node enemy = Below(enemyGameSpeed);
  const Node gimmicks = Below(root);
  const Node quest = Below(root);
  const Node ignoreRoot = Below({});
};
const Tree& TheTree() { return Engine::Single<Tree>(); }

}  // namespace

const TimeScales::Node& TimeScales::Root() { return TheTree().root; }
const TimeScales::Node& TimeScales::Actors() { return TheTree().actors; }
const TimeScales::Node& TimeScales::AllyGameSpeed() { return TheTree().allyGameSpeed; }
const TimeScales::Node& TimeScales::Ally() { return TheTree().ally; }
const TimeScales::Node& TimeScales::EnemyGameSpeed() { return TheTree().enemyGameSpeed; }
const TimeScales::Node& TimeScales::Enemy() { return TheTree().enemy; }
const TimeScales::Node& TimeScales::Gimmicks() { return TheTree().gimmicks; }
const TimeScales::Node& TimeScales::Quest() { return TheTree().quest; }
const TimeScales::Node& TimeScales::IgnoreRoot() { return TheTree().ignoreRoot; }

void TimeScales::Reset() {
  // AllyGameSpeed is missing here because its normal value is not 1. Nodes that others hang into
  // the tree keep their raw values.
  for (const Node& node : {Root(), Actors(), Ally(), EnemyGameSpeed(), Enemy(), Gimmicks(), Quest(), IgnoreRoot()}) node->SetRawValue(1);
  AllyGameSpeed()->SetRawValue(allyGameSpeed);
}

}  // namespace Radez::QV::TimeManagements
