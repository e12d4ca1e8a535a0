/*
 * Packs small made-up content folders and checks what lands in the packed folder: which bundles
 * appear, which key names their folder, and what a failed packing leaves behind. Tests write
 * sources below the content folder, pack, and find the results through the key file, whose text is
 * also the name of the folder that packing filled. One test goes further and feeds the packed
 * folder through the HTTP transport to the bundle manager, so packer and loader are held to the
 * same format.
 */
#include "tools/Packer.h"

#include <gmock/gmock.h>

#include "engine/core/Asset.h"
#include "engine/data/Log.h"
#include "engine/data/content/BuiltIn.h"
#include "engine/data/content/BundleManifest.h"
#include "engine/net/Http.h"
#include "engine/render/ImageFile.h"
#include "game/app/bundles/AssetBundleManager.h"
#include "protocol/TableFile.h"
#include "protocol/tables/Account.h"
#include "tests/support/TemporaryFolders.h"

namespace Radez::QV::Tools {
namespace {

using AssetManagements::AssetBundleManager;
using AssetManagements::AssetBundleReferenceDataPtr;

// Has just enough fields to build links: two references to other things and one to a plain data
// file. The YAML in the tests names the type and its fields, so renaming either means changing
// those texts too.
struct Thing : Engine::Asset {
  FIELDS(Thing, (std::string, text), (Ref<Thing>, first), (Ref<Thing>, second), (Ref<Engine::DataFile>, file))
};
REGISTER(Thing)

class PackerTest : public testing::Test {
protected:
  void Write(const std::string& name, std::string_view text) const { Engine::WriteFile(content / name, text); }
  std::string Pack() const {
    Tools::Pack(content, packed, "1");
    return Engine::ReadText(packed / "assetbundles/key");
  }
  // Directory iteration promises no order, so the names are sorted before tests compare them as a
  // list. Folders are skipped, and a key without a folder throws instead of giving an empty list.
  std::vector<std::string> BundlesOf(const std::string& key) const {
    std::vector<std::string> names;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(packed / "assetbundles" / key))
      if (entry.is_regular_file()) names.push_back(entry.path().lexically_relative(packed / "assetbundles" / key));
    std::ranges::sort(names);
    return names;
  }
  Bytes Read(const std::string& key, const std::string& name) const { return Engine::ReadFile(packed / "assetbundles" / key / name); }

  // Must stay ahead of the two paths: members are initialised in the order they are declared, and
  // both paths ask Engine::Folders::Data() at that moment.
  Engine::TemporaryFolders folders;
  const Path content = Engine::Folders::Data() / "content", packed = Engine::Folders::Data() / "packed";
};

TEST_F(PackerTest, WhatTheGameAsksForComesWithAllThatItNeeds) {
  Write("bundles/one/a.asset.yaml", "{type: Thing, text: a, first: parts/own.asset, second: parts/shared.asset}");
  Write("bundles/one/b.asset.yaml", "{type: Thing, text: b, first: parts/shared.asset}");
  Write("bundles/parts/own.asset.yaml", "{type: Thing, text: own, file: sounds/s.sheet.bytes}");
  Write("bundles/parts/shared.asset.yaml", "{type: Thing, text: shared}");
  Write("bundles/parts/unused.asset.yaml", "{type: Thing}");
  Write("bundles/sounds/s.sheet.bytes", "la");
  const std::string key = Pack();
  // The thing own is reached from a alone and gets no bundle of its own, while shared is reached
  // from a and b and does. The unused thing is left out, and the sound file stays a separate
  // bundle although own alone needs it.
  EXPECT_THAT(BundlesOf(key),
              testing::ElementsAre("assetbundles", "one/a.asset", "one/b.asset", "parts/shared.asset", "sounds/s.sheet.bytes"));

  // The whole road: the content host hands out the folder, the game loads from it.
  Engine::Http::SetTransport([this](const Engine::HttpRequest& request) {
    // Cuts the address down to the part below the packed folder, so the host name in front doesn't
    // matter. An address without that part makes substr throw.
    const std::string name = request.Url.substr(request.Url.find("/assetbundles/"));
    return Engine::Return(Engine::HttpResponse{.Status = 200, .Body = Engine::ReadFile(Engine::Below(packed, name))});
  });
  AssetBundleManager& manager = AssetBundleManager::Instance();
  manager.RegisterAssetBundleKey(key);
  AssetBundleReferenceDataPtr loaded;
  // Asks for one name alone; own, its sound and shared must come along unasked. The callback fills
  // the pointer while the frame loop is stepped by hand, and if 40 steps are too few it stays null
  // and the assertion below stops the test.
  manager.LoadAssetBundles({"one/a.asset"}).Subscribe([&](const auto& data) { loaded = data; });
  Engine::FrameLoop::Steps(40);
  ASSERT_TRUE(loaded && !loaded->Exception());
  const Ref<Thing> thing = loaded->GetObject<Thing>();
  EXPECT_EQ(thing->first->text, "own");
  EXPECT_EQ(thing->first->file->Text(), "la");
  EXPECT_EQ(thing->second->text, "shared");
}

TEST_F(PackerTest, OnlyWhatChangedHasANewHash) {
  Write("bundles/a.asset.yaml", "{type: Thing, text: a}");
  Write("bundles/b.asset.yaml", "{type: Thing, text: b, first: a.asset}");
  const std::string first = Pack();
  EXPECT_EQ(Pack(), first);
  EXPECT_EQ(Tools::Pack(content, packed, "1").MadeCount, 0u);
  // An empty folder and another version mean that everything is made, yet the key below equals the
  // first one: the version must not flow into it.
  EXPECT_EQ(Tools::Pack(content, Engine::Folders::Data() / "other", "2").MadeCount, 9u);
  EXPECT_EQ(Engine::ReadText(Engine::Folders::Data() / "other/assetbundles/key"), first) << "the same input gives the same bytes";

  Write("bundles/a.asset.yaml", "{type: Thing, text: changed}");
  const std::string second = Pack();
  EXPECT_NE(second, first);
  EXPECT_NE(Read(second, "a.asset"), Read(first, "a.asset"));
  // b refers to a, but its bundle must not change when a's text does. Reading by the first key
  // also shows that the second packing left the older folder in place.
  EXPECT_EQ(Read(second, "b.asset"), Read(first, "b.asset"));
}

TEST_F(PackerTest, AMistakeLeavesTheLastGoodContentInPlace) {
  // Maps each file below the packed folder to the hash of its bytes, so comparing two maps finds
  // added, missing and changed files alike.
  const auto allFiles = [this] {
    std::map<Path, std::string> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(packed))
      if (entry.is_regular_file()) files[entry.path()] = Engine::Hash128::Of(Engine::ReadFile(entry.path())).ToText();
    return files;
  };
  Write("tables/Tips.yaml", "rows: [{Id: 1}]");
  Pack();
  const auto good = allFiles();

  // The table is changed correctly and the bundle wrongly in the same packing. A packer that wrote
  // the table before it met the mistake would leave a mixture, which the comparison of all files
  // shows.
  Write("tables/Tips.yaml", "rows: [{Id: 2}]");
  Write("bundles/a.asset.yaml", "{type: Thing, colour: red}");
  EXPECT_THROW(Pack(), Engine::FormatError);
  EXPECT_EQ(allFiles(), good);

  Write("bundles/a.asset.yaml", "{type: Thing}");
  Pack();
  const Path table = packed / Protocol::TableFileName(Protocol::Tip::ShortName);
  // Proves that the new table really was waiting: without this, the equality above could hold
  // because the change had no effect at all.
  EXPECT_NE(allFiles().at(table), good.at(table));
}

TEST_F(PackerTest, ARowWithoutItsIllustrationIsTold) {
  Write("tables/Tips.yaml", "rows: [{Id: 1}, {Id: 2}]");
  Write("tables/Shops.yaml", "rows: [{Id: 7, Digest: hats}]");
  Write("bundles/artassets/textures/tips/tips_00001.png", Engine::AsText(Engine::EncodePng({1, 1, {1, 2, 3, 4}})));
  const auto problems = Tools::Pack(content, packed, "1").Problems;
  // Ids are padded to five digits, so tip 2 wants tips_00002, and a shop's folder joins digest and
  // id: hats and 7 give hats-7. Other problems may be reported too, hence a superset.
  EXPECT_THAT(problems, testing::IsSupersetOf({"illustrations: there is no artassets/textures/tips/tips_00002.png",
                                               "illustrations: there is no webassets/shops/hats-7/list_banner.png"}));
  EXPECT_THAT(problems, testing::Each(testing::Not(testing::HasSubstr("tips_00001"))));
}

TEST_F(PackerTest, AMistakeInContentStopsEveryPacking) {
  Write("bundles/a.asset.yaml", "{type: Thing, first: b.asset}");
  Write("bundles/b.asset.yaml", "{type: Thing}");
  const std::string before = Pack();
  Engine::Log::Recording log;
  for (const auto& [field, told] :
       std::map<std::string, std::string>{{"first: nowhere.asset", "bundles/b.asset.yaml:2: Thing.first finds no nowhere.asset"},
                                          {"colour: red", "bundles/b.asset.yaml:2: Thing has no field colour"},
                                          {"first: a.asset", "needs itself"}}) {
    // The field goes on a line of its own, which is the 2 in the expected messages. Since a
    // already needs b, giving b the field first: a.asset closes a circle.
    Write("bundles/b.asset.yaml", "type: Thing\n" + field);
    // Packs the same mistake twice, because a failure must not be remembered as work done and let
    // the second packing pass.
    for (const char* packing : {"first", "second"})
      EXPECT_THAT([&] { Pack(); }, testing::ThrowsMessage<Engine::FormatError>(testing::HasSubstr(told))) << packing;
    EXPECT_EQ(Engine::ReadText(packed / "assetbundles/key"), before);
  }
}

}  // namespace
}  // namespace Radez::QV::Tools
