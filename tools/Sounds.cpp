#include "tools/Sounds.h"

#include "engine/audio/CueSheet.h"
#include "engine/data/ContentNode.h"
#include "engine/data/ContentReader.h"
#include "engine/data/MessagePack.h"

namespace Radez::QV::Tools {
namespace {

Engine::Cue MakeCue(const Tune& tune) {
  const Recording recording = Play(tune);
  Engine::Cue cue;
  cue.Name = tune.name;
  cue.Category = tune.category;
  cue.IsMusic = cue.Loops = tune.isMusic;
  cue.IsPausable = tune.isPausable;
  cue.Length = recording.Length();
  cue.Release = tune.isMusic ? 0.8f : 0.1f;
  cue.Volume = tune.volume;
  cue.File = recording.ToWav();
  return cue;
}

}  // namespace

Bytes MakeSheet(const std::vector<Tune>& tunes) {
  Engine::CueBank bank;
  for (const Tune& tune : tunes) bank.Cues.push_back(MakeCue(tune));
  // Two orders to the source that plays them.
  for (const char* order : {"transition", "stop_all"}) bank.Cues.emplace_back().Name = order;
  return Engine::Pack(bank);
}

void PlanSounds(OutputFolder& output, const Path& content) {
  if (!std::filesystem::exists(content / "sounds")) return;
  for (const Path& file : Engine::FilesIn(content / "sounds")) {
    const std::string text = Engine::ReadText(file), name = "sounds/" + file.filename().string();
    Engine::AssetSet set;
    const auto drawing = Engine::ReadSettings(Engine::ParseContent(text, name), name, set).As<SoundSheetDrawing>();
    if (!drawing) throw Engine::FormatError(name, "it describes no sounds");
    output.Plan("resources/Sonneta/" + file.stem().string() + ".sheet.bytes", Recipe("sounds").Add(text),
                [tunes = drawing->cues] { return MakeSheet(tunes); });
  }
  output.Plan("resources/Sonneta/categories.bytes", Recipe("sound categories"), [] {
    return Engine::Pack(std::vector<std::string>{"BGM", "SE", "CV", "Pausable"});
  });
}

}  // namespace Radez::QV::Tools
