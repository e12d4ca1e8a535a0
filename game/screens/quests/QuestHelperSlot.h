#pragma once
#include "game/data/quests/Quests.h"
#include "game/screens/quests/UserPartyHeroView.h"

namespace Radez::QV::UI {

// The place beside a party for whoever helps it on the quest: a friend whom the player chooses, or somebody whom the quest brings
// (templates/quests/HelperSlot).
class QuestHelperSlot : public Engine::Component {
  FIELDS(QuestHelperSlot, (Ref<Engine::Button>, helperButton), (Ref<UserPartyHeroView>, helperView), (Ref<SceneObject>, helperRoot),
         (Ref<Engine::Label>, helperTitle), (Ref<SceneObject>, changeMark), (Ref<SceneObject>, noHelperIcon))

public:
  void OnCreated() override;
  std::optional<Models::Battle::User> Show(const Models::UserParty& party, const Models::Quest& quest) const;  // and tells who it is
};

}  // namespace Radez::QV::UI
