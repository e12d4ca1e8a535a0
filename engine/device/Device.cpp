/*
 * Gathers facts about a Linux machine on first use and keeps them in one shared state that callers
 * may write over. Whatever cannot be read gets a fallback, such as "PC", "Linux" or "en". The
 * network is looked up anew at each call.
 */
#include "engine/device/Device.h"

#include <SDL.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/sysinfo.h>

#include "engine/core/Single.h"
#include "engine/data/Files.h"

namespace Engine {
namespace {

// The value of a line like `PRETTY_NAME="Debian GNU/Linux 12"`.
std::string ValueIn(const std::string& text, const std::string& name) {
  // The line break put in front lets the first line match too. It also shifts positions by one, so
  // start is where the name itself begins in text.
  const auto start = ('\n' + text).find('\n' + name + '=');
  if (start == std::string::npos) return "";
  std::string value = text.substr(start + name.size() + 1);
  // On the last line find may give npos; min then keeps the whole rest.
  value.resize(std::min(value.find('\n'), value.size()));
  std::erase(value, '"');
  return value;
}

std::string TextOf(const Path& file) {
  try {
    return ReadText(file);
  } catch (const FileError&) { return ""; }
}

std::string SystemLanguage() {
  // "ja_JP.UTF-8"; but "C" and "POSIX" are no languages.
  for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
    if (const char* value = std::getenv(name); value && std::islower(value[0]) && std::islower(value[1])) return std::string(value, 2);
  return "en";
}

struct DeviceState {
  DeviceState() {
    struct sysinfo info {};
    // totalram counts in units of mem_unit bytes. The shift by 20 comes after the product and
    // turns bytes into MB: 8589934592 give 8192.
    if (sysinfo(&info) == 0) facts.Memory = static_cast<int>(std::uint64_t{info.totalram} * info.mem_unit >> 20);
    facts.Model = TextOf("/sys/class/dmi/id/product_name");
    while (facts.Model.ends_with('\n') || facts.Model.ends_with(' ')) facts.Model.pop_back();
    if (facts.Model.empty()) facts.Model = "PC";
    facts.System = ValueIn(TextOf("/etc/os-release"), "PRETTY_NAME");
    if (facts.System.empty()) facts.System = "Linux";
    facts.Language = SystemLanguage();
  }

  DeviceFacts facts;
  Device::Sleep sleep = Device::Sleep::BySystem;
};

}  // namespace

DeviceFacts& Device::Facts() { return Single<DeviceState>().facts; }

Operation<Device::AdvertisingId> Device::FindAdvertisingId() {
  return Operation<AdvertisingId>::Soon([] { return AdvertisingId{.Error = "not available"}; });
}

bool Device::HasNetwork() {
  ifaddrs* all = nullptr;
  if (getifaddrs(&all) != 0) return true;  // whoever asks then finds out by himself
  bool hasOne = false;
  for (const ifaddrs* each = all; each; each = each->ifa_next) {
    const bool isUp = (each->ifa_flags & IFF_UP) && (each->ifa_flags & IFF_RUNNING) && !(each->ifa_flags & IFF_LOOPBACK);
    // The list has an entry for each address of an interface, and ifa_addr may be null.
    hasOne |= isUp && each->ifa_addr && (each->ifa_addr->sa_family == AF_INET || each->ifa_addr->sa_family == AF_INET6);
  }
  freeifaddrs(all);
  return hasOne;
}

void Device::SetScreenSleep(Sleep sleep) {
  Single<DeviceState>().sleep = sleep;
  // Before SDL's video runs, the wish is only kept for ScreenSleep.
  if (!SDL_WasInit(SDL_INIT_VIDEO)) return;
  if (sleep == Sleep::Never)
    SDL_DisableScreenSaver();
  else
    SDL_EnableScreenSaver();
}

Device::Sleep Device::ScreenSleep() { return Single<DeviceState>().sleep; }

}  // namespace Engine
