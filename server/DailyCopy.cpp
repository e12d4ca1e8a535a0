/*
 * Makes a copy of the players' records beside their file and falls back on it when the records
 * turn out damaged. A copy replaces the last one only when it is finished. Open tries the records,
 * then the copy, then an empty database, and renames damaged files instead of deleting them.
 */
#include "server/DailyCopy.h"

#include "engine/data/Log.h"

namespace Radez::QV::Server {
namespace {

Engine::Path CopyOf(const Engine::Path& records) { return records.native() + ".copy"; }

// Half a copy would fill the disk for everybody until the next one.
void Drop(const Engine::Path& copy) {
  std::error_code mayBeMissing;
  for (const char* ending : {"", "-journal"}) std::filesystem::remove(copy.native() + ending, mayBeMissing);
}

void SetAside(const Engine::Path& records, const DamagedRecords& damage) {
  const std::string aside = records.native() + ".damaged-" + Engine::RandomName();
  Engine::Log::Warn("{}; what is left of them is kept as {}", damage.what(), aside);
  // The -wal and -shm files belong to this database; left behind, they would meet a new file of
  // the same name.
  for (const char* ending : {"", "-wal", "-shm"})
    if (std::filesystem::exists(records.native() + ending)) std::filesystem::rename(records.native() + ending, aside + ending);
}

}  // namespace

bool DailyCopy::IsDue(const Engine::Path& records) {
  std::error_code none;
  const auto made = std::filesystem::last_write_time(CopyOf(records), none);
  const auto now = std::filesystem::file_time_type::clock::now();
  return none || made > now || now - made >= Age;  // the clock may have been ahead
}

void DailyCopy::Make(const Engine::Path& records) {
  const Engine::Path fresh = records.native() + ".copying";
  Drop(fresh);
  try {
    // What players do meanwhile needs some room too.
    if (std::filesystem::space(records.parent_path()).available < 2 * std::filesystem::file_size(records))
      throw Engine::FileError(records.native(), "the disk has no room for a copy");
    // Opening checks the file first, so damaged records throw here and the last copy survives.
    Database(records).CopyTo(fresh);
    std::filesystem::rename(fresh, CopyOf(records));
  } catch (const std::exception& problem) {
    // The last copy is still there.
    Engine::Log::Warn("The players' records are not copied today: {}", problem.what());
    Drop(fresh);
  }
}

DailyCopy::Opened DailyCopy::Open(const Engine::Path& records) {
  const bool hasCopy = std::filesystem::exists(CopyOf(records));
  try {
    Database opened(records);
    // Opening creates a missing file, so lost records show up as a database without accounts.
    if (hasCopy && !opened.NewestAccount()) throw DamagedRecords(records.string(), "nobody is left in it");
    return {std::move(opened)};
  } catch (const DamagedRecords& damage) { SetAside(records, damage); }
  if (hasCopy) {
    // SetAside has freed the name, which copy_file needs: it throws when its target exists.
    std::filesystem::copy_file(CopyOf(records), records);
    try {
      Opened opened{Database(records), true};
      // Ids given out after the copy was made are unknown to it; the gap keeps newcomers from
      // receiving them.
      opened.Records.SkipAccounts();
      return opened;
    } catch (const DamagedRecords& damage) { SetAside(records, damage); }
  }
  return {Database(records)};
}

}  // namespace Radez::QV::Server
