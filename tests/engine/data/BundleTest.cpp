/*
 * Writes bundles to disk, opens them again and checks what their assets become. The fixture turns
 * a BundleFile into bytes, takes the hash of those bytes and opens the file by it; opening and
 * loading are operations that finish with a frame step. Paint and Wall give the assets something
 * to refer to, inside one bundle or across several. How long objects live depends on who still
 * holds a Loaded, a copy or a scene, so the order in which the tests drop these matters.
 */
#include "engine/data/content/Bundle.h"

#include <gmock/gmock.h>

#include "engine/core/Scenes.h"
#include "engine/data/Log.h"
#include "engine/data/content/BuiltIn.h"
#include "engine/data/content/BundleManifest.h"
#include "engine/data/content/ContentNode.h"
#include "engine/data/content/PackedContent.h"
#include "tests/support/ContentFolder.h"

namespace Engine {
namespace {

struct Paint : Asset {
  FIELDS(Paint, (std::string, text), (Ref<Paint>, under), (Ref<DataFile>, recipe))
};
REGISTER(Paint)

struct Wall : Component {
  FIELDS(Wall, (Ref<Paint>, paint))
};
REGISTER(Wall)

BundleFile::Asset Content(const std::string& path, std::string_view yaml) { return {path, PackContent(ParseContent(yaml, path))}; }
BundleFile::Asset File(const std::string& path, std::string_view text) { return {path, {AsBytes(text).begin(), AsBytes(text).end()}}; }

class BundleTest : public testing::Test {
protected:
  Path FileOf(const std::string& name) const { return Folders::Data() / name; }
  // The hash is taken over exactly the bytes that go to disk, so it is the one Open must be given
  // for this file.
  Hash128 Write(const std::string& name, const BundleFile& bundle) const {
    const Bytes bytes = WriteBundle(bundle);
    WriteFile(FileOf(name), bytes);
    return Hash128::Of(bytes);
  }
  // Passing no hash opens the file without expecting particular content. Opening must not finish
  // inside the call, and a single step must be enough to finish it. A failed opening gives an
  // empty pointer and not an exception.
  BundlePtr Open(const std::string& name, std::optional<Hash128> hash) const {
    const Operation<BundlePtr> opening = Bundles::Open(FileOf(name), hash);
    EXPECT_FALSE(opening.IsDone()) << "inside the call";
    FrameLoop::Step();
    return opening.Result();
  }
  BundlePtr WriteAndOpen(const std::string& name, const BundleFile& bundle) const { return Open(name, Write(name, bundle)); }
  static Bundle::Loaded LoadAll(const BundlePtr& bundle) {
    const Operation<Bundle::Loaded> loading = bundle->LoadAll();
    FrameLoop::Step();
    return loading.Result();
  }

  // Members are destroyed in reverse order, so the recording of the log ends before the folder
  // goes.
  ContentFolder folder;
  Log::Recording log;
};

TEST_F(BundleTest, OpensOnlyWhatIsWholeAndExpected) {
  // One song is tiny and the other is a thousand equal letters, which can stay below the 200 bytes
  // demanded further down only if the bundle is compressed.
  for (const std::string& song : {std::string("la"), std::string(1000, 'o')}) {
    const BundleFile bundle{.assets = {File("sounds/a.sheet.bytes", song)}};
    const Hash128 hash = Write("a", bundle);
    const BundlePtr opened = Open("a", hash);
    ASSERT_TRUE(opened);
    const Bundle::Loaded loaded = LoadAll(opened);
    ASSERT_EQ(loaded.Objects.size(), 1u);
    EXPECT_EQ(loaded.Objects[0]->Name(), "a.sheet");
    EXPECT_EQ(loaded.Objects[0].As<DataFile>()->Text(), song);
    // Take also empties the recording, so the count at the end of the round starts from here.
    EXPECT_TRUE(log.Take().empty());

    EXPECT_FALSE(Open("a", Hash128()));
    EXPECT_FALSE(Open("missing", hash));
    const Bytes whole = ReadFile(FileOf("a"));
    EXPECT_LT(whole.size(), 200u) << "it goes over phones' lines";
    for (std::size_t size = 0; size < whole.size(); ++size) {
      const std::span part = std::span(whole).first(size);
      WriteFile(FileOf("cut"), part);
      EXPECT_FALSE(Open("cut", hash));
      // With no hash to compare, the file itself must show that it was cut, at whatever byte that
      // happened.
      EXPECT_FALSE(Open("cut", std::nullopt)) << size;
    }
    // The wrong hash and the missing file make 2 entries, and each cut length adds 2 more: a file
    // of 150 bytes would give 2 + 2 * 150 = 302.
    EXPECT_EQ(log.Take().size(), 2 + 2 * whole.size()) << "each time somebody is told why";
  }
}

TEST_F(BundleTest, ContentFindsWhatItUsesInsideAndInOpenBundles) {
  const BundleFile shared{.assets = {Content("paints/blue.asset", "{type: Paint, text: blue}")}};
  // Both houses hold a parts/coat.asset under the same path but with a different text, so a mix-up
  // between bundles would show. The blue paint lies in neither and has to come from the third,
  // open bundle.
  const auto house = [](const std::string& name) {
    return BundleFile{
        .assets = {Content(name, "{name: House, components: [Wall: {paint: parts/coat.asset}]}"),
                   Content("parts/coat.asset", "{type: Paint, text: " + name + ", under: paints/blue.asset, recipe: parts/r.txt}"),
                   File("parts/r.txt", "mix")}};
  };
  const BundlePtr blue = WriteAndOpen("blue", shared), a = WriteAndOpen("a", house("a.quelm")), b = WriteAndOpen("b", house("b.quelm"));
  const Bundle::Loaded inA = LoadAll(a);
  // Not const like its neighbour, because its Keeper is dropped below.
  Bundle::Loaded inB = LoadAll(b);
  const Ref<Paint> paintOfA = inA.Objects[0].As<SceneObject>()->GetComponent<Wall>()->paint;
  const Ref<Paint> paintOfB = inB.Objects[0].As<SceneObject>()->GetComponent<Wall>()->paint;
  EXPECT_EQ(paintOfA->text, "a.quelm");
  EXPECT_EQ(paintOfB->text, "b.quelm") << "each has its own";
  EXPECT_EQ(paintOfA->recipe->Text(), "mix");
  EXPECT_EQ(paintOfA->under->text, "blue");
  EXPECT_EQ(paintOfA->under, paintOfB->under) << "made once while its bundle is open";
  EXPECT_EQ(LoadAll(blue).Objects[0], paintOfA->under);
  EXPECT_TRUE(log.Take().empty());

  // All that was loaded lives as long as somebody keeps it, also as a part of a copy.
  for (const BundlePtr& each : {blue, a, b}) each->Unload();
  // The copy is made before the Keeper goes, so from then on it alone holds the paint of b. Once
  // the copy is destroyed and some frames have passed, that paint must be gone, which also shows
  // that paintOfB itself keeps nothing alive.
  const Ref<SceneObject> copy = Instantiate(inB.Objects[0].As<SceneObject>());
  inB.Keeper = nullptr;
  EXPECT_EQ(paintOfA->under->text, "blue");
  EXPECT_EQ(copy->GetComponent<Wall>()->paint->under->text, "blue");
  Destroy(copy);
  FrameLoop::Steps(3);
  EXPECT_FALSE(paintOfB);

  // With the other bundle closed there is nothing to find.
  const BundlePtr again = Open("a", Hash128::Of(ReadFile(FileOf("a"))));
  const Bundle::Loaded without = LoadAll(again);
  // The coat comes from the reopened bundle itself, but the blue paint beneath it belonged to one
  // that is closed. That leaves an empty reference and one log entry, and the load as a whole
  // still succeeds.
  EXPECT_FALSE(without.Objects[0].As<SceneObject>()->GetComponent<Wall>()->paint->under);
  EXPECT_EQ(log.Take().size(), 1u);
}

TEST_F(BundleTest, WhatStillLivesIsLentAgainWhenItsBundleIsOpenedOnceMore) {
  const Hash128 recipe = Write("recipe", {.assets = {File("recipes/a.bytes", "lime")}});
  const auto mix = [&](const std::string& name) {
    // This local keeps the recipe's bundle open just until the result has been loaded; it is
    // closed when the lambda returns. Each mix therefore opens it anew, and grey must still get
    // the recipe object that white already holds.
    const BundlePtr open = Open("recipe", recipe);
    return LoadAll(WriteAndOpen(name, {.assets = {Content(name + ".asset", "{type: Paint, recipe: recipes/a.bytes}")}}));
  };
  const auto recipeOf = [](const Bundle::Loaded& loaded) { return loaded.Objects.at(0).As<Paint>()->recipe; };
  std::optional<Bundle::Loaded> white = mix("white");
  const Bundle::Loaded grey = mix("grey");
  EXPECT_EQ(recipeOf(grey), recipeOf(*white));
  white.reset();
  EXPECT_EQ(recipeOf(grey)->Text(), "lime") << "though he who had it first is gone";
  EXPECT_EQ(recipeOf(mix("black"))->Text(), "lime");
}

TEST_F(BundleTest, ScenesCanBeLoadedWhileTheirBundleIsOpen) {
  BundlePtr map =
      WriteAndOpen("map", {.isScene = true,
                           .assets = {Content("maps/map_01.scene", "[{name: Ground, components: [Wall: {paint: parts/p.asset}]}]"),
                                      Content("parts/p.asset", "{type: Paint, text: green}")}});
  EXPECT_TRUE(map->IsScene());
  EXPECT_EQ(map->ScenePaths(), std::vector<std::string>{"maps/map_01.scene"});
  // A bundle of scenes hands out no objects, not even the paint that lies beside the scene; its
  // content is reached through Scenes::Load.
  EXPECT_TRUE(LoadAll(map).Objects.empty());
  // Returns the operation and not the scene, so that the caller decides when Result may throw.
  const auto load = [] {
    const Operation<Scene> loading = Scenes::Load("map_01");
    FrameLoop::Step();
    return loading;
  };
  const Scene scene = load().Result();
  // The scene was loaded before the bundle is let go, so its paint has to survive. A later load by
  // the same name must fail, since the name is known only while the bundle is open.
  map = nullptr;
  EXPECT_EQ(scene.RootObjects()[0]->GetComponent<Wall>()->paint->text, "green");
  Scenes::Unload("map_01");
  FrameLoop::Steps(2);
  EXPECT_THROW(load().Result(), NotFoundError);
}

TEST_F(BundleTest, TheManifestKnowsWhatUsesWhat) {
  const Hash128 hash = Hash128::Of(AsBytes("x"));
  // The entries are deliberately out of order, b has no valid hash, and a and b depend on each
  // other.
  const Bytes file = BundleManifest::Write({{"c", hash, {}}, {"a", hash, {"b"}}, {"b", {}, {"c", "a"}}});
  WriteFile(FileOf("assetbundles"), file);
  const Bundle::Loaded loaded = LoadAll(Open("assetbundles", std::nullopt));
  const Ref<BundleManifest> manifest = loaded.Objects.at(0).As<BundleManifest>();
  ASSERT_TRUE(manifest);
  EXPECT_THAT(manifest->Names(), testing::ElementsAre("a", "b", "c"));
  EXPECT_EQ(manifest->HashOf("a"), hash);
  EXPECT_FALSE(manifest->HashOf("b").IsValid());
  EXPECT_FALSE(manifest->HashOf("d").IsValid());
  EXPECT_THAT(manifest->DirectDependencies("a"), testing::ElementsAre("b"));
  // From a the way leads to b and from there to c and back to a. The circle must end, and a must
  // not be listed as its own dependency.
  EXPECT_THAT(manifest->AllDependencies("a"), testing::ElementsAre("b", "c"));
  EXPECT_TRUE(manifest->AllDependencies("d").empty());
  // A dependency that is not itself an entry is refused at writing, before such a manifest can
  // reach a disk.
  EXPECT_THROW(BundleManifest::Write({{"a", hash, {"missing"}}}), FormatError);
}

}  // namespace
}  // namespace Engine
