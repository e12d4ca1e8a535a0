/*
 * Keeps the report of one unfinished battle in the player preferences, and asks the server about
 * it until an answer comes. Claim, Claimed and Forget share nothing but the one key, so a new
 * claim replaces an older one. Collect reads the report back, sends it, and on an answer deletes
 * it and shows the share.
 */
#include "game/coop/LateShare.h"

#include "engine/data/Crypto.h"
#include "engine/data/Errors.h"
#include "engine/data/Localization.h"
#include "engine/data/Log.h"
#include "engine/data/MessagePack.h"
#include "game/data/quests/Quests.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/net/ApiRequest.h"
#include "game/ui/popup/CommonPopupUtility.h"

namespace Radez::QV::Coop {
namespace {

using Serialization::PlayerPrefsSerializer;

constexpr Seconds pause{5};
// With a pause of 5 seconds after each failed question, 60 of them span at least 300 seconds.
constexpr int mostQuestions = 60;  // a battle has ended by then
constexpr std::string_view key = "Coop.LateShare";

std::optional<Protocol::PveCompleteRequest> Claimed() try {
  const std::string kept = PlayerPrefsSerializer::GetString(key);
  return kept.empty() ? std::nullopt : std::optional(Engine::Unpack<Protocol::PveCompleteRequest>(Engine::FromBase64(kept)));
} catch (const Engine::DataError& error) {
  Engine::Log::Warn("A share that was claimed cannot be read: {}", error.what());
  // A damaged entry is deleted, or it would fail again at each start of Collect.
  LateShare::Forget();
  return std::nullopt;
}

}  // namespace

void LateShare::Claim(Protocol::PveCompleteRequest report) {
  report.HasLeft = true;
  PlayerPrefsSerializer::SetString(key, Engine::Base64(Engine::Pack(report)));
}

void LateShare::Forget() { PlayerPrefsSerializer::DeleteKey(key); }

Routine LateShare::Collect() {
  for (int count = 0; count < mostQuestions; ++count) {
    // Read anew in each round, since the claim may have been forgotten or replaced during the
    // pause.
    const std::optional<Protocol::PveCompleteRequest> report = Claimed();
    if (!report) co_return;
    const auto answer = co_await Engine::Ended(Networking::Send(*report, {.IsBackgroundConnection = true, .DisableErrorAction = true}));
    if (!answer) {
      co_await Engine::Wait{pause};
      continue;
    }
    // Deleted before the popup opens, so that a scene change during the popup does not bring the
    // same share again.
    Forget();
    const Protocol::QuestsCompleteResponse::PayloadData& share = answer->Payload;
    const auto quest = Models::Quests::First<&Models::Quest::Id>(share.QuestId);
    co_await UI::Popup::CommonPopupUtility::OpenSingleButtonPopup(
        "", Engine::Localize("Messages/Room_LateShare", share.Gold, quest->UserExp), Engine::Localize("Words/OK"));
    co_return;
  }
  Forget();  // they have lost
}

}  // namespace Radez::QV::Coop
