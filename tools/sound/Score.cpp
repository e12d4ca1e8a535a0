#include "tools/sound/Score.h"

#include "engine/data/Errors.h"
#include "engine/data/Text.h"

namespace Radez::QV::Tools {
namespace {

using Engine::FormatError;

constexpr int octaveSteps = 12;

// Takes it off the front of the text.
int TakeStep(std::string_view& text) {
  static constexpr std::string_view letters = "C D EF G A B";
  const std::size_t step = text.empty() || text[0] == ' ' ? std::string_view::npos : letters.find(text[0]);
  if (step == std::string_view::npos) throw FormatError(std::string(text), "this is no note");
  text.remove_prefix(1);
  const int shift = text.starts_with('#') ? 1 : text.starts_with('b') ? -1 : 0;
  if (shift != 0) text.remove_prefix(1);
  return static_cast<int>(step) + shift;
}

// The beats behind a word's slash, which goes.
float TakeLength(std::string& word, float otherwise) {
  const auto slash = word.find('/');
  if (slash == std::string::npos) return otherwise;
  const float length = Engine::Parse<float>(word.substr(slash + 1)).value_or(0);
  if (!(length > 0)) throw FormatError(word, "expected its beats behind the slash");
  word.resize(slash);
  return length;
}

std::vector<std::string> WordsOf(const std::string& text, char part) {
  std::istringstream stream(text);
  std::vector<std::string> words;
  bool isMeant = true;
  for (std::string word; stream >> word;)
    if (word.starts_with('['))
      isMeant = word.find(part) != std::string::npos;
    else if (isMeant)
      words.push_back(word);
  return words;
}

struct Chord {
  float Start = 0, Length = 0;
  int Root = 0, Bass = 0;
  std::array<int, 4> Tones{};  // above its root; the last is its colour
};

Chord ReadChord(std::string word, float start, float bar) {
  static const std::map<std::string, std::array<int, 4>, std::less<>> kinds{
      {"", {0, 4, 7, 12}},   {"m", {0, 3, 7, 12}},   {"7", {0, 4, 7, 10}},  {"m7", {0, 3, 7, 10}},
      {"M7", {0, 4, 7, 11}}, {"6", {0, 4, 7, 9}},    {"m6", {0, 3, 7, 9}},  {"9", {0, 4, 7, 14}},
      {"m9", {0, 3, 7, 14}}, {"sus", {0, 5, 7, 12}}, {"dim", {0, 3, 6, 9}}, {"aug", {0, 4, 8, 12}}};
  Chord chord{.Start = start, .Length = TakeLength(word, bar)};
  std::string_view rest = word;
  chord.Root = chord.Bass = TakeStep(rest);
  if (const auto colon = rest.find(':'); colon != std::string_view::npos) {
    std::string_view bass = rest.substr(colon + 1);
    chord.Bass = TakeStep(bass);
    rest = rest.substr(0, colon);
  }
  const auto kind = kinds.find(rest);
  if (kind == kinds.end()) throw FormatError(word, "there is no such chord");
  chord.Tones = kind->second;
  return chord;
}

int KeyOf(std::string_view name, const Voice& voice, const Chord* chord) {
  const bool isStep = !name.empty() && (std::isdigit(static_cast<unsigned char>(name[0])) || name == "s" || name == "b");
  if (!isStep) {
    const int step = TakeStep(name);
    return Engine::Parse<int>(name).value_or(voice.octave) * octaveSteps + step;
  }
  if (!chord) throw FormatError(std::string(name), "there is no chord to this step");
  const int floor = voice.octave * octaveSteps;
  if (name == "b") return floor + chord->Bass;
  const int step = name == "s" ? 3 : Engine::Parse<int>(name).value_or(0);
  const int above =
      chord->Root + (name == "s" ? chord->Tones[3] : chord->Tones[static_cast<std::size_t>(step % 3)] + step / 3 * octaveSteps);
  return floor + (voice.isNear ? above % octaveSteps : above);
}

float WeightAt(float beat, int bar) {
  const float inBar = std::fmod(beat + 0.01f, static_cast<float>(bar));
  if (inBar < 0.1f) return 1;
  if (std::fmod(inBar, 1.0f) < 0.1f) return 0.86f;
  return std::fmod(inBar, 0.5f) < 0.1f ? 0.78f : 0.68f;
}

bool IsNear(float a, float b) { return std::abs(a - b) < 0.02f; }

}  // namespace

Score ReadScore(const Tune& tune, const Voice& voice) {
  const auto bar = static_cast<float>(tune.bar);
  Score score;
  for (const char part : tune.form) {
    if (part == ' ') continue;
    std::vector<Chord> chords;
    float length = 0;
    for (const std::string& word : WordsOf(tune.chords, part)) length += chords.emplace_back(ReadChord(word, length, bar)).Length;
    const std::vector<std::string> words = WordsOf(voice.notes, part);
    const float start = score.Beats;
    float beat = 0;
    const auto read = [&](std::string word) {
      if (word == "|") {
        if (IsNear(std::remainder(beat, bar), 0)) return;
        throw FormatError(tune.name, Engine::Format("bar {0} of part {1} has not {2} beats", std::lround(beat / bar), part, tune.bar));
      }
      const float span = TakeLength(word, 1);
      const float accent = word.ends_with('!') ? 1.35f : word.ends_with('.') ? 0.5f : 1;
      if (accent != 1) word.pop_back();
      const auto chord = std::ranges::find_if(chords, [&](const Chord& each) { return beat < each.Start + each.Length - 0.01f; });
      const bool isLate = tune.swing > 0 && IsNear(std::fmod(beat, 1.0f), 0.5f);
      const Chord* now = chord != chords.end() ? &*chord : chords.empty() ? nullptr : &chords.back();
      const Note note{.Start = start + beat + (isLate ? tune.swing : 0),
                      .Length = span,
                      .Key = 0,
                      .Weight = tune.isMusic ? accent * WeightAt(beat, tune.bar) : accent};
      std::set<int> keys;  // where a chord has no colour of its own, its root is not struck twice
      std::istringstream together(word);
      for (std::string name; std::getline(together, name, '+') && name != "-";) keys.insert(KeyOf(name, voice, now) + tune.raised);
      for (const int key : keys) score.Notes.emplace_back(note).Key = key;
      beat += span;
    };
    do std::ranges::for_each(words, read);
    while (tune.isMusic && !words.empty() && beat > 0 && beat < length - 0.02f);
    if (tune.isMusic && !words.empty() && !IsNear(beat, length))
      throw FormatError(tune.name, Engine::Format("a voice has {0} beats for the {1} of part {2}", beat, length, part));
    score.Beats += tune.isMusic ? length : beat;
  }
  return score;
}

}  // namespace Radez::QV::Tools
