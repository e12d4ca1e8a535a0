#pragma once
// A road is a way through the game, written down as a short text: a step a line. tests/roads/README.md lists the steps. A step announces
// itself:
//
//   const Step back("back", [](Driver& driver, const Words&) { driver.PressBack(); });
#include "driver/Driver.h"

namespace Radez::QV::Roads {

// What stands behind a step's name. Blanks part words, except between quotes, which stay.
class Words {
public:
  explicit Words(std::vector<std::string> words) : words(std::move(words)) {}

  std::size_t Count() const { return words.size(); }
  bool Says(std::size_t index, std::string_view word) const { return index < Count() && words[index] == word; }
  // These raise a Mishap when the word is missing, or of another kind.
  const std::string& operator[](std::size_t index) const;
  std::string Text(std::size_t index) const;  // without its quotes
  double Number(std::size_t index) const;
  double Number(std::size_t index, double otherwise) const { return index < Count() ? Number(index) : otherwise; }
  Words From(std::size_t index) const { return Words({words.begin() + static_cast<long>(std::min(index, Count())), words.end()}); }

private:
  std::vector<std::string> words;
};

struct Step {
  using Action = void (*)(Driver& driver, const Words& words);
  Step(std::string_view name, Action action);
};

// Goes the steps of a text. A Mishap names the line, and says what stood there.
void Go(Driver& driver, std::string_view steps, const std::string& name = "road");
// Those of tests/roads/NAME.road, or of a path that ends so, in which $1, $2... stand for the arguments.
void Follow(Driver& driver, std::string_view name, const Words& arguments = Words({}));
// Those that come on the standard input, until it ends; after each it prints "done". The game runs on between them.
void Obey(Driver& driver);

}  // namespace Radez::QV::Roads
