/*
 * Runs three popups that can lead out of a battle. The pause popup opens the retire check, whose
 * yes button stops quest time and publishes a MapFinish event; the failed popup changes the scene
 * itself. Closing the pause popup lifts the pause and closing the failed one leaves the battle, so
 * these effects do not depend on which button was used. The texts come from the quest or
 * description handed in, the treasures from the running battle.
 */
#include "game/screens/battle/QuestPausePopups.h"

#include "engine/animation/Animator.h"
#include "engine/net/Rooms.h"
#include "game/app/scenes/SceneArguments.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/battle/runtime/BattleDrops.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/Environment.h"
#include "game/battle/runtime/PauseController.h"
#include "game/coop/rooms/RoomProtocol.h"
#include "game/data/account/Users.h"
#include "game/data/battle/BattleRecords.h"
#include "game/data/quests/Quests.h"
#include "game/data/quests/UserQuests.h"
#include "game/foundation/time/TimeScale.h"
#include "game/menus/options/OptionPopups.h"
#include "game/screens/worldmap/QuestSceneArguments.h"
#include "game/ui/icons/SpritePackages.h"
#include "game/ui/media/UiSounds.h"
#include "game/ui/popup/PopupManager.h"
#include "game/world/maps/MapMessages.h"

namespace Radez::QV::UI::Popup {

REGISTER(QuestPausePopup)
REGISTER(QuestRetireCheckPopup)
REGISTER(QuestFailedPopup)

void QuestHeading::Show(const Models::RowPtr<Models::Quest>& quest) const {
  // Without a quest both labels are cleared, so callers may pass null.
  questName->SetText(quest ? quest->Name : "");
  winCondition->SetText(quest ? quest->WinConditionText() : "");
}

// --- Pause ---

void QuestPausePopup::Initialize(const QuestPausePopupInitializeData& data) {
  heading.Show(data.Quest);
  RefreshMissions(data.Quest);
  WhenClicked(optionSettingButton, [this] {
    const auto options = OptionPopupInitializeData::OptionTopPopup(OptionPopupInitializeData::OpenType::Ingame);
    PopupManager::Instance().OpenPopup<OptionTopPopup>(options).Subscribe().AddTo(Disposables());
  });
  WhenClicked(returnButton, [this] { OnClickedBackButton(); });
  WhenClicked(retireButton, [quest = data.Quest] { QuestRetireCheckPopup::Open(quest); });
}

void QuestPausePopup::RefreshMissions(const Models::RowPtr<Models::Quest>& quest) const {
  // A record is looked up only when there is a quest, so having one proves that *quest is valid
  // below. Without a record the whole mission area is hidden.
  const Models::RowPtr<Models::UserQuest> record = quest ? quest->UserQuests().First() : nullptr;
  missionRoot->SetActive(static_cast<bool>(record));
  if (record) missions.Initialize(*quest, record);
}

void QuestPausePopup::OnClosed() {
  if (const auto pause = Battle::PauseController::Instance()) pause->Unpause();
}

// --- Giving up ---

void QuestRetireCheckPopup::Open(const Models::RowPtr<Models::Quest>& quest) {
  PopupManager::Instance().OpenPopup<QuestRetireCheckPopup>(QuestRetireCheckPopupInitializeData(quest)).Subscribe();
}

void QuestRetireCheckPopup::Initialize(const QuestRetireCheckPopupInitializeData&) {
  const Battle::DropsInfo drops = Battle::Environment::Instance().Drops().Info();
  gold->SetText(std::to_string(drops.Gold));
  // Raised before use, so the first slot shows type 1, the second type 2 and so on; the order of
  // dropItems matters. Drops of types 1, 3, 1 give the first three slots 2, 0 and 1.
  int displayType = 0;
  for (const DropItem& slot : dropItems) {
    ++displayType;
    slot.DisplayIcon->SetSprite(SpritePackageManager::Instance().FindSprite(SpritePackageHash::DropRarityIcons, displayType));
    slot.Amount->SetText(Engine::Localize("Words/Multiply_WithValue", std::ranges::count(drops.Items, displayType)));
  }
  // In a room only its host has paid for the battle.
  const bool hasPaid = Battle::BattleManager::Mode() != Battle::BattleMode::Coop ||
                       Coop::RoomInfo::Current().MasterAccountId == Models::Users::My()->AccountId;
  // The account was read only in co-op mode, since || stops at a true left side; in other modes
  // My() is not called and may be null.
  message->SetText(Engine::Localize(hasPaid ? "Messages/Battle_RetireCheck" : "Messages/Battle_RetireCheckOfGuest"));
  WhenClicked(yesButton, [] { ExecuteRetire(); });
  WhenClicked(noButton, [this] { OnClickedBackButton(); });
}

// The battle answers by closing all popups.
void QuestRetireCheckPopup::ExecuteRetire() {
  // Quest time stops first, so it stands still while the event is answered.
  TimeManagements::TimeScales::Quest()->SetRawValue(0);
  Events::Maps::MapFinish::Get(Maps::MapResult::Retire, false, Battle::BattleManager::MyAccountBytes(), "").PublishScene();
}

// --- Lost ---

void QuestFailedPopup::Initialize(const QuestFailedPopupInitializeData& data) {
  description->Host()->SetActive(!data.Description.empty());
  description->SetText(data.Description);
  Engine::Instantiate(effectTemplate, effectRoot)->GetComponent<Engine::Animator>()->Play(Engine::NameId("Start"));
  WhenClicked(button, [] { LeaveBattle(); });
}

void QuestFailedPopup::OnOpened() { Media::PlayBuiltin("SE_0032"); }

// With the tap, not when it has closed: the battle behind it is over, and must not come to light again.
void QuestFailedPopup::LeaveBattle() {
  using SceneManagements::ArenaSceneArgument, SceneManagements::QuestSceneArgument;
  namespace SceneNames = SceneManagements::SceneNames;
  // The room is left before the check for a running scene change, so that an early return does not
  // skip it.
  if (Engine::RoomService::Get().InRoom()) Engine::RoomService::Get().Disconnect();

  auto& scenes = SceneManagements::SceneRootManager::Instance();
  // The button starts a scene change, and when the popup closes OnClosed comes here again; this
  // check keeps it from loading a second scene.
  if (scenes.IsLoading().Value()) return;  // it is being swept away by a change of scene
  // Stand-alone is asked first and leads to the title. Co-op returns to the arena with the result
  // Lose, other battles to the selection for the quest just played.
  if (Battle::BattleManager::IsStandAlone())
    scenes.LoadNextScene(SceneNames::Title);  // there may be no account yet, and so no map of the world
  else if (Battle::BattleManager::Mode() == Battle::BattleMode::Coop)
    scenes.LoadNextScene(SceneNames::Arena, std::make_shared<ArenaSceneArgument>(ArenaSceneArgument::OpenType::PvETop,
                                                                                 ArenaSceneArgument::PvEResultType::Lose));
  else
    scenes.LoadNextScene(SceneNames::Quest, std::make_shared<QuestSceneArgument>(Battle::BattleManager::QuestData()->TargetQuest(),
                                                                                 QuestSceneArgument::OpenType::QuestSelect));
}

}  // namespace Radez::QV::UI::Popup
