/*
 * Loads the player's options from the stored settings and writes them back when they change. The
 * constructor first fills each property with its stored value or a default, and only then
 * subscribes the writers. Values that were corrected on reading are thereby stored corrected.
 */
#include "game/data/account/UserOptionParameter.h"

#include "engine/core/Single.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/foundation/PrefsKeys.h"

namespace Radez::QV::UI {
namespace {

using Serialization::PlayerPrefsSerializer;
namespace PrefsKeys = Serialization::PrefsKeys;

ReactiveProperty<float> Volume(std::string_view key) {
  // Nothing stored means full volume. A stored 1.7 is read as 1, a stored -0.2 as 0.
  return ReactiveProperty<float>(std::clamp(PlayerPrefsSerializer::GetFloatOrDefault(key, 1), 0.0f, 1.0f));
}
ReactiveProperty<bool> Switch(std::string_view key) { return ReactiveProperty<bool>(PlayerPrefsSerializer::GetBoolOrDefault(key, true)); }

// The subscriptions hold on to these views, which is fine for literals but would not be for
// temporary strings. A renamed key loses the volume stored under the old one.
constexpr std::string_view bgmKey = "Option.Sound.BGM", seKey = "Option.Sound.SE", cvKey = "Option.Sound.CV";

GraphicQuality StoredQuality() {
  // The -1 stands for nothing stored. Like a number that no longer names a quality, it falls
  // outside Low to High and gives way to the default.
  const auto stored = static_cast<GraphicQuality>(PlayerPrefsSerializer::GetIntOrDefault(PrefsKeys::GraphicQuality, -1));
  return stored >= GraphicQuality::Low && stored <= GraphicQuality::High ? stored : GraphicsQuality::GetDefaultQuality();
}

}  // namespace

UserOptionParameter& UserOptionParameter::Instance() { return Engine::Single<UserOptionParameter>(); }

UserOptionParameter::UserOptionParameter()
    : BgmVolume(Volume(bgmKey)),
      SeVolume(Volume(seKey)),
      CvVolume(Volume(cvKey)),
      GraphicQualityType(StoredQuality()),
      StaminaRecoveryPush(Switch(PrefsKeys::StaminaReminder)),
      ZadezedeSpawnedPush(Switch(PrefsKeys::ZadezedeReminder)),
      TownPlacementCompletePush(Switch(PrefsKeys::PlacementReminder)) {
  // Each is written at once, so that who reads the settings finds them all after the first start.
  for (const auto& [volume, key] : {std::pair(&BgmVolume, bgmKey), {&SeVolume, seKey}, {&CvVolume, cvKey}})
    volume->Subscribe([key](float value) { PlayerPrefsSerializer::SetFloat(key, value); });
  // Kept as a plain number, which StoredQuality checks at the next start. Renumbering the
  // qualities would change what players have stored.
  GraphicQualityType.Subscribe(
      [](GraphicQuality value) { PlayerPrefsSerializer::SetInt(PrefsKeys::GraphicQuality, static_cast<std::int32_t>(value)); });
  for (const auto& [isOn, key] : {std::pair(&StaminaRecoveryPush, PrefsKeys::StaminaReminder),
                                  {&ZadezedeSpawnedPush, PrefsKeys::ZadezedeReminder},
                                  {&TownPlacementCompletePush, PrefsKeys::PlacementReminder}})
    isOn->Subscribe([key](bool value) { PlayerPrefsSerializer::SetBool(key, value); });
}

}  // namespace Radez::QV::UI
