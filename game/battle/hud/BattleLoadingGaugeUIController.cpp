/*
 * Shows how far each player of a room has loaded. The first StartLoad leads to Setup, and from
 * then on the synchronizer's map drives UpdateUI, which makes a line on an account's first report
 * and rewrites it on later ones. The subscriptions in `following` and the lines in the dictionary
 * end together in RemoveGauges, at the start of battle, on a disconnection or with the component.
 */
#include "game/battle/hud/BattleLoadingGaugeUIController.h"

#include "engine/data/Localization.h"
#include "engine/maths/Rounding.h"
#include "game/battle/runtime/BattleManager.h"
#include "game/battle/runtime/BattleSynchronizer.h"
#include "game/data/battle/BattleRecords.h"
#include "game/foundation/events/Battle.h"
#include "game/ui/loading/CommonLoadingManager.h"
#include "game/ui/loading/LoadingUI.h"

namespace Radez::QV::Battle::UI {

REGISTER(BattleLoadingGaugeUIController)

void BattleLoadingGaugeUIController::OnCreated() {
  // First stands before Where, so only the first StartLoad is judged: if that battle is solo, a
  // later one sets nothing up.
  Postman::SceneBroker()
      .Receive<Events::Battle::StartLoad>()
      .First()
      .Where([] { return !BattleManager::IsSoloOrUnknown(); })
      .Subscribe([this] { Setup(); })
      .AddTo(this);
}

void BattleLoadingGaugeUIController::Setup() {
  const auto& progress = battleSynchronizer->LoadingProgress();
  for (const auto& [account, share] : progress) UpdateUI(account, share);
  // The player's own line comes at once, and takes the place of the usual sign of a download.
  UpdateUI(BattleManager::QuestData()->My().AccountId, 0);
  progress.WhenAdded().Subscribe([this](const auto& report) { UpdateUI(report.Key, report.Value); }).AddTo(following);
  progress.WhenReplaced().Subscribe([this](const auto& report) { UpdateUI(report.Key, report.New); }).AddTo(following);
  Postman::SceneBroker().Receive<Events::Battle::BattleStart>().Subscribe([this] { RemoveGauges(); }).AddTo(following);
  BattleManager::Instance()->IsDisconnectedFromRoomService().First(std::identity()).Subscribe([this] { RemoveGauges(); }).AddTo(following);
}

void BattleLoadingGaugeUIController::UpdateUI(std::uint64_t accountId, float progress) {
  // A new account gets an empty Ref in the map, which is the cue to add its line; the reference
  // stores it there.
  Ref<QV::UI::CommonLoadingController>& line = loadingUIDictionary[accountId];
  if (!line) line = QV::UI::CommonLoadingManager::Instance()->Add(loadingUIController);
  const Models::Battle::User* user = BattleManager::QuestData()->Get(accountId);
  line->Description()->SetText(user ? user->Name : "");
  line->Gauge()->SetImmediate(progress);
  // Rounded down, so 0.996 reads as 99 and 100 appears only when loading is complete.
  line->Percentage()->SetText(Engine::Localize("Words/Percentage", Engine::Floor<int>(progress * 100)));
}

void BattleLoadingGaugeUIController::RemoveGauges() {
  // The subscriptions go first, or a late report would make a new line through UpdateUI after the
  // removal.
  following.Clear();
  // The dictionary is emptied before the loop, so a second call, as from OnDestroyed after
  // BattleStart, finds nothing left to remove.
  for (const auto& [account, line] : std::exchange(loadingUIDictionary, {})) {
    if (!line || !QV::UI::LoadingUI::Instance()) continue;  // the game ends
    QV::UI::CommonLoadingManager::Instance()->Remove(line->Host());
    Engine::Destroy(Ref<SceneObject>(line->Host()));
  }
}

}  // namespace Radez::QV::Battle::UI
