#pragma once
#include "engine/data/Files.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Networking {

// Files of the content server. Whoever asks for one that is on its way shares that transfer.
struct AssetBundleWebRequest {
  static constexpr int Timeout = 30;  // seconds

  static std::string CdnHost();
  // Raises a FormatError for a name that leads elsewhere.
  static std::string Url(std::string_view assetBundleKey, std::string_view assetBundleLabel);
  // Into that file; a transfer that is shared goes where its first caller wanted it.
  static Observable<Engine::Path> GetAsync(const std::string& assetBundleKey, const std::string& assetBundleLabel,
                                           const Engine::Path& path);
};

}  // namespace Radez::QV::Networking
