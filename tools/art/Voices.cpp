#include "tools/art/Voices.h"

#include "tools/Sounds.h"

namespace Radez::QV::Tools {
namespace {

constexpr std::array keys{"C", "E", "G", "D", "F", "A"};

struct SpokenLine {
  const char* cue;
  const char* syllables;  // steps of the speaker's chord
  float slide = 0;
};
// Battle cries, then what is said before a mirror.
constexpr SpokenLine lines[] = {
    {"001", "1 2"},     {"002", "2 1"},         {"003", "0 2"},        {"004", "2 3"},     {"005", "3", -2},     {"006", "2 1 0", -1},
    {"007", "0 - 1"},   {"008", "2 1 - 0", -1}, {"009", "0 1 3"},      {"010", "1 3"},     {"011", "0 2 3"},     {"012", "3 2 3"},
    {"013", "1 1 3"},   {"014", "2 3 4"},       {"015", "0 1 2 3"},    {"016", "2 3 2 4"}, {"101", "1 2 - 1 3"}, {"102", "0 2 1 - 3 4"},
    {"103", "2 3 - 3"}, {"104", "1 2 3 - 4"},   {"105", "0 2 3 - 4 5"}};

Tune Cry(const std::string& name, Voice voice, float tempo) {
  return {.name = name, .category = "SE", .isMusic = false, .isPausable = true, .tempo = tempo, .voices = {std::move(voice)}, .volume = 1};
}

std::vector<Tune> VoiceOf(std::uint32_t person, bool isWoman) {
  std::vector<Tune> tunes;
  for (const SpokenLine& line : lines) {
    Voice voice;
    voice.timbre = Timbre::Flute;
    voice.notes = line.syllables;
    voice.chords = keys[person % keys.size()];
    voice.octave = isWoman ? 5 : 4;
    voice.volume = 0.4f;
    voice.rings = 0.12f;
    voice.slide = line.slide;
    Tune tune = Cry(line.cue, std::move(voice), 420 + static_cast<float>(person % 5) * 30);
    tune.category = "CV";
    tunes.push_back(std::move(tune));
  }
  return tunes;
}

std::vector<Tune> SoundsOfWeapon(std::uint32_t type) {
  struct Sounds {
    Voice swing, hit;
  };
  const auto voice = [](Timbre timbre, const char* notes, float rings, float slide, float volume = 0.35f) {
    return Voice{.timbre = timbre, .notes = notes, .volume = volume, .rings = rings, .slide = slide};
  };
  using enum Timbre;
  const Sounds byType[] = {
      {voice(Wind, "C6/0.6", 0.2f, 4), voice(Bell, "E6", 0.12f, -1, 0.2f)},            // sword
      {voice(Bell, "A5/0.3 E6/0.3", 0.25f, 1, 0.2f), voice(Bell, "C#6", 0.2f, -2, 0.2f)},  // staff
      {voice(Snare, "A3/0.3", 0.5f, -6), voice(String, "A4", 0.1f, -5)},               // gun
      {voice(Wind, "C5/0.4", 0.15f, 5), voice(Drum, "E3", 0.4f, 0, 0.5f)},             // fist
      {voice(Wind, "C4", 0.3f, 3, 0.45f), voice(Bass, "A1/0.5", 0.2f, -3, 0.5f)},      // axe
      {voice(String, "E3/0.4", 0.2f, 4), voice(String, "A3", 0.1f, -4)},               // bow
      {voice(Wind, "G6/0.4", 0.15f, 4), voice(Bell, "A6", 0.1f, -1, 0.18f)},           // two swords
      {voice(Wind, "G6/0.5", 0.2f, -4), voice(Bell, "B5", 0.12f, -2, 0.2f)},           // spear
      {voice(Snare, "A1/0.5", 1, -2, 0.45f), voice(Wind, "C3/0.1", 0.5f, -2, 0.5f)},   // cannon
  };
  const Sounds& own = byType[(type + std::size(byType) - 1) % std::size(byType)];
  // Every hit has a thud and a crack beneath what tells the weapon.
  Tune hit = Cry("SE_hit", own.hit, 480);
  hit.voices.push_back(voice(Drum, "C3", 0.35f, 0, 0.45f));
  hit.voices.push_back(voice(Snare, "G3", 0.35f, 0, 0.25f));
  return {std::move(hit), Cry("SE_swing", own.swing, 480)};
}

std::vector<Tune> SoundsOfEnemy(std::uint32_t race) {
  const auto growl = [&](const char* name, const char* notes, float slide) {
    Voice voice;
    voice.timbre = race % 2 ? Timbre::String : Timbre::Pad;
    voice.notes = notes;
    voice.chords = keys[race % keys.size()];
    voice.octave = 2 + static_cast<int>(race % 2);
    voice.volume = 0.5f;
    voice.rings = 0.3f;
    voice.slide = slide;
    return Cry(name, std::move(voice), 360);
  };
  return {growl("SE_attack", "1 0", -1), growl("SE_damage", "2", -2), growl("SE_dead", "2 1 0", -2), growl("SE_appear", "0 1 2", 1)};
}

// What a sheet holds follows from its name alone.
void PlanSheet(BundleBuild& bundles, const std::string& name, std::vector<Tune> tunes) {
  bundles.AddFile(name, Recipe("sheet"), [tunes = std::move(tunes)] { return MakeSheet(tunes); });
}

// With the sheet that its user finds by the tag.
void PlanPackage(BundleBuild& bundles, const std::string& package, const std::string& tag, const std::string& sheet,
                 std::vector<Tune> tunes) {
  PlanSheet(bundles, sheet + ".sheet.bytes", std::move(tunes));
  bundles.AddContent(package, "type: CueSheetPackage\nCueSheets: [{Tag: " + tag + ", BankFile: " + sheet + ".sheet.bytes}]\n");
}

}  // namespace

void PlanVoice(BundleBuild& bundles, const std::string& package, std::uint32_t person, bool isWoman) {
  PlanPackage(bundles, package, "cv", "soundassets/voices/ch_" + std::to_string(person), VoiceOf(person, isWoman));
}

void PlanWeaponSounds(BundleBuild& bundles, const std::string& package, std::uint32_t type) {
  PlanPackage(bundles, package, "weapon", "soundassets/weapons/we_" + std::to_string(type), SoundsOfWeapon(type));
}

void PlanEnemySounds(BundleBuild& bundles, const std::string& sheet, std::uint32_t race) { PlanSheet(bundles, sheet, SoundsOfEnemy(race)); }

void PlanSilence(BundleBuild& bundles, const std::string& package) { bundles.AddContent(package, "type: CueSheetPackage\n"); }

}  // namespace Radez::QV::Tools
