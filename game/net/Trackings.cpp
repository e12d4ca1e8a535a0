#include "game/net/Trackings.h"

#include "engine/core/Single.h"
#include "engine/device/App.h"
#include "engine/device/Device.h"
#include "engine/device/OutsideServices.h"
#include "game/app/boot/AppInfo.h"
#include "game/data/account/UserDevice.h"
#include "game/data/account/Users.h"

namespace Radez::QV::Networking {
namespace {

using Engine::Analytics;
using Engine::Attribution;
using Engine::CrashReports;

constexpr std::uint32_t lastQuestOfTheFirstIsland = 110110313;

}  // namespace

Trackings::Keys& Trackings::ServiceKeys() { return Engine::Single<Keys>(); }

void Trackings::Setup() {
  Analytics::SetUserProperty("environment", AppInfo::IsProduction() ? "Production" : "Staging");
  if (const auto user = Models::Users::My()) SetUser(user->AccountId);

  CrashReports::Start(ServiceKeys().CrashReports);
  CrashReports::SetExtra("Idfa", Models::UserDevice::AdvertisingId());
  Engine::App::Paused().Subscribe([](bool isPaused) { CrashReports::TellPaused(isPaused); });

  Attribution::Start(ServiceKeys().Attribution, Engine::Device::Facts().AppId);
}

void Trackings::SetUser(std::uint64_t accountId) {
  const std::string id = std::to_string(accountId);
  Analytics::SetUser(id);
  Attribution::SetUser(id);
  CrashReports::SetUser(id);
}

void Trackings::SetScene(const std::string& screenName, const std::string& screenClass) {
  CrashReports::LeaveBreadcrumb(screenName);
  Analytics::SetScreen(screenName, screenClass);
}

void Trackings::SetUninstallToken(const std::string& pushToken) { Attribution::SetUninstallToken(pushToken); }

void Trackings::LogLogin() {
  Attribution::Log("af_login");
  Analytics::LogLogin();
}

void Trackings::LogTutorialComplete() {
  Attribution::Log("af_tutorial_completion", {{"af_success", "true"}});
  Analytics::LogTutorialComplete();
}

void Trackings::LogMultiPlay(const std::string& roomNumber) {
  Attribution::Log("join_group", {{"group_id", roomNumber}});
  Analytics::LogJoinGroup(roomNumber);
}

void Trackings::LogQuestClear(std::uint32_t questId) {
  if (questId != lastQuestOfTheFirstIsland) return;
  Attribution::Log("first_island_clear");
  LogCustomEvent("first_island_clear");
}

void Trackings::LogTutorialEvent(const std::string& name) {
  if (!Models::Users::IsTutorialCompleted()) LogCustomEvent(name);
}

void Trackings::LogCustomEvent(const std::string& name) { Analytics::Log(name); }

}  // namespace Radez::QV::Networking
