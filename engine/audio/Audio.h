#pragma once
// Sound. It runs on real time: it goes on while the game's time stands, and only a paused category or app holds it. Without a sound card
// every cue still takes its time, so that lines and steps that wait for a sound go on all the same.
#include "engine/audio/CueSheet.h"
#include "engine/core/Component.h"

namespace Engine {

class SoundDevice;

namespace Audio {

// A name that is there already gives the sheet that is held. Broken bytes raise a FormatError.
CueSheetPtr AddCueSheet(const std::string& name, std::span<const std::byte> bank);
CueSheetPtr AddCueSheet(const std::string& name, const std::string& bankFile, const std::string& streamFile = "");
CueSheetPtr FindCueSheet(std::string_view name);
void RemoveCueSheet(std::string_view name);  // what sounds rings out

// "BGM", "SE" and "CV"; "Pausable" holds those sounds of all three that may be held.
void SetVolume(std::string_view category, float volume);  // 0 to 1
float Volume(std::string_view category);
void Pause(std::string_view category, bool isPaused);

void RegisterConfiguration(std::span<const std::byte> bytes);  // a packed list of the categories
void UnregisterConfiguration();
void AttachBusSetting(std::string_view name);

// Opens the sound card; without one, the silent clock goes on. Tests never call it.
void OpenDevice();
void PlayOn(std::unique_ptr<SoundDevice> device);  // or on that one

// What was played, for tests.
struct Entry {
  double Time;
  std::string Sheet, Cue;
};
const std::vector<Entry>& Log();

}  // namespace Audio

enum class PlaybackStatus : std::uint8_t { Preparing, Playing, Removed };

// One sound that was begun. The handle stays valid for ever; a paused sound is still playing.
class Playback {
public:
  Playback() = default;  // was never there
  explicit Playback(std::uint32_t id) : id(id) {}
  PlaybackStatus Status() const;
  void Stop() const;  // its release rings out
  void StopNow() const;

private:
  std::uint32_t id = 0;
};

// Where the game plays from: any number of sounds at once. Changing its settings never touches one that runs.
class SoundSource : public Component {
  FIELDS(SoundSource, (std::string, cueSheet), (std::string, cueName), (bool, loop), (bool, playsOnStart))

public:
  void OnStarted() override;
  void OnDestroyed() override;

  const std::string& CueSheet() const { return cueSheet; }
  void SetCueSheet(std::string value) { cueSheet = std::move(value); }
  const std::string& CueName() const { return cueName; }
  void SetCueName(std::string value) { cueName = std::move(value); }
  bool Loop() const { return loop; }
  void SetLoop(bool value) { loop = value; }

  Playback Play() { return Play(cueSheet, cueName); }  // an unknown sheet or cue gives silence
  Playback Play(std::string_view sheetName, std::string_view cueName);
  void Stop();  // all that it plays

private:
  std::vector<std::uint32_t> playing;
};

}  // namespace Engine
