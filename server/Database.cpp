/*
 * Keeps accounts, their packed tables and recent answers in one SQLite file. Queries run through a
 * Statement, which takes its prepared form from a cache in the Database, binds values in order and
 * resets the form when it goes out of scope. SQLite's failures become exceptions, with damage told
 * apart from a full disk and from other errors. Changes that belong together need a Transaction
 * around them, since otherwise each statement commits on its own.
 */
#include "server/Database.h"

#include <sqlite3.h>

#include <fstream>

#include "engine/data/Errors.h"

namespace Radez::QV::Server {

namespace {

// Reads the connection's latest error, so it must be called before anything else uses the
// connection. The type matters to callers: DailyCopy::Open turns to the copy only on
// DamagedRecords.
[[noreturn]] void FailWith(sqlite3* connection) {
  constexpr const char* where = "the players' records";
  switch (sqlite3_errcode(connection)) {
    case SQLITE_CORRUPT:
    case SQLITE_NOTADB: throw DamagedRecords(where, sqlite3_errmsg(connection));
    case SQLITE_FULL: throw DiskFull(where, sqlite3_errmsg(connection));
    default: throw Engine::FileError(where, sqlite3_errmsg(connection));
  }
}

// It holds the players' keys.
void KeepFromOthers(const Engine::Path& file) {
  std::filesystem::permissions(file, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
}

}  // namespace

// One use of a prepared statement: values are bound in order, then rows are stepped through.
class Database::Statement {
public:
  // The text is a literal: it lives as long as what is made of it.
  Statement(const Database& database, std::string_view sql) : connection(database.connection.get()) {
    // Each text is prepared once and shared from then on. Two living Statements with the same text
    // would therefore disturb each other's values and position.
    auto found = database.statements.find(sql);
    if (found == database.statements.end()) {
      Check(sqlite3_prepare_v3(connection, sql.data(), static_cast<int>(sql.size()), SQLITE_PREPARE_PERSISTENT, &statement, nullptr));
      found = database.statements.emplace(sql, Prepared(statement, sqlite3_finalize)).first;
    }
    statement = found->second.get();
  }
  // The prepared form stays in the cache, so it is left ready for the next use. The reset also
  // ends a read that stopped before its last row.
  ~Statement() {
    sqlite3_reset(statement);
    sqlite3_clear_bindings(statement);
  }
  Statement(const Statement&) = delete;

  Statement& Bind(std::uint64_t value) {
    // SQLite counts parameters from 1, hence the increment before use. The cast keeps all 64 bits,
    // and Number casts them back.
    Check(sqlite3_bind_int64(statement, ++bound, static_cast<sqlite3_int64>(value)));
    return *this;
  }
  Statement& Bind(std::string_view text) {
    // SQLITE_TRANSIENT makes SQLite copy the text, so the caller's buffer need not live until
    // Step.
    Check(sqlite3_bind_text(statement, ++bound, text.data(), static_cast<int>(text.size()), SQLITE_TRANSIENT));
    return *this;
  }
  // An empty span may have a null pointer, which sqlite3_bind_blob would store as NULL; columns
  // such as pad do not allow that.
  Statement& Bind(std::span<const std::byte> bytes) {
    // An empty list is a value too, not the absence of one.
    Check(bytes.empty() ? sqlite3_bind_zeroblob(statement, ++bound, 0)
                        : sqlite3_bind_blob(statement, ++bound, bytes.data(), static_cast<int>(bytes.size()), SQLITE_TRANSIENT));
    return *this;
  }
  // True means that a row can be read; false means that the statement is done, as after an INSERT
  // that worked. Do not step again after false, or SQLite starts the statement anew.
  bool Step() {
    const int result = sqlite3_step(statement);
    if (result != SQLITE_ROW && result != SQLITE_DONE) Check(result);
    return result == SQLITE_ROW;
  }
  std::string Text(int column) const {
    // Braces evaluate from left to right, so the text is fetched before its length, the order that
    // SQLite asks for.
    return {reinterpret_cast<const char*>(sqlite3_column_text(statement, column)),
            static_cast<std::size_t>(sqlite3_column_bytes(statement, column))};
  }
  std::uint64_t Number(int column) const { return static_cast<std::uint64_t>(sqlite3_column_int64(statement, column)); }
  Engine::Bytes Blob(int column) const {
    const auto* data = static_cast<const std::byte*>(sqlite3_column_blob(statement, column));
    return Engine::Bytes(data, data + sqlite3_column_bytes(statement, column));
  }

private:
  void Check(int result) const {
    if (result != SQLITE_OK) FailWith(connection);
  }
  sqlite3* connection;
  sqlite3_stmt* statement = nullptr;
  int bound = 0;
};

Database::Database(const Engine::Path& file) : connection(nullptr, sqlite3_close) {
  std::filesystem::create_directories(file.parent_path());
  sqlite3* opened = nullptr;
  const int result = sqlite3_open(file.c_str(), &opened);
  // Taken over before the result is checked: even a failed opening usually leaves a handle, which
  // holds the message and has to be closed.
  connection.reset(opened);
  if (result != SQLITE_OK) throw Engine::FileError(file.string(), sqlite3_errmsg(opened));
  // Comes before WAL is switched on, because SQLite gives the -wal and -shm files the permissions
  // of the main file.
  KeepFromOthers(file);
  // WAL lets others read while one connection writes, and a busy lock is waited for up to 10
  // seconds. AUTOINCREMENT keeps ids from being used twice and provides the sqlite_sequence table
  // that SkipAccounts changes.
  Execute(
      "PRAGMA busy_timeout = 10000; PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL;"
      "CREATE TABLE IF NOT EXISTS accounts(id INTEGER PRIMARY KEY AUTOINCREMENT, pad BLOB NOT NULL, code TEXT UNIQUE);"
      "CREATE TABLE IF NOT EXISTS records(account INTEGER, name TEXT, version INTEGER, rows BLOB, PRIMARY KEY(account, name)) WITHOUT "
      "ROWID;"
      "CREATE TABLE IF NOT EXISTS answers(account INTEGER, token TEXT, answer BLOB, PRIMARY KEY(account, token)) WITHOUT ROWID;"
      "CREATE TABLE IF NOT EXISTS last_answers(account INTEGER PRIMARY KEY, call TEXT, answer BLOB);");
  // A sound file yields the single row 'ok'; otherwise the rows describe problems and none
  // matches. The check reads through the file, so each opening takes longer as the records grow.
  if (!Statement(*this, "SELECT 1 FROM pragma_quick_check WHERE quick_check = 'ok'").Step())
    throw DamagedRecords(file.string(), "it is damaged");
}

void Database::Execute(const char* sql) const {
  if (sqlite3_exec(connection.get(), sql, nullptr, nullptr, nullptr) != SQLITE_OK) FailWith(connection.get());
}

std::uint64_t Database::AddAccount(std::span<const std::byte> pad) {
  Statement(*this, "INSERT INTO accounts(pad) VALUES(?)").Bind(pad).Step();
  // The id belongs to the connection's last insertion, so no other may come between.
  return static_cast<std::uint64_t>(sqlite3_last_insert_rowid(connection.get()));
}

std::optional<Database::Account> Database::FindAccount(std::uint64_t id) const {
  Statement find(*this, "SELECT id, pad FROM accounts WHERE id = ?");
  if (!find.Bind(id).Step()) return {};
  return Account{find.Number(0), find.Blob(1)};
}

std::optional<Database::Account> Database::FindAccountByCode(std::string_view code) const {
  Statement find(*this, "SELECT id, pad FROM accounts WHERE code = ?");
  if (code.empty() || !find.Bind(code).Step()) return {};
  return Account{find.Number(0), find.Blob(1)};
}

std::optional<Database::Account> Database::NewestAccount() const {
  // Ids only rise, so the highest is the newest. DailyCopy::Open takes an empty result as a sign
  // of damage when there is a copy.
  Statement find(*this, "SELECT id, pad FROM accounts ORDER BY id DESC LIMIT 1");
  if (!find.Step()) return {};
  return Account{find.Number(0), find.Blob(1)};
}

std::vector<std::uint64_t> Database::AllAccounts() const {
  std::vector<std::uint64_t> ids;
  for (Statement all(*this, "SELECT id FROM accounts"); all.Step();) ids.push_back(all.Number(0));
  return ids;
}

// The next id follows seq: from 42 it goes to 10042, and the next account is 10043. Before the
// first account there is no such row, and nothing happens.
void Database::SkipAccounts() { Execute("UPDATE sqlite_sequence SET seq = seq + 10000 WHERE name = 'accounts'"); }

void Database::SetPad(std::uint64_t account, std::span<const std::byte> pad) {
  Statement(*this, "UPDATE accounts SET pad = ? WHERE id = ?").Bind(pad).Bind(account).Step();
}

void Database::SetTransferCode(std::uint64_t account, std::string_view code) {
  // The column is UNIQUE: a code that another account holds makes Step throw a FileError.
  Statement(*this, "UPDATE accounts SET code = ? WHERE id = ?").Bind(code).Bind(account).Step();
}

void Database::ForgetTransferCode(std::uint64_t account) {
  // NULL, unlike a text, may stand in any number of rows of a UNIQUE column.
  Statement(*this, "UPDATE accounts SET code = NULL WHERE id = ?").Bind(account).Step();
}

Database::Records Database::Load(std::uint64_t account, std::string_view table) const {
  Statement find(*this, "SELECT version, rows FROM records WHERE account = ? AND name = ?");
  if (!find.Bind(account).Bind(table).Step()) return {};
  return {static_cast<std::uint32_t>(find.Number(0)), find.Blob(1)};
}

std::map<std::string, std::uint32_t, std::less<>> Database::Versions(std::uint64_t account) const {
  std::map<std::string, std::uint32_t, std::less<>> versions;
  Statement all(*this, "SELECT name, version FROM records WHERE account = ?");
  for (all.Bind(account); all.Step();) versions.emplace(all.Text(0), static_cast<std::uint32_t>(all.Number(1)));
  return versions;
}

// Each save draws a new version: the mask keeps 32 bits and the last bit is set, so 6 becomes 7
// and 0 cannot occur. Versions do not count upwards; compare them only for equality. On a
// conflict, excluded is the row that was to be inserted.
void Database::Save(std::uint64_t account, std::string_view table, std::span<const std::byte> rows) {
  Statement(*this,
            "INSERT INTO records(account, name, version, rows) VALUES(?, ?, random() & 4294967295 | 1, ?) "
            "ON CONFLICT(account, name) DO UPDATE SET version = excluded.version, rows = excluded.rows")
      .Bind(account)
      .Bind(table)
      .Bind(rows)
      .Step();
}

std::optional<Engine::Bytes> Database::FindAnswer(std::uint64_t account, std::string_view token) const {
  Statement find(*this, "SELECT answer FROM answers WHERE account = ? AND token = ?");
  if (!find.Bind(account).Bind(token).Step()) return {};
  return find.Blob(0);
}

// Keeps one answer per account: a new token drives out the former one. Without a Transaction
// around both statements, a failure of the second leaves the account with no answer.
void Database::KeepAnswer(std::uint64_t account, std::string_view token, std::span<const std::byte> answer) {
  Statement(*this, "DELETE FROM answers WHERE account = ?").Bind(account).Step();
  Statement(*this, "INSERT INTO answers(account, token, answer) VALUES(?, ?, ?)").Bind(account).Bind(token).Bind(answer).Step();
}

std::optional<Engine::Bytes> Database::FindLastAnswer(std::uint64_t account, std::string_view call) const {
  Statement find(*this, "SELECT answer FROM last_answers WHERE account = ? AND call = ?");
  if (!find.Bind(account).Bind(call).Step()) return {};
  return find.Blob(0);
}

void Database::KeepLastAnswer(std::uint64_t account, std::string_view call, std::span<const std::byte> answer) {
  // The account alone is the key, so the answer to a different call is replaced too, and
  // FindLastAnswer then finds nothing for that call.
  Statement(*this, "INSERT OR REPLACE INTO last_answers VALUES(?, ?, ?)").Bind(account).Bind(call).Bind(answer).Step();
}

void Database::CopyTo(const Engine::Path& file) const {
  // VACUUM INTO accepts a target that is missing or empty. Creating it empty lets the permissions
  // be set before any key is written to it. VACUUM fails inside an open transaction, so do not
  // call this within one.
  std::ofstream(file).close();
  KeepFromOthers(file);
  Statement(*this, "VACUUM INTO ?").Bind(std::string_view(file.native())).Step();
}

// IMMEDIATE takes the write lock at the start, so what is read inside cannot be changed by another
// connection before it is saved.
Database::Transaction::Transaction(Database& database) : database(database) { Statement(database, "BEGIN IMMEDIATE").Step(); }

Database::Transaction::~Transaction() {
  // Runs when Commit was not reached or failed, as after an exception; its own result is ignored,
  // since a destructor must not throw.
  if (isOpen) sqlite3_exec(database.connection.get(), "ROLLBACK", nullptr, nullptr, nullptr);
}

void Database::Transaction::Commit() {
  Statement(database, "COMMIT").Step();
  // Only after COMMIT has worked; if it throws, the destructor still rolls back.
  isOpen = false;
}

}  // namespace Radez::QV::Server
