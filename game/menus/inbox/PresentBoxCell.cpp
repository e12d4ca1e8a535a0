/*
 * Turns a present as the server describes it into one row of the present box, and passes on the
 * player's wish to take it. PresentBoxCellData looks up name, icon and reason once, when it is
 * built; PresentBoxCellView shows them and afterwards renews just the remaining time on the ticks
 * of TimeCounter. SetData has to come before a press or a refresh, as both read cellData. A press
 * does not ask the server here: it publishes a PresentReceiveEvent with the id of the present.
 */
#include "game/menus/inbox/PresentBoxCell.h"

#include "engine/data/Localization.h"
#include "game/data/account/Items.h"
#include "game/data/account/Missions.h"
#include "game/data/account/Tips.h"
#include "game/data/account/UserParams.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/heroes/Heroes.h"
#include "game/data/quests/EventQuests.h"
#include "game/data/shops/Gachas.h"
#include "game/data/shops/Shops.h"
#include "game/foundation/events/Inbox.h"
#include "game/foundation/time/TimeCounter.h"
#include "game/foundation/time/Times.h"
#include "game/screens/equipment/SlotExpansionPopup.h"

namespace Radez::QV::UI {

REGISTER(PresentBoxCellView)

using Engine::Localize;
using TimeManagements::TimeCounter;
using TimeManagements::Times;

namespace {

using namespace Models;

// --- Why the player got it, by the numbers of the server ---

template <class... Values>
std::string Because(std::string_view reason, const Values&... values) {
  return Localize("Messages/PresentDescription" + std::string(reason), values...);
}
// Of something that this version does not know, nothing is said.
template <class Row>
std::string BecauseOf(std::string_view reason, const RowPtr<Row>& row) {
  return row ? Because(reason, row->Name) : "";
}

// An unknown quest gives an empty text, but an unknown mission of a known quest still gives its
// sentence, with an empty name in it.
std::string BecauseOfQuest(std::uint8_t reasonType, std::uint32_t questId) {
  const auto quest = Quests::First<&Quest::Id>(questId);
  if (!quest) return "";
  const auto forMission = [&](std::uint32_t missionId) {
    const auto mission = QuestMissions::First<&QuestMission::Id>(missionId);
    return Because("QuestMission", quest->Name, mission ? mission->Name : "");
  };
  switch (reasonType) {
    case 6: return Because("QuestRoundClear", quest->Name);
    case 7: return Because("QuestFirstClear", quest->Name);
    case 8: return Because("QuestStageClear", quest->Name);
    case 9: return Because("QuestAreaClear", quest->Name);
    case 10: return forMission(quest->QuestMission1Id);
    case 11: return forMission(quest->QuestMission2Id);
    case 12: return forMission(quest->QuestMission3Id);
    case 13: return Because("QuestMissionComplete", quest->Name);
    case 14: return Because("Mvp", quest->Name);
    case 15: return Because("RoomMasterBonus", quest->Name);
    case 16:
    case 17:
    case 18: return Because("HeadCountBonus", quest->Name, reasonType - 14);  // two to four players
    // Describe lets 6 to 19 through, so it is 19 that ends up here.
    default: return Because("TreasureDrop", quest->Name);
  }
}

std::string Describe(std::uint8_t reasonType, std::uint32_t reasonId) {
  // What reasonId points to depends on reasonType: a quest here, a row of another table in some
  // cases below, and nothing where the text needs no row.
  if (reasonType >= 6 && reasonType <= 19) return BecauseOfQuest(reasonType, reasonId);
  switch (reasonType) {
    case 1: return BecauseOf("Mission", Missions::First<&Mission::Id>(reasonId));
    case 2: return BecauseOf("Gacha", Gachas::First<&Gacha::Id>(reasonId));
    case 3: return BecauseOf("Event", EventQuests::First<&EventQuest::Id>(reasonId));
    case 4: {
      const auto apology = ApologyReasons::First<&ApologyReason::Id>(reasonId);
      return apology ? apology->Reason : "";
    }
    case 5: return Because("Zadezede", Localize("Words/Zadezede"));
    case 20: return Because("DailyFriendPoint", Localize("Words/FriendPoint"));
    case 21: {
      const auto hero = Heroes::First<&Hero::Id>(reasonId);
      const auto stage = hero ? hero->OriginalEvolution() : nullptr;
      return stage ? Because("HeroScenario", stage->DisplayName()) : "";
    }
    case 22: return Because("TutorialClear");
    case 23: {
      const auto product = ShopProducts::First<&ShopProduct::Id>(reasonId);
      return product ? BecauseOf("Shop", product->Shop()) : "";
    }
    case 24: return Because("LoginBonus");
    case 25: return Because("Subscription");
    case 32: return Because("StartCampaign");
    // A number without a case, such as 0 or 26, gets the general sentence, unlike a known reason
    // whose row is missing, which gets an empty text.
    default: return Because("Fallback");
  }
}

}  // namespace

// The year 9999 counts as no end: a limit in 9998 is still counted down, one in 9999 shows
// Words/None and does not lock the button.
PresentBoxCellData::PresentBoxCellData(const Protocol::PresentsViewModelData& present)
    : UserPresentId(present.Id),
      Description(Describe(present.ReasonType, present.ReasonId)),
      Amount(present.Amount),
      ExpiredAt(present.ExpiredAt),
      HasExpiredAt(present.ExpiredAt.Year() < 9999),
      IsEquip(IsMember(present.PresentType, Protocol::PresentType::Equip)) {
  if (auto info = Present::PresentInfoGenerator::Generate(present.PresentType, present.PresentId, present.Amount)) {
    Name = std::move(info->Name);
    IconInfo = std::move(info->IconInfo);
  }
}

void PresentBoxCellView::OnCreated() {
  ScrollerCellViewBase::OnCreated();
  receiveButton->OnClick().Subscribe([this] { OnClickedReceive(); }).AddTo(this);
  // A tick may come before the first SetData, and RefreshRemainingTime reads cellData unchecked,
  // so the filter tests for data first. Rows without an end are left out, as time changes nothing
  // on them.
  TimeCounter::Instance()
      .TimeCountAsObservable()
      .Where([this](Unit) { return cellData && cellData->HasExpiredAt; })
      .Subscribe([this] { RefreshRemainingTime(); })
      .AddTo(this);
}

void PresentBoxCellView::SetData(const PresentBoxCellData& data) {
  // Stored first, as RefreshRemainingTime below reads the end from here and not from data.
  cellData = data;
  nameText->SetText(data.Name);
  description->SetText(data.Description);
  iconView->Icon().SetupBasicParts(data.IconInfo);
  RefreshRemainingTime();
}

void PresentBoxCellView::RefreshRemainingTime() {
  const auto& [hasEnd, end] = std::tie(cellData->HasExpiredAt, cellData->ExpiredAt);
  // Checked again on the ticks, so a present that runs out while the box is open locks its own
  // button.
  receiveButton->SetInteractable(!hasEnd || !Times::IsPast(end));
  receiveLimitTime->SetText(hasEnd ? TimeCounter::Instance().GetTimeText(end, TimeCounter::TextType::Time) : Localize("Words/None"));
}

// The server refuses what does not fit into the bag; the player hears it sooner from us.
void PresentBoxCellView::OnClickedReceive() {
  // Exactly full is still allowed: with room for 100 and 98 held, a present of 2 goes through (100
  // > 100 is false), while one of 3 opens the popup and sends nothing.
  if (cellData->IsEquip && UserEquips::All().size() + cellData->Amount > UserParams::My()->Inventory()->Amount) return TellEquipBoxIsFull();
  Receive();
}

void PresentBoxCellView::Receive() const {
  // PresentBoxPopup listens for this event and sends the request, so a single row and the button
  // for the whole page share one way.
  Events::PresentReceiveEvent::Get(Protocol::PresentsAcceptRequest{.PresentIds = {cellData->UserPresentId}}).PublishGlobal();
}

// PresentBoxPopup calls this too, when the server accepted nothing of a request with equipment in
// it.
void TellEquipBoxIsFull() { Popup::SlotExpansionPopup::Open(Localize("Messages/PresentNotReceived")); }

}  // namespace Radez::QV::UI
