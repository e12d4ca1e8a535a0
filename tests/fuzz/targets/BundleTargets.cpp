// What is downloaded: bundles with the content in them, and the files of each kind that they carry. The hash is left out, since whoever
// makes a bundle makes that too.
#include "engine/animation/BoneMotion.h"
#include "engine/core/Scenes.h"
#include "engine/data/content/Bundle.h"
#include "engine/data/content/BundleManifest.h"
#include "engine/data/content/Content.h"
#include "engine/data/content/ContentNode.h"
#include "engine/data/content/PackedContent.h"
#include "engine/navigation/NavAgent.h"
#include "engine/navigation/NavMesh.h"
#include "engine/navigation/Navigation.h"
#include "engine/render/Mesh.h"
#include "engine/ui/Texture.h"
#include "tests/fuzz/targets/Target.h"
#include "tests/support/SmallJpeg.h"

namespace Radez::QV::Fuzz {
namespace {

using Engine::BundleFile;
using Engine::vec4;

// --- Doing with an asset what the game does ---

void LookUp(const Engine::BundleManifest& manifest) {
  for (const std::string& name : manifest.Names()) {
    manifest.HashOf(name);
    manifest.AllDependencies(name);
  }
}

void Sample(const Engine::MotionLibrary& library) {
  for (const Engine::BoneMotion& motion : library.Motions())
    for (const Engine::BoneTrack& track : motion.tracks)
      for (const float share : {0.0f, 0.3f, 1.0f}) track.At(motion.length * share);
}

void Decode(Engine::Texture& texture) {
  // The reader is called by hand, so the picture is decoded even if nothing draws it. A texture
  // without a source or a reader is passed over.
  const Engine::TextureSource* source = Engine::Single<Engine::DrawResources>().Texture(texture.Id());
  if (source && source->read) source->read(true);
}

void WalkOn(const Engine::BakedGround& ground) {
  // The ground is loaded before there is an agent to walk on it. The box comes only after two
  // frames, when the agent is already under way; the straight line from 0, 0 to 14, 2 meets its
  // corner at x 3.5, z 0.5.
  Engine::Navigation::Load(ground.File);
  const Ref<Engine::NavAgent> agent = Engine::NewObject("walker")->AddComponent<Engine::NavAgent>();
  agent->Warp(vec3(0));
  agent->SetDestination(vec3(14, 0, 2));
  agent->RemainingDistance();
  Engine::FrameLoop::Steps(2);
  Engine::Navigation::Block(1, {.centre = vec3(3, 0, 1), .halfSize = vec3(0.5f)});
  Engine::FrameLoop::Steps(2);
}

void UseAsset(const Ref<Engine::Object>& asset) {
  if (const auto manifest = asset.As<Engine::BundleManifest>()) LookUp(*manifest);
  if (const auto library = asset.As<Engine::MotionLibrary>()) Sample(*library);
  if (const auto ground = asset.As<Engine::BakedGround>()) WalkOn(*ground);
  if (const auto mesh = asset.As<Engine::Mesh>()) mesh->Show();
  if (const auto texture = asset.As<Engine::Texture>()) Decode(*texture);
  // The object is copied beneath a canvas, so that pieces of the interface have one to lie in, and
  // is then given two frames to run.
  if (const auto original = asset.As<SceneObject>()) {
    const Ref<SceneObject> canvas = Engine::NewObject("canvas");
    canvas->AddComponent<Engine::Canvas>();
    Engine::Instantiate(original, canvas->Transform());
    Engine::FrameLoop::Steps(2);
  }
}

// Loads all that the bundle holds, uses each asset and tells whether anything came of it. A failed
// load ends in an empty handler and leaves loaded empty, which counts as refused unless there is a
// scene. Exceptions outside the two families caught, such as std::bad_alloc, go on to the caller.
bool OpenBundle(BundleFile file) try {
  Engine::Content::Open({"content", PackedContent});
  const Engine::BundlePtr bundle = Engine::Bundles::Open(std::move(file));
  const auto loaded = std::make_shared<Engine::Bundle::Loaded>();
  const auto fail = [](const std::exception_ptr&) {};
  bundle->LoadAll().AsObservable().Subscribe([loaded](const Engine::Bundle::Loaded& all) { *loaded = all; }, fail);
  if (bundle->IsScene()) Engine::Scenes::Load(Engine::Path(bundle->ScenePaths().front()).stem()).AsObservable().Subscribe([] {}, fail);
  Engine::FrameLoop::Steps(bundle->IsScene() ? 4 : 2);
  for (const Ref<Engine::Object>& asset : loaded->Objects) UseAsset(asset);
  return !loaded->Objects.empty() || !Engine::Scenes::All().empty();
} catch (const std::runtime_error&) { return false; } catch (const std::logic_error&) {
  return false;
}

// The smallest that lie in each folder, by their kind.
std::vector<BundleFile> SmallBundles() {
  const Engine::Path root = PackedContent / "assetbundles" / Engine::ReadText(PackedContent / "assetbundles/key").substr(0, 32);
  std::map<std::pair<Engine::Path, Engine::Path>, std::pair<std::uintmax_t, Engine::Path>> smallest;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(root)) {
    if (!entry.is_regular_file() || entry.file_size() > 12'000) continue;
    const std::pair candidate(entry.file_size(), entry.path());
    auto& best = smallest.try_emplace({entry.path().parent_path(), entry.path().extension()}, candidate).first->second;
    // Pairs compare by size first and then by path, so 700 bytes win over 900, and among files of
    // one size the same one wins in whatever order the folder is read.
    best = std::min(best, candidate);
  }
  std::vector<BundleFile> files;
  for (const auto& [kind, file] : smallest) files.push_back(Engine::ReadBundle(Engine::ReadFile(file.second)));
  return files;
}

bool IsContent(const BundleFile::Asset& asset) {
  return std::ranges::none_of(Engine::AssetKind::All(), [&](const Engine::AssetKind* kind) { return asset.path.ends_with(kind->Ending); });
}

// --- Bundles: the file ---

Inputs BundlesWithContent() {
  std::vector<BundleFile> files = SmallBundles();
  // The first asset alone decides for the whole bundle, so each bundle here must hold at least
  // one.
  std::erase_if(files, [](const BundleFile& file) { return !IsContent(file.assets.front()); });
  // The pieces of the interface could come in a bundle as well.
  for (const Engine::Path& file : Engine::FilesIn("content/templates/ui"))
    files.push_back({.assets = {{"piece.prefab", Engine::PackContent(Engine::ParseContent(Engine::ReadText(file), file))}}});
  Inputs bundles;
  for (const BundleFile& file : files) bundles.emplace_back(Engine::AsText(Engine::WriteBundle(file)));
  return bundles;
}

// ReadBundle runs before OpenBundle is entered, so its FormatError has to be caught here and not
// by the handlers there.
bool ReadBundleFile(std::string_view input) try {
  return OpenBundle(Engine::ReadBundle(Engine::AsBytes(input)));
} catch (const Engine::FormatError&) { return false; }

const Target bundles({.Name = "bundles", .Seeds = BundlesWithContent, .Read = ReadBundleFile, .AllowsUnhandledErrors = true});

// --- Assets: the ending, then the file ---

Inputs AssetFiles() {
  Inputs files;
  for (const BundleFile& file : SmallBundles())
    for (const BundleFile::Asset& asset : file.assets)
      if (!IsContent(asset)) files.push_back(Joined(Engine::Path(asset.path).extension().native(), asset.data));
  // The game's own of these kinds are too long to be changed with any luck.
  const BundleFile manifest =
      Engine::ReadBundle(Engine::BundleManifest::Write({{"a", {}, {"b", "c"}}, {"b", {}, {"c"}}, {"c", {}, {"a"}}}));
  // The three depend on each other in a ring, a on b and c, b on c, c on a, so looking up all
  // dependencies has to end although it comes round again.
  files.push_back(Joined(".manifest", manifest.assets.front().data));
  const Engine::BoneTrack turn{
      .bone = "arm", .value = Engine::BoneValue::Turn, .times = {0, 1}, .keys = {vec4(0, 0, 0, 1), vec4(1, 0, 0, 0)}};
  files.push_back(Joined(".motions", Engine::Pack(std::vector<Engine::BoneMotion>{{.name = "Wave", .tracks = {turn}}})));
  // A floor from -3 to 16 and from -3 to 4, in two triangles that share the edge from a to c. The
  // start and the goal in WalkOn both lie on it.
  const vec3 a(-3, 0, -3), b(-3, 0, 4), c(16, 0, 4), d(16, 0, -3);
  files.push_back(Joined(".walkable", Engine::Navigation::BakeFile({{{a, b, c}, true}, {{a, c, d}, true}})));
  files.push_back(Joined(".png", Engine::EncodePng({2, 2, std::vector<std::uint8_t>(16, 200)})));
  files.push_back(Joined(".jpg", Engine::SmallJpeg()));
  return files;
}

// Each chunk of a PNG file ends in a sum over its name and data.
void MendSums(Engine::Bytes& png) {
  // With a stale sum a changed picture could be refused before its content is looked at.
  auto* bytes = reinterpret_cast<unsigned char*>(png.data());
  // After the 8 bytes of signature each chunk has 4 bytes of length, 4 of name, its data and 4 of
  // sum. A first chunk with 13 bytes of data is summed over bytes 12 to 28, gets its sum at 29 to
  // 32 and leaves at on 33.
  for (std::size_t at = 8; at + 12 <= png.size();) {
    std::size_t length = 0;
    for (int place = 0; place < 4; ++place) length = length << 8 | bytes[at + place];
    // The loop has made sure of 12 bytes, so the subtraction cannot wrap below zero. A length that
    // runs past the end stops the mending and leaves the rest as it is.
    if (length > png.size() - at - 12) return;
    const std::uint32_t sum = Engine::Crc32(Engine::AsText(std::span(png).subspan(at + 4, length + 4)));
    at += length + 8;
    for (int shift = 24; shift >= 0; shift -= 8) bytes[at++] = static_cast<unsigned char>(sum >> shift);
  }
}

bool ReadAssetFile(std::string_view input) {
  const std::string ending(TakeUntil(input, '\n'));
  // A copy of its own, since MendSums writes into it and the bundle then takes it over. The ending
  // goes into the path of the asset: ".png" gives "asset.png".
  Engine::Bytes file(Engine::AsBytes(input).begin(), Engine::AsBytes(input).end());
  if (ending.ends_with(".png")) MendSums(file);
  return OpenBundle({.assets = {{"asset" + ending, std::move(file)}}});
}

const Target assets({.Name = "assets", .Seeds = AssetFiles, .Read = ReadAssetFile, .AllowsUnhandledErrors = true});

}  // namespace
}  // namespace Radez::QV::Fuzz
