#pragma once
#include <string>

namespace Radez::QV::Models {

// What the server knows of the device that the account plays on.
struct UserDevice {
  static std::string& AdvertisingId();  // empty until the platform tells it, and when the player does not want it used
  static std::string& PushToken();
  static const std::string& DeviceName();
  static const std::string& OperatingSystem();

  // Behind the player's back: he sees neither that it happens nor that it fails.
  static void Send();
};

}  // namespace Radez::QV::Models
