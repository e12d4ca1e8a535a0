#pragma once
#include "engine/data/Files.h"
#include "engine/net/Http.h"

namespace Radez::QV::Server {

// Hands out the files of the content build: asset bundles, pictures of the web, notices.
class ContentHost {
public:
  explicit ContentHost(Engine::Path folder) : folder(std::move(folder)) {}
  // The path as it stands in the address, without its query. A path that leaves the folder is not found. A file with writing has a twin for
  // each further language: "banner.png.ja".
  Engine::HttpResponse Answer(std::string_view path, std::string_view language = "en") const;
  // The same as a file, where that is all of the answer.
  std::optional<Engine::Path> FileOf(std::string_view path, std::string_view language) const;
  // Names the content that is current: clients fetch the manifest of that key.
  std::string AssetBundleKey() const;
  const Engine::Path& Folder() const { return folder; }

private:
  std::optional<Engine::Path> Find(const std::string& name, std::string_view language) const;

  Engine::Path folder;
};

}  // namespace Radez::QV::Server
