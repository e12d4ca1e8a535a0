#include "game/coop/LateShare.h"

#include "engine/data/Localization.h"
#include "game/data/quests/Quests.h"
#include "game/net/ApiRequest.h"
#include "game/ui/popup/CommonPopupUtility.h"

namespace Radez::QV::Coop {
namespace {

constexpr Seconds pause{5}, longestBattle{300};

struct Claimed {
  std::optional<Protocol::PveCompleteRequest> Report;
  std::chrono::steady_clock::time_point Since;
};
std::optional<Protocol::PveCompleteRequest>& Report() { return Engine::Single<Claimed>().Report; }

}  // namespace

void LateShare::Claim(Protocol::PveCompleteRequest report) {
  report.HasLeft = true;
  Engine::Single<Claimed>() = {std::move(report), std::chrono::steady_clock::now()};
}

void LateShare::Forget() { Report().reset(); }

Routine LateShare::Collect() {
  while (Report() && std::chrono::steady_clock::now() - Engine::Single<Claimed>().Since < longestBattle) {
    const auto answer = co_await Engine::Ended(Networking::Send(*Report(), {.IsBackgroundConnection = true, .DisableErrorAction = true}));
    if (!answer) {
      co_await Engine::Wait{pause};
      continue;
    }
    Forget();
    const Protocol::QuestsCompleteResponse::PayloadData& share = answer->Payload;
    const auto quest = Models::Quests::First<&Models::Quest::Id>(share.QuestId);
    co_await UI::Popup::CommonPopupUtility::OpenSingleButtonPopup(
        "", Engine::Localize("Messages/Room_LateShare", share.Gold, quest->UserExp), Engine::Localize("Words/OK"));
  }
}

}  // namespace Radez::QV::Coop
