#pragma once
// Banks of named sounds.
#include "engine/core/Object.h"
#include "engine/core/Time.h"
#include "engine/data/Bytes.h"

namespace Engine {

// One sound as a bank holds it. The file is a WAV or OGG file, whole, or the name of one in MusicFolder (SoundDevice.h). Once heard, it
// rests for so many seconds, however often it is played.
struct Cue {
  FIELDS(Cue, (std::string, Name), (std::string, Category, "SE"), (bool, IsPausable), (bool, IsMusic), (bool, Loops), (float, Length),
         (float, Release, 0.1f), (float, Volume, 1), (float, Rests), (Bytes, File))
};

struct CueBank {
  FIELDS(CueBank, (std::vector<Cue>, Cues))
};

class CueSheet {
public:
  CueSheet(std::string name, CueBank bank) : name(std::move(name)), bank(std::move(bank)) {}
  const std::string& Name() const { return name; }
  struct Info {
    Seconds Length;  // above 0 it ends by itself, 0 means that it loops
  };
  std::optional<Info> Find(std::string_view cue) const;
  const Cue* FindCue(std::string_view cue) const;
  const std::vector<Cue>& Cues() const { return bank.Cues; }

private:
  std::string name;
  CueBank bank;
};
using CueSheetPtr = std::shared_ptr<const CueSheet>;

}  // namespace Engine
