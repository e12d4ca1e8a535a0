// The player's records and the server: what a road expects of them, and how it prepares them.
#include <iostream>

#include "driver/Road.h"
#include "engine/data/content/ContentNode.h"
#include "engine/data/content/ContentValues.h"
#include "engine/device/Device.h"
#include "game/data/account/Users.h"
#include "game/menus/TutorialManager.h"
#include "game/net/ApiRequest.h"
#include "server/player/Rewards.h"

namespace Radez::QV::Roads {
namespace {

using Engine::Field;

// Puts a road's text into the form that ReadPlainValue takes, so that Write needs no parser of its
// own for each type of column.
Engine::ContentNode AsContent(std::string text) {
  Engine::ContentNode node;
  node.form = Engine::ContentNode::Form::Text;
  node.text = std::move(text);
  return node;
}

// Some rows of a table, and one of its columns: "UserItems[ItemId=101].Amount". Without brackets, all rows.
class Selection {
public:
  // In "UserItems[ItemId=101].Amount" the table's name ends at the first '[' or '.', the
  // conditions lie between the brackets, and the column is what follows the last dot. Only the
  // table is checked here; a wrong column or condition raises its Mishap when it is used.
  explicit Selection(std::string_view text) {
    const std::size_t nameEnd = text.find_first_of("[."), dot = text.rfind('.');
    const auto found = std::ranges::find(Protocol::AllTables(), text.substr(0, nameEnd), &Protocol::TableInfo::Name);
    if (found == Protocol::AllTables().end()) throw Mishap("there is no such table");
    table = &*found;
    rows = table->MakeRows();
    if (dot != std::string_view::npos) columnName = text.substr(dot + 1);
    // With no bracket there are no conditions, and Chosen then takes every row, since all_of holds
    // for an empty list.
    if (nameEnd == std::string_view::npos || text[nameEnd] != '[') return;
    // Commas part the conditions, so "[A=1,B=2]" gives "A=1" and "B=2", and a value cannot hold a
    // comma itself.
    std::istringstream list{std::string(text.substr(nameEnd + 1, text.find(']') - nameEnd - 1))};
    for (std::string condition; std::getline(list, condition, ',');) conditions.push_back(condition);
  }

  const Protocol::TableInfo& Table() const { return *table; }
  // Empty input is no error: the rows stay as MakeRows made them.
  void Read(std::span<const std::byte> flatArray) {
    if (!flatArray.empty()) Engine::UnpackRows(*table->Rows, rows.get(), flatArray);
  }
  // Packs all rows and not just the chosen ones, so that saving the result keeps the rest of the
  // table.
  Engine::Bytes Packed() const { return Engine::PackRows(*table->Rows, rows.get()); }

  // The number of rows for "count"; else the cell of the first, as a text.
  std::string Value() const {
    const std::vector<void*> chosen = Chosen();
    // This comes before the check for an empty choice, so "count" with no matching row gives "0"
    // and not a Mishap.
    if (columnName == "count") return std::to_string(chosen.size());
    if (chosen.empty()) throw Mishap("there is no such row");
    return TextOf(ColumnOf(columnName), chosen.front());
  }
  // It is const although it changes cells: they lie behind the pointer, and the pointer stays as
  // it is.
  void Set(const std::string& value) const {
    if (Chosen().empty()) throw Mishap("there is no such row");
    // The choice is made once, before the first write. Setting the very column that a condition
    // asks for, say from 1 to 2 where Amount=1, therefore still reaches every chosen row.
    for (void* row : Chosen()) Write(columnName, row, value);
  }
  // Conditions and column name play no part here; each word is a Column=value for the new row, and
  // columns not named keep what Resize put there.
  void Add(const Words& cells) const {
    // The old count is the index of the new row: with 3 rows, place is 3 and the table grows to 4.
    const std::size_t place = table->Rows->Count(rows.get());
    table->Rows->Resize(rows.get(), place + 1);
    for (std::size_t index = 0; index < cells.Count(); ++index) {
      const auto [name, value] = NameAndValue(cells[index]);
      Write(name, table->Rows->At(rows.get(), place), value);
    }
  }

private:
  static std::pair<std::string, std::string> NameAndValue(const std::string& text) {
    // The first '=' parts the two, so the value may hold more of them: "A=b=c" gives "A" and
    // "b=c". An empty value is allowed.
    const std::size_t equals = text.find('=');
    if (equals == std::string::npos) throw Mishap(text + " is no Column=value");
    return {text.substr(0, equals), text.substr(equals + 1)};
  }
  // The cell is packed and then unpacked as the widest type of its kind, which spares a case for
  // each width of integer. Any kind that is not named below is read as an integer.
  static std::string TextOf(const Field& column, const void* row) {
    const Engine::Bytes cell = Engine::Pack(*column.Type, column.In(row));
    switch (column.Type->Kind) {
      case Engine::FieldKind::Text: return Engine::Unpack<std::string>(cell);
      case Engine::FieldKind::Bool: return Engine::Unpack<bool>(cell) ? "true" : "false";
      case Engine::FieldKind::Real: return Engine::Format("{0}", Engine::Unpack<double>(cell));
      default: return std::to_string(Engine::Unpack<std::int64_t>(cell));
    }
  }
  const Field& ColumnOf(const std::string& name) const {
    const Field* column = table->Columns().Find(name);
    if (!column) throw Mishap("there is no column " + name);
    return *column;
  }
  void Write(const std::string& name, void* row, const std::string& value) const {
    const Field& column = ColumnOf(name);
    Engine::InContentFile(name, [&] { Engine::ReadPlainValue(*column.Type, column.In(row), AsContent(value)); });
  }
  // The pointers lead into the rows themselves, which is how Set can write through them. Work them
  // out anew after a Read or an Add instead of keeping them.
  std::vector<void*> Chosen() const {
    std::vector<void*> chosen;
    for (std::size_t index = 0; index < table->Rows->Count(rows.get()); ++index) {
      void* row = table->Rows->At(rows.get(), index);
      const auto holds = [&](const std::string& condition) {
        const auto [name, value] = NameAndValue(condition);
        // Texts are compared, not numbers: for a cell of 101, "ItemId=101" holds and "ItemId=0101"
        // does not. A Bool must be written as "true" or "false".
        return TextOf(ColumnOf(name), row) == value;
      };
      if (std::ranges::all_of(conditions, holds)) chosen.push_back(row);
    }
    return chosen;
  }

  // Points into the protocol's list of tables and is not owned.
  const Protocol::TableInfo* table;
  // The type of the rows is erased; only the Rows of the table above can count, reach, pack or
  // resize them, so the two belong together.
  std::shared_ptr<void> rows;
  std::vector<std::string> conditions;
  std::string columnName;
};

// As the device has it.
std::string ValueOf(Driver& driver, const std::string& what) {
  // A leading slash marks the path of a request, and the value is then how many of them the driver
  // has counted.
  if (what.starts_with('/')) return std::to_string(driver.CountRequests(what));
  Selection selection(what);
  const Engine::Path file = Models::SyncableFile(selection.Table().ShortName);
  // The saved file is read, not the game's memory. Without a file nothing is read, and the value
  // comes from the rows as they were made.
  if (std::filesystem::exists(file)) selection.Read(Protocol::OpenTable(Engine::ReadFile(file), selection.Table().Set));
  return selection.Value();
}

// "==" and "!=" compare texts, the rest compare numbers: "5 == 5.0" is false while "5 <= 5.0" is
// true.
bool Holds(const std::string& value, const std::string& relation, const std::string& wanted) {
  if (relation == "==") return value == wanted;
  if (relation == "!=") return value != wanted;
  // Words is borrowed for its Number, which raises a Mishap when either side is no number.
  const Words both({value, wanted});
  const double a = both.Number(0), b = both.Number(1);
  if (relation == "<") return a < b;
  if (relation == ">") return a > b;
  if (relation == "<=") return a <= b;
  if (relation == ">=") return a >= b;
  throw Mishap(relation + " compares nothing");
}

// Loads the whole table from the server's records, lets the caller change it, and writes it back.
// Save comes last, so a Mishap in the change leaves the stored table as it was. The selection is
// made first, so an unknown table fails before the player is touched.
void ChangeRows(Driver& driver, const std::string& which, const std::function<void(const Selection&)>& change) {
  Selection selection(which);
  driver.ChangePlayer([&](Server::Call& call) {
    selection.Read(call.database.Load(call.Account, selection.Table().ShortName).Rows);
    change(selection);
    call.database.Save(call.Account, selection.Table().ShortName, selection.Packed());
  });
}

const Step expect("expect", [](Driver& driver, const Words& words) {
  // The value is read once, without waiting; a road that needs time for it must wait in a step
  // before.
  const std::string value = ValueOf(driver, words[0]);
  if (!Holds(value, words[1], words.Text(2))) throw Mishap("it is " + value);
});

const Step value("value", [](Driver& driver, const Words& words) { std::cout << ValueOf(driver, words[0]) << '\n'; });

// After a kill: the title leads back into the account that the server has, with all that it has acknowledged.
const Step resume("resume", [](Driver& driver, const Words&) {
  const Server::Database& records = driver.LocalServer().Records();
  const auto account = records.NewestAccount();
  // With no account on the server there is nothing to resume, so the road that leads to one is
  // followed instead.
  if (!account) return Follow(driver, "common/account");
  driver.Tap("startButton");
  driver.WaitUntil("the game", [] { return Sight::IsSettled() && !Sight::Shows("TitleScene"); });
  for (const std::string_view name : Protocol::SynchronisedTables()) {
    const Engine::Bytes rows = records.Load(account->Id, name).Rows;
    // The packed bytes are compared, so the same rows in another order count as different. A table
    // that is empty on the server is passed over, and its file is not opened.
    if (!rows.empty() && Protocol::OpenTable(Engine::ReadFile(Models::SyncableFile(name)), Protocol::DataSet::Player) != rows)
      throw Mishap("the device's table " + std::string(name) + " is not the server's");
  }
});

// At the title: the account is made as the first draw would have it made.
const Step signUp("sign-up", [](Driver& driver, const Words&) {
  driver.TakeShortcut();
  driver.WaitFor("TitleScreen");
  Tutorial::TutorialManager::Instance().CreateUser().Subscribe();
  // Being logged in is not enough: the wait also lasts until no request is under way, so that the
  // next step does not start in the middle of one.
  driver.WaitUntil("the account", [] { return Models::Users::IsLogin() && !Networking::IsConnecting(); });
});

const Step set("set", [](Driver& driver, const Words& words) {
  // Text drops the quotes, so a value with blanks can be set when it is quoted.
  ChangeRows(driver, words[0], [&](const Selection& rows) { rows.Set(words.Text(1)); });
});

const Step add("add", [](Driver& driver, const Words& words) {
  ChangeRows(driver, words[0], [&](const Selection& rows) { rows.Add(words.From(1)); });
});

// Reads kind, number and amount: "item 101 5" is five, and "item 101" is one, since the amount
// falls back to 1.
Server::Reward RewardOf(const Words& words) {
  using enum Protocol::PresentType;
  static const std::map<std::string, Protocol::PresentType> kinds = {{"item", Item},   {"hero", Hero},   {"equip", Equip},
                                                                     {"jewel", Jewel}, {"exp", UserExp}, {"wallet", Wallet}};
  // Asked before at(), whose own exception would not tell the reader of a road what is wrong.
  if (!kinds.contains(words[0])) throw Mishap("there is no such kind of reward");
  return {static_cast<std::uint8_t>(kinds.at(words[0])), static_cast<std::uint32_t>(words.Number(1)),
          static_cast<std::uint32_t>(words.Number(2, 1))};
}

const Step give("give", [](Driver& driver, const Words& words) {
  driver.ChangePlayer([&](Server::Call& call) {
    if (!Server::Pay(call, RewardOf(words))) throw Mishap("the game has no such thing");
  });
});

// "presents 20 item 101 5": twenty of them lie in the box.
const Step presents("presents", [](Driver& driver, const Words& words) {
  driver.ChangePlayer([&](Server::Call& call) {
    // From(1) drops the count and leaves "item 101 5" for RewardOf. Each round puts in a present
    // of its own, and a count of 0 puts in none.
    for (int count = 0; count < words.Number(0); ++count) Server::PutIntoBox(call, RewardOf(words.From(1)), Server::PresentReason::Mission);
  });
});

const Step fail("fail", [](Driver& driver, const Words& words) {
  // Any first word other than the three named here must be a number and becomes the status of the
  // answer, as in "fail 500". With "lost" the server is told to do its work although the caller
  // gets a timeout.
  if (words.Says(0, "downloads"))
    driver.SetLine({.DownloadsToLose = static_cast<int>(words.Number(1))});
  else if (words.Says(0, "lost"))
    driver.LocalServer().Break({.Error = std::string(Engine::HttpResponse::Timeout), .DoesTheWork = true});
  else if (words.Says(0, "outdated"))
    Engine::Device::Facts().AppVersion = "1.0.0";
  else
    driver.LocalServer().Break({.Status = static_cast<int>(words.Number(0))});
});

}  // namespace
}  // namespace Radez::QV::Roads
