#pragma once
#include "engine/ui/Label.h"
#include "game/screens/results/QuestResultView.h"

namespace Radez::QV::UI {

// After a battle together: the best player's reward, and the question whether to play on with the same room.
class QuestResultReturnRoomView : public QuestResultView {
public:
  // The others must not wait for one who has walked away: when the time is up he is out of the room, and can only leave.
  class ReturnRoomCheckGroup : public QuestResultSubView {
    FIELDS(ReturnRoomCheckGroup, (Ref<Engine::Button>, leaveButton), (Ref<Engine::Button>, returnRoomButton),
           (Ref<Engine::Label>, countDownTimer), (Ref<SceneObject>, tapScreen), (float, autoLeaveRoomTime, 10.0f))

  public:
    void Setup();

  protected:
    Routine WaitForPlaying() override;

  private:
    void ShowTime(float seconds) const;

    bool isSelected = false;
  };

private:
  FIELDS(QuestResultReturnRoomView, (RewardPopupGroup, mvpRewardGroup), (ReturnRoomCheckGroup, returnRoomCheckGroup))

public:
  bool Setup(const ResultPopupInitializeData& data) override;
};

}  // namespace Radez::QV::UI
