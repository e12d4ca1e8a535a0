// Writes a contact sheet of what the packer has made: figures, clips, effects, maps.
#include <iostream>

#include "engine/data/Localization.h"
#include "engine/data/content/Content.h"
#include "tools/viewer/Studio.h"

namespace {

using namespace Radez::QV::Viewer;

constexpr std::string_view usage = R"(viewer [OPTION VALUE]... BUNDLE...

A bundle is named by the end of its name, with * and ?: 'quelms/ch_*', 'ef_slash_*'; what lies inside of one by
'effectspawner.quelm#Hit*'. Options hold for the bundles after them.
  --out FILE           the sheet, as PNG (sheet.png)
  --cell WxH           the size of one picture (240x300)
  --columns N          pictures in a row (8)
  --view VIEW+VIEW...  front, side, back, turned, battle, top, or PITCH,YAW[,DISTANCE[,X,Y,Z]] (turned)
  --frames N           so many pictures over the length of the clip or effect
  --seconds S          or over this time
  --lift M, --scale F  holds it above the floor; makes it larger
  --controller BUNDLE  what moves the figure
  --state NAME+NAME... of the controller; Move:Velocity=1 sets a parameter too
  --skill BUNDLE       a hero's skill, for the states ActiveSkillStart1, ActiveSkillLoop1 and ActiveSkillEnd1
  --hold BUNDLE@BONE   puts a weapon into a hand
)";

// An empty text gives no words at all, and a mark at the very end adds no empty one: "a,b," gives
// "a" and "b". A doubled mark does leave an empty word between.
std::vector<std::string> Split(const std::string& text, char mark) {
  std::vector<std::string> words;
  std::istringstream stream(text);
  for (std::string word; std::getline(stream, word, mark);) words.push_back(word);
  return words;
}

// A known name wins; anything else is read as numbers. "10,90,5" is pitch 10, yaw 90 and distance
// 5, with the target left open. Fewer than two numbers, or a target that is begun but lacks one of
// its three, raises out_of_range from `at`, and a word that is no number raises invalid_argument.
Angle ReadAngle(const std::string& text) {
  static const std::map<std::string, Angle> named{{"front", {5, 180}},   {"side", {5, 270}},    {"back", {5, 0}},
                                                  {"turned", {14, 205}}, {"battle", {38, 160}}, {"top", {89, 0}}};
  if (named.contains(text)) return named.at(text);
  std::vector<float> numbers;
  for (const std::string& word : Split(text, ',')) numbers.push_back(std::stof(word));
  Angle angle{numbers.at(0), numbers.at(1)};
  if (numbers.size() > 2) angle.distance = numbers[2];
  if (numbers.size() > 3) angle.target = {numbers[3], numbers.at(4), numbers.at(5)};
  return angle;
}

struct Order {
  Engine::Path out = "sheet.png";
  glm::ivec2 cell{240, 300};
  int columns = 8;
  std::vector<std::pair<std::string, Wishes>> subjects;
};

// Options gather in `wishes`, and each pattern takes a copy of it as it stands then. After
// "--frames 4 A --lift 1 B", B has four frames too, but A is not lifted. `out`, `cell` and
// `columns` belong to the whole order, so their last value counts, wherever it stands.
Order Read(const std::vector<std::string>& arguments) {
  Order order;
  Wishes wishes{.angles = {ReadAngle("turned")}};
  for (std::size_t i = 0; i < arguments.size(); ++i) {
    const std::string& name = arguments[i];
    if (!name.starts_with("--")) {
      order.subjects.emplace_back(name, wishes);
      continue;
    }
    // Each option takes the next argument, whatever it looks like. If there is none, `at` raises
    // out_of_range.
    const std::string& value = arguments.at(++i);
    if (name == "--out") {
      order.out = value;
    } else if (name == "--cell") {
      // `stoi` stops at the "x", so "240x300" gives 240 directly; the height is the second word.
      order.cell = {std::stoi(value), std::stoi(Split(value, 'x').at(1))};
    } else if (name == "--columns") {
      order.columns = std::stoi(value);
    } else if (name == "--view") {
      // The views replace the earlier ones, the default "turned" among them.
      wishes.angles.clear();
      for (const std::string& view : Split(value, '+')) wishes.angles.push_back(ReadAngle(view));
    } else if (name == "--frames") {
      wishes.frames = std::stoi(value);
    } else if (name == "--seconds") {
      wishes.seconds = std::stof(value);
    } else if (name == "--lift") {
      wishes.lift = std::stof(value);
    } else if (name == "--scale") {
      wishes.scale = std::stof(value);
    } else if (name == "--controller") {
      // Another controller usually means another figure, so weapons and skill are dropped.
      // "--hold" and "--skill" therefore have to stand after "--controller"; states and views
      // stay.
      wishes.controller = value;
      wishes.held.clear();
      wishes.skill.clear();
    } else if (name == "--skill") {
      wishes.skill = value;
    } else if (name == "--state") {
      wishes.states = Split(value, '+');
    } else if (name == "--hold") {
      // Weapons add up, unlike states, which are replaced. Without an "@" the second `at` raises
      // out_of_range.
      wishes.held.emplace_back(Split(value, '@').at(0), Split(value, '@').at(1));
    } else {
      throw std::invalid_argument(name);
    }
  }
  return order;
}

// The shelf has to be made before the studio, which keeps a reference to it, and so it is also
// destroyed after it. The file is written last: if one subject fails, no sheet is written.
void Write(const Order& order) {
  Engine::Folders::UseApplication("viewer");
  Engine::Content::Open({"tools/viewer/content", "content", "build/content"});
  Engine::Localization::Use("en");
  Shelf shelf("build/content");
  Studio studio(shelf, order.cell);
  for (const auto& [pattern, wishes] : order.subjects)
    for (const std::string& name : shelf.Matching(pattern)) studio.Photograph(name, wishes);
  Engine::WriteFile(order.out, Engine::EncodePng(studio.Sheet(order.columns)));
}

}  // namespace

int main(int count, char** arguments) {
  Order order;
  // Both invalid_argument and out_of_range are logic errors, so each mistake in the arguments ends
  // here. Clearing the subjects then leads to the usage text, as when no bundle was named.
  try {
    order = Read({arguments + 1, arguments + count});
  } catch (const std::logic_error&) { order.subjects.clear(); }
  if (order.subjects.empty()) {
    std::cerr << usage;
    return 1;
  }
  try {
    Write(order);
    return 0;
  } catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
  }
}
