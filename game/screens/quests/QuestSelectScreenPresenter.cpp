#include "game/screens/quests/QuestSelectScreenPresenter.h"

#include "game/data/account/Users.h"
#include "game/foundation/events/App.h"
#include "game/net/Trackings.h"
#include "game/screens/quests/QuestSelect.h"
#include "game/screens/worldmap/WorldController.h"
#include "game/ui/menu/GlobalMenuUI.h"

namespace Radez::QV::UI {

REGISTER(QuestSelectScreenPresenter)

Observable<Unit> CoverWorldMap() {
  World::WorldController::Instance()->ChangeVisibleFilter(true);
  return GlobalMenuUI::Instance()->SwitchAll(true, false, GlobalMenuUIFadeType::Tween);
}

Routine QuestSelectScreenPresenter::OnStartMoveIn(bool) {
  RegisterQuests();
  co_await Engine::WhenAll(CoverWorldMap(), scrollerController.LoadIcons());
}

void QuestSelectScreenPresenter::RegisterQuests() {
  const World::LocationInfoPtr place = World::WorldController::Instance()->NowFocusLocationInfo();
  locationName->SetText(place ? place->Location()->Name : "");
  scrollerController.Initialize();
  if (place) scrollerController.Register(QuestCellData::ListOf(place->UnlockedQuests()));
}

void QuestSelectScreenPresenter::OnStartScreen() {
  const Ref<World::WorldController> world = World::WorldController::Instance();
  world->NotifyOpenedShrine();
  world->ArriveInFocusArea();
  World::WorldController::EventBroker()
      .Receive<Events::SelectQuestEvent>()
      .Subscribe([](const auto& selected) { World::QuestSelect(selected.SelectedQuest()); })
      .AddTo(Disposable());
  WhenClicked(backButton, [this] { OnClickedBackButton(); });
  Networking::Trackings::LogTutorialEvent("tutorial_select_quest");
}

Routine QuestSelectScreenPresenter::OnStartMoveOut(bool) {
  Events::DisableGuideSymbolEvent::Get(this).PublishGlobal();
  co_return;
}

void QuestSelectScreenPresenter::OnClickedBackButton() {
  if (Models::Users::IsTutorialCompleted()) ScreenPresenterBase::OnClickedBackButton();
}

}  // namespace Radez::QV::UI
