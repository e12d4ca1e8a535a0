#pragma once
#include "engine/ui/Canvas.h"

namespace Radez::QV {

// The storeys of the interface, from back to front.
struct SortingLayers {
  static constexpr std::string_view Background = "Background";
  static constexpr std::string_view DefaultBackground = "Default Background";
  static constexpr std::string_view Default = "Default";
  static constexpr std::string_view DefaultForeground = "Default Foreground";
  static constexpr std::string_view Scene = "Scene";
  static constexpr std::string_view SceneForeground = "Scene Foreground";
  static constexpr std::string_view Global = "Global";
  static constexpr std::string_view Popup = "Popup";
  static constexpr std::string_view PopupForeground = "Popup Foreground";
  static constexpr std::string_view Fade = "Fade";
  static constexpr std::string_view Foreground = "Foreground";

  // The one in front has the higher value. An unknown name counts as the default one: 0.
  static int NameToValue(std::string_view name) { return Engine::SortingLayers::ValueOf(name); }
};

}  // namespace Radez::QV
