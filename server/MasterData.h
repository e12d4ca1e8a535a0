#pragma once
#include <any>
#include <map>

#include "protocol/TableFile.h"
#include "server/Records.h"

namespace Radez::QV::Server {

std::string VersionText(std::uint32_t version);  // as devices send it back

// The game's design in one language, as the content build wrote it: a sealed file for each table, and the tables that a new player begins
// with.
class MasterData {
public:
  struct File {
    std::string Version;  // drawn from the content
    Engine::Bytes Body;
  };

  explicit MasterData(std::string_view language = "en") : language(language) {}
  // From the content's folder. A table without a file has no rows.
  void Load(const Engine::Path& content);
  // Its seasons are those of the first year.
  void Give(std::string_view shortName, Engine::Bytes body);
  template <class Row>
  void Give(const std::vector<Row>& rows) {
    Give(Row::ShortName, Protocol::PackTable(rows));
  }

  // Brings the seasons of that moment.
  void TurnTo(std::int64_t now);

  const std::map<std::string, File, std::less<>>& Files() const { return files; }
  template <class Row>
  const std::vector<Row>& Rows() const {
    std::any& rows = unpacked[Row::ShortName];
    if (!rows.has_value()) {
      const auto found = files.find(Row::ShortName);
      rows = found == files.end() ? std::vector<Row>() : Protocol::UnpackTable<Row>(found->second.Body);
    }
    return std::any_cast<const std::vector<Row>&>(rows);
  }
  template <class Row>
  const Row* Find(std::uint64_t id) const {
    return FindRow(Rows<Row>(), &Row::Id, id);
  }
  // For what another row names: that it is missing is a fault of the content.
  template <class Row>
  const Row& Get(std::uint64_t id) const {
    const Row* row = Find<Row>(id);
    if (!row) throw Engine::FormatError(std::string(Row::TableName), "there is no row " + std::to_string(id));
    return *row;
  }

  // A term that has no text gives itself.
  std::string Text(std::string_view term) const;

private:
  void Put(std::string_view shortName, Engine::Bytes body);

  std::string_view language;
  std::map<std::string, Engine::Bytes, std::less<>> seasonal;  // tables as they were given, of those that may have seasons
  std::int64_t turnedAt = 0, nextTurn = 0;
  std::map<std::string, File, std::less<>> files;
  mutable std::map<std::string_view, std::any> unpacked;
};

}  // namespace Radez::QV::Server
