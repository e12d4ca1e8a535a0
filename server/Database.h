#pragma once
// The server's memory: one SQLite file, for one thread at a time. Values go in through prepared statements only.
#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Files.h"
#include "server/Limits.h"

struct sqlite3;
struct sqlite3_stmt;

namespace Radez::QV::Server {

struct DamagedRecords : Engine::FileError {
  using FileError::FileError;
};
struct DiskFull : Engine::FileError {
  using FileError::FileError;
};

class Database {
public:
  explicit Database(const Engine::Path& file);

  struct Account {
    std::uint64_t Id;
    Engine::Bytes Pad;  // the player's masked key pad
  };
  std::uint64_t AddAccount(std::span<const std::byte> pad);
  std::optional<Account> FindAccount(std::uint64_t id) const;
  std::optional<Account> FindAccountByCode(std::string_view transferCode) const;
  std::optional<Account> NewestAccount() const;
  std::vector<std::uint64_t> AllAccounts() const;
  // After a lost day: the numbers that its newcomers got are not given again, or they would be taken for somebody else.
  void SkipAccounts();
  void SetPad(std::uint64_t account, std::span<const std::byte> pad);
  void SetTransferCode(std::uint64_t account, std::string_view code);
  void ForgetTransferCode(std::uint64_t account);
  // In memory only: a refusal takes back all that is stored.
  Server::Strangers& Strangers() { return strangers; }

  // All rows of one of the player's tables, packed, with a version that no other state of them has. It does not count up, or records that
  // went back by a day would come to versions that a device already holds of the lost ones.
  struct Records {
    std::uint32_t Version = 0;
    Engine::Bytes Rows;
  };
  Records Load(std::uint64_t account, std::string_view table) const;
  // Of all his tables that were ever saved, by name.
  std::map<std::string, std::uint32_t, std::less<>> Versions(std::uint64_t account) const;
  void Save(std::uint64_t account, std::string_view table, std::span<const std::byte> rows);

  // The answer that the player's last request with a token got: a retry gets it again.
  std::optional<Engine::Bytes> FindAnswer(std::uint64_t account, std::string_view token) const;
  void KeepAnswer(std::uint64_t account, std::string_view token, std::span<const std::byte> answer);
  // The same for the player's last call that changed something, with a token or without.
  std::optional<Engine::Bytes> FindLastAnswer(std::uint64_t account, std::string_view call) const;
  void KeepLastAnswer(std::uint64_t account, std::string_view call, std::span<const std::byte> answer);

  // All of it into a new file, as it stands now, while others go on writing.
  void CopyTo(const Engine::Path& file) const;

  // What a call changes is kept as a whole or not at all: without Commit all of it is taken back.
  class Transaction {
  public:
    explicit Transaction(Database& database);
    ~Transaction();
    Transaction(const Transaction&) = delete;
    void Commit();

  private:
    Database& database;
    bool isOpen = true;
  };

private:
  class Statement;
  void Execute(const char* sql) const;
  std::unique_ptr<sqlite3, int (*)(sqlite3*)> connection;
  // To prepare one takes longer than to run it, so each is kept for the next call.
  using Prepared = std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)>;
  mutable std::map<std::string_view, Prepared> statements;
  Server::Strangers strangers;
};

}  // namespace Radez::QV::Server
