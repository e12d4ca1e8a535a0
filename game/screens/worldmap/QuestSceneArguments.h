#pragma once
// With what the quest scene is entered, and what its screens tell each other.
//
//   LoadNextScene(SceneNames::Quest, std::make_shared<QuestSceneArgument>(quest, QuestSceneArgument::OpenType::Prepare));
#include "game/app/scenes/ISceneArgument.h"
#include "game/screens/worldmap/WorldInitializeData.h"

namespace Radez::QV::SceneManagements {

class QuestSceneArgument : public SceneArgumentBase {
public:
  using OpenType = World::WorldInitializeData::OpenType;

  QuestSceneArgument() = default;
  explicit QuestSceneArgument(UI::UnlockQuestInfo unlocked) : initializeData(std::move(unlocked)) {}
  QuestSceneArgument(Models::RowPtr<Models::Quest> quest, OpenType openType, std::uint64_t partyId = 0)
      : initializeData(std::move(quest), openType, partyId) {}
  explicit QuestSceneArgument(UI::EventTabType tabType) : initializeData(tabType) {}

  const World::WorldInitializeData& GetInitializeData() const { return initializeData; }

  bool IsIgnoreClearHelperCache = false;  // back from editing a party: the helpers stay as they were chosen

private:
  World::WorldInitializeData initializeData;
};

}  // namespace Radez::QV::SceneManagements

namespace Radez::QV::Screens {

struct SelectQuestArgument : IScreenArgument {
  explicit SelectQuestArgument(Models::RowPtr<Models::UserQuest> quest, std::uint64_t partyId = 0)
      : SelectQuest(std::move(quest)), PartyId(partyId) {}
  Models::RowPtr<Models::UserQuest> SelectQuest;
  std::uint64_t PartyId;  // with which he was about to go; 0: nobody has chosen yet
};

struct EventQuestScreenArgument : IScreenArgument {
  explicit EventQuestScreenArgument(Models::RowPtr<Models::EventQuest> event) : SelectEventQuest(std::move(event)) {}
  Models::RowPtr<Models::EventQuest> SelectEventQuest;
};

struct EventTopScreenArgument : IScreenArgument {
  explicit EventTopScreenArgument(UI::EventTabType tabType) : TabType(tabType) {}
  UI::EventTabType TabType;
};

struct QuestUnlockScreenArgument : IScreenArgument {
  explicit QuestUnlockScreenArgument(UI::UnlockQuestInfo unlocked) : UnlockQuestInfo(std::move(unlocked)) {}
  UI::UnlockQuestInfo UnlockQuestInfo;
};

}  // namespace Radez::QV::Screens
