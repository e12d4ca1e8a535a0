#pragma once
#include "engine/audio/CueSheet.h"

namespace Radez::QV::Media {

// The cue sheets that are loaded, each once, however many ask for it. A change of scenes drops all but the persistent ones.
struct CueSheetManager {
  static Engine::CueSheetPtr GetCueSheet(std::string_view name);  // none when it is not loaded

  // Gives the sheet that is held under this name, or loads it. One that cannot be loaded is none, and the log says why. Once asked for as
  // persistent, a sheet stays so.
  static Engine::CueSheetPtr AddCueSheet(const std::string& name, std::span<const std::byte> bank, bool isPersistent = false);
  static Engine::CueSheetPtr AddCueSheet(const std::string& name, const std::string& bankFile, const std::string& streamFile,
                                         bool isPersistent = false);

  static bool RemoveCueSheet(std::string_view name);  // false: there was none
  static void ClearCueSheets(bool force = false);     // force: the persistent ones too
};

}  // namespace Radez::QV::Media
