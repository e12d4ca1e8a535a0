/*
 * Gathers what is known of the device and reports it to the server.
 */
#include "game/data/account/UserDevice.h"

#include "engine/core/Single.h"
#include "engine/device/Device.h"
#include "game/net/ApiRequest.h"
#include "protocol/api/Account.h"

namespace Radez::QV::Models {
namespace {

// One shared record in memory; both texts are empty until somebody writes through the references
// that the accessors return.
struct DeviceRecord {
  std::string advertisingId, pushToken;
};

}  // namespace

std::string& UserDevice::AdvertisingId() { return Engine::Single<DeviceRecord>().advertisingId; }
std::string& UserDevice::PushToken() { return Engine::Single<DeviceRecord>().pushToken; }
const std::string& UserDevice::DeviceName() { return Engine::Device::Facts().Model; }
const std::string& UserDevice::OperatingSystem() { return Engine::Device::Facts().System; }

void UserDevice::Send() {
  const Protocol::DevicesUpdateRequest request{
      .Aid = AdvertisingId(), .Pid = PushToken(), .Name = DeviceName(), .Version = OperatingSystem()};
  // Runs in the background with errors ignored: a failed report is not repeated here, so the
  // server learns the values only from a later call.
  Networking::Send(request, {.IsBackgroundConnection = true, .DisableErrorAction = true}).Subscribe([] {}, Engine::IgnoreErrors);
}

}  // namespace Radez::QV::Models
