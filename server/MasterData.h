#pragma once
#include <map>

#include "protocol/TableFile.h"

namespace Radez::QV::Server {

std::string VersionText(std::uint32_t version);  // as devices send it back

// The game's design as the content build wrote it: a sealed file for each table, and the tables that a new player begins with.
class MasterData {
public:
  struct File {
    std::string Version;  // drawn from the content
    Engine::Bytes Body;
  };

  // From the content's folder. A table without a file has no rows.
  void Load(const Engine::Path& content, std::string_view language = "en");
  void Give(std::string_view shortName, Engine::Bytes body);
  template <class Row>
  void Give(const std::vector<Row>& rows) {
    Give(Row::ShortName, Protocol::PackTable(rows));
  }

  const std::map<std::string, File, std::less<>>& Files() const { return files; }
  template <class Row>
  std::vector<Row> Rows() const {
    const auto found = files.find(Row::ShortName);
    return found == files.end() ? std::vector<Row>() : Protocol::UnpackTable<Row>(found->second.Body);
  }

private:
  std::map<std::string, File, std::less<>> files;
};

}  // namespace Radez::QV::Server
