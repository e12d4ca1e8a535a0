#pragma once
#include "engine/data/Files.h"
#include "engine/net/Http.h"

namespace Radez::QV::Server {

// Hands out the files of the content build: asset bundles, pictures of the web, notices.
class ContentHost {
public:
  // A file with writing has a twin for each further language: "banner.png.ja".
  explicit ContentHost(Engine::Path folder, std::string language = "en") : folder(std::move(folder)), language(std::move(language)) {}
  // The path as it stands in the address, without its query. A path that leaves the folder is not found.
  Engine::HttpResponse Answer(std::string_view path) const;
  // The same as a file, where that is all of the answer.
  std::optional<Engine::Path> FileOf(std::string_view path) const;
  // Names the content that is current: clients fetch the manifest of that key.
  std::string AssetBundleKey() const;
  const Engine::Path& Folder() const { return folder; }

private:
  std::optional<Engine::Path> Find(const std::string& name) const;

  Engine::Path folder;
  std::string language;
};

}  // namespace Radez::QV::Server
