#include "tools/Sounds.h"

#include "engine/audio/SoundDevice.h"
#include "engine/data/MessagePack.h"
#include "engine/data/content/ContentNode.h"
#include "engine/data/content/ContentReader.h"
#include "tools/art/Descriptions.h"

namespace Radez::QV::Tools {
namespace {

template <class Number>
Number NumberAt(std::span<const std::byte> bytes, std::size_t at) {
  Number number{};
  std::memcpy(&number, bytes.data() + at, sizeof number);
  return number;
}

// In seconds: its first page tells the rate, its last how many samples came.
float LengthOfOgg(std::span<const std::byte> file, const std::string& name) {
  constexpr std::size_t head = 27, rateAt = 12;
  constexpr std::uint8_t lastPage = 4;
  std::uint32_t rate = 0;
  while (file.size() >= head && Engine::AsText(file).starts_with("OggS")) {
    const std::size_t parts = NumberAt<std::uint8_t>(file, head - 1);
    if (file.size() < head + parts) break;
    std::size_t size = 0;
    for (const std::byte part : file.subspan(head, parts)) size += std::to_integer<std::size_t>(part);
    if (file.size() < head + parts + size) break;
    if (rate == 0) {
      const auto first = file.subspan(head + parts, size);
      if (size >= rateAt + 4 && Engine::AsText(first).starts_with("\1vorbis")) rate = NumberAt<std::uint32_t>(first, rateAt);
      if (rate == 0) break;
    }
    if (NumberAt<std::uint8_t>(file, 5) & lastPage) return static_cast<float>(NumberAt<std::uint64_t>(file, 6)) / rate;
    file = file.subspan(head + parts + size);
  }
  throw Engine::FormatError(name, "expected a whole OGG Vorbis file");
}

Engine::Cue MakeCue(const Tune& tune) {
  Engine::Cue cue;
  cue.Name = tune.name;
  cue.Category = tune.category;
  cue.IsMusic = cue.Loops = tune.isMusic;
  cue.IsPausable = tune.isPausable;
  cue.Release = tune.isMusic ? 0.8f : 0.1f;
  cue.Volume = tune.volume;
  if (tune.file.empty()) {
    const Recording recording = Play(tune);
    cue.Length = recording.Length();
    cue.File = recording.ToWav();
  } else {
    cue.File = Engine::ReadFile(tune.file);
    cue.Length = LengthOfOgg(cue.File, tune.file);
  }
  return cue;
}

Engine::CueBank MakeBank(const std::vector<Tune>& tunes) {
  Engine::CueBank bank;
  for (const Tune& tune : tunes) bank.Cues.push_back(MakeCue(tune));
  // Two orders to the source that plays them.
  for (const char* order : {"transition", "stop_all"}) bank.Cues.emplace_back().Name = order;
  return bank;
}

// Here its line is still known.
void CheckCue(const Tune& tune, const ContentNode& node) {
  if (!tune.file.empty() && !std::filesystem::exists(tune.file)) node.Refuse("there is no file " + tune.file);
  try {
    Proofread(tune);
  } catch (const Engine::FormatError& mistake) { node.Refuse(mistake.what()); }
}

// A file for each piece of music, and the bank that names them.
void PlanWithMusicApart(OutputFolder& output, const std::string& name, const Recipe& recipe, const std::vector<Tune>& tunes) {
  std::vector<std::string> names;
  for (const Tune& tune : tunes)
    if (tune.isMusic) names.push_back(std::string(Engine::MusicFolder) + tune.name);
  names.push_back(name);
  output.Plan(names, recipe, [names, tunes] {
    Engine::CueBank bank = MakeBank(tunes);
    std::vector<Bytes> files;
    for (Engine::Cue& cue : bank.Cues) {
      if (!cue.IsMusic) continue;
      const auto reference = Engine::AsBytes(names[files.size()]);
      files.push_back(std::exchange(cue.File, Bytes(reference.begin(), reference.end())));
    }
    files.push_back(Engine::Pack(bank));
    return files;
  });
}

}  // namespace

Bytes MakeSheet(const std::vector<Tune>& tunes) { return Engine::Pack(MakeBank(tunes)); }

void PlanSounds(OutputFolder& output, BundleBuild& bundles, const Path& content) {
  if (!std::filesystem::exists(content / "sounds")) return;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(content / "sounds")) {
    const Path& file = entry.path();
    if (file.extension() != ".yaml") continue;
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
    const std::string sheet = file.lexically_relative(content / "sounds").replace_extension(".sheet.bytes");
    const auto make = [tunes = drawing->cues] { return MakeSheet(tunes); };
    if (sheet.starts_with("talk/"))
      bundles.AddFile("soundassets/" + sheet, recipe, make);
    else if (file.stem() == "builtin")
      PlanWithMusicApart(output, "resources/Sonneta/" + sheet, recipe, drawing->cues);
    else
      output.Plan("resources/Sonneta/" + sheet, recipe, make);
  }
  output.Plan("resources/Sonneta/categories.bytes", Recipe("sound categories"), [] {
    return Engine::Pack(std::vector<std::string>{"BGM", "SE", "CV", "Pausable"});
  });
}

}  // namespace Radez::QV::Tools
