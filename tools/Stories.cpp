#include "tools/Stories.h"

#include "engine/data/Files.h"
#include "engine/data/Text.h"
#include "protocol/AssetNamingConventions.h"
#include "tools/HeroTables.h"

namespace Radez::QV::Tools {

void PlanStories(BundleBuild& bundles, const Path& content) {
  using Names = AssetManagements::AssetNamingConventions;
  const Path folder = content / "stories";
  if (!std::filesystem::exists(folder)) return;

  std::set<Path> scripts;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
    if (entry.path().extension() == ".lua") scripts.insert(entry.path());

  std::string package = "type: TalkScriptPackage\ncontents:\n";
  for (const Path& script : scripts) {
    const std::string name = script.filename(), file = script.lexically_relative(content);
    std::string bundle = "storyassets/talkscripts/common/" + name + ".txt";
    if (script.parent_path() == folder / "common")
      package += "  - " + bundle + '\n';
    else if (const auto code = Engine::Parse<std::uint32_t>(name.substr(0, name.find('-'))))
      bundle = Names::TalkScript(*code);
    else
      throw Engine::FormatError(file, "expected the story's code first, as in 1001-a-lantern-goes-out.lua");
    if (bundles.Has(bundle)) throw Engine::FormatError(file, "another story has this code");
    std::string text = Engine::ReadText(script);
    if (name == "4-cast.lua") text += CastOfStories(content);
    bundles.AddFile(bundle, Recipe("script").Add(text), [text] {
      const auto bytes = Engine::AsBytes(text);
      return Bytes(bytes.begin(), bytes.end());
    });
  }
  bundles.AddContent(std::string(Names::CommonTalkScriptPackage), std::move(package));
}

}  // namespace Radez::QV::Tools
