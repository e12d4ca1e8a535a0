/*
 * Hands the sound configuration to the audio engine and notes in one shared flag whether it is in
 * place, so that a new one first removes the old.
 */
#include "game/app/sound/SoundConfiguration.h"

#include "engine/audio/Audio.h"
#include "engine/core/Single.h"

namespace Radez::QV {
namespace {

struct State {
  bool isRegistered = false;
};

}  // namespace

void SoundConfiguration::Register(std::span<const std::byte> data) {
  Unregister();
  Engine::Audio::RegisterConfiguration(data);
  // Set after the call, so a configuration that throws leaves the flag false and nothing to
  // unregister.
  Engine::Single<State>().isRegistered = true;
}

void SoundConfiguration::Unregister() {
  if (std::exchange(Engine::Single<State>().isRegistered, false)) Engine::Audio::UnregisterConfiguration();
}

bool SoundConfiguration::IsRegistered() { return Engine::Single<State>().isRegistered; }

}  // namespace Radez::QV
