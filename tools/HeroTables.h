#pragma once
// A hero is one file of content/heroes: what he is, how he grows, and who he is in stories. All his rows follow from it; a table says
// `rows: heroes` where they belong.
//
//   id: 5                      # everything of his is numbered by it: stages 50 to 52, skins 51, 54 and 52, skills from 501 on
//   person: 5                  # his figure (content/art/figures/heroes.yaml), portrait and voice
//   name: {en: Sion, ja: シオン}
//   about: {en: ..., ja: ...}
//   rarity: 4
//   job: Archer
//   element: ElementPurple
//   sex: Female
//   size: M
//   strength: Attack
//   cost: 5
//   speed: 5.9                 # and in battles:
//   battleSpeed: 2.7
//   hp: [855, 1710, 2480, 3950]            # at his first level, and at the last one of each stage
//   ...                                    # likewise attack, defense, blast and smash
//   awakening: {hp: [215, 310, 450], ...}  # what one level of awakening adds, in each stage
//   stories: [2051]            # one for each phase that has one, in their order
//
// Further keys: `skillsOf: 5` lends him another hero's skills, until he has his own; `memory` and `memoryText` name the item that awakens
// him otherwise than after him; `isDrawn: false` keeps him out of the draws; `draws: {festival: {weight: 2, pose: 1}}` changes how he
// stands in one.
#include "engine/data/content/ContentNode.h"
#include "protocol/tables/Table.h"
#include "tools/OutputFolder.h"

namespace Radez::QV::Tools {

struct HeroRow {
  Engine::ContentNode cells;  // a map, with the lines of the hero's file
  std::string file;
};
// The table's rows. Raises a FormatError that names the hero's file.
std::vector<HeroRow> HeroRows(const Path& content, const Protocol::TableInfo& table);
// The text of all heroes.
std::string SourcesOfHeroRows(const Path& content);
// The heroes as the stories' scripts know them: `sion` is the one of sion.yaml.
std::string CastOfStories(const Path& content);

}  // namespace Radez::QV::Tools
