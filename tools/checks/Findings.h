#pragma once
#include "engine/data/Errors.h"
#include "tools/OutputFolder.h"

namespace Radez::QV::Tools {

// Mistakes that are told together: whoever has made one has often made two.
class Findings {
public:
  // "tables/Quests.yaml", "stories/road/1001-a-lantern-goes-out.lua:12"
  void Add(const std::string& place, const std::string& sentence) {
    if (std::ranges::count(all, std::pair(place, sentence)) == 0) all.emplace_back(place, sentence);
  }
  bool IsEmpty() const { return all.empty(); }
  void Raise() const {
    if (all.empty()) return;
    std::string sentences = all[0].second;
    for (const auto& [place, sentence] : std::span(all).subspan(1)) sentences += '\n' + place + ": " + sentence;
    throw Engine::FormatError(all[0].first, sentences);
  }

private:
  std::vector<std::pair<std::string, std::string>> all;
};

// For what was checked: another program may find other mistakes.
Recipe CheckRecipe(std::string_view subject);

}  // namespace Radez::QV::Tools
