/*
 * Keeps a list of all targets by name and runs their functions, each time between the setting up
 * and clearing away of process-wide state. Targets add themselves when they are constructed, so a
 * run depends on the clock, folders and log that FreshProcess provides, and not on earlier inputs.
 * Insist and TakeUntil serve the targets themselves.
 */
#include "tests/fuzz/targets/Target.h"

#include "engine/data/WallClock.h"
#include "tests/support/TemporaryFolders.h"

namespace Radez::QV::Fuzz {
namespace {

std::map<std::string_view, const Target*>& Targets() {
  // Made at the first registration, whichever source file is initialized first, and not deleted,
  // so that it outlasts all static objects.
  static auto* targets = new std::map<std::string_view, const Target*>();
  return *targets;
}

struct FreshProcess {
  FreshProcess() { Engine::WallClock::SetForTests(Engine::DateTime::Of(2026, 5, 1, 12, 0, 0, Engine::ClockKind::Universal), "Asia/Tokyo"); }
  ~FreshProcess() {
    // Held in an optional so that the folders go before the singles are reset; as a plain member
    // they would go after.
    Folders.reset();
    Engine::ResetSingles();
  }

  Engine::Log::Recording Log;
  std::optional<Engine::TemporaryFolders> Folders{std::in_place};
};

}  // namespace

// Keeps the address, so a target must live as long as the list is used. With a name given twice,
// the first one stays.
Target::Target(Parts parts) : parts(parts) { Targets().emplace(parts.Name, this); }
const std::map<std::string_view, const Target*>& Target::All() { return Targets(); }

Inputs Target::Seeds() const {
  const FreshProcess process;
  return parts.Seeds();
}

bool Target::Read(std::string_view input) const {
  FreshProcess process;
  const bool isTaken = parts.Read(input);
  // An exception that was caught and merely logged is a finding too.
  for (const Engine::Log::Recording::Entry& entry : process.Log.Take())
    Insist(!entry.IsException || parts.AllowsUnhandledErrors, entry.Text.c_str());
  return isTaken;
}

bool Target::Mutate(std::string& input, Luck& luck) const {
  if (parts.Mutate) parts.Mutate(input, luck);
  return parts.Mutate;
}

void Insist(bool isSo, const char* sentence) {
  // Of no class that anybody catches.
  struct Finding : std::exception {
    explicit Finding(const char* sentence) : Sentence(sentence) {}
    const char* what() const noexcept override { return Sentence.c_str(); }
    // A copy, because the text may belong to a log entry that is gone by the time the exception is
    // caught.
    std::string Sentence;
  };
  if (!isSo) throw Finding(sentence);
}

std::string_view TakeUntil(std::string_view& text, char mark) {
  const std::string_view head = text.substr(0, text.find(mark));
  // Drops the mark as well: "a b" gives "a" and leaves "b". Without a mark the head is the whole
  // text, and nothing is left.
  text.remove_prefix(std::min(head.size() + 1, text.size()));
  return head;
}

std::string Joined(std::string_view head, std::span<const std::byte> body) {
  return std::string(head) + '\n' + std::string(Engine::AsText(body));
}

}  // namespace Radez::QV::Fuzz
