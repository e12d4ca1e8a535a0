#include "game/app/bundles/AssetBundleWebRequest.h"

#include "engine/core/Single.h"
#include "engine/data/Text.h"
#include "game/net/Hosts.h"
#include "game/net/ObservableWebRequest.h"

namespace Radez::QV::Networking {
namespace {

struct Requestings {
  std::map<std::string, Observable<Engine::Path>> byLabel;
};

std::string Escaped(std::string_view name) {
  if (name.empty() || name.starts_with('/') || name.ends_with('/') || name.find("//") != std::string_view::npos)
    throw Engine::FormatError(std::string(name), "this is no name of an asset bundle");
  Engine::CheckName(name);
  std::string all;
  for (std::size_t start = 0, end; start <= name.size(); start = end + 1) {
    end = std::min(name.find('/', start), name.size());
    all += (start > 0 ? "/" : "") + Engine::PercentEncode(name.substr(start, end - start));
  }
  return all;
}

}  // namespace

std::string AssetBundleWebRequest::CdnHost() { return Hosts::Get().Content + "/assetbundles"; }

std::string AssetBundleWebRequest::Url(std::string_view assetBundleKey, std::string_view assetBundleLabel) {
  return CdnHost() + '/' + Escaped(assetBundleKey) + '/' + Escaped(assetBundleLabel);
}

Observable<Engine::Path> AssetBundleWebRequest::GetAsync(const std::string& assetBundleKey, const std::string& assetBundleLabel,
                                                         const Engine::Path& path) {
  auto& requestings = Engine::Single<Requestings>().byLabel;
  if (const auto running = requestings.find(assetBundleLabel); running != requestings.end()) return running->second;
  const auto forget = [assetBundleLabel] { Engine::Single<Requestings>().byLabel.erase(assetBundleLabel); };
  return requestings[assetBundleLabel] =
             ObservableWebRequest::GetFile(Url(assetBundleKey, assetBundleLabel), path, Timeout).Do(forget).Finally(forget).Share();
}

}  // namespace Radez::QV::Networking
