#pragma once
#include "engine/audio/CueSheet.h"

namespace Engine {

// Music is large, and a bank need not hold it: the file of such a cue is then only the name of a content file in this folder, which is
// read as it plays.
inline constexpr std::string_view MusicFolder = "music/";

// Makes sounds heard; the clock of the cues does not depend on it.
class SoundDevice {
public:
  virtual ~SoundDevice() = default;
  virtual void Start(std::uint32_t id, const CueSheetPtr& sheet, const Cue& cue, bool loops, float volume) = 0;
  virtual void SetVolume(std::uint32_t id, float volume) = 0;
  virtual void Pause(std::uint32_t id, bool isPaused) = 0;
  virtual void Stop(std::uint32_t id, Seconds fade) = 0;
  virtual void FreeUnused() = 0;  // once a frame
  // Something was to sound that no sheet has. A player hears silence.
  virtual void Miss(std::string_view /*sheet*/, std::string_view /*cue*/) {}
};

// None when the machine has no sound card.
std::unique_ptr<SoundDevice> OpenSoundCard();

}  // namespace Engine
