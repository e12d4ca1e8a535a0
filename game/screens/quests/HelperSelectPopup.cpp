/*
 * Lists the friends' helpers and tells the scene which one is picked. A cell's select button
 * publishes the choice, and the popup closes on hearing that same event; the hero button only
 * opens his details.
 */
#include "game/screens/quests/HelperSelectPopup.h"

#include "game/screens/heroes/details/HeroDetailPopup.h"
#include "game/screens/worldmap/QuestHelperManager.h"
#include "game/screens/worldmap/WorldMessages.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI {

REGISTER(QuestHelperCellView)

void QuestHelperCellView::OnCreated() {
  ScrollerCellViewBase::OnCreated();
  heroButton->OnClick().Subscribe([this] { OpenDetail(); }).AddTo(this);
  // The handler reads cellData at the moment of the tap, so this one subscription serves whatever
  // SetData puts into the cell later.
  selectButtonView.Button->OnClick().Subscribe([this] { Events::SelectQuestHelperEvent::Get(cellData.Helper).PublishScene(); }).AddTo(this);
}

void QuestHelperCellView::SetData(const QuestHelperCellData& data) {
  cellData = data;
  otherUserView.Initialize(data.Helper);
}

void QuestHelperCellView::OpenDetail() const {
  Popup::Show<Popup::HeroDetailPopup>({BattleDetail{cellData.Helper.LeaderHero(), cellData.Helper.Name}}).Subscribe();
}

namespace Popup {

REGISTER(HelperSelectPopup)

void HelperSelectPopup::Initialize(const PopupInitializeBaseData&) {
  scrollerController.Initialize();
  RefreshHelperList();
  Postman::SceneBroker().Receive<Events::SelectQuestHelperEvent>().Subscribe([this] { CloseWhenOpened(); }).AddTo(Disposables());
}

void HelperSelectPopup::RefreshHelperList() {
  std::vector<QuestHelperCellData> cells;
  for (const Models::Battle::User& helper : World::QuestHelperManager::Instance().FriendHelpers()) cells.push_back({helper});
  // Asked before the next line moves the cells away.
  emptyCaution->SetActive(cells.empty());
  scrollerController.Register(std::move(cells));
}

}  // namespace Popup
}  // namespace Radez::QV::UI
