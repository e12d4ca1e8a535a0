/*
 * Turns values into MessagePack by walking their type descriptions. Pack sets a Writer over a
 * fresh buffer, and Writer::Write goes down through lists, optionals and records until only plain
 * values are left. PackRows sends each field of each row through a FlatArrayWriter instead, which
 * collects the header and the cells. Finish puts the array head in front of them, because its
 * length is known only after the last cell.
 */
#include <bit>

#include "engine/data/DateTime.h"
#include "engine/data/MessagePack.h"
#include "engine/data/Numbers.h"

#define MSGPACK_NO_BOOST
#include <msgpack/pack.hpp>

namespace Engine {
namespace {

// Where the library puts its bytes.
struct Sink {
  Bytes& bytes;
  void write(const char* data, std::size_t size) {
    const auto* first = reinterpret_cast<const std::byte*>(data);
    bytes.insert(bytes.end(), first, first + size);
  }
};

// A record's dates are integers, as who reads an answer expects; a table's are real numbers. A part of a second is kept in both.
enum class Dates : bool { Integers, Reals };

// The packer writes through the sink beside it, and the sink into the caller's bytes, so those
// must outlive the Writer.
class Writer {
public:
  explicit Writer(Bytes& bytes, Dates dates = Dates::Integers) : sink{bytes}, packer(sink), dates(dates) {}

  void Write(const ValueType& type, const void* from);
  void WriteText(std::string_view text) {
    packer.pack_str(static_cast<std::uint32_t>(text.size()));
    packer.pack_str_body(text.data(), static_cast<std::uint32_t>(text.size()));
  }
  void BeginList(std::size_t size) { packer.pack_array(static_cast<std::uint32_t>(size)); }

private:
  void WriteList(const ValueType& type, void* from);
  void WriteRecord(const RecordType& type, const void* from);
  void WriteDate(double seconds) {
    // The cast drops the part of a second, and the comparison finds out whether there was one:
    // 1700000000 goes out as an integer, 1700000000.5 as a double. With Dates::Reals both are
    // doubles.
    const auto whole = static_cast<std::int64_t>(seconds);
    dates == Dates::Integers&& static_cast<double>(whole) == seconds ? void(packer.pack_int64(whole)) : WriteDouble(seconds);
  }
  // The library would make integers of whole numbers.
  template <class T>
  void WriteReal(char head, T number) {
    // MessagePack puts the highest byte first, while the bytes are expected here lowest first:
    // 1.0f stands in memory as 00 00 80 3F and goes out as CA 3F 80 00 00.
    auto bytes = std::bit_cast<std::array<char, sizeof(T)>>(number);
    std::reverse(bytes.begin(), bytes.end());
    sink.write(&head, 1);
    sink.write(bytes.data(), bytes.size());
  }
  void WriteFloat(float number) { WriteReal('\xCA', number); }
  void WriteDouble(double number) { WriteReal('\xCB', number); }

  Sink sink;
  msgpack::packer<Sink> packer;
  Dates dates;
};

// Decides both what WriteRecord leaves out and what Write makes nil. Empty texts and lists are not
// nothing and are written. An optional that holds an unset date is there as well, so its key is
// written, with nil behind it.
bool IsNothing(const ValueType& type, const void* value) {
  if (type.Kind == FieldKind::Optional) return type.Count(value) == 0;
  if (type.Kind == FieldKind::Date) return static_cast<const DateTime*>(value)->Ticks == 0;
  return type.Kind == FieldKind::Reference && !type.Get(value);
}

void Writer::Write(const ValueType& type, const void* from) {
  // This also ends null references, so that only one that is set reaches the throw below.
  if (IsNothing(type, from)) {
    packer.pack_nil();
    return;
  }
  switch (type.Kind) {
    case FieldKind::Bool: *static_cast<const bool*>(from) ? packer.pack_true() : packer.pack_false(); return;
    case FieldKind::Integer:
    case FieldKind::Enumeration: {
      // IntegerOf has already extended the sign to 64 bits, and IsSigned tells how to read them:
      // an 8-bit -1 comes as sixteen F digits and is packed as -1, not as the largest unsigned
      // number.
      const std::uint64_t number = IntegerOf(type, from);
      type.IsSigned ? packer.pack_int64(static_cast<std::int64_t>(number)) : packer.pack_uint64(number);
      return;
    }
    case FieldKind::Real:
      if (type.Size == sizeof(float))
        WriteFloat(*static_cast<const float*>(from));
      else
        WriteDouble(*static_cast<const double*>(from));
      return;
    case FieldKind::Text: return WriteText(*static_cast<const std::string*>(from));
    case FieldKind::Vector:
    case FieldKind::Rotation:
    case FieldKind::Colour: {
      // These are read as floats in a row, so 12 bytes become a list of three.
      const std::span components(static_cast<const float*>(from), type.Size / sizeof(float));
      BeginList(components.size());
      for (const float component : components) WriteFloat(component);
      return;
    }
    case FieldKind::List: return WriteList(type, const_cast<void*>(from));
    case FieldKind::Optional: return Write(*type.Element, type.At(const_cast<void*>(from), 0));
    case FieldKind::Record: return WriteRecord(type.Record(), from);
    case FieldKind::Date: return WriteDate(static_cast<const DateTime*>(from)->ToUnixSeconds());
    case FieldKind::Reference: throw std::logic_error("A reference was to be packed, but an object has no packed form.");
  }
}

void Writer::WriteList(const ValueType& type, void* from) {
  const std::size_t size = type.Count(from);
  // Descriptions are compared by address. Only std::byte becomes a binary here; a list of
  // std::uint8_t goes out as a list of integers.
  if (type.Element == &valueTypeOf<std::byte>) {
    packer.pack_bin(static_cast<std::uint32_t>(size));
    // An empty list has no element 0 to point at, so its head stands alone.
    if (size > 0) packer.pack_bin_body(static_cast<const char*>(type.At(from, 0)), static_cast<std::uint32_t>(size));
    return;
  }
  BeginList(size);
  for (std::size_t index = 0; index < size; ++index) Write(*type.Element, type.At(from, index));
}

void Writer::WriteRecord(const RecordType& type, const void* from) {
  const auto isThere = [&](const Field& field) { return !IsNothing(*field.Type, field.In(from)); };
  const std::vector<std::string>& keys = WireNames(type);
  // The head of a map states its number of pairs, so the fields are counted before the first is
  // written. The loop must use the same test: with one of three fields empty the head says 2, and
  // a third pair would be read as whatever follows the map.
  packer.pack_map(static_cast<std::uint32_t>(std::count_if(type.Fields.begin(), type.Fields.end(), isThere)));
  for (std::size_t index = 0; index < keys.size(); ++index) {
    const Field& field = type.Fields[index];
    if (!isThere(field)) continue;
    WriteText(keys[index]);
    Write(*field.Type, field.In(from));
  }
}

}  // namespace

Bytes Pack(const ValueType& type, const void* value) {
  Bytes bytes;
  Writer(bytes).Write(type, value);
  return bytes;
}

// Names and cells both follow the order of type.Fields. No field is skipped, since an empty one
// holds its column as nil. Without rows the table is just the count and the names.
Bytes PackRows(const ValueType& list, const void* rows) {
  const RecordType& type = list.Element->Record();
  FlatArrayWriter writer(WireNames(type));
  for (std::size_t row = 0; row < list.Count(rows); ++row)
    for (const Field& field : type.Fields) writer.Add(*field.Type, field.In(list.At(const_cast<void*>(rows), row)));
  return writer.Finish();
}

FlatArrayWriter::FlatArrayWriter(std::span<const std::string> columns) : columnCount(columns.size()) {
  if (columns.empty() || columns.size() > 255) throw std::logic_error("A table has 1 to 255 columns.");
  Writer writer(cells);
  writer.Write(valueTypeOf<std::size_t>, &columnCount);
  for (const std::string& column : columns) writer.WriteText(column);
}

// A cell belongs to a column only by its position, so cells must come row after row in the order
// of the names, and an empty value must be added too.
void FlatArrayWriter::Add(const ValueType& type, const void* cell) {
  Writer(cells, Dates::Reals).Write(type, cell);
  ++cellCount;
}

Bytes FlatArrayWriter::Finish() const {
  Bytes table;
  // One for the column count, then the names and the cells: 2 columns and 3 rows give 1 + 2 + 6 =
  // 9. The cells stay as they are, so more may be added and Finish called again.
  Writer(table).BeginList(1 + columnCount + cellCount);
  table.insert(table.end(), cells.begin(), cells.end());
  return table;
}

}  // namespace Engine
