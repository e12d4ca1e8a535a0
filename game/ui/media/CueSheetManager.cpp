/*
 * Keeps one table of loaded cue sheets by name, shared by the whole program. Both AddCueSheet
 * overloads go through one template, which looks in the table first and runs the given loader only
 * on a miss. Removal tells the audio engine as well as the table, so the two stay in step.
 */
#include "game/ui/media/CueSheetManager.h"

#include "engine/audio/Audio.h"
#include "engine/core/Single.h"
#include "engine/data/Errors.h"
#include "engine/data/Log.h"

namespace Radez::QV::Media {
namespace {

using Engine::CueSheetPtr;

struct Entry {
  CueSheetPtr cueSheet;
  bool isPersistent;
};

struct Registry {
  std::map<std::string, Entry, std::less<>> entries;
};
auto& Entries() { return Engine::Single<Registry>().entries; }

template <class Loader>
CueSheetPtr Add(const std::string& name, bool isPersistent, Loader load) {
  // The name alone decides: a second call with another bank under the same name gets the sheet
  // already held, and its loader never runs.
  if (const auto found = Entries().find(name); found != Entries().end()) {
    found->second.isPersistent |= isPersistent;
    return found->second.cueSheet;
  }
  try {
    // The loader runs before anything is stored. If it throws, the table has no entry and a later
    // call tries again.
    return Entries().emplace(name, Entry{load(), isPersistent}).first->second.cueSheet;
  } catch (const Engine::DataError& error) {
    Engine::Log::Warn("The sounds {} cannot be loaded: {}", name, error.what());
    return nullptr;
  }
}

}  // namespace

CueSheetPtr CueSheetManager::GetCueSheet(std::string_view name) {
  const auto found = Entries().find(name);
  return found == Entries().end() ? nullptr : found->second.cueSheet;
}

CueSheetPtr CueSheetManager::AddCueSheet(const std::string& name, std::span<const std::byte> bank, bool isPersistent) {
  return Add(name, isPersistent, [&] { return Engine::Audio::AddCueSheet(name, bank); });
}
CueSheetPtr CueSheetManager::AddCueSheet(const std::string& name, const std::string& bankFile, const std::string& streamFile,
                                         bool isPersistent) {
  return Add(name, isPersistent, [&] { return Engine::Audio::AddCueSheet(name, bankFile, streamFile); });
}

bool CueSheetManager::RemoveCueSheet(std::string_view name) {
  const auto found = Entries().find(name);
  if (found == Entries().end()) return false;
  // Must come before the erase, which destroys the entry that is read here.
  Engine::Audio::RemoveCueSheet(found->second.cueSheet->Name());
  Entries().erase(found);
  return true;
}

void CueSheetManager::ClearCueSheets(bool force) {
  // The test also does the unloading: a sheet leaves the audio engine just before its entry goes.
  std::erase_if(Entries(), [force](const auto& each) {
    if (each.second.isPersistent && !force) return false;
    Engine::Audio::RemoveCueSheet(each.second.cueSheet->Name());
    return true;
  });
}

}  // namespace Radez::QV::Media
