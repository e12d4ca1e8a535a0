#pragma once
// One way by which data comes in from outside, for the fuzzer and for the tests. A target announces itself:
//
//   const Target links({.Name = "links", .Seeds = SharedLinks, .Read = FollowLink});
#include <map>
#include <random>
#include <string>
#include <vector>

#include "engine/data/Files.h"

namespace Radez::QV::Fuzz {

using Inputs = std::vector<std::string>;
using Luck = std::mt19937;

class Target {
public:
  struct Parts {
    std::string_view Name;
    Inputs (*Seeds)();  // made of real data
    // False when the input was turned down, in a way that the real caller is ready for. Whatever it raises is a finding.
    bool (*Read)(std::string_view input);
    // A change that keeps the form, for inputs that few changes of single bytes would leave readable.
    void (*Mutate)(std::string& input, Luck& luck) = nullptr;
    // Components may raise over senseless values; elsewhere an error that nobody handles is a finding too.
    bool AllowsUnhandledErrors = false;
  };
  explicit Target(Parts parts);
  static const std::map<std::string_view, const Target*>& All();

  // Each of these finds a process that has used nothing, empty folders and a clock that stands.
  Inputs Seeds() const;
  bool Read(std::string_view input) const;

  bool Mutate(std::string& input, Luck& luck) const;  // false: it knows no better than the fuzzer

private:
  Parts parts;
};

// Raises a finding.
void Insist(bool isSo, const char* sentence);

// What stands before the mark; the text goes on behind it.
std::string_view TakeUntil(std::string_view& text, char mark);
std::string Joined(std::string_view head, std::span<const std::byte> body);  // the head on a line of its own

// What the packer made, from the folder of the house.
inline const Engine::Path PackedContent = "build/content";

}  // namespace Radez::QV::Fuzz
