#include "game/screens/quests/QuestSelect.h"

#include "engine/maths/Random.h"
#include "game/app/scenes/SceneArguments.h"
#include "game/battle/runtime/BattlePopups.h"
#include "game/data/heroes/UserParties.h"
#include "game/data/quests/UserQuests.h"
#include "game/net/ApiRequest.h"
#include "game/screens/worldmap/QuestHelperManager.h"
#include "game/screens/worldmap/QuestSceneArguments.h"
#include "game/screens/worldmap/WorldController.h"
#include "game/ui/popup/OpenPopup.h"
#include "protocol/api/Quests.h"

namespace Radez::QV::World {

using Networking::Ask;
using SceneManagements::SceneRootManager;
namespace SceneNames = SceneManagements::SceneNames;

namespace {

// Runs in the talk's scene, when the map is long gone.
Routine OnClearStoryQuest() {
  const auto answer = co_await Ask(Protocol::QuestsCompleteRequest{});
  if (!answer) {
    co_await Engine::EveryFrames(2).First();  // an error that leads elsewhere goes first
    SceneRootManager::Instance().LoadNextScene(SceneNames::Quest);
  } else if (answer->Payload.FirstQuestRewards.empty()) {
    const auto argument = std::make_shared<SceneManagements::QuestSceneArgument>(UI::UnlockQuestInfo(answer->Payload));
    SceneRootManager::Instance().LoadNextScene(SceneNames::Quest, argument);
  } else {
    UI::Popup::ResultPopupInitializeData result(*answer);
    result.IgnoreOpenSE();
    UI::Popup::Open(result);
  }
}

Routine StartStoryQuest(std::uint32_t questId) {
  const auto answer = co_await Ask(Protocol::QuestsStartRequest{
      .QuestId = questId, .UserPartyId = Models::UserParties::GetDefaultParty()->Id, .Token = Engine::Random::Guid()});
  if (!answer) co_return;
  const auto story = std::make_shared<SceneManagements::PlayTalkArgument>(answer->Payload.StoryCode, [] { OnClearStoryQuest(); });
  SceneRootManager::Instance().LoadNextScene(SceneNames::Talk, story);
}

Routine PlayOrPrepare(Models::RowPtr<Models::UserQuest> selectQuest) {
  const auto quest = selectQuest->Quest();
  if (quest->IsMatchQuestType(Protocol::QuestType::Story)) co_return co_await StartStoryQuest(quest->Id);

  using User = QuestHelperManager::User;
  QuestHelperManager& helpers = QuestHelperManager::Instance();
  QuestHelperManager::Helper helper;
  if (quest->IsMatchHelperType(Protocol::HelperType::QuestHelper)) {
    if (!helpers.IsCachedQuestHelper(quest->Id)) {
      auto answer = co_await Ask(Protocol::QuestsHelperRequest{.QuestId = quest->Id});
      if (!answer) co_return;
      if (!answer->SealedPart().empty()) helpers.CacheQuestHelper(quest->Id, Protocol::TakeSealed<User>(*answer));
    }
    helper = helpers.TryGetQuestHelper(quest->Id);
  } else if (quest->IsMatchHelperType(Protocol::HelperType::FriendHelper)) {
    if (!helpers.IsCachedFriendHelpers()) {
      auto answer = co_await Ask(Protocol::QuestsFriendsRequest{});
      if (!answer) co_return;
      if (!answer->SealedPart().empty()) helpers.CacheFriendHelpers(Protocol::TakeSealed<std::vector<User>>(*answer));
    }
    if (helpers.IsCachedFriendHelpers()) helper = helpers.FriendHelpers().front();
  }
  helpers.AssignAllPartyHelper(helper);
  SceneRootManager::Instance().NowSceneRoot()->ScreenChanger().ChangeScreen(UI::QuestScreens::Prepare, true,
                                                                            std::make_shared<Screens::SelectQuestArgument>(selectQuest));
}

}  // namespace

void QuestSelect(const Models::RowPtr<Models::UserQuest>& selectQuest) { PlayOrPrepare(selectQuest).AddTo(WorldController::Instance()); }

}  // namespace Radez::QV::World
