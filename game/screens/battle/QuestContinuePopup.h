#pragma once
#include "game/screens/battle/QuestPausePopups.h"
#include "game/ui/ValueView.h"

namespace Radez::QV::UI::Popup {

// The party has fallen: it gets up again for jewels, or the player gives up. Alone he may take his time. In a room the others play on, and
// once nobody stands any more, he has ten seconds.
class QuestContinuePopup : public PopupOf<QuestContinuePopupInitializeData> {
  FIELDS(QuestContinuePopup, (Ref<Engine::RectTransform>, panel), (QuestHeading, heading), (Ref<Engine::Label>, description),
         (Ref<Engine::Button>, retireButton), (Ref<Engine::Button>, respawnButton), (Ref<Engine::Label>, respawnNeedCost),
         (Ref<ValueView>, heldJewels), (Ref<SceneObject>, shortageJewel), (Ref<SceneObject>, autoRetireCountDownRoot),
         (Ref<Engine::Label>, autoRetireCountDownTimer))

public:
  static constexpr float AutoRetireTime = 10;

protected:
  void Initialize(const QuestContinuePopupInitializeData& data) override;
  void OnClosed() override;
  void OnClickedBackButton() override { QuestRetireCheckPopup::Open(quest); }

private:
  std::uint16_t Cost() const;
  bool CanPay() const;
  void RefreshJewel() const;
  Routine Respawn();

  static bool IsAllUserExtinction();
  void StartCountDown();
  void CountDown();
  void StopCountDown();

  Models::RowPtr<Models::Quest> quest;
  bool isCoop = false;
  float nowTime = 0;
  bool isClickedRespawnButton = false;  // from then on the countdown stands: it must not overtake what he has paid for
  bool isAsking = false;
  bool isSucceededRespawn = false;
  SubscriptionSlot countDownDisposable;
};

}  // namespace Radez::QV::UI::Popup
