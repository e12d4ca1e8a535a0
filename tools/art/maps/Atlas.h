#pragma once
// The battle maps: a file each in content/maps, with its land (Land.h), what stands on it (Island.h) and what happens there (Play.h).
// A quest finds its map by the number of the theme and by `geography`. `lanterns: false` leaves those of the sky out, and `sky` names a
// template that hangs there.
#include "protocol/tables/Quests.h"
#include "tools/art/maps/Island.h"
#include "tools/art/maps/Play.h"

namespace Radez::QV::Tools::MapKit {

struct Map {
  // What cannot be told from one line: whether all stands where it can be reached, on ground that can be climbed. Raises a FormatError.
  void CheckGround(const GimmickKit& kit) const;
  // The four starts of a co-op battle, or none.
  std::vector<vec2> MemberStarts() const;

  std::string name, file;
  Engine::Hash128 landHash;  // of all that its scenery hangs on
  int geography;
  bool hasLanterns;  // in its sky
  Mention sky;       // the template of what else is there, if anything
  Island island;
  Play play;
};

// Raises a FormatError that names the quest's row.
[[noreturn]] void Refuse(const Engine::Path& content, const Protocol::Quest& quest, const std::string& why);

struct Atlas {
  // Raises a FormatError with file and line.
  explicit Atlas(const Engine::Path& content);
  Atlas(const Atlas&) = delete;

  const Map& MapOf(const Protocol::Quest& quest) const;

  const Engine::Path content;
  Kit kit;
  GimmickKit gimmickKit;
  Play::Enemies enemies;
  std::vector<Protocol::Quest> battles;  // the quests that have a map
  std::vector<Map> maps;
};

}  // namespace Radez::QV::Tools::MapKit
