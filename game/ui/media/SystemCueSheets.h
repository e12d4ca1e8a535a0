#pragma once
#include "engine/audio/CueSheet.h"

namespace Radez::QV::Media {

// The sheets that the whole run of the game uses. One that could not be loaded is none.
struct SystemCueSheets {
  static constexpr std::string_view BattleSheetName = "Sonneta/battle.sheet";
  static constexpr std::string_view BuiltinSheetName = "Sonneta/builtin.sheet";

  static void Initialize();
  // From the game's own resources, under the name of its path.
  static Engine::CueSheetPtr LoadPersistent(std::string_view resourcesPath);

  static Engine::CueSheetPtr SmithNpcSystemCv();
  static Engine::CueSheetPtr ArenaNpcSystemCv();
  static Engine::CueSheetPtr Battle();
  static Engine::CueSheetPtr Builtin();  // the interface, and the music of the scenes
};

}  // namespace Radez::QV::Media
