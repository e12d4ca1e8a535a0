/*
 * Turns the text of a tune into notes with a start, a length and a key. The form is read first: it
 * lays the parts end to end, and their chords decide how long each one is. A reader then follows
 * one voice through these parts, moving `beat` on word by word and asking which chord sounds
 * there. Names that go by the chord get their key from it, others are fixed notes. Text that does
 * not fit ends in a FormatError.
 */
#include "tools/sound/Score.h"

#include "engine/data/Errors.h"
#include "engine/data/Text.h"

namespace Radez::QV::Tools {
namespace {

using Engine::FormatError;

constexpr int octaveSteps = 12;
constexpr float endless = std::numeric_limits<float>::infinity();

// Takes it off the front of the text.
int TakeStep(std::string_view& text) {
  // The place of a letter is its half steps above C: D is 2, F is 5, B is 11. A space would be
  // found here too, so it is refused first.
  static constexpr std::string_view letters = "C D EF G A B";
  const std::size_t step = text.empty() || text[0] == ' ' ? std::string_view::npos : letters.find(text[0]);
  if (step == std::string_view::npos) throw FormatError(std::string(text), "this is no note");
  text.remove_prefix(1);
  const int shift = text.starts_with('#') ? 1 : text.starts_with('b') ? -1 : 0;
  if (shift != 0) text.remove_prefix(1);
  // May leave the octave: "Cb" is -1 and "B#" is 12. Chords are folded back in ReadForm; for a
  // note it rightly means the neighbouring octave.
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

// Each word is a copy, because TakeLength cuts it. "C/2 D | -" has 4 beats: 2, 1, none for the
// bar, and 1 for the rest.
float BeatsOf(std::span<const std::string> words) {
  float beats = 0;
  for (std::string word : words) beats += word == "|" ? 0 : TakeLength(word, 1);
  return beats;
}

// A word such as "[AB]" says for which parts the following words are meant, until the next
// bracket. Words before the first bracket are for every part.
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

// Start and Length are in beats from the start of the piece. A Length of 0 stands for no chord at
// all.
struct Chord {
  float Start = 0, Length = 0;
  int Root = 0, Bass = 0;
  std::array<int, 4> Tones{};  // above its root; the last is its colour

  float End() const { return Start + Length; }
  bool Holds(int tone) const {
    return std::ranges::any_of(Tones, [&](int each) { return (Root + each - tone) % octaveSteps == 0; });
  }
};

// "Am7:G/2" is 2 beats long, with root 9, bass 7 and the tones of "m7". The length must go first,
// since `rest` looks into the word that remains. Without a colon the bass is the root.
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

// A step from where the bass goes next, on the way there, in the scale of the chords about it; otherwise that one's fifth.
int StepTowards(const Chord& now, const Chord& next) {
  const int way = next.Bass < now.Bass ? -1 : 1;
  // Tries the near side of the goal first, then beyond it. From C to F, `way` is 1 and the first
  // try is 4, an E, which the C chord holds.
  for (const int gap : {-way, -2 * way, way, 2 * way}) {
    const int tone = next.Bass + gap;
    if (tone != now.Bass && (now.Holds(tone) || next.Holds(tone))) return tone;
  }
  return next.Bass - 5;
}

bool GoesByChord(std::string_view name) {
  return !name.empty() && (std::isdigit(static_cast<unsigned char>(name[0])) || name == "s" || name == "b" || name == ">");
}

// `chords` begin with the one that sounds, and the next.
int KeyOf(std::string_view name, const Voice& voice, std::span<const Chord, 2> chords) {
  const int floor = voice.octave * octaveSteps;
  if (!GoesByChord(name)) {
    const int step = TakeStep(name);
    // TakeStep has removed the letter and its sign, so only the octave is left: "Eb5" is 5 * 12 +
    // 3 = 63. Without a number the voice's own octave holds.
    return Engine::Parse<int>(name).value_or(voice.octave) * octaveSteps + step;
  }
  const Chord& chord = chords[0];
  if (name == ">") return floor + StepTowards(chord, chords[1]);
  if (name == "b") return floor + chord.Bass;
  const int step = name == "s" ? 3 : Engine::Parse<int>(name).value_or(0);
  // Numbers climb through the first three tones, an octave more for each three: "4" on a C chord
  // is 4 + 12 = 16. A near voice folds this into its octave, here to 4.
  const int above = chord.Root + (name == "s" ? chord.Tones[3] : chord.Tones[static_cast<std::size_t>(step % 3)] + step / 3 * octaveSteps);
  return floor + (voice.isNear ? above % octaveSteps : above);
}

// The 0.01 lets a beat that sums to 3.9999 count as the next one. In a bar of 4, beat 2 gets 0.86,
// beat 2.5 gets 0.78 and beat 2.25 gets 0.68.
float WeightAt(float beat, int bar) {
  const float inBar = std::fmod(beat + 0.01f, static_cast<float>(bar));
  if (inBar < 0.1f) return 1;
  if (std::fmod(inBar, 1.0f) < 0.1f) return 0.86f;
  return std::fmod(inBar, 0.5f) < 0.1f ? 0.78f : 0.68f;
}

// Lengths such as 0.333 do not add up to whole beats, so three of them still count as 1.
bool IsNear(float a, float b) { return std::abs(a - b) < 0.02f; }

// A part as it comes in the form: "B", "B+2" two half steps higher, "B/0.7" softer, "B/0.7>1" at first.
struct Passage {
  char Part = 0;
  int Raised = 0;
  float Start = 0, Length = 0, Loudness = 1, LastLoudness = 1;
  std::vector<Chord> Chords;

  float LoudnessAt(float beat) const { return std::lerp(Loudness, LastLoudness, (beat - Start) / Length); }
};

// "B+2/0.7>1" is cut from its end: first what follows ">", then the loudness behind the slash,
// then the half steps. A minus stays with its number, so "B-2" is lower.
std::vector<Passage> ReadForm(const Tune& tune) {
  std::vector<Passage> passages;
  float start = 0;
  std::istringstream form(tune.form);
  for (std::string word; form >> word;) {
    Passage& passage = passages.emplace_back();
    passage.Start = start;
    const auto grows = word.find('>');
    const std::string last = grows == std::string::npos ? "" : word.substr(grows + 1);
    word.resize(std::min(grows, word.size()));
    passage.Loudness = TakeLength(word, 1);
    passage.LastLoudness = last.empty() ? passage.Loudness : Engine::Parse<float>(last).value_or(0);
    if (!(passage.LastLoudness > 0)) throw FormatError(last, "expected how loud the part becomes");
    passage.Part = word[0];
    if (word.size() > 1) {
      const std::optional<int> raised = Engine::Parse<int>(word.substr(word[1] == '+' ? 2 : 1));
      if (!raised) throw FormatError(word, "expected a part, and by how many half steps it is higher");
      passage.Raised = *raised;
    }
    for (const std::string& name : WordsOf(tune.chords, passage.Part)) {
      Chord& chord = passage.Chords.emplace_back(ReadChord(name, start, static_cast<float>(tune.bar)));
      // The added octave keeps a lowered root from going below 0: C lowered by 2 is 10.
      chord.Root = (chord.Root + passage.Raised + octaveSteps) % octaveSteps;
      chord.Bass = (chord.Bass + passage.Raised + octaveSteps) % octaveSteps;
      start = chord.End();
    }
    passage.Length = start - passage.Start;
  }
  return passages;
}

// Follows one voice through the form.
class Reader {
public:
  Reader(const Tune& tune, const Voice& voice) : tune(tune), voice(voice) {
    for (const Passage& passage : passages) chords.insert(chords.end(), passage.Chords.begin(), passage.Chords.end());
  }

  Score Read() {
    for (const Passage& passage : passages) Read(passage);
    return std::move(score);
  }

private:
  // Words before "~" repeat until only the ending fits. In 16 beats with an ending of 4, a figure
  // of 2 beats comes six times.
  void Read(const Passage& passage) {
    const std::vector<std::string> words = WordsOf(voice.notes, passage.Part);
    const auto last = std::ranges::find(words, "~");
    const std::span figure(words.begin(), last), ending(last == words.end() ? last : last + 1, words.end());
    // Without bars it is a figure, which may be cut off.
    const bool isFigure = tune.isMusic && std::ranges::count(figure, "|") == 0;
    goesWithBass = std::ranges::any_of(words, [](const std::string& word) { return word.starts_with('b'); });
    const float end = passage.Start + passage.Length, full = end - BeatsOf(ending);
    // For music this is the exact end of the part before, so small errors do not pile up.
    beat = score.Beats;
    do Read(figure, passage, isFigure ? full : endless);
    while (tune.isMusic && !figure.empty() && beat > passage.Start && beat < full - 0.02f);
    Read(ending, passage, endless);
    // A voice without words in this part is silent for its whole length.
    if (tune.isMusic && !words.empty() && !IsNear(beat, end))
      throw FormatError(
          tune.name, Engine::Format("a voice has {0} beats for the {1} of part {2}", beat - passage.Start, passage.Length, passage.Part));
    score.Beats = tune.isMusic ? end : beat;
  }

  void Read(std::span<const std::string> words, const Passage& passage, float until) {
    for (const std::string& word : words)
      if (word == "|")
        CheckBar(passage);
      else
        Read(word, passage, until - beat);
  }

  void CheckBar(const Passage& passage) const {
    const float inPart = beat - passage.Start;
    // `remainder` goes to the nearest bar: 3.999 of 4 beats gives -0.001, where `fmod` would give
    // 3.999.
    if (!IsNear(std::remainder(inPart, static_cast<float>(tune.bar)), 0))
      throw FormatError(tune.name, Engine::Format("bar {0} of part {1} has not {2} beats",
                                                  std::lround(inPart / static_cast<float>(tune.bar)), passage.Part, tune.bar));
  }

  // A word longer than its chord becomes several notes: "1/4" with 2 beats of chord left is two
  // notes of 2 beats, each with its own chord's key. At `most` 0 or less nothing is played.
  // Accents stand before the slash, as the length is cut off first.
  void Read(std::string word, const Passage& passage, float most) {
    float left = std::min(TakeLength(word, 1), most);
    const float accent = word.ends_with('!') ? 1.35f : word.ends_with('.') ? 0.5f : 1;
    if (accent != 1) word.pop_back();
    while (left > 0.01f) {
      const std::array<Chord, 2> now = ChordsNow();
      if (GoesByChord(word) && now[0].Length == 0) throw FormatError(word, "there is no chord to this step");
      // What goes by the chord goes on with the next one. The last lasts for ever.
      const float ofChord = now[0].End() - beat;
      const float span = GoesByChord(word) && ofChord > 0.01f ? std::min(left, ofChord) : left;
      // Swing moves only the start of the note; `beat` stays, so the bars still add up.
      const bool isLate = tune.swing > 0 && IsNear(std::fmod(beat, 1.0f), 0.5f);
      const float weight = tune.isMusic ? WeightAt(beat - passage.Start, tune.bar) * passage.LoudnessAt(beat) : 1;
      std::set<int> keys;  // where a chord has no colour of its own, its root is not struck twice
      // In a part where some word begins with "b", the whole word at the start of a chord gives
      // way to the bass. A rest stays a rest.
      const bool beginsChord = goesWithBass && GoesByChord(word) && IsNear(beat, now[0].Start);
      std::istringstream together(beginsChord ? "b" : word);
      // A rest adds no key, yet its beats pass below. Chords were raised with their part in
      // ReadForm, so only fixed notes get `passage.Raised` here.
      for (std::string name; std::getline(together, name, '+') && name != "-";)
        keys.insert(KeyOf(name, voice, now) + tune.raised + (GoesByChord(name) ? 0 : passage.Raised));
      for (const int key : keys)
        score.Notes.push_back({.Start = beat + (isLate ? tune.swing : 0), .Length = span, .Key = key, .Weight = accent * weight});
      beat += span;
      left -= span;
    }
  }

  // That of this beat and the next; the last leads back to the first.
  std::array<Chord, 2> ChordsNow() const {
    if (chords.empty()) return {};
    // A beat within 0.01 of a chord's end belongs to the next chord, so no sliver of a note is
    // left over.
    const auto now = std::ranges::find_if(chords, [&](const Chord& each) { return beat < each.End() - 0.01f; });
    if (now == chords.end()) return {chords.back(), chords.front()};
    return {*now, now + 1 == chords.end() ? chords.front() : now[1]};
  }

  const Tune& tune;
  const Voice& voice;
  // Built from `tune`, so it must be declared after it.
  const std::vector<Passage> passages = ReadForm(tune);
  // Joined across the parts, so that a bass can lead into the first chord of the next part.
  std::vector<Chord> chords;  // of the whole piece
  Score score;
  float beat = 0;
  bool goesWithBass = false;  // each chord begins with its bass
};

}  // namespace

Score ReadScore(const Tune& tune, const Voice& voice) { return Reader(tune, voice).Read(); }

}  // namespace Radez::QV::Tools
