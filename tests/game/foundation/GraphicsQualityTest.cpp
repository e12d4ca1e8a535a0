/*
 * Checks that the default quality follows from the device's graphics name, whether in capitals or
 * not, and that an empty name gets Middle.
 */
#include "game/foundation/rendering/GraphicsQuality.h"

#include <gtest/gtest.h>

#include "engine/core/Single.h"
#include "engine/device/Device.h"

namespace Radez::QV {
namespace {

TEST(GraphicsQuality, IsLowOnWeakDevicesUntilThePlayerChooses) {
  const std::pair<const char*, GraphicQuality> devices[] = {
      {"Adreno (TM) 530", GraphicQuality::Middle}, {"ADRENO 540", GraphicQuality::Middle},      {"Adreno (TM) 506", GraphicQuality::Low},
      {"Mali-T880", GraphicQuality::Middle},       {"Mali-T760", GraphicQuality::Low},          {"Mali-G71", GraphicQuality::Middle},
      {"PowerVR GT7600", GraphicQuality::Middle},  {"llvmpipe (LLVM)", GraphicQuality::Middle}, {"", GraphicQuality::Middle},
  };
  for (const auto& [name, quality] : devices) {
    // The reset comes before the new name is set, so that neither a quality nor a device fact from
    // the round before can decide this one.
    Engine::ResetSingles();
    Engine::Device::Facts().Graphics = name;
    EXPECT_EQ(GraphicsQuality::GetDefaultQuality(), quality) << name;
  }
}

}  // namespace
}  // namespace Radez::QV
