// What the game waits for when its content changes: the list of all bundles, and opening one.
#include <benchmark/benchmark.h>

#include "engine/data/content/Bundle.h"
#include "engine/data/content/BundleManifest.h"

namespace Engine {
namespace {

Path Written(const char* name, std::span<const std::byte> content) {
  const Path file = std::filesystem::temp_directory_path() / name;
  WriteFile(file, content);
  return file;
}

void OpenAndLoad(benchmark::State& state, const Path& file, Hash128 hash) {
  for (auto _ : state) {
    const Operation<BundlePtr> opening = Bundles::Open(file, hash);
    FrameLoop::Step();
    const Operation<Bundle::Loaded> loading = opening.Result()->LoadAll();
    FrameLoop::Step();
    benchmark::DoNotOptimize(loading.Result().Objects[0]);
  }
  DeleteIfThere(file);
}

void ManifestOf20000Bundles(benchmark::State& state) {
  std::vector<BundleManifest::Entry> entries;
  for (int i = 0; i < 20000; ++i)
    entries.push_back({"artassets/models/characters/quelms/ch_" + std::to_string(100000 + i) + ".quelm",
                       Hash128::Of(AsBytes(std::to_string(i))),
                       {"artassets/models/characters/quelms/ch_100000.quelm"}});
  entries[0].Dependencies.clear();
  const Bytes manifest = BundleManifest::Write(entries);
  OpenAndLoad(state, Written("manifest.bench", manifest), Hash128::Of(manifest));
}
BENCHMARK(ManifestOf20000Bundles)->Unit(benchmark::kMillisecond);

void BundleOfOneMegabyte(benchmark::State& state) {
  const Bytes bundle = WriteBundle({.assets = {{"sounds/a.sheet.bytes", Bytes(1 << 20)}}});
  OpenAndLoad(state, Written("bundle.bench", bundle), Hash128::Of(bundle));
}
BENCHMARK(BundleOfOneMegabyte)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Engine
