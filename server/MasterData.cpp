#include "server/MasterData.h"

#include <charconv>

#include "engine/core/NameId.h"
#include "engine/data/Files.h"
#include "engine/data/Localization.h"
#include "engine/data/Translations.h"
#include "protocol/tables/ServerOwn.h"
#include "server/Seasons.h"

namespace Radez::QV::Server {
namespace {

struct Period {
  const Engine::Field *Start, *End;
};
std::optional<Period> PeriodOf(const Protocol::TableInfo& table) {
  // A login sheet goes by the calendar of each player, and is turned where it is read.
  if (table.Set != Protocol::DataSet::Master || table.ShortName == Protocol::LoginSheet::ShortName) return {};
  for (const auto& [start, end] : {std::pair("StartedAt", "EndedAt"), std::pair("PublishedAt", "ExpiredAt")})
    if (const Period period{table.Columns().Find(start), table.Columns().Find(end)}; period.Start && period.End) return period;
  return {};
}

}  // namespace

std::string VersionText(std::uint32_t version) {
  char text[8];
  return std::string(text, std::to_chars(text, std::end(text), version, 16).ptr);
}

void MasterData::Load(const Engine::Path& content) {
  std::vector<std::string_view> names(std::begin(Protocol::ServerOwnTables), std::end(Protocol::ServerOwnTables));
  std::ranges::copy(Protocol::SynchronisedTables(), std::back_inserter(names));
  for (const std::string_view name : names) {
    const Protocol::TableInfo& table = *Protocol::FindTable(name);
    Engine::Path file = content / Protocol::TableFileName(name, language);
    if (!std::filesystem::exists(file)) file = content / Protocol::TableFileName(name);
    // A table without rows is sent all the same: the game wants to hold every table before a battle.
    if (std::filesystem::exists(file))
      Give(name, Engine::ReadFile(file));
    else if (table.Set == Protocol::DataSet::Master)
      Give(name, Protocol::PackEmptyTable(table));
  }
}

std::string MasterData::Text(std::string_view term) const {
  const std::string* text = Engine::Localization::FindIn(language, term);
  return text ? *text : Engine::Localize(term);  // which says what is missing
}

void MasterData::Give(std::string_view shortName, Engine::Bytes body) {
  if (const Protocol::TableInfo* table = Protocol::FindTable(shortName); table && PeriodOf(*table)) {
    seasonal.insert_or_assign(std::string(shortName), body);
    nextTurn = 0;
  }
  Put(shortName, std::move(body));
}

void MasterData::TurnTo(std::int64_t now) {
  if (now >= turnedAt && now < nextTurn) return;
  turnedAt = now;
  nextTurn = std::numeric_limits<std::int64_t>::max();
  for (const auto& [name, body] : seasonal) {
    const Protocol::TableInfo& table = *Protocol::FindTable(name);
    const Period period = *PeriodOf(table);
    const auto rows = table.MakeRows();
    Engine::UnpackRows(*table.Rows, rows.get(), Protocol::OpenTable(body, table.Set));
    bool hasSeason = false;
    for (std::size_t index = 0; index < table.Rows->Count(rows.get()); ++index) {
      void* row = table.Rows->At(rows.get(), index);
      const auto dateIn = [row](const Engine::Field& field) -> Engine::DateTime& { return *static_cast<Engine::DateTime*>(field.In(row)); };
      const std::optional<std::int64_t> turn = TurnSeason(dateIn(*period.Start), dateIn(*period.End), now);
      if (!turn) continue;
      hasSeason = true;
      nextTurn = std::min(nextTurn, *turn);
    }
    if (hasSeason) Put(name, Protocol::SealTable(Engine::PackRows(*table.Rows, rows.get()), table.Set));
  }
}

void MasterData::Put(std::string_view shortName, Engine::Bytes body) {
  std::string version = VersionText(std::max(Engine::Crc32(Engine::AsText(body)), 1u));
  unpacked.erase(shortName);
  files.insert_or_assign(std::string(shortName), File{std::move(version), std::move(body)});
}

}  // namespace Radez::QV::Server
