#include "game/screens/quests/QuestPrepareScreenPresenter.h"

#include "engine/data/Localization.h"
#include "engine/maths/Random.h"
#include "game/app/bundles/AssetBundleManager.h"
#include "game/app/scenes/SceneArguments.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/battle/setup/BattleSetupController.h"
#include "game/data/account/StaminaManager.h"
#include "game/data/account/Users.h"
#include "game/data/battle/Enemies.h"
#include "game/data/battle/Skills.h"
#include "game/data/equipment/EquipEvolutions.h"
#include "game/data/equipment/UserEquips.h"
#include "game/data/heroes/HeroEvolutions.h"
#include "game/data/quests/EventQuests.h"
#include "game/foundation/events/App.h"
#include "game/net/ApiRequest.h"
#include "game/net/Trackings.h"
#include "game/screens/quests/QuestSelectScreenPresenter.h"
#include "game/screens/worldmap/QuestHelperManager.h"
#include "game/screens/worldmap/QuestSceneArguments.h"
#include "game/screens/worldmap/WorldController.h"
#include "game/ui/media/UiSounds.h"
#include "game/ui/popup/PopupManager.h"

namespace Radez::QV::UI {

REGISTER(QuestPrepareScreenPresenter)

void QuestPrepareScreenPresenter::SetupScreen(bool, const ScreenArgument& argument) {
  const auto selected = std::dynamic_pointer_cast<Screens::SelectQuestArgument>(argument);
  if (!selected) return;
  selectQuest = selected->SelectQuest;
  startPartyId = selected->PartyId;
}

// --- Coming in ---

Routine QuestPrepareScreenPresenter::OnStartMoveIn(bool) {
  BindButtons();
  ShowQuest();
  InitializeEnemies();
  InitializeParties();
  auto& bundles = AssetManagements::AssetBundleManager::Instance();
  co_await Engine::WhenAll(CoverWorldMap(), bundles.LoadAll(PictureNames()));
  selectQuestBanner->SetTexture(bundles.Loaded<Engine::Texture>(selectQuest->Quest()->MapImageBannerAssetBundleName()));
}

void QuestPrepareScreenPresenter::BindButtons() {
  questDetailButton->OnClick()
      .SelectMany([this] {
        return Popup::Show<Popup::QuestDetailPopup>({missionPopup, selectQuest});
      })
      .Subscribe()
      .AddTo(Disposable());
  WhenClicked(partyEditButton, [this] { EditParty(); });
  WhenClicked(battleStartButton, [this] { StartQuest().AddTo(Disposable()); });
  WhenClicked(backButton, [this] { OnClickedBackButton(); });
}

void QuestPrepareScreenPresenter::ShowQuest() {
  const Models::RowPtr<Models::Quest> quest = selectQuest->Quest();
  selectQuestName->SetText(quest->Name);
  needStaminaValue->SetText(Engine::Localize("Words/Multiply_WithValue", quest->StaminaCost));
  needStamina->SetActive(quest->StaminaCost > 0);
  questClearReward.Initialize(selectQuest->NowRewardType(), Present::PresentInfoGenerator::Generate(selectQuest->ClearRewards()));
  questDetailButton->Host()->SetActive(quest->HasMission());
  questMissionRoot->SetActive(quest->HasMission());
  missions.Initialize(*quest, selectQuest);
}

void QuestPrepareScreenPresenter::InitializeEnemies() {
  questEnemyScrollerController.Initialize();
  questEnemyScrollerController.Register(QuestEnemyCellData::ListOf(*selectQuest->Quest()));
}

void QuestPrepareScreenPresenter::InitializeParties() {
  focusParty = nullptr;
  RefreshHelperCaution();
  QuestPartyScrollerController& parties = questPartyScrollerController;
  parties.Initialize();
  parties.Register(QuestPartyCellData::ListFor(selectQuest->Quest()));
  parties.JumpToParty(Models::UserParties::Meant(startPartyId));
  parties.LockScroll(!Models::Users::IsTutorialCompleted());
  parties.ChosenParty()
      .Subscribe([this](const Models::RowPtr<Models::UserParty>& party) {
        focusParty = party;
        RefreshHelperCaution();
      })
      .AddTo(Disposable());
}

void QuestPrepareScreenPresenter::RefreshHelperCaution() const {
  helperCaution->SetActive(focusParty && selectQuest->Quest()->IsMatchHelperType(Protocol::HelperType::FriendHelper) &&
                           !World::QuestHelperManager::Instance().TryGetPartyAssignedHelper(*focusParty));
}

namespace {

void AddPicturesOf(const Models::Battle::User& helper, std::vector<std::string>& names) {
  const Models::Battle::Hero& leader = helper.LeaderHero();
  names.push_back(leader.IconAssetBundleName());
  if (leader.Weapon.EquipEvolution()) names.push_back(leader.Weapon.IconAssetBundleName());
  for (const Models::Battle::Equip& accessory : leader.Accessories)
    if (accessory.EquipEvolution()) names.push_back(accessory.IconAssetBundleName());
}

}  // namespace

// Also those of the popups that open from here.
std::vector<std::string> QuestPrepareScreenPresenter::PictureNames() const {
  const Models::RowPtr<Models::Quest> quest = selectQuest->Quest();
  std::vector<std::string> names = QuestPartyCellData::PictureNames();
  names.push_back(quest->MapImageBannerAssetBundleName());
  for (const QuestEnemyCellData& cell : QuestEnemyCellData::ListOf(*quest))
    names.push_back(cell.QuestEnemy->Enemy()->IconAssetBundleName());
  for (const Present::PresentInfo& reward : Present::PresentInfoGenerator::Generate(selectQuest->ClearRewards()))
    names.push_back(reward.IconInfo.AssetBundleName);

  const World::QuestHelperManager& helpers = World::QuestHelperManager::Instance();
  if (quest->IsMatchHelperType(Protocol::HelperType::FriendHelper))
    for (const Models::Battle::User& helper : helpers.FriendHelpers()) AddPicturesOf(helper, names);
  if (const auto helper = helpers.TryGetQuestHelper(quest->Id)) AddPicturesOf(*helper, names);
  return names;
}

Routine QuestPrepareScreenPresenter::OnEndMoveIn(bool) {
  Events::EnableGuideSymbolEvent::Get(this, battleStartButton->Transform()).PublishGlobal();
  questPartyScrollerController.SetEffectsActive(true);
  co_return;
}

void QuestPrepareScreenPresenter::OnStartScreen() {
  World::WorldController::EventBroker()
      .Receive<Events::SelectQuestHelperEvent>()
      .Where([this] { return static_cast<bool>(focusParty); })
      .Subscribe([this](const auto& selected) {
        World::QuestHelperManager::Instance().AssignPartyHelper(*focusParty, selected.SelectedHelper());
        questPartyScrollerController.Refresh();
        RefreshHelperCaution();
      })
      .AddTo(Disposable());
  World::WorldController::Instance()->ArriveInFocusArea();
}

// --- Leaving ---

Routine QuestPrepareScreenPresenter::OnStartMoveOut(bool) {
  questPartyScrollerController.SetEffectsActive(false);
  co_return;
}

void QuestPrepareScreenPresenter::OnClickedBackButton() {
  if (!Models::Users::IsTutorialCompleted()) return;
  if (const auto event = selectQuest->Quest()->TryGetEventQuest())
    ChangeScreen(QuestScreens::EventQuestSelect, false, std::make_shared<Screens::EventQuestScreenArgument>(event));
  else
    ChangeScreen(QuestScreens::QuestSelect, false);
}

void QuestPrepareScreenPresenter::EditParty() const {
  using namespace SceneManagements;
  if (!focusParty) return;
  SceneRootManager::Instance().LoadNextScene(SceneNames::Hero,
                                             std::make_shared<QuestPartyEditSceneArgument>(selectQuest->Quest(), focusParty->Id));
}

Routine QuestPrepareScreenPresenter::StartQuest() {
  if (!focusParty) co_return;
  const Models::RowPtr<Models::Quest> quest = selectQuest->Quest();
  const Stamina::StaminaManager& stamina = Stamina::StaminaManager::Instance();
  if (stamina.NowStamina().Value() < quest->StaminaCost) co_return stamina.OpenStaminaRecoveryItemPopup();

  Protocol::QuestsStartRequest request{.QuestId = quest->Id, .UserPartyId = focusParty->Id, .Token = Engine::Random::Guid()};
  if (const auto helper = World::QuestHelperManager::Instance().TryGetPartyAssignedHelper(*focusParty))
    request.Helper = helper->ToMsgPack(quest->Id);
  const auto answer = co_await Networking::Ask(request);
  if (!answer || !Battle::EnterBattle(answer->Payload.Quest)) co_return;
  Media::PlayBuiltin("SE_0031");
  Networking::Trackings::LogTutorialEvent("tutorial_start_quest");
}

}  // namespace Radez::QV::UI
