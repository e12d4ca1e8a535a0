#pragma once
#include "engine/audio/Audio.h"
#include "game/foundation/EngineNames.h"

namespace Radez::QV::Media {

void PrepareSounds();   // once, by the boot
void EndSceneSounds();  // when a scene is left

// The interface's own sounds: a cue of the system's sheet, on the source that all share.
Engine::Playback PlayBuiltin(std::string_view cueName);
// A cue of any sheet that is loaded.
Engine::Playback Play(std::string_view cueSheetName, std::string_view cueName);

// The same on a source of one's own, whose settings stay as they are. Without a source there is silence.
Engine::Playback PlayBuiltin(const Ref<Engine::SoundSource>& source, std::string_view cueName);
Engine::Playback Play(const Ref<Engine::SoundSource>& source, std::string_view cueSheetName, std::string_view cueName);

// Orders to a source, which are cues too.
void SendSystemEvents(const Ref<Engine::SoundSource>& source, std::string_view eventName);
void SendTransitionEvent(const Ref<Engine::SoundSource>& source);  // what it plays fades out, but for the tap that led on
void SendStopAll(const Ref<Engine::SoundSource>& source);          // what it plays ends at once

struct SoundUtility {
  static void OnGamePaused(bool isPause);  // holds the sounds that belong to the game's time, or lets them go on
};

}  // namespace Radez::QV::Media
