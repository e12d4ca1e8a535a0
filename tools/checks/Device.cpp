/*
 * Gives the checks a game folder of their own, filled with the planned tables and a player with a
 * long name, and reloads the game's models from it. The folders are switched for the whole
 * process, so two Devices must not overlap; the destructor deletes the tree, switches back and
 * reloads once more. CheckRecipe ties what was checked to the running program.
 */
#include "tools/checks/Device.h"

#include "game/data/Table.h"
#include "protocol/TableFile.h"
#include "protocol/records/Account.h"
#include "protocol/tables/Table.h"
#include "tools/checks/Findings.h"

namespace Radez::QV::Tools {

Device::Device(const OutputFolder& output) : folder(output.Workbench() / "device") {
  try {
    // Asked before Use replaces them. A path that cannot be had stays empty.
    dataBefore = Engine::Folders::Data();
    cacheBefore = Engine::Folders::Cache();
  } catch (const std::logic_error&) {}  // nobody has said which to use
  Engine::Folders::Use(folder / "data", folder / "cache");
  // A table that this run does not plan gets no file here.
  for (const Protocol::TableInfo& table : Protocol::AllTables())
    if (const std::string file = Protocol::TableFileName(table.ShortName); output.IsPlanned(file))
      Engine::WriteFile(Models::SyncableFile(table.ShortName), output.Read(file));
  // As long as a name can be.
  Engine::WriteFile(Models::SyncableFile(Protocol::UserProfile::ShortName),
                    Protocol::PackTable<Protocol::UserProfile>({{.Name = "ＷＷＷＷＷＷＷＷ"}}));
  Models::Reloader::ReloadAll();
}

Device::~Device() {
  Engine::DeleteTree(folder);
  Engine::Folders::Use(dataBefore, cacheBefore);
  Models::Reloader::ReloadAll();
}

Recipe CheckRecipe(std::string_view subject) {
  const auto made = std::filesystem::last_write_time("/proc/self/exe");  // also when a build has replaced it meanwhile
  return std::move(Recipe("check").Add(subject).Add(made.time_since_epoch().count()));
}

}  // namespace Radez::QV::Tools
