#include "tools/Sounds.h"

#include "engine/audio/SoundDevice.h"
#include "engine/audio/Vorbis.h"
#include "engine/data/MessagePack.h"
#include "engine/data/content/ContentNode.h"
#include "engine/data/content/ContentReader.h"
#include "tools/art/Descriptions.h"
#include "tools/sound/Mastering.h"

namespace Radez::QV::Tools {
namespace {

// Beside it, a fight's blows are well heard.
constexpr float musicVolume = 0.65f, effectVolume = 0.75f;

Recording ReadDelivered(const Engine::Path& file) try {
  Engine::VorbisReader reader(Engine::ReadFile(file));
  Recording recording{.Samples = {}, .Channels = reader.Channels(), .Rate = reader.Rate()};
  std::vector<std::int16_t> part(1 << 16);
  while (const std::size_t count = reader.Read(part))
    std::ranges::transform(std::span(part).first(count), std::back_inserter(recording.Samples),
                           [](int sample) { return sample / 32768.0f; });
  return recording;
} catch (const Engine::FormatError& mistake) { throw Engine::FormatError(file.filename().string(), mistake.what()); }

Bytes MakeFile(const Tune& tune) {
  if (!tune.file.empty()) return Engine::ReadFile(tune.file);
  const Recording recording = Play(tune);
  return tune.isMusic ? Engine::PackVorbis(recording.Samples, recording.Channels, recording.Rate) : recording.ToWav();
}

// All but its file.
Engine::Cue MakeCue(const Tune& tune) {
  Engine::Cue cue;
  cue.Name = tune.name;
  cue.Category = tune.category;
  cue.IsMusic = cue.Loops = tune.isMusic;
  cue.IsPausable = tune.isPausable;
  cue.Rests = tune.rests;
  cue.Release = tune.isMusic ? 0.8f : 0.1f;
  cue.Volume = tune.volume * (tune.isMusic ? musicVolume : effectVolume);
  if (tune.file.empty()) {
    cue.Length = LengthOf(tune);
  } else {
    const Recording delivered = ReadDelivered(tune.file);
    cue.Length = delivered.Length();
    // As loud as all other music, however it was recorded.
    if (tune.isMusic) cue.Volume = std::min(cue.Volume * std::pow(10.0f, (MusicLoudness - LoudnessOf(delivered)) / 20), 1.0f);
  }
  return cue;
}

Engine::CueBank MakeBank(const std::vector<Tune>& tunes, const std::function<Bytes(const Tune&)>& makeFile) {
  Engine::CueBank bank;
  for (const Tune& tune : tunes) {
    bank.Cues.push_back(MakeCue(tune));
    bank.Cues.back().File = makeFile(tune);
  }
  // Two orders to the source that plays them.
  for (const char* order : {"transition", "stop_all"}) bank.Cues.emplace_back().Name = order;
  return bank;
}

// A file for each piece of music, and the bank that names them.
void PlanWithMusicApart(OutputFolder& output, const std::string& sheet, const Recipe& recipe, const std::vector<Tune>& tunes) {
  const auto nameApart = [sheet](const Tune& music) { return std::string(Engine::MusicFolder) + sheet + "/" + music.name; };
  for (const Tune& tune : tunes)
    if (tune.isMusic) {
      Recipe own = Recipe("music").Add(Engine::Pack(tune));
      if (!tune.file.empty()) own.Add(Engine::ReadFile(tune.file));
      output.Plan(nameApart(tune), own, [tune] { return MakeFile(tune); });
    }
  output.Plan("resources/Sonneta/" + sheet + ".sheet.bytes", recipe, [tunes, nameApart] {
    return Engine::Pack(MakeBank(tunes, [&](const Tune& tune) {
      if (!tune.isMusic) return MakeFile(tune);
      const std::string apart = nameApart(tune);
      const auto reference = Engine::AsBytes(apart);
      return Bytes(reference.begin(), reference.end());
    }));
  });
}

// Here its line is still known.
void CheckCue(const Tune& tune, const ContentNode& node) {
  if (!tune.file.empty() && !std::filesystem::exists(tune.file)) node.Refuse("there is no file " + tune.file);
  try {
    LengthOf(tune);
  } catch (const Engine::FormatError& mistake) { node.Refuse(mistake.what()); }
}

}  // namespace

Bytes MakeSheet(const std::vector<Tune>& tunes) { return Engine::Pack(MakeBank(tunes, MakeFile)); }

void PlanSounds(OutputFolder& output, BundleBuild& bundles, const Path& content) {
  for (const Path& file : Engine::FilesBelow(content / "sounds", ".yaml")) {
    const std::string text = Engine::ReadText(file), name = file.lexically_relative(content);
    Engine::AssetSet set;
    const ContentNode node = Engine::ParseContent(text, name);
    const auto drawing = Engine::ReadSettings(node, name, set).As<SoundSheetDrawing>();
    if (!drawing) throw Engine::FormatError(name, "it describes no sounds");
    Recipe recipe = Recipe("sounds").Add(text);
    CheckDeliveries(content, Path(name).replace_extension(), ".ogg", "a cue of " + name, [&](const std::string& stem) {
      return std::ranges::any_of(drawing->cues, [&](const Tune& tune) { return tune.name == stem || Path(tune.file).stem() == stem; });
    });
    for (std::size_t number = 0; Tune & tune : drawing->cues) {
      const Path namesake = file.parent_path() / file.stem() / (tune.name + ".ogg");
      if (!tune.file.empty())
        tune.file = file.parent_path() / tune.file;
      else if (std::filesystem::exists(namesake))
        tune.file = namesake;
      Engine::InContentFile(name, [&] { CheckCue(tune, Entry(node).List("cues")[number++]); });
      if (!tune.file.empty()) recipe.Add(Engine::Hash128::Of(Engine::ReadFile(tune.file)));
    }
    const std::string sheet = file.lexically_relative(content / "sounds").replace_extension();
    if (sheet.starts_with("talk/"))
      bundles.AddFile("soundassets/" + sheet + ".sheet.bytes", recipe, [tunes = drawing->cues] { return MakeSheet(tunes); });
    else
      PlanWithMusicApart(output, sheet, recipe, drawing->cues);
  }
  output.Plan("resources/Sonneta/categories.bytes", Recipe("sound categories"), [] {
    return Engine::Pack(std::vector<std::string>{"BGM", "SE", "CV", "Pausable"});
  });
}

}  // namespace Radez::QV::Tools
