/*
 * Shows an item with its icon and text, and lists the quests where the player can get it.
 * SourcesOf builds that list once, when the popup opens, and the scroller hands each entry to a
 * cell that is filled by SetData. A tap on a cell starts JumpQuest, which checks the event again,
 * asks the current scene whether it may be left, and loads the scene that suits the quest type.
 */
#include "game/screens/heroes/items/ItemDetailPopup.h"

#include "engine/data/Localization.h"
#include "game/app/scenes/SceneArguments.h"
#include "game/app/scenes/SceneRoot.h"
#include "game/app/scenes/SceneRootManager.h"
#include "game/data/account/Items.h"
#include "game/data/quests/EventQuests.h"
#include "game/data/quests/UserQuests.h"
#include "game/data/quests/Worlds.h"
#include "game/screens/worldmap/QuestSceneArguments.h"
#include "game/ui/icons/Pictures.h"
#include "game/ui/popup/CommonPopupUtility.h"

namespace Radez::QV::UI {

REGISTER(ItemGettableQuestCellView)

std::vector<ItemGettableQuestCellData> ItemGettableQuestCellData::SourcesOf(const Models::Item& item) {
  std::vector<ItemGettableQuestCellData> cells;
  for (const auto source : item.ItemSources()) {
    // Three filters follow one another: the source must be a quest, the player must have a row for
    // it, and if it belongs to an event, that event must be in session. Quests without an event
    // pass the last one, and the order of the sources is kept.
    if (!source->IsMatchSourceType(Protocol::ItemSourceType::Quest)) continue;
    const auto reached = Models::UserQuests::First<&Models::UserQuest::QuestId>(source->SourceId);
    if (!reached) continue;
    const auto event = reached->Quest()->TryGetEventQuest();
    if (!event || event->InSession()) cells.push_back({reached->Quest(), event});
  }
  return cells;
}

void ItemGettableQuestCellView::OnCreated() {
  ScrollerCellViewBase::OnCreated();
  // Bound once per cell, while SetData may refill the cell many times; cellData is read at the
  // tap, so the jump goes to the quest shown at that moment.
  button->OnClick().Subscribe([this] { JumpQuest(cellData); }).AddTo(this);
}

void ItemGettableQuestCellView::SetData(const ItemGettableQuestCellData& data) {
  cellData = data;
  const auto& [quest, event] = data;
  questName->SetText(quest->Name);
  stamina->SetText(std::to_string(quest->StaminaCost));
  subtitle->SetText(event ? event->Name : quest->Location()->AreaLevel()->LevelName());
  // The main header and the event headers exclude each other. An event quest that is neither
  // Battle nor Pve shows none of the three.
  mainHeader->SetActive(!event);
  eventHeader->SetActive(event && quest->IsMatchQuestType(Protocol::QuestType::Battle));
  coopHeader->SetActive(event && quest->IsMatchQuestType(Protocol::QuestType::Pve));
}

// The cell goes with the popups, and a party that is being edited with the scene.
Routine ItemGettableQuestCellView::JumpQuest(ItemGettableQuestCellData data) {
  using namespace SceneManagements;
  // Works on the coroutine's own copy, taken by value, so the quest stays the same across the wait
  // below even if the cell is refilled or destroyed.
  const auto [quest, event] = data;
  // Being in session was enough to be listed, but not to be entered: such an event gets a message
  // and the scene stays.
  if (event && !event->IsAccessible()) {
    Popup::CommonPopupUtility::OpenSingleButtonPopup("", Engine::Localize("Messages/EventQuestStatus02"), Engine::Localize("Words/Close"))
        .Subscribe();
    co_return;
  }
  SceneRootManager& scenes = SceneRootManager::Instance();
  // Waits for the scene's answer, and anything but true cancels the jump. Nothing has been loaded
  // by then, so a refusal leaves everything as it was.
  if (co_await scenes.NowSceneRoot()->MayBeLeft() != true) co_return;
  // Other quest types match neither branch, and the tap then has no effect.
  if (quest->IsMatchQuestType(Protocol::QuestType::Battle))
    scenes.LoadNextScene(SceneNames::Quest, std::make_shared<QuestSceneArgument>(quest, QuestSceneArgument::OpenType::QuestSelect));
  else if (quest->IsMatchQuestType(Protocol::QuestType::Pve))
    scenes.LoadNextScene(SceneNames::Arena,
                         std::make_shared<ArenaSceneArgument>(ArenaSceneArgument::OpenType::PvEPartySelect, quest->Id, ""));
}

namespace Popup {

REGISTER(ItemDetailPopup)

void ItemDetailPopup::Initialize(const ItemDetailPopupInitializeData& data) {
  icon->Icon().SetupBasicParts(data.IconInfo);
  LoadPictures({data.IconInfo}).Subscribe().AddTo(Disposables());
  nameText->SetText(data.Item->Name);
  description->SetText(data.Item->Description);

  std::vector<ItemGettableQuestCellData> quests = ItemGettableQuestCellData::SourcesOf(*data.Item);
  // Read before the list is moved into the scroller below, since a moved-from vector can no longer
  // be relied on to tell whether there were quests.
  questListRoot->SetActive(!quests.empty());
  scrollerController.Initialize();
  scrollerController.Register(std::move(quests));
}

}  // namespace Popup
}  // namespace Radez::QV::UI
