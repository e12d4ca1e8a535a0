/*
 * Ends a Pve battle with the best player's reward and the question whether to stay with the room.
 * Setup turns down other quests, sets the local progress to the result, and queues both steps.
 * Either button sets isSelected, and the one for leaving also takes the way back and disconnects;
 * WaitForPlaying polls that flag beside the countdown.
 */
#include "game/screens/results/QuestResultReturnRoomView.h"

#include "engine/data/Text.h"
#include "engine/net/RoomPlaces.h"
#include "game/coop/WayBack.h"
#include "game/coop/rooms/RoomProtocol.h"
#include "game/foundation/time/FrameRate.h"

namespace Radez::QV::UI {

REGISTER(QuestResultReturnRoomView)

bool QuestResultReturnRoomView::Setup(const ResultPopupInitializeData& data) {
  if (!data.ClearQuest || !data.ClearQuest->IsMatchQuestType(Protocol::QuestType::Pve)) return false;
  Coop::SetLocalProgress(Coop::UserRoomProgressType::Result);
  mvpRewardGroup.Setup(data, Protocol::RewardReason::Mvp);
  returnRoomCheckGroup.Setup();
  AddSubView(mvpRewardGroup, Afterwards::GoOn);
  AddSubView(returnRoomCheckGroup, Afterwards::GoOn);
  return true;
}

void QuestResultReturnRoomView::ReturnRoomCheckGroup::Setup() {
  ShowTime(autoLeaveRoomTime);
  const auto leave = [this] {
    Coop::WayBack::Take();
    Engine::RoomService::Get().Disconnect();
    isSelected = true;
  };
  leaveButton->OnClick().First().Subscribe(leave).AddTo(leaveButton);
  returnRoomButton->OnClick().First().Subscribe([this] { isSelected = true; }).AddTo(returnRoomButton);
}

Routine QuestResultReturnRoomView::ReturnRoomCheckGroup::WaitForPlaying() {
  tapScreen->SetActive(false);
  co_await MoveIn();
  Engine::RoomService& room = Engine::RoomService::Get();
  // A skip can shorten the move-in but not the question, since the wait below does not look at
  // isSkiped.
  float left = autoLeaveRoomTime;
  // Who has lost his line, or has fought alone, has no room to wait for him.
  co_await Engine::Until{[&] {
    if (isSelected) return true;
    // What tells of a broken line lies over the question. And nobody waits for him whom the others have left behind.
    countDownTimer->Transform()->Parent()->Host()->SetActive(!Coop::WayBack::IsThere());
    // The countdown stands still here with its time unchanged; a button can still end the wait,
    // because isSelected is read first.
    if (Engine::RoomPlaces::IsReconnecting() || Coop::WayBack::IsThere()) return false;
    // Clamped so that the test for exactly 0 holds: 0.01 seconds left and a frame of 0.016 give 0,
    // not a negative number.
    left = room.InRoom() && !room.IsOffline() ? std::max(left - TimeManagements::DeltaTime::Unscaled(), 0.0f) : 0;
    ShowTime(left);
    return left == 0;
  }};
  if (isSelected) co_return;
  // The time is up: with the return button dead, only the leave button can still set isSelected.
  returnRoomButton->SetInteractable(false);
  room.Disconnect();
  co_await Engine::Until{[this] { return isSelected; }};
}

void QuestResultReturnRoomView::ReturnRoomCheckGroup::ShowTime(float seconds) const {
  countDownTimer->SetText(Engine::FormatNumber("00.00", seconds));
}

}  // namespace Radez::QV::UI
