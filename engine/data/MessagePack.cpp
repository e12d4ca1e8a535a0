/*
 * Decodes MessagePack straight into described values, without building a tree. Reader::Next takes
 * one value off the bytes, but of a list or map only the head, so whoever calls it must then read
 * or skip the members in order. Unpack fills one value this way; UnpackRows and ReadFlatArray read
 * a table that stands in a single flat list. The Reader's position, its nesting level and its
 * remaining memory allowance are shared by all steps of one call. Errors are FormatErrors with the
 * path and the byte.
 */
#include "engine/data/MessagePack.h"

#include "engine/data/DateTime.h"
#include "engine/data/Numbers.h"

namespace Engine {
namespace {

// Read and Skip recurse once for each level, so this bounds the stack that the input can use up.
constexpr int mostNesting = 64;
// A record may stand in one byte and take hundreds. All that is read has memory for so many bytes each, and as much in any case.
constexpr std::size_t mostGrowth = 64, spareRoom = 1 << 20;

bool IsCapital(char letter) { return letter >= 'A' && letter <= 'Z'; }

// Reads on from one value to the next, and from there into the members of what the caller wants. The library's own visitor does not
// bound nesting, and its tree asks for all memory when a length is false.
class Reader {
public:
  // For 100 bytes of input the allowance is 1048576 + 64 * 100 = 1054976 bytes.
  explicit Reader(std::span<const std::byte> bytes)
      : start(bytes.data()), at(start), end(start + bytes.size()), room(spareRoom + mostGrowth * bytes.size()) {}

  PackedValue Next();
  // Next, and behind what it holds.
  PackedValue NextWhole();
  // Takes a value that Next has just given, and moves behind its members. Values other than lists
  // and maps are already passed.
  void Skip(PackedValue value);
  void Read(const ValueType& type, void* to, PackedValue value);
  void Resize(const ValueType& list, void* to, std::size_t count);

  std::size_t Left() const { return static_cast<std::size_t>(end - at); }
  [[noreturn]] void Fail(const char* reason) const;

  // A list or map that is being read. It knows its present element, for errors.
  class Level {
  public:
    // Levels form a chain on the stack, so they must end in the reverse order of their making.
    // Skipped values count towards the depth too.
    explicit Level(Reader& reader) : reader(reader), outer(reader.level) {
      reader.level = this;
      if (++reader.depth > mostNesting) reader.Fail("is nested too deeply");
    }
    ~Level() {
      reader.level = outer;
      --reader.depth;
    }
    Level(const Level&) = delete;
    Level& operator=(const Level&) = delete;

    // Must stay valid while the level lives, since it is only a view; Fail reads it through Path.
    std::string_view field;
    std::size_t index = 0;
    bool isList = false;

    std::string Path() const;

  private:
    Reader& reader;
    const Level* outer;
  };

private:
  template <class T>
  T Number();
  template <class T>
  PackedValue SignedNumber();
  PackedValue Block(PackedKind kind, std::size_t size);
  PackedValue Extension(const std::byte* first, std::size_t size);

  double NumberOf(PackedValue value) const;
  void ReadFloats(std::span<float> to, PackedValue value);
  void ReadList(const ValueType& type, void* to, PackedValue value);
  void ReadRecord(const RecordType& type, void* to, PackedValue value);

  const std::byte* start;
  const std::byte* at;
  const std::byte* end;
  // Bytes that lists may still take. Resize only lowers it, so many small lists together are
  // bounded like one large one.
  std::size_t room;
  const Level* level = nullptr;
  int depth = 0;
};

// The byte is where reading stands, which is behind the head of the value that was refused.
void Reader::Fail(const char* reason) const {
  throw FormatError(level ? level->Path() : "", std::string(reason) + " (byte " + std::to_string(at - start) + ")");
}

// Goes from the outermost level inwards: a record at "units", a list at index 3 and a record at
// "name" give units[3].name.
std::string Reader::Level::Path() const {
  std::string path = outer ? outer->Path() : "";
  if (isList) return path + '[' + std::to_string(index) + ']';
  if (!path.empty() && !field.empty()) path += '.';
  return path.append(field);
}

template <class T>
[[gnu::always_inline]] inline T Reader::Number() {
  if (Left() < sizeof(T)) Fail("ends too early");
  // The highest byte stands first.
  std::uint64_t bits = 0;
  // Relies on a little-endian machine. The bytes 01 02 become 0x0201, the swap moves them to the
  // top as 0x0102 followed by zeros, and the shift by 64 - 16 = 48 leaves 0x0102 = 258.
  std::memcpy(&bits, at, sizeof(T));
  bits = __builtin_bswap64(bits) >> (64 - 8 * sizeof(T));
  T number;
  std::memcpy(&number, &bits, sizeof(T));
  at += sizeof(T);
  return number;
}

// A negative number is kept as its 64-bit two's complement, with the flag to tell it from a large
// positive one.
PackedValue IntegerValue(std::uint64_t number, bool isNegative = false) {
  return {.Kind = PackedKind::Integer, .IsNegative = isNegative, .Integer = number};
}

PackedValue RealValue(double number) { return {.Kind = PackedKind::Real, .Real = number}; }

template <class T>
PackedValue Reader::SignedNumber() {
  const T number = Number<T>();
  return IntegerValue(static_cast<std::uint64_t>(std::int64_t{number}), number < 0);
}

// The value points into the input and copies nothing, so the input must outlive it. The length is
// checked before the position moves.
PackedValue Reader::Block(PackedKind kind, std::size_t size) {
  if (Left() < size) Fail("ends too early");
  at += size;
  return {.Kind = kind, .Size = static_cast<std::uint32_t>(size), .Start = at - size};
}

// For a list or map the size is the number of elements or pairs, and for an extension it is the
// number of bytes.
PackedValue WholeValue(PackedKind kind, const std::byte* first, std::uint32_t size) { return {.Kind = kind, .Size = size, .Start = first}; }

// The one byte more is the extension's type. The value starts at its head, so four bytes of data
// behind 0xD6 give a size of 1 + 1 + 4 = 6.
PackedValue Reader::Extension(const std::byte* first, std::size_t size) {
  Block(PackedKind::Extension, size + 1);
  return WholeValue(PackedKind::Extension, first, static_cast<std::uint32_t>(at - first));
}

PackedValue Reader::Next() {
  const std::byte* const first = at;
  const auto head = Number<std::uint8_t>();
  // Small values stand in the head itself: 0x05 is the number 5, 0x92 a list of two, 0xA3 a text
  // of three bytes and 0xFF the number -1.
  if (head < 0x80) return IntegerValue(head);
  if (head < 0x90) return WholeValue(PackedKind::Map, first, head & 0x0F);
  if (head < 0xA0) return WholeValue(PackedKind::List, first, head & 0x0F);
  if (head < 0xC0) return Block(PackedKind::Text, head & 0x1F);
  if (head >= 0xE0) return IntegerValue(static_cast<std::uint64_t>(std::int64_t{static_cast<std::int8_t>(head)}), true);
  switch (head) {
    case 0xC0: return {};
    case 0xC2:
    // The lowest bit tells them apart: 0xC2 is false and 0xC3 true.
    case 0xC3: return {.Kind = PackedKind::Bool, .Integer = head & 1u};
    // The argument is read before Block runs, so the position is already behind the length when
    // the content is taken.
    case 0xC4: return Block(PackedKind::Binary, Number<std::uint8_t>());
    case 0xC5: return Block(PackedKind::Binary, Number<std::uint16_t>());
    case 0xC6: return Block(PackedKind::Binary, Number<std::uint32_t>());
    case 0xC7: return Extension(first, Number<std::uint8_t>());
    case 0xC8: return Extension(first, Number<std::uint16_t>());
    case 0xC9: return Extension(first, Number<std::uint32_t>());
    case 0xCA: return RealValue(Number<float>());
    case 0xCB: return RealValue(Number<double>());
    case 0xCC: return IntegerValue(Number<std::uint8_t>());
    case 0xCD: return IntegerValue(Number<std::uint16_t>());
    case 0xCE: return IntegerValue(Number<std::uint32_t>());
    case 0xCF: return IntegerValue(Number<std::uint64_t>());
    case 0xD0: return SignedNumber<std::int8_t>();
    case 0xD1: return SignedNumber<std::int16_t>();
    case 0xD2: return SignedNumber<std::int32_t>();
    case 0xD3: return SignedNumber<std::int64_t>();
    case 0xD4:
    case 0xD5:
    case 0xD6:
    case 0xD7:
    // The five heads stand for 1, 2, 4, 8 and 16 bytes of data.
    case 0xD8: return Extension(first, std::size_t{1} << (head - 0xD4));
    case 0xD9: return Block(PackedKind::Text, Number<std::uint8_t>());
    case 0xDA: return Block(PackedKind::Text, Number<std::uint16_t>());
    case 0xDB: return Block(PackedKind::Text, Number<std::uint32_t>());
    case 0xDC: return WholeValue(PackedKind::List, first, Number<std::uint16_t>());
    case 0xDD: return WholeValue(PackedKind::List, first, Number<std::uint32_t>());
    case 0xDE: return WholeValue(PackedKind::Map, first, Number<std::uint16_t>());
    case 0xDF: return WholeValue(PackedKind::Map, first, Number<std::uint32_t>());
    // Only 0xC1 comes here, which the format leaves unused.
    default: Fail("has a byte that begins no value");
  }
}

void Reader::Skip(PackedValue value) {
  if (value.Kind != PackedKind::List && value.Kind != PackedKind::Map) return;
  const Level inside(*this);
  // A map has a key and a value for each pair, so three pairs are six values. The count has 64
  // bits because doubling may exceed 32.
  for (std::uint64_t left = std::uint64_t{value.Size} * (value.Kind == PackedKind::Map ? 2 : 1); left > 0; --left) Skip(Next());
}

PackedValue Reader::NextWhole() {
  PackedValue value = Next();
  if (value.Kind != PackedKind::List && value.Kind != PackedKind::Map) return value;
  Skip(value);
  // The size changes its meaning here, from members to bytes with the head: 92 01 02 goes from 2
  // to 3.
  value.Size = static_cast<std::uint32_t>(at - value.Start);
  return value;
}

void Reader::Read(const ValueType& type, void* to, PackedValue value) {
  // Nil leaves the target as it is, so a field keeps its default and an Optional is not filled.
  if (value.Kind == PackedKind::Nil) return;
  switch (type.Kind) {
    case FieldKind::Bool:
      if (value.Kind != PackedKind::Bool) Fail("is neither true nor false");
      *static_cast<bool*>(to) = value.Integer != 0;
      return;
    case FieldKind::Integer:
    case FieldKind::Enumeration:
      if (value.Kind != PackedKind::Integer) Fail("is no whole number");
      if (!SetInteger(type, to, value.Integer, value.IsNegative)) Fail("is a number beyond the range of its field");
      return;
    case FieldKind::Real: return SetReal(type, to, NumberOf(value));
    case FieldKind::Text:
      if (value.Kind != PackedKind::Text) Fail("is no text");
      static_cast<std::string*>(to)->assign(AsText(value.Content()));
      return;
    case FieldKind::Vector:
    case FieldKind::Rotation:
    // The number of components follows from the size of the type: 12 bytes are three floats.
    case FieldKind::Colour: return ReadFloats({static_cast<float*>(to), type.Size / sizeof(float)}, value);
    case FieldKind::List: return ReadList(type, to, value);
    case FieldKind::Optional: type.Resize(to, 1); return Read(*type.Element, type.At(to, 0), value);
    case FieldKind::Record: return ReadRecord(type.Record(), to, value);
    case FieldKind::Date: *static_cast<DateTime*>(to) = DateTime::FromUnixSeconds(NumberOf(value)).ToLocal(); return;
    case FieldKind::Reference: Fail("refers to an object, which has no packed form");
  }
}

double Reader::NumberOf(PackedValue value) const {
  if (value.Kind == PackedKind::Real) return value.Real;
  if (value.Kind != PackedKind::Integer) Fail("is no number");
  // The bits of a negative number must be read as signed first; -1 would otherwise become about
  // 1.8e19.
  return value.IsNegative ? static_cast<double>(static_cast<std::int64_t>(value.Integer)) : static_cast<double>(value.Integer);
}

void Reader::ReadFloats(std::span<float> to, PackedValue value) {
  if (value.Kind != PackedKind::List || value.Size != to.size()) Fail("has another number of components");
  // Nil is no number, so here it fails and does not keep the component's old value.
  for (float& component : to) component = static_cast<float>(NumberOf(Next()));
}

void Reader::ReadList(const ValueType& type, void* to, PackedValue value) {
  // Emptied first, so that elements that are nil, or records that lack members, start from
  // defaults and not from old content.
  type.Resize(to, 0);
  // Bytes may also come as one binary block. Its length was checked against the input in Block, so
  // it is not charged to the allowance.
  if (value.Kind == PackedKind::Binary && IsByte(*type.Element)) {
    type.Resize(to, value.Size);
    if (value.Size > 0) std::memcpy(type.At(to, 0), value.Start, value.Size);
    return;
  }
  if (value.Kind != PackedKind::List) Fail("is no list");
  Level inside(*this);
  inside.isList = true;
  // An element takes a byte at least, so that a false length costs no memory.
  if (value.Size > Left()) Fail("ends too early");
  Resize(type, to, value.Size);
  for (; inside.index < value.Size; ++inside.index) Read(*type.Element, type.At(to, inside.index), Next());
}

void Reader::Resize(const ValueType& list, void* to, std::size_t count) {
  const std::size_t size = count * list.Element->Size;
  // For example, 10000 empty records of 200 bytes each arrive in 10003 bytes. They ask for 2000000
  // bytes, but the allowance is 1048576 + 64 * 10003 = 1688768, so they are refused.
  if (size > room) Fail("holds more than there is memory for");
  room -= size;
  list.Resize(to, count);
}

void Reader::ReadRecord(const RecordType& type, void* to, PackedValue value) {
  if (value.Kind != PackedKind::Map) Fail("is no record");
  // The names stand in the order of the fields, so an index into one serves for the other. The
  // reference stays valid while nested records add their own names, since an unordered_map does
  // not move its elements.
  const std::vector<std::string>& keys = WireNames(type);
  Level inside(*this);
  std::size_t expected = 0;  // members mostly come in their order
  for (std::uint32_t pair = 0; pair < value.Size; ++pair) {
    // Cleared so that an error in the next key is not blamed on the member before it.
    inside.field = {};
    // A key may be of any kind, even a list, and must be passed whole. One that is not text gets
    // an empty name and is treated as unknown.
    const PackedValue key = NextWhole();
    const std::string_view name = key.Kind == PackedKind::Text ? AsText(key.Content()) : std::string_view();
    std::size_t tried = 0;
    while (tried < keys.size() && keys[(expected + tried) % keys.size()] != name) ++tried;
    // The search starts at the expected field and wraps around once. With fields a, b, c and b
    // just read, c is found at once and a on the second try. A type without fields ends here
    // before anything is divided by zero.
    if (tried == keys.size()) {
      Skip(Next());
      continue;
    }
    const std::size_t found = (expected + tried) % keys.size();
    // May be one past the last field; the remainder in the next search brings it back to the
    // first.
    expected = found + 1;
    const Field& field = type.Fields[found];
    inside.field = field.Name;
    Read(*field.Type, field.In(to), Next());
  }
}

struct TableHead {
  // Views into the input, valid as long as it is.
  std::vector<std::string_view> columns;
  std::size_t rowCount;
  std::size_t spareCells;  // behind the last whole row
};

// A table is one list: the number of columns, their names, then the cells row by row. [2, "id",
// "name", 1, "A", 2, "B"] has 7 elements, so 7 - 1 - 2 = 4 cells and two rows.
TableHead ReadTableHead(Reader& reader) {
  const PackedValue array = reader.Next();
  if (array.Kind != PackedKind::List || array.Size == 0) reader.Fail("is no table");
  const PackedValue count = reader.Next();
  // A count below the list's size keeps the subtraction further down from going under zero, and a
  // count of zero would divide by zero.
  if (count.Kind != PackedKind::Integer || count.IsNegative || count.Integer == 0 || count.Integer > 255 || count.Integer >= array.Size)
    reader.Fail("has no number of columns");
  TableHead head{.columns = std::vector<std::string_view>(count.Integer)};
  for (std::string_view& column : head.columns) {
    const PackedValue name = reader.Next();
    if (name.Kind != PackedKind::Text) reader.Fail("has a column without a name");
    column = AsText(name.Content());
  }
  const std::size_t cells = array.Size - 1 - head.columns.size();
  // Each cell takes at least a byte, so a false size is refused before anyone makes room for the
  // rows.
  if (cells > reader.Left()) reader.Fail("ends too early");
  head.rowCount = cells / head.columns.size();
  head.spareCells = cells % head.columns.size();
  return head;
}

}  // namespace

// UserId becomes user_id. Capitals at the start stay together, so HPMax gives hpmax, but each
// later one gets its own underscore, so MaxHP gives max_h_p.
std::string WireName(std::string_view member) {
  std::string name;
  bool isBehindFirstCapitals = false;
  for (const char letter : member) {
    if (!IsCapital(letter))
      isBehindFirstCapitals = true;
    else if (isBehindFirstCapitals && name.back() != '_')
      name += '_';
    name += IsCapital(letter) ? static_cast<char>(letter - 'A' + 'a') : letter;
  }
  return name;
}

const std::vector<std::string>& WireNames(const RecordType& type) {
  // Each thread keeps its own names, so no lock is needed. The address of the type is the key, so
  // a type must stay where it is.
  thread_local std::unordered_map<const RecordType*, std::vector<std::string>> known;
  std::vector<std::string>& names = known[&type];
  if (names.empty())
    for (const Field& field : type.Fields) names.push_back(WireName(field.Name));
  return names;
}

// Reads the first value only; bytes behind it are not looked at.
void Unpack(const ValueType& type, void* to, std::span<const std::byte> bytes) {
  Reader reader(bytes);
  reader.Read(type, to, reader.Next());
}

void ReadFlatArray(std::span<const std::byte> bytes, CellVisitor& visitor) {
  Reader reader(bytes);
  const TableHead head = ReadTableHead(reader);
  // The visitor hears of the columns once, before the first cell. A cell that is a list or map
  // reaches it as its packed bytes.
  visitor.OnColumns(head.columns, head.rowCount);
  for (std::size_t row = 0; row < head.rowCount; ++row)
    for (std::size_t column = 0; column < head.columns.size(); ++column) visitor.OnCell(column, reader.NextWhole());
  for (std::size_t cell = 0; cell < head.spareCells; ++cell) reader.NextWhole();
}

void UnpackRows(const ValueType& list, void* rows, std::span<const std::byte> bytes) {
  Reader reader(bytes);
  const TableHead head = ReadTableHead(reader);
  const RecordType& type = list.Element->Record();
  const std::vector<std::string>& keys = WireNames(type);
  // Each column is matched to its field once, not again for each row; null marks a column that the
  // record does not have.
  std::vector<const Field*> fields;
  for (const std::string_view column : head.columns) {
    const auto key = std::find(keys.begin(), keys.end(), column);
    fields.push_back(key == keys.end() ? nullptr : &type.Fields[static_cast<std::size_t>(key - keys.begin())]);
  }

  reader.Resize(list, rows, head.rowCount);
  // The order matters for the path: the rows outside and the member inside give [4].name.
  Reader::Level inRows(reader), inRow(reader);
  inRows.isList = true;
  for (; inRows.index < head.rowCount; ++inRows.index) {
    void* const row = list.At(rows, inRows.index);
    for (const Field* field : fields) {
      const PackedValue cell = reader.Next();
      if (!field) {
        // Even an unwanted cell must be passed with all it holds, or the next column would begin
        // in the middle of it.
        reader.Skip(cell);
        continue;
      }
      inRow.field = field->Name;
      reader.Read(*field->Type, field->In(row), cell);
    }
  }
  // Cells behind the last whole row are dropped, but still read through, so broken ones raise an
  // error.
  for (std::size_t cell = 0; cell < head.spareCells; ++cell) reader.NextWhole();
}

}  // namespace Engine
