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
// Other takes of what is cried at every other blow. A hero uses them in turn.
constexpr SpokenLine furtherTakes[] = {
    {"003-2", "2/1.6"}, {"003-3", "1/0.6 3/1.2"}, {"005-2", "2/0.7 3/0.8", -2}, {"011-2", "3/0.6 2/0.6 4/1.6"}, {"011-3", "1 3/1.8"}};

Tune Cry(const std::string& name, Voice voice, float tempo) {
  return {.name = name, .category = "SE", .isMusic = false, .isPausable = true, .tempo = tempo, .voices = {std::move(voice)}, .volume = 1};
}

std::vector<Tune> VoiceOf(std::uint32_t person, bool isWoman) {
  std::vector<Tune> tunes;
  const auto speak = [&](const SpokenLine& line) {
    Voice voice;
    voice.timbre = Timbre::Singer;
    voice.notes = line.syllables;
    voice.octave = isWoman ? 4 : 3;
    voice.volume = isWoman ? 0.2f : 0.17f;
    voice.rings = 0.12f;
    voice.slide = line.slide - 1.4f;  // a shout falls
    voice.throat = (isWoman ? 1.17f : 0.98f) + 0.06f * static_cast<float>(static_cast<int>(person * 3 % 5) - 2);
    Tune tune = Cry(line.cue, std::move(voice), 420 + static_cast<float>(person % 5) * 30);
    tune.category = "CV";
    tune.chords = keys[person % keys.size()];
    tunes.push_back(std::move(tune));
  };
  std::ranges::for_each(lines, speak);
  std::ranges::for_each(furtherTakes, speak);
  return tunes;
}

Voice Played(Timbre timbre, const char* notes, float rings, float slide, float volume = 0.35f) {
  return {.timbre = timbre, .notes = notes, .volume = volume, .rings = rings, .slide = slide};
}

// A step is one of the tune's chord.
Voice Tuned(Timbre timbre, int octave, const char* steps, float rings, float slide, float volume) {
  Voice voice = Played(timbre, steps, rings, slide, volume);
  voice.octave = octave;
  return voice;
}

constexpr int raisedOfTakes[] = {0, 1, -1};

std::vector<Tune> TakesOf(const Tune& tune) {
  std::vector<Tune> takes;
  for (const int raised : raisedOfTakes) {
    Tune& take = takes.emplace_back(tune);
    take.name = TakeOf(tune.name, static_cast<int>(takes.size()) - 1);
    take.raised = raised;
  }
  return takes;
}

struct WeaponSound {
  std::vector<Voice> swing, hit;
};

const WeaponSound& SoundOfWeapon(std::uint32_t type) {
  using enum Timbre;
  static const WeaponSound byType[] = {
      // Sword: steel that rings on.
      {{Played(Wind, "C6/0.6", 0.2f, 4, 0.4f), Played(Hat, "C6", 0.24f, 0, 0.08f)},
       {Tuned(Bell, 6, "0+1", 0.22f, -0.5f, 0.16f), Played(Hat, "C6", 0.3f, 0, 0.45f), Played(Wind, "C7/0.2", 0.2f, -8, 0.3f)}},
      // Staff: a chime, and the air about it.
      {{Tuned(Celesta, 5, "0/0.3 2/0.3 3", 0.25f, 0, 0.12f), Played(Wind, "A5/0.5", 0.2f, 3, 0.15f)},
       {Tuned(Celesta, 5, "0+2/0.4 3+4", 0.4f, 0, 0.12f), Played(Wind, "A6/0.3", 0.3f, -3, 0.25f)}},
      // Gun: a crack, and the case that falls.
      {{Played(Snare, "A4/0.3", 0.25f, -6, 0.45f), Played(Hat, "C6", 0.25f, 0, 0.45f), Played(Drum, "A3", 0.15f, 0, 0.35f)},
       {Tuned(Mallet, 5, "0", 0.8f, -4, 0.4f), Played(Snare, "E5", 1, 0, 0.4f), Tuned(Bell, 7, "-/1.2 0", 0.08f, 0, 0.06f)}},
      // Fist: a slap on leather.
      {{Played(Wind, "G3/0.3", 0.12f, 6, 0.5f)},
       {Tuned(Mallet, 4, "0", 0.8f, -1, 0.4f), Played(Drum, "G3", 0.5f, 0, 0.15f), Played(Snare, "C6", 0.9f, 0, 0.5f),
        Played(Hat, "C6", 0.1f, 0, 0.25f)}},
      // Axe: it sinks in.
      {{Played(Wind, "A3/1.5", 0.3f, 2.5f, 0.28f)},
       {Tuned(Bass, 2, "0/0.5", 0.25f, -2, 0.25f), Tuned(Mallet, 5, "0", 0.7f, -2, 0.4f), Played(Snare, "A5", 1.2f, 0, 0.5f),
        Played(Drum, "E2", 0.8f, 0, 0.25f)}},
      // Bow: the string, and the shaft that quivers.
      {{Tuned(String, 3, "0/0.4", 0.2f, 4, 0.4f), Played(Wind, "C6/0.6", 0.2f, 2, 0.15f)},
       {Tuned(String, 4, "0/0.2 0/0.2 0/0.2 0", 0.12f, -1, 0.3f), Tuned(Mallet, 5, "0", 0.5f, 0, 0.3f),
        Played(Snare, "C6", 0.7f, 0, 0.3f)}},
      // Two swords: each of them.
      {{Played(Wind, "G6/0.4 -/0.6 C6/0.4", 0.1f, 4, 0.35f)},
       {Tuned(Bell, 6, "0/0.5 2", 0.13f, -0.5f, 0.18f), Played(Hat, "C6/0.5 C6", 0.21f, 0, 0.4f)}},
      // Spear: in and out.
      {{Played(Wind, "A6/0.25", 0.08f, 5, 0.35f)},
       {Tuned(Bell, 5, "2", 0.2f, -1, 0.3f), Played(Wind, "C5/0.25", 0.15f, 8, 0.5f), Played(Hat, "-/0.4 C6", 0.15f, 0, 0.3f)}},
      // Cannon: all of it.
      {{Played(Snare, "A1/0.5", 1, -2, 0.5f), Played(Drum, "E2", 0.8f, 0, 0.6f)},
       {Tuned(Bass, 2, "0", 0.4f, -2, 0.25f), Tuned(Mallet, 5, "0", 0.8f, -2, 0.3f), Played(Wind, "C3/0.1", 0.6f, -2, 0.5f),
        Played(Snare, "G5", 1.6f, 0, 0.6f), Played(Drum, "E2/0.3 E2", 1, 0, 0.45f)}},
  };
  return byType[(type + std::size(byType) - 1) % std::size(byType)];
}

// A hit for each blow of a chain: "SE_hit", "SE_hit2"... Every one has a thud and a crack beneath what tells the weapon.
std::vector<Tune> SoundsOfWeapon(std::uint32_t type) {
  constexpr std::array climb{"D", "E", "G", "A", "B"};
  const WeaponSound& own = SoundOfWeapon(type);
  Tune swing = Cry("SE_swing", {}, 480);
  swing.voices = own.swing;
  swing.chords = climb[0];
  std::vector<Tune> tunes = TakesOf(swing);
  for (std::size_t blow = 0; blow < climb.size(); ++blow) {
    Tune hit = Cry(blow == 0 ? "SE_hit" : "SE_hit" + std::to_string(blow + 1), Played(Timbre::Drum, "C3", 0.35f, 0, 0.45f), 480);
    hit.voices.push_back(Played(Timbre::Snare, "G3", 0.35f, 0, 0.25f));
    hit.voices.insert(hit.voices.end(), own.hit.begin(), own.hit.end());
    hit.chords = climb[blow];
    hit.volume = 1.4f;  // nothing in a fight is more important
    tunes.push_back(std::move(hit));
  }
  return tunes;
}

struct ElementSound {
  const char* chord;
  Timbre instrument;
  int octave;
  float slide, volume;
  Voice noise;
};

ElementSound SoundOfElement(std::uint32_t element) {
  using enum Timbre;
  const ElementSound byElement[] = {
      {"A", Bell, 5, 0, 0.16f, Played(Wind, "A6/0.5", 0.4f, 0, 0.07f)},                            // none: lantern light
      {"D", Brass, 3, 0, 0.16f, Played(Snare, "A2/0.7 D3/0.4 A2/0.9 F3/0.5 D3", 0.3f, 0, 0.12f)},  // red crackles
      {"F", Bell, 5, 0, 0.15f, Played(String, "F4/0.7 C5/0.6 A4/0.8 F5", 0.09f, 9, 0.2f)},         // blue bubbles
      {"G", Flute, 5, 0, 0.13f, Played(Wind, "G5/1.5", 0.45f, 1.5f, 0.16f)},                       // green blows
      {"E", String, 5, 0, 0.2f, Played(Noise, "C6/0.3 C6/0.8 C6/0.3 C6/0.3 C6", 0.2f, 0, 0.16f)},  // yellow sparks
      {"C#m", Singer, 3, -0.3f, 0.2f, Played(Wind, "C#4/2", 0.5f, -1, 0.16f)},                     // purple chants
  };
  return byElement[element < std::size(byElement) ? element : 0];
}

// In beats of a tenth of a second.
struct SkillFigure {
  const char* steps;  // of the element's chord
  std::vector<Voice> weight;
  float volume = 1;
};

SkillFigure FigureOf(SkillSound sound) {
  using enum Timbre;
  switch (sound) {
    case SkillSound::Gather: return {"0 1 2 3", {Played(Wind, "C4/4", 0.15f, 5, 0.16f)}, 0.7f};
    case SkillSound::Flurry: return {"3/0.5", {Played(Drum, "A3", 0.2f, 0, 0.3f), Played(Snare, "A4", 0.25f, 0, 0.15f)}, 0.6f};
    case SkillSound::Cleave: return {"3/0.4 0+2/2", {Played(Wind, "C7/0.3", 0.3f, -8, 0.25f), Played(Drum, "-/0.3 G2", 0.55f, 0, 0.45f)}};
    case SkillSound::Whirl:
      return {"0/0.6 2/0.6 3/0.6 2/0.6 4/2", {Played(Wind, "C5 E5 G5", 0.25f, 4, 0.22f), Played(Drum, "A2", 0.5f, 0, 0.35f)}};
    case SkillSound::Thrust: return {"5/0.3 -/0.5 3/2", {Played(Wind, "C5/0.9", 0.1f, 7, 0.3f), Played(Drum, "-/0.8 C3", 0.45f, 0, 0.45f)}};
    case SkillSound::Shot: return {"5/0.5 3/0.5 2/1.5", {Played(Snare, "E3", 0.55f, -4, 0.3f), Played(Wind, "C7/0.2", 0.55f, -4, 0.2f)}};
    case SkillSound::Blast: return {"0+2/1.5 5/0.7 4/0.7 3", {Played(Drum, "E2", 0.7f, 0, 0.45f), Played(Wind, "C4/0.2", 0.7f, -2, 0.3f)}};
    case SkillSound::Heal: return {"5/0.8 4/0.8 3/0.8 4/0.8 6/2", {Played(Flute, "3+4/5", 0.3f, 0, 0.06f)}, 0.85f};
    case SkillSound::Bless: break;
  }
  return {"0/0.8 2/0.8 3+4/3", {Played(Drum, "A2", 0.45f, 0, 0.3f), Played(Bell, "-/1.6 6", 0.5f, 0, 0.12f)}, 0.85f};
}

Tune SoundOfSkill(SkillSound sound, const ElementSound& element) {
  const SkillFigure figure = FigureOf(sound);
  const bool isBrief = sound == SkillSound::Flurry;  // it comes a dozen times a second
  Voice melody = Played(element.instrument, figure.steps, isBrief ? 0.15f : 0.45f, element.slide, element.volume);
  melody.octave = element.octave;
  Tune tune = Cry(CueOf(sound), std::move(melody), 600);
  tune.voices.insert(tune.voices.end(), figure.weight.begin(), figure.weight.end());
  if (!isBrief) tune.voices.push_back(element.noise);
  tune.chords = element.chord;
  tune.volume = figure.volume;
  tune.hall = isBrief ? 0 : 0.4f;
  return tune;
}

// With the last blow of a chain.
std::vector<Tune> SoundsOfBlows(const ElementSound& element) {
  Voice note = Played(element.instrument, "3/0.6", 0.2f, element.slide, element.volume);
  note.octave = element.octave;
  Tune tune = Cry("SE_blow", std::move(note), 900);
  tune.voices.push_back(element.noise);
  tune.chords = element.chord;
  return {tune};
}

std::vector<Tune> SoundsOfEnemy(std::uint32_t race) {
  const auto growl = [&](const char* name, const char* notes, float slide) {
    Voice voice;
    voice.timbre = race % 2 ? Timbre::Singer : Timbre::Brass;  // some have a throat, some a beak
    voice.notes = notes;
    voice.octave = race % 2 ? 2 : 3;
    voice.volume = race % 2 ? 0.28f : 0.2f;
    voice.rings = 0.3f;
    voice.slide = slide;
    voice.throat = 0.65f + 0.1f * static_cast<float>(race % 7);
    Tune tune = Cry(name, std::move(voice), 300 + 30 * static_cast<float>(race % 5));
    tune.voices.push_back(Played(Timbre::Wind, "G5/0.3", 0.2f, slide * 2, 0.3f));
    tune.chords = keys[race % keys.size()];
    return tune;
  };
  // The ground turns red: the same for all, and above all that is played then.
  Tune warning = Cry("SE_warn", Played(Timbre::Mallet, "F#6/0.5 B6", 0.35f, 0, 0.2f), 480);
  warning.voices.push_back(Played(Timbre::Bell, "F#6/0.5 B6", 0.15f, 0, 0.08f));
  return {growl("SE_attack", "1 0", -1), growl("SE_damage", "2", -2), growl("SE_dead", "2 1 0", -2), growl("SE_appear", "0 1 2", 1),
          warning};
}

// What a sheet holds follows from its name, and from the names and keys of its cues.
void PlanSheet(BundleBuild& bundles, const std::string& name, std::vector<Tune> tunes) {
  Recipe recipe("sheet");
  for (const Tune& tune : tunes) recipe.Add(tune.name).Add(tune.chords);
  bundles.AddFile(name, recipe, [tunes = std::move(tunes)] { return MakeSheet(tunes); });
}

// With the sheet that its user finds by the tag.
void PlanPackage(BundleBuild& bundles, const std::string& package, const std::string& tag, const std::string& sheet,
                 std::vector<Tune> tunes) {
  PlanSheet(bundles, sheet + ".sheet.bytes", std::move(tunes));
  bundles.AddContent(package, "type: CueSheetPackage\nCueSheets: [{Tag: " + tag + ", BankFile: " + sheet + ".sheet.bytes}]\n");
}

}  // namespace

const std::set<std::string>& SoundsOfFigures() {
  static const std::set<std::string> all = [] {
    const std::pair<std::string, std::vector<Tune>> sheets[] = {{"cv", VoiceOf(0, false)},
                                                                {"weapon", SoundsOfWeapon(1)},
                                                                {"element", SoundsOfBlows(SoundOfElement(0))},
                                                                {"enemy", SoundsOfEnemy(0)}};
    std::set<std::string> sounds;
    for (const auto& [tag, tunes] : sheets)
      for (const Tune& tune : tunes) sounds.insert(tag + '/' + tune.name);
    return sounds;
  }();
  return all;
}

std::string TakeOf(const std::string& cue, int turn) {
  const int take = turn % static_cast<int>(std::size(raisedOfTakes));
  return take == 0 ? cue : cue + std::to_string(take + 1);
}

std::string SkillSheetTag(std::uint32_t motion) { return "skill" + std::to_string(motion); }

std::string CueOf(SkillSound sound) { return "SE_" + std::string(EnumNamesOf(sound)[static_cast<std::size_t>(sound)].Name); }

void PlanVoice(BundleBuild& bundles, const std::string& package, std::uint32_t person, bool isWoman) {
  PlanPackage(bundles, package, "cv", "soundassets/voices/ch_" + std::to_string(person), VoiceOf(person, isWoman));
}

void PlanWeaponSounds(BundleBuild& bundles, const std::string& package, std::uint32_t type) {
  PlanPackage(bundles, package, "weapon", "soundassets/weapons/we_" + std::to_string(type), SoundsOfWeapon(type));
}

void PlanSkillSounds(BundleBuild& bundles, const std::string& package, std::uint32_t motion, std::uint32_t element,
                     const std::set<SkillSound>& sounds) {
  std::vector<Tune> tunes;
  for (const SkillSound sound : sounds) tunes.push_back(SoundOfSkill(sound, SoundOfElement(element)));
  PlanPackage(bundles, package, SkillSheetTag(motion), "soundassets/skills/sk_" + std::to_string(motion), std::move(tunes));
}

void PlanElementSounds(BundleBuild& bundles, const std::string& package, std::uint32_t element) {
  PlanPackage(bundles, package, "element", "soundassets/elements/el_" + std::to_string(element), SoundsOfBlows(SoundOfElement(element)));
}

void PlanEnemySounds(BundleBuild& bundles, const std::string& sheet, std::uint32_t race) { PlanSheet(bundles, sheet, SoundsOfEnemy(race)); }

}  // namespace Radez::QV::Tools
