/*
 * Brings a visitor into the arena behind the waiting sign and then picks the screen that follows.
 * Setup raises the sign and takes the scene's argument, the start of the screen makes the keeper
 * and hands her to the arena controller, and Prepare asks the server, initialises the controllers
 * and loads the bundles before OnFinishedPrepare chooses where to go. The order matters, because
 * the list of bundles reads the keeper and the audience. The sign comes down when the screen has
 * moved out, or in Prepare when the server gives no answer.
 */
#include "game/screens/coop/arena/ArenaPrepareScreenPresenter.h"

#include "engine/data/Log.h"
#include "game/app/scenes/SceneRoot.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/coop/rooms/ArenaController.h"
#include "game/data/battle/Enemies.h"
#include "game/data/heroes/UserHeroes.h"
#include "game/data/heroes/UserParties.h"
#include "game/net/ApiRequest.h"
#include "game/screens/coop/arena/ArenaAudiencesController.h"
#include "game/screens/coop/arena/ArenaScreens.h"
#include "game/ui/WaitingUI.h"
#include "protocol/api/Coop.h"

namespace Radez::QV::UI {

REGISTER(ArenaPrepareScreenPresenter)

using Coop::ArenaAudiencesController;
using Coop::ArenaController;
using SceneManagements::ArenaSceneArgument;
using SceneManagements::SceneRootManager;

namespace {

// Appends to the list, so one list gathers the icons of many quests. An enemy that is not found
// and a reward without a bundle name are skipped.
void AddIconsOf(const Models::Quest& quest, std::vector<std::string>& names) {
  for (const auto met : quest.QuestEnemies())
    if (const auto enemy = met->Enemy()) names.push_back(enemy->IconAssetBundleName());
  for (const Present::PresentInfo& reward : Present::PresentInfoGenerator::Generate(quest.QuestRewards()))
    if (!reward.IconInfo.AssetBundleName.empty()) names.push_back(reward.IconInfo.AssetBundleName);
}

}  // namespace

void ArenaPrepareScreenPresenter::SetupScreen(bool, const ScreenArgument&) {
  WaitingUI::Enable(WaitingUI::Category::Arena, true);
  // This may be null, so OnFinishedPrepare tests it before it reads an invitation.
  argument = SceneRootManager::Instance().NowSceneRoot()->TransferredDataAs<ArenaSceneArgument>();
}

// The town and the battles of one player run in a room of their own.
Routine ArenaPrepareScreenPresenter::OnStartScene() {
  if (Engine::RoomService::Get().IsOffline()) Engine::RoomService::Get().SetOffline(false);
  co_return;
}

void ArenaPrepareScreenPresenter::OnStartScreen() {
  mannequinCharacter = std::make_shared<Mannequin::MannequinCharacter>(Mannequin::NpcRegulations::GetNpcData(Mannequin::NPCType::Arena),
                                                                       Mannequin::MannequinSettings{.Parent = informationRoot});
  // The model is asked for only when the spawn is announced; before that there may be none to give
  // a shadow to.
  mannequinCharacter->OnSpawned().Subscribe([this] { mannequinCharacter->Mannequin()->SetShadowEnable(true); }).AddTo(this);
  ArenaController::Instance()->OpenPopupOnFatalError().AddTo(Disposable());
  ArenaController::Instance()->SetNpcCharacter(mannequinCharacter);
  Prepare();
}

Routine ArenaPrepareScreenPresenter::Prepare() {
  if (!co_await Networking::Ask(Protocol::ArenaInitRequest{})) {
    // The error may be leading somewhere else already.
    WaitingUI::Disable();
    if (!SceneRootManager::Instance().IsLoading().Value()) SceneRootManager::Instance().LoadNextScene(SceneManagements::SceneNames::Home);
    co_return;
  }
  ArenaController::Instance()->Initialize();
  ArenaController::Instance()->ChangeMode(Coop::ArenaModeType::PvE);
  ArenaAudiencesController::Instance()->Initialize();
  // The keeper stands when this is over, or never will: the arena is of use without her.
  co_await AssetManagements::AssetBundleManager::Instance().LoadAll(AssetBundleNames());
  OnFinishedPrepare();
}

// Reads mannequinCharacter and the audience, so both must be set up before the call. Duplicates
// stay in: a hero who stands in two parties is listed twice.
std::vector<std::string> ArenaPrepareScreenPresenter::AssetBundleNames() const {
  std::vector<std::string> names;
  for (const auto party : Models::UserParties::All())
    for (const auto member : party->UserPartyHeroes()) names.push_back(member->UserHero()->IconAssetBundleName());
  // Only the first level of an event counts, and an event without levels adds nothing.
  for (const auto event : Models::EventQuests::PvEQuests())
    if (const auto level = event->NoAreaEventQuestLevels().First())
      for (const auto quest : level->Quests()) AddIconsOf(*quest, names);
  std::ranges::copy(mannequinCharacter->Descriptors(), std::back_inserter(names));
  for (const auto& onlooker : ArenaAudiencesController::Instance()->Audiences())
    std::ranges::copy(onlooker->Descriptors(), std::back_inserter(names));
  return names;
}

void ArenaPrepareScreenPresenter::OnFinishedPrepare() {
  const Engine::RoomService& rooms = Engine::RoomService::Get();
  if (rooms.InRoom() && !rooms.RoomProperties().empty()) {
    const Coop::ArenaModeType mode = Coop::RoomInfo::Current().Mode;
    // Takes back the Playing that the room's screen writes when a battle begins.
    ArenaController::Instance()->Player().ChangeUserRoomProgress(Coop::UserRoomProgressType::Waiting);
    if (mode == Coop::ArenaModeType::PvE) return ChangeScreen(ArenaScreens::PvERoom, false);
    // A room of another mode has no screen to go to from here, so it is left and the visit goes on
    // to the top.
    ArenaController::Instance()->LeaveRoom();
  } else if (argument && argument->Type == ArenaSceneArgument::OpenType::PvEPartySelect) {
    // Without a quest id, 0 is looked up. When Find gives null, the warning is written and the
    // visit ends at the top.
    if (auto invitation = Screens::PvEPartySelectScreenArgument::Find(argument->RoomId, argument->QuestId.value_or(0)))
      return ChangeScreen(ArenaScreens::PvEPartySelect, false, std::move(invitation));
    Engine::Log::Warn("an invitation names no room, or no quest for several players");
  }
  ChangeScreen(ArenaScreens::PvETop, false);
}

Routine ArenaPrepareScreenPresenter::OnEndMoveOut(bool) {
  WaitingUI::Disable();
  co_return;
}

}  // namespace Radez::QV::UI
