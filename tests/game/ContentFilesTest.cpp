/*
 * Loads the content under resources, templates and scenes and the texts of the listed languages,
 * and turns what throws or comes back empty into test failures. A failure is booked under the name
 * of its file and the run goes on, so one run shows the whole damage. Once the loads are done, the
 * references that found no target are read and reported with file and line.
 */
#include <gtest/gtest.h>

#include "engine/core/Asset.h"
#include "engine/core/Scenes.h"
#include "engine/data/Localization.h"
#include "engine/data/content/BuiltIn.h"
#include "engine/data/content/Content.h"
#include "tests/support/TemporaryFolders.h"

namespace Engine {
namespace {

// Names of the content files below a folder, as the game asks for them.
std::vector<std::string> NamesIn(const Path& folder) {
  std::vector<std::string> names;
  // Below content/resources, the file content/resources/a/b.yaml becomes "a/b".
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
    if (entry.path().extension() == ".yaml") names.push_back(entry.path().lexically_relative(folder).replace_extension().native());
  // The order of a directory walk is unspecified; sorting gives the same order on each run.
  std::ranges::sort(names);
  return names;
}

TEST(ContentFiles, CanAllBeReadAndNameOnlyWhatIsThere) {
  const TemporaryFolders folders;  // some look up the player
  const Path content = Path(HOUSE_ROOT) / "content";
  Content::Open({content, Path(HOUSE_ROOT) / "build" / "content"});
  // An exception ends the action of one name, not the loop around it.
  const auto attempt = [](const std::string& name, auto action) {
    try {
      action();
    } catch (const std::exception& error) { ADD_FAILURE() << name << ": " << error.what(); }
  };
  for (const std::string& name : NamesIn(content / "resources")) attempt(name, [&] { EXPECT_TRUE(BuiltIn::Load<Object>(name)) << name; });
  for (const std::string& name : NamesIn(content / "templates")) attempt(name, [&] { EXPECT_TRUE(BuiltIn::Load<Object>(name)) << name; });
  for (const std::string_view language : Localization::Languages) attempt("texts", [&] { Localization::Use(language); });
  for (const std::string& name : NamesIn(content / "scenes")) {
    // The load needs frames to proceed, so its result is asked for after two of them, and inside
    // attempt, where an exception is booked to this scene. Unloading gets frames of its own before
    // the next scene begins.
    const Operation<Scene> loading = Scenes::Load(name);
    FrameLoop::Steps(2);
    attempt(name, [&] { loading.Result(); });
    Scenes::Unload(name);
    FrameLoop::Steps(3);
  }
  for (const Content::Unwired& each : Content::UnwiredReferences())
    if (!each.Wanted.empty())
      ADD_FAILURE() << each.File << ':' << each.Line << ": " << each.Component << '.' << each.Field << " finds no " << each.Wanted;
}

}  // namespace
}  // namespace Engine
