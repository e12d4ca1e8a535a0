#pragma once
// What sounds, their groups and their files are called.
#include <string>
#include <string_view>

namespace Radez::QV::Media {

// Cues of the battle. Every hero's voice sheet has one of each voice, by its number.
namespace CueNames::Battle {
inline constexpr std::string_view MemberChange = "SE_028";  // a sound of the sheet `Battle`
inline constexpr std::string_view DamageCv = "005";
inline constexpr std::string_view DownCv = "006";
inline constexpr std::string_view DownEndCv = "007";
inline constexpr std::string_view AllDeadCv = "008";  // in place of DownCv, when nobody of the party stands
inline constexpr std::string_view ReviveCv = "009";
inline constexpr std::string_view MemberChangeInCv = "010";
inline constexpr std::string_view BattleStartCv = "015";
inline constexpr std::string_view BattleFinishCv = "016";
}  // namespace CueNames::Battle

namespace SoundCategory {
inline constexpr std::string_view BGM = "BGM";
inline constexpr std::string_view SE = "SE";
inline constexpr std::string_view CV = "CV";              // voices
inline constexpr std::string_view Pausable = "Pausable";  // besides one of the others
}  // namespace SoundCategory

namespace Internal {

struct AudioMiddlewareUtility {
  static constexpr std::string_view BgmAssetBundleFolderPath = "sound/bgm/";
  static constexpr std::string_view SeAssetBundleFolderPath = "sound/se/";
  static constexpr std::string_view VoiceAssetBundleFolderPath = "sound/voice/";
  static constexpr std::string_view MovieAssetBundleFolderPath = "movie/";
  static constexpr std::string_view StreamingAssetsBgmFolderPath = "Sonneta/BGM/";
  static constexpr std::string_view StreamingAssetsSeFolderPath = "Sonneta/SE/";
  static constexpr std::string_view StreamingAssetsVoiceFolderPath = "Sonneta/VOICE/";
  static constexpr std::string_view StreamingAssetsMovieFolderPath = "Sonneta/MOVIE/";
  // By the numbers that the game's data has for them.
  static constexpr std::string_view BgmCueSheet = "bgm_{0:D3}";
  static constexpr std::string_view SeCueSheet = "se_{0:D3}";
  static constexpr std::string_view VoiceCueSheet = "voice_{0:D2}_{1:D4}";

  // A name that ends so already stays as it is. In asset bundles ".bytes" follows.
  static std::string AttachExtension(std::string_view fileName, std::string_view extension);
  static std::string AttachBankExtension(std::string_view fileName, bool isAssetBundle);
  static std::string AttachStreamExtension(std::string_view fileName, bool isAssetBundle);
  static std::string AttachMovieExtension(std::string_view fileName, bool isAssetBundle);

  static std::string CombineStreamingAssetsBgmFilePath(std::string_view fileName);
  static std::string CombineStreamingAssetsSeFilePath(std::string_view fileName);
  static std::string CombineStreamingAssetsVoiceFilePath(std::string_view fileName);
};

}  // namespace Internal

}  // namespace Radez::QV::Media
