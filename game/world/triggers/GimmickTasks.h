#pragma once
// Tasks that change the map.
#include "game/world/maps/MapMessages.h"
#include "game/world/triggers/Trigger.h"

namespace Radez::QV::Maps::Gimmicks::Triggers {

// How a quest is won or lost.
class FinishMap : public Task {
  FIELDS(FinishMap, (MapResult, result), (bool, canContinue), (std::string, text))  // a term or a text

public:
  MapResult Result() const { return result; }
  void Execute(const Condition&) override;
};

// Whether they take part; their objects stay as they are.
class SetGimmickActive : public Task {
  FIELDS(SetGimmickActive, (bool, isActive, true), (PickableCollection, gimmickIDs))
  void Execute(const Condition&) override;
  void Check(MapCheck& check) const override;
};

// Switched on again, a timer counts from the beginning.
class SetTimerActive : public Task {
  FIELDS(SetTimerActive, (bool, isActive, true), (PickableCollection, timerIDs))
  void Execute(const Condition&) override;
  void Check(MapCheck& check) const override;
};

// Of dynamic walls.
class SetWallActive : public Task {
  FIELDS(SetWallActive, (bool, isActive, true), (PickableCollection, wallIDs), (bool, skipInactiveToast))
  void Execute(const Condition&) override;
  void Check(MapCheck& check) const override;
};

class SetTriggerActive : public Task {
  FIELDS(SetTriggerActive, (bool, isActive, true), (std::int32_t, triggerID),  // of the gimmick on which it hangs
         (std::int32_t, triggerIndex))
  void Execute(const Condition&) override;
  void Check(MapCheck& check) const override;
};

// Takes one point from the owner, or else from each of the list.
class BreakGimmick : public Task {
  FIELDS(BreakGimmick, (bool, breakSelf, true), (PickableCollection, gimmickIDs))
  void Initialize(const Owner& owner) override;
  void Execute(const Condition& condition) override;
  void Check(MapCheck& check) const override;
  Ref<SceneObject> self;
};

// Plays the tweens that are written on the gimmicks' own objects with `playsByItself: false`.
class PlayTween : public Task {
  FIELDS(PlayTween, (PickableCollection, gimmickIDs))
  void Execute(const Condition&) override;
  void Check(MapCheck& check) const override;
};

}  // namespace Radez::QV::Maps::Gimmicks::Triggers
