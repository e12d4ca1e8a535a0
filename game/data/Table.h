#pragma once
// Tables: the game's design and the player's records, as the server sent them. A table is a declaration:
//
//   struct Hero : Row<Protocol::Hero> {                        // Hero.h: the columns, and what follows from them
//     RowPtr<HeroText> Text() const { return First<HeroText, &HeroText::HeroId>(Id); }
//     RowList<HeroEvolution> HeroEvolutions() const { return Every<HeroEvolution, &HeroEvolution::HeroId>(Id); }
//   };
//   struct Heroes : Table<Hero> {                              // its look-ups
//     using Hero = Models::Hero;
//     static RowPtr<Hero> FindHero(std::uint32_t id) { return First<&Hero::Id>(id); }
//   };
//   REGISTER_TABLE(Hero)                                       // Hero.cpp
//
// Rows are shared and never change; whoever keeps one after its table was replaced keeps the old one. Lists keep the order of the file.
#include "engine/core/Single.h"
#include "engine/data/Files.h"
#include "engine/data/MessagePack.h"
#include "game/data/SyncableVersion.h"
#include "game/foundation/Exceptions.h"

namespace Radez::QV::Models {

template <class R>
class Table;
template <class R>
using RowPtr = std::shared_ptr<const R>;

// A list of rows as they stood when it was asked for.
template <class R>
class RowList {
public:
  RowList() : rows(std::make_shared<const std::vector<RowPtr<R>>>()) {}
  RowList(std::vector<RowPtr<R>> rows) : rows(std::make_shared<const std::vector<RowPtr<R>>>(std::move(rows))) {}

  std::size_t size() const { return rows->size(); }
  bool empty() const { return rows->empty(); }
  const RowPtr<R>& operator[](std::size_t index) const { return rows->at(index); }
  const RowPtr<R>& front() const { return rows->at(0); }
  const RowPtr<R>& back() const { return rows->at(rows->size() - 1); }
  auto begin() const { return rows->begin(); }
  auto end() const { return rows->end(); }
  const std::vector<RowPtr<R>>& Items() const { return *rows; }

  template <class F>
  RowList Where(F test) const {
    std::vector<RowPtr<R>> found;
    for (const RowPtr<R>& row : *rows)
      if (test(*row)) found.push_back(row);
    return found;
  }
  template <class F>
  RowPtr<R> First(F test) const {
    for (const RowPtr<R>& row : *rows)
      if (test(*row)) return row;
    return nullptr;
  }

private:
  std::shared_ptr<const std::vector<RowPtr<R>>> rows;
};

// A row points to one that is not there. Screens catch it where they can do without.
class MissingRowException : public Exceptions::QVError {
public:
  MissingRowException(std::string_view table, std::uint64_t id);
};

// The relations that a row has followed, each with the version of the table that it leads to.
class Relations {
public:
  // What was found for the key (the column that was looked up, and the value), or an empty place for it. No version: nothing is kept.
  std::shared_ptr<const void>* Find(const void* key, std::uint64_t value, std::optional<std::uint32_t> version);
  void Clear() { kept.clear(); }

private:
  struct Kept {
    const void* key;
    std::uint64_t value;
    std::uint32_t version;
    std::shared_ptr<const void> rows;
  };
  std::vector<Kept> kept;
};

namespace Detail {

// One address for each column that somebody looks rows up by.
template <class R, auto column>
inline constexpr char columnKey = 0;

// A table without its type: where it lies, how it is loaded and cleared.
class TableCore {
public:
  explicit TableCore(const Protocol::TableInfo& info, bool deletesBrokenFile) : info(info), deletesBrokenFile(deletesBrokenFile) {}
  virtual ~TableCore() = default;

  const Protocol::TableInfo& Info() const { return info; }
  Engine::Path BinaryPath() const;
  void Load();
  void ClearCache();
  bool ValidateCache(std::span<const std::byte> digest);

protected:
  virtual bool HasRows() const = 0;
  virtual void Read(std::span<const std::byte> flatArray) = 0;
  virtual void Drop() = 0;
  virtual void AfterClear() {}

private:
  void ForgetVersion();
  Protocol::TableInfo info;
  bool deletesBrokenFile;
};

template <class R>
class TableState final : public TableCore {
public:
  TableState()
      : TableCore(
            Protocol::InfoOf<R>(), requires { R::DeletesBrokenFile; }) {}

  RowList<R> rows;
  // For look-ups: the places of the rows with a value, in file order.
  using Index = std::unordered_map<std::uint64_t, std::vector<std::uint32_t>>;
  std::unordered_map<const void*, Index> indices;

protected:
  bool HasRows() const override { return !rows.empty(); }
  void Read(std::span<const std::byte> flatArray) override {
    const auto read = std::make_shared<std::vector<R>>(Engine::UnpackRows<R>(flatArray));
    std::vector<RowPtr<R>> list;
    list.reserve(read->size());
    for (R& row : *read) list.emplace_back(read, &row);
    rows = std::move(list);
  }
  void Drop() override {
    // Rows refer to each other in circles: those that go let go of what they found.
    for (const RowPtr<R>& row : std::exchange(rows, {})) row->ForgetRelations();
    indices.clear();
  }
  void AfterClear() override {
    if constexpr (requires { R::AfterClear(); }) R::AfterClear();
  }
};

}  // namespace Detail

template <class R>
class Table {
public:
  static constexpr std::string_view ShortName = R::ShortName;

  // Loads the file at the first use. A file that cannot be read raises, and is asked of the server again.
  static RowList<R> All() {
    State().Load();
    return State().rows;
  }
  static void ClearCache() { State().ClearCache(); }
  // Whether the file has this SHA-256; if not, the table and its version are dropped.
  static bool ValidateCache(std::span<const std::byte> digest) { return State().ValidateCache(digest); }
  static Engine::Path BinaryPath() { return State().BinaryPath(); }

  // The first row, or every row, in which the column has the value. Fast, also in long tables.
  template <auto column>
  static RowPtr<R> First(std::uint64_t value) {
    const auto* places = Places<column>(value);
    return places ? State().rows[places->front()] : nullptr;
  }
  template <auto column>
  static RowList<R> Every(std::uint64_t value) {
    std::vector<RowPtr<R>> found;
    if (const auto* places = Places<column>(value))
      for (const std::uint32_t place : *places) found.push_back(State().rows[place]);
    return found;
  }

private:
  static Detail::TableState<R>& State() { return Engine::Single<Detail::TableState<R>>(); }
  template <auto column>
  static const std::vector<std::uint32_t>* Places(std::uint64_t value) {
    const RowList<R> rows = All();
    auto [entry, isNew] = State().indices.try_emplace(&Detail::columnKey<R, column>);
    if (isNew)
      for (std::uint32_t i = 0; i < rows.size(); ++i) entry->second[static_cast<std::uint64_t>((*rows[i]).*column)].push_back(i);
    const auto found = entry->second.find(value);
    return found == entry->second.end() ? nullptr : &found->second;
  }
};

// A row of a table: its columns, and the way to related rows of others. Each relation is looked up once for a version of the other table.
template <class Columns>
class Row : public Columns {
public:
  // A row is found again in a new table by its id.
  template <class Other>
  bool IsSame(const Other& other) const {
    return this->Id == other.Id;
  }
  void ForgetRelations() const { relations.Clear(); }

protected:
  template <class R, auto column>
  RowPtr<R> First(std::uint64_t value) const {
    return Cached<R, column, const R>(value, [value] { return Table<R>::template First<column>(value); });
  }
  template <class R, auto column>
  RowList<R> Every(std::uint64_t value) const {
    return *Cached<R, column, const RowList<R>>(
        value, [value] { return std::make_shared<const RowList<R>>(Table<R>::template Every<column>(value)); });
  }
  // As First, but the row with this id must be there.
  template <class R, auto column>
  RowPtr<R> Need(std::uint64_t value) const {
    if (RowPtr<R> found = First<R, column>(value)) return found;
    throw MissingRowException(R::TableName, value);
  }

private:
  template <class R, auto column, class Found, class F>
  std::shared_ptr<Found> Cached(std::uint64_t value, F find) const {
    // Lists and single rows of one column are kept apart.
    const char* key = &Detail::columnKey<Found, column>;
    std::shared_ptr<const void>* place = relations.Find(key, value, SyncableVersions::Of(R::Set).Get(R::ShortName));
    if (place && *place) return std::static_pointer_cast<Found>(*place);
    std::shared_ptr<Found> found = find();
    if (place) *(relations.Find(key, value, SyncableVersions::Of(R::Set).Get(R::ShortName))) = found;
    return found;
  }
  mutable Relations relations;
};

// Clears tables by the names that the server uses for them.
struct Reloader {
  static void Reload(std::string_view shortName);
  static void ReloadAll();
  // For the check before a battle: whether the table's file has the digest.
  static bool ValidateCache(std::string_view shortName, std::span<const std::byte> digest);

  using Find = Detail::TableCore& (*)();
  static bool Register(std::string_view shortName, Find find);
};

#define REGISTER_TABLE(R)                                                                                                \
  [[maybe_unused]] static const bool HOUSE_JOIN(registeredTable, __COUNTER__) = ::Radez::QV::Models::Reloader::Register( \
      R::ShortName,                                                                                                      \
      []() -> ::Radez::QV::Models::Detail::TableCore& { return ::Engine::Single<::Radez::QV::Models::Detail::TableState<R>>(); });

}  // namespace Radez::QV::Models
