/*
 * Leads from a quest scene into the party edit screen and back again. The way in runs through
 * OnEndMoveIn: it keeps the scene argument, fetches the parties, places the stage, loads the
 * characters and starts HandOver, which opens the edit screen. Coming back, or a failed request,
 * ends in ReturnToQuest, which builds the quest's argument from the one that was kept. Hence that
 * argument has to be stored before anything can fail.
 */
#include "game/screens/party/edit/PartyEditParlorScreenPresenter.h"

#include "game/app/scenes/SceneNames.h"
#include "game/app/scenes/SceneRoot.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/foundation/Extensions.h"
#include "game/net/ApiRequest.h"
#include "game/screens/heroes/HeroBundles.h"
#include "game/screens/heroes/HeroScreens.h"
#include "game/screens/party/edit/PartyEditScreenPresenter.h"
#include "game/screens/worldmap/QuestSceneArguments.h"
#include "game/ui/WaitingUI.h"
#include "game/ui/menu/GlobalMenuUI.h"
#include "protocol/api/Parties.h"

namespace Radez::QV::UI {

using SceneManagements::QuestSceneArgument;
using SceneManagements::SceneRootManager;

REGISTER(PartyEditParlorScreenPresenter)

void PartyEditParlorScreenPresenter::SetupScreen(bool isBack, const ScreenArgument&) {
  if (isBack) ReturnToQuest();
}

Routine PartyEditParlorScreenPresenter::OnStartMoveIn(bool) {
  // Stays on through the loading and the hand-over; OnEndMoveOut takes it away when this screen is
  // left.
  WaitingUI::Enable(WaitingUI::Category::Chara, true);
  SceneRootManager::Instance().TransitionAllow();
  GlobalMenuUI::Instance()->CloseAll(GlobalMenuUIFadeType::None).Subscribe().AddTo(this);
  co_return;
}

Routine PartyEditParlorScreenPresenter::OnEndMoveIn(bool isBack) {
  // On the way back SetupScreen has already asked for the quest scene, so nothing is loaded or
  // placed again.
  if (isBack) co_return;
  // Kept before the first request, because ReturnToQuest reads the quest and the party from it
  // when that request fails.
  cachedSceneArgumentData = SceneRootManager::Instance().NowSceneRoot()->TransferredDataAs<SceneManagements::QuestPartyEditSceneArgument>();
  if (!co_await Networking::Ask(Protocol::PartiesInitRequest{})) co_return ReturnToQuest();
  PlaceStage();
  co_await HeroBundles::DownloadOwned();
  // Spawning names the bundles the characters need; they are awaited here so that BindToCharacters
  // finds them loaded.
  co_await AssetManagements::AssetBundleManager::Instance().LoadAll(partyListController->SpawnCharacters(PartyListAlignForm::Linear));
  partyListController->BindToCharacters();
  heroCamera->Initialize(HeroCamera::ScreenType::PartyEdit);
  // Started without being awaited: HandOver waits until no screen change is running, and this
  // move-in can end meanwhile.
  HandOver().AddTo(Disposable());
}

// The party's island lies where it does in the row of all of them.
void PartyEditParlorScreenPresenter::PlaceStage() {
  // Only one party is given to the controller, yet it has to lie at its place in the full row.
  // With a cell size of 10 and the party at index 2, the shift is 20, and both the stage and the
  // camera's root move 20 to the left. Moving them together keeps the party in the same place
  // before the camera.
  const auto parties = Models::UserParties::All();
  const auto party = Models::UserParties::Meant(cachedSceneArgumentData->FocusPartyId);
  const int index = ExtensionMethods::IndexOf(parties, [&](const auto& each) { return each->Id == party->Id; });
  partyListController->InitializeController({PartyListAlignData(party)});
  const vec3 shift(partyListController->FocusElement().Cell->CellSize() * static_cast<float>(index), 0, 0);
  for (Engine::Transform* moved : {partyListController->Transform(), heroCamera->AlignRoot().Get()})
    moved->SetLocalPosition(moved->LocalPosition() - shift);
}

// The loading may have taken long: the tables are asked for once more.
Routine PartyEditParlorScreenPresenter::HandOver() {
  if (!co_await Networking::Ask(Protocol::PartiesInitRequest{})) co_return ReturnToQuest();
  // The next change is asked for only when the present one is over.
  co_await Engine::Until{[] { return !SceneRootManager::Instance().NowSceneRoot()->ScreenChanger().IsChanging(); }};
  ChangeScreen(HeroScreens::PartyEdit, true, std::make_shared<Screens::PartyEditArgument>(true));
}

Routine PartyEditParlorScreenPresenter::OnEndMoveOut(bool) {
  WaitingUI::Disable();
  co_return;
}

void PartyEditParlorScreenPresenter::ReturnToQuest() const {
  // Opens the quest scene at its preparation step, with the same quest and the party that was in
  // focus on arrival.
  const auto argument = std::make_shared<QuestSceneArgument>(cachedSceneArgumentData->SelectQuest, QuestSceneArgument::OpenType::Prepare,
                                                             cachedSceneArgumentData->FocusPartyId);
  argument->IsIgnoreClearHelperCache = true;
  SceneRootManager::Instance().LoadNextScene(SceneManagements::SceneNames::Quest, argument);
}

}  // namespace Radez::QV::UI
