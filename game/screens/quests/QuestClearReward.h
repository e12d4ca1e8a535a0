#pragma once
#include "game/data/quests/UserQuests.h"
#include "game/ui/icons/Icon.h"
#include "game/ui/icons/PresentInfo.h"

namespace Radez::QV::UI {

// What the next clear of a quest gives. A plain member of what shows the quest (templates/quests/ClearReward).
class QuestClearReward {
  FIELDS(QuestClearReward, (Ref<SceneObject>, uiRoot), (Ref<Engine::Image>, frame), (Ref<Engine::Label>, title), (Ref<Engine::Label>, more))

public:
  // As many as it has icons, and how many more there are. Without any it hides.
  void Initialize(Models::UserQuests::RewardType rewardType, const Present::PresentInfos& presents) const;
};

}  // namespace Radez::QV::UI
