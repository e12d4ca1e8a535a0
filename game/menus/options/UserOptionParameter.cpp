/*
 * Loads the player's options from the preferences when the single UserOptionParameter is made, and
 * writes every later change back through subscriptions. The initialisers of the constructor read a
 * stored value or its default, and the body then ties each property to its key. The owner at the
 * top fills two hooks of Neighbours, through which the resolution follows the graphic quality and
 * a volume is found by the name of its category.
 */
#include "game/menus/options/UserOptionParameter.h"

#include "engine/core/Single.h"
#include "game/app/Neighbours.h"
#include "game/foundation/PlayerPrefsSerializer.h"
#include "game/foundation/rendering/ResolutionController.h"

namespace Radez::QV::UI {
namespace {

using Serialization::PlayerPrefsSerializer;

// With nothing stored yet a volume is 1 and a switch is on.
ReactiveProperty<float> Volume(std::string_view key) { return ReactiveProperty<float>(PlayerPrefsSerializer::GetFloatOrDefault(key, 1)); }
ReactiveProperty<bool> Switch(std::string_view key) { return ReactiveProperty<bool>(PlayerPrefsSerializer::GetBoolOrDefault(key, true)); }

// A stored setting is found again only by this text: under a renamed key the player falls back to
// the default.
constexpr std::string_view bgmKey = "Option.Sound.BGM", seKey = "Option.Sound.SE", cvKey = "Option.Sound.CV";
constexpr std::string_view qualityKey = "Option.Graphic.Quality";
constexpr std::string_view staminaKey = "Option.Push.Stamina", zadezedeKey = "Option.Push.ZadezedeSpawned",
                           placementKey = "Option.Push.TownPlacementComplete";

// What the world is drawn at; the canvases keep the screen's own resolution.
void ChangeResolution(GraphicQuality quality) {
  using Rendering::ResolutionController;
  // A stored number that matches no enumerator also ends in the default branch and gets the full
  // resolution.
  switch (quality) {
    case GraphicQuality::Low: return ResolutionController::Resize(ResolutionController::GetResolution({720, 1280}));
    case GraphicQuality::Middle: return ResolutionController::Resize(ResolutionController::GetResolution({1080, 1920}));
    default: return ResolutionController::Reset();
  }
}

const Neighbours::Owner userOptionParameterOwner([](Neighbours& all) {
  // Subscribing passes on the present value at once, so the stored quality takes effect when the
  // hook is called, and later changes follow by themselves.
  all.InitializeGraphicsSettings = [] { UserOptionParameter::Instance().GraphicQualityType.Subscribe(ChangeResolution); };
  all.VolumeOption = [](std::string_view category) -> Observable<float> {
    const UserOptionParameter& options = UserOptionParameter::Instance();
    // Every category other than these two, an unknown one included, gets CvVolume.
    return category == "BGM" ? options.BgmVolume : category == "SE" ? options.SeVolume : options.CvVolume;
  };
});

}  // namespace

UserOptionParameter& UserOptionParameter::Instance() { return Engine::Single<UserOptionParameter>(); }

UserOptionParameter::UserOptionParameter()
    : BgmVolume(Volume(bgmKey)),
      SeVolume(Volume(seKey)),
      CvVolume(Volume(cvKey)),
      GraphicQualityType(static_cast<GraphicQuality>(
          PlayerPrefsSerializer::GetIntOrDefault(qualityKey, static_cast<std::int32_t>(GraphicsQuality::GetDefaultQuality())))),
      StaminaRecoveryPush(Switch(staminaKey)),
      ZadezedeSpawnedPush(Switch(zadezedeKey)),
      TownPlacementCompletePush(Switch(placementKey)) {
  // Each is written at once, so that who reads the settings finds them all after the first start.
  for (const auto& [volume, key] : {std::pair(&BgmVolume, bgmKey), {&SeVolume, seKey}, {&CvVolume, cvKey}})
    volume->Subscribe([key](float value) { PlayerPrefsSerializer::SetFloat(key, value); });
  // Stored as its number: giving the enumerators other values would change the meaning of what
  // players have already stored.
  GraphicQualityType.Subscribe([](GraphicQuality value) { PlayerPrefsSerializer::SetInt(qualityKey, static_cast<std::int32_t>(value)); });
  // The key is captured by value because the subscription outlives the loop; the text it views is
  // a constant and lasts as long as the program.
  for (const auto& [isOn, key] :
       {std::pair(&StaminaRecoveryPush, staminaKey), {&ZadezedeSpawnedPush, zadezedeKey}, {&TownPlacementCompletePush, placementKey}})
    isOn->Subscribe([key](bool value) { PlayerPrefsSerializer::SetBool(key, value); });
}

}  // namespace Radez::QV::UI
