/*
 * Sets up the game's sound at boot and offers short calls to play cues. The calls without a source
 * take the shared one and lead to the last Play, where a missing source or sheet name is dealt
 * with. Orders such as "transition" take the same way, as cues of the built-in sheet.
 */
#include "game/ui/media/UiSounds.h"

#include "engine/core/Scenes.h"
#include "engine/data/content/BuiltIn.h"
#include "game/app/sound/SharedSoundSource.h"
#include "game/app/sound/SoundConfiguration.h"
#include "game/ui/media/CueSheetManager.h"
#include "game/ui/media/SoundNames.h"
#include "game/ui/media/SystemCueSheets.h"

namespace Radez::QV::Media {

using Engine::Playback;
using Engine::SoundSource;

void PrepareSounds() {
  const Ref<SceneObject> object = Engine::NewObject("Shared Sound Source");
  // Without this the shared source would go with the first scene that is left.
  Engine::KeepAcrossScenes(object);
  object->AddComponent<SharedSoundSource>();
  if (const auto configuration = Engine::BuiltIn::Load<Engine::DataFile>("Sonneta/categories"))
    SoundConfiguration::Register(configuration->Bytes());
  Engine::Audio::AttachBusSetting("DspBusSetting_0");
  SystemCueSheets::Initialize();
}

void EndSceneSounds() {
  // The order is a cue of a persistent sheet, so the clearing that follows leaves its sheet
  // loaded.
  SendTransitionEvent(SharedSoundSource::Instance());
  CueSheetManager::ClearCueSheets();
}

Playback PlayBuiltin(std::string_view cueName) { return PlayBuiltin(SharedSoundSource::Instance(), cueName); }
Playback Play(std::string_view cueSheetName, std::string_view cueName) {
  return Play(SharedSoundSource::Instance(), cueSheetName, cueName);
}

Playback PlayBuiltin(const Ref<SoundSource>& source, std::string_view cueName) {
  return Play(source, SystemCueSheets::BuiltinSheetName, cueName);
}
// Data that names no sheet means the system's.
Playback Play(const Ref<SoundSource>& source, std::string_view cueSheetName, std::string_view cueName) {
  // Without a source the caller still gets a Playback, an empty one.
  return source ? source->Play(cueSheetName.empty() ? SystemCueSheets::BuiltinSheetName : cueSheetName, cueName) : Playback();
}

void SendSystemEvents(const Ref<SoundSource>& source, std::string_view eventName) {
  // Needed although Play checks too: the loop setting is read before that.
  if (!source) return;
  const bool loops = source->Loop();
  // An order is to run once, even on a source that loops its music. The old setting returns right
  // after.
  source->SetLoop(false);
  PlayBuiltin(source, eventName);
  source->SetLoop(loops);
}
void SendTransitionEvent(const Ref<SoundSource>& source) { SendSystemEvents(source, "transition"); }
void SendStopAll(const Ref<SoundSource>& source) { SendSystemEvents(source, "stop_all"); }

void SoundUtility::OnGamePaused(bool isPause) { Engine::Audio::Pause(SoundCategory::Pausable, isPause); }

}  // namespace Radez::QV::Media
