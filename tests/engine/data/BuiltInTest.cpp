/*
 * Loads content by name through BuiltIn and follows what becomes of it afterwards. The tests write
 * small files through a ContentFolder and load them, at once with Load or over a frame step with
 * LoadAsync. Tone can come from a .tone file or from YAML settings, so the same type serves both
 * for choosing between files and for wiring references. Other tests check which object a repeated
 * load returns and when unheld files are let go.
 */
#include "engine/data/content/BuiltIn.h"

#include <gtest/gtest.h>

#include "engine/core/SceneObject.h"
#include "engine/data/Log.h"
#include "engine/data/content/AssetShelf.h"
#include "tests/support/ContentFolder.h"
#include "tests/support/Trace.h"

namespace Engine {
namespace {

struct Tone : Asset {
  FIELDS(Tone, (std::string, text), (Ref<Tone>, next), (Ref<DataFile>, file))
};
REGISTER(Tone)
const AssetKind toneKind(typeid(Tone), ".tone", [](Bytes content, AssetSet& set) -> Ref<Asset> {
  if (content.empty()) throw FormatError("", "an empty tone");
  auto tone = std::make_unique<Tone>();
  tone->text = AsText(content);
  return set.Add(std::move(tone));
});

TEST(BuiltIn, TheWantedTypeDecidesBetweenFilesOfOneName) {
  ContentFolder folder;
  folder.Write("resources/Sonneta/builtin.sheet.bytes", "\xEF\xBB\xBFhello");
  folder.Write("resources/Sonneta/builtin.sheet.tone", "sound");
  folder.Write("templates/Sonneta/builtin.sheet.yaml", "name: Speaker");
  const Ref<DataFile> file = BuiltIn::Load<DataFile>("Sonneta/builtin.sheet");
  ASSERT_TRUE(file);
  EXPECT_EQ(file->Name(), "builtin.sheet");
  // The three bytes of the byte order mark count here, 3 + 5 = 8, while Text leaves them out.
  EXPECT_EQ(file->Bytes().size(), 8u);
  EXPECT_EQ(file->Text(), "hello");
  const Ref<Tone> tone = BuiltIn::Load<Tone>("Sonneta/builtin.sheet");
  EXPECT_EQ(tone->text, "sound");
  EXPECT_EQ(BuiltIn::Load<SceneObject>("Sonneta/builtin.sheet")->Name(), "Speaker");
  EXPECT_FALSE(BuiltIn::Load<Tone>("Sonneta/other"));
  // A name that climbs out of its folder throws, whereas one that merely finds nothing gives an
  // empty reference.
  EXPECT_THROW(BuiltIn::Load<Tone>("../Sonneta"), FormatError);

  EXPECT_EQ(BuiltIn::Load<Tone>("Sonneta/builtin.sheet"), tone);
  BuiltIn::Unload(tone);
  EXPECT_FALSE(tone);
  const Ref<Tone> again = BuiltIn::Load<Tone>("Sonneta/builtin.sheet");
  EXPECT_TRUE(again);
  // After Unload or Destroy the next Load has to make the asset anew instead of handing out the
  // dead one.
  Destroy(again);
  EXPECT_TRUE(BuiltIn::Load<Tone>("Sonneta/builtin.sheet"));
}

TEST(BuiltIn, WhatOnlyContentNamedGoesWhenNobodyHoldsIt) {
  ContentFolder folder;
  std::map<std::string, Ref<DataFile>> files;
  // Only left is large, unloaded and never asked for by its own name: held keeps its Tone, asked
  // is loaded directly below, and small has 10 bytes instead of 1048576. The references in the map
  // keep nothing alive, so they can tell what is gone.
  for (const std::string name : {"left", "held", "asked", "small"}) {
    folder.Write("resources/" + name + "File.bytes", std::string(name == "small" ? 10 : 1 << 20, 'x'));
    folder.Write("resources/" + name + ".yaml", "{type: Tone, file: " + name + "File}");
    files[name] = BuiltIn::Load<Tone>(name)->file;
  }
  BuiltIn::Load<DataFile>("askedFile");
  for (const char* name : {"left", "asked", "small"}) BuiltIn::Unload(BuiltIn::Load<Tone>(name));

  folder.Write("resources/next.bytes", std::string(1 << 20, 'x'));
  // Loading another large file is what makes left go; small has to wait for the shelf to age.
  BuiltIn::Load<DataFile>("next");
  for (const auto& [name, file] : files) EXPECT_EQ(static_cast<bool>(file), name != "left") << name;
  EXPECT_TRUE(BuiltIn::Load<Tone>("left")->file);

  const auto passScenes = [](int count) {
    while (count-- > 0) BuiltInShelf().Age();
  };
  passScenes(2);
  EXPECT_TRUE(files["small"]) << "the way may lead back to where it is needed";
  // Two calls of Age spare the small file, and the third removes it.
  passScenes(1);
  EXPECT_FALSE(files["small"]);
  EXPECT_TRUE(files["held"] && files["asked"]);
}

TEST(BuiltIn, TheDesignersFilesComeBeforeThoseOfThePacker) {
  ContentFolder folder;
  const Path own = Folders::Data() / "own", packed = Folders::Data() / "packed";
  // The order of this list decides: a stands in both folders and is taken from own, while b is
  // found in packed.
  Content::Open({own, packed});
  WriteFile(own / "resources/a.tone", "drawn");
  WriteFile(packed / "resources/a.tone", "made");
  WriteFile(packed / "resources/b.tone", "made");
  Trace trace;
  EXPECT_EQ(BuiltIn::Load<Tone>("a")->text, "drawn");
  BuiltIn::LoadAsync<Tone>("b").AsObservable().Subscribe([&](Ref<Tone> tone) { trace.Add(tone->text); });
  EXPECT_EQ(trace.Take(), "");
  FrameLoop::Step();
  EXPECT_EQ(trace.Take(), "made");
}

TEST(BuiltIn, SettingsBringAlongWhatTheyName) {
  ContentFolder folder;
  folder.Write("resources/a.yaml", "type: Tone\ntext: a\nnext: b\nfile: c");
  folder.Write("resources/b.yaml", "type: Tone\ntext: b\nnext: d");
  folder.Write("resources/c.txt", "c");
  Log::Recording log;
  const Ref<Tone> a = BuiltIn::Load<Tone>("a");
  EXPECT_EQ(a->next->text, "b");
  EXPECT_EQ(a->file->Text(), "c");
  // b names d, which does not exist. The load still succeeds, with an empty reference and one
  // entry in the log.
  EXPECT_FALSE(a->next->next);
  ASSERT_EQ(log.Take().size(), 1u) << "one is missing";
  EXPECT_EQ(Content::UnwiredReferences().at(0).Wanted, "d");

  folder.Write("resources/x.yaml", "type: Tone\nnext: y");
  folder.Write("resources/y.yaml", "type: Tone\nnext: x");
  // x needs y and y needs x, so neither can be finished first, and the circle ends in an error.
  EXPECT_THROW(BuiltIn::Load<Tone>("x"), FormatError);
  folder.Write("resources/empty.tone", "");
  EXPECT_THROW(BuiltIn::Load<Tone>("empty"), FormatError);
}

}  // namespace
}  // namespace Engine
