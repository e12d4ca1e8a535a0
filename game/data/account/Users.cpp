#include "game/data/account/Users.h"

#include "engine/data/Preferences.h"
#include "game/app/boot/AppInfo.h"
#include "game/app/links/NotificationManager.h"
#include "game/data/account/UserDevice.h"
#include "game/data/quests/Quests.h"
#include "game/data/quests/UserQuests.h"
#include "game/data/town/ResourceBuffer.h"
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
  UserData::ResourceBuffer::Instance().Clear();
  PlayerPrefsSerializer::DeleteAll();
  Engine::Preferences::Flush();
}

// After the settings have lost the tables' versions, nothing in memory may claim to have them.
void ForgetTables() {
  SyncableVersions::ReadAgain();
  Reloader::ReloadAll();
}

}  // namespace

void Users::Create(const Protocol::UsersCreateResponse& response) {
  Security::Keychain::SetUserKey(response.Payload.Key, My()->AccountId);
  Networking::Trackings::SetUser(My()->AccountId);
  UserDevice::Send();
}

void Users::Transfer(const Protocol::UsersCreateResponse& response) {
  Security::Keychain::SetUserKey(response.Payload.Key, My()->AccountId);
  ForgetSettings();
  ForgetTables();
  Networking::Trackings::SetUser(My()->AccountId);
}

bool Users::HasAccount() { return IsLogin() || (Security::Keychain::HasUserKey() && Security::Keychain::AccountId()); }

void Users::RepairLocalData() {
  Reloader::ForgetDamaged();
  // The player's tables serve only together with his account. Without its key an account is none; and after a transfer that was cut short,
  // the tables are still those of the old one.
  if (IsLogin() && Security::Keychain::HasUserKey() && Security::Keychain::AccountId().value_or(My()->AccountId) == My()->AccountId) return;
  for (const Protocol::TableInfo& table : Protocol::AllTables())
    if (table.Set == Protocol::DataSet::Player) Engine::DeleteIfThere(SyncableFile(table.ShortName));
  PlayerPrefsSerializer::DeleteKey(SyncableVersions::UserKey);
  ForgetTables();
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
