#pragma once
// The keys of PlayerPrefsSerializer that more than one file asks for. Devices hold them: they keep their texts.
#include <string_view>

namespace Radez::QV::Serialization::PrefsKeys {

inline constexpr std::string_view AssetBundleKey = "AssetBundle.Key";  // which bundles the cache holds
inline constexpr std::string_view GraphicQuality = "Option.Graphic.Quality";
inline constexpr std::string_view StaminaReminder = "Option.Push.Stamina";
inline constexpr std::string_view ZadezedeReminder = "Option.Push.ZadezedeSpawned";
inline constexpr std::string_view PlacementReminder = "Option.Push.TownPlacementComplete";
inline constexpr std::string_view TutorialUserName = "Tutorial.UserName";           // until the account is made
inline constexpr std::string_view TutorialGachaToken = "Tutorial.GachaToken";       // the first draw, likewise
inline constexpr std::string_view PresentGuidance = "InstantTalkTutorial.Present";  // false once the first jewels were explained
inline constexpr std::string_view LastPageAccessTime = "Announce.LastPageAccessTime";
inline constexpr std::string_view NextShowAnnounceTime = "Announce.NextShowAnnounceTime";

}  // namespace Radez::QV::Serialization::PrefsKeys
