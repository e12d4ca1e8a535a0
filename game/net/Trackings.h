#pragma once
#include <cstdint>
#include <string>

namespace Radez::QV::Networking {

// What the game tells the services that count players, advertisements and crashes. Nobody else talks to them.
struct Trackings {
  // Settings of the build; a service without a key is off.
  struct Keys {
    std::string CrashReports, Attribution;
  };
  static Keys& ServiceKeys();

  static void Setup();  // once, at the end of the boot
  static void SetUser(std::uint64_t accountId);
  static void SetScene(const std::string& screenName, const std::string& screenClass);
  static void SetUninstallToken(const std::string& pushToken);

  static void LogLogin();
  static void LogTutorialComplete();
  static void LogMultiPlay(const std::string& roomNumber);
  static void LogQuestClear(std::uint32_t questId);       // counts one quest only: the end of the first island
  static void LogTutorialEvent(const std::string& name);  // until the tutorial is completed
  static void LogCustomEvent(const std::string& name);
};

}  // namespace Radez::QV::Networking
