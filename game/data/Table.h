#pragma once
// Tables: the game's design and the player's records, as the server sent them. A table is a declaration:
//
//   struct Hero : Protocol::Hero {                                            // Heroes.h: the columns, and what follows from them
//     RowPtr<Models::HeroText> HeroText() const;
//     RowList<HeroEvolution> HeroEvolutions() const;
//   };
//   struct Heroes : Table<Hero> {                                             // its look-ups
//     using Hero = Models::Hero;
//   };
//
//   REGISTER_TABLE(Hero)                                                      // Heroes.cpp
//   RowPtr<HeroText> Hero::HeroText() const { return HeroTexts::First<&HeroText::HeroId>(Id); }
//   RowList<HeroEvolution> Hero::HeroEvolutions() const { return HeroEvolutions::Every<&HeroEvolution::HeroId>(Id); }
//
// Rows are shared and never change; whoever keeps one after its table was replaced keeps the old one, whose relations lead to the new
// tables. Lists keep the order of the file. A row class may have
//
//   static constexpr bool DeletesBrokenFile = true;                           // for tables that no server sends
//   static void AfterClear();                                                 // tells who shows the rows
#include "engine/core/Single.h"
#include "engine/data/Files.h"
#include "engine/data/MessagePack.h"
#include "game/data/SyncableVersion.h"
#include "game/foundation/Exceptions.h"

namespace Radez::QV::Models {

// Where what the server keeps up to date lies on the device, by its short name.
Engine::Path SyncableFile(std::string_view shortName);

// A row was used that is not there. Screens catch it where they can do without.
class MissingRowException : public Exceptions::QVError {
public:
  MissingRowException(std::string_view table, std::uint64_t key);
};

// A row, or none: using that one raises the error that names the table and what was looked for in it.
template <class R>
class RowPtr {
public:
  RowPtr(std::nullptr_t = nullptr) {}
  RowPtr(std::shared_ptr<const R> row) : row(std::move(row)) {}
  static RowPtr None(std::uint64_t key) {
    RowPtr none;
    none.key = key;
    return none;
  }

  explicit operator bool() const { return row != nullptr; }
  const R* operator->() const {
    if (!row) throw MissingRowException(R::TableName, key);
    return row.get();
  }
  const R& operator*() const { return *operator->(); }
  friend bool operator==(const RowPtr& a, const RowPtr& b) { return a.row == b.row; }

private:
  std::shared_ptr<const R> row;
  std::uint64_t key = 0;
};

// Rows as they stood when they were asked for.
template <class R>
class RowList {
public:
  RowList() : rows(Nothing()) {}
  RowList(std::vector<RowPtr<R>> rows) : rows(std::make_shared<const std::vector<RowPtr<R>>>(std::move(rows))) {}

  std::size_t size() const { return rows->size(); }
  bool empty() const { return rows->empty(); }
  const RowPtr<R>& operator[](std::size_t index) const { return rows->at(index); }
  auto begin() const { return rows->begin(); }
  auto end() const { return rows->end(); }

  RowPtr<R> First() const { return empty() ? nullptr : rows->front(); }
  RowPtr<R> Last() const { return empty() ? nullptr : rows->back(); }
  template <class F>
  RowPtr<R> First(F test) const {
    for (const RowPtr<R>& row : *rows)
      if (test(*row)) return row;
    return nullptr;
  }
  template <class F>
  RowList Where(F test) const {
    std::vector<RowPtr<R>> found;
    for (const RowPtr<R>& row : *rows)
      if (test(*row)) found.push_back(row);
    return found;
  }

private:
  static std::shared_ptr<const std::vector<RowPtr<R>>> Nothing() {
    static const auto nothing = std::make_shared<const std::vector<RowPtr<R>>>();
    return nothing;
  }
  std::shared_ptr<const std::vector<RowPtr<R>>> rows;
};

// For columns that hold the number of an enumeration's member, or another one.
template <class E>
constexpr bool IsMember(std::integral auto column, E member) {
  return column == static_cast<std::underlying_type_t<E>>(member);
}

namespace Detail {

// One address for each column that somebody looks rows up by.
template <class R, auto column>
inline constexpr char columnKey = 0;

// The rows with one value in a column.
struct Group {
  std::vector<std::uint32_t> places;  // in the table
  std::shared_ptr<const void> list;   // once somebody has asked for all of them
};
using ColumnIndex = std::unordered_map<std::uint64_t, Group>;

// A table without its type: where it lies, how it is loaded and cleared.
class TableCore {
public:
  TableCore(const Protocol::TableInfo& info, bool deletesBrokenFile);
  virtual ~TableCore() = default;

  const Protocol::TableInfo& Info() const { return info; }
  Engine::Path BinaryPath() const { return SyncableFile(info.ShortName); }
  void Load() {
    if (!isLoaded) LoadFile();
  }
  void ClearCache();
  bool ValidateCache(std::span<const std::byte> digest);

  // By their columns' addresses. They go with the rows.
  std::unordered_map<const void*, ColumnIndex> indices;

protected:
  virtual void Read(std::span<const std::byte> flatArray) = 0;
  virtual void Drop() = 0;
  virtual void AfterClear() {}

private:
  void LoadFile();
  void ForgetVersion();
  Protocol::TableInfo info;
  bool deletesBrokenFile;
  bool isLoaded = false;
};

template <class R>
class TableState final : public TableCore {
public:
  TableState()
      : TableCore(
            Protocol::InfoOf<R>(), requires { R::DeletesBrokenFile; }) {}
  RowList<R> rows;

protected:
  void Read(std::span<const std::byte> flatArray) override {
    const auto read = std::make_shared<std::vector<R>>(Engine::UnpackRows<R>(flatArray));
    std::vector<RowPtr<R>> list;
    list.reserve(read->size());
    for (R& row : *read) list.push_back(std::shared_ptr<const R>(read, &row));
    rows = std::move(list);
  }
  void Drop() override { rows = {}; }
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
    const Detail::Group* group = Find<column>(value);
    return group ? State().rows[group->places.front()] : RowPtr<R>::None(value);
  }
  template <auto column>
  static RowList<R> Every(std::uint64_t value) {
    Detail::Group* group = Find<column>(value);
    if (!group) return {};
    if (!group->list) {
      std::vector<RowPtr<R>> list;
      for (const std::uint32_t place : group->places) list.push_back(State().rows[place]);
      group->list = std::make_shared<const RowList<R>>(std::move(list));
    }
    return *static_cast<const RowList<R>*>(group->list.get());
  }

private:
  static Detail::TableState<R>& State() { return Engine::Single<Detail::TableState<R>>(); }
  template <auto column>
  static Detail::Group* Find(std::uint64_t value) {
    Detail::TableState<R>& state = State();
    state.Load();
    const auto [index, isNew] = state.indices.try_emplace(&Detail::columnKey<R, column>);
    if (isNew)
      for (std::uint32_t i = 0; i < state.rows.size(); ++i)
        index->second[static_cast<std::uint64_t>((*state.rows[i]).*column)].places.push_back(i);
    const auto found = index->second.find(value);
    return found == index->second.end() ? nullptr : &found->second;
  }
};

// Clears tables by the names that the server uses for them.
struct Reloader {
  static void Reload(std::string_view shortName);
  static void ReloadAll();
  // For the check before a battle: whether the table's file has the digest.
  static bool ValidateCache(std::string_view shortName, std::span<const std::byte> digest);

  // A table that the server sends; null for other names, and for one that nobody reads.
  static Detail::TableCore* Find(std::string_view shortName);

  using State = Detail::TableCore& (*)();
  static bool Register(std::string_view shortName, State state);
};

#define REGISTER_TABLE(R)                                                                                                \
  [[maybe_unused]] static const bool HOUSE_JOIN(registeredTable, __COUNTER__) = ::Radez::QV::Models::Reloader::Register( \
      R::ShortName,                                                                                                      \
      []() -> ::Radez::QV::Models::Detail::TableCore& { return ::Engine::Single<::Radez::QV::Models::Detail::TableState<R>>(); });

}  // namespace Radez::QV::Models
