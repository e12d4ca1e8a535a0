/*
 * Looks for terms in content and code and tells those that no file of texts/ has, along with terms
 * that stand in two places. ReadHomes maps each term to its file; Asked makes its patterns from
 * the parts before the slash, so a string counts as a term only if it begins with a family that
 * the texts know. CheckTerms puts the searched files into a recipe, and when the check has to run,
 * gathers the mistakes and raises them together.
 */
#include <regex>

#include "engine/data/content/ContentNode.h"
#include "tools/checks/Checks.h"
#include "tools/checks/Findings.h"

namespace Radez::QV::Tools {
namespace {

// Where each text stands: "Words/Start" in texts/words.yaml.
using Homes = std::map<std::string, std::string, std::less<>>;

Homes ReadHomes(const Path& content, Findings& findings) {
  Homes homes;
  for (const Path& file : Engine::FilesBelow(content / "texts", ".yaml")) {
    const std::string name = file.lexically_relative(content);
    const Engine::ContentNode texts = Engine::ParseContent(Engine::ReadText(file), name);
    // emplace leaves the first home in place, so a second one is told at its own line and names
    // the first.
    for (std::size_t i = 0; i < texts.keys.size(); ++i)
      if (const auto [home, isNew] = homes.emplace(texts.keys[i], name); !isNew)
        findings.Add(name + ':' + std::to_string(texts.items[i].line), texts.keys[i] + " stands in " + home->second + " too");
  }
  return homes;
}

class Asked {
public:
  Asked(const Homes& homes, Findings& findings) : homes(homes), findings(findings) {
    std::set<std::string> families;
    for (const auto& [term, home] : homes) families.insert(term.substr(0, term.find('/')));
    std::string any;
    for (const std::string& family : families) any.append(any.empty() ? "" : "|").append(family);
    // The second group matches when a plus follows the string, also behind a closing bracket, as
    // in "Words/Rank_" + rank. Look then takes the term for a beginning.
    inCode.assign("\"((?:" + any + ")/[^\"\\s]*)\"(\\)?\\s*\\+)?");
    // A space or quote must stand before the term and a delimiter or the line's end after it. So
    // `text: Words/Start` is found, while `icon: Words/Start.png` is taken for a path.
    inContent.assign("[ \"]((?:" + any + ")/\\w+)(?=[\\s,}\\]\"]|$)");
  }

  void Code(const Path& house, const char* folder) {
    static const std::regex refusal("Refuse\\(\"(\\w+)\"");
    ForEachLine(house, folder, ".cpp", "//", [&](const std::string& line, const std::string& place) {
      ForEachMatch(line, inCode, [&](const std::smatch& match) { Look(match[1], match[2].matched, place); });
      // The server names a refusal without its family: Refuse("TooLate") asks for
      // "Refusals/TooLate".
      if (std::string_view(folder) == "server")
        ForEachMatch(line, refusal, [&](const std::smatch& match) { Look("Refusals/" + match[1].str(), false, place); });
    });
  }
  void Content(const Path& content, const char* ending, std::string_view comment) {
    ForEachLine(content, "", ending, comment, [&](const std::string& line, const std::string& place) {
      // Files of texts/ are where terms are defined, so their lines do not count as asking for
      // one.
      if (!place.starts_with("texts/")) ForEachMatch(line, inContent, [&](const std::smatch& match) { Look(match[1], false, place); });
    });
  }

private:
  template <class Action>
  static void ForEachLine(const Path& root, const char* folder, const char* ending, std::string_view comment, Action action) {
    for (const Path& file : Engine::FilesBelow(root / folder, ending)) {
      std::istringstream lines(Engine::ReadText(file));
      std::string line;
      for (int number = 1; std::getline(lines, line); ++number) {
        const std::size_t begin = line.find_first_not_of(' ');
        // Passes over blank lines and those that begin with a comment; a comment behind code is
        // still searched.
        if (begin == std::string::npos || line.compare(begin, comment.size(), comment) == 0) continue;
        // Spares most lines the slow patterns. A new pattern for something with neither a slash
        // nor Refuse( would need its sign added here.
        if (line.find('/') != std::string::npos || line.find("Refuse(") != std::string::npos)
          action(line, file.lexically_relative(root).native() + ':' + std::to_string(number));
      }
    }
  }
  template <class Action>
  static void ForEachMatch(const std::string& line, const std::regex& pattern, Action action) {
    for (std::sregex_iterator match(line.begin(), line.end(), pattern), end; match != end; ++match) action(*match);
  }

  // Code may complete what it begins here: "Words/Rank_{0}".
  void Look(const std::string& term, bool isCompleted, const std::string& place) {
    const bool isBeginning = isCompleted || term.find('{') != std::string::npos || term.ends_with('_') || term.ends_with('/');
    const std::string beginning = term.substr(0, term.find('{'));
    // The map is sorted, so the first key not below the beginning is also the first that could
    // start with it. "Words/Rank_{0}" is cut to "Words/Rank_", and "Words/Rank_1" would satisfy
    // it. A term that is complete has to be there exactly.
    const auto known = homes.lower_bound(beginning);
    const bool isThere = isBeginning ? known != homes.end() && known->first.starts_with(beginning) : homes.contains(term);
    if (!isThere) findings.Add(place, "no file of texts/ has " + term);
  }

  const Homes& homes;
  Findings& findings;
  std::regex inCode, inContent;
};

}  // namespace

void CheckTerms(OutputFolder& output, const Path& content) {
  if (!std::filesystem::exists(content / "texts")) return;
  // Made absolute first, because the relative path "content" has an empty parent. The folders game
  // and server are looked for beside content.
  const Path house = std::filesystem::absolute(content).parent_path();
  Recipe recipe = CheckRecipe("terms");
  // The same files that are searched below, with their paths, so a change to one of them runs the
  // check again. A further folder has to be added in both places.
  for (const auto& [folder, ending] :
       {std::pair(content, ".yaml"), {content, ".lua"}, {house / "game", ".cpp"}, {house / "server", ".cpp"}})
    if (std::filesystem::exists(folder))
      for (const Path& file : Engine::FilesBelow(folder, ending))
        recipe.Add(file.lexically_relative(house).native()).Add(Engine::ReadText(file));
  output.Plan("checks/terms", std::move(recipe), [&] {
    Findings findings;
    const Homes homes = ReadHomes(content, findings);
    Asked asked(homes, findings);
    asked.Content(content, ".yaml", "#");
    asked.Content(content, ".lua", "--");
    for (const char* folder : {"game", "server"})
      if (std::filesystem::exists(house / folder)) asked.Code(house, folder);
    findings.Raise();
    return Bytes();
  });
  // The plan refers to house, a local of this function, so it has to be carried out before the
  // return.
  output.Make(OutputFolder::Hands::One);
}

}  // namespace Radez::QV::Tools
