/*
 * Offers a fallen party a paid return to the battle, or the way out. Outside a co-op quest the
 * battle is paused until the popup closes; in one, each frame checks whether any party still
 * stands, and a countdown runs while none does. Respawn asks the server, except in a stand-alone
 * battle, and success closes the popup. OnClosed then announces the return and lifts the pause.
 */
#include "game/screens/battle/QuestContinuePopup.h"

#include "engine/maths/Random.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/runtime/Party.h"
#include "game/battle/runtime/PauseController.h"
#include "game/data/account/Currencies.h"
#include "game/data/quests/Quests.h"
#include "game/foundation/events/App.h"
#include "game/foundation/events/Battle.h"
#include "game/foundation/time/FrameRate.h"
#include "game/net/ApiRequest.h"
#include "game/ui/popup/CommonPopupPresets.h"
#include "game/world/maps/MapMessages.h"
#include "protocol/api/Coop.h"
#include "protocol/api/Quests.h"

namespace Radez::QV::UI::Popup {

REGISTER(QuestContinuePopup)

void QuestContinuePopup::Initialize(const QuestContinuePopupInitializeData& data) {
  quest = data.Quest;
  isCoop = quest && quest->IsMatchQuestType(Protocol::QuestType::Pve);
  heading.Show(quest);
  description->SetText(data.Description);
  respawnNeedCost->SetText(Engine::Localize("Words/Multiply_WithValue", Cost()));
  WhenClicked(retireButton, [this] { OnClickedBackButton(); });
  WhenClicked(respawnButton, [this] { Respawn(); });
  RefreshJewel();
  Postman::GlobalBroker().Receive<Events::UserJewelsReloaded>().Subscribe([this] { RefreshJewel(); }).AddTo(Disposables());

  autoRetireCountDownRoot->SetActive(false);
  if (!isCoop) return Battle::PauseController::Instance()->ContinuePause();
  // At the foot of the screen: he watches how the others fight on.
  panel->SetAnchors({0.5f, 0}, {0.5f, 0});
  panel->SetPivot({0.5f, 0});
  panel->SetAnchoredPosition({0, 24});
  // RefreshJewel can only enable the button, so here it starts disabled for somebody who cannot
  // pay, until enough jewels arrive.
  respawnButton->SetInteractable(CanPay());
  // DistinctUntilChanged passes the first value and then only changes, so the countdown starts
  // once for each time the last party falls, not in every frame.
  EveryFrame()
      .Select([] { return IsAllUserExtinction(); })
      .DistinctUntilChanged()
      .Subscribe([this](bool isExtinct) { isExtinct ? StartCountDown() : StopCountDown(); })
      .AddTo(Disposables());
}

void QuestContinuePopup::OnClosed() {
  // Announced before StopCountDown lifts the pause, and only if the return succeeded.
  if (isSucceededRespawn) Events::Battle::OnContinued::Get().PublishScene();
  StopCountDown();
}

// --- Getting up ---

std::uint16_t QuestContinuePopup::Cost() const { return quest ? quest->ContinueCost : 0; }

bool QuestContinuePopup::CanPay() const { return Models::UserJewels::TotalJewels() >= Cost(); }

void QuestContinuePopup::RefreshJewel() const {
  if (isAsking) return;  // what he has just paid is not missing
  heldJewels->Refresh({ValueView::ValueType::Jewel, Engine::Localize("Words/PossessionNum"), Models::UserJewels::TotalJewels()});
  shortageJewel->SetActive(!CanPay());
  if (CanPay()) respawnButton->SetInteractable(true);
}

// Each request has a token of its own, and so would be paid for: there is one at a time.
Routine QuestContinuePopup::Respawn() {
  if (isAsking || isSucceededRespawn) co_return;
  if (!CanPay()) co_return CommonPopupPresets::OpenShortageJewelPopup();

  // Both flags are set before the first co_await, so a second tap during the request ends at the
  // check above.
  isClickedRespawnButton = isAsking = true;
  if (Battle::BattleManager::IsStandAlone())
    isSucceededRespawn = true;
  else if (isCoop)
    isSucceededRespawn = (co_await Networking::Ask(Protocol::PveContinueRequest{Engine::Random::Guid()})).has_value();
  else
    isSucceededRespawn = (co_await Networking::Ask(Protocol::QuestsContinueRequest{Engine::Random::Guid()})).has_value();
  // Must be cleared before RefreshJewel, which returns at once while a request is open.
  isAsking = false;

  if (isSucceededRespawn)
    CloseWhenOpened();
  else
    RefreshJewel();
}

// --- When nobody of the room stands ---

bool QuestContinuePopup::IsAllUserExtinction() {
  // A party that is not valid counts as fallen: one invalid and one dead party give true. So does
  // an empty list.
  return std::ranges::all_of(Battle::Environment::Instance().Parties(),
                             [](const auto& entry) { return !entry.second->IsValid() || entry.second->IsAllDead(); });
}

void QuestContinuePopup::StartCountDown() {
  // Each countdown starts from the full ten seconds, also when somebody got up and fell again.
  nowTime = AutoRetireTime;
  autoRetireCountDownRoot->SetActive(true);
  autoRetireCountDownTimer->SetText(Engine::FormatNumber("00.00", nowTime));
  EveryFrame().Where([this] { return !isClickedRespawnButton; }).Subscribe([this] { CountDown(); }).AddTo(countDownDisposable);
  Battle::PauseController::Instance()->ContinuePause();
}

void QuestContinuePopup::CountDown() {
  nowTime -= TimeManagements::DeltaTime::Unscaled();
  autoRetireCountDownTimer->SetText(nowTime > 0 ? Engine::FormatNumber("00.00", nowTime) : "0");
  if (nowTime > 0) return;
  // Cleared before the result is published, so one countdown announces the defeat only once.
  countDownDisposable.Clear();
  Events::Maps::MapFinish::Get(Maps::MapResult::Lose, false, Battle::BattleManager::MyAccountBytes(), "").PublishScene();
}

void QuestContinuePopup::StopCountDown() {
  autoRetireCountDownRoot->SetActive(false);
  countDownDisposable.Clear();
  if (const auto pause = Battle::PauseController::Instance()) pause->ContinueUnpause();
}

}  // namespace Radez::QV::UI::Popup
