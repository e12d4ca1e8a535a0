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
//   static void AfterClear();                                                 // tells who shows the rows
#include "engine/core/Single.h"
#include "engine/data/Files.h"
#include "engine/data/MessagePack.h"
#include "game/data/SyncableVersion.h"
#include "game/foundation/Exceptions.h"

namespace Radez::QV::Models {

// Where what the server keeps up to date lies on the device, by its short name.
Engine::Path SyncableFile(std::string_view shortName);

struct SortKey;

namespace Detail {

// Rows of any one table. What is done with them stands in ordinary code; templates only know their type.
using Row = std::shared_ptr<const void>;
using Rows = std::vector<Row>;
void Add(std::shared_ptr<Rows>& rows, const Row& row);
std::shared_ptr<Rows> Ordered(const std::shared_ptr<Rows>& rows, std::span<const SortKey> keys);

}  // namespace Detail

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
  explicit RowPtr(Detail::Row row, std::uint64_t key = 0) : row(std::move(row)), key(key) {}

  explicit operator bool() const { return row != nullptr; }
  const R* operator->() const {
    if (!row) throw MissingRowException(R::TableName, key);
    return static_cast<const R*>(row.get());
  }
  const R& operator*() const { return *operator->(); }
  const Detail::Row& Shared() const { return row; }
  friend bool operator==(const RowPtr& a, const RowPtr& b) { return a.row == b.row; }

private:
  Detail::Row row;
  std::uint64_t key = 0;
};

// Orders upwards by the first number, and what is equal there by the second.
struct SortKey {
  std::uint64_t First = 0, Second = 0;
  friend auto operator<=>(const SortKey&, const SortKey&) = default;
};

// Rows as they stood when they were asked for.
template <class R>
class RowList {
public:
  class Iterator {
  public:
    using value_type = RowPtr<R>;
    using difference_type = std::ptrdiff_t;
    Iterator() = default;
    explicit Iterator(const Detail::Row* at) : at(at) {}
    RowPtr<R> operator*() const { return RowPtr<R>(*at); }
    // For long lists: only looked at, for as long as the list is there.
    const R& Row() const { return *static_cast<const R*>(at->get()); }
    const Detail::Row& Shared() const { return *at; }
    Iterator& operator++() { return ++at, *this; }
    Iterator operator++(int) { return Iterator(at++); }
    friend bool operator==(Iterator, Iterator) = default;

  private:
    const Detail::Row* at = nullptr;
  };

  RowList() = default;
  explicit RowList(std::shared_ptr<Detail::Rows> rows) : rows(std::move(rows)) {}

  std::size_t size() const { return rows ? rows->size() : 0; }
  bool empty() const { return size() == 0; }
  Iterator begin() const { return Iterator(rows ? rows->data() : nullptr); }
  Iterator end() const { return Iterator(rows ? rows->data() + rows->size() : nullptr); }
  // None behind the end.
  RowPtr<R> operator[](std::size_t index) const { return RowPtr<R>(index < size() ? (*rows)[index] : nullptr); }
  RowPtr<R> First() const { return (*this)[0]; }
  RowPtr<R> Last() const { return (*this)[size() - 1]; }

  template <class F>
  RowPtr<R> First(F test) const {
    for (Iterator at = begin(); at != end(); ++at)
      if (test(at.Row())) return *at;
    return nullptr;
  }
  template <class F>
  RowList Where(F test) const {
    RowList found;
    for (Iterator at = begin(); at != end(); ++at)
      if (test(at.Row())) found.Add(*at);
    return found;
  }
  // By a SortKey or an unsigned number, which is asked of each row once. Equal ones stay as they are.
  template <class F>
  RowList OrderBy(F key) const {
    using Key = std::remove_cvref_t<std::invoke_result_t<F&, const R&>>;
    static_assert(std::same_as<Key, SortKey> || std::unsigned_integral<Key>, "a negative or fractional key would be ordered wrongly");
    std::vector<SortKey> keys;
    keys.reserve(size());
    for (Iterator at = begin(); at != end(); ++at) keys.push_back(SortKey{key(at.Row())});
    return RowList(Detail::Ordered(rows, keys));
  }
  // Whoever else has the list keeps it as it is.
  void Add(const RowPtr<R>& row) { Detail::Add(rows, row.Shared()); }

private:
  std::shared_ptr<Detail::Rows> rows;  // may be none, for no rows
};

// For columns that hold the number of an enumeration's member, or another one.
template <class E>
constexpr bool IsMember(std::integral auto column, E member) {
  return column == static_cast<std::underlying_type_t<E>>(member);
}

namespace Detail {

// A column of a table whose type is not known.
using Column = std::uint64_t (*)(const void* row);
template <class R, auto column>
std::uint64_t ReadColumn(const void* row) {
  return static_cast<std::uint64_t>(static_cast<const R*>(row)->*column);
}

// The rows with one value in a column.
struct Group {
  std::vector<std::uint32_t> Places;  // in the table
  std::shared_ptr<Rows> List;         // once somebody has asked for all of them
};

class TableCore {
public:
  // What differs from table to table.
  struct Type {
    Protocol::TableInfo Info;
    std::shared_ptr<Rows> (*Read)(std::span<const std::byte> flatArray);
    void (*AfterClear)();  // may be none
  };
  explicit TableCore(const Type& type) : type(type) {}

  Engine::Path BinaryPath() const { return SyncableFile(type.Info.ShortName); }
  const std::shared_ptr<Rows>& All() {
    if (!isLoaded) LoadFile();
    return rows;
  }
  void ClearCache();
  bool ValidateCache(std::span<const std::byte> digest);

  Row First(Column column, std::uint64_t value);
  std::shared_ptr<Rows> Every(Column column, std::uint64_t value);

private:
  void LoadFile();
  void ForgetVersion();
  Group* Find(Column column, std::uint64_t value);

  const Type& type;
  bool isLoaded = false;
  std::shared_ptr<Rows> rows;
  std::unordered_map<Column, std::unordered_map<std::uint64_t, Group>> indices;  // go with the rows
};

// Where a table is found. Only the source that registers it knows how to read its rows: others compile without that.
struct TableSlot {
  const TableCore::Type* Type = nullptr;
  TableCore* Table = nullptr;
};
template <class R>
inline constinit TableSlot slotOf;
TableCore& Open(TableSlot& slot);

template <class R>
std::shared_ptr<Rows> ReadRows(std::span<const std::byte> flatArray) {
  const auto block = std::make_shared<std::vector<R>>(Engine::UnpackRows<R>(flatArray));
  const auto rows = std::make_shared<Rows>();
  rows->reserve(block->size());
  for (const R& row : *block) rows->emplace_back(block, &row);
  return rows;
}
template <class R>
TableCore::Type TypeOf() {
  void (*afterClear)() = nullptr;
  if constexpr (requires { R::AfterClear(); }) afterClear = R::AfterClear;
  return {Protocol::InfoOf<R>(), ReadRows<R>, afterClear};
}

}  // namespace Detail

template <class R>
class Table {
public:
  static constexpr std::string_view ShortName = R::ShortName;

  // Loads the file at the first use. One that cannot be read has no rows, and is asked of the server again.
  static RowList<R> All() { return RowList<R>(Core().All()); }
  static void ClearCache() { Core().ClearCache(); }
  // Whether the file has this SHA-256; if not, the table and its version are dropped.
  static bool ValidateCache(std::span<const std::byte> digest) { return Core().ValidateCache(digest); }
  static Engine::Path BinaryPath() { return Core().BinaryPath(); }

  // The first row, or every row, in which the column has the value. Fast, also in long tables.
  template <auto column>
  static RowPtr<R> First(std::uint64_t value) {
    return RowPtr<R>(Core().First(Detail::ReadColumn<R, column>, value), value);
  }
  template <auto column>
  static RowList<R> Every(std::uint64_t value) {
    return RowList<R>(Core().Every(Detail::ReadColumn<R, column>, value));
  }

private:
  static Detail::TableCore& Core() {
    Detail::TableSlot& slot = Detail::slotOf<R>;
    return slot.Table ? *slot.Table : Detail::Open(slot);
  }
};

// Clears tables by the names that the server uses for them.
struct Reloader {
  static void Reload(std::string_view shortName);
  static void ReloadAll();
  static void ForgetDamaged();  // now, so that the next answer brings them, and not when a screen needs them
  // For the check before a battle: whether the table's file has the digest.
  static bool ValidateCache(std::string_view shortName, std::span<const std::byte> digest);

  // A table that the server sends; null for other names, and for one that nobody reads.
  static Detail::TableCore* Find(std::string_view shortName);
  static bool Register(Detail::TableSlot& slot, const Detail::TableCore::Type& type);
};

#define REGISTER_TABLE(R)                                                       \
  [[maybe_unused]] static const bool HOUSE_JOIN(registeredTable, __COUNTER__) = \
      ::Radez::QV::Models::Reloader::Register(::Radez::QV::Models::Detail::slotOf<R>, ::Radez::QV::Models::Detail::TypeOf<R>());

}  // namespace Radez::QV::Models
