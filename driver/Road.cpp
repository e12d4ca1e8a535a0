/*
 * Runs roads: a line is split into words, the first word finds a registered step, and the rest are
 * its arguments. Go does this for a whole text; Follow hands it a file with the arguments filled
 * in, and Obey hands it one line of the standard input at a time. Steps register themselves while
 * the program's static objects are made, before any road runs. A step may follow another road, so
 * an error gets its place in the innermost one and passes through the outer ones unchanged.
 */
#include "driver/Road.h"

#include <poll.h>
#include <unistd.h>

#include <iostream>

namespace Radez::QV::Roads {
namespace {

std::map<std::string_view, Step::Action>& KnownSteps() {
  // Made at the first call, because steps in other files may register before this file's own
  // statics would exist. The keys are views, so a step's name must outlive the map, as a literal
  // does.
  static std::map<std::string_view, Step::Action> steps;
  return steps;
}

Words Split(std::string_view line) {
  std::vector<std::string> words;
  bool isQuoted = false, isInWord = false;
  for (const char letter : line) {
    // A '#' opens a comment only between words: "tap Item#2 # the second" gives "tap" and
    // "Item#2".
    if (letter == '#' && !isInWord) break;
    if (letter == '"') isQuoted = !isQuoted;
    const bool wasInWord = std::exchange(isInWord, isQuoted || letter != ' ');
    if (isInWord && !wasInWord) words.emplace_back();
    if (isInWord) words.back() += letter;
  }
  return Words(std::move(words));
}

// It has its place already, in a road that this one follows.
struct PlacedMishap : Mishap {
  using Mishap::Mishap;
};

}  // namespace

const std::string& Words::operator[](std::size_t index) const {
  if (index >= Count()) throw Mishap("a word is missing");
  return words[index];
}

std::string Words::Text(std::size_t index) const {
  const std::string& word = (*this)[index];
  return word.size() >= 2 && word.front() == '"' ? word.substr(1, word.size() - 2) : word;
}

double Words::Number(std::size_t index) const {
  const auto number = Engine::Parse<double>((*this)[index]);
  if (!number) throw Mishap(words[index] + " is no number");
  return *number;
}

// emplace keeps the first step of a name; a second one with the same name is ignored.
Step::Step(std::string_view name, Action action) { KnownSteps().emplace(name, action); }

void Go(Driver& driver, std::string_view steps, const std::string& name) {
  std::istringstream lines{std::string(steps)};
  int number = 0;
  for (std::string line; std::getline(lines, line);) {
    ++number;
    const Words words = Split(line);
    if (words.Count() == 0) continue;
    try {
      const auto step = KnownSteps().find(words[0]);
      if (step == KnownSteps().end()) throw Mishap("there is no such step");
      step->second(driver, words.From(1));
    } catch (const PlacedMishap&) { throw; } catch (const std::exception& error) {
      throw PlacedMishap(
          Engine::Format("{0}:{1}: {2}: {3}\n{4}", name, number, line, error.what(), driver.IsRunning() ? Sight::Describe() : ""));
    }
  }
}

void Follow(Driver& driver, std::string_view name, const Words& arguments) {
  const std::string file = name.ends_with(".road") ? std::string(name) : "tests/roads/" + std::string(name) + ".road";
  std::string steps = Engine::ReadText(driver.House() / file);
  for (std::size_t index = 0; index < arguments.Count(); ++index) {
    const std::string mark = "$" + std::to_string(index + 1);
    // The search goes on behind the inserted text, so an argument that holds "$1" itself cannot
    // make the loop endless.
    for (std::size_t at = 0; (at = steps.find(mark, at)) != std::string::npos; at += arguments[index].size())
      steps.replace(at, mark.size(), arguments[index]);
  }
  Go(driver, steps, file);
}

void Obey(Driver& driver) {
  std::setvbuf(stdin, nullptr, _IONBF, 0);  // a line that waits in a buffer is not seen to wait
  pollfd input{.fd = STDIN_FILENO, .events = POLLIN};
  // The game gets frames as long as no input waits. The end of the input also wakes poll, and
  // getline then fails and ends the loop.
  for (std::string line;;) {
    while (driver.IsRunning() && poll(&input, 1, 0) <= 0) driver.Frames();
    if (!std::getline(std::cin, line)) return;
    Go(driver, line, "input");
    std::cout << "done" << std::endl;
  }
}

}  // namespace Radez::QV::Roads
