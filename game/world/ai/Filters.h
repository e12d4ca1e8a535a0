#pragma once
// Whom a gambit looks at. Each filter puts its candidates in the place of the enemy's set of targets.
#include "game/world/ai/Gambit.h"
#include "game/world/gimmicks/Fwd.h"

namespace Radez::QV::AI::GambitFilters {

// Leaves the set as it is.
class Nothing : public GambitFilter {};

// While it lives.
class Myself : public GambitFilter {
public:
  void OnFilter() override;
};

// --- The sides of the battle ---

class SideFilter : public GambitFilter {
protected:
  // All who fight on the enemy's own side, or on the other. Nobody for an actor that is on neither.
  Targeting::TargetList& Side(bool isOwn);

private:
  Targeting::TargetList members;
};

class Foes : public SideFilter {
public:
  void OnFilter() override { SetTargets(Side(false), allowDead); }
};

// Its side without itself.
class Mates : public SideFilter {
public:
  void OnFilter() override;
};

class MyTeam : public SideFilter {
public:
  void OnFilter() override;
};

// --- Things ---

class Tag : public GambitFilter {
  FIELDS(Tag, (std::string, tag), (bool, includeDeadTargets))

public:
  void OnFilter() override;
};

// What the heroes must guard: the breakables with a trigger that loses the map.
class CrucialBreakable : public GambitFilter {
public:
  static bool IsCrucial(Maps::Gimmicks::GimmickBehaviorBreakable& breakable);

  void OnFilter() override;
};

}  // namespace Radez::QV::AI::GambitFilters
