/*
 * Plays the result views of a quest one after the other and then loads the scene that follows.
 * Initialize sets up the views, queues those with something to show and starts loading pictures;
 * once the popup is open and the loading has ended, Begin starts the first view.
 * FinishedResultViewEvent then drives the queue through StartNextView until it is empty, Finish
 * closes the popup, and OnClosed chooses the scene.
 */
#include "game/screens/results/QuestResultPopup.h"

#include "engine/data/Localization.h"
#include "engine/data/Log.h"
#include "engine/net/Rooms.h"
#include "engine/ui/RichText.h"
#include "game/app/scenes/SceneArguments.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/coop/WayBack.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/foundation/events/App.h"
#include "game/screens/worldmap/QuestSceneArguments.h"
#include "game/ui/icons/Icon.h"
#include "game/ui/icons/Pictures.h"
#include "game/ui/icons/PresentInfo.h"
#include "game/ui/popup/PopupShade.h"
#include "game/ui/toast/Toaster.h"

namespace Radez::QV::UI::Popup {

REGISTER(QuestResultPopup)

// --- Before it is seen ---

void QuestResultPopup::Initialize(const ResultPopupInitializeData& data) {
  result = data;
  // The views come first, because LoadIcons collects the icons that their Setup has put in place.
  RegisterViews();
  LoadIcons().AddTo(Disposables());
  Postman::SceneBroker().Receive<Events::FinishedResultViewEvent>().Subscribe([this] { StartNextView(); }).AddTo(Disposables());
  AnnounceScenarios();
}

void QuestResultPopup::RegisterViews() {
  for (const Ref<QuestResultView>& view : views) {
    view->Initialize();
    // Tied up before Setup runs, so a view whose Setup throws still has its subscriptions ended
    // with the popup.
    Subscription::Of([view] {
      if (view) view->Disposable().Dispose();
    }).AddTo(Disposables());
    try {
      if (view->Setup(*result)) waitingViews.push_back(view);
    } catch (...) { Engine::Log::Exception(std::current_exception(), view->Name() + ", which is left out of the quest's result"); }
  }
}

// Those that the views show, and those of the popups that they will open. What fails stays without its picture.
Routine QuestResultPopup::LoadIcons() {
  std::vector<Icons::IconInfo> icons;
  for (const Ref<Icons::IconView>& view : GetComponentsInChildren<Icons::IconView>()) icons.push_back(view->Icon().Shown());
  for (const auto& given : result->Response.Payload.FirstQuestRewards)
    for (const Present::PresentInfo& present : Present::PresentInfoGenerator::Generate(given)) icons.push_back(present.IconInfo);
  co_await Engine::Ended(LoadPictures(icons));
  isLoadedAll = true;
}

void QuestResultPopup::AnnounceScenarios() const {
  const auto& payload = result->Response.Payload;
  for (const std::uint16_t heroId : payload.ScenarioOpenedHeroIds) {
    // Looks for the evolution stage in which this hero stands among the answer's heroes, so that
    // the toast bears the name of that stage; without a match there is no toast.
    const auto stage = Models::HeroEvolutions::Every<&Models::HeroEvolution::HeroId>(heroId).First([&](const Models::HeroEvolution& each) {
      return std::ranges::count(payload.UserHeroes, each.Id, &Protocol::QuestCompletePartyHeroViewModelData::HeroEvolutionId) > 0;
    });
    if (!stage) continue;
    Toast::Toaster::RegisterNews(Engine::Localize("Messages/ScenarioOpen", Engine::RichText::Escape(stage->DisplayName())));
  }
}

// --- One view after the other ---

Routine QuestResultPopup::Begin() {
  co_await Engine::Until{[this] { return isLoadedAll; }};
  StartNextView();
}

void QuestResultPopup::StartNextView() {
  nowView = nullptr;
  if (waitingViews.empty()) return Finish();
  // Taken out of the queue before it starts: should the view end within StartView, its event calls
  // this method again, which must find the following view in front.
  nowView = waitingViews.front();
  waitingViews.pop_front();
  nowView->StartView();
}

void QuestResultPopup::OnClickedBackButton() {
  // After the last view nowView is null, and the button does nothing.
  if (nowView) nowView->Skip();
}

// --- Leaving ---

void QuestResultPopup::Finish() {
  // Has to be set before the popup closes, or OnClosed returns without loading a scene.
  isFinished = true;
  if (const auto& shade = PopupShade::Instance()) shade->Stay();  // the place does not grow light again behind the last reward
  if (Engine::RoomService& room = Engine::RoomService::Get(); room.IsOffline()) room.Disconnect();
  CloseWhenOpened();
}

bool QuestResultPopup::IsEndOfTutorial() const {
  // Without a first-clear reward in the answer, a tutorial quest is treated like any other when
  // the popup closes.
  return result->ClearQuest && result->ClearQuest->IsTutorial() &&
         std::ranges::any_of(result->Response.Payload.FirstQuestRewards, [](const auto& given) {
           return Models::IsMember(given.RewardReason, Protocol::RewardReason::QuestFirstClear);
         });
}

void QuestResultPopup::OnClosed() {
  using namespace SceneManagements;
  SceneRootManager& scenes = SceneRootManager::Instance();
  if (!isFinished || scenes.IsLoading().Value()) return;  // it was swept away by a change of scene

  const auto& payload = result->Response.Payload;
  if (result->ClearQuest && result->ClearQuest->IsMatchQuestType(Protocol::QuestType::Pve)) {
    using Argument = ArenaSceneArgument;
    // With a room to go back to, the arena opens at its party selection; without one it opens at
    // the top page with a win.
    const auto room = Coop::WayBack::Take();
    scenes.LoadNextScene(SceneNames::Arena,
                         room ? std::make_shared<Argument>(Argument::OpenType::PvEPartySelect, room->QuestId, room->RoomName)
                              : std::make_shared<Argument>(Argument::OpenType::PvETop, Argument::PvEResultType::Win));
  } else if (IsEndOfTutorial()) {
    // Stored before Home is loaded; without a next quest the stored location stays as it was.
    if (payload.NextQuest)
      Serialization::PlayerPrefsSerializer::SetInt(World::WorldInitializeData::LastFocusLocationKey,
                                                   static_cast<std::int32_t>(payload.NextQuest->LocationId));
    scenes.LoadNextScene(SceneNames::Home);
  } else {
    scenes.LoadNextScene(SceneNames::Quest, std::make_shared<QuestSceneArgument>(UnlockQuestInfo(payload)));
  }
}

}  // namespace Radez::QV::UI::Popup
