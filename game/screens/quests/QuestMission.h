#pragma once
// A quest's three missions: in words, as three small marks, and with a stamp after the battle.
#include "engine/ui/Graphic.h"
#include "engine/ui/Label.h"
#include "game/data/Fwd.h"
#include "game/foundation/tweening/TweenGroup.h"
#include "game/menus/inbox/RewardEffect.h"

namespace Radez::QV::UI {

// One mission of a quest, with a mark for whether it is achieved (templates/ui/QuestMission).
class QuestMission : public Engine::Component {
  FIELDS(QuestMission, (Ref<Engine::Label>, description), (Ref<Engine::Image>, status))

public:
  void Initialize(const Models::RowPtr<Models::QuestMission>& mission, bool isClear) const;  // without a mission it hides
};

// All three of them. A plain member of what shows them.
class QuestMissionList {
  FIELDS(QuestMissionList, (Ref<QuestMission>, mission1), (Ref<QuestMission>, mission2), (Ref<QuestMission>, mission3))

public:
  // Without the player's record none is achieved.
  void Initialize(const Models::Quest& quest, const Models::RowPtr<Models::UserQuest>& record) const;
};

// Only their marks, for a cell of a list.
class QuestMissionStatus {
  FIELDS(QuestMissionStatus, (Ref<Engine::Image>, mission1), (Ref<Engine::Image>, mission2), (Ref<Engine::Image>, mission3))

public:
  void Refresh(const Models::RowPtr<Models::UserQuest>& record) const;  // without one they hide

private:
  static void ChangeStatus(const Ref<Engine::Image>& mark, bool isExist, bool isClear);
};

// One mission on the result: what has just been achieved is stamped before the player's eyes.
class QuestMissionResult : public Engine::Component {
  FIELDS(QuestMissionResult, (Ref<Engine::Label>, description), (Ref<TweenGroup>, stampTweenGroup), (RewardEffect, clearEffect))

public:
  void Initialize(const Models::QuestMission& mission, bool isClear, bool isPlayStamp);
  ReadOnlyProperty<bool> IsStamped() const { return isStamped; }  // also when there is nothing to stamp
  void PlayStamp();
  void ForceCompleteStamp() const { stampTweenGroup->ForceCompleteInwardTweens(); }

private:
  ReactiveProperty<bool> isStamped{true};
};

}  // namespace Radez::QV::UI
