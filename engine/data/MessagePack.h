#pragma once
// MessagePack, the form of everything that the game exchanges or stores: records by their fields, and tables as one flat array.
// Dates are seconds since 1970 there, and local time here; one that is not set is nothing. What does not fit raises a FormatError that
// names the place: "heroes[2].level".
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/data/Bytes.h"
#include "engine/data/Errors.h"

namespace Engine {

// The key of a member in a packed record: "NewAssetBundleKey" is "new_asset_bundle_key", "MaxHP" is "max_h_p".
std::string WireName(std::string_view member);
// Those of a record's fields, formed once for each thread and kept as long.
const std::vector<std::string>& WireNames(const RecordType& type);

// A record, a list of records or a plain value. What is missing, or nil, keeps its default; unknown keys and bytes behind the value are
// ignored.
template <class T>
T Unpack(std::span<const std::byte> bytes);
// Absent optionals, null references and dates that are not set are left out.
template <class T>
Bytes Pack(const T& value);

// Tables: [N, name 1 .. name N, cells row after row]. Columns may come in any order, unknown ones are ignored, and so is a last row that
// is not complete.
template <class Row>
std::vector<Row> UnpackRows(std::span<const std::byte> bytes);
template <class Row>
Bytes PackRows(const std::vector<Row>& rows);

enum class PackedKind : std::uint8_t { Nil, Bool, Integer, Real, Text, Binary, Extension, List, Map };

// One value as it stands in the bytes.
struct PackedValue {
  PackedKind Kind = PackedKind::Nil;
  bool IsNegative = false;  // then Integer holds the two's complement
  std::uint32_t Size = 0;
  union {
    std::uint64_t Integer = 0;  // also 0 or 1 of a Bool
    double Real;
    const std::byte* Start;
  };

  // Of a text or binary what it holds; of a list, map or extension all of it, ready for Unpack.
  std::span<const std::byte> Content() const { return {Start, Size}; }
};

// For tables whose columns are known only at run time.
class CellVisitor {
public:
  virtual ~CellVisitor() = default;
  virtual void OnColumns(std::span<const std::string_view> names, std::size_t rowCount) = 0;
  virtual void OnCell(std::size_t column, const PackedValue& cell) = 0;
};
void ReadFlatArray(std::span<const std::byte> bytes, CellVisitor& visitor);

class FlatArrayWriter {
public:
  explicit FlatArrayWriter(std::span<const std::string> columns);
  template <class T>
  void Add(const T& cell) {
    Add(valueTypeOf<T>, &cell);
  }
  void Add(const ValueType& type, const void* cell);
  Bytes Finish() const;

private:
  std::size_t cellCount = 0;
  std::size_t columnCount;
  Bytes cells;
};

// The same for types that are known only at run time.
void Unpack(const ValueType& type, void* to, std::span<const std::byte> bytes);
Bytes Pack(const ValueType& type, const void* value);
void UnpackRows(const ValueType& list, void* rows, std::span<const std::byte> bytes);
Bytes PackRows(const ValueType& list, const void* rows);

template <class T>
T Unpack(std::span<const std::byte> bytes) {
  T value{};
  Unpack(valueTypeOf<T>, &value, bytes);
  return value;
}
template <class T>
Bytes Pack(const T& value) {
  return Pack(valueTypeOf<T>, &value);
}
template <class Row>
std::vector<Row> UnpackRows(std::span<const std::byte> bytes) {
  std::vector<Row> rows;
  UnpackRows(valueTypeOf<std::vector<Row>>, &rows, bytes);
  return rows;
}
template <class Row>
Bytes PackRows(const std::vector<Row>& rows) {
  return PackRows(valueTypeOf<std::vector<Row>>, &rows);
}

}  // namespace Engine
