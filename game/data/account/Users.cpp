#include "game/data/account/Users.h"

#include "game/app/boot/AppInfo.h"
#include "game/app/links/NotificationManager.h"
#include "game/data/account/UserDevice.h"
#include "game/data/quests/Quests.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/foundation/events/App.h"
#include "game/net/Keychain.h"
#include "game/net/Trackings.h"
#include "protocol/api/Account.h"

namespace Radez::QV::Models {

REGISTER_TABLE(User)
REGISTER_TABLE(UserProfile)
REGISTER_TABLE(UserTransfer)

void User::AfterClear() { Events::UsersReloaded::Get().PublishGlobal(); }
void UserProfile::AfterClear() { Events::UserProfilesReloaded::Get().PublishGlobal(); }

bool Users::IsTutorialCompleted() {
  if (!IsLogin()) return false;
  const RowPtr<UserQuest> open = UserQuests::All().First([](const UserQuest& progress) {
    const RowPtr<Quest> quest = progress.Quest();
    return quest && quest->IsTutorial() && !progress.IsMatchStatus(UserQuests::Status::Cleared) &&
           !progress.IsMatchStatus(UserQuests::Status::Completed);
  });
  return !open;
}

namespace {

using Serialization::PlayerPrefsSerializer;

// All that was remembered for the account that the device had.
void ForgetSettings() {
  Notification::NotificationManager::CancelAllLocalNotification();
  PlayerPrefsSerializer::DeleteAll();
}

// After the settings have lost the tables' versions, nothing in memory may claim to have them.
void ForgetTables() {
  SyncableVersions::ReadAgain();
  Reloader::ReloadAll();
}

}  // namespace

void Users::Create(const Protocol::UsersCreateResponse& response) {
  Security::Keychain::SetUserKey(response.Payload.Key);
  Networking::Trackings::SetUser(My()->AccountId);
  UserDevice::Send();
}

void Users::Transfer(const Protocol::UsersCreateResponse& response) {
  Security::Keychain::SetUserKey(response.Payload.Key);
  ForgetSettings();
  ForgetTables();
  Networking::Trackings::SetUser(My()->AccountId);
}

void Users::ClearLocalCacheFiles() {
  PlayerPrefsSerializer::DeleteKey(SyncableVersions::MasterKey);
  PlayerPrefsSerializer::DeleteKey(SyncableVersions::UserKey);
  ForgetTables();
  AppInfo::PrepareDirectories();
}

void Users::Truncate() {
  Engine::DeleteTree(AppInfo::PersistentSyncableCachePath());
  Engine::DeleteTree(AppInfo::PersistentAssetBundleCachePath());
  ForgetSettings();
  ForgetTables();
  AppInfo::PrepareDirectories();
}

}  // namespace Radez::QV::Models
