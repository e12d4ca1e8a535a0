// How a battle ends. Every end comes as a MapFinish: from the map, from a party that has fallen, from the player who gives up.
#include "engine/net/Rooms.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/battle/actors/Actor.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/BattlePopups.h"
#include "game/battle/runtime/CompletionRequests.h"
#include "game/battle/runtime/Environment.h"
#include "game/coop/LateShare.h"
#include "game/foundation/events/Battle.h"
#include "game/net/ApiRequest.h"
#include "game/net/Trackings.h"
#include "game/ui/popup/PopupManager.h"
#include "game/world/maps/MapMessages.h"

namespace Radez::QV::Battle {
namespace {

using Events::Maps::MapFinish;
using QV::UI::Popup::PopupManager;

void OpenBattlePopup(const QV::UI::Popup::PopupInitializeBaseData& data) {
  PopupManager::Instance().OpenPopup<QV::UI::Popup::PopupBase>(data).Subscribe();
}

// The others of a room fight on without the player who gives up. While he is its master no enemy thinks or comes, so this cannot wait for
// the server. Who is alone stays where he is until the answer comes.
void LeaveTheField() {
  Engine::RoomService& room = Engine::RoomService::Get();
  const Environment& battle = Environment::Instance();
  if (!room.InRoom() || !battle.IsMultiPlay()) return;
  if (const Ref<Actor> player = battle.Player().Value()) room.Destroy(player->Host());
  room.Disconnect();
}

}  // namespace

Observable<bool> BattleManager::WhenBattleIsOver() {
  return Postman::SceneBroker()
      .Receive<MapFinish>()
      .First([](const MapFinish& finish) { return !finish.CanBattleContinue(); })
      .Select([](const MapFinish& finish) { return finish.Result() == Maps::MapResult::Win; });
}

void BattleManager::WatchForEnd() {
  Broker& scene = Postman::SceneBroker();
  scene.Receive<Events::Battle::CompleteBattleFinishPhaseB>().First([this] { return isWin; }).Subscribe([this] { Result(); }).AddTo(this);
  scene.Receive<MapFinish>()
      .TakeWhile([this] { return !isMapFinished.Value(); })
      .Subscribe([this](const MapFinish& told) {
        // Closing a popup may tell another one.
        const MapFinish finish = told;
        if (!finish.CanBattleContinue()) {
          isWin = finish.Result() == Maps::MapResult::Win;
          isMapFinished.Set(true);
          if (!isWin)
            Lose(finish.Text());
          else if (Mode() == BattleMode::Coop)
            PopupManager::Instance().CloseAll();  // the others have won it for the player: there is nothing to pay for, or to give up
        } else if (finish.IsMine() && finish.Result() == Maps::MapResult::Lose) {
          Continue(finish.Text());
        }
      })
      .AddTo(this);
}

void BattleManager::WatchForDisconnection() {
  Postman::SceneBroker()
      .Receive<Events::Battle::DisconnectedFromRoomService>()
      .TakeUntil(WhenBattleIsOver())
      .First()
      .Subscribe([this] { isDisconnectedFromRoomService.Set(Environment::Instance().IsMultiPlay()); })
      .AddTo(this);
}

void BattleManager::Pause() { OpenBattlePopup(QV::UI::Popup::QuestPausePopupInitializeData(QuestData()->TargetQuest())); }

void BattleManager::Continue(const std::string& text) {
  PopupManager::Instance().CloseAll();
  OpenBattlePopup(QV::UI::Popup::QuestContinuePopupInitializeData(QuestData()->TargetQuest(), text));
}

Routine BattleManager::Lose(std::string text) {
  PopupManager::Instance().CloseAll();
  co_await Engine::NextFrame{};  // the blow that felled the last hero may still have things to tell the room
  LeaveTheField();
  Coop::LateShare::Forget();
  if (!IsStandAlone()) {
    std::optional<Protocol::ResponseBase> answer;
    if (Mode() == BattleMode::Solo) answer = co_await Networking::Ask(Protocol::QuestsRetireRequest{});
    if (Mode() == BattleMode::Coop) answer = co_await Networking::Ask(Protocol::PveRetireRequest{});
    if (!answer) co_return Leave();
  }
  // The player sees what he has lost: a lantern topples.
  if (!text.empty()) co_await Engine::Wait{1s};
  QV::UI::Popup::QuestFailedPopupInitializeData failed(std::move(text));
  failed.IgnoreOpenSE();
  OpenBattlePopup(failed);
}

Routine BattleManager::Result() {
  PopupManager::Instance().CloseAll();
  const BattleMode mode = IsStandAlone() ? BattleMode::Unknown : Mode();
  std::optional<Protocol::QuestsCompleteResponse> answer;
  if (mode == BattleMode::Solo) answer = co_await Networking::Ask(GetSoloQuestCompleteParameter());
  if (mode == BattleMode::Coop) answer = co_await Networking::Ask(GetPvEQuestCompleteParameter());
  if (!answer) co_return Leave();
  Coop::LateShare::Forget();

  Networking::Trackings::LogQuestClear(answer->Payload.QuestId);
  std::vector<Models::Battle::User> others;
  for (const Models::Battle::User* user : QuestData()->OtherUsers()) others.push_back(*user);
  QV::UI::Popup::ResultPopupInitializeData result(std::move(*answer), std::move(others), QuestData()->Helper);
  result.IgnoreOpenSE();
  OpenBattlePopup(result);
}

// Without an answer no popup will lead on.
void BattleManager::Leave() {
  auto& scenes = SceneManagements::SceneRootManager::Instance();
  if (!scenes.IsLoading().Value()) scenes.LoadNextScene(SceneManagements::SceneNames::Title);
}

}  // namespace Radez::QV::Battle
