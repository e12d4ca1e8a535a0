#pragma once
#include <map>

#include "engine/core/Scenes.h"
#include "engine/data/Files.h"
#include "engine/data/content/Bundle.h"
#include "engine/data/content/BundleManifest.h"

namespace Radez::QV::Viewer {

// The bundles that the packer has made, straight from its folder.
class Shelf {
public:
  explicit Shelf(const Engine::Path& packed);

  // A pattern has * and ? and may leave out the beginning of the name. "bundle#part" finds what lies inside of one. Raises an error
  // when nothing matches.
  std::vector<std::string> Matching(const std::string& pattern);
  // With all that it needs. It stays open.
  const Engine::BundlePtr& Open(const std::string& name);
  Engine::Ref<Engine::Object> Load(const std::string& name);
  Engine::Scene LoadScene(const std::string& name);

private:
  Engine::Path folder;
  Engine::Ref<Engine::BundleManifest> manifest;
  std::map<std::string, Engine::BundlePtr> open;
  std::vector<std::shared_ptr<Engine::AssetSet>> loaded;
};

// Steps frames until it is done.
template <class T>
T Await(const Engine::Operation<T>& operation) {
  while (!operation.IsDone()) Engine::FrameLoop::Step(Engine::Seconds(1.0f / 60));
  return operation.Result();
}

}  // namespace Radez::QV::Viewer
