/*
 * Plans a text bundle for each Lua script below content/stories, and a package that lists the
 * common ones. A story's bundle is named by the number at the head of its file name, a common
 * script's by the file name itself. PackageOfStories joins the same common scripts in memory
 * instead. Both take them from TextOfPackage, so the cast comes behind 4-cast.lua either way.
 */
#include "tools/Stories.h"

#include "engine/data/Files.h"
#include "engine/data/Text.h"
#include "protocol/AssetNamingConventions.h"
#include "tools/HeroTables.h"

namespace Radez::QV::Tools {
namespace {

std::string TextOfPackage(const Path& content, const Path& script) {
  return Engine::ReadText(script) + (script.filename() == "4-cast.lua" ? CastOfStories(content) : "");
}

}  // namespace

std::vector<Story> StoriesIn(const Path& content) {
  std::vector<Story> stories;
  for (const Path& script : Engine::FilesBelow(content / "stories", ".lua")) {
    if (script.parent_path() == content / "stories/common") continue;
    const std::string name = script.filename(), file = script.lexically_relative(content);
    // Without a dash, find gives npos and the whole name is parsed, its ending included.
    const auto code = Engine::Parse<std::uint32_t>(name.substr(0, name.find('-')));
    if (!code) throw Engine::FormatError(file, "expected the story's code first, as in 1001-a-lantern-goes-out.lua");
    if (std::ranges::count(stories, *code, &Story::code) > 0) throw Engine::FormatError(file, "another story has this code");
    stories.push_back({*code, file, Engine::ReadText(script)});
  }
  return stories;
}

// As TalkScriptPackage joins them.
std::string PackageOfStories(const Path& content) {
  std::string package;
  // The line break keeps the last line of one script from running into the first of the next.
  for (const Path& script : Engine::FilesBelow(content / "stories/common", ".lua")) package += TextOfPackage(content, script) + '\n';
  return package;
}

void PlanStories(BundleBuild& bundles, const Path& content) {
  using Names = AssetManagements::AssetNamingConventions;
  if (!std::filesystem::exists(content / "stories")) return;
  const auto add = [&bundles](const std::string& bundle, const std::string& text) {
    // The work holds its own copy of the text, since the argument may be a temporary that ends
    // with the call to add.
    bundles.AddFile(bundle, Recipe("script").Add(text), [text] {
      const auto bytes = Engine::AsBytes(text);
      return Bytes(bytes.begin(), bytes.end());
    });
  };
  std::string package = "type: TalkScriptPackage\ncontents:\n";
  for (const Path& script : Engine::FilesBelow(content / "stories/common", ".lua")) {
    const std::string bundle = "storyassets/talkscripts/common/" + script.filename().string() + ".txt";
    package += "  - " + bundle + '\n';
    add(bundle, TextOfPackage(content, script));
  }
  for (const Story& story : StoriesIn(content)) add(Names::TalkScript(story.code), story.script);
  bundles.AddContent(std::string(Names::CommonTalkScriptPackage), std::move(package));
}

}  // namespace Radez::QV::Tools
