#pragma once
#include "engine/audio/CueSheet.h"
#include "engine/data/content/BuiltIn.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Media {

// The sheets of one hero, weapon or skill, which are loaded together.
class CueSheetPackage : public Engine::Asset {
public:
  struct CueSheet {
    FIELDS(CueSheet, (std::string, Tag), (Ref<Engine::DataFile>, BankFile))
  };
  FIELDS(CueSheetPackage, (std::vector<CueSheet>, CueSheets))

  // Loads all that have a file, until the next change of scenes. Who uses them finds each by its tag.
  std::map<std::string, Engine::CueSheetPtr> AddCueSheets() const;
};

}  // namespace Radez::QV::Media
