#pragma once
#include "engine/audio/CueSheet.h"
#include "engine/data/MessagePack.h"
#include "tests/support/ContentFolder.h"

namespace Engine {

// Cues of a second each, with nothing to hear; a BGM is music. The two orders to a source are there as well.
inline Bytes SheetOf(std::initializer_list<std::string_view> names) {
  CueBank bank;
  for (const std::string_view name : names) {
    Cue& cue = bank.Cues.emplace_back();
    cue.Name = name;
    cue.Length = 1;
    cue.IsMusic = cue.Loops = name.starts_with("BGM");
    cue.Category = cue.IsMusic ? "BGM" : "SE";
    cue.IsPausable = !cue.IsMusic;
  }
  for (const char* order : {"transition", "stop_all"}) bank.Cues.emplace_back().Name = order;
  return Pack(bank);
}

// What the boot finds among the game's own resources.
inline void WriteSystemSheets(std::initializer_list<std::string_view> builtinNames) {
  const auto write = [](const std::string& name, const Bytes& sheet) {
    ContentFolder::Write("resources/Sonneta/" + name + ".bytes", AsText(sheet));
  };
  write("categories", Pack(std::vector<std::string>{"BGM", "SE", "CV", "Pausable"}));
  write("ch_0011_system_cv.sheet", SheetOf({"CV_001"}));
  write("ch_0012_system_cv.sheet", SheetOf({"CV_001"}));
  write("battle.sheet", SheetOf({"SE_028"}));
  write("builtin.sheet", SheetOf(builtinNames));
}

}  // namespace Engine
