#pragma once
#include <map>
#include <string>

#include "engine/data/content/Bundle.h"
#include "engine/data/content/BundleManifest.h"
#include "engine/net/Http.h"
#include "tests/support/Trace.h"

namespace Radez::QV::AssetManagements {

// The content server: bundles of text files that say what they are called, by their keys. Answers in place of the net.
class ContentHost {
public:
  using Dependencies = std::vector<std::string>;

  ContentHost() {
    Engine::Http::SetTransport([this](const Engine::HttpRequest& request) { return Answer(request); });
  }

  // Replaces a bundle in the build that comes next.
  void Put(const std::string& name, const std::string& text, Dependencies dependencies = {}) {
    Put(name, {.assets = {{name, {Engine::AsBytes(text).begin(), Engine::AsBytes(text).end()}}}}, std::move(dependencies));
  }
  void Put(const std::string& name, const Engine::BundleFile& bundle, Dependencies dependencies = {}) {
    bundles[name] = {Engine::WriteBundle(bundle), std::move(dependencies)};
  }
  void Publish(const std::string& key) {
    std::vector<Engine::BundleManifest::Entry> entries;
    for (const auto& [name, bundle] : bundles) {
      files[key + '/' + name] = bundle.first;
      entries.push_back({name, Engine::Hash128::Of(bundle.first), bundle.second});
    }
    files[key + "/assetbundles"] = Engine::BundleManifest::Write(entries);
  }

  std::string TakeRequests() { return requests.Take(); }

  std::map<std::string, Engine::Bytes> files;  // "key/name"
  std::string error;                           // of every exchange, when there is one
  std::string slow;                            // the answer for this file never comes

private:
  Observable<Engine::HttpResponse> Answer(const Engine::HttpRequest& request) {
    const std::string name = request.Url.substr(request.Url.find("/assetbundles/") + 14);
    requests.Add(name);
    if (name == slow) return Engine::Never<Engine::HttpResponse>();
    if (!error.empty()) return Engine::Return(Engine::HttpResponse{.Error = error});
    const auto file = files.find(name);
    return Engine::Return(file == files.end() ? Engine::HttpResponse{.Status = 404}
                                              : Engine::HttpResponse{.Status = 200, .Body = file->second});
  }

  std::map<std::string, std::pair<Engine::Bytes, Dependencies>> bundles;
  Trace requests;
};

}  // namespace Radez::QV::AssetManagements
