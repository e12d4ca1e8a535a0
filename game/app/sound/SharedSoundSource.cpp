#include "game/app/sound/SharedSoundSource.h"

#include "engine/core/Single.h"

namespace Radez::QV {

REGISTER(SharedSoundSource)

namespace {

struct Current {
  Ref<SharedSoundSource> source;
};

}  // namespace

Ref<SharedSoundSource> SharedSoundSource::Instance() { return Engine::Single<Current>().source; }

// A later one takes the place of the first, and keeps it when that goes.
void SharedSoundSource::OnCreated() {
  Engine::Single<Current>().source = Ref<SharedSoundSource>(this);
  SoundSource::OnCreated();
}

}  // namespace Radez::QV
