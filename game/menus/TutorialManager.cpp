/*
 * Keeps a new player's progress, and the name and first draw his account will be made of, in the
 * stored settings. Initialize checks what is stored and subscribes to the event that clears it
 * when the tutorial is completed. The questions about finished steps combine what Users knows, the
 * progress in memory and the stored keys. Where Users says that the tutorial is completed, that
 * outweighs any stored progress.
 */
#include "game/menus/TutorialManager.h"

#include "engine/core/Single.h"
#include "game/app/boot/BootLoader.h"
#include "game/data/account/Users.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/foundation/PrefsKeys.h"
#include "game/foundation/events/App.h"
#include "game/net/ApiRequest.h"
#include "protocol/api/Account.h"

namespace Radez::QV::Tutorial {
namespace {

using Models::Users;
using Serialization::PlayerPrefsSerializer;
namespace PrefsKeys = Serialization::PrefsKeys;

constexpr std::string_view progressKey = "Tutorial.Progress";
constexpr std::string_view pushTokenKey = "Tutorial.PushToken";  // present once the player was asked about notifications

bool IsStored(std::string_view key) { return !PlayerPrefsSerializer::GetString(key).empty(); }

const Booting::BootLoader::TutorialPreparation tutorialPreparation([] { TutorialManager::Instance().Initialize(); });

}  // namespace

// The stored number is the enumerator's own value: 2 comes back as Gacha. A new enumerator in the
// middle would therefore move players who are already on their way.
TutorialProgress::TutorialProgress()
    : nowProgress(Users::IsTutorialCompleted() ? ProgressType::Completed
                                               : static_cast<ProgressType>(PlayerPrefsSerializer::GetInt(progressKey))) {}

// Completed is not written but deletes the key, since the constructor asks Users before it looks
// at the settings.
void TutorialProgress::Refresh(ProgressType value) {
  nowProgress = Users::IsTutorialCompleted() ? ProgressType::Completed : value;
  if (nowProgress == ProgressType::Completed)
    PlayerPrefsSerializer::DeleteKey(progressKey);
  else
    PlayerPrefsSerializer::SetInt(progressKey, static_cast<std::int32_t>(value));
}

TutorialManager& TutorialManager::Instance() { return Engine::Single<TutorialManager>(); }

void TutorialManager::Initialize() {
  if (Users::IsTutorialCompleted()) return;
  ValidateProgress();  // again for who gives up his account
  // Stands after the validation, so a second call checks the progress again but adds no second
  // subscription.
  if (std::exchange(isInitialized, true)) return;
  Postman::GlobalBroker().Receive<Events::CompletedTutorialEvent>().Subscribe([] {
    for (const std::string_view key : {progressKey, PrefsKeys::TutorialUserName, pushTokenKey, PrefsKeys::TutorialGachaToken})
      PlayerPrefsSerializer::DeleteKey(key);
  });
}

// Who has lost a part of what the account is made of goes through the talk again.
void TutorialManager::ValidateProgress() {
  // Relies on the order of the enumerators. Before Gacha nothing needs to be stored yet; from
  // there on one missing key is enough, so Quest without a draw token falls from 3 to 1.
  if (progress.NowProgress() < ProgressType::Gacha) return;
  if (!IsStored(PrefsKeys::TutorialUserName) || !IsStored(pushTokenKey) || !IsStored(PrefsKeys::TutorialGachaToken))
    progress.Refresh(ProgressType::Title);
}

void TutorialManager::ChangeProgress(ProgressType value) {
  if (!Users::IsTutorialCompleted()) progress.Refresh(value);
}

void TutorialManager::RegisterUserName(std::string_view name) {
  PlayerPrefsSerializer::SetString(PrefsKeys::TutorialUserName, name);
  // Only the presence of this text counts: IsStored asks whether it is empty, not what it says.
  PlayerPrefsSerializer::SetString(pushTokenKey, "asked");
}

bool TutorialManager::CanOpenTitleScene() const { return Users::IsTutorialCompleted() || IsFinishedOpening(); }
bool TutorialManager::IsFinishedOpening() const { return Users::HasAccount() || progress.NowProgress() != ProgressType::Openeing; }
// The stored keys count too, so that a restart between RegisterUserName and the next change of
// progress does not ask for the name again.
bool TutorialManager::IsFinishedUserNameRegister() const {
  return Users::IsLogin() || progress.NowProgress() > ProgressType::Title ||
         (IsStored(PrefsKeys::TutorialUserName) && IsStored(pushTokenKey));
}
bool TutorialManager::IsFinishedGacha() const {
  return Users::IsLogin() || progress.NowProgress() > ProgressType::Gacha || PlayerPrefsSerializer::HasKey(PrefsKeys::TutorialGachaToken);
}

Observable<Unit> TutorialManager::CreateUser() const {
  // Defer reads the settings at each subscription, so a name registered after this call but before
  // subscribing is still sent.
  return Engine::Defer([] {
    return Networking::Send(Protocol::UsersCreateRequest{.Name = PlayerPrefsSerializer::GetString(PrefsKeys::TutorialUserName),
                                                         .GachaToken = PlayerPrefsSerializer::GetString(PrefsKeys::TutorialGachaToken)})
        .Do([](const Protocol::UsersCreateResponse& response) {
          // Other codes create no user but still pass on a value, so that value alone does not
          // tell the subscriber that there is an account.
          if (response.HttpResponseCode == 200) Users::Create(response);
        })
        .AsUnit();
  });
}

}  // namespace Radez::QV::Tutorial
