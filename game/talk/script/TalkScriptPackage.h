#pragma once
#include "engine/data/content/BuiltIn.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV {

// The script files that run before every story: its helpers and its cast.
class TalkScriptPackage : public Engine::Asset {
  FIELDS(TalkScriptPackage, (std::vector<Ref<Engine::DataFile>>, contents))

public:
  std::string ToString() const;  // one after the other, each with a line break behind it
};

}  // namespace Radez::QV
