/*
 * Builds file names for sounds and movies: an ending is added where it is lacking, and a folder
 * may go in front. These are pure string functions; none looks whether a file exists.
 */
#include "game/ui/media/SoundNames.h"

namespace Radez::QV::Media::Internal {

using Names = AudioMiddlewareUtility;

std::string Names::AttachExtension(std::string_view fileName, std::string_view extension) {
  std::string name(fileName);
  // The whole ending is compared, so pass either a bare name or a complete one.
  return fileName.ends_with(extension) ? name : name.append(extension);
}

std::string Names::AttachBankExtension(std::string_view fileName, bool isAssetBundle) {
  return AttachExtension(fileName, isAssetBundle ? ".sheet.bytes" : ".sheet");
}
std::string Names::AttachStreamExtension(std::string_view fileName, bool isAssetBundle) {
  return AttachExtension(fileName, isAssetBundle ? ".strm.bytes" : ".strm");
}
std::string Names::AttachMovieExtension(std::string_view fileName, bool isAssetBundle) {
  return AttachExtension(fileName, isAssetBundle ? ".video.bytes" : ".video");
}

// Files outside bundles take the short ending: "bgm_001" gives "Sonneta/BGM/bgm_001.sheet", and so
// does "bgm_001.sheet".
std::string Names::CombineStreamingAssetsBgmFilePath(std::string_view fileName) {
  return std::string(StreamingAssetsBgmFolderPath) + AttachBankExtension(fileName, false);
}
std::string Names::CombineStreamingAssetsSeFilePath(std::string_view fileName) {
  return std::string(StreamingAssetsSeFolderPath) + AttachBankExtension(fileName, false);
}
std::string Names::CombineStreamingAssetsVoiceFilePath(std::string_view fileName) {
  return std::string(StreamingAssetsVoiceFolderPath) + AttachBankExtension(fileName, false);
}

}  // namespace Radez::QV::Media::Internal
