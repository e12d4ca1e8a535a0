/*
 * Loads four cue sheets at the start and keeps them for the accessors below. Each goes from a
 * built-in file through CueSheetManager into one shared struct. A missing file or failed load
 * leaves that one empty, and the others still load.
 */
#include "game/ui/media/SystemCueSheets.h"

#include "engine/core/Single.h"
#include "engine/data/Log.h"
#include "engine/data/content/BuiltIn.h"
#include "game/foundation/EngineNames.h"
#include "game/ui/media/CueSheetManager.h"

namespace Radez::QV::Media {
namespace {

using Engine::CueSheetPtr;

struct Sheets {
  CueSheetPtr smithNpcSystemCv, arenaNpcSystemCv, battle, builtin;
};
Sheets& All() { return Engine::Single<Sheets>(); }

CueSheetPtr Load(std::string_view path, std::string_view name) {
  const Ref<Engine::DataFile> file = Engine::BuiltIn::Load<Engine::DataFile>(path);
  if (!file) {
    Engine::Log::Warn("There are no sounds {}", path);
    return nullptr;
  }
  // Persistent, so that the clearing at a change of scenes passes over it.
  const CueSheetPtr sheet = CueSheetManager::AddCueSheet(std::string(name), file->Bytes(), true);
  Engine::BuiltIn::Unload(file);  // the sheet has its own copy of these megabytes
  return sheet;
}

// Voices go by the name of their file alone, as those of the heroes do.
CueSheetPtr LoadVoices(std::string_view path) { return Load(path, path.substr(path.rfind('/') + 1)); }

}  // namespace

void SystemCueSheets::Initialize() {
  // The name is what follows the last slash, here "ch_0011_system_cv.sheet"; a path without a
  // slash would be used whole.
  All().smithNpcSystemCv = LoadVoices("Sonneta/ch_0011_system_cv.sheet");
  All().arenaNpcSystemCv = LoadVoices("Sonneta/ch_0012_system_cv.sheet");
  All().battle = LoadPersistent(BattleSheetName);
  // Held under its full path, since PlayBuiltin later looks it up by this same constant.
  All().builtin = LoadPersistent(BuiltinSheetName);
}

CueSheetPtr SystemCueSheets::LoadPersistent(std::string_view resourcesPath) { return Load(resourcesPath, resourcesPath); }

CueSheetPtr SystemCueSheets::SmithNpcSystemCv() { return All().smithNpcSystemCv; }
CueSheetPtr SystemCueSheets::ArenaNpcSystemCv() { return All().arenaNpcSystemCv; }
CueSheetPtr SystemCueSheets::Battle() { return All().battle; }
CueSheetPtr SystemCueSheets::Builtin() { return All().builtin; }

}  // namespace Radez::QV::Media
