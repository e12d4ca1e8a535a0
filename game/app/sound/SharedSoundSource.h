#pragma once
#include "engine/audio/Audio.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV {

// Where the game's music, its voices and the sounds of the interface play. It stays across scenes.
class SharedSoundSource : public Engine::SoundSource {
  FIELDS(SharedSoundSource)

public:
  static Ref<SharedSoundSource> Instance();  // none before the boot has made it
  void OnCreated() override;
};

}  // namespace Radez::QV
