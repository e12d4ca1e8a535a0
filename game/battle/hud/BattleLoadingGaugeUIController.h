#pragma once
#include <map>

#include "game/battle/runtime/Fwd.h"
#include "game/ui/loading/CommonLoadingController.h"

namespace Radez::QV::Battle::UI {

// While a room's battle loads, a line for each player shows who is waited for.
class BattleLoadingGaugeUIController : public Engine::Component {
  FIELDS(BattleLoadingGaugeUIController, (Ref<BattleSynchronizer>, battleSynchronizer),
         (Ref<QV::UI::CommonLoadingController>, loadingUIController))  // the template of a line

public:
  void OnCreated() override;
  void OnDestroyed() override { RemoveGauges(); }  // they stand in a scene that stays

private:
  void Setup();
  void UpdateUI(std::uint64_t accountId, float progress);
  void RemoveGauges();

  std::map<std::uint64_t, Ref<QV::UI::CommonLoadingController>> loadingUIDictionary;
  Subscriptions following;
};

}  // namespace Radez::QV::Battle::UI
